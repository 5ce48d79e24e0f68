#pragma once

#include "Classes/Cave/Journey.h"
#include "Classes/Common/Popup.h"

#include <array>

// Of a journey without an answer, if there is one: the twin may have arrived all the same, so only the player
// can say what is right. To ask again, until `then` hears of the answer, or to have the ticket back.
void askAboutJourney(Node* window, std::function<void(const Exchange::End&)> then);
const char* wordsFor(const Exchange::End& journey);  // a text's key

// Sends the main dragon's twin to the maker's other game, where the player has an account.
class TransDragonPopup : public Popup2 {
public:
    static TransDragonPopup* create(int account) { return make<TransDragonPopup>(account); }
    bool init(int account);

private:
    void addWorlds();
    void chooseWorld(int to);
    void onClickTransBtn();
    void send();
    void onCompleteTrans(const Exchange::End& end);
    void askAgain();
    void arrive();
    void say(const char* key);  // and close

    Ref<Dragon> dragon;
    int account = 0, world = 1;
    std::array<MenuItem*, 2> worlds{};
    Node* form = nullptr;  // what goes when the dragon does
    Menu* menu = nullptr;
    Node* spinner = nullptr;
};
