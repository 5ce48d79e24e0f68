// What shows the player where to go on the world map.
#include "Classes/Common/Hub/Fields.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Worldmap/Worldmap.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "engine/ui/menu.h"

#include <algorithm>

// --- where the story goes on ------------------------------------------------------------------------------

namespace {

// Beside a place to tap.
struct Mark {
    Point at;
    int spot;  // its tag (HotSpots.cpp)
};
constexpr Mark cave{{485, 83}, 4}, fortuneTeller{{540, 192}, 6}, fortuneDoor{{540, 255}, 6},
    market{{190, 220}, 1}, dungeons{{140, 190}, 7}, sea{{525, 83}, 8};
constexpr Mark markOf(const Field& field) { return {field.questMark(), static_cast<int>(field.type)}; }
constexpr Mark clouds = markOf(*findField(static_cast<int>(FieldType::CloudCastle)));

}  // namespace

using Marks = std::vector<Mark>;

static Marks markOf(int Field::*story, int chapter) {
    for (const Field& field : fields)
        if (field.*story == chapter) return {markOf(field)};
    return {};
}

// The fortune teller wants three cards, and an evolved dragon of the first kind then goes to the dungeons.
static Marks collectionMark() {
    if (ScenarioManager::hasEvolvedHero(ScenarioManager::heroLevel)) return {dungeons};
    if (ScenarioManager::hasEvolvedHero()) return {};  // it only has to grow
    auto dragons = Dragon::getMyDragons();
    if (std::ranges::none_of(dragons, [](Dragon* dragon) { return dragon->getNo() == 1; })) return {clouds};

    constexpr int capsule = 94;
    constexpr auto& wanted = ScenarioManager::evolutionCards;
    if (Item::getMyEtcItem(capsule)) return {cave};
    auto cards = Card::getUserCards();
    bool hasCards = std::all_of(std::begin(wanted), std::end(wanted), [&](int no) {
        return std::any_of(cards.begin(), cards.end(),
                           [&](Card* card) { return card->no == no && card->count > 0; });
    });
    return {hasCards ? fortuneTeller : clouds};
}

static Marks questMarks() {
    // Who has left in the middle of a chapter finds its place again.
    constexpr int anyField = 0, inTheTent[] = {2, 10, 11, 19}, inTheDungeons = 17, collection = 20,
                  inTheSea = 6;
    int chapter = ScenarioManager::getMyScenarioStatus();
    if (chapter == anyField) {
        Marks all;
        for (const Field& field : fields) all.push_back(markOf(field));
        return all;
    }
    if (std::ranges::count(inTheTent, chapter)) return {fortuneDoor};
    if (chapter == inTheDungeons) return {dungeons};
    if (chapter == collection) return collectionMark();
    if (chapter < ScenarioManager::zurezizOver) return markOf(&Field::zureziz, chapter);
    int zezad = ScenarioManager::getZezadScenarioStatus();
    if (zezad == inTheSea) return {sea};
    if (zezad < ScenarioManager::zezadOver) return markOf(&Field::zezad, zezad);
    if (Worldmap::hasSkyCastle() && Worldmap::isSkyCastleNew()) return {market};
    return {};
}

void Worldmap::checkQuestMark() {
    for (const Mark& mark : questMarks()) addMark(mark.at, mark.spot);
}

// --- where the main dragon can fight ----------------------------------------------------------------------

static const Field* dueBoss(const Dragon& dragon) {
    for (const Field& field : fields)
        if (dragon.getLevel() >= 5 * field.number && dragon.getBossCleared() < field.number) return &field;
    return nullptr;
}

void Worldmap::updateAdventureState() {
    Dragon* dragon = Dragon::getVisibleDragon();
    int level = dragon ? dragon->getLevel() : 0;
    knives->removeChildren();
    for (const Field& field : fields) {
        int tag = static_cast<int>(field.type);
        bool isOpen = level >= field.level && dragon->getBossCleared() >= field.number - 1;
        if (auto sign = labels->child<Sprite>(tag))
            sign->setFrame(
                format(isOpen ? "language/name_adventure%d" : "language/name_adventure%d_off", field.number));
        if (!isOpen) continue;
        auto pair = knives->add(Sprite::frame("worldmap/knife1"), {.at = field.knives});
        pair->run(forever(animate("worldmap/knife%d", 1, 2, 0.2)));
    }

    if (Node* old = labels->child(BossTag)) old->remove();
    if (const Field* field = dragon ? dueBoss(*dragon) : nullptr)
        labels->add(Sprite::frame(format("worldmap/boss%d", field->number)),
                    {.at = field->sign + Point{field->bossMark, 3}, .z = 3, .tag = BossTag});
}
