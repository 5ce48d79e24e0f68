#pragma once

#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Session/Exchange.h"

// How spirits grow by others that are used up for it, and how two become one. Both cost spirit coins.
namespace growing {

constexpr size_t mostMaterials = 4;

// --- enhancing: each level takes points, which the others bring
struct Enhancement {
    int level, points;  // that it has then
    int shown, needed;  // on the gauge
};
Enhancement preview(const Spirit& target, const Spirit::List& materials);
int priceOf(const Spirit::List& materials);  // nothing while the story teaches it
[[nodiscard]] bool enhance(int target, const Spirit::List& materials);

// --- evolving
const char* whyNot(const Spirit& spirit);                       // the key of what it lacks, or null
const char* whyNot(const Spirit& first, const Spirit& second);  // together
int evolutionPrice(int degree);
// The server draws what becomes of them. They stay in hand until then.
extern const Exchange evolution;
[[nodiscard]] bool evolve(int first, int second, Spirit& result);
// A spirit that isn't promised to an evolution.
bool isFree(const Spirit& spirit);

// --- room for more of them, for diamonds
constexpr int roomPrice = 20;
[[nodiscard]] bool buyRoom();

}  // namespace growing
