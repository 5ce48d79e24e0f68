#include "Classes/Guild/GuildInvitePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/VisitCave.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Manager/Util.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window window{"GuildInvitePopup", [] { return GuildInvitePopup::create(); }};

static constexpr int master = 1, senior = 2, ordinary = 3;  // grades
static constexpr Size listSize{538, 280};
static constexpr float buttonRoom = 50;  // above a list, where there is something to press
static constexpr Point buttonPlace{listSize.width / 2, listSize.height - buttonRoom / 2 + 2};
static constexpr Point listMiddle{listSize.width / 2, (listSize.height - buttonRoom) / 2};
static constexpr Point leftMiddle{0, 0.5f}, rightMiddle{1, 0.5f};

bool GuildInvitePopup::init() {
    if (!setUp(PopupType::None)) return false;
    add(Sprite::file("guild_bg.jpg"), {.at = getContentSize().middle()});
    frame = add(NineSlice::frame("guild/guild_popup2", {12, 12, 10, 10}, {692, 428}),
                {.at = {width() / 2, 5}, .anchor = {0.5f, 0}});
    addHeader();
    addBufs();
    Node* box = Sprite::frame("guild/guild_popup_box3");
    Point corner{frame->width() - 22, 16};
    frame->add(box, {.at = corner, .anchor = {1, 0}});
    addTabs(corner + Point{-box->width(), box->height()});
    addExit("common/exit_2", {width() / 2 + frame->width() / 2 + 10, frame->height() + 12})
        ->setAnchor({1, 1});
    add(GuildStatusBar::create(Guild::getInstance()->status, GuildStatusBar::ToLobby));
    load();
    return true;
}

// --- the guild --------------------------------------------------------------------------------------------

void GuildInvitePopup::addHeader() {
    const Guild* guild = Guild::getInstance();
    TextStyle style{.size = 18, .color = black};
    Point corner{frame->width() / 2 - 10, frame->height() - 10};
    frame->add(fitted(format("LV %d  ", guild->level) + guild->name, {.size = 25, .color = black}, 225),
               {.at = corner, .anchor = {1, 1}});
    Node* plate =
        frame->add(guildPlate(*guild, guildLabel(style, membersText), guildLabel(style, pointsText)),
                   {.at = corner - Point{0, 26}, .anchor = {1, 1}});
    frame->add(guildEmblem(), {.at = corner - Point{plate->width() + 10, 8}, .anchor = {1, 1}});
}

void GuildInvitePopup::addBufs() {
    constexpr int places = 4;
    Node* box = frame->add(Sprite::frame("guild/guild_buff_info"), {.at = {520, 367.5f}});
    TextStyle style{.size = 17, .bold = true, .color = black};
    int line = 0;
    for (const Guild::Buf& buf : Guild::getBufData()) {
        float y = box->height() - 12.5f - 18.5f * static_cast<float>(line);
        std::vector<Guild::Buf> info = Guild::getBufInfo(buf.level, buf.no);
        int amount = buf.level > 0 && !info.empty() ? info[0].amount : 0;
        std::string value = format(amount ? "+%d%%" : "%d%%", amount);
        if (line == places)
            value =
                text("raidInfo3_2", Guild::getMemberLimit(buf.level > 0 ? Guild::getInstance()->level : 1));
        box->add(fitted(text(format("guild_buf%d", line + 1)), style, 80),
                 {.at = {12, y}, .anchor = leftMiddle});
        box->add(bufGauge(format("guild/buff_gauge_%d", line), buf.level), {.at = {158, y}});
        box->add(Label::create(value, style), {.at = {box->width() - 36, y}, .anchor = rightMiddle});
        ++line;
    }
}

// Below each other, from the corner of the box on.
void GuildInvitePopup::addTabs(Point corner) {
    constexpr float gap = 14;
    constexpr int pictures[] = {1, 3, 2}, leaving = 4;  // of the pages, and of the way out
    auto look = [](int picture, const char* state) {
        return Sprite::frame(format("guild/guild_tab%d%s", picture, state));
    };
    std::vector<Tab> looks;
    for (int picture : pictures) looks.push_back({look(picture, "_off"), look(picture, "")});
    tabs = frame->add(TabGroup::create(std::move(looks), 0, [this](int chosen) { changeTab(chosen); }),
                      {.at = {0, 0}});
    MenuItem* out = MenuItemCustom::of(look(leaving, "_off"), [this] { onClickLeave(); });
    showTabs();
    Point at = corner - out->getContentSize().middle();
    for (auto& each : tabs->children()) {
        each->setPosition(at);
        at.y -= each->height() + gap;
    }
    frame->add(Menu::of(out), {.at = at});
}

// --- the lists --------------------------------------------------------------------------------------------

