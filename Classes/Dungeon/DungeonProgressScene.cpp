#include "Classes/Dungeon/DungeonProgressScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Items/CommonItemUsePopup.h"
#include "Classes/Common/Items/FoundEggPiece.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Dungeon/BestrecordPopup.h"
#include "Classes/Dungeon/CastleAdventure.h"
#include "Classes/Dungeon/DungeonMiniGameLayer.h"
#include "Classes/Dungeon/RoomDraw.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/FieldType.h"
#include "Classes/Session/Exchange.h"
#include "engine/base/text.h"

#include <utility>

static const Screen screen{"DungeonProgressScene", [] { return DungeonProgressScene::createScene(); }};

using Room = DungeonUnderCastleManager::Room;

static constexpr float roomHeight = 106;
static constexpr size_t bottom = 3;

static Point cornerOf(size_t room) { return {0, roomHeight * static_cast<float>(bottom - room)}; }
static Point dragonSpot(size_t room) { return cornerOf(room) + Point{749, roomHeight / 2 - 10}; }
static constexpr Point signSpot{Director::designSize.width / 2, 7}, signAnchor{0.5f, 0};

Scene* DungeonProgressScene::createScene() {
    auto scene = make<DungeonProgressScene>();
    return scene ? Scene::of(scene) : nullptr;
}

bool DungeonProgressScene::init() {
    if (!Layer::init()) return false;
    bool wasFight = std::exchange(castle->comesFromFight, false);
    if (!wasFight) castle->load();
    if (!getDungeonDragonTag() && !castle->begin()) return false;
    castle->isInside = true;
    size_t room = castle->getRoom();
    int first = castle->stage - static_cast<int>(room);
    if (castle->rooms[room].kind == Room::NotDrawn) {
        castle->rooms = roomdraw::draw(first, Item::getMyDungeonItemCnt(roomdraw::potion));
        (void)castle->save();
    }

    setTouchEnabled(true);
    setBackKeyEnabled(true);
    SoundManager::getInstance()->playBackgroundMusic("dungeon.mp3", true);
    add(ColorLayer::create(black));
    bool hasWon = wasFight && !castle->isLost;
    floor = addFloor(castle->rooms, first, room);
    token = addToken(floor, hasWon && room > 0 ? room - 1 : room);
    menu = add(Menu::of(), {.at = {0, 0}, .z = 2});
    fightButton =
        menu->add(MenuItemCustom::create("dungeon/under_dungeon/bt_fight", [this] { moveToFightScene(); }),
                  {.anchor = signAnchor});
    fightButton->setVisible(false);
    addStatus();
    if (hasWon && room == 0 && castle->stage > 0) goDown();
    else begin(hasWon);
    return true;
}

// --- what is seen -----------------------------------------------------------------------------------------

static Node* rewardPicture(int reward) {
    constexpr int egg = 1000, gold = 1;
    if (reward <= gold) return Sprite::frame("dungeon/under_dungeon/item_gold");
    if (reward <= egg) return getItemSpriteMedium(*Item::getItemByNo(reward));
    Dragon* dragon = Dragon::getDragon(reward - egg);
    return dragon ? getThumbnailSprite(*dragon, false) : nullptr;
}

static void addPlate(Node* room, int level, int reward) {
    constexpr float y = roomHeight / 2;
    constexpr Point left{0, 0.5f};
    float x = 5;
    x += room->add(Sprite::frame("dungeon/under_dungeon/txt_b"), {.at = {x, y}, .anchor = left})->width();
    for (int digit : {level / 10, level % 10})
        x += room->add(Sprite::frame(format("dungeon/under_dungeon/floor_number_%d", digit)),
                       {.at = {x, y}, .anchor = left})
                 ->width() -
             3;
    Sprite* box = room->add(Sprite::frame("dungeon/under_dungeon/castle_item_box"),
                            {.at = {x + 13, y - 5}, .anchor = left});
    if (Node* picture = box->add(rewardPicture(reward), {.at = box->getContentSize().middle()}))
        picture->setScale(std::min(1.0f, 66 / std::max(picture->width(), picture->height())));
}

// Its rooms from above, of which so many are cleared.
Node* DungeonProgressScene::addFloor(const Floor& rooms, int first, size_t cleared) {
    Node* all = add(Node::create(), {.at = {0, 0}});
    for (size_t i = 0; i < rooms.size(); ++i) {
        bool isBoss = rooms[i].kind == Room::Boss;
        Sprite* room =
            all->add(Sprite::file(isBoss ? "dungeon/bg_under_castle3.jpg" : "dungeon/bg_under_castle2.jpg"),
                     {.at = cornerOf(i), .anchor = {0, 0}});
        int level = first + static_cast<int>(i) + 1;
        if (level <= DungeonUnderCastleManager::lastStage) addPlate(room, level, rooms[i].reward);
        if (i >= cleared) continue;
        Sprite* sign =
            room->add(Sprite::frame("dungeon/under_dungeon/clear"), {.at = signSpot, .anchor = signAnchor});
        if (i + 1 < cleared) continue;
        sign->setVisible(false);
        sign->run(sequence(wait(1), show(), scaleTo(0.1, 1.1f), scaleTo(0.1, 0.98f), scaleTo(0.1, 1)));
    }
    return all;
}

