#include "Classes/Worldmap/StatPopup.h"

#include "Classes/Common/Follow.h"
#include "Classes/Common/Hub/DragonSelectScroll.h"
#include "Classes/Common/Items/ItemPopup.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window window{"StatPopup", [](int withSpirit) { return StatPopup::create(withSpirit); }};

static constexpr float rightEdge = 480;  // beyond it the hub is free

bool StatPopup::init(bool inSky) {
    if (!setUp(PopupType::None)) return false;
    setIsBlockBg(false);
    withSpirit = inSky && SystemApp::hasSkyUpdate();
    SoundManager::getInstance()->playEffect("clickOk.mp3");

    panel = add(Sprite::frame("worldmap/status_bg"), {.at = {0, height()}, .anchor = {0, 1}});
    add(Menu::of(MenuItem::area({190, 30}, [this] { hide(); })), {.at = {185, 80}});
    quickMenu =
        TableView::create({92, 440}, {.count = [this] { return static_cast<int>(quickItems.size()); },
                                      .size = {0, 106},
                                      .cell = [this](Node* cell, int index) { addQuickItem(cell, index); }});
    add(listColumn(quickMenu), {.at = {293, 3}, .anchor = {0, 0}});
    hint = add(Label::create(text("quickMenuEmpty"), {.size = 13, .color = {181, 178, 224}, .box = {80, 0}}),
               {.at = {341, height() / 2}});
    add(listColumn(DragonSelectScroll::create({92, 440})), {.at = {388, 3}, .anchor = {0, 0}});
    follow(this, [this] { updateTotalState(); });
    return true;
}

void StatPopup::show(Node* parent, bool animated) {
    Popup::show(parent, false);
    if (!animated) return;
    Point at = getPosition();
    setX(at.x - rightEdge);
    run(easeExponentialOut(moveTo(0.3, at)));
}

bool StatPopup::onTouchBegan(const Touch& touch) {
    if (touch.at.x > rightEdge) hide();
    return true;
}

void StatPopup::updateTotalState() {
    constexpr int quick[] = {91,  189, 190, 191, 192, 193, 194, 195, 196, 197, 198, 199, 200, 201,
                             202, 203, 204, 304, 305, 306, 307, 308, 403, 159, 17,  40,  426};
    quickItems = Item::getUserItem(ItemType::Etc);
    std::erase_if(quickItems, [&](const Item* item) { return !std::ranges::count(quick, item->getNo()); });
    quickMenu->reload();
    hint->setVisible(quickItems.empty());

    panel->removeChildren();
    Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon) return;
    addFigure(*dragon);
    if (withSpirit) addSpirit(dragon->getTag());
    addValues(*dragon);
    addGems(*dragon);
    addAccessory(*dragon);
}

// --- the dragon ---------------------------------------------------------------------------------------

void StatPopup::addFigure(const Dragon& dragon) {
    Point top{panel->width() / 2, panel->height()}, name = top - Point{0, 30};
    Point figure = top - Point{0, dragon.getCapsule() > 0 ? 140.0f : 120};
    panel->add(getDragonSpine(dragon), {.at = figure + getSpriteTeamPadding(dragon), .scale = 0.7f});
    // Still read where a tall one reaches up to it.
    TextStyle style{
        .size = 18, .bold = true, .color = TextColor::brown, .outline = 2, .outlineColor = TextColor::paper};
    panel->add(fitted(dragon.getName(), style, 150), {.at = name});
    panel->add(Sprite::frame(format("common/icon_elemen%d", static_cast<int>(dragon.getType()))),
               {.at = {panel->width() - 50, name.y + 5}});
    panel->add(levelBadge(dragon.getLevel()), {.at = {38, name.y}, .z = 2});
    panel->add(getClassBadge(dragon), {.at = {top.x - 90, top.y / 2}, .z = 1});
}

void StatPopup::addSpirit(int dragonTag) {
    Sprite* box = Sprite::frame("skypalace/box_no_spirit_equip");
    Point middle = box->getContentSize().middle();
    if (Node* spirit = Screens::createPiece("SpiritFigure", this)) box->add(spirit, {.at = middle});
    else
        box->add(Label::create(
                     text("profile_no_spirit"),
                     {.size = 12, .bold = true, .color = TextColor::brown, .box = {box->width() - 6, 0}}),
                 {.at = middle});
    auto change = [dragonTag] {
        constexpr int withSpirits = 22;  // from this chapter on
        if (ScenarioManager::getSkyCastleScenarioStatus() >= withSpirits)
            Screens::openWindow({"SpiritListLayer", dragonTag});
    };
    panel->add(Menu::of(MenuItemCustom::of(box, change)), {.at = {50, panel->height() - 80}, .z = 1});
}

