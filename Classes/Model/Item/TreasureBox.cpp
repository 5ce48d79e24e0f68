/*
 * Fills boxes with prizes and gives them to the player in one transaction, so that a failure
 * returns an empty box. open() draws by kind or takes known prizes, drops those that the catalogue
 * lacks and gives the rest. unlock() wraps open() and adds the price of box and key, while
 * unpack() gives prizes drawn elsewhere at the price of the present. The beach box depends on a
 * date in the database, which open() writes and isTreasureBoxVisible() compares with the server's
 * day.
 */
#include "Classes/Model/Item/TreasureBox.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <chrono>

// --- what lies in which box ---------------------------------------------------------------------------

namespace {

constexpr int noEgg = -1000;  // that anybody knows

Reward someDiamonds() { return {Reward::Diamonds, 0, randomInt(1, 2)}; }

Reward someGold() {
    // The weights add up to 10, so 1000 gold comes in half of the draws, 3000 in three of ten and
    // 5000 in two of ten.
    static const RewardChances amounts{
        {5, {0}, 1000, Reward::Gold}, {3, {0}, 3000, Reward::Gold}, {2, {0}, 5000, Reward::Gold}};
    return drawReward(amounts);
}

Reward darkEgg() {
    Item* egg = Item::getRandomEgg(Item::EggDraw::Adventure, "D", -1);
    return {Reward::Egg, egg ? egg->getNo() : noEgg};
}

std::vector<Reward> drawPrizes(TreasureBox::Kind kind) {
    // Weights count within their own table only. Those of cardCode add up to 100 and read as
    // percentages; those of darkGems add up to 50, so its first line has 30 of 50, or 60%, shared
    // by three gems.
    static const RewardChances beach{{1, {16, 15, 18, 17}}},
        cardCode{{50, {16, 15, 18, 91, 17}}, {3, {302}, 15}, {8, {302}, 5}, {16, {301}, 30}, {23, {301}, 20}},
        gems{{1, {48, 39, 36}}},
        darkGems{{30, {161, 164, 167}}, {15, {162, 165, 168}}, {4, {169, 171}}, {1, {170, 172}}},
        bottles{{1, {18}}, {3, {16}}, {3, {42}}, {4, {40}}, {2, {17}}};
    switch (kind) {
    case TreasureBox::Beach: return {someDiamonds(), someGold(), drawReward(beach)};
    case TreasureBox::CardCode: return {someDiamonds(), someGold(), drawReward(cardCode)};
    case TreasureBox::Secret: {
        Item* bottle = Item::getRandomCashItem(roll(50) == 0);
        // Item 16 stands in when no bottle could be drawn, so the box still has its third prize.
        return {drawReward(gems), darkEgg(), {Reward::Item, bottle ? bottle->getNo() : 16}};
    }
    case TreasureBox::Dark: {
        // A repeated number is a heavier one: 53 fills three of the five places and is drawn three
        // times as often as 198 or 34.
        static const RewardChances rareEggs{{1, {198, 34, 53, 53, 53}, 1, Reward::Egg}};
        bool isRare = roll(20) >= 15;
        return {drawReward(darkGems), drawReward(bottles), isRare ? drawReward(rareEggs) : darkEgg()};
    }
    // Tournament prizes come from the caller, so open() doesn't draw for this kind.
    case TreasureBox::Tournament: break;
    }
    return {};
}

// The server's day, in a zone that no phone can change.
int today() {
    using namespace std::chrono;
    sys_seconds now{seconds(std::atoll(settings::get("lastUpdTime", "").c_str()))};
    year_month_day date{floor<days>(now)};
    // Years count from 1900 and months from 0: year 2000, month 3, day 5 gives 100 * 10000 + 2 *
    // 100 + 5 = 1000205. A later day is always a greater number, which the comparison with
    // OPEN_BOX_DATE relies on.
    return (static_cast<int>(date.year()) - 1900) * 10000 +
           (static_cast<int>(static_cast<unsigned>(date.month())) - 1) * 100 +
           static_cast<int>(static_cast<unsigned>(date.day()));
}

// The rest is given all the same.
void leaveUnknown(std::vector<Reward>& prizes) {
    std::erase_if(prizes, [](const Reward& prize) {
        if (prize.isKnown()) return false;
        logLine(format("TreasureBox: nobody knows prize %d of kind %d", prize.no, prize.kind));
        return true;
    });
}

}  // namespace

