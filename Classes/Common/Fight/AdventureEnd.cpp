// What comes of it: finds, victory and defeat.
#include "Classes/Common/Alert.h"
#include "Classes/Common/Fight/Adventure.h"
#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Common/Items/LevelPopup.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/Quest.h"
#include "engine/draw/sprite.h"

using namespace FieldRewards;

// --- finds --------------------------------------------------------------------------------------------

Exploration Adventure::way() const { return {fieldType, dragon, monster, isBoss}; }

void Adventure::showNothing() {
    say(text("nothing"));
    then([this] {
        showGain(getDragonExp(way(), true));
        thenHome();
    });
}

std::optional<Found> Adventure::take(Thing kind) {
    return kind == AnItem ? findItem(way()) : kind == ACard ? findCard(way()) : findEgg(way());
}

void Adventure::find(const char* words, Thing kind) {
    static constexpr const char* shines[] = {"drop_item_bg2.jpg", "drop_item_bg3.jpg", "drop_item_bg1.jpg"};
    say(text(words));
    then([=, this] {
        auto found = take(kind);
        say(found ? found->words : text("nothing"));
        if (found) {
            add(Sprite::file(shines[kind]), {.at = middle})->run(forever(rotateBy(10, 360)));
            add(Sprite::file(found->picture), {.at = middle, .scale = 0.5f})
                ->run(easeBackOut(scaleTo(0.3, 1)));
        }
        if (found && kind == AnEgg)
            add(Sprite::frame("language/egg_get"), {.at = {middle.x, 450}, .anchor = {0.5f, 1}});
        then([this] { learn(); });
    });
}

void Adventure::showItem() { find("somethingFound", AnItem); }
void Adventure::showCard() { find("somethingFound", ACard); }

void Adventure::showEgg() {
    say(text("wentSomewhere"));
    then([this] { find("foundEgg", AnEgg); });
}

// --- what the dragon learns ---------------------------------------------------------------------------

Gain Adventure::winnings() const { return updateDragonExp(way(), 0, 0); }
Gain Adventure::gain() const { return monster ? winnings() : getDragonExp(way(), false); }

void Adventure::learn() {
    showGain(gain());
    thenHome();
}

void Adventure::showGain(const Gain& gain, const std::string& before) {
    say(before + gain.words);
    if (gain.isLevelUp()) showLevel(gain);
    else if (gain.spirit.showUp) showAfterWords(gain.spirit.showUp);
}

bool Adventure::showLevel(const Gain& gain) {
    auto change = LevelChange::apply(LevelType::Fight, gain.levelBefore, gain.level, gain.exp);
    if (!change) return false;
    Ref<Popup> window = LevelPopup::create(*change, gain.spirit.showUp);
    showAfterWords([=, this] { window->show(this); });
    return true;
}

// As soon as the words are there. A tap brings it sooner.
void Adventure::showAfterWords(Step levelUp) {
    levels = std::move(levelUp);
    fightLog->setCallback([this] { once(1, [this] { showLevels(); }); });
}

void Adventure::showLevels() {
    if (auto show = std::exchange(levels, nullptr)) show();
}

// --- victory ------------------------------------------------------------------------------------------

void Adventure::clearFight() {
    for (Node* part : std::initializer_list<Node*>{dragonProfile, monsterProfile, monsterFigure})
        if (part) part->remove();
}

void Adventure::showFightWin() {
    removeNumbers();
    say(monster->getTalkFEnd());
    clearFight();
    if (checkEvent(AtVictory)) return;
    showVictory();
    if (isBoss) countBoss();
    Guild::updateMission("M", monster->getNo());
    leaveBooty();
}

void Adventure::showVictory() {
    result = add(Node::create(), {.at = {middle.x, 330}, .z = panelZ});
    result->add(Sprite::frame("language/txt_win"), {.scale = 2})->run(scaleTo(0.3, 0.8f));
}

void Adventure::countBoss() {
    const FightField& field = FightField::of(fieldType);
    if (field.type == fieldType && field.bossQuest) {
        Quest::updateQuestStatus(field.bossQuest);
        Quest::updateQuestStatus("KILLER");
    }
}

void Adventure::leaveBooty() {
    if (roll(100) < 33) then([this] { showItem(); });
    else showWinnings();
}

void Adventure::showWinnings() {
    Gain gain = winnings();
    const struct {
        const char* icon;
        float scale;
        int sum;
    } sums[] = {{"item/medium/gold", 0.7f, gain.gold}, {"guild/mission_star", 1.3f, gain.learned}};
    Point at{-140, -95};
    for (auto& [icon, scale, sum] : sums) {
        if (sum <= 0) continue;
        result->add(Sprite::frame(icon), {.at = at, .scale = scale});
        Label* number = result->add(Label::create("0", {.size = 30, .bold = true, .outline = 2}),
                                    {.at = at + Point{32, 0}, .anchor = {0, 0.5f}});
        countUp(number, sum, [number](int now) { number->setText(Util::withCommas(now)); });
        at.x += 180;
    }
    showGain(gain, monster->getTalkFEnd() + "\n");
    thenHome();
}

// --- defeat -------------------------------------------------------------------------------------------

// A charm may keep the dragon from being stunned; so may its guild, where no other accessory is in the way.
static bool escapesStun(const Dragon& dragon, bool guildHelps) {
    constexpr int protection = 4;
    int luck = roll(100) + 1, guild = guildHelps ? 3 * Guild::loadBufLevel(protection) : 0;
    const Item* charm = Item::getMyAccItem(dragon.getAcc(0));
    if (!charm) return luck <= guild;
    if (charm->getStatus() != "D_CHARM_STUN") return false;
    return luck < charm->getRate() + guild;
}

void Adventure::riskStun(bool guildHelps) {
    if (escapesStun(*dragon, guildHelps)) notice("adventureCommentMsg");
    else stun();
}

void Adventure::stun() { dragon->updateDStun(1); }

// The dragon rests on the ground where it has fought.
void Adventure::showDefeated() {
    result = stage->add(Node::create(), {.at = middle});
    DragonSpine* figure = result->add(getDragonSpine(*dragon), {.scale = 0.8f});
    if (!figure) return;
    figure->setHurt(true);
    figure->animateWait();
}

void Adventure::showFightLose() {
    removeNumbers();
    if (checkEvent(AtDefeat)) return;
    clearFight();
    say(text("lostEscaped", monster->getName(), placeName()));
    riskStun(true);
    showDefeated();
    thenHome();
}

// --- where a story or the tutorial goes on ------------------------------------------------------------

bool Adventure::checkEvent(Moment moment) {
    showTip(moment == AtStart ? superior() : "");
    return false;
}

void Adventure::showTip(std::string_view element) {
    constexpr int tipTag = 501;
    Node* cell = child(logTag);
    if (Node* tip = cell->child(tipTag)) tip->remove();
    if (element.empty()) return;
    Sprite* tip = cell->add(Sprite::frame("adventure/tip"),
                            {.at = {260, cell->height() + 20}, .tag = tipTag, .scale = 0.8f});
    tip->add(Label::create(text("superior", text(element)),
                           {.size = 23, .bold = true, .color = {255, 150, 140}, .outline = 2}),
             {.at = {tip->width() + 8, tip->height() / 2}, .anchor = {0, 0.5f}});
}
