#pragma once

#include "Classes/Manager/Reply.h"

// A spirit that a dragon can carry. So far only the catalogue of them, which app versions up to 400 lack.
class Spirit {
public:
    [[nodiscard]] static bool updateSpiritDataSet(const Reply& rows);
    [[nodiscard]] static bool updateExpDataSet(const Reply& rows);  // what each level of a degree takes
};
