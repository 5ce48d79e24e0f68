#include "Classes/Session/MasterData.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/EventManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Exp.h"
#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/FriendlyRate.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Monster.h"
#include "Classes/Model/World/Raid.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/RewardList.h"
#include "engine/base/clock.h"
#include "engine/base/post.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/java/device.h"

#include <cmath>
#include <set>

// --- asking -----------------------------------------------------------------------------------------------

static std::string versionText() { return std::to_string(SystemApp::getVersionCode()); }

// The catalogues hold texts: in another language they are asked for anew.
static constexpr const char* languageKey = "languageKey";
static constexpr int noLanguage = -1;

static int catalogueLanguage() {
    return Market::current().isSmall ? device::TraditionalChinese : device::language();
}
static bool hasOtherLanguage() { return settings::get(languageKey, 0) != catalogueLanguage(); }

// The date of the newest rows lies with them. After a power cut the settings may tell another one: then all
// are asked for anew.
static std::string newestRows() {
    std::string date = db::value("MasterData::loadGameData", "SELECT MASTER_DATE FROM TB_SYSTEM_INFO", "");
    return hasOtherLanguage() || date != settings::get("lastUpdTime", "") ? "0" : date;
}

static double heardAt = 0;

void MasterData::loadGameData(OnNews then) {
    heardAt = 0;  // until an answer has come
    // It brings gifts that the server sends only once: they wait until the phone has room for them.
    if (files::isFull()) return post([then] { then(nullptr); });
    Params fields{{"update", newestRows()}, {"beforeUpdVersion", settings::get("beforeUpdVersion", "")}};
    int user = GameManager::getInstance()->getUserNo();
    if (user) {
        fields.emplace_back("no", std::to_string(user));
        fields.emplace_back("point", std::to_string(DBManager::getMyRankPoint()));
        fields.emplace_back("tPoint", std::to_string(UserStatus::getPoint()));
    }
    fields.emplace_back("res_ver", std::to_string(GameManager::getResourceVersion()));
    fields.emplace_back("push", settings::get("PUSH", ""));
    auto answered = [=](const Reply& reply) {
        // It is about who has asked, and somebody else may play by now.
        if (GameManager::getInstance()->getUserNo() != user) return then(nullptr);
        onCompleteLoadGameData(reply, then);
    };
    NetworkManager::getInstance()->loadJson(
        "data_set_v2.php", std::move(fields), answered,
        {.failed = [then] { then(nullptr); }, .loading = false, .says = false});
}

bool MasterData::isOld() {
    constexpr double halfAnHour = 1800;
    return std::abs(Clock::now() - heardAt) > halfAnHour;
}

// --- catalogues -------------------------------------------------------------------------------------------

