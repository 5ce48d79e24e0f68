#include "Classes/Common/Items/ItemPopupManager.h"

#include "Classes/Common/Items/AscendDragonPopup.h"
#include "Classes/Common/Items/CommonItemUsePopup.h"
#include "Classes/Common/Items/ItemShop.h"
#include "Classes/Common/Items/LevelPopup.h"
#include "Classes/Common/Items/NickChangePopup.h"
#include "Classes/Common/Items/OpenBox.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Items/UsingAccPopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Hatching.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Item/ItemUse.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"

namespace {

struct Call {
    Ref<Item> item;
    Node* over;                  // only for now: a window on it must not keep it
    std::function<void()> then;  // may be called at any time
    int accessoryTag;
};

void tell(const ItemUse& use, const std::function<void()>& then) {
    if (use.message.empty()) return then();
    noticeText(use.message, [then, honor = use.honor] {
        then();
        if (honor) Honor::earn(honor);
    });
}

void changeLevel(const ItemUse& use, const Call& call) {
    std::optional<LevelChange> change;
    auto apply = [&] { return (change = LevelChange::apply(use.level)).has_value(); };
    // A level as from a fight costs nothing by itself.
    if (use.level == LevelType::Fight ? deals::spend(*call.item, apply) : apply())
        LevelPopup::create(*change, call.then)->show(call.over);
    else notice("systemError");
}

void onClickChangeDrink(int no, const std::function<void()>& then) {
    if (Item::replaceDrink(no)) noticeText(text("eyePieceUseComment", 0, Item::drinkUses), then);
}

void useDifferentBufDrink(const Call& call) {
    Ref<Dragon> dragon = Dragon::getVisibleDragon();
    Item* current = Item::getItemByNo(Item::getDrinkNo(dragon->getAcc(2) / 100, dragon->getAcc(1)));
    if (!current) return;
    ask(text("askUseDifferentDrink", current->getName(), dragon->getAcc(2) % 100, call.item->getName()),
        Reason::keep([no = call.item->getNo(), then = call.then] { onClickChangeDrink(no, then); }));
}

void ascend(const Call& call) {
    AscendDragonPopup* window = AscendDragonPopup::create();
    window->initWithDragon(call.over, call.then);
    window->show(call.over);
}

void changeCapsule(const Call& call) {
    Popup* window = Screens::openWindow({"TempleDragonChangeLayer", Dragon::getVisibleDragon()->getTag()});
    if (window) window->setOnClosed(call.then);
}

void enterPortal(const Call& call) {
    Dragon* dragon = Dragon::getVisibleDragon();
    auto care = CommonItemUsePopup::create(dragon);
    if (care->checkDragonStatus(false, PlaceAtSeeStatus::Dungeonmap, 0)) return care->show(call.over);
    ItemUse use = ItemUse::openPortal(*call.item, *dragon);
    if (use.next == ItemUse::Next::Refused) return tell(use, [] {});
    if (use.next == ItemUse::Next::EnterPortal)
        return tell(use, [] { Screens::open("ZurezizFightScene", fade(0.3)); });
    ask(use.message, [] {
        UserStatus::getInstance()->setHealth(-1);
        Screens::open("ZurezizFightScene", fade(1));
    });
}

void callRaid(const Call& call) { Screens::open({"AdventureRaidScene", 0, call.item->getNo()}, fade(1)); }

void placeInWar(const Call& call) {
    if (auto bag = dynamic_cast<ItemPlacer*>(call.over)) bag->place(call.item);
}

// --- eggs ---------------------------------------------------------------------------------------------

void openMysteryEgg(const Call& call) {
    MysteryEgg egg = MysteryEgg::open(call.item->getNo());
    if (!egg.dragon) return notice("systemError");
    showPrizes({{Reward::Egg, egg.dragon}}, text("eggReceiveMsg", Item::getEggByNo(egg.dragon)->getName()),
               [then = call.then, raised = egg.raisedHonor] {
                   then();
                   if (raised) screenHooks.honorReached(Honor::ofEggs);
               });
    if (call.item->getNo() == 0) LoginManager::save();
}

void hatch(const Call& call) {
    constexpr int tutorialOfFirstEgg = 1;
    if (call.item->getNo() <= 0) return openMysteryEgg(call);
    Hatching hatching(call.item->getNo());
    if (hatching.refusal()) return notice(hatching.refusal());
    auto goOn =
        Reason::keep([item = call.item, then = call.then] { ItemPopupManager::hatchDragon(item, then); });
    if (hatching.isReady()) return goOn();
    if (!hatching.lacksIncubator() && TutorialManager::getBasicTutorialNum() == tutorialOfFirstEgg) return;
    if (hatching.isAffordable()) ask(hatching.question(), goOn);
    else ask(hatching.question(), [] { Screens::push("Cash", fade(0.3)); });
}

void goOn(const ItemUse& use, const Call& call) {
    using enum ItemUse::Next;
    switch (use.next) {
    case Nothing: break;
    case Refused: return tell(use, [] {});
    case Done: return tell(use, call.then);
    case ChangeLevel: return changeLevel(use, call);
    case SwapDrink: return useDifferentBufDrink(call);
    case SwapAccessory:
        return UsingAccPopup::create(call.accessoryTag, call.over, call.then)->show(windowHost());
    case Ascend: return ascend(call);
    case Rename: return NickChangePopup::create(call.over, call.then)->show(call.over);
    case ChangeCapsule: return changeCapsule(call);
    case EnterPortal: return enterPortal(call);
    case OpenBox: return openBox(call.item, call.over, call.then);
    case CallRaid: return callRaid(call);
    case GoShopping: return openShop(PlaceAtSeeStatus::Cave, UserNeeds::Eggs, {});
    case PlaceInWar: return placeInWar(call);
    case Hatch: return hatch(call);
    }
}

}  // namespace

void ItemPopupManager::useItem(Item* item, Node* over, std::function<void()> then, const std::string& place,
                               int accessoryTag) {
    Reason reason(place);
    auto after = whileAlive(over, [then = std::move(then)] {
        if (then) then();
    });
    ItemUse use = ItemUse::begin(*item, accessoryTag);
    goOn(use, {item, over, after, accessoryTag});
    if (use.afterwards) use.afterwards();
}

void ItemPopupManager::hatchDragon(Item* egg, std::function<void()> then) {
    if (!Hatching(egg->getNo()).hatch()) return notice("systemError");
    if (then) then();
}
