#include "Classes/Common/Fight/DuelLayer.h"

#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Poll.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"
#include "engine/scene/scene.h"

#include <cmath>

static constexpr Size screen = Director::designSize;
static constexpr float middle = screen.width / 2;

// The opponent's side mirrors the player's.
static Point mirrored(Point at, bool isMine) { return isMine ? at : Point{screen.width - at.x, at.y}; }

bool DuelLayer::init(Duel its, OnEnd toTell) {
    if (!Layer::init() || its.mine.empty() || its.theirs.empty()) return false;
    duel = std::move(its), onEnd = std::move(toTell);
    setBackKeyEnabled(!duel.canSkip);  // where there is a button for it, the key leaves the place
    ground = add(Sprite::file(duel.ground), {.at = {middle, screen.height}, .anchor = {0.5f, 1}});
    add(Sprite::frame("colosseum/top_deco"), {.at = {middle, screen.height}, .anchor = {0.5f, 1}, .z = 1});
    add(Sprite::frame(duel.title), {.at = {middle, screen.height - 5}, .anchor = {0.5f, 1}, .z = 1});
    words = addWords(this, "", 2);
    bring(mine);
    bring(theirs);
    if (duel.fame.place) addFame();
    if (duel.room > 0) addFaces();
    if (duel.canSkip)
        add(Menu::of(), {.at = {0, 0}, .z = 3})
            ->add(MenuItemCustom::create("colosseum/skip", [this] { skip(); }),
                  {.at = {screen.width - 10, 96}, .anchor = {1, 0}});
    greet();
    return true;
}

// --- who fights -------------------------------------------------------------------------------------------

std::string DuelLayer::Side::name() const {
    return isMine ? GameManager::getInstance()->getUserNick() : front().getUserName();
}

static constexpr double helped = 1.15;  // by the stage

DuelLayer::Value DuelLayer::Value::lifted() const {
    return {static_cast<int>(own * helped), static_cast<int>(std::ceil(extra * helped))};
}

DuelLayer::Value DuelLayer::Side::hp() const {
    Value value{front().getInitialHp(), front().getBonusHp() + front().getAddHp()};
    if (!isLifted) return value;
    // The sum is lifted, and what it carries on top; its own is the rest.
    Value lifted = Value{value.own + value.extra, value.extra}.lifted();
    return {lifted.own - lifted.extra, lifted.extra};
}
DuelLayer::Value DuelLayer::Side::att() const {
    Value value{front().getAtt(), front().getBonusAtt() + front().getAddAtt()};
    return isLifted ? value.lifted() : value;
}
DuelLayer::Value DuelLayer::Side::def() const {
    Value value{front().getDef(), front().getBonusDef() + front().getAddDef()};
    return isLifted ? value.lifted() : value;
}

// Shows who is in front now.
void DuelLayer::bring(Side& side) {
    if (side.corner) side.corner->remove();
    side.corner = add(Node::create(), {.at = {0, 0}, .z = 1});
    Dragon& dragon = side.front();
    SoundManager::getInstance()->preloadEffect(dragon.getDragonMusic());
    addName(side);
    auto which = side.isMine ? CharacterProfileLayer::Mine : CharacterProfileLayer::Enemy;
    bool isStored = dragon.getTag() > 0;  // and not only told by the server
    auto mode = isStored ? CharacterProfileLayer::Usual : CharacterProfileLayer::Arena;
    side.panel =
        side.corner->add(CharacterProfileLayer::create(which, dragon, mode), {.at = {0, -25}, .z = 1});
    Point offset = getSpritePaddingColosseum(dragon);
    side.figure = side.corner->add(getDragonSpine(dragon),
                                   {.at = mirrored(Point{165, screen.height / 2} + offset, side.isMine)});
    if (side.figure && side.isMine) side.figure->setScaleX(-side.figure->getScaleX());
    side.left = side.hp().own + side.hp().extra;
    addReserve(side.corner, side.team, side.fallen, side.isMine);
    addWins(side);
}

void DuelLayer::addName(Side& side) {
    const Dragon& dragon = side.front();
    Node* badge = side.isMine ? getRankImg(UserStatus::getPoint(), UserStatus::getRank())
                              : getRankImg(dragon.getPoint(), dragon.getRank());
    constexpr Color bot{230, 50, 50};
    side.corner->add(
        nameBox(side.name(), badge, !side.isMine && duel.isAgainstBot ? bot : white),
        {.at = mirrored({5, screen.height - 3}, side.isMine), .anchor = {side.isMine ? 0.0f : 1, 1}});
}

