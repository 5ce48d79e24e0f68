#include "Classes/War/WarSideSwitchPopup.h"

#include "Classes/Common/Screens.h"

static const Window window{"WarSideSwitchPopup",
                           [] { return WarSideSwitchPopup::create("text_move_dark2", {}); }};

bool WarSideSwitchPopup::init(const std::string& picture, std::function<void()> change) {
    if (!setUp(PopupType::None)) return false;
    setIsBlockBg(false);
    setBackKeyEnabled(false);
    Point middle{width() / 2, height() / 2};
    ColorLayer* night = add(ColorLayer::create(black), {.opacity = 0});
    night->setCascadeOpacity(true);
    Sprite* wheel = night->add(Sprite::frame("war/icon_move"), {.at = middle});
    wheel->setScaleX(-1);
    wheel->run(forever(rotateBy(1, 360)));
    night->add(Sprite::frame("language/" + picture), {.at = middle - Point{0, 90}});
    auto halfway = [change = std::move(change)] {
        if (change) change();
    };
    night->run(sequence(fadeTo(1, 220), call(halfway), fadeTo(1, 0), call([this] { hide(); })));
    return true;
}
