#include "Classes/Colosseum/ColosseumScene.h"

#include "Classes/Colosseum/ColosseumCalculator.h"
#include "Classes/Colosseum/ColosseumFriendCode.h"
#include "Classes/Colosseum/ColosseumGreetingPopup.h"
#include "Classes/Colosseum/ColosseumSelectFriendLayer.h"
#include "Classes/Colosseum/ColosseumTournamentLayer.h"
#include "Classes/Colosseum/ColosseumTournamentManager.h"
#include "Classes/Colosseum/Gatekeeper.h"
#include "Classes/Colosseum/Tournament.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/Grown.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Hub.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

static const Screen screen{"ColosseumScene", ColosseumScene::createScene};

bool ColosseumScene::init(bool asks) {
    if (!Layer::init()) return false;
    setTag(Hub::Colosseum);
    setBackKeyEnabled(true);
    SoundManager::getInstance()->playBackgroundMusic("col.mp3", true);
    Point top{width() / 2, height()};
    add(Sprite::file("colosseum_bg.jpg"), {.at = getContentSize().middle()});
    add(Sprite::frame("colosseum/top_deco"), {.at = top, .anchor = {0.5f, 1}});
    add(Sprite::frame("language/txt_colosseum"), {.at = top - Point{0, 5}, .anchor = {0.5f, 1}});
    addMatches();
    addRooms();
    addGreeting();
    leave = add(Menu::of(), {.at = {0, 0}})
                ->add(MenuItemCustom::create("common/exit_3", [this] { onClickCloseBtn(); }),
                      {.at = {width() - 10, height() - 10}, .anchor = {1, 1}});
    run(call([this] {
        if (gatekeeper::isSuspicious()) ColosseumCalculator::create()->show(this);
        else if (isMainDragonGrown()) TutorialManager::checkTutorial(this);
    }));
    if (asks) askStatus();
    return true;
}

// The hall is open whatever the server says.
void ColosseumScene::askStatus() {
    request(this, "colosseum/tournament_status.php",
            {{"r_no", std::to_string(UserStatus::getMyTournamentInfo())}},
            [this](const Reply& reply) {
                ColosseumTournamentManager::getInstance()->read(reply);
                onChangeGreeting(ColosseumTournamentManager::getInstance()->greetingNo);
            },
            {.loading = false});
}

// --- the ways to a match ----------------------------------------------------------------------------------

void ColosseumScene::addMatches() {
    struct Way {
        const char* picture;
        Point at;
        std::function<void()> open;
    };
    Size match = Sprite::frame("language/bt_solo")->getContentSize(),
         friends = Sprite::frame("language/bt_friend")->getContentSize();
    float left = 80 + match.width / 2, middle = width() / 2, right = width() - left, y = height() / 2,
          below = y - (match.height + friends.height) / 2 - 5;
    const Way all[] = {{"language/bt_solo", {left, y}, [this] { onClickSoloBtn(); }},
                       {"language/bt_tag", {middle, y}, [this] { onClickTagBtn({Match::Tag}); }},
                       {"language/bt_tournament", {right, y}, [this] { onClickTournamentBtn(); }},
                       {"language/bt_friend", {left, below}, [this] { onClickFriendBtn(false); }},
                       {"language/bt_friend", {middle, below}, [this] { onClickFriendBtn(true); }}};
    matches = add(Menu::of(), {.at = {0, 0}});
    for (const Way& way : all) {
        auto enter = [open = way.open] {
            if (isMainDragonGrown()) open();
            else notice("cannotEnterColosseum");
        };
        MenuItem* item = matches->add(MenuItemCustom::create(way.picture, enter), {.at = way.at});
        if (!isMainDragonGrown()) item->getPicture()->setColor({60, 60, 60});
        float past = 50 - item->width() / 2, x = way.at.x;
        ways.push_back({item, x, x == left ? middle - past : x == right ? middle + past : x});
    }
    MenuItem* ranking = matches->add(
        MenuItemCustom::create("language/bt_ranking", [] { Screens::openWindow("ColosseumRankingPopup"); }),
        {.at = {5, 3}, .anchor = {0, 0}});
    ways.push_back({ranking, 5, 5});
}

void ColosseumScene::onClickSoloBtn() {
    gatekeeper::countMatch();
    ColosseumPopup::create({Match::Solo}, {Dragon::getVisibleDragon()})->show(this, false);
}

void ColosseumScene::onClickTagBtn(const Match& match) {
    if (Dragon::getMyDragons(Dragon::Mine::GrownOthers).size() < 2) return notice("needMoreDragons");
    auto fight = [this, match](Duel::Team team) {
        ColosseumPopup::create(match, std::move(team))->show(this, false);
    };
    ColosseumSelectFriendLayer::create(fight)->show(this, false);
}

