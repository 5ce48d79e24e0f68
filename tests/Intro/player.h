#pragma once

#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Session/LoginManager.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"
#include "tests/support/game.h"

// A device with the game on an empty screen, where somebody signs in or plays already.
class SignInTest : public GameTest {
protected:
    void startGame(Device device = {}) {
        device.drawing = false;
        start(device);
        ASSERT_TRUE(DBManager::getInstance());
        ASSERT_TRUE(db::exec("test", "INSERT INTO TB_SYSTEM_INFO (GAME_VERSION, DB_MOD_TIME) SELECT 200, 0 "
                                     "WHERE NOT EXISTS (SELECT 1 FROM TB_SYSTEM_INFO)"));
        Director::get().replace(Scene::of(Layer::create()));
        advance(0.1);
    }

    void play(int userNo, const std::string& nickname) {
        ASSERT_TRUE(DBManager::setUserNoAndUserID(userNo, nickname));
        GameManager::getInstance()->setUserNo(userNo);
        GameManager::getInstance()->setUserNick(nickname);
    }

    // One row in the log that goes up with the state.
    void move(const std::string& usage) {
        ASSERT_TRUE(
            db::exec("test",
                     "INSERT INTO TB_USE_LOG2 (ITEM_TYPE, ITEM_NO, COUNT, USAGE, TOTAL, LOG, REG_DATE) "
                     "VALUES ('DIA', 0, 1, ?, '1', '', '')",
                     usage));
    }
    int moves() { return db::value("test", "SELECT count(*) FROM TB_USE_LOG2", -1); }
    int userInFile() { return db::value("test", "SELECT USER_NO4 FROM TB_USER", 0); }
};
