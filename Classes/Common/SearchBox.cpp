#include "Classes/Common/SearchBox.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Buttons.h"
#include "engine/ui/editbox.h"

bool SearchBox::init(const std::string& hint, Search search) {
    constexpr Size size{240, 38};
    box = add(EditBox::create(size, NineSlice::frame("social/find_bg", {16, 16, 12, 12}),
                              {.placeholder = hint,
                               .placeholderColor = {170, 165, 200},
                               .style = {.size = 20},
                               .sensitive = true}),
              {.at = {0, 0}, .anchor = {0, 0}});
    auto look = [this, search = std::move(search)] { search(box->getText()); };
    add(Menu::of(MenuItemCustom::create("social/bt_find", look)), {.at = {size.width + 30, size.height / 2}});
    return true;
}

SearchBox* SearchBox::forPeople(Search search) {
    return create("Friend Code, Nickname", [search = std::move(search)](const std::string& typed) {
        if (typed.empty()) notice("friendCodeEmpty");
        else search(typed);
    });
}

void SearchBox::clear() { box->setText(""); }