Node* DungeonProgressScene::addToken(Node* on, size_t room) {
    Dragon* dragon = selectDungeonDragonStat();
    Node* portrait = on->add(getThumbnailSprite(*dragon), {.at = dragonSpot(room), .z = 1});
    if (portrait) portrait->setScale(std::min(1.0f, 92 / portrait->height()));
    return portrait;
}

void DungeonProgressScene::addStatus() {
    Sprite* bar =
        add(Sprite::file("dungeon/under_castle3_bg.jpg"), {.at = {0, height()}, .anchor = {0, 1}, .z = 3});
    float middle = bar->height() / 2;
    constexpr Point left{0, 0.5f};
    Menu* buttons = add(Menu::of(), {.at = {0, 0}, .z = 4});
    float y = height() - middle;
    MenuItem* heal =
        buttons->add(MenuItemCustom::create("dungeon/under_dungeon/heal_heart", [this] { increaseHp(); }),
                     {.at = {5, y}, .anchor = left});
    buttons->add(MenuItemCustom::create("common/exit_1", [this] { onClickBackBtn(); }),
                 {.at = {width() - 5, height() - 5}, .anchor = {1, 1}});
    potions = heal->add(Label::create("", {.size = 20, .bold = true, .color = black}),
                        {.at = {heal->width() - 10, heal->height() / 2}, .anchor = {1, 0.5f}});
    life = bar->add(ProgressBar::frame("dungeon/under_dungeon/hp_gauge"),
                    {.at = {330, middle - 3}, .anchor = {1, 0.5f}});
    lifeText = bar->add(Label::create("", {.size = 16, .bold = true, .outline = 2}),
                        {.at = {330 - life->width() / 2, middle - 3}});
    auto addFigure = [&](float size, Point at) {
        return bar->add(Label::create("", {.size = size, .bold = true, .color = black}),
                        {.at = at, .anchor = left});
    };
    attack = addFigure(18, {380, middle - 1});
    defence = addFigure(18, {495, middle - 1});
    energy = addFigure(22, {625, middle - 3});
    countdown = addFigure(12, {701, middle + 7});
    follow(this, [this] { showDragon(); });
    auto showEnergy = [this] {
        UserStatus::Energy now = UserStatus::getInstance()->healthTimer();
        energy->setText(format("%s/%d", now.points.c_str(), UserStatus::fullHealth));
        countdown->setText(now.left);
    };
    showEnergy();
    every(1, showEnergy);
}

void DungeonProgressScene::showDragon() {
    Dragon* dragon = selectDungeonDragonStat();
    if (!dragon) return;  // the run is over
    auto raised = [](int value, RunBuf buf) { return value + value * getBufAmount(buf) / 100; };
    int whole = dragon->getHp() + dragon->getBonusHp();
    float part = 100.0f * static_cast<float>(dragon->getHpRemain()) / static_cast<float>(std::max(whole, 1));
    life->run(progressTo(0.5, life->getPercentage(), std::min(part, 100.0f)));
    lifeText->setText(format("%d/", dragon->getHpRemain()) +
                      withBonus(dragon->getHp(), dragon->getBonusHp()));
    attack->setText(withBonus(raised(dragon->getAtt(), RunBuf::Attack), dragon->getBonusAtt()));
    defence->setText(withBonus(raised(dragon->getDef(), RunBuf::Defence), dragon->getBonusDef()));
    potions->setText(std::to_string(Item::getMyDungeonItemCnt(roomdraw::potion)));
}

// --- on the way -------------------------------------------------------------------------------------------

void DungeonProgressScene::begin(bool hasWon) {
    bool isOver = castle->stage >= DungeonUnderCastleManager::lastStage;
    if (!castle->isLost && !isOver) {
        if (!hasWon) return void(once(2, [this] { awaitFight(); }));
        constexpr double untilSeen = 1.1;
        return void(once(untilSeen, [this] { playGame([this] { walk(castle->getRoom()); }); }));
    }
    bool canGoOn = !isOver && !castle->isContinued && UserStatus::getCash() > 0;
    run(call([this, canGoOn] { canGoOn ? continuePopup() : showEndPopup(); }));  // once it is seen
}

// The dragon leaves as a streak of light.
static ActionPtr soar() { return scaleTo(0.2, 0.01f, 3); }

