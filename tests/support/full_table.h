#pragma once

#include "Classes/Manager/Database.h"

#include <gtest/gtest.h>

// As long as it is there, the device has no room for what would go into a table, or for some of it:
//     FullTable stones("TB_USE_LOG2 WHEN NEW.ITEM_NO = 12");
// One at a time.
class FullTable {
public:
    explicit FullTable(const std::string& table, const std::string& change = "INSERT") {
        EXPECT_TRUE(db::script("CREATE TEMP TRIGGER full BEFORE " + change + " ON " + table +
                               " BEGIN SELECT RAISE(ABORT, 'full'); END"));
    }
    ~FullTable() { EXPECT_TRUE(db::script("DROP TRIGGER full")); }
    FullTable(const FullTable&) = delete;
};
