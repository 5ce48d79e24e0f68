#include "Classes/Colosseum/CapsuleWarFightResultLayer.h"

#include "Classes/Colosseum/CapsuleWarResultLayer.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SoundManager.h"
#include "engine/base/text.h"

#include <memory>

static constexpr int teamSize = capsulewar::teamSize;

bool CapsuleWarFightResultLayer::init(const Reply& war, int its) {
    if (!setUp(PopupType::None)) return false;
    room = its;
    SoundManager::getInstance()->playBackgroundMusic("BGM/capWar.mp3", true);
    field = add(CapsuleWarField::create(CapsuleWarField::Fighting), {.at = {0, 0}});
    field->showPlayers(war["userData"]);
    // Duels of players that nobody has told of are left out.
    std::deque<capsulewar::Duel> duels = capsulewar::readDuels(war["fightResult"]);
    int players = static_cast<int>(field->getPlayers().size());
    std::erase_if(duels, [&](const capsulewar::Duel& duel) {
        return std::ranges::any_of(duel, [&](const capsulewar::Blow& blow) {
            return blow.red >= players || teamSize + blow.blue >= players;
        });
    });
    order = capsulewar::Order(std::move(duels));
    add(Sprite::frame("language/capsule_arena"), {.at = {width() / 2, CapsuleWarField::ground - 30}});
    initFullHp();
    addLog();
    onBattleStart(1);
    return true;
}

void CapsuleWarFightResultLayer::hide() { Screens::open("Worldmap", fade(0.3)); }

CapsuleWarPlayer& CapsuleWarFightResultLayer::playerOf(bool isRed, int number) {
    return field->getPlayers().at(static_cast<size_t>(number + (isRed ? 0 : teamSize)));
}

// --- the teams --------------------------------------------------------------------------------------------

void CapsuleWarFightResultLayer::initFullHp() {
    for (const CapsuleWarPlayer& player : field->getPlayers()) {
        Team& team = teamOf(player);
        team.full += player.dragon->getHp();
        ++team.standing;
    }
    addTeam(red, true);
    addTeam(blue, false);
}

// Both bars shrink towards the middle.
void CapsuleWarFightResultLayer::addTeam(Team& team, bool isRed) {
    team.left = team.full;
    float side = isRed ? -1 : 1;
    Point anchor{isRed ? 1.0f : 0, 0.5f}, middle{width() / 2, height() - 20};
    if (isRed) add(Sprite::frame("capsule/gauge_bg"), {.at = middle});
    team.bar = add(ProgressBar::frame(isRed ? "capsule/gauge_red" : "capsule/gauge_blue",
                                      isRed ? ProgressBar::FromRight : ProgressBar::FromLeft),
                   {.at = middle, .anchor = anchor});
    team.bar->setPercentage(100);
    team.hp = team.bar->add(Label::create(format("%d/%d", team.left, team.full), {.size = 15, .bold = true}),
                            {.at = team.bar->getContentSize().middle()});
    Sprite* box = add(Sprite::frame(isRed ? "capsule/red_bg" : "capsule/blue_bg"),
                      {.at = {width() / 2 + 20 * side, 45}, .anchor = anchor});
    team.count = box->add(Label::create(std::to_string(team.standing), {.bold = true}),
                          {.at = box->getContentSize().middle()});
}

void CapsuleWarFightResultLayer::addLog() {
    constexpr float line = 20;
    auto addLine = [this](Node* row, int index) {
        row->add(NineSlice::frame("capsule/log_bg2", {5, 5, 5, 5}, {400, line}),
                 {.at = {5, 0}, .anchor = {0, 0}});
        row->add(fitted(lines[static_cast<size_t>(index)], {.size = 16, .bold = true}, 380),
                 {.at = {15, line / 2}, .anchor = {0, 0.5f}});
    };
    log = add(TableView::create({500, 3 * line}, {.count = [this] { return static_cast<int>(lines.size()); },
                                                  .size = {0, line},
                                                  .cell = addLine}),
              {.at = {10, height() - 100}});
}

// --- the duels --------------------------------------------------------------------------------------------

void CapsuleWarFightResultLayer::onBattleStart(double delay) {
    for (capsulewar::Duel& next : order.begin()) {
        auto duel = std::make_shared<capsulewar::Duel>(std::move(next));
        once(delay, [this, duel] { onBattleScene(duel); });
    }
    if (order.isOver()) once(delay, [this] { end(); });
}

void CapsuleWarFightResultLayer::onBattleScene(const Duel& duel) {
    capsulewar::Blow blow = duel->front();
    duel->pop_front();
    CapsuleWarPlayer &first = playerOf(true, blow.red), &second = playerOf(false, blow.blue);
    CapsuleWarPlayer &striker = blow.isByRed ? first : second, &struck = blow.isByRed ? second : first;
    // So that not all strike at the same moment.
    double delay = roll(2) == 0 ? (blow.blue + 1) * 0.1 : 1.0 / (blow.blue + 1);
    striker.damage += blow.damage;
    showSkillEffect(striker, struck, delay);
    showDamage(blow, striker.number, struck.number, delay);
    Team& team = teamOf(struck);
    team.left -= std::max(0, struck.dragon->getHp() - blow.left);  // a last blow may count for more
    team.hp->setText(format("%d/%d", team.left, team.full));
    float part = static_cast<float>(team.left) / static_cast<float>(std::max(1, team.full));
    team.bar->run(progressTo(0.5, team.bar->getPercentage(), 100 * part));
    field->showHp(struck.number, blow.left);
    if (blow.left == 0 && !struck.isOut) showOut(striker, struck, delay);
    once(delay + 0.5, [this, duel, blow] { onBattleNext(duel, blow); });
}