void GuildInvitePopup::load(bool says) {
    request(this, "guild/guild_member_data.php", {guildNo()}, [this](const Reply& reply) { take(reply); },
            {.says = says});
}

void GuildInvitePopup::take(const Reply& reply) {
    if (!reply["members"].size()) return notice("guild_member_leave2", openLobby);  // the player is out
    round = newKey();
    constexpr const char* names[] = {"members", "members3", "members2"};
    for (size_t i = 0; i < lists.size(); ++i) {
        lists[i].clear();
        for (Reply row : reply[names[i]])
            lists[i].push_back({row.integer("user_no"), row.text("name"), row.text("user_code"),
                                row.integer("g_point"), row.integer("m_level")});
    }
    Guild* guild = Guild::getInstance();
    if (!lists[Members].empty()) guild->memberCount = static_cast<int>(lists[Members].size());
    for (const Person& person : lists[Members])
        if (person.userNo == GameManager::getInstance()->getUserNo()) guild->grade = person.level;
    showTabs();
    bool isAllowed = tabs->children()[static_cast<size_t>(tab)]->isVisible();
    if (!page || !isAllowed) tabs->choose(isAllowed ? tab : Members);
    else if (tab != Invitation) {
        closeActions();
        table->reload();
        if (tab == Requests) updateRequests();
    }
}

void GuildInvitePopup::showTabs() {
    int grade = Guild::getInstance()->grade;
    tabs->children()[Invitation]->setVisible(grade <= senior);
    tabs->children()[Requests]->setVisible(grade <= master);
}

void GuildInvitePopup::changeTab(int to) {
    tab = to;
    showsFound = false;
    showPage();
}

void GuildInvitePopup::showPage() {
    closeActions();
    if (page) page->remove();
    page = frame->add(Node::create(), {.at = {123, 25}});
    table = nullptr;
    if (tab == Invitation) return addSearchPage();
    if (tab == Members) return addTable(listSize.height);

    constexpr float requestsHeight = 247;
    addTable(requestsHeight);
    auto reject = [this] {
        changeMember(text("guild_all_reject1"), {{"status", "7"}}, [this](const Reply&) { load(); });
    };
    rejectAll = MenuItemCustom::create("guild/bt_allreject", reject);
    rejectAll->add(fitted(text("guild_all_reject2"), {.color = black}, rejectAll->width() - 46),
                   {.at = rejectAll->getContentSize().middle() + Point{11, 0}});
    rejectAll->setCascadeOpacity(true);
    page->add(Menu::of(), {.at = {0, 0}})
        ->add(rejectAll, {.at = {83, requestsHeight + 1}, .anchor = {0.5f, 0}});
    noRequests = page->add(emptyList("guild_no_applications", white), {.at = listMiddle});
    updateRequests();
}

void GuildInvitePopup::updateRequests() {
    rejectAll->setEnabled(!lists[Requests].empty());
    rejectAll->setOpacity(lists[Requests].empty() ? 130 : 255);
    noRequests->setVisible(lists[Requests].empty());
}

void GuildInvitePopup::addTable(float height) {
    auto people = [this]() -> const People& { return showsFound ? found : lists[static_cast<size_t>(tab)]; };
    table = page->add(TableView::create({listSize.width, height},
                                        {.count = [=] { return static_cast<int>(people().size()); },
                                         .size = {0, 56},
                                         .cell = [this](Node* cell, int index) { fillRow(cell, index); }}),
                      {.at = {0, 0}});
}

void GuildInvitePopup::addSearchPage() {
    constexpr float middle = 253;
    auto messenger = [] {
        if (Market::current().name == "INDONESIA") return SystemApp::showSnsFriendList();
        SystemApp::requestKakao("길드 초대!!!\n길드에 가입해줘!\n길드명 : " + Guild::getInstance()->name);
    };
    MenuItem* candidates = MenuItemCustom::create("guild/guild_Invite_br",
                                                  [this] { showFound(lists[Invitation], "noFriends"); });
    MenuItem* outside = MenuItemCustom::create("guild/guild_Invite_br2", messenger);
    page->add(Menu::of(candidates), {.at = {middle, 210}});
    page->add(Menu::of(outside), {.at = {middle, 130}});
    page->add(SearchBox::forPeople([this](const std::string& typed) { searchPeople(typed); }),
              {.at = {138, 0}});
}

void GuildInvitePopup::searchPeople(const std::string& nameOrCode) {
    request(this, "guild/user_list.php", {{"mod", "search"}, {"code", nameOrCode}},
            [this](const Reply& reply) {
                People people;
                for (Reply row : reply["friends"])
                    people.push_back({row.integer("user_no"), row.text("name"), row.text("user_code")});
                showFound(std::move(people), "guild_search_nobody");
            });
}

