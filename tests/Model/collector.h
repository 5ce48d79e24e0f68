#pragma once

#include "Classes/Manager/DBManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/Title.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"
#include "tests/support/game.h"

#include <gtest/gtest.h>

#include <functional>

// A new player who has collected nothing yet.
class Collector : public RulesTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(DBManager::getInstance());
        ASSERT_TRUE(DBManager::setUserNoAndUserID(1, "Mina"));
        ASSERT_TRUE(Quest::updateQuestDataSet() && Honor::updateHonorDataSet() &&
                    Title::updateTitleDataSet());
    }

    Reason reason{"test"};

    // Species from 1 to `last`, of the elements that are given, one after the other.
    void knowDragons(int last, const std::vector<std::string>& elements = {"E", "W", "F", "w", "L", "D"}) {
        std::string rows;
        for (int no = 1; no <= last; ++no)
            rows += format(R"(,{"D_NO":%d,"D_NAME":"dragon %d","D_TYPE":"%s","D_BOOK_SPECIAL":%d})", no, no,
                           elements[static_cast<size_t>(no - 1) % elements.size()].c_str(), no == 7);
        ASSERT_TRUE(Dragon::updateDragonDataSet(Reply::parse("[" + rows.substr(1) + "]")));
    }

    static int count(db::Sql sql) { return db::value("test", sql, 0); }

    static std::string lastLogged() {
        return db::value("test",
                         "SELECT ITEM_TYPE || ' ' || ITEM_NO || ' ' || COUNT || ' ' || USAGE || ' ' || TOTAL "
                         "|| ' ' || LOG FROM TB_USE_LOG2 ORDER BY r_no DESC LIMIT 1",
                         "");
    }

    // While a table can't be written.
    static void without(const char* table, const std::function<void()>& doing) {
        ASSERT_TRUE(db::script(format("ALTER TABLE %s RENAME TO TB_AWAY", table)));
        doing();
        ASSERT_TRUE(db::script(format("ALTER TABLE TB_AWAY RENAME TO %s", table)));
    }
};
