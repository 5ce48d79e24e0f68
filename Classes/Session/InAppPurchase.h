#pragma once

#include "Classes/Model/Item/Reward.h"

#include <array>
#include <functional>
#include <string>
#include <vector>

// What real money buys. A purchase is written down before the phone's store is asked. What was paid for
// leaves a receipt in the player's state; the record goes once the server has a state with it. So no closed
// window, lost answer, logout, refused upload or end of the app loses or doubles it.
struct Purchase {
    // Six packs of diamonds, three packages for the stories, and what no store sells.
    enum Kind { Present = -1, Gems, SkyCastle = 6, Package };

    int kind = 0;      // the store's product
    int friendNo = 0;  // whom the diamonds are for; 0: the player
    bool isDouble = false;
    int eventItem = 0;  // comes along with large packs
    int no = 0;         // of the record
};

struct GemPack {
    int diamonds, gold;
    int balls, presents;  // how many of an event's item come along: balls, or what the festivals give
};
inline constexpr std::array<GemPack, 6> gemPacks{{{10, 0, 0, 0},
                                                  {25, 0, 0, 0},
                                                  {70, 0, 0, 1},
                                                  {200, 0, 100, 2},
                                                  {400, 50000, 150, 5},
                                                  {600, 100000, 300, 8}}};

class InAppPurchase {
public:
    static constexpr int harvestGift = 419, winterGift = 427;

    [[nodiscard]] static bool buyCashItem(const Purchase& purchase);  // false: there is no store
    // What the store says: more than 0 is paid, 0 cancelled, less than 0 failed. From any thread.
    static void completed(int result);

    // The same in the Taiwan edition (see MyCard.h), whose payments bring a transaction.
    [[nodiscard]] static bool buyTaiwanCashItem(int pack, int friendNo, bool isEvent);
    static void completed(std::string transaction);

    // Gives what was paid and is still open, to the player who has paid it. Once somebody is signed in.
    static void settle();

    // The same for a present that the server sends only once: it is written down in the step that gives it,
    // and comes again to a state that lacks it.
    [[nodiscard]] static bool receive(const Reward& present, const std::function<bool()>& give);

    // How a purchase goes on.
    struct Settled {
        enum Outcome {
            Cancelled,
            Failed,
            Credited,
            Package,   // for the stories
            Checking,  // paid, but nobody has confirmed it yet
            Sent,      // to the friend
            Sending    // paid; it reaches the friend as soon as there is a connection
        } outcome;
        int diamonds = 0;  // of the pack
        int credited = 0;  // with all that an event adds
        int eventItems = 0;
        bool isDouble = false;

        std::string words() const;
    };
    // The open shop hears of it, else a message box tells. False: no shop is open.
    static inline std::function<bool(const Settled&)> onSettled;
    static void tell(const Settled& settled);

    // What comes along with diamonds, and is no reason to keep them back: gold, and an event's items, of
    // which it tells how many the player has got.
    static int giveExtras(int gold, int eventItem, int count);

    static bool isDoubleUsed();  // the server may not have heard yet

    // What the phone says once, as what came of a purchase. `report` writes it down; if it gives false, there
    // is no room now, and settle() tries again.
    static void write(std::function<bool()> report);

private:
    static void settlePayments(int user);
};