// The cleared floor leaves above, and the next one comes from below.
void DungeonProgressScene::goDown() {
    constexpr double rest = 2, seconds = 2;
    constexpr Point way{0, 4 * roomHeight};
    Node* cleared = addFloor(castle->clearedRooms, castle->stage - static_cast<int>(bottom) - 1, bottom + 1);
    addToken(cleared, bottom)->run(sequence(wait(1.1), together(soar(), moveBy(0.5, way))));
    cleared->run(sequence(wait(rest), moveBy(seconds, way), removeSelf()));
    floor->setPosition(way * -1);
    floor->run(
        sequence(wait(rest), moveTo(seconds, {0, 0}), call([this] { playGame([this] { awaitFight(); }); })));
    run(sequence(wait(rest), Shake::create(seconds, 10)));
}

// After a boss, or for a ticket.
void DungeonProgressScene::playGame(std::function<void()> then) {
    size_t last = (castle->getRoom() + bottom) % castle->clearedRooms.size();
    bool hasTicket = Item::getMyDungeonItemCnt(roomdraw::ticket) > 0;
    if (!hasTicket && castle->clearedRooms[last].kind != Room::Boss) return then();
    if (hasTicket) Item::updateMyDungeonList(-1, roomdraw::ticket);
    SoundManager::getInstance()->playEffect("minigamechance.mp3");
    auto play = [this, then] {
        auto game = DungeonMiniGameLayer::create();
        game->setOnClosed(whileAlive(this, then));
        game->show(this);
    };
    add(Sprite::frame("dungeon/under_dungeon/minigame_chance"),
        {.at = getContentSize().middle(), .z = 5, .scale = 0.01f})
        ->run(sequence(scaleTo(0.1, 2.1f), scaleTo(0.1, 0.98f), scaleTo(0.1, 1.5f), wait(1), call(play),
                       removeSelf()));
}

void DungeonProgressScene::walk(size_t room) {
    token->run(soar());
    token->run(sequence(moveBy(0.5, {0, height()}), moveTo(0.5, dragonSpot(room)),
                        scaleTo(0, token->getScale()), call([this] { awaitFight(); })));
}

void DungeonProgressScene::awaitFight() {
    fightButton->setPosition(cornerOf(castle->getRoom()) + signSpot);
    fightButton->setScale(0.1f);
    fightButton->setVisible(true);
    fightButton->run(scaleTo(0.3, 1));
    constexpr int pieceEvery = 6, piece = 4;
    if (castle->stage > 0 && castle->stage % pieceEvery == 0)
        run(call([] { findEggPiece(piece, 6, 34); }));  // once this is seen
}

void DungeonProgressScene::moveToFightScene() {
    auto care = CommonItemUsePopup::create(selectDungeonDragonStat());
    if (care->checkDragonStatus(true, PlaceAtSeeStatus::UnderCastle, 0)) return care->show(this);
    Scene* fight = CastleAdventure::createScene();
    if (!fight) return;
    fightButton->setEnabled(false);
    UserStatus::getInstance()->setHealth(-1);
    Director::get().replace(fight, fade(0.3));
}

void DungeonProgressScene::increaseHp() { castle->drinkPotion(); }

// --- the end ----------------------------------------------------------------------------------------------

void DungeonProgressScene::continuePopup() {
    Alert* offer = Alert::create("", text("askContinue"));
    auto goOn = [=, this] {
        offer->hide();
        if (castle->goOn()) awaitFight();
        else notice("systemError");
    };
    auto end = [=, this] {
        offer->hide();
        showEndPopup();
    };
    offer->setMenuItems(button("ok", goOn), button("cancel", end, ButtonColor::Cancel));
    offer->setBackKeyEnabled(false);  // it would end the run
    offer->show(this);
}

static const Exchange ranking{"dungeon run", {.path = "dungeon_rank.php"}};

void DungeonProgressScene::showEndPopup() {
    auto result = castle->finish();
    if (!result) return notice("systemError");
    auto record = BestrecordPopup::create(result->isRecord, result->level, result->points);
    record->setOnClosed(whileAlive(this, [this] { showWayOut(); }));
    record->show(this);
    ranking.begin(nullptr,
                  {.form = {{"state", "1"},
                            {"nick", GameManager::getInstance()->getUserNick()},
                            {"stage", std::to_string(result->level)}}},
                  {});
}

// In the room where the fight button was.
void DungeonProgressScene::showWayOut() {
    Node* hint = add(NineSlice::frame("scale9/text_cell", {8, 8, 11, 11}, {430, 44}),
                     {.at = {445, token->getPosition().y}, .z = 3});
    hint->add(fitted(text("runOverLeave"), {.size = 18}, 410), {.at = hint->getContentSize().middle()});
}

void DungeonProgressScene::onClickBackBtn() { Screens::open("Dungeonmap", fade(1)); }

void DungeonProgressScene::onBackKey() { ExitPopup::create()->show(this); }
