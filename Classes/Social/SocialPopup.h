#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Common/TabGroup.h"
#include "Classes/Social/SocialLists.h"

#include <array>

// Friends: the own code, and three pages. A page is made, and asks for its list, when it is first looked at.
class SocialPopup : public Popup {
public:
    enum SocialType { Friends, Requests, Find };

    static SocialPopup* create() { return make<SocialPopup>(); }
    bool init();
    void show(Node* parent, bool animated = true) override;

private:
    void changeTab(int tab);
    SocialList* createPage(int tab);

    TabGroup* tabs = nullptr;
    std::array<SocialList*, 3> pages{};
};
