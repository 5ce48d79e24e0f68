#include "Classes/Achievement/AchievementCompletePopup.h"

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window window{"AchievementCompletePopup",
                           [](int honor) { return AchievementCompletePopup::create(honor ? honor : 1); }};

static std::string badgeOf(int honor) {
    constexpr const char* categories[] = {"pvp", "war", "social", "advan", "nurture"};
    int category = std::clamp((honor - 1) / 5, 0, 4);
    return format("honor/badge_%s%d", categories[category], (honor + 4) % 5 + 1);
}

bool AchievementCompletePopup::init(int honor) {
    if (!setUp(PopupType::Plain, {450, 290})) return false;
    Point top{width() / 2, height()};
    constexpr float badge = 69;  // how far below it the badge has its middle
    add(Sprite::frame("breed/light_effect"), {.at = top - Point{0, badge}, .scale = 0.75f})
        ->run(forever(rotateBy(1, -15)));
    add(Sprite::frame("common/ribbon"), {.at = top});
    add(Sprite::frame("language/txt_achieved"), {.at = top + Point{0, 14}});
    Sprite* box = add(Sprite::frame("common/pop_item_box"), {.at = top - Point{0, 30}, .anchor = {0.5f, 1}});
    box->add(Sprite::frame(badgeOf(honor)), {.at = box->getContentSize().middle()});
    std::string name = text(format("honor%d", honor));
    add(Label::create(text("honorLevelUp", name), {.size = 18, .color = black, .box = {width() - 50, 0}}),
        {.at = {width() / 2, box->getBoundingBox().y - 45}});
    okButton = button("ok", nullptr);
    setCallback([this] { hide(); });
    addButtons(okButton.get());
    return true;
}

void AchievementCompletePopup::setCallback(std::function<void()> to) { okButton->setOnTap(std::move(to)); }