Sprite* DuelLayer::nameBox(const std::string& who, Node* badge, Color color) {
    Sprite* box = Sprite::frame("colosseum/player_name_box");
    Label* name = fitted(who, {.size = 18, .bold = true, .color = color}, box->width() - badge->width() - 25);
    float left = (box->width() - badge->width() - 5 - name->width() * name->getScale()) / 2,
          y = box->height() / 2;
    box->add(badge, {.at = {left, y}, .anchor = {0, 0.5f}});
    box->add(name, {.at = {left + badge->width() + 5, y}, .anchor = {0, 0.5f}});
    return box;
}

// Those who fight later, and those who no longer do.
void DuelLayer::addReserve(Node* on, const Duel::Team& team, size_t fallen, bool isMine) {
    constexpr float size = 0.6f;
    float x = 3;
    for (size_t i = 0; i < team.size(); ++i) {
        Sprite* portrait = i == fallen ? nullptr : getThumbnailSprite(*team[i], true, false);
        if (!portrait) continue;
        on->add(portrait, {.at = mirrored({x, 95}, isMine), .anchor = {isMine ? 0.0f : 1, 0}, .scale = size});
        if (i < fallen)
            portrait->add(Sprite::frame("colosseum/out"),
                          {.at = portrait->getContentSize().middle(), .z = 1});
        x += portrait->width() * size + 5;
    }
}

void DuelLayer::addWins(Side& side) {
    int wins = side.front().getWinCnt();
    if (wins <= 0) return;
    Node* count = PictureLabel::create(std::to_string(wins), "fonts/win_number.fnt");
    Sprite* caption = Sprite::frame("language/txt_win2");
    float y = screen.height / 2 + 70;
    float x = side.isMine ? 15 : screen.width - 15 - caption->width() - 10 - count->width();
    side.corner->add(count, {.at = {x, y}, .anchor = {0, 0.5f}});
    side.corner->add(caption, {.at = {x + count->width() + 10, y}, .anchor = {0, 0.5f}});
}

// --- a round ----------------------------------------------------------------------------------------------

static std::string greeting(int number) { return number > 0 ? text(format("greetings%d", number)) : "..."; }

void DuelLayer::greet() {
    if (duel.isTag()) showStage();
    std::string words = duel.words;
    if (words.empty())
        words = text("greetingMsg", mine.name(), greeting(duel.greeting), theirs.name(),
                     greeting(theirs.front().getGreetingNo()));
    say(words, 1, [this] {
        if (duel.isTag()) showRound();
        else if (duel.fame.place) showFame();
        else next();
    });
}

void DuelLayer::addFame() {
    Sprite* plate = Sprite::frame("war/vs_ranking_bg");
    Size size = plate->getContentSize();
    add(plate, {.at = {screen.width - size.width / 2 - 10, screen.height / 2 - 120}, .z = 1});
    plate->add(Sprite::frame("war/txt_ranker"), {.at = {size.width / 2, size.height}, .anchor = {0.5f, 0}});
    plate->add(Sprite::frame(duel.fame.picture), {.at = {25, size.height / 2}, .scale = 0.4f});
    plate->add(Label::create(std::to_string(duel.fame.place) + text("position"), {.bold = true}),
               {.at = {50, size.height / 2}, .anchor = {0, 0.5f}});
}

void DuelLayer::showFame() {
    add(Sprite::frame("war/txt_ranker"), {.at = {middle, screen.height / 2}, .z = 100})
        ->run(sequence(easeBackOut(scaleTo(0.5, 2)), wait(1), fadeOut(0.5), call([this] { next(); }),
                       removeSelf()));
}

