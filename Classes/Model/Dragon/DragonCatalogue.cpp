/*
 * Loads the species catalogue and builds Dragon objects from it. Rows pass through readSpecies()
 * into the map behind allSpecies(), and findSpecies() hands out shared, read-only entries. The
 * function of() copies the starting values of a species into a new Dragon, which also keeps a
 * reference to the species for what isn't its own. Dragons of the player and of a visited one
 * start the same way, and then ofRow() or getDragons() lays their own values over those of the
 * species.
 */
#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonFolds.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/World/Catalogue.h"
#include "engine/base/text.h"

#include <algorithm>
#include <map>

DragonHooks dragonHooks;

using SpeciesRef = std::shared_ptr<const Species>;

// --- the species --------------------------------------------------------------------------------------

// readSpecies() reads the columns in this order.
static const CatalogueTable& speciesTable() {
    constexpr auto Text = CatalogueTable::Text;
    // clang-format off
    static const CatalogueTable table("TB_DRAGONS_NEW", {
        {"D_NO"}, {"D_NAME", Text}, {"D_COMMENT", Text}, {"D_TYPE", Text},
        {"D_HP"}, {"D_ATT"}, {"D_DEF"}, {"D_HP_WEIGHT"}, {"D_ATT_WEIGHT"}, {"D_DEF_WEIGHT"},
        {"D_CAPSULE_TYPE"}, {"D_CAPSULE_STEP"}, {"D_SPECIAL"}, {"D_IMAGE", Text}, {"D_MUSIC"}, {"D_USE_LV"},
        {"D_BOOK_SPECIAL"}, {"D_CBREED"}, {"D_ELEMENT_BLOCK"}, {"D_BREED_BLOCK"}, {"D_ADVENTURE_BLOCK"},
        {"D_REGG_BLOCK"}, {"D_EGGCOMB_BLOCK"},
        {"D_CAPSULE_POS", Text}, {"D_CAPSULE_WAR_EFFECT"}, {"D_CAPSULE2_WAR_EFFECT"}, {"D_CAPSULE_START_POS"},
        {"D_CHILD1_PADDING_X"}, {"D_CHILD1_PADDING_Y"}, {"D_CHILD2_PADDING_X"}, {"D_CHILD2_PADDING_Y"},
        {"D_ADULT_PADDING_X"}, {"D_ADULT_PADDING_Y"}, {"D_CAPSULE_PADDING_X"}, {"D_CAPSULE_PADDING_Y"},
        {"D_CAPSULE2_PADDING_X"}, {"D_CAPSULE2_PADDING_Y"},
        {"D_CHILD1_TEAM_PADDING_X"}, {"D_CHILD1_TEAM_PADDING_Y"},
        {"D_CHILD2_TEAM_PADDING_X"}, {"D_CHILD2_TEAM_PADDING_Y"},
        {"D_ADULT_TEAM_PADDING_X"}, {"D_ADULT_TEAM_PADDING_Y"},
        {"D_CAPSULE_TEAM_PADDING_X"}, {"D_CAPSULE_TEAM_PADDING_Y"},
        {"D_CAPSULE2_TEAM_PADDING_X"}, {"D_CAPSULE2_TEAM_PADDING_Y"},
        {"D_COLO_PADDING_X"}, {"D_COLO_PADDING_Y"}, {"D_COLO_CAPSULE_PADDING_X"}, {"D_COLO_CAPSULE_PADDING_Y"},
        {"D_COLO_CAPSULE2_PADDING_X"}, {"D_COLO_CAPSULE2_PADDING_Y"},
        {"D_ADULT_EFFECT_X1"}, {"D_ADULT_EFFECT_Y1"}, {"D_ADULT_EFFECT_X2"}, {"D_ADULT_EFFECT_Y2"},
        {"D_CAPSULE2_EFFECT_X1"}, {"D_CAPSULE2_EFFECT_Y1"}, {"D_CAPSULE2_EFFECT_X2"}, {"D_CAPSULE2_EFFECT_Y2"},
    });
    // clang-format on
    return table;
}

