#pragma once

#include "Classes/Common/Buttons.h"
#include "Classes/Common/SearchBox.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Social/Friend.h"
#include "engine/ui/tableview.h"

// The three pages of the friends' window. Each shows people, in the order in which the server tells of them,
// and what can be done about them.
class SocialList : public Layer {
public:
    using Changed = std::function<void()>;  // there may be a new friend

protected:
    bool init(Changed friendsChanged);

    // What the page has on a row beside what all have.
    virtual void addActions(Menu* row, const Friend& person) = 0;
    virtual const Friends& shown() const { return people; }
    virtual void showPeople() { table->reload(); }

    MenuItem* addAction(Menu* row, const char* picture, float x, std::function<void()> onTap);
    void addCave(Menu* row, const Friend& person, float x);
    void addDelete(Menu* row, const Friend& person);
    // Hangs from that point, which is that part of its width from its left end.
    MenuItem* addTopButton(const char* picture, const char* key, Point at, float part,
                           std::function<void()> onTap);

    // Asks this person to be a friend, or says yes to one who asked.
    void befriend(const char* path, const std::string& code);

    void take(const Reply& reply);
    void forget(const std::string& code);
    Friend* find(const std::string& code);  // null when the list is a newer one

    Friends people;
    TableView* table = nullptr;
    Changed friendsChanged;

private:
    void fillRow(Node* row, const Friend& person);
};

// One's friends.
class SocialFriendListLayer : public SocialList {
public:
    static SocialFriendListLayer* create() { return make<SocialFriendListLayer>(); }
    bool init();
    void requestFriendList();

private:
    void requestFriendListCompleted(const Reply& reply);
    void addActions(Menu* row, const Friend& person) override;
    const Friends& shown() const override { return found; }
    void showPeople() override;
    void search(const std::string& what);

    void onClickFavorite(const Friend& person);
    void onClickSendElement(const std::string& code);  // empty: to all
    void onClickReceiveElement(const std::string& code);
    void onClickReceiveAll();

    Friends found;
    std::string searched;  // a name or a code; empty: everybody
    SearchBox* searchBox = nullptr;
    MenuItem *cancel = nullptr, *sendAll = nullptr, *collect = nullptr;
    Label *count = nullptr, *nobody = nullptr;
    Node* notFound = nullptr;
};

// Who wants to be a friend.
class SocialFriendAcceptLayer : public SocialList {
public:
    static SocialFriendAcceptLayer* create(Changed friendsChanged) {
        return make<SocialFriendAcceptLayer>(std::move(friendsChanged));
    }
    bool init(Changed friendsChanged);

private:
    void addActions(Menu* row, const Friend& person) override;
    void answerAll(const char* path, const char* done);  // a member that is 1 then

    Label* nobody = nullptr;
};

// Finds people: by name or code, by chance, or among those who don't play yet.
class SocialFriendRequestLayer : public SocialList {
public:
    static SocialFriendRequestLayer* create(Changed friendsChanged) {
        return make<SocialFriendRequestLayer>(std::move(friendsChanged));
    }
    bool init(Changed friendsChanged);

private:
    void addActions(Menu* row, const Friend& person) override;
    void showPeople() override;
    void addWays();
    void search(Params params);
    void showFound(bool on);

    Node *findPage = nullptr, *foundPage = nullptr, *nobody = nullptr;
    SearchBox* searchBox = nullptr;
};
