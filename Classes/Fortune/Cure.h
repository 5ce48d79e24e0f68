#pragma once

#include "Classes/Model/Dragon/Dragon.h"

// An hour in bed makes a hurt dragon well.
namespace cure {

constexpr int price = 10000;  // gold

int64_t endOf(const Dragon& patient);  // in seconds
[[nodiscard]] bool begin(int dragonTag);

}  // namespace cure
