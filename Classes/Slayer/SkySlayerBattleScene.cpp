#include "Classes/Slayer/SkySlayerBattleScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Fight/GiantFigure.h"
#include "Classes/Common/Hub/Arrival.h"
#include "Classes/Common/Items/ChestDraw.h"
#include "Classes/Common/Poll.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/TapMark.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Chests.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Session/Request.h"
#include "Classes/Slayer/SelectSpiritDragonLayer.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"

static const Screen screen{"SkySlayerBattleScene",
                           [] { return SkySlayerBattleScene::createScene(FieldType::Slayer); }};

static constexpr int beast = 145;  // whom a party fights that waited while the app was away

bool SkySlayerBattleScene::setUp(FieldType type) {
    if (!Adventure::setUp(type)) return false;
    then(nullptr);
    say("");
    child(logTag)->setVisible(false);
    SoundManager::getInstance()->stopBackgroundMusic();
    SoundManager::getInstance()->preloadEffect("fx_boss.mp3");
    addExit();
    run(call([this] { checkSlayerBattle(); }));
    return true;
}

void SkySlayerBattleScene::openMap() { Screens::open({"SkyCastleScene", 0, FromFight}, fade(1)); }

// --- the lobby --------------------------------------------------------------------------------------------

void SkySlayerBattleScene::checkSlayerBattle() {
    askServer("slayer/slayer_check_quick.php", {}, [this](const Reply& reply) {
        if (reply.integer("EXIST") == 1) return enterRoom(reply);
        askServer("slayer/slayer_get_userslayer.php", {},
                  [this](const Reply& reply) { parseSlayerList(reply); });
    });
}

void SkySlayerBattleScene::parseSlayerList(const Reply& reply) {
    Reply told = reply["user_slayer"];
    if (reply.integer("result") != 1 || told.size() == 0) return giveUp("networkError2");
    SoundManager::getInstance()->playBackgroundMusic("BGM/Sky_Specter_Hideout.mp3", true);
    meetBeast(told.integer("slayer_no"));
    lobby = add(Layer::create(), {.z = logZ});
    Sprite* title =
        lobby->add(Sprite::frame("skypalace/top_title"), {.at = {middle.x, 480}, .anchor = {0.5f, 1}});
    title->add(Label::create(text("sky_palace_under_name"), {.size = 25, .bold = true}),
               {.at = title->getContentSize().middle()});

    // Any text says that it is sealed, also an empty one.
    auto seal = reply["is_seal"].json();
    bool isSealed = seal && seal->IsString();
    battleButton = MenuItemRounded::create(
        text(isSealed ? "sky_palace_under_seal_text" : "sky_palace_under_battle_text"),
        isSealed ? ButtonColor::Cancel : ButtonColor::Style5, [this] { onClickBattle(); }, 1);
    battleButton->setEnabled(!isSealed);
    lobby->add(Menu::of())->add(battleButton.get(), {.at = {765, 105}, .anchor = {1, 0}});
    if (isSealed) showSeal(reply.big("seal_time") - reply.big("now_time"));
    else setMonsterInfo();
    addGauge(told.integer("gauge"));
    addInfo();
}

void SkySlayerBattleScene::addGauge(int percent) {
    Sprite* frame =
        lobby->add(Sprite::frame("skypalace/bg_seal_gauge"), {.at = {middle.x, 26}, .anchor = {0.5f, 0}});
    Point centre = frame->getContentSize().middle();
    gauge = frame->add(ProgressBar::frame("skypalace/seal_gauge"), {.at = centre, .z = 1});
    gaugeLabel = frame->add(Label::create("", {.size = 15, .bold = true}), {.at = centre, .z = 2});
    frame->add(Sprite::frame("skypalace/icon_lock"), {.at = {frame->width(), centre.y}, .z = 2});
    gauge->setPercentage(static_cast<float>(percent));
    gaugeLabel->setText(format("%s %d %%", text("sky_palace_under_seal_gauge").c_str(), percent));
}

