#pragma once

#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Manager/Scrambled.h"
#include "engine/base/object.h"

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Inventory;
struct Stack;
namespace db {
struct Op;
}

// The kinds of items. All but AccessoryTotal (a list only) and Other have a bag of their own.
enum class ItemType { Food, Gem, Accessory, Egg, Etc, Dungeon = 6, War, AccessoryTotal, Other, Tower };

// What the catalogue tells of an item. A list may show another price or name.
struct ItemFacts {
    Scrambled no;  // of an egg, its dragon; 0 and below are eggs that draw one
    std::string name, comment;
    std::string type;    // "G", "I", "EGG" ...; of food, the letters of the elements that eat it
    std::string status;  // what it acts on ("D_HP"), or how it is used ("Temp": an eye piece)
    Scrambled rate;      // how much; of an eye piece, its grade; of a capsule, its dragon
    int fRate = 0;       // a second value; of an eye piece, its kind
    Scrambled price;
    std::string moneyType;   // "CASH": diamonds
    std::string photoUrl;    // the name of its picture; of an egg, its dragon
    std::string sellerType;  // the shop that sells it
    int shopOrder = 0;       // in the war's shop
};

// Anything that the player can own or buy but dragons and cards: a row of the catalogue, a stack in a bag, an
// accessory with its own tag, an offer of a shop. It is filled once and doesn't follow the database.
class Item : public Object {
public:
    using List = std::vector<Ref<Item>>;  // empty also when the database fails

    static Item* create() { return make<Item>(); }
    bool init() { return true; }

    int getNo() const { return facts.no; }
    void setNo(int to) { facts.no = to; }
    const std::string& getName() const { return facts.name; }
    const std::string& getComment() const { return facts.comment; }
    const std::string& getTypeStr() const { return facts.type; }
    void setTypeStr(const std::string& to) { facts.type = to; }
    ItemType getItemType() const;
    const std::string& getStatus() const { return facts.status; }
    int getRate() const { return facts.rate; }
    void setRate(int to) { facts.rate = to; }
    int getfRate() const { return facts.fRate; }
    int getPrice() const { return facts.price; }  // in the player's own lists, what selling it brings
    const std::string& getMoneyType() const { return facts.moneyType; }
    const std::string& getPhotoUrl() const { return facts.photoUrl; }
    const std::string& getSellerType() const { return facts.sellerType; }
    int getCount() const { return count; }
    void setCount(int to) { count = to; }
    int getTag() const { return tag; }             // of an accessory
    bool isWorn() const { return worn; }           // an accessory, by a dragon
    int getSpecial() const { return special; }     // of an egg, its dragon's group in random draws
    char getListKind() const { return listKind; }  // in the guild's warehouse: 'D' an egg, 'I' an item
    bool getFlagItemInUse() const { return inUse; }
    void setFlagItemInUse(bool on) { inUse = on; }
    const std::string& getItemCode() const {
        return code;
    }                                                       // that stands for it: 16 letters, or more of them
    void setItemCode(const std::string& to) { code = to; }  // with "|" between

    // The terms of the wandering merchant and of the guild's shop.
    int getBuyCount() const { return terms.buyCount; }
    int getSellCount() const { return terms.sellCount; }
    int getSellPrice() const { return terms.sellPrice; }
    int getFriendlyRate() const { return terms.friendlyRate; }  // needed with the merchant
    int getGuildLevel() const { return terms.guildLevel; }

    // --- the catalogue ------------------------------------------------------------------------------
    static constexpr std::array elementNo{11, 12, 13, 14, 84, 87};  // the stones, in the order of DragonType
    static const std::map<int, ItemFacts>& catalogue();  // by number; until the master data changes
    [[nodiscard]] static bool updateItemDataSet(const Reply& rows);
    static Item* getItemByNo(int no);  // null when there is none
    static List getShopItem(ItemType kind);

    // --- the player's bags --------------------------------------------------------------------------
    static List getUserItem(ItemType kind);
    static Item* getMyEtcItem(int no);                             // null when none is held
    static int getItemInfo(int no);                                // how many of kind Etc are held
    static const Inventory* getBag(int no);                        // null for accessories
    static Item* getUsableFoodForType(std::string_view elements);  // the dearest held; null without any
    // The one way in and out, logged with the reason. Who takes something looks first whether it is there.
    // Too many accessories are refused, and the player is told.
    [[nodiscard]] static bool updateUserItem(ItemType kind, int no, int change,
                                             const std::string& reason = Reason::now());
    [[nodiscard]] static bool updateUserItemByNo(int no, int change,
                                                 const std::string& reason = Reason::now());
    static bool removeMyEtcItem(int no);  // all of them, without a log row
    static int loadLvUpCnt();             // level-up items used so far
    static bool updateLvUpCnt(int more);  // 0: counts anew
    static int loadLvDownCnt();
    static bool updateLvDownItemCount(int more);
    static bool initLvDownItemCount();
    // Repairs of what early releases have stored.
    static void removeWrongFoodItems();
    static void removeChooItems();

