#pragma once

#include "Classes/Manager/NetworkManager.h"
#include "Classes/Model/Item/Reward.h"
#include "engine/scene/node.h"

// What the player gives to get something from the server, or only asks for. The price leaves the player's
// file in the step that writes the exchange down, and what the answer brings comes in the step that strikes
// it out. The list of open ones is part of the player's state: whatever ends in between, this device or the
// next asks again under the same key, by which the server knows a repeat. So it arrives, and arrives once.
//
// Where the server doesn't know repeats (NetworkManager::knowsKeys), only reports are written down. A
// question is asked once, and the price leaves with the yes: in the one step that brings the gain.
//
//     static const Exchange selling{
//         "card sale",
//         {.path = "card_trade/trade_sale.php",
//          .judge = [](const Reply& reply) { return Exchange::yesOrNo(reply, "result"); },
//          .words = [](const Exchange::End&) { return text("cardTradeMsg3"); }}};
//
//     selling.begin(this, {.price = {{Reward::Card, 12}}, .form = {{"card_want", "3"}}},
//                   [this](const Exchange::End& end) {
//                       if (end.answer == Exchange::Done) notice("cardTradeMsg3");
//                       if (end.answer == Exchange::Refused) notice("networkError2");
//                   });
class Exchange {
public:
    enum Answer {
        Done,     // the player has the gain
        Refused,  // the price is back
        Waits,    // no answer, or none that can be used: what is written down is asked again. The player
                  // was told
        Off,      // nothing was taken, and nothing comes of it. The player was told
    };
    struct End {
        Answer answer = Waits;
        Reply asked = {}, reply = {};
        std::vector<Reward> gain = {};
        bool hasWindow = false;  // that hears of it
        bool raisedHonor = false;
    };

    struct Rules {
        const char* path;
        // What the server means. Waits only where the answer lacks what a yes is known by. None: it is a
        // report of what has happened already, and whatever the server answers, it has heard of it.
        Answer (*judge)(const Reply& reply) = nullptr;
        Wanted wanted = Wanted::Json;  // to be judged
        // Adds to `gain` what the player gets, unless it is given already, and does itself what no reward can
        // say, all in the one step. False: that isn't possible now, and the exchange waits.
        bool (*receive)(End& end) = [](End&) { return true; };
        // What the player reads when it ends without its window; none: that the gain, if any, has arrived.
        std::string (*words)(const End& end) = nullptr;
        // What a window's player reads while it waits: a text's key, or nothing for "". None: that it is paid
        // and goes on later, or that the connection was lost.
        const char* waiting = nullptr;
        // The way into a fight or a room: nobody asks for it again, and without its window the price comes
        // back.
        bool isEntrance = false;
        bool waitsForScreen = false;  // only its own screen asks again (see resume)
        bool carriesState = false;    // the whole state goes along, as with an upload
        bool showsHonor = false;      // its window shows what the gain has raised, once it has shown the gain
        bool savesFirst = false;      // as what has a price: what it brings shouldn't depend on this device
        // Another way to the server, as NetworkManager::loadJson is one.
        using OnReply = std::function<void(const Reply&)>;
        void (*carry)(const char* path, Params params, OnReply onOk, RequestOptions options) = nullptr;
    };

    // The name stands in the players' files: it never changes.
    Exchange(const char* name, Rules rules);
    Exchange(const Exchange&) = delete;

    struct Offer {
        std::vector<Reward> price = {};
        // What it tells of the player's balance is the one before the price. Fields that begin with "_" are
        // for `receive` alone, and aren't sent.
        Params form = {};
        // Single things that the answer takes: they stay in hand until then, and isHeld() keeps them from
        // being chosen for anything else. If one is gone all the same, the gain comes without it.
        std::vector<std::pair<const char*, int>> held = {};
        std::function<bool()> also = {};  // what else goes in the same step, and never comes back
        // Of what is kept elsewhere, too, and offered until the answer strikes it out there: the same one
        // each time. While it is open, offering it again does nothing.
        std::string key = {};
    };
    using Then = std::function<void(const End& end)>;
    // `then` reaches the window as long as it is open; the gain comes in any case. Where nothing is given,
    // who asks for the same once more means the one that is still open.
    void begin(Node* window, Offer offer, Then then) const;

    // For what was paid already, as a part of the caller's step: writes it down; settle() asks for it.
    [[nodiscard]] bool promise(Params form) const;

    // Asks again for the newest that is still open. False: there is none.
    bool resume(Node* window, Then then) const;
    void giveUp() const;  // the price of open ones comes back: only where nothing else can ever come of them
    bool isOpen() const;

    static void settle();  // asks for all that are still open
    static bool isHeld(const char* kind, int no);

    // The usual answer: 1 for a yes, anything else for a no.
    static Answer yesOrNo(const Reply& reply, const char* field);

    // Something has come without its window.
    static inline std::function<void(const std::string& words, const std::vector<Reward>& gain)> onLate =
        [](const std::string&, const std::vector<Reward>&) {};

private:
    const char* name;
};
