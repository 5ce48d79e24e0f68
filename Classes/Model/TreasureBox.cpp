#include "Classes/Model/TreasureBox.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon.h"
#include "Classes/Model/Item.h"
#include "Classes/Model/Quest.h"
#include "Classes/Model/UserStatus.h"
#include "engine/base/clock.h"
#include "engine/draw/sprite.h"
#include "engine/files/settings.h"

#include <ctime>

// --- prizes -------------------------------------------------------------------------------------------

std::string Prize::name() const {
    std::string number = std::to_string(amount);
    switch (kind) {
    case Gold: return number + " " + text("goldUnit");
    case Diamonds: return number + " " + text("diaName");
    case RankPoints: return number + " R.P";
    case Egg: return ::Item::getEggByNo(no)->getName();
    case Item: break;
    }
    ::Item* item = ::Item::getItemByNo(no);
    return (item ? item->getName() : "") + (amount > 1 ? " x " + number : "");
}

Sprite* Prize::picture() const {
    switch (kind) {
    case Gold: return Sprite::frame("item/medium/gold");
    case Diamonds: return Sprite::frame("item/medium/dia");
    case RankPoints: return Sprite::frame("colosseum/icon_ranking_point");
    case Egg: return Dragon::getDragon(no)->getThumbnailSprite(false);
    case Item: break;
    }
    ::Item* item = ::Item::getItemByNo(no);
    return item ? item->getItemSpriteMedium() : nullptr;
}

static bool give(const Prize& prize, const std::string& reason, bool& raisedHonor) {
    switch (prize.kind) {
    case Prize::Item: return Item::updateUserItemByNo(prize.no, prize.amount, reason);
    case Prize::Gold: return UserStatus::updateMoney(prize.amount);
    case Prize::Diamonds: return UserStatus::updateCash(prize.amount, reason);
    case Prize::RankPoints: return prize.amount > 9999 || UserStatus::increaseTotalRankPoint(prize.amount);
    case Prize::Egg: break;
    }
    Dragon::EggChange change = Dragon::updateEgg(prize.no, prize.amount);
    raisedHonor |= change == Dragon::EggHonor;
    return change != Dragon::EggFailed;
}

// --- what lies in which box ---------------------------------------------------------------------------

namespace {

// One of the numbers, each as likely as it weighs.
struct Chance {
    int weight;
    std::vector<int> numbers;
    int amount = 1;
};
Prize draw(const std::vector<Chance>& chances, Prize::Kind kind = Prize::Item) {
    const Chance& chance = drawWeighted(chances);
    return {kind, pick(chance.numbers), chance.amount};
}

Prize someDiamonds() { return {Prize::Diamonds, 0, randomInt(1, 2)}; }

Prize someGold() {
    static const std::vector<Chance> amounts{{5, {0}, 1000}, {3, {0}, 3000}, {2, {0}, 5000}};
    return draw(amounts, Prize::Gold);
}

Prize darkEgg() {
    Item* egg = Item::getRandomEgg(Item::EggDraw::Adventure, "D", -1);
    return {Prize::Egg, egg ? egg->getNo() : 0};
}

std::vector<Prize> drawPrizes(TreasureBox::Kind kind) {
    static const std::vector<Chance> beach{{1, {16, 15, 18, 17}}},
        cardCode{{50, {16, 15, 18, 91, 17}}, {3, {302}, 15}, {8, {302}, 5}, {16, {301}, 30}, {23, {301}, 20}},
        gems{{1, {48, 39, 36}}},
        darkGems{{30, {161, 164, 167}}, {15, {162, 165, 168}}, {4, {169, 171}}, {1, {170, 172}}},
        bottles{{1, {18}}, {3, {16}}, {3, {42}}, {4, {40}}, {2, {17}}};
    switch (kind) {
    case TreasureBox::Beach: return {someDiamonds(), someGold(), draw(beach)};
    case TreasureBox::CardCode: return {someDiamonds(), someGold(), draw(cardCode)};
    case TreasureBox::Secret: {
        Item* bottle = Item::getRandomCashItem(roll(50) == 0);
        return {draw(gems), darkEgg(), {Prize::Item, bottle ? bottle->getNo() : 16}};
    }
    case TreasureBox::Dark: {
        static const std::vector<Chance> rareEggs{{15, {0}}, {1, {198}}, {1, {34}}, {3, {53}}};
        Prize egg = draw(rareEggs, Prize::Egg);
        return {draw(darkGems), draw(bottles), egg.no ? egg : darkEgg()};
    }
    case TreasureBox::Tournament: break;
    }
    return {};
}

// The server's day.
int today() {
    auto seconds = static_cast<std::time_t>(std::atoll(settings::get("lastUpdTime", "").c_str()));
    std::tm day{};
    localtime_r(&seconds, &day);
    return day.tm_year * 10000 + day.tm_mon * 100 + day.tm_mday;
}

}  // namespace

