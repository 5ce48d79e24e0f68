#include "Classes/Model/Item/Deals.h"

#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"

namespace deals {

bool spend(const Item& item, const std::function<bool()>& gain) {
    db::Scope scope;
    return gain() && Item::updateUserItemByNo(item.getNo(), -1) && scope.commit();
}

// --- what is in a box ---------------------------------------------------------------------------------

Card::List openCardPack(int count) {
    Reason reason("카드팩");
    Card::List cards = Card::getRandomCard(count);
    db::Scope scope;
    for (const Card* card : cards)
        if (!Card::updateUserCard(card->no, 1)) return {};
    return scope.commit() ? cards : Card::List();
}

Item* openCapsuleBox(const Item& box) {
    Item* capsule = Item::getItemByNo(Item::getRandomCapsule());
    bool isOpen = capsule && spend(box, [capsule] { return Item::updateUserItemByNo(capsule->getNo(), 1); });
    return isOpen ? capsule : nullptr;
}

TreasureBox openPresent(int item, const std::vector<Reward>& prizes, const std::string& code) {
    db::Scope scope;
    TreasureBox box = TreasureBox::unpack(item, prizes);
    bool isOpen = !box.prizes.empty() && (code.empty() || Card::insertCardCode(code)) && scope.commit();
    return isOpen ? box : TreasureBox();
}

// --- gems and accessories -----------------------------------------------------------------------------

bool removeGem(int dragonTag, int slot) {
    if (UserStatus::getCash() < gemRemovalPrice) return false;
    db::Scope scope;
    return Item::updateGem(dragonTag, 0, slot) &&
           UserStatus::updateCash(-gemRemovalPrice, "젬 슬롯 초기화") && scope.commit();
}

bool buyForMaze(const Item& item, int count) {
    auto held = [&] {
        const Item* mine = Item::getMazeItemByNo(item.getNo());
        return mine ? mine->getCount() : 0;
    };
    int before = held(), price = item.getPrice() * count;
    db::Scope scope;
    Item::updateMazeItem(item.getNo(), count, false);
    return UserStatus::getCash() >= price && held() == before + count &&
           UserStatus::updateCash(-price, "무한미궁 아이템 구매") && scope.commit();
}

int resaleValue(const Item& accessory) { return accessory.getPrice() / 4; }

bool sellAccessory(int tag) {
    Ref<Item> accessory = Item::getMyAccItem(tag);
    if (!accessory) return false;
    Reason reason("탈부착 판매");
    db::Scope scope;
    return UserStatus::updateMoney(resaleValue(*accessory)) && Item::removeUserItemByTag(tag) &&
           scope.commit();
}

// --- others -------------------------------------------------------------------------------------------

bool rename(const std::string& nickname) {
    GameManager::getInstance()->setUserNick(nickname);
    return DBManager::setUserNick(nickname);
}

bool enterSky() {
    constexpr int entered = 2;
    db::Scope scope;
    return (!Item::getMyEtcItem(skyTicket) || Item::updateUserItemByNo(skyTicket, -1)) &&
           ScenarioManager::updateScenarioParameter(entered) && scope.commit();
}

bool changeDragon(Dragon& dragon, bool isSecond) {
    int step = isSecond ? 2 : 1, level = dragon.getLevel();
    int price = isSecond ? templeStone : Item::getCapsuleItemNo(dragon.getNo());
    if (Item::getItemInfo(price) < 1) return false;
    Dragon::Stats stats{getChangeHP(dragon, step, level), getChangeATT(dragon, step, level),
                        getChangeDEF(dragon, step, level)};
    db::Scope scope;
    updateDragonBook(4 + step, dragon.getNo());
    return Item::updateUserItemByNo(price, -1, isSecond ? "레오나 신전" : "동굴") &&
           dragon.setMyDragonList(stats, isSecond ? 20 : 1, 0, step) && scope.commit();
}

bool openPortal(int diamonds) {
    constexpr int stone = 159;
    auto payStone = [] {
        return Item::getMyEtcItem(stone) && Item::updateUserItemByNo(stone, -1, "지하던전 고대 포탈 사용");
    };
    db::Scope scope;
    UserStatus::updatePortalOpen(1);
    return (diamonds ? UserStatus::updateCash(-diamonds, "포탈 구매") : payStone()) && scope.commit();
}

std::optional<Swap> exchangePortalPieces() {
    constexpr int oldPiece = 450;
    Swap swap{.from = Item::getMyEtcItem(oldPiece)};
    if (swap.from) swap.to = Item::getItemByNo(swap.from->getfRate());
    if (!swap.to) return {};
    swap.count = swap.from->getCount();
    swap.worth = swap.count * swap.from->getRate();
    db::Scope scope;
    if (!Item::updateUserItemByNo(swap.to->getNo(), swap.worth) ||
        !Item::updateUserItemByNo(oldPiece, -swap.count) || !scope.commit())
        return {};
    return swap;
}

}  // namespace deals
