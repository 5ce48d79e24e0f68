#include "Classes/Temple/RuneMagic.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>
#include <cmath>

static constexpr auto reason = "앤찬트";
static constexpr int firstStone = 208;  // one for each ability

static int stonesAt(int grade) { return 25 * (grade + 1); }
static int goldAt(int grade) { return 300000 * (grade + 1); }
int RuneMagic::stonesFor(int accessory) { return stonesAt(Item::getEnchantedGrade(accessory)); }
int RuneMagic::goldFor(int accessory) { return goldAt(Item::getEnchantedGrade(accessory)); }

// --- what may come of it ----------------------------------------------------------------------------------

// Values have one decimal.
static double rounded(double value) { return std::round(value * 10) / 10; }

RuneMagic::Range RuneMagic::rangeFor(int accessory) {
    double value = Item::getEnchantedValue(accessory);
    return value == 0 ? Range{1, 3} : Range{value + 0.1, value + 2};
}

// Each retry draws a little more.
static double bonusAfter(int retries) { return std::min(retries * 0.1, 1.0); }

RuneMagic::Range RuneMagic::retryRange() const {
    double from = previous, bonus = bonusAfter(retries);
    return from == 0 ? Range{1 + bonus, 3} : Range{from + bonus + 0.1, from + 2};
}

static double drawFrom(double previous, double bonus) {
    double value = (previous == 0 ? 1 : previous) + (roll(20) + 1) / 10.0;
    return rounded(value <= rounded(previous + (previous < 1 ? 2 : 1)) ? value + bonus : value);
}

// --- drawing ----------------------------------------------------------------------------------------------

RuneMagic::RuneMagic(int accessory, int withStone, double before, int retriesSoFar) :
    tag(accessory),
    stone(withStone),
    previous(static_cast<float>(before)),
    retries(retriesSoFar) {}

bool RuneMagic::store(int grade) {
    double value = drawFrom(rounded(previous), bonusAfter(retries + 1));
    return Item::updateEnchantedItemInfo(tag, stone, value, grade);
}

std::optional<RuneMagic> RuneMagic::draw(int accessory, int stone) {
    int grade = Item::getEnchantedGrade(accessory);
    double value = Item::getEnchantedValue(accessory);
    if (grade >= highestGrade || Item::getItemInfo(stone) < stonesAt(grade)) return {};
    RuneMagic magic(accessory, stone, value, 0);
    magic.last = {value, grade, false};
    Reason why(reason);
    db::Scope scope;
    if (!Item::updateUserItemByNo(stone, -stonesAt(grade)) || !UserStatus::updateMoney(-goldAt(grade)) ||
        !magic.open() || !magic.store(grade + 1) || !scope.commit())
        return {};
    return magic;
}

bool RuneMagic::drawAgain() {
    int price = retryPrice(), before = retries;
    last = {Item::getEnchantedValue(tag), Item::getEnchantedGrade(tag), true};
    db::Scope scope;
    if (UserStatus::getCash() < price || !UserStatus::updateCash(-price, "탈부착 강화") ||
        !store(last.grade) || !Item::updateRetryCount(tag) || !scope.commit())
        return false;
    retries = before + 1;
    return true;
}

// --- what is kept of it -----------------------------------------------------------------------------------

bool RuneMagic::open() const {
    const Item* accessory = Item::getMyAccItem(tag);
    if (!accessory || !Item::insertEnchantItem(tag, accessory->getNo(), rounded(previous))) return false;
    for (int i = 0; i < retries; ++i)
        if (!Item::updateRetryCount(tag)) return false;
    return true;
}

std::optional<RuneMagic> RuneMagic::unfinished() {
    auto attempt = Item::loadOkBtnClicked();
    if (!attempt || !Item::getMyAccItem(attempt->tag)) return {};
    int stone = firstStone + std::max(Item::getEnchantedType(attempt->tag) - 1, 0);
    return RuneMagic(attempt->tag, stone, attempt->previous, attempt->retries);
}

bool RuneMagic::undo() {
    int before = retries;
    db::Scope scope;
    if (last.isRetry) {
        retries = before - 1;
        if (!UserStatus::updateCash(retryPrice(), "탈부착 강화 통신 실패시 지급") || !open()) return false;
    } else {
        Reason why(reason);
        if (!Item::updateUserItemByNo(stone, stonesAt(last.grade)) ||
            !UserStatus::returnMoney(goldAt(last.grade)) || !take())
            return false;
    }
    return Item::updateEnchantedItemInfo(tag, stone, last.value, last.grade) && scope.commit();
}

bool RuneMagic::take() { return Item::updateOkBtnClicked(tag); }
