#pragma once

#include "engine/base/geometry.h"

#include <functional>
#include <string>

// Pictures for tests, made pixel by pixel; y counts from the top.
using Painting = std::function<Color(int x, int y)>;

std::string makePng(int width, int height, const Painting& color);
std::string makeJpeg(int width, int height, Color color);
