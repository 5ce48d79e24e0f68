#include "Classes/Spirit/Growing.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Spirit/Summoning.h"

#include <algorithm>

namespace growing {

// By degree, then by the level of enhancement.
static constexpr int needs[4][4] = {
    {12, 13, 14, 14}, {34, 37, 40, 42}, {100, 109, 118, 126}, {298, 325, 352, 378}};
static constexpr int gains[4][5] = {
    {10, 11, 12, 13, 14}, {25, 27, 30, 32, 35}, {62, 68, 75, 81, 87}, {156, 171, 187, 203, 218}};

static size_t rowOf(const Spirit& spirit) { return static_cast<size_t>(std::clamp(spirit.degree, 1, 4) - 1); }
static size_t columnOf(int level) {
    return static_cast<size_t>(std::clamp(level, 1, Spirit::mostEnhanced) - 1);
}

Enhancement preview(const Spirit& target, const Spirit::List& materials) {
    const auto& need = needs[rowOf(target)];
    int points = target.enhanceVal;
    for (const Spirit& material : materials) points += gains[rowOf(material)][columnOf(material.enhance)];
    int level = target.enhance;
    while (level < Spirit::mostEnhanced && points >= need[columnOf(level)]) points -= need[columnOf(level++)];
    int full = need[std::size(need) - 1];
    if (level >= Spirit::mostEnhanced) return {level, full, full, full};
    // The gauge is full one point before the next level, but for the last one.
    return {level, points, points, need[columnOf(level)] - (level < Spirit::mostEnhanced - 1)};
}

int priceOf(const Spirit::List& materials) {
    if (ScenarioManager::getSkyCastleScenarioStatus() == skyStory::enhances) return 0;
    int price = 0;
    for (const Spirit& material : materials) price += 50 << rowOf(material);
    return price;
}

static bool pay(int price, const char* reason) {
    return !price || (Item::getItemInfo(skyStory::coin) >= price &&
                      Item::updateUserItemByNo(skyStory::coin, -price, reason));
}

bool enhance(int key, const Spirit::List& materials) {
    auto target = Spirit::getSpiritAtKeyNo(key);
    if (!target || materials.empty()) return false;
    Enhancement result = preview(*target, materials);
    target->enhance = result.level;
    target->enhanceVal = result.points;
    bool isFirst = skyStory::awaitsEnhancement();
    db::Scope scope;
    auto useUp = [=](const Spirit& material) {
        return material.keyNo != key && Spirit::deleteSpiritAtNo(material.keyNo);
    };
    if (!pay(priceOf(materials), "정령강화") || !Spirit::updateSpirit(*target) ||
        !std::ranges::all_of(materials, useUp) || !scope.commit())
        return false;
    if (isFirst) skyStory::enhanced();
    return true;
}

// --- evolving ---------------------------------------------------------------------------------------------

const char* whyNot(const Spirit& spirit) {
    constexpr int greatest = 4;
    bool isGrown = spirit.level >= spirit.getMaxLevel();
    if (spirit.enhance < Spirit::mostEnhanced)
        return isGrown ? "spirit_evol_error_enhan" : "spirit_evol_error_both";
    if (!isGrown) return "spirit_evol_error_level";
    return spirit.degree >= greatest ? "spirit_evol_error_full_degree" : nullptr;
}

const char* whyNot(const Spirit& first, const Spirit& second) {
    bool sameDegree = first.degree == second.degree, sameElement = first.element == second.element;
    if (sameDegree && sameElement) return nullptr;
    return sameElement ? "spirit_evol_error2_degree"
         : sameDegree  ? "spirit_evol_error2_element"
                       : "spirit_evol_error2_both";
}

int evolutionPrice(int degree) {
    static constexpr int prices[] = {1000, 1250, 1750};
    return prices[std::clamp(degree, 1, 3) - 1];
}

bool evolve(int first, int second, Spirit& result) {
    db::Scope scope;
    return Spirit::addSpirit(result) && Spirit::deleteSpiritAtNo(first) && Spirit::deleteSpiritAtNo(second) &&
           scope.commit();
}

const Exchange evolution{"spirit evolution",
                         {.path = "spirit/spirit_evolution.php",
                          .judge = [](const Reply& reply) { return judgeSpirit(reply, "r"); },
                          .receive =
                              [](Exchange::End& end) {
                                  auto result = readSpirit(end.reply["spirit"]);
                                  return result && evolve(end.asked.integer("sp_1"),
                                                          end.asked.integer("sp_2"), *result);
                              },
                          .words = nameOfLate}};

bool isFree(const Spirit& spirit) { return !Exchange::isHeld("spirit", spirit.keyNo); }

bool buyRoom() {
    constexpr int places = 4;
    db::Scope scope;
    return UserStatus::updateCash(-roomPrice, "인벤확장") && UserStatus::updateInvenCount(places) &&
           scope.commit();
}

}  // namespace growing
