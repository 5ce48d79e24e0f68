#include "Classes/Worldmap/EntrySequence.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/EventManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/FirstGifts.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Monster.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "Classes/Session/RewardList.h"
#include "Classes/Worldmap/WelcomePopup.h"
#include "Classes/Worldmap/Worldmap.h"
#include "engine/files/settings.h"
#include "engine/java/device.h"

#include <array>
#include <utility>

namespace {

// News that has a window of its own. False: that isn't there, and the news waits for it.
bool present(Worldmap& map, ScreenName name) {
    Popup* window = Screens::createWindow(name);
    if (window) window->show(&map);
    return window;
}

void store(std::string_view key, int value) {
    settings::set(key, value);
    settings::flush();
}

// --- the steps: each tells whether it has shown something -------------------------------------------------

bool linkAccount(Worldmap& map) {
    if (settings::get("accountLinked", 0)) return false;
    std::function<void()> goOn = whileAlive(&map, [&map] {  // all else has waited for it
        onceInFront(&map, nullptr, [&map] {
            if (settings::get("accountLinked", 0)) runEntrySequence(map);
        });
    });
    auto link = [goOn] {  // wherever the player is by then
        if (Popup* window = Screens::openWindow({"MerovanLoginPopup", 1})) window->setOnClosed(goOn);
    };
    auto onReply = [=](const Reply& reply) {
        if (!reply.has("result")) return;
        if (reply.integer("result") != 1) return notice("loginMent6", link);
        store("accountLinked", 1);
        goOn();
    };
    request(&map, "account/check_linked.php", {}, onReply, {.loading = false});
    return true;
}

bool welcome(Worldmap& map) {
    if (UserStatus::checkUserDataInitialized()) return false;
    WelcomePopup::create()->show(&map);
    return true;
}

// The monster that the player has beaten last of the bosses.
std::string bossName() {
    constexpr std::array monsters{41, 45, 42, 43, 44, 51};
    size_t boss = static_cast<size_t>(Quest::getBossMission()) - 1;
    return boss < monsters.size() ? Monster::createWithMonsterNo(monsters[boss])->getName() : "";
}

bool tellOfBoss(Worldmap& map, std::function<void()> then = {}) {
    if (!map.takeNews(BossBeaten)) return false;
    showPrizes({{Reward::Diamonds, 0, Quest::diamondsOfBoss}}, text("bossMissionComplete", bossName()),
               std::move(then));
    return true;
}

bool tellOfDungeons(Worldmap& map) {
    if (!map.takeNews(DungeonsOpened)) return false;
    auto tell = [] { notice("dungeonBridgeConnected"); };
    if (!tellOfBoss(map, tell)) tell();
    return true;
}

// The more adventures, the more likely the wandering merchant comes.
bool checkWonderSeller() {
    struct Chance {
        int above, percent;
    };
    constexpr Chance chances[] = {{50, 100}, {40, 80}, {30, 60}, {20, 40}, {10, 5}};
    int adventures = settings::get("EXPLORE_AMOUNT", 0);
    for (auto [above, percent] : chances) {
        if (adventures <= above || randomInt(0, 99) >= percent) continue;
        store("EXPLORE_AMOUNT", 0);
        return true;
    }
    return false;
}

bool meetMerchant(Worldmap&) {
    if (ScenarioManager::getMyScenarioStatus() < ScenarioManager::zurezizOver || !checkWonderSeller())
        return false;
    ask(text("wonderSellerPopup3"), [] { Screens::open("WonderSellerScene", fade(0.3)); });
    return true;
}

// What the fight has brought for the tutorial comes first.
bool comeBackFromAdventure(Worldmap& map) {
    bool isTutorialDue = TutorialManager::getBasicTutorialNum() < TutorialManager::finished &&
                         TutorialManager::getBasicTutorialBegin();
    if (isTutorialDue || TutorialManager::isCardStepDue() || !map.takeNews(FromFight) ||
        !ScenarioManager::checkPopup(&map) || !Dragon::getVisibleDragon())
        return false;
    map.getUserProfile()->checkDragonStatus(PlaceAtSeeStatus::Worldmap);
    map.checkQuestMark();
    ScenarioManager::checkQuestLabelCheck(&map);
    tellOfBoss(map);
    return true;
}

// The tutorial needs an egg to hatch.
bool replaceLostEgg(Worldmap&) {
    bool isWaiting =
        TutorialManager::getBasicTutorialNum() <= 1 && TutorialManager::getMyTutorial("FIRST_DRAGON");
    if (isWaiting && Item::getUserItem(ItemType::Egg).empty()) gifts::replaceLostEgg();
    return false;
}

// --- the story, or what is new ----------------------------------------------------------------------------

void forgetReviewOfOldVersion() {
    int version = SystemApp::getVersionCode();
    if (settings::get("versionCode", 0) == version) return;
    settings::set("REVIEW", 0);
    settings::set("loginCount", 0);
    store("versionCode", version);
}

// Asks once for a review, who has played for a while.
bool reviewCheck(Worldmap& map) {
    if (settings::get("REVIEW", 0) || settings::get("loginCount", 0) <= 4 || Dragon::getMyDragons().empty())
        return false;
    store("REVIEW", 1);
    auto goOn = whileAlive(&map, [&map] { ScenarioManager::checkScenario(&map); });
    auto review = [goOn]() mutable {
        SystemApp::requestReview(GameManager::getInstance()->reviewUrl);
        goOn();
    };
    ask(text("reviewMsg"), review, goOn);
    return true;
}

// Who comes back after some days reads first what there is for it.
void tellStory(Worldmap& map) {
    onceInFront(&map, nullptr, [&map] {
        if (!reviewCheck(map)) ScenarioManager::checkScenario(&map);
        map.checkQuestMark();
    });
}

bool tellOfLastBoss(Worldmap& map) {
    return tellOfBoss(map, whileAlive(&map, [&map] {
                          if (TutorialManager::checkTutorial(&map, map.isFromFight())) return;
                          forgetReviewOfOldVersion();
                          tellStory(map);
                      }));
}

// Who has been away for some days, and what the server has for its players today.
bool greet(Worldmap& map) {
    int days = settings::get("sleep", -1);
    if (days >= 0 && (days > 4 || present(map, {"SleepUserEventPopup", days}))) store("sleep", -1);
    if (device::language() != device::Korean) return false;
    if (settings::get("special", 0) == 1 && present(map, "GStarEventPopup")) store("special", 0);
    if (GameManager::getInstance()->eventNotices.empty() || settings::get("check", 0) == Util::today())
        return false;
    return present(map, "TCGEventPopup");
}

bool showNews(Worldmap& map) {
    bool isFirst = !std::exchange(GameManager::getInstance()->villageGreeted, true);
    if (TutorialManager::checkTutorial(&map, map.isFromFight())) return true;
    if (isFirst && greet(map)) {
        map.checkQuestMark();
    } else {
        if (!settings::get("REVIEW", 0)) forgetReviewOfOldVersion();
        tellStory(map);
    }
    if (settings::get("threeYearEvent", false)) present(map, "Event3thPopup");
    if (isFirst) Worldmap::showPromo();
    return true;
}

constexpr bool (*steps[])(Worldmap&) = {linkAccount,           welcome,        tellOfDungeons, meetMerchant,
                                        comeBackFromAdventure, replaceLostEgg, tellOfLastBoss, showNews};

// --- at the end, whatever was shown -----------------------------------------------------------------------

void receiveRewards() {
    if (!settings::get("accountLinked", 0) || LoginManager::isUploadRefused()) return;
    auto report = RewardList::receiveRewards({"지급 보상", "다이아 보상", "지급 보상"});
    if (report.words.empty()) return;
    settings::set("rewardString", "");
    settings::set("rewardTime", 0.0);
    showPrizes(report.given, report.words);
}

// Who has paid for the castle in the sky finds its story begun.
void beginSkyStory() {
    constexpr int paid = 2;
    if (!SystemApp::hasSkyUpdate() || ScenarioManager::getSkyCastleScenarioStatus() ||
        ScenarioManager::getScenarioParameter() < paid)
        return;
    if (ScenarioManager::updateSkyCastleScenarioStatus()) ScenarioManager::updateScenarioParameter(0);
}

}  // namespace

void runEntrySequence(Worldmap& map) {
    for (auto step : steps)
        if (step(map)) break;

    if (Item::checkAccFull() > Item::mostAccessories) notice("accFullCommentMsg");
    tellOfBoss(map);
    receiveRewards();
    Item::deleteAccItem();
    Dragon::removeMultipleAcc();
    beginSkyStory();
    EventManager::closeEventBanner();
}
