#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Social/Friend.h"

// Element stones that friends give each other. Elements are counted from 1, in the order of Item::elementNo.

// Chooses the stone, and sends it. Stays open until the server has answered.
class SocialElementSelectPopup : public Popup {
public:
    // To the friend with that code, or to all. `sent` runs when it was accepted.
    static SocialElementSelectPopup* create(std::string code, std::function<void()> sent) {
        return make<SocialElementSelectPopup>(std::move(code), std::move(sent));
    }
    bool init(std::string code, std::function<void()> sent);

private:
    void onClickElementBtn(MenuItem* stone);
    void onClickOkBtn();
    void onSent(const Reply& reply);

    std::string code;
    std::function<void()> sent;
    std::vector<MenuItem*> stones;
    int element = 0;
};

// What one friend has sent.
class SocialElementReceiveOnePopup : public Popup {
public:
    static SocialElementReceiveOnePopup* create(int item, int count) {
        return make<SocialElementReceiveOnePopup>(item, count);
    }
    bool init(int item, int count);
};

// What all friends together have sent, of each element.
class SocialElementReceivePopup : public Popup {
public:
    static SocialElementReceivePopup* create(const ElementCounts& counts) {
        return make<SocialElementReceivePopup>(counts);
    }
    bool init(const ElementCounts& counts);
};
