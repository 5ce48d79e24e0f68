#include "Classes/Mine/MinePopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"

static const Window window{"GuildRallyPopup", [] { return GuildRallyPopup::create([] {}); }};

void MinePopup::addChoice(const char* key, std::function<void()> onTap) {
    Menu* choice = add(Menu::of(), {.at = {width() / 2, 45}});
    auto addButton = [choice](const char* picture, const char* caption, std::function<void()> then) {
        MenuItem* button = choice->add(MenuItemCustom::create(picture, std::move(then)));
        button->add(fitted(text(caption), {.size = 24, .bold = true}, button->width() - 16),
                    {.at = button->getContentSize().middle() + Point{0, 2}});
        return button;
    };
    addButton("mine/mineUI_popup_8", key, std::move(onTap));
    setCloser(addButton("mine/mineUI_popup_9", "cancel", [this] { hide(); }));
    choice->alignRow(20);
}

bool GuildRallyPopup::init(std::function<void()> then) {
    if (!setUp(PopupType::Plain, {476, 200})) return false;
    add(Label::create(text("mine_guildrally_popup"), {.size = 22, .color = black, .box = {width() - 40, 0}}),
        {.at = {width() / 2, height() / 2 + 12}});
    addChoice("ok", [this, then = std::move(then)] {
        hide();
        then();
    });
    return true;
}
