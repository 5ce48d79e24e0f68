/*
 * Counts two things that events bring, gift points and maple leaves, each in a table of its own.
 * The update functions create the row when it is missing and then add to it; spend() and
 * payReward() check the balance before they take from it.
 */
#include "Classes/Model/Player/GiftPoint.h"

#include "Classes/Manager/Database.h"
#include "engine/base/text.h"

#include <algorithm>

int GiftPoint::getGiftPoint() {
    return db::value("GiftPoint::getGiftPoint", "SELECT POINT FROM TB_GIFT_POINT", 0);
}

// The limit is tested before adding, so 95 and 10 make 105. From then on nothing is added until
// spend() takes 100 and leaves 5.
void GiftPoint::updateGiftPoint(int points) {
    (void)db::storeOnly(
        "GiftPoint::updateGiftPoint",
        "INSERT INTO TB_GIFT_POINT (POINT) SELECT 0 WHERE NOT EXISTS (SELECT 1 FROM TB_GIFT_POINT)",
        "UPDATE TB_GIFT_POINT SET POINT = POINT + ? WHERE POINT < 100", points);
}

bool GiftPoint::spend() {
    // The balance is read first because an UPDATE that matches no row is no error in SQL and
    // wouldn't show that the gauge was short.
    return getGiftPoint() >= full &&
           db::exec("GiftPoint::spend", "UPDATE TB_GIFT_POINT SET POINT = POINT - 100 WHERE POINT >= 100");
}

// --- maple leaves -----------------------------------------------------------------------------------------

int GiftPoint::getMapleCount() {
    return db::value("GiftPoint::getMapleCount", "SELECT MAPLE_COUNT FROM TB_MAPLE_EVENT", 0);
}

void GiftPoint::updateMapleCount(int leaves) {
    (void)db::storeOnly("GiftPoint::updateMapleCount",
                        "INSERT INTO TB_MAPLE_EVENT (MAPLE_COUNT) SELECT 0"
                        " WHERE NOT EXISTS (SELECT 1 FROM TB_MAPLE_EVENT)",
                        "UPDATE TB_MAPLE_EVENT SET MAPLE_COUNT = MAPLE_COUNT + ?", leaves);
}

std::array<bool, GiftPoint::rewards> GiftPoint::getMapleCheck() {
    // Without a row all marks stay false.
    std::array<bool, rewards> checks{};
    (void)db::each("GiftPoint::getMapleCheck",
                   "SELECT CHECK_1, CHECK_2, CHECK_3, CHECK_4, CHECK_5, CHECK_6, CHECK_7, CHECK_8, CHECK_9,"
                   " CHECK_10, CHECK_11, CHECK_12 FROM TB_MAPLE_EVENT",
                   [&](const db::Row& row) {
                       for (int i = 0; i < rewards; ++i) checks[static_cast<size_t>(i)] = row.integer(i) == 1;
                       return false;
                   });
    return checks;
}

bool GiftPoint::payReward(int slot, int price) {
    // The range is tested first, since slot - 1 then serves as an index. A reward that is already
    // marked can't be paid for twice.
    if (slot < 1 || slot > rewards || getMapleCount() < price ||
        getMapleCheck()[static_cast<size_t>(slot - 1)])
        return false;
    // A column name can't be bound as a parameter, so there is one statement per slot, built once:
    // slot 3 uses statements[2], which sets CHECK_3.
    static const auto statements = [] {
        std::array<std::string, rewards> all;
        for (int i = 0; i < rewards; ++i)
            all[static_cast<size_t>(i)] =
                format("UPDATE TB_MAPLE_EVENT SET MAPLE_COUNT = MAPLE_COUNT - ?, CHECK_%d = 1", i + 1);
        return all;
    }();
    // Leaves and mark change in a single UPDATE, so one can't be stored without the other.
    return db::exec("GiftPoint::payReward", db::Sql::built(statements[static_cast<size_t>(slot - 1)]), price);
}

bool GiftPoint::isAllClear() {
    return std::ranges::all_of(getMapleCheck(), [](bool has) { return has; });
}
