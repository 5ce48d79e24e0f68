#include "Classes/Common/Fight/CharacterProfileLayer.h"

#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/Monster.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "engine/files/files.h"
#include "engine/scene/scene.h"

#include <algorithm>

static constexpr Size screen = Director::designSize;
static constexpr Color changedColor{134, 0, 187};
static constexpr float textSize = 15, pictureScale = 0.8f;

// What the panel tells of a dragon or a monster.
struct CharacterProfileLayer::Fighter {
    struct Life {
        int left, full, extra;  // "left/full+(extra)"
        int best;               // of which the bar shows a part
        bool isChanged = false;
    };
    struct Value {
        int own, extra = 0;
        bool isChanged = false;  // by an eye piece
    };
    Ref<Sprite> picture;
    const char* plate = nullptr;
    std::string name;
    int level = 0;
    Life life{};
    Value att{}, def{};
    bool isLeft = false;
    float top = screen.height - 5;
};

static std::string lifeText(int left, int full, int extra) {
    return format("%d/", left) + withBonus(full, extra);
}
static float percent(int part, int whole) {
    return static_cast<float>(part) * 100 / static_cast<float>(std::max(whole, 1));
}

// --- a corner of the screen: the right one mirrors the left one ----------------------------------------

void CharacterProfileLayer::addCorner(const Fighter& fighter) {
    addPanel(this, {fighter.isLeft ? 10 : screen.width - 10, fighter.top}, fighter);
}

// Gives the frame with its values.
Sprite* CharacterProfileLayer::addPanel(Node* on, Point corner, const Fighter& fighter) {
    bool isLeft = fighter.isLeft;
    float side = isLeft ? 0 : 1, inwards = isLeft ? 1 : -1;
    Sprite* picture = fighter.picture;
    on->add(picture, {.at = corner, .anchor = {side, 1}, .z = 1, .scale = pictureScale});
    Sprite* badge = picture->add(
        Sprite::frame("adventure/lv_s"),
        {.at = {isLeft ? 10 : picture->width(), 10}, .anchor = {isLeft ? 0.5f : 1, 0.5f}, .z = 1});
    auto level = PictureLabel::create(std::to_string(fighter.level), "fonts/level.fnt");
    badge->add(level, {.at = badge->getContentSize().middle(),
                       .scale = std::min(1.0f, (badge->width() - 8) / level->width())});

    float x = corner.x + inwards * (picture->width() * pictureScale - 10);
    Sprite* plate =
        on->add(Sprite::frame(fighter.plate), {.at = {x, corner.y - 5}, .anchor = {side, 1}, .z = 1});
    plate->setFlip(!isLeft, false);
    // Set smaller as long as it can be read, and only then cut.
    std::string name = cutToWidth(fighter.name, 1.4f * plate->width(), textSize);
    plate->add(fitted(name, {.size = textSize, .color = black}, plate->width() - 16),
               {.at = plate->getContentSize().middle()});
    Sprite* frame =
        on->add(Sprite::frame("adventure/adventure_profile"),
                {.at = {x, corner.y - picture->height() * pictureScale + 2}, .anchor = {side, 0}});
    frame->setFlip(!isLeft, false);
    addStats(frame, fighter);
    return frame;
}

void CharacterProfileLayer::addStats(Sprite* frame, const Fighter& fighter) {
    constexpr float lifeY = 35, valueY = 13;
    bool isLeft = fighter.isLeft;
    float width = frame->width();
    addLife(frame,
            ProgressBar::frame("adventure/hp_bar", isLeft ? ProgressBar::FromLeft : ProgressBar::FromRight),
            {.at = {isLeft ? width - 13 : 13, lifeY}, .anchor = {isLeft ? 1.0f : 0, 0.5f}, .tag = 1},
            fighter);
    frame->add(Sprite::frame("adventure/hp_stat"), {.at = {isLeft ? 25 : width - 25, lifeY}});
    auto addValue = [&](const char* icon, float x, const Fighter::Value& value, Color color) {
        Sprite* picture = frame->add(Sprite::frame(icon), {.at = {x, valueY}});
        TextStyle style{.size = textSize, .bold = true, .color = value.isChanged ? changedColor : color};
        return picture->add(Label::create("", style),
                            {.at = {picture->width() + 2, picture->height() / 2}, .anchor = {0, 0.5f}});
    };
    attLabel = addValue("adventure/atk_stat", isLeft ? 22 : 25, fighter.att, TextColor::att);
    defLabel = addValue("adventure/def_stat", isLeft ? 112 : 118, fighter.def, TextColor::def);
    showStrength(withBonus(fighter.att.own, fighter.att.extra),
                 withBonus(fighter.def.own, fighter.def.extra));
}

