#pragma once

#include <span>

// The tables of the game's database.
namespace schema {

struct Table {
    const char* name;
    bool spirits;         // only from app version 401 on, which brought the spirits and the sky castle
    const char* wipe;     // when the player leaves: null keeps the rows, "" deletes them, else what is set
    const char* columns;  // one a line, as SQL declares them
};
std::span<const Table> tables();

}  // namespace schema
