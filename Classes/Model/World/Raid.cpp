#include "Classes/Model/World/Raid.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/Receipts.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/clock.h"
#include "engine/base/events.h"
#include "engine/base/text.h"

#include <algorithm>
#include <span>

// --- those that go on now ---------------------------------------------------------------------------

namespace {

struct Current : Object {
    bool init() {
        events::listen(this, "state_wiped", [this] { raids.clear(); });
        return true;
    }
    std::vector<Ref<Raid>> raids;
};

std::vector<Ref<Raid>>& current() {
    static const Ref<Current> all = make<Current>();
    return all->raids;
}

}  // namespace

const std::vector<Ref<Raid>>& Raid::getRaidList() { return current(); }

void Raid::setRaidList(const Reply& rows) {
    current().clear();
    std::vector<int> numbers;
    for (Reply row : rows) {
        Raid* raid = current().emplace_back(create());
        raid->raidNo = row.integer("raidNo");
        raid->active = row.integer("active");
        raid->monsterNo = row.integer("monster_no");
        raid->monsterHp = row.integer("monster_hp");
        raid->setTime(row.integer("time"));
        numbers.push_back(raid->raidNo);
    }
    checkAvailable(numbers);
}

int Raid::getTime() const { return static_cast<int>(std::max<int64_t>(ends - Clock::seconds(), 0)); }
void Raid::setTime(int to) { ends = Clock::seconds() + to; }

bool Raid::updateUserRaidInfo(int raid) {
    return db::exec("Raid::updateUserRaidInfo", "DELETE FROM TB_RAID_INFO WHERE RAID_NO = ?", raid);
}

bool Raid::checkAvailable(const std::vector<int>& raids) {
    std::vector<int> stored;
    if (!db::each("Raid::checkAvailable", "SELECT RAID_NO FROM TB_RAID_INFO",
                  [&](const db::Row& row) { stored.push_back(row.integer(0)); }))
        return false;
    return std::all_of(stored.begin(), stored.end(), [&](int raid) {
        return std::count(raids.begin(), raids.end(), raid) || updateUserRaidInfo(raid);
    });
}

bool Raid::getRaidStart(int roll) {
    constexpr size_t most = 2;
    return current().size() <= most && roll < GameManager::getInstance()->raidChance;
}

// --- what is won ------------------------------------------------------------------------------------

namespace {

struct Chance {
    int weight;
    Reward bonus;
};

const Chance goldDragon[] = {
    {60, {Reward::Gold, 0, 10000}},  {60, {Reward::Gold, 0, 20000}},  {60, {Reward::Gold, 0, 30000}},
    {60, {Reward::Gold, 0, 40000}},  {50, {Reward::Gold, 0, 50000}},  {50, {Reward::Gold, 0, 60000}},
    {50, {Reward::Gold, 0, 70000}},  {25, {Reward::Gold, 0, 150000}}, {2, {Reward::Gold, 0, 500000}},
    {1, {Reward::Gold, 0, 1000000}}, {10, {Reward::Item, 91, 1}},     {15, {Reward::Item, 40, 1}},
    {15, {Reward::Item, 16, 1}},
};
const Chance star[] = {
    {2, {Reward::Egg, 313, 1}},
    {8, {Reward::Egg, 312, 1}},
    {80, {Reward::Egg, 311, 1}},
    {10, {Reward::Item, 446, 1}},
};
const Chance starter[] = {{40, {Reward::Egg, 313, 1}}, {60, {Reward::Egg, 312, 1}}};
const Chance helper[] = {{1, {Reward::Item, 445, 1}}};

constexpr int ownDragon = 0;
const Chance common[] = {
    {2, {Reward::Egg, ownDragon, 1}},   {1, {Reward::RankPoints, 0, 500}},
    {1, {Reward::RankPoints, 0, 1000}}, {1, {Reward::RankPoints, 0, 1500}},
    {1, {Reward::RankPoints, 0, 2000}}, {1, {Reward::RankPoints, 0, 3000}},
    {1, {Reward::Gold, 0, 5000}},       {1, {Reward::Gold, 0, 7000}},
    {1, {Reward::Gold, 0, 10000}},      {1, {Reward::Gold, 0, 15000}},
    {1, {Reward::Gold, 0, 20000}},      {1, {Reward::Item, 91, 1}},
    {1, {Reward::Item, 17, 1}},         {1, {Reward::Item, 40, 1}},
    {1, {Reward::Item, 16, 1}},         {1, {Reward::Item, 200, 3}},
    {1, {Reward::Item, 202, 3}},        {1, {Reward::Item, 201, 3}},
    {1, {Reward::Item, 203, 3}},        {1, {Reward::Item, 204, 3}},
};

// Dragons that fight as monsters.
struct Tamed {
    int monster, dragon;
};
constexpr Tamed tamed[] = {
    {69, 87},   {70, 88},   {71, 89},   {72, 90},   {73, 91},   {114, 175},
    {115, 167}, {116, 174}, {117, 178}, {118, 173}, {119, 168},
};

Reward drawBonus(int monster, bool isStarter) {
    if (monster == 79) return drawWeighted(goldDragon).bonus;
    if (monster == 163) return drawWeighted(star).bonus;
    if (monster == 164) return isStarter ? drawWeighted(starter).bonus : drawWeighted(helper).bonus;
    auto own = std::find_if(std::begin(tamed), std::end(tamed),
                            [&](const Tamed& one) { return one.monster == monster; });
    bool hasEgg = own != std::end(tamed);
    Reward bonus = drawWeighted(std::span(common).subspan(hasEgg ? 0 : 1)).bonus;
    if (bonus.kind == Reward::Egg) bonus.no = own->dragon;
    return bonus;
}

}  // namespace

std::vector<Reward> Raid::getRaidBonusItem(int monster, int count, bool starter, bool& raisedHonor) {
    Reason reason("레이드");
    std::vector<Reward> granted;
    for (int i = 0; i < count; ++i) {
        Reward bonus = drawBonus(monster, starter);
        if (!bonus.give(raisedHonor)) continue;
        if (bonus.kind == Reward::Egg)  // a raid's egg counts twice
            raisedHonor |= Honor::updateMyHonor(Honor::ofEggs);
        granted.push_back(bonus);
    }
    return granted;
}

static std::string receiptOf(int raid) { return receipts::keyOf("raid", raid); }

bool Raid::isRewarded(int raid) { return receipts::has(receiptOf(raid)); }

std::optional<std::vector<Reward>> Raid::reward(int raid, int monster, int count, bool starter,
                                                bool& raisedHonor) {
    constexpr int most = 10;  // whatever a server says
    db::Scope scope;
    if (isRewarded(raid) || !receipts::write(receiptOf(raid))) return {};
    std::vector<Reward> rewards = getRaidBonusItem(monster, std::clamp(count, 0, most), starter, raisedHonor);
    if (!scope.commit()) return {};
    return rewards;
}

// --- times ------------------------------------------------------------------------------------------

std::string Raid::getTimeFormatStr(int seconds) {
    seconds = std::max(seconds, 0);
    int minutes = seconds / 60;
    return minutes <= 60 ? format("%d'%02d''", minutes, seconds % 60)
                         : format("%d'%d'%02d''", minutes / 60, minutes % 60, seconds % 60);
}
