#pragma once

#include "Classes/Manager/Database.h"

#include <optional>
#include <string>
#include <vector>

struct Stack {
    int no, count;
};

// A bag of counted items: a table with a row for each number. Which bag an item belongs in is its type's
// matter.
class Inventory {
public:
    static const Inventory food, gems, eggs, etcs, dungeon, war, tower, skyMaze, minigame, cards;

    // What is in it, by number.
    std::vector<Stack> stacks(const db::Op& op) const;
    int count(const db::Op& op, int no) const;  // 0 also when the database fails

    // Reads a row as it is; nothing when there is none. False when the database fails.
    [[nodiscard]] bool read(const db::Op& op, int no, std::optional<int>& held) const;
    // Adds to a row, or makes it. It may go below what is there.
    [[nodiscard]] bool add(const db::Op& op, int no, int change) const;
    // Adds to what is held, where a stack that ends goes, and what was below nothing counts as nothing. Gives
    // what was held before: 0 when it is a new stack; nothing when the database fails.
    [[nodiscard]] std::optional<int> change(const db::Op& op, int no, int by) const;
    [[nodiscard]] bool remove(const db::Op& op, int no) const;
    [[nodiscard]] bool empty(const db::Op& op) const;

private:
    explicit Inventory(const std::string& table, const std::string& no = "ITEM_NO",
                       const std::string& count = "ITEM_CNT");

    std::string allStacks, oneCount, adding, removing, emptying;
};
