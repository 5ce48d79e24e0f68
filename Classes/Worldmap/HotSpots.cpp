// What can be tapped on the world map, and where it leads.
#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Fields.h"
#include "Classes/Common/Hub/HotSpot.h"
#include "Classes/Common/Hub/Travel.h"
#include "Classes/Common/Items/ItemShop.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/EventManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/JNIManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/TreasureBox.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "Classes/Worldmap/AdventurePopup.h"
#include "Classes/Worldmap/Worldmap.h"
#include "engine/base/events.h"
#include "engine/base/random.h"
#include "engine/base/text.h"

#include <algorithm>
#include <variant>

namespace {

const Transition away = fade(0.3);

bool hasVideos() {
    const Market& market = Market::current();
    return !market.isSmall && market.name != "POLAND" && GameManager::getInstance()->rewardedVideo;
}
bool hasGuilds() { return !Market::current().isSmall; }

// --- where more happens than that a screen opens ----------------------------------------------------------

bool hasPackages() {
    return Worldmap::hasSkyCastle() && Market::current().name != "AMAZON" &&
           ScenarioManager::getZezadScenarioStatus() < ScenarioManager::zezadOver;
}

void openCardMarket() {
    if (Market::current().isSmall) notice("toBeUpdated");
    else Screens::open("CardtradeScene", away);
}

// The shops hang over the market until something else is touched.
void openShops(Worldmap& map) {
    bool invites = Worldmap::hasSkyCastle() && Worldmap::isSkyCastleNew() &&
                   ScenarioManager::getZezadScenarioStatus() >= ScenarioManager::zezadOver && randomInt(0, 1);
    if (invites && tellOver(&map, "SkyCastleScenarioLayer")) return;
    if (Node* open = map.getMap()->child(Worldmap::ShopsTag)) return open->remove();

    std::vector<MenuItem*> shops{
        MenuItemCustom::create("worldmap/bt_shop",
                               [] { openShop(PlaceAtSeeStatus::Worldmap, UserNeeds::Food, away); }),
        MenuItemCustom::create("worldmap/bt_card", openCardMarket)};
    if (hasPackages())
        shops.push_back(
            MenuItemCustom::create("worldmap/packUI_1", [] { Screens::openWindow("ScenarioPackagePopup"); }));
    Menu* menu = map.getMap()->add(Menu::of(), {.z = 3, .tag = Worldmap::ShopsTag});
    bool areThree = shops.size() == 3;
    Point at{areThree ? 100.0f : 140.0f, 250};
    for (double delay = 0; MenuItem * shop : shops) {
        menu->add(shop, {.at = at, .scale = 0.2f})->setVisible(false);
        shop->run(sequence(wait(delay), show(), scaleTo(0.15, 1.5f), scaleTo(0.1, 1)));
        at.x += areThree ? 90 : 110;
        delay += 0.1;
    }
}

void openNest(Worldmap&) { events::tell("dragon_nest_tapped"); }

void openCave(Worldmap&) {
    if (TutorialManager::getBasicTutorialNum() || GameManager::getInstance()->tutorialStarted)
        Screens::open("CaveScene", away);
}

void openColosseum(Worldmap&) {
    if (Dragon::getVisibleDragon()) Screens::open({"ColosseumScene", 1}, away);
    else notice("world_colosseumNot");
}

// Who has left a match returns to it.
void openCapsuleWar(Worldmap& map) {
    if (!Dragon::getVisibleDragon()) {
        notice("world_capsuleNot");
        return;
    }
    request(&map, "colosseum/multiple_fight_check.php", {}, [](const Reply& reply) {
        Screens::open(reply.integer("result") ? "CapsuleWarScene" : "CapsuleWarLobbyScene", away);
    });
}

void goToSkyCastle(Worldmap& map) {
    afterSave(&map, [&map] { travel(&map, Journey::ToSky); });
}

void openSkyCastle(Worldmap& map) {
    if (ScenarioManager::getSkyCastleScenarioStatus() || ScenarioManager::getScenarioParameter() > 1)
        goToSkyCastle(map);
    else Screens::openWindow("EnterSkyCastlePopup");
}

// The player has accepted the invitation.
void enterSkyCastle(Worldmap& map) {
    if (deals::enterSky() && !tellOver(&map, "SkyCastleScenarioLayer")) goToSkyCastle(map);
}

void openField(Worldmap& map, const Field& field) {
    Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon) return notice("noDragon");
    if (map.getUserProfile()->checkDragonStatus(PlaceAtSeeStatus::Worldmap)) return;
    std::string name = text(field.name);
    if (dragon->getLevel() < field.level)
        noticeText(text("isWeakMsg", dragon->getName(), name) + "\n" + text("opensAtLevel", field.level));
    else if (dragon->getBossCleared() < field.number - 1)
        noticeText(text("prevBossWarning", dragon->getName(), name));
    else if (ScenarioManager::getZezadScenarioStatus() != field.zezad ||
             !tellOver(&map, "ZezadScenarioLayer"))
        AdventurePopup::create(field)->show(&map);
}

