/*
 * Finds a colour by comparing the name with each entry, case included; the result points into a
 * constant table and so stays valid for the whole run.
 */
#include "engine/base/marked_color.h"

static constexpr struct {
    std::string_view name;
    Color color;
} markedColors[] = {
    {"red", {224, 32, 32}},
    {"green", {0, 144, 48}},
    {"blue", {32, 88, 224}},
    {"gblue", {0, 144, 160}},
    {"black", black},
    {"whilte", white},
    {"lightgreen", {144, 232, 112}},
    {"lightbrown", {208, 168, 120}},
    {"lightblue", {136, 204, 255}},
    {"lightred", {255, 136, 136}},
};

const Color* markedColor(std::string_view name) {
    for (auto& marked : markedColors)
        if (marked.name == name) return &marked.color;
    return nullptr;
}
