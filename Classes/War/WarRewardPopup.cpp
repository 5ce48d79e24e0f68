#include "Classes/War/WarRewardPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/War/WarEgg.h"

static const Window choice{"WarRewardPopup", [] { return WarRewardPopup::create(); }};
static const Window egg{"WarRewardReceivePopup", [] { return WarRewardReceivePopup::create(284, false); }};

static constexpr Size windowSize{600, 300};

static Node* greyBox() { return NineSlice::frame("scale9/pop_gray", {20, 20, 4, 4}, {120, 110}); }

bool WarRewardPopup::init() {
    if (!setUp(PopupType::Plain, windowSize)) return false;
    setBackKeyEnabled(false);
    for (float x : {-140, 0, 140}) {
        Node* box = add(greyBox(), {.at = windowSize.middle() + Point{x, 30}});
        box->add(Menu::of(MenuItemCustom::create("item/medium/0", [this] { giveReward(); })),
                 {.at = box->getContentSize().middle()});
    }
    add(fitted(text("selectEgg"), {.size = 30, .bold = true, .color = black}, width() - 40),
        {.at = windowSize.middle() - Point{0, 90}});
    return true;
}

void WarRewardPopup::giveReward() {
    bool raisedHonor = false;
    int dragon = warEgg::give(raisedHonor);
    if (!dragon) return notice("systemError");
    WarRewardReceivePopup::create(dragon, raisedHonor)->show(getParent());
    hide();
}

bool WarRewardReceivePopup::init(int no, bool raisedHonor) {
    if (!setUp(PopupType::Plain, windowSize)) return false;
    constexpr float large = 1.4f;
    Point middle{width() / 2, height() - 96};
    add(Sprite::frame("present/reward_effect2"), {.at = middle, .scale = 1.6f})
        ->run(forever(rotateBy(20, 360)));
    Node* box = add(greyBox(), {.at = middle, .scale = large});
    box->add(Sprite::frame(getEggPicture(no)), {.at = box->getContentSize().middle()});
    const Dragon* dragon = Dragon::getDragon(no);
    add(fitted(text("getRewardEgg", dragon ? dragon->getName() : ""),
               {.size = 30, .bold = true, .color = black}, width() - 40),
        {.at = {width() / 2, 92}});
    addButtons(button("ok", [this, raisedHonor] {
        auto leave = whileAlive(getParent(), [map = getParent()] { updateWarResult(map); });
        hide();
        if (!raisedHonor) return leave();
        Screens::openWindow({"AchievementCompletePopup", Honor::ofEggs})->setOnClosed(leave);
    }));
    return true;
}