void GuildInvitePopup::showFound(People people, const char* nobody) {
    found = std::move(people);
    showsFound = true;
    page->removeChildren();
    addTable(listSize.height - buttonRoom);
    auto back = [this] { changeTab(Invitation); };
    page->add(Menu::of(button("cancel", back, ButtonColor::Cancel)), {.at = buttonPlace});
    if (found.empty()) page->add(emptyList(nobody, white), {.at = listMiddle});
}

// --- a row ------------------------------------------------------------------------------------------------

void GuildInvitePopup::fillRow(Node* cell, int index) {
    const Person person = (showsFound ? found : lists[static_cast<size_t>(tab)])[static_cast<size_t>(index)];
    constexpr Size plateSize{500, 52};
    constexpr float plateLeft = 30, plateRight = plateLeft + plateSize.width;
    constexpr float actionsWidths[] = {55, 100, 150};
    float y = cell->height() / 2, actionsWidth = actionsWidths[tab];
    TextStyle style{.bold = true, .color = black};
    Node* plate = NineSlice::frame("guild/guild_br_s1", {12, 12, 2, 2}, plateSize);
    Point middle{plateLeft + plateSize.width / 2, y};
    bool canChange = tab == Members && Guild::getInstance()->grade <= master;
    if (canChange)
        cell->add(Menu::of(MenuItemCustom::of(plate, [=, this] { openActions(cell, person); })),
                  {.at = middle});
    else cell->add(plate, {.at = middle});
    cell->add(NineSlice::frame("guild/guild_br_s2", {5, 5, 2, 2}, {actionsWidth, plateSize.height}),
              {.at = {plateRight, y}, .anchor = rightMiddle});

    float left = plateLeft + 25, right = plateRight - actionsWidth - 10;
    if (tab == Members) {
        cell->add(fitted(text("guild_grade", index + 1), style, 32), {.at = {left, y}, .anchor = leftMiddle});
        left += 35;
        right -= cell->add(Label::create(Util::withCommas(person.points) + " G.P", style),
                           {.at = {right, y}, .anchor = rightMiddle})
                     ->width() +
                 10;
    }
    Label* grade = nullptr;
    if (tab == Members && person.level <= senior) {
        bool isSenior = person.level == senior;
        grade = cell->add(Label::create(isSenior ? " <SENIOR>" : " <MASTER>",
                                        {.size = 18,
                                         .bold = true,
                                         .color = isSenior ? Color{0, 223, 225} : Color{253, 96, 1},
                                         .outline = 1}));
        right -= grade->width();
    }
    Node* name = cell->add(fitted(person.name, style, right - left), {.at = {left, y}, .anchor = leftMiddle});
    if (grade) grade->setPosition({left + std::min(name->width(), right - left) + grade->width() / 2, y});

    Menu* menu = cell->add(Menu::of(), {.at = {0, 0}});
    auto addAction = [&](const char* picture, float at, std::function<void()> onTap) {
        menu->add(MenuItemCustom::create(picture, std::move(onTap)),
                  {.at = {at, y + 1}, .anchor = rightMiddle});
    };
    if (tab == Requests) {
        addAction("guild/guild_bt_check", 428, [=, this] { accept(person); });
        addAction("guild/guild_bt_delete", 525, [=, this] {
            changeMember(text("guild_manage_join_reject"),
                         {{"status", "2"}, {"caseNo", "3"}, {"member_no", std::to_string(person.userNo)}},
                         [this](const Reply&) { load(); });
        });
    }
    if (tab == Invitation) addAction("guild/guild_bt_invite", 526, [=, this] { invite(person); });
    addAction("guild/guild_bt_cave", tab == Members ? 525 : 478,
              [=, this] { visitCaveOf(this, person.userCode); });
}

void GuildInvitePopup::closeActions() {
    if (actions) actions->remove();
    actions = nullptr;
}

// What the master can do with a member; a second tap on the row puts it away.
void GuildInvitePopup::openActions(Node* cell, const Person& person) {
    bool isOpen = actions && actions->getTag() == person.userNo;
    closeActions();
    if (isOpen) return;
    if (person.userNo == GameManager::getInstance()->getUserNo()) return notice("guild_manage_myself");
    Point at = frame->fromScreen(cell->toScreen(cell->getContentSize().middle()));
    actions = frame->add(Sprite::frame("guild/mini_popup"),
                         {.at = at + Point{40, cell->height() / 2 + 15}, .z = 1, .tag = person.userNo});

    std::string no = std::to_string(person.userNo);
    auto change = [=, this](const char* question, Params params) {
        params.push_back({"member_no", no});
        return [=, this] {
            changeMember(text(question, person.name), params, [this](const Reply&) { load(); });
        };
    };
    bool isSenior = person.level == senior;
    struct {
        const char* picture;
        std::function<void()> onTap;
    } const choices[] = {
        {isSenior ? "guild/guild_bt_senior2" : "guild/guild_bt_senior",
         change(isSenior ? "guild_manage_member_downgrade" : "guild_manage_member_upgrade",
                {{"status", "4"}})},
        {"guild/guild_bt_master", [=, this] { giveMaster(person); }},
        {"guild/guild_bt_delete", change("guild_manage_out", {{"status", "2"}, {"caseNo", "1"}})},
    };
    Menu* menu = actions->add(Menu::of(), {.at = {0, 0}});
    float x = actions->width() / 2 - 54;
    for (auto& [picture, onTap] : choices) {
        menu->add(MenuItemCustom::create(picture, onTap), {.at = {x, actions->height() / 2 + 5}});
        x += 54;
    }
}

