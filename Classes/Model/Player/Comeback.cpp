/*
 * Picks the rewards for a returning player by kind; an unknown kind gives an empty list.
 */
#include "Classes/Model/Player/Comeback.h"

std::vector<Reward> comebackRewards(int kind, int egg) {
    switch (kind) {
    // Without a dragon's number there is no egg, since 0 would mean a drawn one.
    case 0: return egg > 0 ? std::vector<Reward>{{.kind = Reward::Egg, .no = egg}} : std::vector<Reward>();
    case 1: return {{.kind = Reward::Gold, .amount = 300000}};
    case 2: return {{.kind = Reward::Diamonds, .amount = 100}};
    case 3: return {{.no = 162, .amount = 2}, {.no = 165, .amount = 2}, {.no = 168, .amount = 2}};
    case 4: return {{.no = 403, .amount = 10}};
    default: return {};
    }
}
