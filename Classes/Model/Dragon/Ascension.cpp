#include "Classes/Model/Dragon/Ascension.h"

#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"

static constexpr int elixir = 18;

int Ascension::diamondsFor(int level) { return level >= 35 ? 8 : level >= 20 ? 5 : level >= 10 ? 3 : 2; }

// The newest that isn't busy elsewhere; 0 when there is none.
static int successorOf(int ascending) {
    Breed* breed = getDragonBreed();
    int onRun = getDungeonDragonTag();
    for (const Ref<Dragon>& other : Dragon::getMyDragons()) {
        int tag = other->getTag();
        bool isParent = breed && (tag == breed->firstTag || tag == breed->secondTag);
        if (tag != ascending && tag != onRun && !isParent) return tag;
    }
    return 0;
}

std::optional<Ascension> Ascension::carryOut() {
    Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon || !Item::getMyEtcItem(elixir)) return {};
    int tag = dragon->getTag(), accessory = dragon->getAcc(0), successor = successorOf(tag);
    auto spirit = Spirit::getSpiritAtTaggedDragon(tag);
    Ascension done{dragon->getName(), diamondsFor(dragon->getLevel())};

    db::Scope scope;
    if ((accessory && !Item::updateUserAccList(0, accessory)) || !Dragon::deleteMyDragon(tag, successor))
        return {};
    if (spirit && !Spirit::deleteSpiritAtNo(spirit->keyNo)) return {};
    std::string reason = "동굴: 용:" + done.name + ", 용 고유번호:" + std::to_string(tag);
    if (!UserStatus::updateCash(done.diamonds, "승천") || !Item::updateUserItemByNo(elixir, -1, reason) ||
        !scope.commit())
        return {};
    return done;
}
