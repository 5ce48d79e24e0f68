#include "Classes/Social/SocialLists.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/VisitCave.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/Request.h"
#include "Classes/Social/ElementGifts.h"
#include "engine/base/text.h"
#include "engine/java/device.h"

#include <algorithm>

static constexpr Point middle{440, 240};  // of the lists
static constexpr Point searchPlace{285, 3};
static constexpr int pale = 130;  // a button with nothing to do

static void tell(const Reply& reply) {
    if (reply.has("msg")) noticeText(reply.text("msg"));
}

// --- what the pages share ---------------------------------------------------------------------------------

bool SocialList::init(Changed changed) {
    if (!Layer::init()) return false;
    friendsChanged = std::move(changed);
    setCascadeOpacity(true);
    table = add(TableView::create({620, 385},
                                  {.count = [this] { return static_cast<int>(shown().size()); },
                                   .size = {0, 88},
                                   .cell = [this](Node* cell, int index) { fillRow(cell, shown()[index]); }}),
                {.at = {130, 40}});
    return true;
}

void SocialList::fillRow(Node* row, const Friend& person) {
    constexpr Point left{0, 0.5f};
    TextStyle style{.size = 18, .bold = true, .color = black};
    row->add(Sprite::frame("social/myfriend_bg"), {.at = {5, 42}, .anchor = left});
    row->add(person.dragon ? getThumbnailSprite(*person.dragon) : Sprite::frame("common/dragonthumb_9"),
             {.at = {54, 42}, .scale = 0.8f});
    Node* badge = row->add(getRankImg(person.point, person.rank), {.at = {95, 58}, .anchor = left});
    float name = 95 + badge->width() + 5;
    row->add(fitted(person.name, style, 300 - name), {.at = {name, 57}, .anchor = left});
    row->add(Label::create(format("%d%%", person.book), style), {.at = {138, 24}, .anchor = left});
    row->add(Label::create(std::to_string(person.cards) + text("cardUnit"), style),
             {.at = {230, 24}, .anchor = left});
    addActions(row->add(Menu::of(), {.at = {0, 0}}), person);
}

MenuItem* SocialList::addAction(Menu* row, const char* picture, float x, std::function<void()> onTap) {
    return row->add(MenuItemCustom::create(picture, std::move(onTap)), {.at = {x, 42}});
}

void SocialList::addCave(Menu* row, const Friend& person, float x) {
    addAction(row, "language/bt_cave", x, [this, code = person.code] { visitCaveOf(this, code); });
}

// Takes a friend off the list, or refuses who wants to be one.
void SocialList::addDelete(Menu* row, const Friend& person) {
    auto remove = [this, code = person.code] {
        request(this, "social/delete_friend.php", {{"code", code}}, [=, this](const Reply& reply) {
            if (reply.integer("result") == 1) forget(code);
            tell(reply);
        });
    };
    auto question = whileAlive(this, remove);
    addAction(row, "social/myfriend_delete", 600, [=] {
        ask(text("confirmDelete"), question);
    })->setAnchor({1, 0.5f});
}

MenuItem* SocialList::addTopButton(const char* picture, const char* key, Point at, float part,
                                   std::function<void()> onTap) {
    MenuItem* button = MenuItemCustom::create(picture, std::move(onTap));
    button->add(fitted(text(key), {.size = 15, .bold = true, .outline = 1}, button->width() - 52),
                {.at = button->getContentSize().middle() + Point{15, 1}});
    button->setCascadeOpacity(true);
    add(Menu::of(), {.at = {0, 0}})->add(button, {.at = at, .anchor = {part, 1}});
    return button;
}

void SocialList::befriend(const char* path, const std::string& code) {
    request(this, path, {{"code", code}, {"status", "0"}}, [=, this](const Reply& reply) {
        if (reply.integer("r") == 1) {
            forget(code);
            friendsChanged();
        }
        tell(reply);
    });
}