void SkySlayerBattleScene::addInfo() {
    constexpr Color attColor{14, 104, 32}, defColor{4, 47, 122};
    float above = gauge->getParent()->getBoundingBox().top() + 5;
    Sprite* panel =
        lobby->add(Sprite::frame("skypalace/bg_slayer_info"), {.at = {middle.x, above}, .anchor = {0.5f, 0}});
    float y = panel->height() / 2;
    Sprite* level = panel->add(Sprite::frame("skypalace/bg_slayer_lv"), {.at = {0, y}, .anchor = {0, 0.5f}});
    level->add(Label::create(std::to_string(monster->getLevel()), {.size = 15, .bold = true, .outline = 2}),
               {.at = level->getContentSize().middle()});
    constexpr float attX = 214, beforeIt = 35;  // half its picture, and a gap
    float nameX = level->width() + 15;
    panel->add(fitted(monster->getName(), {.size = 20, .bold = true, .outline = 2}, attX - beforeIt - nameX),
               {.at = {nameX, y}, .anchor = {0, 0.5f}});
    auto addValue = [&](const char* icon, float x, int value, Color color) {
        Sprite* picture = panel->add(Sprite::frame(icon), {.at = {x, y}});
        panel->add(Label::create(std::to_string(value), {.size = 15, .bold = true, .color = color}),
                   {.at = {x + picture->width() / 2 + 5, y}, .anchor = {0, 0.5f}});
    };
    addValue("adventure/atk_stat", attX, monster->getAtt(), attColor);
    addValue("adventure/def_stat", 282, monster->getDef(), defColor);
}

void SkySlayerBattleScene::showSeal(int64_t secondsLeft) {
    NineSlice* box =
        lobby->add(NineSlice::frame("tower/sky_retime", {}, {160, 40}), {.at = {765, 175}, .anchor = {1, 0}});
    sealBox = box;
    float y = box->height() / 2;
    box->add(Sprite::frame("tower/sky_retime_1"), {.at = {10, y}, .anchor = {0, 0.5f}});
    Label* clock = box->add(Label::create("", {.size = 20, .bold = true, .color = {0, 255, 255}}),
                            {.at = {box->width() / 2 + 10, y}});
    int64_t end = Clock::seconds() + secondsLeft;
    auto write = [](int64_t seconds) { return Util::clockLeft(seconds % 86400); };
    countDown(
        clock, [end] { return end - Clock::seconds(); }, write, [this] { breakSeal(); });
}

void SkySlayerBattleScene::breakSeal() {
    constexpr int atFirst = 30;
    sealBox->setVisible(false);
    battleButton->setLabelText(text("sky_palace_under_battle_text"));
    battleButton->setColor(ButtonColor::Style5);
    battleButton->setEnabled(true);
    setMonsterInfo();
    gauge->getParent()->remove();
    addGauge(atFirst);
}

void SkySlayerBattleScene::meetBeast(int no) {
    constexpr int level = 90;
    monster = Monster::createWithMonsterNo(no);
    monster->setLevel(level);
}

void SkySlayerBattleScene::setMonsterInfo() {
    monster->setMonsterSound();
    monster->setInitialHp(monster->getHp());
    monsterFigure = stage->add(SpineFigure::create(*monster, true), {.at = middle, .tag = monsterTag});
}

void SkySlayerBattleScene::onClickBattle() {
    if (!SelectSpiritDragonLayer::hasCandidates()) return notice("warning_no_equip_dragon");
    picker = SelectSpiritDragonLayer::create([this](const Reply& reply) { enterRoom(reply); });
    picker->setOnClosed([this] {
        if (lobby) lobby->setVisible(true);
    });
    picker->show(this, false);
    lobby->setVisible(false);
}

// --- the waiting room -------------------------------------------------------------------------------------