void CharacterProfileLayer::showStrength(const std::string& att, const std::string& def) {
    constexpr float room = 58;  // up to the next icon or the portrait
    setFitted(attLabel.get(), att, room);
    setFitted(defLabel.get(), def, room);
}

void CharacterProfileLayer::addLife(Node* on, ProgressBar* bar, const Place& place, const Fighter& fighter) {
    const Fighter::Life& life = fighter.life;
    hpBar = on->add(bar, place);
    hpBar->setPercentage(percent(life.left, life.best));
    hpLabel = hpBar->add(
        Label::create(
            lifeText(life.left, life.full, life.extra),
            {.size = textSize, .bold = true, .color = life.isChanged ? changedColor : white, .outline = 1}),
        {.at = hpBar->getContentSize().middle()});
}

void CharacterProfileLayer::showHp(int hp, int full, int bonus, double seconds) {
    hpLabel->setText(lifeText(hp, full, bonus));
    hpBar->stopActions();
    hpBar->run(progressTo(seconds, hpBar->getPercentage(), percent(hp, full + bonus)));
}

// --- dragons ------------------------------------------------------------------------------------------

bool CharacterProfileLayer::init(Side side, Dragon& dragon, HpMode mode) {
    if (!Layer::init()) return false;
    // Asking for a bonus also tells whether an eye piece changes the value.
    Dragon::Stats bonus{dragon.getBonusHp(), dragon.getBonusAtt(), dragon.getBonusDef()};
    int hp = dragon.getHp(), full = dragon.getInitialHp(), extraHp = dragon.getAddHp();
    Fighter::Life lives[] = {{hp, hp - extraHp, extraHp, hp},
                             {hp, full, extraHp, full + extraHp},
                             {hp, full, bonus.hp, full + bonus.hp},
                             {hp, hp - extraHp, extraHp, full + extraHp}};
    auto extra = [mode](int carried, int added) {
        return added > 0 ? added : mode == Usual || mode == ArenaFull ? carried : 0;
    };
    Fighter fighter{.picture = getThumbnailSprite(dragon),
                    .plate = "adventure/player",
                    .name = dragon.getName(),
                    .level = dragon.getLevel(),
                    .life = lives[mode - ArenaFull],
                    .att = {dragon.getAtt(), extra(bonus.att, dragon.getAddAtt()), dragon.getChangeAtt()},
                    .def = {dragon.getDef(), extra(bonus.def, dragon.getAddDef()), dragon.getChangeDef()},
                    .isLeft = side == Mine || side == MineBelow};
    fighter.life.isChanged = dragon.getChangeHp();
    if (side == MineBelow) fighter.top = 225;
    if (!fighter.picture) fighter.picture = Sprite::frame("common/dragonthumb_9");
    addCorner(fighter);
    addCharms(fighter, dragon, mode);
    return true;
}

