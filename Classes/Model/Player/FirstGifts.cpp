/*
 * Gives new players their first egg, items and diamonds, each set in one database scope that is
 * committed last. The functions for the tutorial run the caller's finish() inside that scope, so a
 * step is not ended without its gift, nor the gift kept without the step.
 */
#include "Classes/Model/Player/FirstGifts.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"

namespace gifts {

// An item that the catalogue lacks is logged and counts as given, so it can't hold up the rest of
// a set.
static bool give(int item, int count, const char* reason) {
    if (Item::getItemByNo(item)) return Item::updateUserItemByNo(item, count, reason);
    GameManager::logError("gifts", __PRETTY_FUNCTION__, "no item " + std::to_string(item), reason);
    return true;
}

Dragon* drawFirstDragon() {
    std::vector<Dragon*> known;
    for (int no : {3, 5, 11, 15})
        if (Dragon* dragon = Dragon::getDragon(no)) known.push_back(dragon);
    return known.empty() ? nullptr : pick(known);
}

bool welcome(const Dragon& dragon) {
    constexpr auto reason = "신규 유저";
    constexpr std::pair<int, int> things[] = {{15, 2}, {1, 1}, {2, 1}, {3, 1}, {4, 1}};
    db::Scope scope;
    bool all = Item::updateUserItem(ItemType::Egg, dragon.getNo(), 1, reason);
    // After a failure `all` stays false and the remaining gifts are not tried.
    for (auto [item, count] : things) all = all && give(item, count, reason);
    return all && UserStatus::setUserGotFirstEgg() && scope.commit();
}

void replaceLostEgg() {
    constexpr auto reason = "투토리얼에서 획득";
    constexpr int incubator = 15;
    const Dragon* dragon = drawFirstDragon();
    db::Scope scope;
    // With no dragon to draw, neither the egg nor the incubator is given.
    if (dragon && Item::updateUserItem(ItemType::Egg, dragon->getNo(), 1, reason) &&
        give(incubator, 1, reason))
        (void)scope.commit();
}

bool giveStones(bool (*finish)()) {
    constexpr int waterStone = 12;
    db::Scope scope;
    return finish() && give(waterStone, 19, "투토리얼 동굴") && scope.commit();
}

bool rewardStep(bool (*finish)()) {
    db::Scope scope;
    return UserStatus::updateCash(stepDiamonds, "투토리얼 보상") && finish() && scope.commit();
}

bool rewardBeginner(bool (*finish)()) {
    db::Scope scope;
    bool all = UserStatus::updateCash(beginnersDiamonds, "레벨 다운 투토리얼") && finish();
    // Each of the six things is given ten times, and one failure also drops the diamonds and the
    // finished step.
    for (int thing : beginnersThings) all = all && give(thing, ofEach, "초기 가입유저 아이템지급");
    return all && scope.commit();
}

}  // namespace gifts
