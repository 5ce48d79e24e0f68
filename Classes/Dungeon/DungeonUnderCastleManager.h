#pragma once

#include <array>
#include <cstddef>
#include <functional>
#include <optional>

class Dragon;

// The run below the castle: floors of four rooms, a fight in each, and a dragon that takes its wounds along.
// Every step is stored, so that a run goes on where it was, however the app has ended.
class DungeonUnderCastleManager {
public:
    static DungeonUnderCastleManager* getInstance();

    static constexpr int lastStage = 99;
    struct Room {
        enum Kind { NotDrawn, Boss, Plain };
        int kind = NotDrawn;
        int reward = 0;  // 1 gold, up to 1000 an item, above it an egg
    };
    using Floor = std::array<Room, 4>;  // from above

    // --- stored
    int stage = 0;             // rooms cleared
    int bestLevel = 0;         // the most at which a run has ended
    bool isLost = false;       // the last fight
    bool isContinued = false;  // for a diamond, once a run
    Floor rooms{};

    void load();
    [[nodiscard]] bool save() const;

    // --- the run. Each happens whole or not at all.
    [[nodiscard]] bool begin();  // the main dragon goes down, and another takes its place
    void drinkPotion();
    static void heal(int percent);  // the dragon down there
    [[nodiscard]] bool goOn();      // it gets up again, for a diamond
    struct Result {
        bool isRecord;
        int level, points;
    };
    std::optional<Result> finish();  // the dragon comes back up
    // A victory takes along what waited there.
    void leaveRoom(Dragon& dragon, bool won, const std::function<void()>& take = {});

    size_t getRoom() const { return static_cast<size_t>(stage) % rooms.size(); }

    // --- between screens
    bool isInside = false;  // the dragon has the run's buffs
    bool comesFromFight = false;
    bool isHelped = false;  // a lost fight has left the dragon unharmed
    Floor clearedRooms{};   // of the floor on which the last fight was

private:
    DungeonUnderCastleManager();
};
