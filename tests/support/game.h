#pragma once

#include "desktop/driver.h"
#include "desktop/player.h"
#include "server/server.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

// A test that plays the whole game, from its start, for a new player:
//     TEST_F(GameTest, TitleLeadsToTheVillage) {
//         server::reply("data_set_v2.php", R"({"result":1,"currentTime":"0"})");
//         start({.market = "TAIWAN"});
//         tap("Start");
//         see("Village");
//     }
class GameTest : public testing::Test, public Driver {
protected:
    ~GameTest() override { server::stop(); }  // it writes into the folder

    // The folder is the test's own. Without drawing it starts in half the time.
    void start(Device device = {}, Where where = {});
    [[noreturn]] void fail(const std::string& problem, Where where) override;

    TestFolder folder;
};

// A test of rules: the engine and its files without a picture, the game or Java. Takes some milliseconds.
class RulesTest : public testing::Test {
protected:
    RulesTest();
    void startJava(Device device = {});  // for what asks the app's Java side
    void advance(double seconds);

    TestFolder folder;
};