void SkySlayerBattleScene::enterRoom(const Reply& reply) {
    constexpr double pause = 5;
    if (Ref<Popup> window = std::exchange(picker, nullptr)) window->hide();
    if (lobby) std::exchange(lobby, nullptr)->remove();
    if (!monster) meetBeast(beast);
    if (!monsterFigure) setMonsterInfo();
    SoundManager::getInstance()->playBackgroundMusic("Sky_Final_Boss.mp3", true);
    monsterProfile = add(CharacterProfileLayer::create(CharacterProfileLayer::Boss, *monster), {.z = panelZ});
    party = add(SlayerParty::create(), {.z = panelZ});
    auto arrive = [this](const Reply& told) {
        if (!party->join(told)) giveUp("networkError2");
        else if (party->isComplete()) requestFight();
        else return true;
        return false;
    };
    if (arrive(reply))
        add(Poll::create(
            "slayer/slayer_check_quick.php", [] { return Params(); }, pause, arrive));
}

// --- the fight --------------------------------------------------------------------------------------------

void SkySlayerBattleScene::requestFight() {
    auto number = [](int value) { return std::to_string(value); };
    Params params{{"slayer_no", number(monster->getNo())},
                  {"level", number(monster->getLevel())},
                  {"hp", number(monster->getInitialHp())},
                  {"att", number(monster->getAtt())},
                  {"def", number(monster->getDef())}};
    askServer("slayer/slayer_fight_v2.php", repeatable(std::move(params), fightKey),
              [this](const Reply& reply) { parseFightList(reply); });
}

// The fight waits for a tap, and then goes on to its end.
void SkySlayerBattleScene::parseFightList(const Reply& reply) {
    blows = readSquadBlows(reply["process"], monster->getHp());
    if (blows.empty()) return giveUp("networkError2");
    then([this] { getFightSequence(); });
    add(TapMark::create([this] { return bool(next); }), {.at = {middle.x, 40}, .z = buttonZ});
}

static bool isGaugeFull(const Reply& reply) { return reply.text("gauge_pull") == "Y"; }

// Who has left before the answer gets what lies in the first chest. Rubies are the server's, which gives them
// only where the chest is opened: coins take their place.
static bool receive(Exchange::End& end) {
    bool isFull = isGaugeFull(end.reply);
    if (end.hasWindow || skyStory::beatBeast(isFull) != skyStory::AfterBeast::Chest) return true;
    Chests chests = Chests::fill(isFull ? Chests::SealedSlayer : Chests::Slayer);
    end.gain = (chests.won.kind == ChestPrize::Rubies ? chests.others[0] : chests.won).gain();
    return true;
}
static const Exchange victory{
    "beast's defeat",
    {.path = "slayer/slayer_after_fight.php",
     .judge = [](const Reply& reply) { return reply.has("gauge_pull") ? Exchange::Done : Exchange::Waits; },
     .receive = receive,
     .waiting = "",
     .savesFirst = true}};

void SkySlayerBattleScene::showFightWin() {
    victory.begin(this, {.form = {{"isWin", "1"}, {"_fight", fightKey}}},
                  [this](const Exchange::End& end) { onVictory(end); });
}

void SkySlayerBattleScene::onVictory(const Exchange::End& end) {
    if (end.answer != Exchange::Done)
        return askAgain(
            this, [this] { showFightWin(); }, [this] { goHome(); });
    bool isFull = isGaugeFull(end.reply);
    switch (skyStory::beatBeast(isFull)) {
    case skyStory::AfterBeast::Chest: return showReward(isFull);
    case skyStory::AfterBeast::Castle: return goHome();
    case skyStory::AfterBeast::Again: return Screens::open("SkySlayerBattleScene", fade(1, white));
    }
}

void SkySlayerBattleScene::showReward(bool isGaugeFull) {
    monsterProfile->setVisible(false);
    auto victory = isGaugeFull ? Chests::SealedSlayer : Chests::Slayer;
    ChestDraw::create(victory, [this] { goHome(); })->show(this, false);
}

void SkySlayerBattleScene::showFightLose() {
    askServer("slayer/slayer_after_fight.php", {{"isWin", "0"}},
              [this](const Reply&) { giveUp("loseSlayer"); });
}
