#include "Classes/Colosseum/ColosseumFriendCode.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/ui/editbox.h"

static const Window window{"ColosseumFriendCode",
                           [] { return ColosseumFriendCode::create([](const std::string&) {}); }};

bool ColosseumFriendCode::init(Entered toTell) {
    Sprite* panel = Sprite::frame("colosseum/room_txt_pop");
    if (!setUp(PopupType::None, panel->getContentSize())) return false;
    entered = std::move(toTell);
    setAnchor({0.5f, 0.5f - 20 / height()});  // more room for the keyboard
    Point middle = getContentSize().middle();
    add(panel, {.at = middle});
    add(fitted(text("enterRoomNumber"), {.size = 25, .color = {90, 55, 30}}, width() - 100),
        {.at = middle + Point{0, 55}});
    EditOptions options{.placeholder = "Friend Code",
                        .style = {.size = 30, .color = black},
                        .keyboard = KeyboardType::Address,
                        .sensitive = true};
    NineSlice* box = NineSlice::frame("colosseum/room_number_txt_box", {16, 16, 12, 12});
    field = add(EditBox::create(box->getContentSize(), box, options), {.at = middle});
    add(Menu::of(MenuItemCustom::create("language/bt_join2", [this] { onClickEnterBtn(); })),
        {.at = middle - Point{0, 60}});
    addExit("common/exit_3", {width() - 5, height() - 5});
    return true;
}

void ColosseumFriendCode::onClickEnterBtn() {
    std::string code = field->getText();
    if (code.empty()) return notice("friendCodeEmpty");
    hide();
    entered(std::move(code));
}
