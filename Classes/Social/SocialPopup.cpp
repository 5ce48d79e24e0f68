#include "Classes/Social/SocialPopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/GameManager.h"
#include "engine/base/text.h"

static const Window window{"SocialPopup", [] { return SocialPopup::create(); }};

bool SocialPopup::init() {
    if (!setUp(PopupType::None)) return false;
    setIsBlockBg(false);
    add(Sprite::frame("social/social_bg"), {.at = getContentSize().middle()});
    add(Label::create(friendCodeOf(GameManager::getInstance()->getUserNo()),
                      {.size = 20, .bold = true, .color = black}),
        {.at = {330, height() - 17}, .anchor = {1, 1}});

    std::vector<Tab> looks;
    for (int i = 1; i <= 3; ++i)
        looks.push_back({Sprite::frame(format("language/book_tab%d_off", i)),
                         Sprite::frame(format("language/book_tab%d", i))});
    tabs = add(TabGroup::create(std::move(looks), 0, [this](int tab) { changeTab(tab); }), {.at = {0, 0}});
    constexpr Point places[] = {{70, 362}, {66, 283}, {62, 202}};
    for (size_t i = 0; i < std::size(places); ++i) tabs->children()[i]->setPosition(places[i]);
    addExit("common/exit_2", {width() - 10, height() - 10})->setAnchor({1, 1});
    return true;
}

void SocialPopup::show(Node* parent, bool animated) {
    Popup::show(parent, animated);
    tabs->choose(Friends);
}

SocialList* SocialPopup::createPage(int tab) {
    auto friendsChanged = [this] {
        static_cast<SocialFriendListLayer*>(pages[Friends])->requestFriendList();
    };
    if (tab == Friends) return SocialFriendListLayer::create();
    if (tab == Requests) return SocialFriendAcceptLayer::create(friendsChanged);
    return SocialFriendRequestLayer::create(friendsChanged);
}

void SocialPopup::changeTab(int tab) {
    if (!pages[tab]) pages[tab] = add(createPage(tab));
    for (int i = 0; i < std::ssize(pages); ++i)
        if (pages[i]) pages[i]->setVisible(i == tab);
}
