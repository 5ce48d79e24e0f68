#pragma once

#include "engine/base/geometry.h"

#include <string_view>

// The colours that a part of a text may have, by their names in the texts; null for any other word.
const Color* markedColor(std::string_view name);
