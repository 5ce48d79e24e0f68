#pragma once

#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Session/Exchange.h"

// Two ways to call a spirit. The server draws which one comes.
struct Summoning {
    const char* way;  // for the server
    const char *card, *name, *costKey, *priceIcon;
    int price;
    const char* tooPoor;
    const char* reason;  // for the movement log
    int item;            // that it costs; 0: diamonds

    int held() const;
    Reward cost() const;
};
extern const Summoning summonings[2];

// A yes says which spirit comes.
Exchange::Answer judgeSpirit(const Reply& reply, const char* field);

// Brings the spirit that the server draws. The story's first one has a twin.
extern const Exchange summons;

// What the player reads when one has come late.
std::string nameOfLate(const Exchange::End& end);

// As the server tells of it. Nothing when it is none of the catalogue.
std::optional<Spirit> readSpirit(const Reply& told);