void goToDungeons(Worldmap& map) { map.moveDungeonMap(); }
void goToSea(Worldmap& map) { travel(&map, Journey::ToSea); }
void goToFields(Worldmap& map) { map.slide(true, 0.5); }

// --- the hot spots ----------------------------------------------------------------------------------------

// Marks the way to another map, with a lock in the arrow's place while it is closed.
struct Gate {
    const char* arrow = nullptr;
    Point at, bob, lock;
    bool (*isOpen)() = nullptr;
    const char* opener = nullptr;  // the key of what opens it
    const char* door = nullptr;    // moves while it is open
};

bool isDungeonOpen() { return UserStatus::getOpenDungeon(); }
bool isSeaOpen() { return ScenarioManager::getZezadScenarioStatus() >= 6; }
bool isSkyOpen() { return !Worldmap::isSkyCastleNew(); }

const Gate dungeonGate{"worldmap/arrow3", {27, 160}, {10, 0}, {27, 160}, isDungeonOpen, "dungeonsClosed"};
const Gate seaGate{"worldmap/arrow4",      {598, 48}, {0, -10}, {598, 48}, isSeaOpen, "seaClosed",
                   "darov/world_seadoor%d"};
const Gate fieldsGate{"worldmap/arrow2", {780, 397}, {-10, 0}};
const Gate skyGate{"worldmap/arrow5", {277, 400}, {0, 10}, {277, 400}, isSkyOpen, "skyClosed"};

struct Destination {
    int tag;
    Point at;
    const char* sign;
    Point signAt;
    std::variant<const char*, void (*)(Worldmap& map)> leadsTo;  // a screen, or what else happens
    const Gate* gate = nullptr;
    bool (*exists)() = nullptr;  // not in every edition
};
const Destination hotSpots[] = {
    {1, {195, 200}, "language/name_village1", {195, 167}, openShops},
    {2, {700, 246}, "language/name_village2", {700, 288}, openNest},
    {4, {430, 110}, "language/name_village5", {430, 80}, openCave},
    {5, {432, 360}, "language/name_village4", {432, 335}, openColosseum},
    {6, {485, 220}, "language/name_village6", {485, 189}, "FortuneScene"},
    {18, {625, 345}, "language/name_village7", {585, 405}, openCapsuleWar},
    {19, {215, 350}, "language/name_village9", {215, 385}, "GuildMainScene", nullptr, hasGuilds},
    {7, {55, 160}, "language/Area_3", {90, 160}, goToDungeons, &dungeonGate},
    {8, {598, 60}, "language/Area_4", {598, 80}, goToSea, &seaGate},
    {9, {725, 397}, "language/Area_2", {707, 397}, goToFields, &fieldsGate},
    {20, {340, 420}, "language/Area_5", {340, 400}, openSkyCastle, &skyGate, Worldmap::hasSkyCastle},
};

}  // namespace

