#include "Classes/Event/Notices.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/ItemPopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/Comeback.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Raid.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

static const Window windows[] = {
    {"SleepUserEventPopup",
     [](int kind) { return SleepUserEventPopup::create(kind, settings::get("eggNo", 0)); }},
    {"GStarEventPopup",
     [] {
         return GStarEventPopup::create(settings::get("eventTitle", ""), settings::get("eventMsg", ""),
                                        settings::get("cnt", 0));
     }},
    {"TCGEventPopup", [](int mode) { return TCGEventPopup::create(mode); }}};

// --- coming back ------------------------------------------------------------------------------------------

static std::string comebackWords(const std::vector<Reward>& rewards) {
    auto name = [&](size_t place) { return Reward{rewards[place].kind, rewards[place].no}.name(); };
    const Reward& first = rewards[0];
    if (rewards.size() == 3) return text("secretRewardMsg3", name(0), name(1), name(2), first.amount);
    if (first.kind == Reward::Gold)
        return text("secretRewardMsg2", text("sleep_user_event_gold", first.amount));
    if (first.kind == Reward::Diamonds)
        return text("secretRewardMsg2", text("sleep_user_event_dia", first.amount));
    return text("secretRewardMsg4", name(0), first.amount);
}

bool SleepUserEventPopup::init(int kind, int egg) {
    std::vector<Reward> rewards = comebackRewards(kind, egg);
    if (rewards.empty() || !rewards[0].isKnown()) return false;
    return PrizePopup::init(Sprite::frame("worldmap/backuser_text"), rewards, comebackWords(rewards));
}

bool GStarEventPopup::init(const std::string& title, const std::string& words, int diamonds) {
    Sprite* banner = Sprite::frame("present/gstar_banner");
    if (!setUp(PopupType::ThickTitle, {banner->width() + 20, 250})) return false;
    setTitleNode(Label::create(title, {.size = 20, .bold = true}));
    float top = height() - titleBar->height() - 8;
    add(banner, {.at = {width() / 2, top}, .anchor = {0.5f, 1}});
    add(Label::create(words, {.size = 20, .color = black, .box = {width() - 40, 0}}),
        {.at = {width() / 2, top - banner->height() - 15}});
    int now = UserStatus::getCash();
    if (diamonds)
        add(Label::create(Util::withCommas(now - diamonds) + " -> " + Util::withCommas(now),
                          {.size = 20, .color = black}),
            {.at = {width() / 2, top - banner->height() - 40}});
    addButtons(button("ok", [this] { hide(); }));
    return true;
}

// --- banners ----------------------------------------------------------------------------------------------

bool TCGEventPopup::init(int mode, int banner) {
    const auto& banners = GameManager::getInstance()->eventNotices;
    auto isPainted = [&] {
        return sheets::find("present/" + banners[static_cast<size_t>(banner)].at("photoUrl"));
    };
    while (banner < std::ssize(banners) && !isPainted()) ++banner;  // the app may not have its picture yet
    if (banner >= std::ssize(banners)) return false;
    const auto& shown = banners[static_cast<size_t>(banner)];
    Sprite* picture = Sprite::frame("present/" + shown.at("photoUrl"));
    if (!setUp(PopupType::ThickTitle, {picture->width() + 95, picture->height() + 120}, {207, 58, 0}))
        return false;
    setTitleNode(Label::create(shown.at("title"), {.size = 22, .bold = true}));
    add(picture, {.at = {width() / 2, height() - titleBar->height() - 8}, .anchor = {0.5f, 1}});
    if (mode != fromStatusBar) addTick();
    auto goOn = [this, next = banner + 1] {
        hide();
        if (TCGEventPopup* window = create(0, next)) window->show(windowHost());
    };
    addButtons(button("ok", goOn));
    if (GameManager::getInstance()->newYearEvent) addSummons(picture);
    return true;
}

void TCGEventPopup::addTick() {
    MenuToggle* box = MenuToggle::of(NineSlice::frame("scale9/pop_gray", {16, 16, 12, 12}, {40, 40}),
                                     Sprite::frame("common/pop_gray_check"));
    box->setOnTap([box] {
        settings::set("check", box->isOn() ? Util::today() : 0);
        settings::flush();
    });
    add(Menu::of(box), {.at = {42, 40}, .z = 1});
    add(Label::create(text("today_hide"), {.color = black}), {.at = {67, 40}, .anchor = {0, 0.5f}});
}

void TCGEventPopup::addSummons(Node* picture) {
    constexpr int needed = 15;
    Menu* menu = picture->add(Menu::of(), {.at = {0, 0}});
    struct Summons {
        int item;
        float x;
    };
    for (auto [item, x] : {Summons{446, 175}, {445, 69}}) {
        int count = Item::getItemInfo(item);
        picture->add(Label::create(format("%d/%d", count, needed),
                                   {.size = 18, .bold = true, .color = count < needed ? white : yellow}),
                     {.at = {x, 232}, .z = 1});
        menu->add(MenuItemCustom::create("present/summon_btn", [this, item = item] { summon(item); }),
                  {.at = {x, 220}, .anchor = {0.5f, 1}});
    }
}

void TCGEventPopup::summon(int item) {
    constexpr size_t mostRaids = 2;
    Dragon* dragon = Dragon::getVisibleDragon();
    bool isFull = GameManager::getInstance()->raidChance > 0 && Raid::getRaidList().size() > mostRaids;
    const char* problem = UserStatus::getHealth() <= 0 ? "healthMsg"
                        : !dragon                      ? "noSelectDragon"
                        : dragon->getStun() == 1       ? "stunUseComment1"
                        : isFull                       ? "raidCountOver"
                                                       : nullptr;
    if (problem) return notice(problem);
    if (Item* calling = Item::getItemByNo(item))
        ItemPopup::create(calling, this, {}, "설날 이벤트")->show(this);
}