// Columns are matched by position alone, so a new one needs the same place here and in
// speciesTable(). The first read() takes 27 columns, 0 to 26, and returns 27, where the paddings
// begin. These take 20 columns up to 46, and the seven points after them take 47 to 60.
static SpeciesRef readSpecies(const db::Row& row) {
    auto species = std::make_shared<Species>();
    Species& s = *species;
    int column = row.read(0, s.no, s.name, s.comment, s.element, s.hp, s.att, s.def, s.hpWeight, s.attWeight,
                          s.defWeight, s.capsuleType, s.capsuleSteps, s.special, s.image, s.music, s.useLevel,
                          s.bookSpecial, s.specialBreeding, s.elementBlock, s.breedBlock, s.adventureBlock,
                          s.randomEggBlock, s.eggCombinationBlock, s.capsulePosition, s.capsuleWarEffect,
                          s.capsule2WarEffect, s.capsuleStartPosition);
    for (auto* all : {&s.padding, &s.teamPadding})
        for (Point* one : {&all->child1, &all->child2, &all->adult, &all->capsule, &all->capsule2})
            column = row.read(column, one->x, one->y);
    for (Point* one : {&s.colosseumPadding, &s.colosseumCapsulePadding, &s.colosseumCapsule2Padding,
                       &s.adultEffects[0], &s.adultEffects[1], &s.capsule2Effects[0], &s.capsule2Effects[1]})
        column = row.read(column, one->x, one->y);
    // Done before the species is shared, so the values that of() copies have already been through
    // believable(). The weights need a loop of their own because they are plain int, not
    // Scrambled.
    for (Scrambled* value : {&s.hp, &s.att, &s.def}) *value = believable(*value);
    for (int* weight : {&s.hpWeight, &s.attWeight, &s.defWeight}) *weight = believable(*weight);
    return species;
}

using AllSpecies = std::map<int, SpeciesRef>;

// The map is a static filled through the lambda, which passes on whether the query succeeded.
// Should a number come twice, the later row replaces the earlier one.
static const AllSpecies& allSpecies() {
    static Kept<AllSpecies, catalogueEdition> all([](AllSpecies& into) {
        return db::each("Dragon::getDragon", speciesTable().select(), [&](const db::Row& row) {
            auto species = readSpecies(row);
            into[species->no] = species;
        });
    });
    return *all;
}

// Returns a share of its own, so a Dragon can hold on to its species whatever becomes of the map.
static SpeciesRef findSpecies(int no) {
    auto found = allSpecies().find(no);
    return found == allSpecies().end() ? nullptr : found->second;
}

// Stores the rows and gives each species without a page in the book a new one, both in one scope.
// OR IGNORE passes over pages that exist, so the marks on them stay. If either step fails,
// commit() isn't reached.
bool Dragon::updateDragonDataSet(const Reply& rows) {
    db::Scope scope;
    return speciesTable().store("Dragon::updateDragonDataSet", rows) &&
           db::exec("Dragon::updateDragonDataSet",
                    "INSERT OR IGNORE INTO TB_DRAGON_BOOK (D_NO) SELECT D_NO FROM TB_DRAGONS_NEW") &&
           scope.commit();
}

int Dragon::getDragonCount() { return static_cast<int>(allSpecies().size()); }

bool Dragon::checkDragon(int no) {
    auto species = findSpecies(no);
    return species && species->specialBreeding;
}

// Answers from breedBlock, not from the special field that getRandomDragon(int) compares. An
// unknown number gives false.
bool Dragon::checkDragonSpecial(int no) {
    auto species = findSpecies(no);
    return species && species->breedBlock;
}

// --- records ------------------------------------------------------------------------------------------

Dragon::Dragon() {
    // A blank Dragon points to this shared empty species instead of null, because getType() and
    // getDragonMusic() use the species without a check.
    static const auto none = std::make_shared<const Species>();
    species = none;
}

// The kind must not be null; callers check what findSpecies() or draw() gave them.
Dragon* Dragon::of(SpeciesRef kind) {
    Dragon* dragon = create();
    dragon->number = kind->no;
    dragon->name = kind->name;
    dragon->hp = dragon->initialHp = kind->hp;
    dragon->att = kind->att;
    dragon->def = kind->def;
    // Has to come last, since kind is null once it has been moved from.
    dragon->species = std::move(kind);
    return dragon;
}

Dragon* Dragon::getDragon(int no) {
    auto species = findSpecies(no);
    return species ? of(species) : nullptr;
}

// Serves both ways: kept out of the draw by element, and the whole choice for
// getRandomRaidDragon().
static constexpr int raidDragons[] = {41, 167, 168, 173, 174, 175, 178};

static bool isRaidDragon(int no) { return std::ranges::count(raidDragons, no); }

