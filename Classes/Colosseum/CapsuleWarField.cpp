#include "Classes/Colosseum/CapsuleWarField.h"

#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"

static constexpr int teamSize = capsulewar::teamSize, all = 2 * teamSize;
static constexpr Color changedColor{134, 0, 187};  // by an eye piece

// --- the panel --------------------------------------------------------------------------------------------

bool CapsuleWarUserInfo::init(const CapsuleWarPlayer& player) {
    if (!Layer::init()) return false;
    Dragon& dragon = *player.dragon;
    Sprite* panel = add(Sprite::frame(player.isRed() ? "capsule/red_profile_bg" : "capsule/blue_profile_bg"),
                        {.at = {80, 60}});
    panel->add(fitted(dragon.getName(), {.size = 15, .bold = true, .color = black}, panel->width() - 24),
               {.at = {20, panel->height() - 3}, .anchor = {0, 1}});
    panel->add(Sprite::frame("capsule/cap_profile_heart"), {.at = {10, 90}, .anchor = {0, 0.5f}});
    bar = panel->add(ProgressBar::frame("capsule/cap_profile_hp"),
                     {.at = {panel->width() - 8, 90}, .anchor = {1, 0.5f}});
    bar->setPercentage(100);
    label = bar->add(Label::create("", {.size = 12, .bold = true, .outline = 1}),
                     {.at = bar->getContentSize().middle()});
    if (dragon.getChangeHp()) label->setColor(changedColor);
    setHpBarAndLabel(dragon.getHp(), dragon.getInitialHp(), dragon.getAddHp());
    addValues(panel, dragon);
    addBuffs(panel, player);
    return true;
}

// The life it carries on top is shown apart.
void CapsuleWarUserInfo::setHpBarAndLabel(int hp, int full, int added) {
    float to = full > 0 ? 100 * static_cast<float>(hp) / static_cast<float>(full) : 0;
    bar->run(progressTo(0.5, bar->getPercentage(), to));
    label->setText(added > 0 ? format("%d/%d+(%d)", hp, full - added, added) : format("%d/%d", hp, full));
}

void CapsuleWarUserInfo::addValues(Node* panel, Dragon& dragon) {
    constexpr float room = 50;
    auto value = [&](const std::string& text, Point at, Color color, bool isChanged) {
        panel->add(fitted(text, {.size = 15, .bold = true, .color = isChanged ? changedColor : color}, room),
                   {.at = at, .anchor = {0, 0.5f}});
    };
    // Items whose pictures stand for so much.
    auto grade = [](int firstItem, int plus) {
        return format("item/small/%d", firstItem + std::clamp(plus - 3, 0, 3));
    };
    value(withBonus(dragon.getAtt(), dragon.getAddAtt()), {24, 73}, TextColor::att, dragon.getChangeAtt());
    value(withBonus(dragon.getDef(), dragon.getAddDef()), {105, 73}, TextColor::def, dragon.getChangeDef());
    panel->add(Sprite::frame(grade(57, dragon.getCriticalPlus())), {.at = {28, 53}, .scale = 0.7f});
    value(format("+%d", dragon.getCriticalPlus()), {50, 50}, black, dragon.getChangeCritical());
    panel->add(Sprite::frame(grade(63, dragon.getFeePlus())), {.at = {97, 53}, .scale = 0.6f});
    value(format("+%d", dragon.getFeePlus()), {115, 50}, black, dragon.getChangeDodge());
}

void CapsuleWarUserInfo::addBuffs(Node* panel, const CapsuleWarPlayer& player) {
    static constexpr const char* pictures[] = {"capsule/cap_s_atk_drink", "capsule/cap_s_def_drink",
                                               "capsule/cap_s_hp_drink", "capsule/cap_s_cri_drink",
                                               "capsule/cap_s_miss_drink"};
    constexpr float step = 24;
    Node* row = panel->add(Node::create());
    int count = 0;
    auto show = [&](Sprite* picture, float scale) {
        row->add(picture, {.at = {step * (static_cast<float>(count++) + 0.5f), 0}, .scale = scale});
    };
    if (player.eyePiece >= 1) show(Sprite::frame(format("common/%d", player.eyePiece)), 0.6f);
    for (size_t i = 0; i < player.buffs.size(); ++i)
        if (player.buffs[i] > 0) show(Sprite::frame(pictures[i]), 1);
    row->setPosition({(panel->width() - step * static_cast<float>(count)) / 2, 21});
}

