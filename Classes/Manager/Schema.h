#pragma once

#include <span>

// The tables of the game's database.
namespace schema {

struct Table {
    const char* name;
    bool spirits;            // only since the sky update
    const char* wipe;        // when the player leaves: null keeps the rows, "" deletes them, else what is set
    const char* columns;     // one a line, as SQL declares them
    bool sentLater = false;  // uploads carry it only since the sky update: before, it isn't wiped
};
std::span<const Table> tables();

}  // namespace schema