TreasureBox TreasureBox::open(Kind kind, std::vector<Reward> known) {
    // Indexed by Kind, so the order must follow the enum.
    constexpr const char* reasons[] = {"해안가 보물 상자", "카드코드 보물상자", "토너먼트 보물상자",
                                       "비밀 상자", "어둠의 상자"};
    if (kind == Beach && !isTreasureBoxVisible()) return {};
    Reason reason(reasons[kind]);
    // Prizes passed in count for a tournament only; every other kind draws its own.
    TreasureBox box{kind == Tournament ? std::move(known) : drawPrizes(kind)};
    leaveUnknown(box.prizes);

    db::Scope scope;
    for (Reward& prize : box.prizes)
        if (!prize.give(box.raisedHonor)) return {};
    // The day is stored in the same scope as the prizes. Stored apart, a failure between the two
    // could give the prizes and leave the box to be opened again.
    if (kind == Beach && !db::exec("TreasureBoxPopup::updateTreasureBoxOpenDate",
                                   "UPDATE TB_USER SET OPEN_BOX_DATE = ?", today()))
        return {};
    return scope.commit() ? box : TreasureBox{};
}

// --- boxes with a lock --------------------------------------------------------------------------------

static constexpr int masterKey = 178;
// Every box but the dark one takes key 93.
static int ownKey(int box) { return box == ItemNo::darkBox ? 174 : 93; }

bool TreasureBox::hasKey(int item) {
    return Item::getMyEtcItem(ownKey(item)) || Item::getMyEtcItem(masterKey);
}

TreasureBox TreasureBox::unlock(int item) {
    if (!hasKey(item) || !Item::getMyEtcItem(item)) return {};
    // The box's own key goes first; the master key, which fits either box, is spent only when that
    // one is missing.
    int key = Item::getMyEtcItem(ownKey(item)) ? ownKey(item) : masterKey;
    // This scope encloses the one in open(), so box and key are paid for good only if prizes came
    // out.
    db::Scope scope;
    if (!Item::updateUserItemByNo(item, -1) || !Item::updateUserItemByNo(key, -1)) return {};
    TreasureBox box = open(item == ItemNo::darkBox ? Dark : Secret);
    return !box.prizes.empty() && scope.commit() ? box : TreasureBox{};
}

TreasureBox TreasureBox::unpack(int item, std::vector<Reward> drawn) {
    if (!Item::getMyEtcItem(item)) return {};
    TreasureBox box{std::move(drawn)};
    // Unknown prizes go before anything is paid: a present of which nothing remains is kept.
    leaveUnknown(box.prizes);
    if (box.prizes.empty()) return {};
    db::Scope scope;
    if (!Item::updateUserItemByNo(item, -1, "동굴")) return {};
    for (Reward& prize : box.prizes) {
        // The reason depends on the kind of prize, so each prize gets its own for the time it is
        // being given.
        Reason reason(PresentChoiceManager::reasonFor(item, prize.kind));
        if (!prize.give(box.raisedHonor)) return {};
    }
    return scope.commit() ? box : TreasureBox{};
}

// A box that still waits on another day is a mission of its own.
bool TreasureBox::isTreasureBoxVisible() {
    // Without a stored date the value is 0, which is before any day, and the box shows.
    int opened = db::value("TreasureBoxPopup::isTreasureBoxVisible", "SELECT OPEN_BOX_DATE FROM TB_USER", 0);
    if (opened >= today()) {
        // Clearing the mark lets the next box start its own wait.
        settings::set("OPENBOXFLAG", 0);
        settings::set("OPENBOXDATE", 0);
        return false;
    }
    constexpr int hours = 100;  // the stored number ends with the hour
    int day = Util::today();
    // Only the first look at a waiting box notes the day; later looks must leave it alone, or the
    // wait would never grow.
    if (settings::get("OPENBOXFLAG", 0) == 0) {
        settings::set("OPENBOXFLAG", 1);
        settings::set("OPENBOXDATE", day * hours);
    }
    // Dividing by 100 drops the hour. On the day that was noted both sides are equal and the
    // mission stays as it is; from the next day on, each call reports it, including the one from
    // open().
    if (day > settings::get("OPENBOXDATE", 0) / hours) Quest::updateQuestStatus("BOXNOTOPEN");
    return true;
}
