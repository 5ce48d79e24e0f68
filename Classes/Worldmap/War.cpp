// How the world map leads to the war of the realms: a button to join it, then a countdown to its start.
#include "Classes/Common/Alert.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/MasterData.h"
#include "Classes/Session/Request.h"
#include "Classes/Worldmap/Worldmap.h"
#include "engine/base/events.h"
#include "engine/files/settings.h"
#include "engine/java/device.h"

#include <algorithm>

static constexpr int buttonTag = 21, clockTag = 22;

void Worldmap::warInfo() {
    auto removeButton = [this] {
        if (Node* button = map->child(buttonTag)) button->remove();
    };
    events::listen(this, "war_closed", removeButton);
    events::listen(this, "war_joined", [=, this] {
        removeButton();
        showTimeBar();
    });
    showWar();
    // Who plays on for hours hears of a new one, too; and who has started without a connection, of any.
    constexpr double minute = 60;
    every(minute, [this] {
        if (!MasterData::isOld()) return;
        MasterData::loadGameData(whileAlive(this, [this](const MasterData::News* news) {
            if (!news) return;
            for (const auto& notice : news->notices)
                if (notice.isNew) showPrizes(notice.gain, notice.words);
            showWar();
        }));
    });
}

void Worldmap::showWar() {
    if (!Dragon::checkWarDragon()) return;
    WarManager* war = WarManager::getInstance();
    bool linked = settings::get("accountLinked", 0);
    if (linked && war->resultPending) updateWarResult();
    if (!war->warStatus) {
        if (war->warCreated && !war->hasBegun()) addWarButton();
        return;
    }
    if (war->warEnded) return;
    // Once it runs, nobody who has joined stays here, even who was on the way to another place as it began.
    if (!linked || war->warStarted) return showTimeBar();
    auto onTime = [this](const Reply& reply) {
        if (reply.has("serverTime")) WarManager::getInstance()->setServerTime(reply.real("serverTime"));
        showTimeBar();
    };
    // Without an answer, the time that is known will do.
    request(this, "war/send_serverTime.php", {}, onTime,
            {.failed = [this] { showTimeBar(); }, .loading = false, .says = false});
}

void Worldmap::addWarButton() {
    if (map->child(buttonTag)) return;
    MenuItem* join =
        MenuItemCustom::create("war/icon_war_start", [] { Screens::openWindow("StartWarPopup"); });
    Menu* button = map->add(Menu::of(join),
                            {.at = {width() / 2 + 30, 5 + join->height() / 2}, .z = 4, .tag = buttonTag});
    button->every(1, [button] {
        if (WarManager::getInstance()->hasBegun()) button->remove();
    });
}

// The server counts the player into a war that this device knows nothing of.
void Worldmap::updateWarResult() {
    request(this, "war/update_war_result.php", {},
            [this](const Reply&) {
                WarManager* war = WarManager::getInstance();
                war->resultPending = false;
                device::messageBox(war->warStarted ? text("dataRollbackWarStarted") : text("dataRollback"),
                                   "");
                if (!war->warStarted) addWarButton();
            },
            {.wanted = Wanted::AnyReply});
}

void Worldmap::showTimeBar() {
    if (child(clockTag)) return;
    Label* clock =
        addClock("language/time_war_wait", {.at = {346, 4}, .anchor = {0, 0}, .z = 2, .tag = clockTag});
    auto begin = [this] {
        WarManager::getInstance()->warStarted = true;
        bool isKnown = WarManager::getInstance()->prologueSeen;
        once(2, [isKnown] { Screens::open(isKnown ? "WarWorldmap" : "WarPrologueScene", fade(1)); });
    };
    countDown(
        clock, [] { return WarManager::getInstance()->secondsToStart(); }, Util::clockLeft, begin);
}
