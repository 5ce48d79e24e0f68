#pragma once

#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/Reply.h"
#include "server/world.h"
#include "tests/support/game.h"

#include <gtest/gtest.h>

// A new player whose game has received the sample world: for rules of every area. desktop/player.h makes one
// who has dragons, items and stories behind.
class SampleWorld : public RulesTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(DBManager::getInstance());
        ASSERT_TRUE(DBManager::setUserNoAndUserID(1, "Mina"));
        learn("en");
    }

    void learn(const char* language);  // through the writers that a start uses

    Reply world;
};
