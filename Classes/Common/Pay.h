#pragma once

#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/Reply.h"
#include "engine/scene/node.h"

#include <functional>
#include <string>
#include <string_view>

struct PayOptions {
    const char* tooPoor = "notEnoughCash";
    double fade = 0.3;  // to the gem shop
};

// Asks whether to pay, and goes on when the player has that many diamonds. Who has too few is led to the gem
// shop. Taking them is the matter of `then`, together with what they pay for.
void confirmPay(std::string_view question, int diamonds, std::function<void()> then, PayOptions options = {});

// The way to the gem shop for who has too few diamonds.
void offerDiamonds(PayOptions options = {});
void askForGemShop(std::string_view question);  // the same in words of its own

// Something that the player pays and the server decides on. What is paid leaves the player's file before the
// server is asked, so that no end of the game pays for nothing or gets it for nothing; a refusal gives it
// back. When no answer comes, the player can ask again, which takes nothing more, or have it back.
struct Deal {
    std::function<bool()> take, giveBack;  // each in one step, or not at all
    std::string path;
    Params params;
    std::function<bool(const Reply& reply)> accept;  // false: refused
};
void deal(Node* owner, Deal deal);