// One of the species that pass, all with the same chance.
template<class F> static SpeciesRef draw(F passes) {
    // Gathers all that pass before picking, which makes the chances equal, and answers null itself
    // when none is left to pick from.
    std::vector<SpeciesRef> left;
    for (auto& [no, species] : allSpecies())
        if (passes(*species)) left.push_back(species);
    return left.empty() ? nullptr : pick(left);
}

Dragon* Dragon::getRandomDragon(std::string_view element, int otherThan, int norThis) {
    auto species = draw([&](const Species& one) {
        // Compares pictures rather than numbers, so a species that shares its picture with one of
        // the two excluded is left out as well. Of the raid dragons only 41 is affected by the
        // check below, as the others are already beyond the limit of 155.
        int picture = pictureOf(one.no);
        return one.element == element && one.no < 155 && !isRaidDragon(one.no) &&
               picture != pictureOf(otherThan) && picture != pictureOf(norThis);
    });
    return species ? of(species) : nullptr;
}

Dragon* Dragon::getRandomDragon(int special) {
    auto species = draw([&](const Species& one) { return one.special == special; });
    return species ? of(species) : nullptr;
}

Dragon* Dragon::getRandomRaidDragon(int otherThan) {
    // Excludes by number, so another raid dragon with the same picture may still be drawn.
    auto species = draw([&](const Species& one) { return isRaidDragon(one.no) && one.no != otherThan; });
    return species ? of(species) : nullptr;
}

// Case matters: "W" and "w" are two different elements, so these must not be compared without
// regard to it.
static constexpr std::array letters{"E", "W", "F", "w", "L", "D"};  // in the order of DragonType

const char* Dragon::convertDragonTypeToStr(DragonType type) {
    // Types count from 1, the array from 0. Values outside are clamped: 0 gives "E" and 9 gives
    // "D".
    return letters[std::clamp<size_t>(static_cast<size_t>(type), 1, letters.size()) - 1];
}

DragonType Dragon::getType() const {
    // The reverse of convertDragonTypeToStr(): "F" at index 2 gives type 3. An element that isn't
    // in the list counts as Earth.
    auto found = std::ranges::find(letters, species->element);
    return found == letters.end() ? DragonType::Earth : static_cast<DragonType>(found - letters.begin() + 1);
}

// --- the player's dragons -----------------------------------------------------------------------------

#define MY_DRAGONS                                                                                           \
    "SELECT D_NO, D_TAG, D_LEVEL, D_EXP, D_CAPSULE, D_HP, D_ATT, D_DEF, D_HP_PREV, D_ATT_PREV, D_DEF_PREV, " \
    "D_FOOD, D_VISIBLE, D_Stun, D_TRAPPED, D_CURE, D_CURE_TIME, D_CRAZY, D_MAGIC1, D_MAGIC2, D_SKIN, "       \
    "(D_CLEAR_BOSS1 <> 0) + (D_CLEAR_BOSS2 <> 0) + (D_CLEAR_BOSS3 <> 0) + "                                  \
    "(D_CLEAR_BOSS4 <> 0) + (D_CLEAR_BOSS5 <> 0) + (D_CLEAR_BOSS6 <> 0), "                                   \
    "D_GEM1, D_GEM2, D_GEM3, D_GEM4, D_GEM5, D_ACC1, D_ACC2, D_ACC3 FROM TB_MYDRAGONS "

// Null when the catalogue doesn't know its species.
Dragon* Dragon::ofRow(const db::Row& row) {
    auto kind = findSpecies(row.integer(0));
    if (!kind) return nullptr;
    Dragon* dragon = of(kind);
    Dragon& d = *dragon;
    // Follows the column order of MY_DRAGONS, from 1 because column 0 was the species. The six
    // boss comparisons are each 0 or 1 and arrive as one sum, so bossesCleared runs from 0 to 6
    // and takes column 21; gems follow from 22 and accessories from 27.
    int column = row.read(1, d.tag, d.level, d.exp, d.capsule, d.hp, d.att, d.def, d.previous.hp,
                          d.previous.att, d.previous.def, d.food, d.visible, d.stun, d.trapped, d.cure,
                          d.cureTime, d.crazy, d.magic[0], d.magic[1], d.skin, d.bossesCleared);
    for (int& gem : d.gems) column = row.read(column, gem);
    for (int& accessory : d.accessories) column = row.read(column, accessory);
    for (std::string& curse : d.magic)  // states of older apps come without
        if (curse.empty()) curse = "N";
    for (Scrambled* value : {&d.hp, &d.att, &d.def}) *value = believable(*value);
    for (int* value : {&d.level, &d.accessories[1], &d.accessories[2]}) *value = believable(*value);
    // Replaces the species' hp that of() put into initialHp, and must follow believable() to start
    // from the checked value.
    d.initialHp = d.hpRemain = d.hp;
    d.friendNo = own;
    // An element without a match gives 6, the length of letters. An index beyond Item::elementNo
    // leaves the dragon's elementNo as it was.
    auto element = std::ranges::find(letters, kind->element) - letters.begin();
    if (element < std::ssize(Item::elementNo)) d.elementNo = Item::elementNo[static_cast<size_t>(element)];
    return dragon;
}