// --- changes ----------------------------------------------------------------------------------------------

void GuildInvitePopup::changeMember(const std::string& question, Params params,
                                    std::function<void(const Reply&)> onReply) {
    params.push_back(guildNo());
    std::string key = round;
    for (const Param& param : params) key += "-" + param.value;
    params = repeatable(std::move(params), key);
    ask(question, whileAlive(this, [=, this] {
            closeActions();
            // Without an answer, too, it may have happened.
            request(this, "guild/updateMemberState.php", params, onReply,
                    {.failed = [this] { load(false); }, .wanted = Wanted::AnyReply});
        }));
}

void GuildInvitePopup::giveMaster(const Person& person) {
    changeMember(text("guild_manage_member_give_master", person.name),
                 {{"status", "6"}, {"member_no", std::to_string(person.userNo)}}, [this](const Reply& reply) {
                     auto reload = whileAlive(this, [this] { load(); });
                     int result = reply.integer("rs", -1);
                     if (result == 0) return notice("guild_master1", reload);
                     if (result == 1) return notice("guild_master2", reload);
                     Guild::getInstance()->grade = ordinary;
                     load();
                 });
}

void GuildInvitePopup::accept(const Person& person) {
    changeMember(text("guild_manage_accept"), {{"status", "1"}, {"member_no", std::to_string(person.userNo)}},
                 [this](const Reply& reply) {
                     auto reload = whileAlive(this, [this] { load(); });
                     int result = reply.integer("rs", -1);
                     if (result == 0) load();
                     else if (result == 2) notice("guild_main_prevent3", reload);
                     else if (result == 3)
                         noticeText(waitText("guild_create_delay3", reply.integer("time")), reload);
                     else notice("guild_member_leave", reload);
                 });
}

void GuildInvitePopup::invite(const Person& person) {
    auto answered = [this, no = person.userNo](const Reply& reply) {
        if (!reply.has("rs")) return;
        switch (reply.integer("rs")) {
        case 1: return notice("guild_main_prevent3");
        case -1: return notice("guild_member_leave2");
        case -3: return notice("guild_main_prevent2");
        case -4: return notice("guild_main_prevent5");
        case 0: return notice("guild_member_leave3");
        case -2: return noticeText(waitText("guild_create_delay2", reply.integer("time")));
        case 2:
            for (People* people : {&found, &lists[Invitation]})
                std::erase_if(*people, [=](const Person& each) { return each.userNo == no; });
            if (table) table->reload();
        }
    };
    ask(text("guild_manage_invite_send"), whileAlive(this, [=, this] {
            request(this, "guild/invite_member.php",
                    {{"friend_no", std::to_string(person.userNo)}, guildNo()}, answered);
        }));
}

// --- leaving ----------------------------------------------------------------------------------------------

void GuildInvitePopup::onClickLeave() {
    closeActions();
    const Guild* guild = Guild::getInstance();
    if (guild->grade < master) return;
    bool isMaster = guild->grade == master;
    if (isMaster && guild->memberCount > 1) return notice("guild_master_leave");
    ask(text(isMaster ? "guild_master_leave2" : "guild_manage_leave"),
        whileAlive(this, [=, this] { afterSave(this, [=, this] { leaveGuild(isMaster); }); }));
}

void GuildInvitePopup::leaveGuild(bool dissolves) {
    request(this, "guild/join_guild.php", {{"status", dissolves ? "4" : "3"}, guildNo()},
            [=, this](const Reply& reply) {
                int result = reply.integer("rs", -1);
                if (!dissolves && result == 0)  // the mastership has come to the player meanwhile
                    return noticeText(reply.text("msg"), whileAlive(this, [this] { load(); }));
                if (!dissolves && result != 1) return notice("guild_member_leave2", openLobby);
                Guild::deleteGuildData();
                Guild::deleteInstance();
                openLobby();
            },
            {.wanted = dissolves ? Wanted::AnyReply : Wanted::Json});
}
