#pragma once
#include <functional>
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
