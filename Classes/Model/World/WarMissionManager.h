#pragma once

#include "Classes/Manager/Reply.h"

// The missions of the realm war. So far only the catalogue of them.
class WarMissionManager {
public:
    [[nodiscard]] static bool updateMissionDataSet(const Reply& rows);
};