namespace {

// Gifts come after them, since they are looked up there.
constexpr Catalogue allCatalogues[] = {
    {"Dragons", Dragon::updateDragonDataSet},
    {"Monsters", Monster::updateMonsterDataSet},
    {"war_monsters", Monster::updateWarMonsterDataSet},
    {"Items", Item::updateItemDataSet},
    {"wonderSellerInfo", Item::updateWonderSellerDataSet},
    {"EXP", Exp::updateExpDataSet},
    {"FRIENDLY_RATE", FriendlyRate::updateFriendlyRateDataSet},
    {"Card", Card::updateCardDataSet},
    {"Random", Random::updateRandomDataSet},
    {"guildItemInfo", Item::updateGuildItemDataSet},
    {"guildBufInfo", Guild::updateGuildBufDataSet},
    {"guildExpInfo", Guild::updateGuildExpDataSet},
    {"guildStorageList", Guild::updateStorageListData},
    {"WarMission", WarMissionManager::updateMissionDataSet},
    {"Spirits", Spirit::updateSpiritDataSet, true},
    {"SpiritExp", Spirit::updateExpDataSet, true},
};

// Only when all of them are stored does the next start ask for no more than what is newer.
void storeCatalogues(const Reply& reply) {
    db::Scope scope;
    bool all = true, spirits = SystemApp::hasSkyUpdate();
    for (const Catalogue& catalogue : allCatalogues)
        if (spirits || !catalogue.ofSpirits) all &= catalogue.store(reply[catalogue.member]);
    std::string date = reply.text("currentTime");
    all = all && reply.has("currentTime") &&
          db::storeOnly("MasterData::storeCatalogues",
                        "INSERT INTO TB_SYSTEM_INFO (GAME_VERSION, DB_MOD_TIME) SELECT 0, 0 WHERE NOT EXISTS "
                        "(SELECT 1 FROM TB_SYSTEM_INFO)",
                        "UPDATE TB_SYSTEM_INFO SET MASTER_DATE = ?", date);
    if (!scope.commit() || !all) return;
    settings::set("lastUpdTime", date);
    settings::set("beforeUpdVersion", versionText());
    settings::set(languageKey, catalogueLanguage());
}

// --- events and switches ----------------------------------------------------------------------------------

// What isn't sent stays as it was.
template<class T> struct Field {
    const char* member;
    T GameManager::*field;
};
constexpr Field<int> numbers[] = {
    {"exp2Event", &GameManager::expMultiplier2},
    {"event_buf", &GameManager::goldAndExpMultiplier},
    {"event", &GameManager::event},
    {"showDia", &GameManager::showDiamonds},
    {"xmasEvent", &GameManager::xmasEvent},
    {"itemTOcode", &GameManager::itemToCode},
    {"smsAgree", &GameManager::smsAgree},
    {"chartBoost", &GameManager::rewardedVideo},
    {"research", &GameManager::research},
};
constexpr Field<bool> switches[] = {
    {"newYearEvent", &GameManager::newYearEvent},
    {"showGame", &GameManager::showOtherGames},
    {"pushStatus", &GameManager::pushOn},
};
constexpr Field<std::string> addresses[] = {
    {"fullSizeBanner", &GameManager::fullSizeBanner},
    {"marketUrl", &GameManager::marketUrl},
    {"reviewUrl", &GameManager::reviewUrl},
};

void applyEvents(const Reply& reply) {
    GameManager& game = *GameManager::getInstance();
    for (auto [member, field] : numbers) game.*field = reply.integer(member, game.*field);
    for (auto [member, field] : switches) game.*field = reply.flag(member, game.*field);
    for (auto [member, field] : addresses)
        if (std::string address = reply.text(member); !address.empty()) game.*field = address;
    if (reply.has("event")) game.eventRate = reply.integer("eventRate", game.eventRate);
    game.polEvent = reply.integer("polEvent");
    for (size_t i = 0; i < game.polMultipliers.size(); ++i)
        game.polMultipliers[i] = reply["polMul"][i].asInteger(game.polMultipliers[i]);
    if (reply.has("eventNotice")) game.eventNotices.clear();
    for (Reply row : reply["eventNotice"])
        game.eventNotices.push_back({{"title", row.text("title")}, {"photoUrl", row.text("photoUrl")}});
    if (std::string page = reply.text("postUrl"); !page.empty()) game.setNoticeUrl(page);
    if (reply.text("ver") > versionText()) game.newerVersion = true;

    settings::set("threeYearEvent", reply.flag("threeYearEvent"));
    settings::set("newYearEvent", game.newYearEvent);
    if (reply.has("showGame")) settings::set("showGame", game.showOtherGames);
    for (const char* number : {"xmasEvent", "newGift"})
        if (reply.has(number)) settings::set(number, reply.integer(number));
    for (const char* address : {"imageUrl", "linkUrl"})
        if (reply.has(address)) settings::set(address, reply.text(address));
}

// An event of another app's: who has that installed gets a reward.
void applyPackage(const Reply& package) {
    if (!package.has("pkg_name") || !SystemApp::checkrequestPackage(package.text("pkg_name"))) return;
    GameManager::getInstance()->package = {.event = package.integer("eventNo"),
                                           .egg = package.integer("egg_no"),
                                           .amount = package.integer("amount"),
                                           .rewardType = package.text("rewardType"),
                                           .itemType = package.text("itemType"),
                                           .comment = package.text("itemComment")};
}

// --- the player's own -------------------------------------------------------------------------------------

void applyStatus(const Reply& reply, MasterData::News& news) {
    if (reply.has("point")) UserStatus::updateTotalRankPoint(reply.integer("point"));
    if (reply.has("rank")) UserStatus::updateRank(reply.integer("rank"));
    if (int gold = reply.integer("money")) {
        Reason reason("보상 지급");
        (void)InAppPurchase::receive({Reward::Gold, 0, gold}, [=] { return UserStatus::updateMoney(gold); });
    }
    int diamonds = reply.integer("cash");
    auto credit = [=] { return UserStatus::updateCash(diamonds, "다이아 보상"); };
    if (diamonds && InAppPurchase::receive({Reward::Diamonds, 0, diamonds}, credit)) {
        int balance = UserStatus::getCash();
        news.notices.push_back({text("diamondRewardMessage", diamonds, balance - diamonds, balance),
                                {{Reward::Diamonds, 0, diamonds}}});
    }
}

// The village asks again now and then, and nobody wants to read the same each time.
bool isNew(const std::string& words) {
    static std::set<std::string> heard;
    return heard.insert(words).second;
}

void readNews(const Reply& reply, MasterData::News& news) {
    if (reply.has("notice")) news.notices.push_back({reply.text("notice")});
    int version = SystemApp::getVersionCode();
    if (!reply.text("updateNotice").empty() &&
        settings::get("updateNotice", 0) < version) {  // once for each version
        settings::set("updateNotice", version);
        news.notices.insert(news.notices.begin(), {reply.text("updateNotice")});
    }
    for (Reply notice : reply["noticeList"]) news.notices.push_back({notice.asText()});
    std::erase_if(news.notices, [](const auto& notice) { return notice.words.empty(); });
    for (auto& notice : news.notices) notice.isNew = isNew(notice.words) || !notice.gain.empty();
    for (Reply pack : reply["resources"]) news.packs.push_back({pack.integer("no"), pack.text("url")});
}

}  // namespace