TreasureBox TreasureBox::open(Kind kind, std::vector<Prize> known) {
    constexpr const char* reasons[] = {"해안가 보물 상자", "카드코드 보물상자", "토너먼트 보물상자",
                                       "비밀 상자", "어둠의 상자"};
    if (kind == Beach && !isTreasureBoxVisible()) return {};
    std::string& reason = GameManager::getInstance()->reason;
    reason = reasons[kind];
    TreasureBox box{kind == Tournament ? std::move(known) : drawPrizes(kind)};
    // Without a dragon that fits, there is no egg.
    std::erase_if(box.prizes, [](const Prize& prize) { return prize.kind == Prize::Egg && !prize.no; });

    db::Scope scope;
    for (const Prize& prize : box.prizes)
        if (!give(prize, reasons[kind], box.raisedHonor)) return {};
    if (kind == Beach && !db::exec("TreasureBoxPopup::updateTreasureBoxOpenDate",
                                   "UPDATE TB_USER SET OPEN_BOX_DATE = ?", today()))
        return {};
    return scope.commit() ? box : TreasureBox{};
}

// --- boxes with a lock --------------------------------------------------------------------------------

static constexpr int darkBox = 173, masterKey = 178;
static int ownKey(int box) { return box == darkBox ? 174 : 93; }

bool TreasureBox::hasKey(int item) {
    return Item::getMyEtcItem(ownKey(item)) || Item::getMyEtcItem(masterKey);
}

TreasureBox TreasureBox::unlock(int item) {
    if (!hasKey(item) || !Item::getMyEtcItem(item)) return {};
    std::string reason = GameManager::getInstance()->reason;
    int key = Item::getMyEtcItem(ownKey(item)) ? ownKey(item) : masterKey;
    db::Scope scope;
    if (!Item::updateUserItemByNo(item, -1, reason) || !Item::updateUserItemByNo(key, -1, reason)) return {};
    TreasureBox box = open(item == darkBox ? Dark : Secret);
    return !box.prizes.empty() && scope.commit() ? box : TreasureBox{};
}

// A box that waits for more than a day is a mission of its own.
bool TreasureBox::isTreasureBoxVisible() {
    int opened = db::value("TreasureBoxPopup::isTreasureBoxVisible", "SELECT OPEN_BOX_DATE FROM TB_USER", 0);
    if (opened >= today()) {
        settings::set("OPENBOXFLAG", 0);
        settings::set("OPENBOXDATE", 0);
        return false;
    }
    constexpr int day = 24 * 60 * 60;
    auto now = static_cast<int>(Clock::now());
    if (settings::get("OPENBOXFLAG", 0) == 0) {
        settings::set("OPENBOXFLAG", 1);
        settings::set("OPENBOXDATE", now);
    }
    if (now - settings::get("OPENBOXDATE", 0) >= day) Quest::updateQuestStatus("BOXNOTOPEN");
    return true;
}
