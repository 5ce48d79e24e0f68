#pragma once

#include <string>
#include <string_view>

// The state of the game that all of it shares.
class GameManager {
public:
    static GameManager* getInstance();
    static void removeGameManager();  // at logout: the next use starts afresh

    int getUserNo() const { return userNo; }  // 0 before signing in
    void setUserNo(int to) { userNo = to; }
    std::string getUserNick() const { return userNick; }
    void setUserNick(const std::string& to) { userNick = to; }

    // Writes a framed block to the log and tells the analytics service tag and detail. Works at any time,
    // also before there is a game state.
    static void logError(std::string_view tag, std::string_view function, std::string_view detail,
                         std::string_view extra);

    // Numbers that a player could be tempted to edit are kept as their decimal text, mixed with a key.
    static std::string encodeXOR(int value, std::string_view key);
    static int decodeXOR(std::string_view scrambled, std::string_view key);
    static std::string encodeXORfloat(float value, std::string_view key);
    static float decodeXORfloat(std::string_view scrambled, std::string_view key);

private:
    int userNo = 0;
    std::string userNick;
};