// A dragon of the stage's element is stronger there, but for the first round.
void DuelLayer::showStage() {
    static constexpr struct {
        const char *element, *ground;
    } stages[] = {{"E", "colosseum_game_bg3.jpg"}, {"W", "colosseum_game_bg5.jpg"},
                  {"F", "colosseum_game_bg2.jpg"}, {"w", "colosseum_game_bg8.jpg"},
                  {"L", "colosseum_game_bg4.jpg"}, {"D", "colosseum_game_bg1.jpg"}};
    int stage = duel.steps.empty() ? 0 : duel.steps.front().stage;
    bool isKnown = stage >= 1 && stage <= static_cast<int>(std::size(stages));
    const char* picture = isKnown ? stages[stage - 1].ground
                        : roll(2) ? "colosseum_game_bg7.jpg"
                                  : "colosseum_game_bg6.jpg";
    ground->remove();
    ground = add(Sprite::file(picture), {.at = {middle, screen.height}, .anchor = {0.5f, 1}, .z = -1});
    if (round == 1) return;
    for (Side* side : {&mine, &theirs})
        if (side->isLifted != (isKnown && side->front().getTypeStr() == stages[stage - 1].element))
            lift(*side);
}

// Or takes the stage's help back.
void DuelLayer::lift(Side& side) {
    side.isLifted = !side.isLifted;
    side.left = static_cast<int>(side.isLifted ? side.left * helped : side.left / helped);
    showStrength(side);
}

void DuelLayer::showStrength(Side& side) {
    Value hp = side.hp(), att = side.att(), def = side.def();
    side.panel->showHp(side.left, hp.own, hp.extra, 0.5);
    side.panel->showStrength(withBonus(att.own, att.extra), withBonus(def.own, def.extra));
}

// Who is helped, and how many rounds there were.
void DuelLayer::showRound() {
    for (Side* side : {&mine, &theirs})
        if (side->isLifted) mark(*side, "colosseum/stat", 0);
    if (!duel.steps.empty() && duel.steps.front().damageBuff != 0) {
        const FightStep& step = duel.steps.front();
        bool isStriker = step.damageBuff == 1, isMineStriking = step.att == "S";
        mark(isStriker == isMineStriking ? mine : theirs, "colosseum/damage", 1);
    }
    if (banner) banner->remove();
    banner = add(Node::create(), {.at = {0, 0}, .z = 4});
    for (const std::string& picture :
         {std::string("colosseum/roundfight(s)"), format("colosseum/%d(s)", round)})
        banner->add(Sprite::frame(picture), {.at = {0, 0}, .anchor = {0, 0}, .z = 1, .opacity = 0})
            ->run(sequence(wait(1.3), fadeIn(0.2), wait(0.5), fadeOut(0.5), removeSelf()));
    for (bool isFromLeft : {true, false}) {
        Sprite* bar = Sprite::frame("colosseum/monster_fightbar");
        float half = bar->width() / 2;
        banner->add(bar, {.at = mirrored({-half, screen.height / 2}, isFromLeft), .opacity = 0});
        bar->setScaleY(3);
        bar->run(sequence(wait(1), moveTo(0.5, {middle, screen.height / 2}), wait(0.5),
                          moveTo(0.5, mirrored({screen.width + half, screen.height / 2}, isFromLeft)),
                          removeSelf()));
        bar->run(sequence(wait(1), fadeIn(0.5), wait(0.5), fadeOut(0.5)));
    }
    once(2.7, [this] { next(); });
}

void DuelLayer::mark(const Side& side, const char* what, double delay) {
    float x = mirrored({60, 0}, side.isMine).x, y = screen.height / 2 + 20;
    for (const char* picture : {what, "colosseum/up"}) {
        Sprite* sign = add(Sprite::frame(picture), {.at = {x, y}, .z = 5});
        sign->run(sequence(wait(delay), moveBy(1, {0, 60}), removeSelf()));
        sign->run(sequence(wait(delay), fadeOut(1)));
        x += 50;
    }
}

void DuelLayer::next() {
    if (duel.steps.empty()) return end();
    if (duel.canSkip && duel.steps.front().att.empty()) return skip();  // nobody strikes any more
    FightStep step = std::move(duel.steps.front());
    duel.steps.pop_front();
    strike(step);
}

// --- a blow -----------------------------------------------------------------------------------------------

static constexpr std::string_view kinds[] = {"N", "C", "D", "M", "CM", "CD"};
static bool isCritical(const FightStep& step) { return step.type.starts_with('C'); }
static bool isMissed(const FightStep& step) { return step.type == "M" || step.type == "CM"; }