// The panel has their pictures.
void StatPopup::addValues(Dragon& dragon) {
    constexpr float apart = 90;
    panel->add(ExpBar::create(), {.at = {panel->width() / 2, 162}})->setExp(dragon);

    struct Value {
        int own, bonus;
        bool isChanged;  // by an eye piece
        Color color;
    };
    int hp = dragon.getBonusHp(withSpirit), att = dragon.getBonusAtt(withSpirit),
        def = dragon.getBonusDef(withSpirit);
    const Value values[] = {{dragon.getHp(), hp, dragon.getChangeHp(), {220, 30, 30}},
                            {dragon.getAtt(), att, dragon.getChangeAtt(), {0, 120, 0}},
                            {dragon.getDef(), def, dragon.getChangeDef(), {30, 80, 220}}};
    Point at{panel->width() / 2 - apart, 105};
    for (const Value& value : values) {
        TextStyle style{
            .size = 18, .bold = true, .color = value.isChanged ? Color{134, 0, 187} : value.color};
        panel->add(fitted(withBonus(value.own, value.bonus), style, apart - 6), {.at = at});
        at.x += apart;
    }
}

// --- what it wears ------------------------------------------------------------------------------------

static Sprite* onPlate(const Item& item) {
    Sprite* plate = Sprite::frame("equip/dragonequip_bg");
    plate->add(Sprite::frame("equip/" + item.getPhotoUrl()), {.at = plate->getContentSize().middle()});
    return plate;
}

void StatPopup::addGems(const Dragon& dragon) {
    Point first = panel->getContentSize().middle() - Point{100, 151};
    for (int slot = 0; slot < 5; ++slot)
        if (const Item* gem = Item::getItemByNo(dragon.getGem(slot)); gem && gem->getNo())
            panel->add(onPlate(*gem), {.at = first + Point{50.0f * static_cast<float>(slot), 0}});
}

// A picture that explains itself while the finger is on it.
namespace {
class Explained : public MenuItem {
public:
    static Explained* create(Node* picture, Node* hint) { return make<Explained>(picture, hint); }
    bool init(Node* picture, Node* toShow) {
        hint = toShow;
        hint->setVisible(false);
        return MenuItem::init(picture, [] {});
    }

protected:
    void onPressed() override { hint->setVisible(true); }
    void onReleased() override { hint->setVisible(false); }

private:
    Ref<Node> hint;
};
}  // namespace

static std::string effectOf(const Item& accessory) {
    constexpr std::pair<std::string_view, const char*> names[] = {{"D_CRITICAL", "CRI"},
                                                                  {"D_FEE", "FEE"},
                                                                  {"D_CHARM_GOLD", "GOLD"},
                                                                  {"D_CHARM_STUN", "HEAL"},
                                                                  {"D_CHARM_EXP", "EXP"}};
    const char* name = "";
    for (auto& [status, shown] : names)
        if (accessory.getStatus() == status) name = shown;
    return format("%s +%d%%", name, accessory.getRate());
}

void StatPopup::addAccessory(const Dragon& dragon) {
    Point row = panel->getContentSize().middle();
    panel->add(getMybufDrinkSpr(dragon), {.at = row - Point{25, 11}, .z = 1});
    const Item* accessory = dragon.getAcc(0) ? Item::getMyAccItem(dragon.getAcc(0)) : nullptr;
    if (!accessory) return;
    Sprite* hint = panel->add(Sprite::frame("common/item_stat_bg"), {.at = row + Point{85, 35}, .z = 2});
    Point middle = hint->getContentSize().middle();
    std::string more = Item::getEnchantment(dragon.getAcc(0));
    float apart = more.empty() ? 0 : 8;
    hint->add(fitted(more, {.size = 15, .bold = true}, 104), {.at = middle + Point{0, apart}});
    hint->add(fitted(effectOf(*accessory), {.size = 15, .bold = true, .color = {255, 150, 140}}, 104),
              {.at = middle - Point{0, apart}});
    panel->add(Menu::of(Explained::create(onPlate(*accessory), hint)), {.at = row + Point{90, 0}, .z = 1});
}

// --- items at hand ------------------------------------------------------------------------------------

void StatPopup::addQuickItem(Node* cell, int index) {
    const Item& item = *quickItems[index];
    Point middle = cell->getContentSize().middle();
    cell->add(Sprite::frame("common/quickitem_box"), {.at = middle});
    auto use = [this, held = quickItems[index]] { ItemPopup::create(held, this, {}, "퀵 슬랏")->show(this); };
    if (Sprite* picture = getItemSpriteMedium(item)) {
        picture->setScale(0.6f);
        cell->add(Menu::of(MenuItemCustom::of(picture, use)), {.at = middle + Point{0, 8}});
    }
    // The plate begins with a sign.
    Sprite* plate = cell->add(Sprite::frame("common/quickitem_number"), {.at = {middle.x - 2, 17}, .z = 1});
    plate->add(fitted(std::to_string(item.getCount()), {.size = 14, .bold = true}, 28),
               {.at = plate->getContentSize().middle() + Point{16, 0}});
}