// How much likelier its blows are critical ones, and it dodges, than those of others.
void CharacterProfileLayer::addCharms(const Fighter& fighter, Dragon& dragon, HpMode mode) {
    bool isLeft = fighter.isLeft, isTold = !isLeft || mode == Arena;
    float top = fighter.top - fighter.picture->height() * pictureScale + 10;
    Sprite* panel =
        add(Sprite::frame("adventure/item_stat"),
            {.at = {isLeft ? 10 : screen.width - 10, top}, .anchor = {isLeft ? 0.0f : 1, 1}, .z = -1});
    // The pictures of the charms tell how strong they are.
    auto addCharm = [panel](int weakest, int value, bool isChanged, float x, float textX) {
        panel->add(Sprite::frame(format("item/small/%d", weakest + std::clamp(value - 3, 0, 3))),
                   {.at = {x, 15}, .scale = 0.7f});
        panel->add(Label::create(std::to_string(value),
                                 {.size = textSize, .color = isChanged ? changedColor : white}),
                   {.at = {textX, panel->height() / 2}});
    };
    int critical = dragon.getBonusCritical(), dodge = dragon.getBonusDodge();
    addCharm(57, isTold ? dragon.getCriticalPlus() : critical, dragon.getChangeCritical(), 18, 55);
    addCharm(63, isTold ? dragon.getFeePlus() : dodge, dragon.getChangeDodge(), 77, 115);
}

// --- monsters -----------------------------------------------------------------------------------------

static Sprite* portraitOf(const Monster& monster) {
    std::string own = "monster/thumb/" + monster.getPhotoUrl() + ".png";
    return files::exists(own) ? Sprite::file(own) : Sprite::frame("language/monsterthumb_8");
}

bool CharacterProfileLayer::init(Side side, const Monster& monster, bool isSmall) {
    if (!Layer::init()) return false;
    int hp = monster.getHp(), full = monster.getInitialHp();
    Fighter fighter{.picture = portraitOf(monster),
                    .plate = "adventure/enemy",
                    .name = monster.getName(),
                    .level = monster.getLevel(),
                    .life = {hp, full, 0, side == Enemy ? hp : full},
                    .att = {monster.getAtt()},
                    .def = {monster.getDef()}};
    if (isSmall) addSmall(side, fighter);
    else if (side == Enemy) addCorner(fighter);
    else addBoss(fighter);
    return true;
}

void CharacterProfileLayer::addSmall(Side side, const Fighter& its) {
    Fighter fighter = its;
    fighter.plate = "adventure/player";
    fighter.isLeft = true;
    fighter.life.best = fighter.life.left;
    float part = side == Mine ? 0 : side == Enemy ? 1 : 0.5f;  // of the way to the right
    Node* panel = add(Node::create(),
                      {.at = {5 + part * (screen.width - 10), screen.height - 10}, .anchor = {part, 1}});
    float height = fighter.picture->height() * pictureScale;
    Sprite* frame = addPanel(panel, {0, height}, fighter);
    panel->setContentSize({fighter.picture->width() * pictureScale + frame->width(), height});
}

// A giant has the whole width of the screen.
void CharacterProfileLayer::addBoss(const Fighter& fighter) {
    Sprite* frame = add(Sprite::frame("raid/raid_profile"),
                        {.at = {screen.width / 2, screen.height - 5}, .anchor = {0.5f, 1}, .z = 14});
    float middle = frame->height() / 2;
    frame->add(PictureLabel::create(std::to_string(fighter.level), "fonts/level.fnt"),
               {.at = {21, middle + 2}, .scale = 0.8f});
    frame->add(fitted(fighter.name, {.size = textSize, .color = black}, 118),
               {.at = {50, middle}, .anchor = {0, 0.5f}});
    Sprite* ground =
        frame->add(Sprite::frame("raid/raid_hp_bar_bg"), {.at = {182, middle}, .anchor = {0, 0.5f}});
    Point centre = ground->getContentSize().middle();
    addLife(ground, ProgressBar::frame("raid/raid_hp_bar"), {.at = centre, .tag = 1}, fighter);
    ground->add(Sprite::frame("adventure/hp_stat"), {.at = {8, centre.y}});
    auto addValue = [&](int value, float x, Color color) {
        return frame->add(
            Label::create(std::to_string(value), {.size = textSize, .bold = true, .color = color}),
            {.at = {x, middle}, .anchor = {0, 0.5f}});
    };
    attLabel = addValue(fighter.att.own, 460, TextColor::att);
    defLabel = addValue(fighter.def.own, 530, TextColor::def);
}
