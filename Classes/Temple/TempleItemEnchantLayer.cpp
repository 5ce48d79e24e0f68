#include "Classes/Temple/TempleItemEnchantLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Temple/TempleAnimationManager.h"

#include "engine/base/text.h"

#include <algorithm>

static const Window window{"TempleItemEnchantLayer", [] { return TempleItemEnchantLayer::create(); }};
static const Window list{"TempleEnchantListPopup", [](int kind) {
                             auto of = kind == TempleEnchantListPopup::Stones
                                         ? TempleEnchantListPopup::Stones
                                         : TempleEnchantListPopup::Accessories;
                             return TempleEnchantListPopup::create(of, 0, [](int) {});
                         }};

static constexpr int pictureTag = 3;

// --- words ------------------------------------------------------------------------------------------------

static std::string ownAbility(const Item& accessory) {
    static constexpr std::pair<std::string_view, const char*> names[] = {{"D_CRITICAL", "e_critical"},
                                                                         {"D_FEE", "e_fee"},
                                                                         {"D_CHARM_GOLD", "e_gold"},
                                                                         {"D_CHARM_STUN", "e_luck"},
                                                                         {"D_CHARM_EXP", "e_exp"}};
    auto name =
        std::ranges::find(names, accessory.getStatus(), &std::pair<std::string_view, const char*>::first);
    return text("enchant_default", text("enchant_total", name == std::end(names) ? "" : text(name->second),
                                        accessory.getRate()));
}

static const char* sign(int ability) {
    static constexpr const char* signs[] = {"", "ATT+", "DEF+", "HP+"};
    return signs[std::clamp(ability, 0, 3)];
}
static int abilityOf(int stone) { return stone - 207; }

static std::string runesOf(int tag) {
    return text("enchant_special", sign(Item::getEnchantedType(tag)), Item::getEnchantedValue(tag));
}

// --- two things to choose ---------------------------------------------------------------------------------

bool TempleItemEnchantLayer::init() {
    Sprite* board = Sprite::frame("darov/enchant_box");
    if (!setUp(PopupType::None, board->getContentSize())) return false;
    add(board, {.at = getContentSize().middle(), .z = -1});
    addExit("common/exit_6", {width() - 8, height() - 8});
    magic = RuneMagic::unfinished();
    if (magic) showResult(*magic);
    else showSlots();
    return true;
}

void TempleItemEnchantLayer::showSlots() {
    if (page) page->remove();
    page = add(Node::create(), {.at = {0, 0}});
    accessory = stone = 0;
    const Point middle = getContentSize().middle();
    Menu* menu = page->add(Menu::of(), {.at = {0, 0}});
    struct Half {
        const char *caption, *slot;
        float end, anchor;  // of the slot, towards the other
        Column& column;
    };
    int kind = 0;
    for (auto& [caption, slot, end, anchor, column] :
         {Half{"enchantItem", "darov/darov_enchant_1", middle.x - 20, 1, now},
          Half{"enchantMaterial", "darov/darov_enchant_2", middle.x + 40, 0, next}}) {
        MenuItem* item =
            menu->add(MenuItemCustom::create(slot, [this, of = kind + 1] { onClickMyItemBtn(of); }),
                      {.at = {end, middle.y + 25}, .anchor = {anchor, 0.5f}});
        slots[kind++] = item;
        float x = item->getBoundingBox().middle().x;
        Sprite* plate = page->add(Sprite::frame("darov/enchant_txt_bg"), {.at = {x, height() - 60}});
        plate->add(Label::create(text(caption), {.size = 20, .bold = true}),
                   {.at = plate->getContentSize().middle()});
        TextStyle style{.size = 16, .bold = true, .color = black};
        column.own =
            page->add(Label::create(text("enchant_default", "0"), style), {.at = {x, middle.y - 48}});
        column.grade = page->add(Label::create(text("enchant_up", 0), style), {.at = {x, middle.y - 92}});
        style.color = red;
        column.runes =
            page->add(Label::create(text("enchant_special", "", 0.0), style), {.at = {x, middle.y - 70}});
    }
    float between = (slots[0]->getBoundingBox().middle().x + slots[1]->getBoundingBox().middle().x) / 2;
    page->add(Sprite::frame("darov/darov_enchant_plus"), {.at = {between, middle.y + 25}});
    price = page->add(Label::create(text("enchantPrice", "0"), {.size = 15, .color = black, .box = {490, 0}}),
                      {.at = {middle.x, 60}, .anchor = {0.5f, 0}});
    menu->add(button(
                  "enchant", [this] { onClickEnchantBtn(); }, ButtonColor::Style5),
              {.at = {middle.x, 16}, .anchor = {0.5f, 0}});
}

