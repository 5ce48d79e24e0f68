#include "Classes/Colosseum/ColosseumScene.h"

#include "Classes/Colosseum/ColosseumPopup.h"
#include "Classes/Colosseum/ColosseumTournamentManager.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Request.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Hub.h"
#include "engine/base/text.h"

static const Screen screen{"ColosseumScene", ColosseumScene::createScene};

static constexpr int grown = 20;  // the level from which dragons fight here

static bool isGrown() {
    const Dragon* dragon = Dragon::getVisibleDragon();
    return dragon && dragon->getLevel() >= grown;
}

bool ColosseumScene::init(bool asks) {
    if (!Layer::init()) return false;
    setTag(Hub::Colosseum);
    setBackKeyEnabled(true);
    SoundManager::getInstance()->playBackgroundMusic("col.mp3", true);
    add(Sprite::file("colosseum_bg.jpg"), {.at = getContentSize().middle()});
    Point top{width() / 2, height()};
    add(Sprite::frame("colosseum/top_deco"), {.at = top, .anchor = {0.5f, 1}});
    add(Sprite::frame("language/txt_colosseum"), {.at = top - Point{0, 5}, .anchor = {0.5f, 1}});
    menu = add(Menu::of(), {.at = {0, 0}});
    addMatches();
    menu->add(
        MenuItemCustom::create("language/bt_ranking", [] { Screens::openWindow("ColosseumRankingPopup"); }),
        {.at = {5, 3}, .anchor = {0, 0}});
    leave = menu->add(MenuItemCustom::create("common/exit_3",
                                             [] {
                                                 SoundManager::getInstance()->stopBackgroundMusic();
                                                 Screens::open("Worldmap", fade(0.3));
                                             }),
                      {.at = {width() - 10, height() - 10}, .anchor = {1, 1}});
    MenuItem* greetings =
        menu->add(MenuItemCustom::create("colosseum/bt_greetings", [] { notice("notBuiltYet"); }),
                  {.at = {width() - 150, 35}, .anchor = {1, 0}});
    greeting = add(Label::create("", {.size = 18}),
                   {.at = {greetings->getPosition().x - greetings->width() / 2, 18}});
    onChangeGreeting(ColosseumTournamentManager::getInstance()->greetingNo);
    run(call([this] {
        if (isGrown()) TutorialManager::checkTutorial(this);
    }));
    if (asks) askStatus();
    return true;
}

void ColosseumScene::addMatches() {
    struct Match {
        const char* picture;
        float x;
        std::function<void()> open;
    };
    auto toCome = [] { notice("notBuiltYet"); };
    const Match matches[] = {{"language/bt_solo", 182, [this] { onClickSoloBtn(); }},
                             {"language/bt_tag", width() / 2, [this] { onClickTagBtn(); }},
                             {"language/bt_tournament", width() - 182, toCome}};
    for (const Match& match : matches) {
        auto enter = [this, open = match.open] { ifGrown(open); };
        MenuItem* item =
            menu->add(MenuItemCustom::create(match.picture, enter), {.at = {match.x, height() / 2}});
        if (!isGrown()) item->getPicture()->setColor({60, 60, 60});
    }
}

void ColosseumScene::ifGrown(const std::function<void()>& then) {
    if (isGrown()) then();
    else notice("cannotEnterColosseum");
}

// The hall is open whatever the server says.
void ColosseumScene::askStatus() {
    request(this, "colosseum/tournament_status.php",
            {{"r_no", std::to_string(UserStatus::getMyTournamentInfo())}},
            [this](const Reply& reply) {
                auto state = ColosseumTournamentManager::getInstance();
                state->read(reply);
                onChangeGreeting(state->greetingNo);
            },
            {.loading = false});
}

void ColosseumScene::onChangeGreeting(int number) {
    greeting->setText(text(number > 0 ? format("greetings%d", number) : "greet_empty"));
}

void ColosseumScene::onClickSoloBtn() {
    DBManager::updateMacroCount(DBManager::getMacroCount() + 1);
    ColosseumPopup::create(Match::Solo, {Dragon::getVisibleDragon()})->show(this, false);
}

void ColosseumScene::onClickTagBtn() { notice("notBuiltYet"); }