void SocialList::take(const Reply& reply) {
    people.clear();
    for (Reply row : reply["friends"]) people.emplace_back(row);
    showPeople();
}

void SocialList::forget(const std::string& code) {
    std::erase_if(people, [&](const Friend& person) { return person.code == code; });
    showPeople();
}

Friend* SocialList::find(const std::string& code) {
    auto found = std::ranges::find(people, code, &Friend::code);
    return found == people.end() ? nullptr : &*found;
}

// --- friends ----------------------------------------------------------------------------------------------

bool SocialFriendListLayer::init() {
    if (!SocialList::init([this] { requestFriendList(); })) return false;
    searchBox =
        add(SearchBox::forPeople([this](const std::string& what) { search(what); }), {.at = searchPlace});
    cancel = button(
        "cancel", [this] { search(""); }, ButtonColor::Cancel);
    cancel->setVisible(false);
    add(Menu::of(), {.at = {0, 0}})->add(cancel, {.at = {437, 22}});
    count = add(Label::create("1000 Max", {.size = 18, .bold = true, .color = black}),
                {.at = {width() - 45, 8}, .anchor = {1, 0}});
    nobody = add(Label::create(text("noFriends"), {.size = 15, .color = black}), {.at = middle});
    nobody->setVisible(false);
    notFound = add(emptyList("guild_search_nobody"), {.at = middle});
    notFound->setVisible(false);
    Point top{530, height() - 10};
    sendAll = addTopButton("social/bt_top_elemental", "socialAllSend", top, 0.5f,
                           [this] { onClickSendElement(""); });
    collect = addTopButton("social/bt_top_gift", "giftAccept", top + Point{sendAll->width(), 0}, 0.5f,
                           [this] { onClickReceiveAll(); });
    requestFriendList();
    return true;
}

void SocialFriendListLayer::requestFriendList() {
    request(this, "social/friend_list.php", {{"status", "2"}},
            [this](const Reply& reply) { requestFriendListCompleted(reply); });
}

void SocialFriendListLayer::requestFriendListCompleted(const Reply& reply) {
    constexpr int honor = 12;
    take(reply);
    if (Honor::updateMyHonor12(static_cast<int>(people.size()))) screenHooks.honorReached(honor);
}

void SocialFriendListLayer::showPeople() {
    found.clear();
    for (const Friend& person : people)
        if (searched.empty() || person.code == searched || person.name == searched) found.push_back(person);
    table->reload();
    nobody->setVisible(people.empty());
    notFound->setVisible(found.empty() && !people.empty());
    sendAll->setEnabled(!people.empty());
    sendAll->setOpacity(std::ranges::any_of(people, &Friend::takesGift) ? 255 : pale);
    collect->setOpacity(std::ranges::any_of(people, &Friend::hasGift) ? 255 : pale);
    count->setText(format("%zu/1000 Max", people.size()));
}

void SocialFriendListLayer::search(const std::string& what) {
    searched = what;
    searchBox->setVisible(what.empty());
    cancel->setVisible(!what.empty());
    if (what.empty()) searchBox->clear();
    showPeople();
}

void SocialFriendListLayer::addActions(Menu* row, const Friend& person) {
    MenuItem* favorite =
        addAction(row, "social/favorite_friend_off", 327, [=, this] { onClickFavorite(person); });
    if (person.isFavorite)
        favorite->add(Sprite::frame("social/favorite_friend"), {.at = favorite->getContentSize().middle()});
    constexpr float gift = 395;
    if (person.hasGift)
        addAction(row, "language/bt_receive_elemental", gift,
                  [this, code = person.code] { onClickReceiveElement(code); });
    else if (person.takesGift)
        addAction(row, "language/bt_send_elemental", gift,
                  [this, code = person.code] { onClickSendElement(code); });
    addAction(row, "language/bt_send_gift", 462, [no = person.userNo] {
        Screens::push({"Cash", no}, fade(0.3));  // diamonds for this friend
    });
    addCave(row, person, 529);
    addDelete(row, person);
}