void TempleItemEnchantLayer::onClickMyItemBtn(int kind) {
    auto chosen = whileAlive(this, [this, kind](int number) { onInitItem(kind, number); });
    TempleEnchantListPopup::create(static_cast<TempleEnchantListPopup::Kind>(kind), accessory, chosen)
        ->show(this);
}

static void lay(MenuItem* slot, const Item* item) {
    if (Node* former = slot->child(pictureTag)) former->remove();
    if (item)
        slot->add(getItemSpriteMedium(*item), {.at = slot->getContentSize().middle(), .tag = pictureTag});
}

void TempleItemEnchantLayer::onInitItem(int kind, int number) {
    bool isAccessory = kind == TempleEnchantListPopup::Accessories;
    if (isAccessory) accessory = number;
    stone = isAccessory ? 0 : number;
    Ref<Item> item = isAccessory ? Item::getMyAccItem(number) : Item::getItemByNo(number);
    lay(slots[kind - 1], item);
    if (isAccessory) lay(slots[1], nullptr);
    showPrediction();
}

void TempleItemEnchantLayer::showPrediction() {
    const Item* item = Item::getMyAccItem(accessory);
    if (!item) return;
    int grade = Item::getEnchantedGrade(accessory);
    now.own->setText(ownAbility(*item));
    now.runes->setText(runesOf(accessory));
    now.grade->setText(text("enchant_up", grade));
    next.own->setText(ownAbility(*item));
    auto [least, most] = RuneMagic::rangeFor(accessory);
    next.runes->setText(stone ? text("enchant_special2", sign(abilityOf(stone)), least, most)
                              : text("enchant_special", "", 0.0));
    next.grade->setText(text("enchant_up", stone ? grade + 1 : 0));
    price->setText(text("enchantPrice", stone ? RuneMagic::goldFor(accessory) : 0));
}

// --- drawing ----------------------------------------------------------------------------------------------

void TempleItemEnchantLayer::onClickEnchantBtn() {
    if (!accessory || !stone) return notice("enchant_empty");
    if (UserStatus::getMoney() < RuneMagic::goldFor(accessory)) return notice("notMondy");
    watch([this] {
        magic = RuneMagic::draw(accessory, stone);
        if (magic) save(*magic);
        else notice("systemError");
    });
}

void TempleItemEnchantLayer::watch(std::function<void()> then) {
    const Item* item = Item::getMyAccItem(magic ? magic->getAccessory() : accessory);
    auto effect = TempleAnimationManager::create(AnimationType::Enchant,
                                                 item ? getItemSpriteMedium(*item) : Node::create());
    effect->setOnClosed(whileAlive(this, std::move(then)));
    effect->show(this);
}

// What the server hasn't got didn't happen, whether the window is still open or not.
void TempleItemEnchantLayer::save(const RuneMagic& drawn) {
    auto back = whileAlive(this, [this] {
        magic = RuneMagic::unfinished();
        if (magic) showResult(*magic);
        else showSlots();
    });
    auto undo = [drawn = RuneMagic(drawn), back]() mutable {
        if (!drawn.undo()) notice("systemError");
        back();
    };
    auto reveal = [this, drawn] {
        showResult(drawn);
        page->run(sequence(::hide(), wait(1), ::show()));
        add(ColorLayer::create(white), {.at = fromScreen({0, 0}), .z = z, .opacity = 0})
            ->run(sequence(fadeIn(0.5), wait(0.5), fadeOut(0.5), removeSelf()));
    };
    LoginManager::save(whileAlive(this, reveal), {.failed = undo});
}

