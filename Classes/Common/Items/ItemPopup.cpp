#include "Classes/Common/Items/ItemPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/ItemPopupManager.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Item/ItemUse.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/ItemCode.h"
#include "Classes/Session/LoginManager.h"

#include <algorithm>

static const Window window{
    "ItemPopup",
    [](int item) { return ItemPopup::create(Item::getItemByNo(item ? item : 17), windowHost(), {}, ""); }};

static constexpr int windowTag = 1234;
static constexpr int summonsNeeded = 15, summonsPrice = 30;

// --- what the window says and offers ------------------------------------------------------------------

struct ItemPopup::Offer {
    float width = 500;
    bool described = true;  // with the item's name and what it is
    std::string question = {}, warning = {};
    bool usable = true;
    bool costsDiamonds = false;
};

struct ItemPopup::Subject {
    const Item& item;
    Ref<Dragon> dragon;  // the main one

    bool isEtc() const { return item.getTypeStr() == "ETC"; }
    bool isOneOf(std::initializer_list<int> numbers) const {
        return std::ranges::count(numbers, item.getNo());
    }
    bool is(std::initializer_list<std::string_view> statuses) const {
        return std::ranges::count(statuses, item.getStatus());
    }
    const std::string& name() const { return item.getName(); }
    // Long names of dragons need more room.
    float width(size_t longest, float usual, float besideName) const {
        size_t length = dragon->getName().size();
        return length > longest ? std::min(5 * static_cast<float>(length) + besideName, 780.0f) : usual;
    }
};

ItemPopup::Offer ItemPopup::offerFor(const Subject& subject) {
    using S = const Subject&;
    struct Case {
        bool (*fits)(S);
        Offer (*offer)(S);
    };
    static constexpr Case cases[] = {
        // Some items work by themselves.
        {[](S s) {
             return s.is({"AH", "AI"}) || (s.isEtc() && s.isOneOf({15, 42, 211}));
         },
         [](S) { return Offer{.width = 560, .usable = false}; }},
        {[](S s) {
             return s.isOneOf({ItemNo::firstSummons, ItemNo::secondSummons});
         },
         [](S s) {
             Offer offer{.width = 560};
             bool isFirst = s.item.getNo() == ItemNo::firstSummons;
             if (Item::getItemInfo(s.item.getNo()) >= summonsNeeded) {
                 offer.question = text("useNewYearItemMsg", s.name());
             } else {
                 offer.question = text(isFirst ? "instNewYearItemMsg" : "summonShortage", s.name());
                 offer.usable = offer.costsDiamonds = !isFirst;
             }
             return offer;
         }},
        {[](S s) { return s.is({"AB"}); },
         [](S s) {
             bool enough = s.item.getCount() >= 20;
             return Offer{.width = 560,
                          .question = text(enough ? "useVigorMsg" : "instVigorUse", s.name()),
                          .usable = enough};
         }},
        {[](S s) {
             return (s.dragon && (s.isEtc() || s.is({"D_FOOD", "Bomb", "Trap"}))) ||
                    (s.isEtc() && s.isOneOf({314}));
         },
         [](S s) {
             bool usable = ItemUse::isFor(s.item);
             return Offer{.question = usable ? text("useItemMsg", s.name()) : "", .usable = usable};
         }},
        {[](S s) { return s.dragon && s.item.getTypeStr() == "G"; },
         [](S s) {
             return Offer{.width = s.width(30, 530, 430),
                          .described = false,
                          .question = text("useGemMsg", s.name(), s.dragon->getName()),
                          .warning = text("gemUseWarning")};
         }},
        {[](S s) { return s.dragon && s.item.getTypeStr() == "I"; },
         [](S s) {
             return Offer{.width = s.width(20, 600, 500),
                          .described = false,
                          .question = text("useAccMsg", s.name(), s.dragon->getName(), effectOf(s.item)),
                          .warning = text("itemWarning")};
         }},
        {[](S s) { return s.item.getTypeStr() == "EGG"; },
         [](S s) {
             constexpr int nightEgg = 53;
             int no = s.item.getNo();
             Item* incubator = Item::getItemByNo(no == nightEgg ? ItemNo::blackIncubator : ItemNo::incubator);
             std::string with = incubator ? incubator->getName() : "";
             return Offer{.described = false,
                          .question = no > 0 ? text("useEgg", s.name(), with, s.name())
                                             : text(no == 0 ? "useEggMsg2" : "useEggMsg", s.name())};
         }},
        {[](S s) { return !s.dragon; },
         [](S) { return Offer{.described = false, .question = text("noDragonCanUse"), .usable = false}; }},
        // The realm war's: flags first.
        {[](S s) {
             return s.isOneOf({250, 251, 252, 253, 254, 255});
         },
         [](S s) {
             bool replaces = s.item.getNo() <= 252 && s.item.getFlagItemInUse();
             return Offer{.width = s.width(20, 500, 400),
                          .question = text("useItemMsg", s.name()),
                          .warning = replaces ? text("flagOverwrite") : ""};
         }},
        {[](S) { return true; },
         [](S s) {
             return Offer{
                 .width = s.width(20, 500, 400), .question = text("noDragonItem", s.name()), .usable = false};
         }},
    };
    return std::ranges::find_if(cases, [&](const Case& one) { return one.fits(subject); })->offer(subject);
}

// --- the window ---------------------------------------------------------------------------------------

