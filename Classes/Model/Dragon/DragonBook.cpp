/*
 * Keeps the player's eggs and the collection book, where a page's marks tell how far its species
 * has been raised. Egg changes and the marks from recordMyDragons() are grouped in a db::Scope
 * that needs commit() at its end. New marks go through noteInBook(), which raises them but doesn't
 * lower them, and its callers flush the settings. For display, the marks of a page are added up to
 * a stage, and enter() gives a fresh Dragon the look of that stage.
 */
#include "Classes/Model/Dragon/DragonBook.h"

#include "Classes/Manager/Market.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonFolds.h"
#include "Classes/Model/Item/Inventory.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/MovementLog.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <algorithm>
#include <cstdlib>
#include <map>

// --- eggs --------------------------------------------------------------------------------------------

EggChange updateEgg(int no, int change) {
    db::Scope scope;
    auto before = Inventory::eggs.change("Dragon::updateEgg1", no, change);
    if (!before) return EggFailed;
    bool isNew = *before == 0;
    // A count of 0 tells only that none was held just now, perhaps because the last one was used,
    // so the book decides for itself whether its mark is new.
    if (isNew) updateDragonBook(1, no);
    bool honor = change > 0 && no > 0 && Honor::updateMyHonor(Honor::ofEggs);
    if (!logMovement("Dragon::updateEgg3", {.type = "EGG",
                                            .no = no,
                                            .count = change,
                                            .usage = change < 0 ? "USE" : "GET",
                                            .total = isNew ? change : int64_t{*before} + 1,
                                            .reason = Reason::now()}) ||
        !scope.commit())
        return EggFailed;
    if (isNew) {
        // These markers wait for the commit, so a change that fails doesn't set them.
        settings::set(format("d%d", no), 1);
        settings::set("showNewEgg", 1);
        settings::set("showNewBag", 1);
    }
    return honor ? EggHonor : EggChanged;
}

// Takes the three eggs and adds the result in one scope, and a return before commit() leaves all
// of it uncommitted. The same number may come twice: with a single egg 7, the second removal finds
// 0 and the combination fails. A result of 0 uses up the eggs without adding one.
bool updateEggWithComb(int result, int first, int second, int third) {
    db::Scope scope;
    for (int egg : {first, second, third}) {
        auto before = Inventory::eggs.change("Dragon::updateEggWithComb1", egg, -1);
        if (!before || *before == 0) return false;  // one that isn't there gives nothing
    }
    return (result == 0 || Inventory::eggs.change("Dragon::updateEggWithComb2", result, 1)) && scope.commit();
}

std::vector<Ref<Dragon>> getDragonsList() {
    std::vector<Ref<Dragon>> eggs;
    for (Stack stack : Inventory::eggs.stacks("Dragon::getDragonsList"))
        if (Dragon* egg = Dragon::getDragon(stack.no)) {
            egg->setCnt(stack.count);
            eggs.push_back(egg);
        }
    return eggs;
}

std::vector<Ref<Dragon>> getMyEggs() {
    std::vector<Ref<Dragon>> eggs = getDragonsList();
    (void)db::each("Dragon::getMyEggs",
                   "SELECT D_CNT, ITEM_NAME FROM TB_GET_EGGS JOIN TB_ITEMS_NEW ON D_STATUS = 'EGG' AND "
                   "D_RATE = 0 WHERE D_NO = 0 AND D_CNT > 0 LIMIT 1",
                   [&](const db::Row& row) {
                       // Number 0 isn't looked up as a species, so this entry starts as a blank
                       // Dragon and takes its name from the item table.
                       Dragon* egg = eggs.emplace_back(Dragon::create());
                       egg->setCnt(row.integer(0));
                       egg->setName(row.text(1));
                   });
    return eggs;
}

// Also asks for a known species, as getDragonsList() does before it lists a stack.
bool haveEgg(int no) { return Inventory::eggs.count("Dragon::haveEgg", no) > 0 && Dragon::getDragon(no); }

// --- the collection book -----------------------------------------------------------------------------

static std::optional<int> reached(int stage, int page) {
    // Empty when the page has no row, which noteInBook() must tell from a mark of 0. Stages 4 to 6
    // share D_AUDLT_GET, which holds 1 to 3 for them, so a result of 1 for stage 6 means that only
    // stage 4 was reached.
    return db::find<int>("Dragon::getDragonBook",
                         "SELECT CASE ? WHEN 1 THEN D_EGG_GET WHEN 2 THEN D_CHILD1_GET WHEN 3 THEN "
                         "D_CHILD2_GET ELSE D_AUDLT_GET END FROM TB_DRAGON_BOOK WHERE D_NO = ?",
                         stage, page);
}

int getBookStage(const Dragon& dragon) {
    int capsule = dragon.getCapsule(), level = dragon.getLevel();
    // A capsule outranks the level. Without one, level 9 gives 2, level 10 gives 3 and level 20
    // gives 4.
    if (capsule > 0) return capsule == 1 ? 5 : 6;
    return level < 0 ? 0 : level == 0 ? 1 : level < 10 ? 2 : level < 20 ? 3 : 4;
}

int getLastBookStage(const Dragon& dragon) {
    // Two capsule steps give 4 + 2 = 6, which the small edition cuts to 5.
    return std::min(4 + dragon.getSpecies().capsuleSteps, Market::current().isSmall ? 5 : 6);
}