// --- the result -------------------------------------------------------------------------------------------

void TempleItemEnchantLayer::showResult(const RuneMagic& drawn) {
    int tag = drawn.getAccessory();
    const Item* item = Item::getMyAccItem(tag);
    if (!item) return showSlots();
    if (page) page->remove();
    page = add(Node::create(), {.at = {0, 0}});
    const Point middle = getContentSize().middle();
    page->add(Label::create(text("enchant_success"), {.size = 20, .bold = true, .color = black}),
              {.at = {middle.x, height() - 70}});
    page->add(getItemSpriteMedium(*item), {.at = middle + Point{0, 30}});
    page->add(Label::create(ownAbility(*item), {.size = 18, .color = black}), {.at = middle - Point{0, 33}});
    page->add(Label::create(runesOf(tag), {.size = 18, .bold = true, .color = red}),
              {.at = middle - Point{0, 56}});
    page->add(Label::create(text("enchant_up", Item::getEnchantedGrade(tag)), {.size = 18, .color = black}),
              {.at = middle - Point{0, 79}});
    Menu* menu = page->add(Menu::of(), {.at = {0, 0}});
    menu->add(button(
                  "retry", [this] { onClickRetrybtn(); }, ButtonColor::Style5),
              {.at = {middle.x - 50, 45}, .anchor = {1, 0.5f}});
    menu->add(button("ok",
                     [this] {
                         if (!magic->take()) return notice("systemError");
                         hide();
                         LoginManager::save();
                     }),
              {.at = {middle.x + 50, 45}, .anchor = {0, 0.5f}});
}

void TempleItemEnchantLayer::onClickRetrybtn() {
    auto [least, most] = magic->retryRange();
    auto again = [this] {
        watch([this] {
            if (magic->drawAgain()) save(*magic);
            else notice("systemError");
        });
    };
    confirmPay(text("enchant_retry", magic->retryPrice(), sign(Item::getEnchantedType(magic->getAccessory())),
                    least, most),
               magic->retryPrice(), whileAlive(this, again), {.tooPoor = "enchant_sp"});
}

// --- the lists --------------------------------------------------------------------------------------------

bool TempleEnchantListPopup::init(Kind which, int forAccessory, std::function<void(int)> then) {
    if (!setUp(2, 177)) return false;
    kind = which;
    accessory = forAccessory;
    chosen = std::move(then);
    items =
        kind == Accessories ? Item::loadAccList() : Item::loadParticleList(Item::getEnchantedType(accessory));
    add(Tab::framed("common/top", kind == Accessories ? "common/top_item" : "common/top_etc").chosen,
        {.at = {width() / 2, height() - 40}, .z = 1});
    reload(kind == Accessories ? "enchant_noItem" : "enchant_noStone");
    return true;
}

Node* TempleEnchantListPopup::thing(int index) {
    const Ref<Item>& item = items[static_cast<size_t>(index)];
    auto box = MenuItemCustom::of(getItemSpriteWithBox(*item, false), [this, item] { onClickItem(*item); });
    if (kind == Stones) {
        box->add(countPlate(format("x%d", item->getCount())),
                 {.at = {box->width() - 6, 6}, .anchor = {1, 0}});
    } else if (int grade = Item::getEnchantedGrade(item->getTag())) {
        box->add(Label::create(std::to_string(grade), {.size = 17, .bold = true, .color = black}),
                 {.at = {16, box->height() - 16}});
    }
    return box;
}

void TempleEnchantListPopup::onClickItem(const Item& item) {
    if (kind == Accessories && Item::getEnchantedGrade(item.getTag()) >= RuneMagic::highestGrade)
        return notice("enchant_fullLv");
    int needed = RuneMagic::stonesFor(accessory);
    if (kind == Stones && item.getCount() < needed)
        return noticeText(text("enchant_shortage", needed, item.getCount()));
    int number = kind == Accessories ? item.getTag() : item.getNo();
    auto then = chosen;
    hide();
    if (then) then(number);
}
