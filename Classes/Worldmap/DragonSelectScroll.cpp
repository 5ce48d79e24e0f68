#include "Classes/Worldmap/DragonSelectScroll.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Manager/SoundManager.h"

bool DragonSelectScroll::init(Size view) {
    if (!TableView::init(view, {.count = [this] { return static_cast<int>(dragons.size()); },
                                .size = {0, 84},
                                .cell = [this](Node* cell, int index) { addCell(cell, index); },
                                .tapped = [this](int index) { choose(index); }}))
        return false;
    follow(this, [this] { updateDragonState(); });
    for (int i = 0; i < std::ssize(dragons); ++i)
        if (dragons[i]->isVisible()) reveal(cellRect(i));
    return true;
}

void DragonSelectScroll::updateDragonState() {
    dragons = Dragon::getMyDragons();
    breed = Dragon::getDragonBreed();
    underCastle = Dragon::getDungeonDragonTag();
    reload();
}

bool DragonSelectScroll::isBreeding(const Dragon& dragon) const {
    return breed && (dragon.getTag() == breed->firstTag || dragon.getTag() == breed->secondTag);
}

void DragonSelectScroll::addCell(Node* cell, int index) const {
    const Dragon& dragon = *dragons[index];
    Point middle = cell->getContentSize().middle();
    Sprite* portrait = cell->add(dragon.getThumbnailSprite(), {.at = middle, .scale = 0.8f});
    if (!portrait) return;
    Point inside = portrait->getContentSize().middle(), corner = inside + Point{32, 32};
    if (dragon.getStun() == 1) portrait->add(Sprite::frame("cave/icon_injury2"), {.at = inside});
    if (isBreeding(dragon)) portrait->add(Sprite::frame("cave/icon_cave_breed"), {.at = corner});
    if (dragon.getTag() == underCastle) portrait->add(Sprite::frame("cave/icon_cave_castle"), {.at = corner});
    if (dragon.isVisible()) cell->add(Sprite::frame("cave/dragon_select"), {.at = middle});
}

void DragonSelectScroll::choose(int index) {
    const Dragon& dragon = *dragons[index];
    if (isBreeding(dragon)) notice("breedErrorMsg1");
    else if (dragon.getTag() == underCastle) notice("dungeonDragonErrorMsg1");
    else if (!dragon.isVisible()) {
        SoundManager::getInstance()->playEffect("click2.mp3");
        Dragon::setVisibleDragon(dragon.getTag());
    }
}