std::vector<Ref<Dragon>> Dragon::getMyDragons(Mine which) {
    // Mine is used as the index, so the queries must stay in the order of its enumerators.
    static constexpr db::Sql queries[] = {
        MY_DRAGONS "ORDER BY D_TAG DESC",
        MY_DRAGONS "WHERE D_VISIBLE = 1",
        MY_DRAGONS "WHERE D_VISIBLE = 0 AND D_LEVEL >= 20 ORDER BY D_TAG DESC",
        MY_DRAGONS "WHERE D_LEVEL = 40 AND D_CAPSULE = 1 ORDER BY D_TAG DESC",
        MY_DRAGONS "WHERE D_LEVEL >= 20 ORDER BY D_TAG DESC",
    };
    auto found = db::list("Dragon::getMyDragons", queries[static_cast<int>(which)],
                          [](const db::Row& row) { return Ref<Dragon>(ofRow(row)); });
    // Null entries are rows whose species ofRow() didn't find, and must be tested for first,
    // before species is used. The number of capsule steps is in the catalogue, not in the player's
    // table, hence the check here instead of in the query.
    std::erase_if(found, [&](const Ref<Dragon>& one) {
        return !one || (which == Mine::ForSecondCapsule && one->species->capsuleSteps != 2);
    });
    return found;
}

Dragon* Dragon::getVisibleDragon() {
    auto main = getMyDragons(Mine::Main);
    return main.empty() ? nullptr : main.front().get();
}

// Null both when no row has the tag and when the catalogue doesn't know the species.
Dragon* Dragon::getMyDragonByTag(int tag) {
    Dragon* found = nullptr;
    (void)db::each(
        "Dragon::getMyDragonByTag", MY_DRAGONS "WHERE D_TAG = ?",
        [&](const db::Row& row) { found = ofRow(row); }, tag);
    return found;
}

// Looks only at the first accessory slot; a tag in D_ACC2 or D_ACC3 isn't found.
Dragon* Dragon::getUsingAccDragon(int accessoryTag) {
    Dragon* found = nullptr;
    (void)db::each(
        "Dragon::getUsingAccDragon", MY_DRAGONS "WHERE D_ACC1 = ?",
        [&](const db::Row& row) { found = ofRow(row); }, accessoryTag);
    return found;
}

std::vector<Ref<Dragon>> Dragon::getDragons(const Reply& reply) {
    static constexpr const char* gems[] = {"g1", "g2", "g3", "g4", "g5"};
    std::vector<Ref<Dragon>> all;
    for (Reply entry : reply["dragons"]) {
        Dragon* dragon = getDragon(entry.integer("no"));
        // Unknown species are skipped, so the result can be shorter than the reply and positions
        // in the two needn't match.
        if (!dragon) continue;
        dragon->owner = Owner::Visited;
        dragon->hp = believable(entry.integer("hp"));
        dragon->att = believable(entry.integer("at"));
        dragon->def = believable(entry.integer("df"));
        dragon->level = believable(entry.integer("lv"));
        // Runs over the slots of the dragon, so the list of keys above needs one for each of them.
        for (size_t slot = 0; slot < dragon->gems.size(); ++slot)
            dragon->gems[slot] = entry.integer(gems[slot]);
        dragon->accessories[0] = entry.integer("ac");
        dragon->capsule = entry.integer("capsule");
        dragon->skin = entry.integer("skin");
        all.push_back(dragon);
    }
    return all;
}

std::string Dragon::getDragonMusic() const { return format("skill_d_%d.mp3", species->music); }

// Gives 1 only for skin 1 on an adult without a capsule or on the first capsule. Skin 1 at level
// 10 without a capsule gives 0, and so does the second capsule at any level.
int Dragon::getSkin() const { return skin == 1 && (capsule == 1 || (capsule == 0 && level >= 20)); }