bool ItemPopup::init(Item* of, Node* over, std::function<void()> afterwards, const std::string& from,
                     int tag) {
    if (!setUp(PopupType::Plain)) return false;
    item = of;
    owner = over;
    then = std::move(afterwards);
    place = from;
    accessoryTag = tag;

    Subject subject{*item, Dragon::getVisibleDragon()};
    bool isAccessory = item->getTypeStr() == "I" && subject.dragon;
    if (Item* piece = isAccessory ? Item::getMyAccItem(accessoryTag) : nullptr; piece && piece->isWorn()) {
        isUsedAtOnce = true;
        use(item);
        return true;
    }
    if (!item->getItemCode().empty()) {
        layOut({.described = false, .usable = false});
        return true;
    }
    Offer offer = offerFor(subject);
    costsDiamonds = offer.costsDiamonds;
    layOut(offer);
    if (isAccessory) addSideButton("cave/item_sell", [this] { onClickSell(); });
    if (item->getTypeStr() == "EGG" && item->getNo() > 0 && GameManager::getInstance()->itemToCode)
        addSideButton("cave/item_code", [this] { onClickCode(); });
    return true;
}

void ItemPopup::show(Node* parent, bool) {
    if (isUsedAtOnce || parent->child(windowTag)) return;
    setTag(windowTag);
    Popup::show(parent, true);
}

// The next one may open while this one still fades away.
void ItemPopup::hide() {
    setTag(-1);
    Popup::hide();
}

void ItemPopup::layOut(const Offer& offer) {
    constexpr float codes = 142;
    bool isCode = !item->getItemCode().empty();
    std::vector<Words> words;
    if (offer.described || isCode)
        words.push_back({item->getName(), {.size = 24, .bold = true, .color = night}});
    if (offer.described) words.push_back({item->getComment(), {.size = 22, .color = {34, 116, 28}}});
    words.push_back({offer.question, {.size = 22, .bold = true, .color = black}});
    words.push_back({offer.warning, {.size = 21, .color = red}});
    float free = addWords(offer.width, words, isCode ? codes : 0);
    if (isCode) addCodes(free);

    if (offer.usable)
        addButtons(button("ok", [this] { onClickUse(); }),
                   button(
                       "cancel", [this] { onClickCancel(); }, ButtonColor::Cancel));
    else addButtons(button("ok", [this] { hide(); }));
}

void ItemPopup::addSideButton(std::string_view picture, std::function<void()> onTap) {
    auto side = MenuItemCustom::create(picture, std::move(onTap));
    side->setAnchor({1, 0});
    add(Menu::of(side), {.at = {width() - 10, 10}});
}

// --- using it -----------------------------------------------------------------------------------------

void ItemPopup::use(Item* what) {
    if (Ref<Node> over = owner.get())
        ItemPopupManager::useItem(what, over, then, place, item->getTypeStr() == "I" ? accessoryTag : 0);
}

void ItemPopup::onClickUse() {
    hide();
    int no = item->getNo();
    if (item->getTypeStr() == "EGG" && no == 0) {
        // What it draws stays, also when the state is restored later.
        afterSave(owner.get(), [self = Ref(this)] { self->use(self->item); });
        return;
    }
    if (no != ItemNo::firstSummons && no != ItemNo::secondSummons) return use(item);
    if (costsDiamonds && UserStatus::getCash() < summonsPrice) return notice("notEnoughCash");
    Item* held = Item::getMyEtcItem(no);
    use(held ? held : item.get());
}

void ItemPopup::onClickCancel() {
    item->setFlagItemInUse(false);
    hide();
}

void ItemPopup::refreshOwner() {
    if (owner && then) then();
}

void ItemPopup::onClickSell() {
    hide();
    Ref<Item> accessory = Item::getMyAccItem(accessoryTag);
    if (!accessory) return;
    int64_t gold = UserStatus::gainOf(deals::resaleValue(*accessory));
    ask(text("accItemSellMsg", accessory->getName(), gold), [self = Ref(this)] {
        if (deals::sellAccessory(self->accessoryTag)) self->refreshOwner();
        else notice("systemError");
    });
}

// --- a code for a friend ------------------------------------------------------------------------------

// "ABCDEFGHIJKLMNOP" as "ABCD-EFGH-IJKL-MNOP"
static std::string inGroups(const std::string& code) {
    std::string grouped;
    for (size_t at = 0; at < code.size(); at += 4) grouped += (at ? "-" : "") + code.substr(at, 4);
    return grouped;
}

void ItemPopup::addCodes(float top) {
    constexpr Size room{450, 137};  // half a line tells that the list goes on
    std::string lines;
    for (const std::string& code : Util::strSplit(item->getItemCode(), "|"))
        lines += (lines.empty() ? "" : "\n") + inGroups(code);
    Label* codes = Label::create(lines, {.size = 22, .color = black, .box = {room.width, 0}});
    Point middle{width() / 2, top - room.height / 2};
    if (codes->height() <= room.height) add(codes, {.at = middle});
    else add(ScrollView::create(room, codes), {.at = middle - Point{room.width / 2, room.height / 2}});
}

void ItemPopup::onClickCode() {
    setVisible(false);
    ask(
        text("codeCreateMsg", item->getName()), [this] { makeCode(); }, [this] { setVisible(true); });
}

void ItemPopup::makeCode() {
    hide();
    if (UserStatus::getCash() < codePrice) return notice("cardTradeErrorMsg1");
    Reason reason(place);
    requestItemToCode(Scrambled(item->getNo()).stored(), [self = Ref(this)] { self->refreshOwner(); });
}
