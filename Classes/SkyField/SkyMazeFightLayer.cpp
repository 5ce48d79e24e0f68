#include "Classes/SkyField/SkyMazeFightLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/SkyField/SkyMazeItems.h"
#include "Classes/SkyField/SkyMazeResultPopup.h"

static constexpr int waveTag = 1020, energy = 3;

// Here each dragon fights as it is.
bool SkyMazeFightLayer::setUp(FieldType type) {
    PartyRules its = PartyRules::inTheSky("", "SkyMazeLobbyScene");
    its.friends = "sky/sky_unlimited_dungeon.php";
    its.strength = StrengthForm::InParty;
    its.team.bonuses = its.team.spells = false;
    if (!PartyFight::setUp(type, its)) return false;
    say(text("sky_unlimited_enter"));
    return true;
}

// The team is there.
void SkyMazeFightLayer::showFightRunBtn() {
    exit->setVisible(false);
    for (Member& one : party) {
        one.full = one.dragon->getInitialHp();
        one.extra = std::max(0, one.dragon->getBonusHp());
        one.dragon->setHp(one.best());
        one.showHp(0);
    }
    requestMonsterList();
}

// --- waves ------------------------------------------------------------------------------------------------

// Who doesn't want to ask again ends the run with what was reached.
void SkyMazeFightLayer::requestMonsterList() {
    askServer(
        "sky/sky_monster_data.php", {{"roundNo", std::to_string(wave)}},
        [this](const Reply& reply) { parseMonsterList(reply); }, [this] { showResult(); });
}

void SkyMazeFightLayer::parseMonsterList(const Reply& reply) {
    constexpr size_t most = 3;
    std::vector<Ref<Monster>> monsters;
    for (Reply told : reply["monster"]) {
        Ref<Monster> one = Monster::createWithMonsterNo(told.integer("no"));
        if (one->getNo() == 0 || monsters.size() == most) continue;
        one->setHp(std::max(1, told.integer("hp")));
        one->setInitialHp(one->getHp());
        one->setAtt(told.integer("att"));
        one->setDef(told.integer("def"));
        one->setLevel(told.integer("lv"));
        one->setMonsterSound();
        monsters.push_back(one);
    }
    if (monsters.empty()) return notice("networkError2", whileAlive(this, [this] { showResult(); }));
    if (wave == 1) UserStatus::getInstance()->setHealth(-energy);
    reached = wave;
    showWave(monsters);
}

void SkyMazeFightLayer::showWave(const std::vector<Ref<Monster>>& monsters) {
    foes = stage->add(SkyMazeMonsterProfile::create(monsters));
    Sprite* bar = add(Sprite::frame("sky_maze/skycastle_wavebar"),
                      {.at = {5, 400}, .anchor = {0, 1}, .z = panelZ, .tag = waveTag});
    bar->add(Label::create(text("sky_wave_number", wave), {.size = 19, .bold = true, .color = black}),
             {.at = bar->getContentSize().middle()});
    warn();
    once(1.5, [this] {
        exit->setVisible(true);
        if (wave == 1) startFight();
        else goOn([this] { getFightSequence(); });
    });
}

void SkyMazeFightLayer::warn() {
    Sprite* ground =
        add(Sprite::frame("sky_maze/skycastle_danger_back"), {.at = middle - Point{0, 15}, .z = effectZ});
    ground->setCascadeOpacity(true);
    ground->add(Sprite::frame("sky_maze/skycastle_danger"), {.at = ground->getContentSize().middle()});
    ground->run(sequence(blink(1, 2), wait(0.5), removeSelf()));
}

void SkyMazeFightLayer::nextRound() {
    ++wave;
    stage->run(sequence(together(scaleTo(1, 1.2f), jumpBy(1, {-50, 0}, 30, 1)),
                        together(scaleTo(1, 1.4f), jumpBy(1, {100, 0}, 30, 1)),
                        together(scaleTo(1, 1), moveTo(1, stage->getPosition()))));
    add(ColorLayer::create({255, 255, 255, 0}), {.z = effectZ})
        ->run(sequence(wait(2), fadeIn(0.5), call([this] { requestMonsterList(); }), wait(0.5), fadeOut(0.5),
                       removeSelf()));
}

// --- blow by blow -----------------------------------------------------------------------------------------