int getDragonBook(int stage, int bookNo) { return reached(stage, bookNo).value_or(0); }

// Whether the book got a new species, whose marks the settings hold from their next flush on.
static bool noteInBook(int stage, int no) {
    int page = bookPage(no);
    // Has to be read before the update, which overwrites it. The update fills in the earlier
    // stages too: stage 3 marks egg and both child stages. Stage 5 on a page whose adult mark is 1
    // raises it to 2, yet returns false, as that column wasn't 0.
    auto before = reached(stage, page);
    if (stage < 1 || stage > 6 || !before) return false;
    if (!db::exec("Dragon::updateDragonBook",
                  "UPDATE TB_DRAGON_BOOK SET D_EGG_GET = 1, D_CHILD1_GET = max(D_CHILD1_GET, ?1 >= 2), "
                  "D_CHILD2_GET = max(D_CHILD2_GET, ?1 >= 3), D_AUDLT_GET = max(D_AUDLT_GET, ?1 - 3) "
                  "WHERE D_NO = ?2 AND (D_EGG_GET <> 1 OR D_CHILD1_GET < (?1 >= 2) OR "
                  "D_CHILD2_GET < (?1 >= 3) OR D_AUDLT_GET < ?1 - 3)",
                  stage, page) ||
        *before > 0)
        return false;
    settings::set("showNewBook", 1);
    settings::set(format("newDragon%d", page), 1);
    return true;
}

void updateDragonBook(int stage, int no) {
    if (noteInBook(stage, no)) settings::flush();
}

void recordMyDragons() {
    std::map<int, int> known;  // up to which stage the book has each page
    (void)db::each("Dragon::recordMyDragons",
                   "SELECT D_NO, CASE WHEN D_EGG_GET <> 1 THEN 0 WHEN D_CHILD1_GET < 1 THEN 1 WHEN "
                   "D_CHILD2_GET < 1 THEN 2 ELSE 3 + max(D_AUDLT_GET, 0) END FROM TB_DRAGON_BOOK",
                   [&](const db::Row& row) { known[row.integer(0)] = row.integer(1); });
    db::Scope scope;
    bool isAnyNew = false;
    // A page missing from the map counts as stage 0, and noteInBook() then turns it down for want
    // of a row. The map isn't updated in the loop, so two dragons of one page may both get
    // through; the marks still end at the higher stage.
    for (Dragon* mine : Dragon::getMyDragons())
        if (getBookStage(*mine) > known[bookPage(mine->getNo())])
            isAnyNew |= noteInBook(getBookStage(*mine), mine->getNo());
    (void)scope.commit();
    if (isAnyNew) settings::flush();
}

// Adds a species to its pages, as it looks at a stage of the book.
static void enter(DragonBook& book, int no, int stage) {
    static constexpr struct {
        int level, capsule;
    } looks[] = {{-1, 0}, {0, 0}, {1, 0}, {10, 0}, {20, 0}, {40, 1}, {40, 2}};
    Dragon* dragon = Dragon::getDragon(no);
    if (!dragon) return;
    // The reverse of getBookStage(): stage 3 becomes level 10 without a capsule, for which that
    // function gives 3 again. The clamp keeps a stage from a friend's reply inside the table.
    auto look = looks[std::clamp(stage, 0, 6)];
    dragon->setLevel(look.level);
    dragon->setCapsule(look.capsule);
    size_t page = dragon->getSpecies().bookSpecial ? 6 : static_cast<size_t>(dragon->getType()) - 1;
    book[page].push_back(dragon);
}

// The looks of one dragon share an entry: in the player's book under the page's number, in a friend's mostly
// under that of the first look.
static bool hasEntry(int no, bool friends) {
    if (no >= 311 && no <= 314) return false;
    // A shortcut that holds only while no fold has a number or page below the start of the first
    // one.
    if (no < dragonFolds[0].from) return true;
    for (const DragonFold& fold : dragonFolds)
        if (fold.page && (no == fold.page || isIn(fold, no)))
            return no == (friends && fold.page < 294 ? fold.from : fold.page);
    return true;
}

DragonBook getDragonsForBook() {
    bool isSmall = Market::current().isSmall;
    DragonBook book;
    (void)db::each("Dragon::getDragonsForBook",
                   "SELECT D_NO, D_EGG_GET + D_CHILD1_GET + D_CHILD2_GET + D_AUDLT_GET FROM TB_DRAGON_BOOK "
                   "WHERE D_NO NOT IN (193, 194) ORDER BY D_NO",
                   [&](const db::Row& row) {
                       // The sum of the marks is the stage: egg, both child marks and an adult
                       // mark of 2 make 1 + 1 + 1 + 2 = 5.
                       int no = row.integer(0);
                       if ((!isSmall || Dragon::isInSmallEdition(no)) && hasEntry(no, false))
                           enter(book, no, row.integer(1));
                   });
    return book;
}

DragonBook getDragonsForBookFriends(const Reply& theirs) {
    DragonBook book;
    for (size_t i = 0; i < theirs.size(); ++i) {
        // The reply is keyed by dragon number, with the stage as its value. A key that doesn't
        // start with a number becomes 0, and enter() drops numbers the catalogue doesn't know.
        int no = std::atoi(theirs.name(i).c_str());
        if (no < 1000 && hasEntry(no, true)) enter(book, no, theirs[i].asInteger());
    }
    return book;
}