void SocialFriendListLayer::onClickFavorite(const Friend& person) {
    Params params{{"friend_no", person.code}, {"update", person.isFavorite ? "0" : "1"}};
    request(this, "social/update_favorite.php", std::move(params),
            [this, code = person.code](const Reply& reply) {
                if (Friend* now = find(code)) now->isFavorite = reply.integer("update");
                showPeople();
            });
}

// --- gifts ------------------------------------------------------------------------------------------------

void SocialFriendListLayer::onClickSendElement(const std::string& code) {
    auto sent = [=, this] {
        for (Friend& person : people)
            if (code.empty() || person.code == code) person.takesGift = false;
        showPeople();
    };
    SocialElementSelectPopup::create(code, whileAlive(this, sent))->show(windowHost());
}

static const Exchange friendsGift{
    "friend's gift",
    {.path = "social/accept_gift.php",
     .judge = [](const Reply& reply) { return reply["item"].has("no") ? Exchange::Done : Exchange::Refused; },
     .receive =
         [](Exchange::End& end) {
             Reply item = end.reply["item"];
             end.gain = {{Reward::Item, item.integer("no"), item.integer("cnt")}};
             return true;
         },
     .savesFirst = true}};

void SocialFriendListLayer::onClickReceiveElement(const std::string& code) {
    Reason reason("소설");
    friendsGift.begin(this, {.form = {{"code", code}}}, [=, this](const Exchange::End& end) {
        if (end.answer == Exchange::Done) {
            const Reward& stone = end.gain[0];
            if (Friend* person = find(code)) person->hasGift = false;
            showPeople();
            SocialElementReceiveOnePopup::create(stone.no, stone.amount)->show(windowHost());
            tell(end.reply);
        }
        if (end.answer == Exchange::Refused) noticeText(end.reply.text("msg", text("networkError4")));
    });
}

static ElementCounts countsIn(const Reply& reply) {
    ElementCounts counts{};
    for (size_t i = 0; i < counts.size(); ++i) counts[i] = std::max(reply["item"][i].asInteger(), 0);
    return counts;
}

static const Exchange allGifts{
    "friends' gifts",
    {.path = "social/accept_gift_all.php",
     .judge =
         [](const Reply& reply) {
             return reply.has("result") ? Exchange::yesOrNo(reply, "result") : Exchange::Waits;
         },
     .receive =
         [](Exchange::End& end) {
             ElementCounts counts = countsIn(end.reply);
             for (size_t i = 0; i < counts.size(); ++i)
                 if (counts[i]) end.gain.push_back({Reward::Item, Item::elementNo[i], counts[i]});
             return true;
         },
     .savesFirst = true}};

void SocialFriendListLayer::onClickReceiveAll() {
    constexpr auto nothing = "socialAcceptMsg1";
    if (std::ranges::none_of(people, &Friend::hasGift)) return notice(nothing);
    Reason reason("소셜");
    allGifts.begin(this, {}, [this](const Exchange::End& end) {
        if (end.answer == Exchange::Refused) {
            notice(nothing);
            requestFriendList();
        }
        if (end.answer != Exchange::Done) return;
        for (Friend& person : people) person.hasGift = false;
        showPeople();
        SocialElementReceivePopup::create(countsIn(end.reply))->show(windowHost());
    });
}

// --- who wants to be a friend -----------------------------------------------------------------------------

bool SocialFriendAcceptLayer::init(Changed changed) {
    if (!SocialList::init(std::move(changed))) return false;
    addTopButton("social/bt_top_friend", "socialAllAccept", {590, height() - 12}, 1,
                 [this] { answerAll("social/accept_friend_all.php", "result"); });
    addTopButton("guild/bt_allreject", "guild_all_reject2", {610, height() - 17}, 0,
                 [this] { answerAll("social/reject_friend_all.php", "r"); });
    nobody = add(Label::create(text("noFriends"), {.size = 22, .color = black}), {.at = middle});
    nobody->setVisible(false);
    request(this, "social/friend_list.php", {{"status", "0"}}, [this](const Reply& reply) {
        take(reply);
        nobody->setVisible(people.empty());  // not when the last one has got an answer
    });
    return true;
}

