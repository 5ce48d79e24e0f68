#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Common/TabGroup.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Model/Player/Guild.h"
#include "engine/ui/tableview.h"

#include <array>

class Reply;

// The player's own guild: its members, whom to invite, who would like to join, and the way out of it. The
// grade tells what a player may do here.
class GuildInvitePopup : public Popup {
public:
    static GuildInvitePopup* create() { return make<GuildInvitePopup>(); }
    bool init();

private:
    enum InviteType { Members, Invitation, Requests };
    using Person = Guild::Member;
    using People = std::vector<Person>;

    void addHeader();
    void addBufs();
    void addTabs(Point corner);

    void load(bool says = true);
    void take(const Reply& reply);
    void showTabs();  // those of the grade
    void changeTab(int tab);
    void showPage();
    void addSearchPage();
    void addTable(float height);
    void updateRequests();
    void showFound(People people, const char* nobody);
    void searchPeople(const std::string& nameOrCode);

    void fillRow(Node* cell, int index);
    void openActions(Node* cell, const Person& person);
    void closeActions();

    void changeMember(const std::string& question, Params params, std::function<void(const Reply&)> onReply);
    void giveMaster(const Person& person);
    void accept(const Person& person);
    void invite(const Person& person);
    void onClickLeave();
    void leaveGuild(bool dissolves);

    Ref<NineSlice> frame;
    TabGroup* tabs = nullptr;
    Node* page = nullptr;
    TableView* table = nullptr;     // on the page; none while the player looks for somebody
    MenuItem* rejectAll = nullptr;  // and what stands in place of an empty list, on the requests' page
    Node* noRequests = nullptr;
    Node* actions = nullptr;  // what can be done with a member
    std::array<People, 3> lists;
    std::string round;  // of the lists: what is asked twice before they come anew is one question
    People found;
    bool showsFound = false;
    int tab = Members;
};