// --- who is there -----------------------------------------------------------------------------------------

bool CapsuleWarField::init(Stance its) {
    if (!Layer::init()) return false;
    stance = its;
    bool isOther = stance == Fighting && roll(2) == 0;
    add(Sprite::frame(isOther ? "capsule/capsule2_bg" : "capsule/capsule1_bg"),
        {.at = {width() / 2, height()}, .anchor = {0.5f, 1}});
    add(Sprite::frame("capsule/bot_bg"), {.at = {width() / 2, 0}, .anchor = {0.5f, 0}});
    add(Menu::of(), {.at = {0, 0}})
        ->add(MenuItem::area(getContentSize(), [this] { onClickInfo(-1); }),
              {.at = getContentSize().middle()});
    plates = add(Menu::of(), {.at = {0, 0}, .z = 1});
    return true;
}

static CapsuleWarPlayer readPlayer(const Reply& one, int number) {
    Reply its = one["dragon_data"];
    auto value = [&](const char* name) { return believable(its.integer(name)); };
    CapsuleWarPlayer player{.number = number, .userNo = one.integer("user_no")};
    player.dragon = Dragon::getDragon(value("dragonNo"));
    if (!player.dragon) player.dragon = Dragon::create();
    Dragon& dragon = *player.dragon;
    dragon.setUserName(one.text("nick"));
    dragon.setCapsule(std::clamp(value("dragonCapsule"), 0, 2));
    dragon.setLevel(20);  // all are grown
    dragon.setHp(value("dragonHp"));
    dragon.setInitialHp(value("dragonHp"));
    dragon.setAddHp(value("dragonHpAdd"));
    dragon.setAtt(value("dragonAtt"));
    dragon.setAddAtt(value("dragonAttAdd"));
    dragon.setDef(value("dragonDef"));
    dragon.setAddDef(value("dragonDefAdd"));
    dragon.setCriticalPlus(value("dragonCriticalPlus"));
    dragon.setFeePlus(value("dragonFeePlus"));
    dragon.setSkin(value("dragonSkin"));
    dragon.setRank(its.integer("dragonRank"));
    dragon.setPoint(its.integer("dragonPoint"));
    dragon.setChanges({.hp = value("changeHp") != 0,
                       .att = value("changeAtt") != 0,
                       .def = value("changeDef") != 0,
                       .critical = value("changeCritical") != 0,
                       .dodge = value("changeDodge") != 0});
    player.eyePiece = value("drinkBuf");
    for (size_t i = 0; i < player.buffs.size(); ++i)
        player.buffs[i] = value(format("buf%d", static_cast<int>(i) + 1).c_str());
    return player;
}

void CapsuleWarField::showPlayers(const Reply& them) {
    for (size_t i = players.size(); i < them.size() && i < all; ++i) {
        players.push_back(readPlayer(them[i], static_cast<int>(i)));
        const CapsuleWarPlayer& player = players.back();
        if (player.userNo == GameManager::getInstance()->getUserNo()) own = player.number;
        Place& place = places.emplace_back();
        addPlate(place, player);
        addFigure(place, player);
    }
}

static constexpr Color ownColor{255, 216, 0};
static constexpr float badgeX = 5, badgeWidth = 40;  // on a plate

// Each team has two columns of five.
static Point plateAt(int player, Size plate) {
    int column = player % teamSize / 5, row = player % 5 + 1;
    return {(plate.width + 5) * static_cast<float>(column) + (player < teamSize ? 5.0f : 502),
            CapsuleWarField::ground + 8 - (plate.height + 1) * static_cast<float>(row)};
}

