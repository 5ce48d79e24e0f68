#include "Classes/Mine/MineFloor.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Receipts.h"
#include "Classes/Model/Player/SkyStory.h"
#include "engine/base/clock.h"

#include <algorithm>

namespace mine {

static Stage stageOf(const std::string& code) {
    for (Stage stage : {Stage::Building, Stage::Raid, Stage::Open, Stage::Held})
        if (code == std::string(1, static_cast<char>(stage))) return stage;
    return Stage::None;
}

static Boss readBoss(const Reply& raid) {
    return {raid.integer("r_no"), raid.integer("hp"), raid.integer("maxhp"), raid.integer("att"),
            raid.integer("def")};
}

int Floor::todaysOre() const { return std::min(ore / 20, oreLeft); }

const char* oreState(int left, int whole) {
    int64_t quarters = int64_t{left} * 4;
    return left <= 0              ? "mine_mineral_amount1"
         : quarters > whole * 3LL ? "mine_mineral_amount4"
         : quarters > whole       ? "mine_mineral_amount3"
                                  : "mine_mineral_amount2";
}

// --- the lobby --------------------------------------------------------------------------------------------

static Floor readFloor(const Reply& row) {
    Reply info = row["info"];
    Floor floor{.no = row.integer("f_no"),
                .stage = stageOf(row.text("state")),
                .holder = row.text("name"),
                .holderNo = info.integer("dominate"),
                .ore = info.integer("t_mineral"),
                .oreLeft = info.integer("c_mineral"),
                .bids = row.integer("total")};
    if (floor.stage == Stage::Raid) floor.boss = readBoss(row["raid"]);
    return floor;
}

// Where rows tell when they were won, the server offers them until it knows that the player has them.
static std::vector<Prize> readPrizes(const Reply& rewards) {
    constexpr auto list = "mine";
    std::vector<Prize> prizes;
    std::vector<std::string> receipts = receipts::keysOf(list, rewards), offered;
    for (size_t i = 0; i < rewards.size(); ++i) {
        Reply row = rewards[i];
        const Item* item = Item::getItemByNo(row.integer("no"));
        Prize prize{row.integer("fn"), row.text("type"), item ? item->getName() : "", row.integer("cnt")};
        if (row.has("time")) {
            offered.push_back(receipts[i]);
            if (receipts::has(offered.back())) continue;
            prize.receipts = {offered.back()};
        }
        auto same = std::ranges::find_if(prizes, [&](const Prize& other) {
            return other.floor == prize.floor && other.kind == prize.kind;
        });
        if (same == prizes.end()) {
            prizes.push_back(prize);
        } else {
            same->count += prize.count;
            same->receipts.insert(same->receipts.end(), prize.receipts.begin(), prize.receipts.end());
        }
    }
    receipts::keepOnly(list, offered);
    return prizes;
}

void Lobby::read(const Reply& reply) {
    floors.clear();
    for (Reply row : reply["floorInfo"]) floors.push_back(readFloor(row));
    prizes = readPrizes(reply["reward"]);
    Reply own = reply["guild"];
    if (!own.isReadable()) return;
    guild = {own.integer("no"), own.integer("mLv")};
    if (!own.has("target")) return;
    rallyPoints.clear();
    for (Reply floor : own["target"]) rallyPoints.push_back(floor.asInteger());
}

std::vector<int> Lobby::ownFloors() const {
    std::vector<int> own;
    for (const Floor& floor : floors)
        if (guild && floor.stage == Stage::Held && floor.holderNo == guild->guild) own.push_back(floor.no);
    return own;
}

std::string textOf(const std::vector<int>& rallyPoints) {
    std::string text;
    for (int floor : rallyPoints) text += (text.empty() ? "" : "|") + std::to_string(floor);
    return text;
}

bool give(const std::vector<Prize>& prizes) {
    db::Scope scope;
    int count = 0;
    for (const Prize& prize : prizes) {
        count += prize.count;
        if (!std::ranges::all_of(prize.receipts, receipts::write)) return false;
    }
    return Item::updateUserItemByNo(skyStory::coin, count, "광산 보상 획득") && scope.commit();
}

// --- one floor --------------------------------------------------------------------------------------------

static Score readScore(const Reply& row) {
    return {row.integer("no"), row.integer("rank"), row.integer("score"), row.text("name")};
}

bool FloorDetail::read(const Reply& reply) {
    Reply info = reply["fInfo"];
    stage = stageOf(info.text("state"));
    if (stage == Stage::None) return false;
    ore = info.integer("t_mineral");
    oreLeft = info.integer("c_mineral");
    points = info.integer("t_contri");
    pointsLeft = info.integer("c_contri");
    holderNo = info.integer("dominate");
    biddingEnds = info.big("eTime");
    own = readScore(reply["myInfo"]);
    best.clear();
    if (stage == Stage::Raid) {
        boss = readBoss(reply["raid"]);
        stamina = std::clamp(reply.integer("stamina"), 0, mostStamina);
        nextStaminaAt = Clock::seconds() + reply.integer("time");
        return true;
    }
    if (stage == Stage::Building) {
        own.no = GameManager::getInstance()->getUserNo();
        own.name = GameManager::getInstance()->getUserNick();
    }
    for (Reply row : reply["rankList"]) best.push_back(readScore(row));
    sortRank();
    return true;
}

void FloorDetail::readOwnScore(const Reply& now) {
    constexpr int lastToEnter = 9;
    if (!now.isReadable()) return;
    own.score = now.integer("score");
    own.rank = now.integer("rank");
    auto entry = std::ranges::find(best, own.no, &Score::no);
    if (entry != best.end()) entry->score = own.score;
    else if (own.rank <= lastToEnter) best.push_back(own);
    sortRank();
}

// The list tells better than the server's number where the player stands: first among equals.
void FloorDetail::sortRank() {
    constexpr size_t shown = 10;
    auto value = [this](const Score& one) { return std::pair(one.score, one.no == own.no); };
    std::ranges::stable_sort(best, std::greater(), value);
    for (size_t i = 0; i < best.size(); ++i) {
        best[i].rank = static_cast<int>(i) + 1;
        if (own.no && best[i].no == own.no) own.rank = best[i].rank;
    }
    if (best.size() > shown) best.resize(shown);
}

float FloorDetail::built() const {
    if (points <= 0) return 0;
    return std::clamp(100 - static_cast<float>(pointsLeft) * 100 / static_cast<float>(points), 0.0f, 100.0f);
}

void FloorDetail::restStamina() {
    if (stamina >= mostStamina) return;
    ++stamina;
    nextStaminaAt = Clock::seconds() + secondsForStamina;
}

// --- what players give ------------------------------------------------------------------------------------

int pointsFor(std::array<int, 3> counts) {
    std::ranges::sort(counts);
    auto [least, middle, most] = counts;
    int64_t points = 10 * int64_t{least} + 3 * int64_t{middle - least} + (most - middle);
    return static_cast<int>(std::min<int64_t>(points, INT32_MAX));
}

std::optional<Target> targetOf(const FloorDetail& floor) {
    int rank = floor.own.rank;
    if (rank == 1) return {};
    Target target{.rank = rank == 2 || rank == 3 ? rank - 1 : 3};
    auto ahead = std::ranges::find(floor.best, target.rank, &Score::rank);
    target.medals = (ahead == floor.best.end() ? 0 : ahead->score) - floor.own.score;
    return target;
}

}  // namespace mine