std::span<const Catalogue> MasterData::catalogues() { return allCatalogues; }

void MasterData::applyRaids(const Reply& reply) {
    GameManager& game = *GameManager::getInstance();
    game.raidChance = reply.integer("raid", game.raidChance);
    if (reply.has("raid") && game.raidChance == 0) settings::set("RAID_NOTICE", false);
    game.raidNotice = reply.text("raid_notice", game.raidNotice);
    if (reply.has("raidlist")) Raid::setRaidList(reply["raidlist"]);
    if (reply.has("raid_url")) settings::set("RAID_URL", reply.text("raid_url"));
}

// --- all of it --------------------------------------------------------------------------------------------

// The server takes nobody in now. What comes next, once the player has read so?
static void refuse(std::function<void()> then) { screenHooks.tell({text("networkError3"), std::move(then)}); }

void MasterData::onCompleteLoadGameData(const Reply& reply, const OnNews& then) {
    News news;
    if (!reply.has("result")) return then(&news);
    int result = reply.integer("result");
    if (result == -1) return refuse(device::exit);
    if (result == 0) {
        settings::set(languageKey, noLanguage);
        return refuse([] { screenHooks.open("Intro", fade(0.1)); });
    }

    heardAt = Clock::now();
    settings::set("dataReceived", 1);
    settings::set("keys", reply.integer("keys"));
    {
        db::Durable received;  // the server sends gifts only once
        storeCatalogues(reply);
        applyPackage(reply["pkg_event"]);
        RewardList::parseRewards(reply);
        RewardList::parseSleepRewards(reply["sleepItems"]);
        RewardList::parseSpecialRewards(reply["speReds"]);
        applyEvents(reply);
        if (!GameManager::getInstance()->event) Item::removeMyEtcItem(ItemNo::eventBall);
        applyStatus(reply, news);
    }
    applyRaids(reply);
    WarManager::getInstance()->read(reply);
    readNews(reply, news);
    settings::set("lastUpdVersion", versionText());

    if (std::string words = reply.text("noticeMsg"); !words.empty() && isNew(words))
        screenHooks.tell({words});
    if (std::string page = reply.text("mainEvent"); !page.empty() && isNew(page))
        EventManager::showEventBanner(page);
    auto goOn = [then, news] {
        WarManager::getInstance()->checkJoined();
        then(&news);
    };
    if (reply.integer("betaTest", 1) == 0 && GameManager::getInstance()->getUserNo())
        return LoginManager::logout(true, goOn);
    if (reply.integer("banned") == 1) {
        settings::set(languageKey, noLanguage);
        screenHooks.tell({reply.text("msg", reply.text("noticeMsg")), [] { LoginManager::logout(false); }});
        return;
    }
    goOn();
}