    // --- accessories: each piece has its tag --------------------------------------------------------
    static constexpr int mostAccessories = 99;
    static List getUserAccList();  // by tag
    static List loadAccList() { return getUserAccList(); }
    static Item* getMyAccItem(int tag);  // with its full price; null when there is no such piece
    static Item* getItemByTag(int tag) { return getMyAccItem(tag); }
    static int getLastAccItemTag();  // 0 without any
    static int checkAccFull();       // how many there are
    // 0: the piece of that tag is free again. -1: it is gone. Else a new piece of that number.
    static bool updateUserAccList(int count, int tagOrNo);
    static bool deleteAccItem();  // clears away what has gone
    [[nodiscard]] static bool removeUserItemByTag(int tag);

    // --- enchanting accessories with element stones ---------------------------------------------------
    enum Ability : int { NoAbility, Attack, Defence, HitPoints };
    static Ability getEnchantedType(int tag);
    static double getEnchantedValue(int tag);
    static int getEnchantedGrade(int tag);
    static std::string getEnchantment(int tag);  // "ATT +2.9"; empty without any
    // Takes the stone's number or the ability.
    [[nodiscard]] static bool updateEnchantedItemInfo(int tag, int stone, double value, int grade);
    // An attempt is kept until the player has confirmed its result.
    struct Attempt {
        int tag, no, retries;  // of the accessory
        double previous;       // the value before it
    };
    [[nodiscard]] static bool insertEnchantItem(int tag, int no, double previous);
    static bool updateRetryCount(int tag);
    static bool updateOkBtnClicked(int tag);
    static std::optional<Attempt> loadOkBtnClicked();
    static List loadParticleList(int kind);   // held stones: 1 attack, 2 defence, 3 hit points, else all
    static List getMyItemEnchant();           // gems and eye pieces that can be enchanted
    static List getMyMixGemEnchant(int gem);  // held gems of its status that are no better

    // --- gems in a dragon, eye pieces ------------------------------------------------------------------
    static bool updateGem(int dragonTag, int gem, int slot);  // slot 0 to 4; gem 0 empties it
    static List getMyDrinkItemList();
    static int getDrinkNo(int kind, int grade);
    static constexpr int drinkUses = 10;
    static bool replaceDrink(int no);  // the main dragon's eye piece, whatever is left of that

    // --- chance -----------------------------------------------------------------------------------------
    static int getAdventureRandomItemNo(const std::string& field);  // what a beaten monster leaves
    static int getMonsterItems(std::string_view field);
    enum class EggDraw { Element = 1, Mystery, Combination, Adventure };  // what must not be barred
    // A dragon's egg; of mystery and combination, of any element. Special -1: any but 1 and 21.
    static Item* getRandomEgg(EggDraw draw, std::string_view element, int special);
    static Item* getRandomCashItem(bool better);
    static int getRandomCapsule();  // 0 when there is none

    // --- eggs and capsules ------------------------------------------------------------------------------
    static Item*
    getEggByNo(int dragon);  // its type is the element; an empty one when there is no such dragon
    static int getMyItemEggCnt(int dragon);
    static bool updateEggGet(int dragon);  // marks it in the collection book
    static Item* getItemByDRATE(int dragon);
    static int getCapsuleDragonNo(int no);
    static int getCapsuleItemNo(int dragon);

    // --- small bags of single modes: not logged ---------------------------------------------------------
    static int getMyDungeonItemCnt(int no);
    static void updateMyDungeonList(int change, int no);
    static void removeMyDungeonItem(int no);
    static Item* getMyTowerItem(int no);
    static void resetGhostWater();  // the tower begins anew
    static List getItemForSkyMaze();
    static List getMazeItem();
    static Item* getMazeItemByNo(int no);
    static void updateMazeItem(int no, int change, bool use);  // use: takes one, whatever the change
    static int loadMinigameItem(int no);
    static bool updateMinigameItem(int no, int change);
    static int loadEggPiece(int egg, int piece);  // piece 1 to 5
    [[nodiscard]] static bool updateEggPiece(int egg, int piece, int change);
    [[nodiscard]] static bool insertEggPieceCode(int egg, int piece, const std::string& code);

    // --- sellers ----------------------------------------------------------------------------------------
    struct FoodSale {
        int no, amount;
    };
    static int getFoodSaleDate();  // -1 without a sale
    static std::optional<FoodSale> getFoodSaleData();
    static void updateFoodSaleDate(int no, int amount);  // today's
    enum class WSItemType { Offered, Wanted };           // by the wandering merchant
    static List getWSItems(WSItemType kind);
    [[nodiscard]] static bool updateWonderSellerDataSet(const Reply& rows);
    static List getGuildItems();
    [[nodiscard]] static bool updateGuildItemDataSet(const Reply& rows);
    static List getAbleList();  // what the guild's warehouse takes from the player

private:
    static Item* of(const ItemFacts& facts, int count = 0);
    static Item* owned(const ItemFacts& facts, int count);  // its price is what selling it brings
    static List owned(const std::vector<Stack>& stacks);    // those that the catalogue knows
    static List dragonEggs();
    static std::vector<Stack> freeAccessories();
    static bool changeAccessories(int no, int change);
    static Item* heldIn(const Inventory& bag, const db::Op& op, int no);  // null when none is
    static List offeredByMerchant();
    static List wantedByMerchant();

    ItemFacts facts;
    int count = 0, tag = 0, special = 0;
    bool worn = false, inUse = false;
    char listKind = 0;
    std::string code;
    struct Terms {
        int buyCount = 0, sellCount = 0, sellPrice = 0, friendlyRate = 0, guildLevel = 0;
    } terms;
};