void CapsuleWarField::addPlate(Place& place, const CapsuleWarPlayer& player) {
    const Dragon& dragon = *player.dragon;
    place.plate = MenuItem::of(Sprite::frame("capsule/username_bg"),
                               [this, number = player.number] { onClickInfo(number); });
    MenuItem* plate = place.plate;
    plates->add(plate, {.at = plateAt(player.number, plate->getContentSize()), .anchor = {0, 0.5f}});
    Point middle = plate->getContentSize().middle();
    place.gauge =
        plate->add(ProgressBar::frame(player.isRed() ? "capsule/bot_gauge_red" : "capsule/bot_gauge_blue"),
                   {.at = middle});
    place.gauge->setPercentage(100);
    plate->add(getRankImg(dragon.getPoint(), dragon.getRank()),
               {.at = {badgeX, middle.y}, .anchor = {0, 0.5f}});
    float room = plate->width() - badgeX - badgeWidth - 8;
    place.name = plate->add(
        fitted(dragon.getUserName(), {.size = 18, .color = player.number == own ? ownColor : white}, room),
        {.at = {plate->width() - 5, middle.y}, .anchor = {1, 0.5f}});
}

void CapsuleWarField::addFigure(Place& place, const CapsuleWarPlayer& player) {
    constexpr float size = 0.45f;
    const Dragon& dragon = *player.dragon;
    place.figure = getDragonSpine(dragon);
    if (!place.figure) return;
    auto number = static_cast<float>(player.number);
    bool isFighting = stance == Fighting;
    bool isHigh = isFighting && dragon.getSpecies().capsuleStartPosition == 1 && dragon.getCapsule() == 1;
    bool isBehind = player.number % 2 == 1;  // in two rows all can be seen
    Point at{!isFighting      ? 60 + 35 * number
             : player.isRed() ? 60 + 30 * number
                              : 185 + 30 * number,
             isHigh     ? 300.0f
             : isBehind ? 248
                        : 200};
    add(place.figure.get(), {.at = at, .z = isBehind ? 0 : 1, .scale = size});
    if (isFighting && player.isRed()) place.figure->setScaleX(-size);
    if (player.number != own) return;
    constexpr float above = 15;
    place.arrow = add(Sprite::frame("worldmap/arrow4"),
                      {.at = {at.x, at.y + place.figure->getBounds().top() * size + above}, .z = 2});
    place.arrow->run(forever(moveBy(0.4, {0, 8}), moveBy(0.4, {0, -8})));
}

// One panel is open at a time; -1 closes it.
void CapsuleWarField::onClickInfo(int player) {
    if (info) std::exchange(info, nullptr)->remove();
    shown = player;
    if (player < 0) return;
    constexpr float panelWidth = 162;
    Point at = plateAt(player, places[index(player)].plate->getContentSize());
    at.x = std::min(at.x, width() - panelWidth);
    info = add(CapsuleWarUserInfo::create(players[index(player)]),
               {.at = at - Point{0, places[index(player)].plate->height() / 2}, .z = 5});
}

// --- what happens to them ---------------------------------------------------------------------------------

Point CapsuleWarField::middleOf(int player) const {
    const DragonSpine* figure = figureOf(player);
    return figure ? figure->getPosition() +
                        Point{0, figure->getBounds().middle().y * std::abs(figure->getScaleY())}
                  : Point{width() / 2, height() / 2};
}

void CapsuleWarField::showHp(int number, int hp) {
    CapsuleWarPlayer& player = players[index(number)];
    Place& place = places[index(number)];
    Dragon& dragon = *player.dragon;
    dragon.setHp(hp);
    int full = std::max(1, dragon.getInitialHp());
    place.gauge->run(progressTo(0.5, place.gauge->getPercentage(),
                                100 * static_cast<float>(hp) / static_cast<float>(full)));
    if (shown == number) info->setHpBarAndLabel(hp, full, dragon.getAddHp());
}

void CapsuleWarField::showOut(int number, double delay) {
    players[index(number)].isOut = true;
    Place& place = places[index(number)];
    if (place.arrow) std::exchange(place.arrow, nullptr)->remove();
    if (place.figure) place.figure->run(sequence(wait(delay), fadeOut(0.5)));
    once(delay, [this, number] {
        Place& its = places[index(number)];
        its.name->setColor({150, 150, 150});
        // In place of the plate, below the name.
        its.plate->add(Sprite::frame("capsule/bot_death"),
                       {.at = its.plate->getContentSize().middle(), .z = -1});
        its.plate->getPicture()->run(fadeOut(0.5));
    });
}