std::string DuelLayer::wordsFor(const FightStep& step, const std::string& striker) {
    auto kind = std::ranges::find(kinds, step.type);
    if (kind == std::end(kinds) || (step.att != "S" && step.att != "C")) return "";
    static constexpr int ownSkill[] = {0, 13, 0, 0, 14, 15};  // have words of their own
    auto index = kind - std::begin(kinds);
    bool isMine = step.att == "S", isOwnSkill = step.special == 1 && ownSkill[index];
    auto number = isOwnSkill ? ownSkill[index] + (isMine ? 0 : 3) : index + (isMine ? 1 : 7);
    return text(format("colosseumFight%d", static_cast<int>(number)), striker, step.damage[0]);
}

void DuelLayer::strike(const FightStep& step) {
    won = step.att == "S";
    Side &striker = won ? mine : theirs, &struck = won ? theirs : mine;
    if (isCritical(step)) {
        SoundManager::getInstance()->playVibrate(500);
        showMight(striker, step.special == 1);
    }
    showSkill(striker, struck);
    showHurt(struck, step);
    say(wordsFor(step, striker.name()), 0.3, [this, &struck, isOut = step.hp[0] < 1] {
        if (!isOut || !duel.isTag()) return next();
        if (duel.steps.empty() || struck.fallen + 1 >= struck.team.size()) return end();
        ++struck.fallen, ++round;
        struck.isLifted = false;
        bring(struck);
        greet();
    });
}

// A few have a picture of their own skill.
void DuelLayer::showMight(const Side& striker, bool isOwnSkill) {
    if (!striker.figure) return;
    Point at = striker.figure->getPosition();
    static constexpr int withPicture[] = {34, 53, 54, 80, 92};
    if (isOwnSkill && std::ranges::count(withPicture, striker.front().getNo())) {
        Sprite* blow = add(Sprite::frame(getEffectUrl(striker.front()) + "/col_explode"),
                           {.at = at, .z = 3, .scale = 0.7f});
        blow->run(sequence(scaleTo(0.7, 0.5f), together(scaleTo(0.3, 3), fadeOut(1)), removeSelf()));
        return;
    }
    Skeleton* crash =
        add(Skeleton::create("colosseum/powercrash.json", "colosseum/powercrash.atlas"), {.at = at, .z = 3});
    if (!crash) return;
    crash->play(0, "animation", false);
    crash->run(sequence(wait(2), removeSelf()));
}

void DuelLayer::showSkill(const Side& striker, const Side& struck) {
    const Dragon& dragon = striker.front();
    bool isGrown = dragon.getCapsule() > 1;
    Sprite* skill = Sprite::frame(getEffectUrl(dragon) + (isGrown ? "/col_action2" : "/col_action1"));
    EffectObject* effect = spriteAttAction('C', dragon.getNo(), skill, dragon.getCapsule());
    add(skill, {.at = mirrored({effect->x1, effect->y1}, striker.isMine), .z = 5});
    skill->setFlip(striker.isMine, false);
    skill->run(moveTo(0.5, mirrored({effect->x2, effect->y2}, striker.isMine)));
    skill->run(sequence(wait(0.2), fadeOut(1), removeSelf()));
    SoundManager::getInstance()->playEffect(dragon.getDragonMusic());
    if (striker.figure) striker.figure->animateAttack();

    struct Hit {
        Point at;
        float scale, rotation;
        double delay;
    };
    static constexpr Hit hits[] = {
        {{190, 290}, 1, 0.3f, 0}, {{160, 320}, 0.7f, -0.3f, 0.1}, {{130, 270}, 1.2f, 0.7f, 0.2}};
    for (const Hit& hit : hits)
        add(Sprite::frame("colosseum/attack_action"), {.at = mirrored(hit.at, struck.isMine),
                                                       .z = 2,
                                                       .scale = hit.scale,
                                                       .rotation = hit.rotation,
                                                       .opacity = 0})
            ->run(sequence(wait(hit.delay), fadeTo(0, 255), wait(0.1), fadeOut(0.5), removeSelf()));
}

void DuelLayer::showHurt(Side& struck, const FightStep& step) {
    struck.left = std::max(0, step.hp[0]);
    struck.panel->showHp(struck.left, struck.hp().own, struck.hp().extra, 0.5);
    float x = mirrored({165, 0}, struck.isMine).x;
    leap(this, isMissed(step) ? "miss" : std::to_string(step.damage[0]), white,
         {.at = {x, 280}, .z = 5, .scale = 0.3f});
    if (isMissed(step) || !struck.figure) return;
    struck.figure->run(repeat(8, sequence(moveBy(0.05, {-4, 0}), moveBy(0.05, {4, 0}))));
    struck.figure->run(sequence(tintTo(0.1, {200, 0, 0}), tintTo(0.2, white)));
}