void SkyMazeFightLayer::getFightSequence() {
    std::vector<Member*> standing;
    for (Member& one : party)
        if (one.dragon->getHp() > 0) standing.push_back(&one);
    member = pick(standing);
    foe = &foes->next();
    dragon = member->dragon;
    monster = foe->monster;
    monsterFigure = foe->figure;
    aim = foe->front;
    Fighter ours = Fighter::of(*dragon);
    ours.triples = false;
    present(rules.next(ours, Fighter::of(*monster, *dragon)));
}

void SkyMazeFightLayer::fight(const Blow& blow) {
    foes->showHp(*foe, paced(0.6));
    member->showHp(paced(0.6));
    if (blow.by == Blow::ByMonster)
        return showMonsterStrike(blow.kind, blow.guard != Blow::Dodged, [this] { decide(); });
    totalDamage += blow.damage;
    bool isCritical = blow.kind == Blow::Critical;
    SoundManager::getInstance()->playEffect(isCritical ? dragon->getDragonMusic() : "att.mp3");
    member->card->leap(paced(1));
    run(sequence(wait(showStrike(*dragon, blow.kind, paced(1))), call([this] { decide(); })));
}

void SkyMazeFightLayer::showDamage(const Blow& blow) {
    bool isMissed = blow.guard == Blow::Dodged;
    std::string words = isMissed ? "miss" : std::to_string(blow.damage);
    if (blow.by == Blow::ByMonster) {
        member->card->showNumber(words, NumberColor::loss, paced(1));
        if (blow.guard == Blow::Hit) member->card->flash();
        return;
    }
    rise(aim, words, blow.kind == Blow::Critical ? NumberColor::criticalHit : NumberColor::hit,
         {.at = {0, 90}, .z = numberZ, .scale = 0.8f}, 0, sequence(wait(paced(0.5)), fadeOut(paced(0.8))));
}

void SkyMazeFightLayer::decide() {
    if (monster->getHp() <= 0) {
        foes->takeAway(monster);
        foe = nullptr;
        aim = nullptr;
    }
    bool stands = std::ranges::any_of(party, [](const Member& one) { return one.dragon->getHp() > 0; });
    if (isLeaving) return showResult();
    goOn([this, stands] {
        if (foes->isBeaten()) showFightWin();
        else if (stands) getFightSequence();
        else showFightLose();
    });
}

void SkyMazeFightLayer::showFightWin() {
    constexpr int untilRest = 5;
    exit->setVisible(false);
    std::exchange(foes, nullptr)->remove();
    child(waveTag)->remove();
    if (wave % untilRest == 0) rest();
    else nextRound();
}

void SkyMazeFightLayer::showFightLose() {
    exit->setVisible(false);
    once(1, [this] { showResult(); });
}

// The run ends with what was reached. It goes on behind the question.
void SkyMazeFightLayer::quit() {
    if (wave == 1 && !foes) return goHome();
    ::ask(text("sky_wave_leave"), whileAlive(this, [this] {
              isLeaving = true;
              if (next || child(choiceTag)) showResult();
          }));
}

// --- a rest -----------------------------------------------------------------------------------------------

void SkyMazeFightLayer::rest() {
    say(text("sky_wave_rest"));
    exit->setVisible(true);
    child(speedTag)->setVisible(false);
    for (Member& one : party) {
        auto heal = [this, &one] {
            auto show = [&one] { one.showHp(0.6); };
            Popup* items = SkyMazeItemPopup::create(one.dragon, one.best(), whileAlive(this, show));
            items->show(this);
            items->setPosition({middle.x, 470 - items->height() / 2});  // the dragons are seen below it
        };
        one.card->offerHeal(heal);
    }
    auto goOn = [this] {
        child(choiceTag)->remove();
        child(speedTag)->setVisible(true);
        exit->setVisible(false);
        for (Member& one : party) one.card->offerHeal({});
        nextRound();
    };
    add(Menu::of(), {.z = buttonZ, .tag = choiceTag})
        ->add(MenuItemCustom::create("language/bt_battle_start", goOn), {.at = {790, 210}, .anchor = {1, 0}});
}

// Who has met nobody has no result.
void SkyMazeFightLayer::showResult() {
    then(nullptr);
    exit->setVisible(false);
    if (reached == 0) return goHome();
    SkyMazeResultPopup::create(reached, totalDamage)->show(this);
}