void ColosseumScene::onClickTournamentBtn() {
    request(this, "colosseum/tournament_status.php",
            {{"r_no", std::to_string(UserStatus::getMyTournamentInfo())}}, [this](const Reply& reply) {
                ColosseumTournamentManager::getInstance()->read(reply);
                enterTournament();
            });
}

// Who has entered finds it as it was left, but for one that is older: to return there costs as much, once.
void ColosseumScene::enterTournament() {
    const ColosseumTournamentManager& state = *ColosseumTournamentManager::getInstance();
    bool isOpen = state.status != 0 || state.hasOldData;
    bool isFree = isOpen && (state.hasOldData ? tournament::hasReturned(state.roomNo)
                                              : tournament::hasEntered(state.roomNo));
    auto open = [this, isFree, room = isOpen ? state.roomNo : 0] {
        ColosseumTournamentLayer::create(room, !isFree)->show(this, false);
    };
    if (isFree) return open();
    tournament::Fee fee = tournament::feeAtHand();
    if (fee == tournament::Fee::None)
        return ask(text("chargeCash"), [] { Screens::push("Cash", fade(0.3)); });
    ask(state.hasOldData                 ? text("alreadyInTournament")
        : fee == tournament::Fee::Ticket ? text("useTournamentTicket")
                                         : text("needTicket", UserStatus::getCash()),
        whileAlive(this, open));
}

// --- friends: a new room, or one whose code the player knows ----------------------------------------------

void ColosseumScene::addRooms() {
    rooms = add(Menu::of(), {.at = {0, 0}});
    Point middle = getContentSize().middle();
    MenuItem* room = rooms->add(
        MenuItemCustom::create("language/bt_private", [this] { onClickPrivateBtn(); }), {.at = middle});
    rooms->add(MenuItemCustom::create("language/bt_join", [this] { onClickJoinBtn(); }),
               {.at = middle - Point{0, room->height() / 2 + 5}, .anchor = {0.5f, 1}});
    rooms->setVisible(false);
}

// The ways to a match leave through the middle and make room for them, and come back.
void ColosseumScene::showRooms(bool on) {
    constexpr double seconds = 0.5;
    matches->setEnabled(!on);
    rooms->setVisible(on);
    for (auto& [item, home, gone] : ways) {
        item->stopActions();
        item->setVisible(true);
        item->run(moveTo(0.7, {on ? gone : home, item->getPosition().y}));
        item->run(on ? sequence(fadeOut(seconds), ::hide()) : fadeIn(seconds));
    }
    for (auto& room : rooms->children()) {
        room->setOpacity(0);
        room->run(fadeIn(seconds));
    }
}

void ColosseumScene::onClickFriendBtn(bool isTag) {
    isTagRoom = isTag;
    showRooms(true);
}

void ColosseumScene::onClickPrivateBtn() {
    if (isTagRoom) return onClickTagBtn({Match::NewTagRoom});
    ColosseumPopup::create({Match::NewRoom}, {Dragon::getVisibleDragon()})->show(this, false);
}

void ColosseumScene::onClickJoinBtn() {
    auto join = [this](const std::string& code) {
        if (isTagRoom) return onClickTagBtn({Match::JoinTagRoom, code});
        ColosseumPopup::create({Match::JoinRoom, code}, {Dragon::getVisibleDragon()})->show(this, false);
    };
    ColosseumFriendCode::create(join)->show(this);
}

void ColosseumScene::onClickCloseBtn() {
    if (rooms->isVisible()) return showRooms(false);
    SoundManager::getInstance()->stopBackgroundMusic();
    Screens::open("Worldmap", fade(0.3));
}

// --- the greeting -----------------------------------------------------------------------------------------

void ColosseumScene::addGreeting() {
    auto choose = [this] {
        int current = ColosseumTournamentManager::getInstance()->greetingNo;
        ColosseumGreetingPopup::create(current, [this](int number) { onChangeGreeting(number); })->show(this);
    };
    Point corner{width() - 150, 35};
    MenuItem* button =
        add(Menu::of(), {.at = {0, 0}})
            ->add(MenuItemCustom::create("colosseum/bt_greetings", choose), {.at = corner, .anchor = {1, 0}});
    Point words = corner + Point{button->width(), -10};
    Size room{2 * (width() - words.x) - 14, 27};
    add(NineSlice::frame("scale9/txt_box", {8, 8, 11, 11}, room), {.at = words});
    greeting = add(Label::create("", {.size = 18, .bold = true}), {.at = words});
    onChangeGreeting(ColosseumTournamentManager::getInstance()->greetingNo);
}

void ColosseumScene::onChangeGreeting(int number) {
    ColosseumTournamentManager::getInstance()->greetingNo = number;
    greeting->setText(text(number > 0 ? format("greetings%d", number) : "greet_empty"));
}
