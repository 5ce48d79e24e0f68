#pragma once

#include "Classes/Model/Dragon/Spirit.h"

// Two ways to call a spirit. The server draws which one comes.
struct Summoning {
    const char* way;  // for the server
    const char *card, *name, *cost, *priceIcon;
    int price;
    const char* tooPoor;
    const char* reason;  // for the movement log
    int item;            // that it costs; 0: diamonds

    int held() const;
    // The spirit that came becomes the player's, and is paid. The story's first one brings a twin.
    [[nodiscard]] bool receive(Spirit& spirit) const;
};
extern const Summoning summonings[2];

// As the server tells of it. Nothing when it is none of the catalogue.
std::optional<Spirit> readSpirit(const Reply& told);
