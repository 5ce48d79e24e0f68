#include "Classes/Common/Hub/DragonSelectScroll.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Dragon/DragonRun.h"

bool DragonSelectScroll::init(Size view, float rowHeight) {
    auto makeMain = [](Dragon* dragon) { Dragon::setVisibleDragon(dragon->getTag()); };
    if (!init(view, rowHeight, {}, makeMain)) return false;
    follow(this, [this] { updateDragonState(); });
    for (int i = 0; i < std::ssize(dragons); ++i)
        if (dragons[i] == framed) reveal(cellRect(i));
    return true;
}

bool DragonSelectScroll::init(Size view, float rowHeight, Dragons others, Chosen toTell) {
    dragons = std::move(others), chosen = std::move(toTell);
    if (!dragons.empty()) framed = dragons.front();
    if (!TableView::init(view, {.count = [this] { return static_cast<int>(dragons.size()); },
                                .size = {0, rowHeight},
                                .cell = [this](Node* cell, int index) { addCell(cell, index); },
                                .tapped = [this](int index) { choose(index); }}))
        return false;
    showDragons();
    return true;
}

// A few dragons stand in the middle.
void DragonSelectScroll::showDragons() {
    reload();
    setInset(std::max(0.0f, (height() - content()->height()) / 2));
}

void DragonSelectScroll::updateDragonState() {
    size_t before = dragons.size();
    dragons = Dragon::getMyDragons();
    breed = getDragonBreed();
    underCastle = getDungeonDragonTag();
    framed = nullptr;
    for (Dragon* dragon : dragons)
        if (dragon->isVisible()) framed = dragon;
    showDragons();
    if (dragons.size() > before) toStart();  // where the new one is
}

bool DragonSelectScroll::isBreeding(const Dragon& dragon) const {
    return breed && (dragon.getTag() == breed->firstTag || dragon.getTag() == breed->secondTag);
}

void DragonSelectScroll::addCell(Node* cell, int index) const {
    const Dragon& dragon = *dragons[index];
    Point middle = cell->getContentSize().middle();
    constexpr float gap = 5;
    Sprite* portrait = cell->add(getThumbnailSprite(dragon), {.at = middle});
    if (!portrait) return;
    portrait->setScale(std::min(0.8f, (cell->height() - gap) / portrait->height()));
    Point inside = portrait->getContentSize().middle(), corner = inside + Point{32, 32};
    if (dragon.getStun() == 1) portrait->add(Sprite::frame("cave/icon_injury2"), {.at = inside});
    if (isBreeding(dragon)) portrait->add(Sprite::frame("cave/icon_cave_breed"), {.at = corner});
    if (dragon.getTag() == underCastle) portrait->add(Sprite::frame("cave/icon_cave_castle"), {.at = corner});
    if (&dragon == framed) portrait->add(Sprite::frame("cave/dragon_select"), {.at = inside});
}

void DragonSelectScroll::choose(int index) {
    Dragon* dragon = dragons[index];
    if (dragon == framed) return;
    if (isBreeding(*dragon)) {
        notice("breedErrorMsg1");
    } else if (dragon->getTag() == underCastle) {
        notice("dungeonDragonErrorMsg1");
    } else {
        SoundManager::getInstance()->playEffect("click2.mp3");
        framed = dragon;
        reload();
        chosen(dragon);
    }
}
