/*
 * Keeps the player's friendship level and points in a table of one row, and reads the points that
 * each level needs from the catalogue. updateMyRate() changes only a row that is there already,
 * and getMyRate() is what creates it.
 */
#include "Classes/Model/Player/FriendlyRate.h"

#include "Classes/Model/World/Catalogue.h"

FriendlyRate* FriendlyRate::getMyRate() {
    FriendlyRate* mine = nullptr;
    auto read = [&](const db::Row& row) {
        mine = create();
        row.read(0, mine->level, mine->rate, mine->targetRate);
    };
    // The insert does nothing once a row exists. The inner query takes the highest level up to one
    // above the player's: at level 3 that is 4, and at the last level it is that level itself.
    bool done =
        db::exec("FriendlyRate::getMyRate1",
                 "INSERT INTO TB_MY_FRIENDLY_RATE (LEVEL, FRIENDLY_RATE) SELECT 0, 0 "
                 "WHERE NOT EXISTS (SELECT 1 FROM TB_MY_FRIENDLY_RATE)") &&
        db::each("FriendlyRate::getMyRate2",
                 "SELECT LEVEL, FRIENDLY_RATE, (SELECT FRIENDLY_RATE FROM TB_FRIENDLY_RATE WHERE LEVEL <= "
                 "mine.LEVEL + 1 ORDER BY LEVEL DESC LIMIT 1) FROM TB_MY_FRIENDLY_RATE AS mine LIMIT 1",
                 read);
    return done ? mine : nullptr;
}

bool FriendlyRate::updateMyRate(int newLevel, int points) {
    // The points are added, but the level replaces the old one, so the caller works it out
    // beforehand.
    return db::exec("FriendlyRate::updateMyRate",
                    "UPDATE TB_MY_FRIENDLY_RATE SET FRIENDLY_RATE = FRIENDLY_RATE + ?, LEVEL = ?", points,
                    newLevel);
}

FriendlyRate* FriendlyRate::getMaxLevelData() {
    // An empty catalogue gives level 0 with 0 points, not null.
    FriendlyRate* last = create();
    bool done = db::each("FriendlyRate::getMaxLevelData",
                         "SELECT LEVEL, FRIENDLY_RATE FROM TB_FRIENDLY_RATE ORDER BY LEVEL DESC LIMIT 1",
                         [&](const db::Row& row) { row.read(0, last->level, last->rate); });
    return done ? last : nullptr;
}

bool FriendlyRate::updateFriendlyRateDataSet(const Reply& rows) {
    static const CatalogueTable table("TB_FRIENDLY_RATE", {{"LEVEL"}, {"FRIENDLY_RATE"}});
    return table.store("FriendlyRate::updateFriendlyRateDataSet", rows);
}