void SocialFriendAcceptLayer::addActions(Menu* row, const Friend& person) {
    addAction(row, "social/bt_ok", 460,
              [this, code = person.code] { befriend("social/accept_friend.php", code); });
    addCave(row, person, 525);
    addDelete(row, person);
}

void SocialFriendAcceptLayer::answerAll(const char* path, const char* done) {
    request(this, path, {}, [=, this](const Reply& reply) {
        if (reply.integer(done) == 1) {
            take({});
            friendsChanged();
        }
        tell(reply);
    });
}

// --- finding people ---------------------------------------------------------------------------------------

static std::string invitation() {
    return "친구야 우리 같이 멋진 드래곤을 키워서 몬스터들을 무찌르는 영웅이 되보지않을래?\n*친구추가 "
           "유저아이디(k" +
           friendCodeOf(GameManager::getInstance()->getUserNo()).substr(1) + ")\n*Wyrmhollow로 모험 떠나기";
}

bool SocialFriendRequestLayer::init(Changed changed) {
    if (!SocialList::init(std::move(changed))) return false;
    findPage = add(Node::create());
    foundPage = add(Node::create());
    auto findSomebody = [this](const std::string& what) { search({{"mod", "search"}, {"code", what}}); };
    searchBox = findPage->add(SearchBox::forPeople(findSomebody), {.at = searchPlace});
    addWays();
    nobody = foundPage->add(emptyList("guild_search_nobody"), {.at = middle});
    foundPage->add(Menu::of(), {.at = {0, 0}})
        ->add(button(
                  "cancel", [this] { showFound(false); }, ButtonColor::Cancel),
              {.at = {437, 22}});
    showFound(false);
    return true;
}

// Friends who don't play yet, through what they are on in their country, and somebody at random.
void SocialFriendRequestLayer::addWays() {
    bool isIndonesia = Market::current().name == "INDONESIA";
    std::vector<MenuItem*> ways;
    if (!isIndonesia)
        ways.push_back(MenuItemCustom::create("language/facebook_friend",
                                              [] { SystemApp::requestFacebook(invitation()); }));
    if (isIndonesia || device::language() == device::Korean)
        ways.push_back(MenuItemCustom::create("language/kakao_friend", [isIndonesia] {
            isIndonesia ? SystemApp::showSnsFriendList() : SystemApp::requestKakao(invitation());
        }));
    ways.push_back(MenuItemCustom::create("language/random_friend", [this] { search({{"mod", "rand"}}); }));
    constexpr float step = 100;
    Menu* menu = findPage->add(Menu::of(), {.at = {0, 0}});
    Point at{430, 240 + step / 2 * static_cast<float>(ways.size() - 1)};
    for (MenuItem* way : ways) {
        menu->add(way, {.at = at});
        at.y -= step;
    }
}

void SocialFriendRequestLayer::showFound(bool on) {
    findPage->setVisible(!on);
    foundPage->setVisible(on);
    table->setVisible(on);
    if (!on) searchBox->clear();
}

void SocialFriendRequestLayer::search(Params params) {
    request(this, "social/user_list.php", std::move(params), [this](const Reply& reply) {
        take(reply);
        showFound(true);
        nobody->setVisible(people.empty());
    });
}

// Who has asked everybody that was found may look for others.
void SocialFriendRequestLayer::showPeople() {
    SocialList::showPeople();
    if (people.empty()) showFound(false);
}

void SocialFriendRequestLayer::addActions(Menu* row, const Friend& person) {
    addAction(row, "social/bt_ok", 500,
              [this, code = person.code] { befriend("social/add_friend.php", code); });
    addCave(row, person, 565);
}