void CapsuleWarFightResultLayer::onBattleNext(const Duel& duel, const capsulewar::Blow& shown) {
    if (red.standing == 0 || blue.standing == 0) return end();
    if (!duel->empty()) return onBattleScene(duel);
    order.end(shown.red, shown.blue);
    onBattleStart(2);
}

// Who still has somebody left has won, or else who has more life left.
void CapsuleWarFightResultLayer::end() {
    if (std::exchange(isOver, true)) return;
    setBackKeyEnabled(false);
    bool isRed = blue.standing == 0 || (red.standing > 0 && red.left >= blue.left);
    const std::vector<CapsuleWarPlayer>& all = field->getPlayers();
    CapsuleWarEnd end{.room = room};
    end.won = field->getOwn() >= 0 && all[static_cast<size_t>(field->getOwn())].isRed() == isRed;
    for (const CapsuleWarPlayer& player : all)
        if (player.isRed() == isRed) end.winners.push_back(player);
    CapsuleWarResultLayer::create(std::move(end))->show(this, false);
}

// --- a blow -----------------------------------------------------------------------------------------------

void CapsuleWarFightResultLayer::showSkillEffect(const CapsuleWarPlayer& striker,
                                                 const CapsuleWarPlayer& struck, double delay) {
    const Dragon& dragon = *striker.dragon;
    const Species &own = dragon.getSpecies(), &other = struck.dragon->getSpecies();
    bool isSecond = dragon.getCapsule() == 2;
    int picture = own.capsuleStartPosition + other.capsuleStartPosition == 1
                    ? isSecond ? own.capsule2WarEffect : own.capsuleWarEffect
                : isSecond ? 2
                           : 1;
    constexpr float small = 0.2f, large = 0.5f;
    Point below{0, 20}, to = field->middleOf(struck.number) - below;
    bool flies = own.capsulePosition == "M";
    Sprite* skill = Sprite::frame(getEffectUrl(dragon) + format("/col_action%d", picture));
    field->add(skill, {.at = flies ? field->middleOf(striker.number) - below : to,
                       .z = 2,
                       .scale = flies ? small : large,
                       .opacity = 0});
    skill->setFlip(striker.isRed(), false);
    if (dragon.getCapsule() == 1 && own.capsuleStartPosition == 1 && other.capsuleStartPosition == 0)
        skill->setRotation(striker.isRed() ? 45 : -45);
    skill->run(sequence(wait(delay), together(easeOut(moveTo(0.5, to), 1), scaleTo(0.5, large))));
    skill->run(sequence(wait(delay), fadeTo(0, 255), wait(0.2), fadeOut(1), removeSelf()));
    once(delay, [music = dragon.getDragonMusic()] { SoundManager::getInstance()->playEffect(music); });

    if (DragonSpine* figure = field->figureOf(struck.number)) {
        auto jitter = repeat(8, sequence(moveBy(0.05, {-4, 0}), moveBy(0.05, {4, 0})));
        figure->run(sequence(wait(delay), std::move(jitter)));
        figure->run(sequence(wait(delay), tintTo(0.1, {200, 0, 0}), tintTo(0.2, white)));
    }
    if (DragonSpine* figure = field->figureOf(striker.number))
        figure->run(sequence(wait(delay),
                             callWith([](Node* node) { static_cast<DragonSpine*>(node)->animateAttack(); })));
    constexpr float reach = 60;
    field
        ->add(Sprite::frame("colosseum/attack_action"),
              {.at = field->middleOf(striker.number) + Point{striker.isRed() ? reach : -reach, 0},
               .z = 2,
               .scale = 0.45f,
               .opacity = 0})
        ->run(sequence(wait(delay), fadeTo(0, 255), wait(0.1), fadeOut(0.5), removeSelf()));
}

void CapsuleWarFightResultLayer::showDamage(const capsulewar::Blow& blow, int striker, int struck,
                                            double delay) {
    Point at = field->middleOf(struck);
    auto rise = [&](Node* sign, float above) {
        field->add(sign, {.at = field->middleOf(striker), .z = 4, .opacity = 0});
        sign->run(sequence(wait(delay), fadeIn(0.2), wait(0.7), fadeOut(0.15 + 0.1 / (roll(10) + 1)),
                           removeSelf()));
        sign->run(sequence(wait(delay), place(at + Point{0, above}), wait(0.8), moveBy(0.4, {0, 70})));
    };
    Node* number = PictureLabel::create(std::to_string(blow.damage), "fonts/capWarDmg.fnt");
    number->setSkew(20, 0);
    number->setScale(0.2f);
    rise(number, 30);
    if (blow.isCritical) rise(Sprite::frame("language/txt_cri"), 50);
}

void CapsuleWarFightResultLayer::showOut(const CapsuleWarPlayer& striker, const CapsuleWarPlayer& struck,
                                         double delay) {
    lines.push_back(text(striker.isRed() ? "multiFight_dieRight" : "multiFight_dieLeft",
                         striker.dragon->getUserName(), struck.dragon->getUserName()));
    log->reload();
    log->reveal(log->cellRect(static_cast<int>(lines.size()) - 1));
    Team& team = teamOf(struck);
    team.count->setText(std::to_string(--team.standing));
    Sprite* seal = field->add(Sprite::frame("capsule/death_seal"),
                              {.at = field->middleOf(struck.number), .z = 3, .opacity = 0});
    seal->run(
        sequence(wait(delay), fadeIn(0.2), wait(1.7), fadeOut(1.15 + 0.1 / (roll(10) + 1)), removeSelf()));
    seal->run(sequence(wait(delay + 1.8), moveBy(0.4, {0, 20})));
    field->showOut(struck.number, delay);
}
