#include "Classes/Breed/Breeding.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Dragon/Grown.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/clock.h"

#include <algorithm>

namespace breeding {

static bool isHeavenly(const Dragon& dragon) {
    return dragon.getType() == DragonType::Light || dragon.getType() == DragonType::Dark;
}

// --- parents ------------------------------------------------------------------------------------------

static std::vector<Ref<Dragon>> grownOnes() {
    std::vector<Ref<Dragon>> dragons = Dragon::getMyDragons();
    std::erase_if(dragons, [](const Dragon* dragon) {
        return dragon->isVisible() || !isGrown(dragon) || !Dragon::checkDragon(dragon->getNo()) ||
               !checkDungeonDragon(dragon->getTag());
    });
    return dragons;
}

std::vector<Ref<Dragon>> firstParents() {
    if (!Dragon::getVisibleDragon()) return {};
    std::vector<Ref<Dragon>> dragons = grownOnes();
    std::erase_if(dragons, [](const Dragon* dragon) { return !isHeavenly(*dragon); });
    return dragons;
}

std::vector<Ref<Dragon>> secondParents(const Dragon& first) {
    std::vector<Ref<Dragon>> dragons = grownOnes();
    bool isBarred = Dragon::checkDragonSpecial(first.getNo());
    std::erase_if(dragons, [&](const Dragon* dragon) {
        return dragon->getTypeStr() == first.getTypeStr() ||
               (isBarred && Dragon::checkDragonSpecial(dragon->getNo()));
    });
    return dragons;
}

// The parents that can have a child of its own kind, and the child. The first that fits counts.
static constexpr std::pair<int, int> specials[] = {{71, 98}, {72, 97}, {76, 99}};

static int specialChild(const Dragon& first, const Dragon& second) {
    for (auto [parent, child] : specials)
        if (first.getNo() == parent || second.getNo() == parent) return child;
    return 0;
}

bool drawSpecial(const Dragon& first, const Dragon& second) {
    return specialChild(first, second) && roll(100) < 20;
}

// --- time ---------------------------------------------------------------------------------------------

int64_t left(const Breed& breed) {
    int64_t duration = breed.special ? 21600 : 10800;
    return duration - std::max<int64_t>(0, Clock::seconds() - breed.time);
}

int priceFor(int64_t seconds) { return static_cast<int>(std::max<int64_t>(0, seconds) / 1800 + 1); }

Params checkParams(const Breed& breed) {
    return {{"start_time", std::to_string(breed.time)}, {"special", std::to_string(breed.special)}};
}

// --- the egg ------------------------------------------------------------------------------------------

static int kindOf(const Dragon& parent, const Dragon& other) {
    return Dragon::checkDragonSpecial(parent.getNo()) ? other.getNo() : parent.getNo();
}

int offspring(const Dragon& first, const Dragon& second, bool special, int chance) {
    if (int child = specialChild(first, second); special && child) return child;
    if (chance < 15) return kindOf(first, second);
    if (chance < 30) return kindOf(second, first);
    constexpr int ofLight = 1000, ofDarkness = 2000;  // added to the number of the kind
    bool isFirstKind = isHeavenly(second) && chance < 65;
    const Dragon &kind = isFirstKind ? first : second, &element = isFirstKind ? second : first;
    return kind.getNo() + (element.getType() == DragonType::Light ? ofLight : ofDarkness);
}

Result finish(int price) {
    Breed* breed = getDragonBreed();
    if (!breed) return {};
    Dragon *first = Dragon::getMyDragonByTag(breed->firstTag),
           *second = Dragon::getMyDragonByTag(breed->secondTag);
    if (!first || !second) return {deleteDragonBreed() ? Result::NoParents : Result::Failed};

    Dragon* child = Dragon::getDragon(offspring(*first, *second, breed->special, roll(100)));
    if (!child) child = Dragon::getDragon(kindOf(*second, *first));  // there is none of that element
    db::Scope scope;
    Reason reason("교배");
    if (!child || !deleteDragonBreed()) return {};
    EggChange egg = updateEgg(child->getNo(), 1);
    bool isPaid =
        price == 0 || (UserStatus::getCash() >= price && UserStatus::updateCash(-price, "즉시 교배"));
    if (egg == EggFailed || !isPaid || !scope.commit()) return {};
    return {Result::Hatched, child, egg == EggHonor};
}

}  // namespace breeding