// --- words ------------------------------------------------------------------------------------------------

AnimatedLabel* DuelLayer::addWords(Node* on, const std::string& words, int z) {
    constexpr Size cell{screen.width - 30, 90};
    Node* box = on->add(NineSlice::frame("scale9/text_cell", {8, 8, 11, 11}, cell),
                        {.at = {15, 3}, .anchor = {0, 0}, .z = z});
    TextStyle style{
        .box = {cell.width - 40, cell.height}, .align = Align::Left, .vertical = VerticalAlign::Center};
    return box->add(AnimatedLabel::create(words, style, 0, 0.04),
                    {.at = {20, cell.height / 2}, .anchor = {0, 0.5f}});
}

// Goes on when all is written.
void DuelLayer::say(const std::string& what, double secondsToRead, std::function<void()> then) {
    words->setCallback([=, this] { once(secondsToRead, then); });
    words->setString(what, 0);
}

void DuelLayer::skip() {
    if (!onEnd) return;  // it fades already
    if (!duel.steps.empty()) won = duel.steps.back().att == "S";
    duel.steps.clear();
    if (!duel.canSkip) return end();
    auto tell = [this, then = std::exchange(onEnd, {})] { then(won); };
    add(ColorLayer::create(black), {.z = 5, .opacity = 0})->run(sequence(fadeIn(1), call(tell)));
}

void DuelLayer::end() {
    if (!onEnd) return;
    setBackKeyEnabled(false);
    words->getParent()->setVisible(false);
    for (const Ref<Node>& part : {faceControls, mine.face, theirs.face, banner})
        if (part) part->remove();
    std::exchange(onEnd, {})(won);
}

// --- faces that the players show each other ---------------------------------------------------------------

static constexpr int faces = 5;

void DuelLayer::addFaces() {
    constexpr float aboveWords = 93;  // lies the box, and on it what opens it
    faceControls = add(Node::create(), {.at = {0, 0}, .z = 3});
    Sprite* box = faceControls->add(Sprite::frame("colosseum/emoticon_box"),
                                    {.at = {middle, aboveWords}, .anchor = {0.5f, 0}});
    box->setVisible(false);
    Menu* row = box->add(Menu::of(), {.at = {0, 0}});
    float x = 13;
    for (int i = 1; i <= faces; ++i) {
        auto tapped = [this, i] { face = i, showFace(i, mine); };
        MenuItem* item = row->add(MenuItemCustom::create(format("colosseum/emoticon_s%d", i), tapped),
                                  {.at = {x, 5}, .anchor = {0, 0}});
        x += item->width() + 5;
    }
    auto toggle = MenuToggle::of(Sprite::frame("colosseum/emoticon_box_up"),
                                 Sprite::frame("colosseum/emoticon_box_down"), [box](MenuItem* item) {
                                     bool isOpen = !box->isVisible();
                                     box->setVisible(isOpen);
                                     item->setY(aboveWords + (isOpen ? box->height() : 0));
                                 });
    faceControls->add(Menu::of(), {.at = {0, 0}})
        ->add(toggle, {.at = {middle, aboveWords}, .anchor = {0.5f, 0}});
    auto tell = [this] {
        return Params{{"r_no", std::to_string(duel.room)},
                      {"type", duel.isTag() ? "2" : "0"},
                      {"sEmoticonNo", std::to_string(face)}};
    };
    add(Poll::create("colosseum/update_emoticon.php", tell, 1, [this](const Reply& reply) {
        showFace(reply.integer("cEmoticon"), theirs);
        return !duel.steps.empty();
    }))->setSilent();
}

void DuelLayer::showFace(int which, Side& side) {
    if (which < 1 || which > faces) return;
    if (side.face) side.face->remove();
    Sprite* picture = Sprite::frame(format("colosseum/emoticon_m%d", which));
    side.face = add(
        picture,
        {.at = {middle + (side.isMine ? -5.0f : 10), 350}, .anchor = {side.isMine ? 1.0f : 0, 0.5f}, .z = 6});
    picture->setFlip(!side.isMine, false);
    picture->run(forever(scaleTo(0.5, 1.05f), scaleTo(0.5, 1)));
    picture->run(sequence(wait(4), call([this, &side] {
                              if (side.isMine) face = 0;
                          }),
                          removeSelf()));
}
