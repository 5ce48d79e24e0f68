#pragma once

#include "Classes/Manager/Database.h"

#include <functional>
#include <optional>

// Owns the player's file: opens it, brings it to the current form, and refuses one that a newer app has
// written. Statements themselves run through db::.
class DBManager {
public:
    // The first call opens the file; null when that fails or the file is refused. Later calls give the
    // manager whatever became of it.
    static DBManager* getInstance();

    // The same beside the game, since it takes a while.
    static void open(std::function<void(bool isOpen)> then);
    // On the engine thread, at once or as soon as the file is open, in the order of asking. From any thread.
    static void whenOpen(std::function<void()> then);

    static std::string getDBFilePath();
    static std::string getUnencryptedDBFilePath();  // where early releases kept theirs, as the next
    static std::string getOldDBFilePath();
    // Puts a file that can't be read aside, and begins a new one. False: that isn't what is wrong with it.
    static bool replaceDamagedFile();

    static int getDBVersion();
    static void setDBVersion(int version);

    // What is begun must end with one commit or rollback. Within it, db::Scope works as usual.
    [[nodiscard]] static bool beginTransaction();
    static bool commitTransaction();
    static bool rollbackTransaction();

    // Screens ask for it as they start. A healthy connection stays as it is: opening one takes a while.
    static bool reopenDatabase();

    // --- the account row, and facts about this device
    static int getMyRankPoint();
    static void getUserNoAndUserID(int& userNo, std::string& nickname);  // unchanged without an account
    static int getMyHealth();
    static bool setMyHealth(int more);  // adds, despite its name
    static std::string getUserServerAddress();
    static bool setUserNick(const std::string& nickname);
    static int getSaveCnt();  // state uploads that the server has taken
    static void setSaveCnt(int64_t count);
    static int getMacroCount();
    static void updateMacroCount(int count);
    static int getMacroFailCount();
    static void updateMacroFailCount(int count);
    static void updateMacroFailTime(int time);

    // --- the whole state
    // Lets go of all that belongs to the player, the logs of what was not uploaded included: they must never
    // reach the server as another player's. Tells "state_wiped".
    [[nodiscard]] static bool deleteUserData();
    [[nodiscard]] static bool setUserNoAndUserID(int userNo, const std::string& nickname);  // a new account
    static void fixEtcItem();  // moves items that an early release filed among the accessories
    [[nodiscard]] static bool deleteLogTable(int64_t lastMovement, int64_t lastLevel);  // rows up to these

    // The documents of an upload (see StateUpload, which all uploads use); nothing when one can't be read
    // whole.
    static std::optional<std::string> getUserDataJson();
    static std::optional<std::string> getUserLog();
    static std::optional<std::string> getUserLog2();
    static std::optional<std::string> getLevelUpLog();

    // Puts the state that the server kept in the place of all the player's rows. False: all stays as it was.
    [[nodiscard]] static bool setUserData(const std::string& document, int userNo,
                                          const std::string& nickname);

private:
    bool init();
    bool createDB();
    bool updateDatabase();
    bool validateDatabaseVersion();
};
