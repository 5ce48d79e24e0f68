#pragma once

#include "Classes/Manager/Reply.h"

#include <span>

// The parts of the master data that fill tables, and who stores them.
struct Catalogue {
    const char* member;
    bool (*store)(const Reply& rows);
    bool ofSpirits = false;  // which came with the sky update
};
std::span<const Catalogue> catalogues();