// Whether it is open.
static bool addGate(const Gate& gate, Node* map, Node* labels) {
    bool isOpen = !gate.isOpen || gate.isOpen();
    if (gate.door) {
        Sprite* door =
            labels->add(Sprite::frame(format(gate.door, 1)), {.at = gate.at - Point{0, 38}, .z = -1});
        if (isOpen) door->run(forever(animate(gate.door, 1, 6, 0.1)));
    }
    if (!isOpen) map->add(Sprite::frame("worldmap/lock"), {.at = gate.lock, .z = 4});
    return isOpen;
}

static MenuItem* treasure() {
    MenuItem* chest = MenuItemCustom::create("worldmap/anticbox1", [](MenuItem* item) {
        Popup* window = Screens::openWindow("TreasureBoxPopup");
        if (!window) return;
        item->setEnabled(false);
        window->setOnClosed(whileAlive(item, [item] {
            item->run(fadeOut(0.5));
            if (hasVideos()) JNIManager::onLoadVideo();
        }));
    });
    chest->setDisabledPicture(Sprite::frame("worldmap/anticbox2"));
    chest->setVisible(TreasureBox::isTreasureBoxVisible());
    return chest;
}

static MenuItem* letterbox() {
    MenuItem* box = MenuItemCustom::create("worldmap/w_wh1_village_letterbox01", [] {
        EventManager::showFullscreenWebviewNotic(GameManager::getInstance()->noticeUrl, false);
    });
    box->setVisible(!GameManager::getInstance()->noticeUrl.empty());
    auto jump = [] { return sequence(moveBy(0.1, {0, 7}), moveBy(0.1, {0, -12}), moveBy(0.1, {0, 5})); };
    box->run(forever(wait(3), jump(), jump()));
    return box;
}

bool Worldmap::hasSkyCastle() { return SystemApp::hasSkyUpdate() && !Market::current().isSmall; }

bool Worldmap::isSkyCastleNew() {
    return ScenarioManager::getSkyCastleScenarioStatus() == 0 && ScenarioManager::getScenarioParameter() == 0;
}

void Worldmap::addHotSpots() {
    auto tapped = [this](MenuItem* item) { onClickFieldBtn(item); };
    for (const Destination& one : hotSpots) {
        if (one.exists && !one.exists()) continue;
        Size size = one.gate ? Size{150, 70} : Size{100, 100};
        HotSpot* place = addSpot({one.tag, one.at, size, one.sign, one.signAt}, tapped);
        if (!one.gate) continue;
        const Gate& gate = *one.gate;
        if (addGate(gate, map, labels)) addArrow(gate.arrow, gate.at, gate.bob);
        else place->setOnTap([&gate] { notice(gate.opener); });
    }
    // Each reaches as far as what can lie at its sign: the story's mark, the waiting boss and the knives.
    for (const Field& field : fields) {
        std::string sign = format("language/name_adventure%d", field.number);
        addSpot({static_cast<int>(field.type),
                 field.sign + Point{5, -5},
                 {190, 130},
                 sign.c_str(),
                 field.sign,
                 field.level},
                tapped);
    }
    MenuItem* roofs = MenuItem::area({90, 70}, [this] { slide(false, 0.5); });  // of the village, far away
    spots->add(roofs, {.at = {843, 365}});
    spots->add(treasure(), {.at = {1298, 218}, .tag = 17});
    spots->add(letterbox(), {.at = {288, 140}});
    events::listen(this, "enter_sky_castle", [this] { enterSkyCastle(*this); });
}

void Worldmap::onClickFieldBtn(MenuItem* item) {
    updateLabelVisible();
    if (const Field* field = findField(item->getTag())) return openField(*this, *field);
    auto spot = std::find_if(std::begin(hotSpots), std::end(hotSpots),
                             [&](const Destination& one) { return one.tag == item->getTag(); });
    if (spot == std::end(hotSpots)) return;
    if (auto screen = std::get_if<const char*>(&spot->leadsTo)) Screens::open(*screen, away);
    else std::get<1>(spot->leadsTo)(*this);
}

void Worldmap::moveDungeonMap() { travel(this, Journey::ToDungeons); }
