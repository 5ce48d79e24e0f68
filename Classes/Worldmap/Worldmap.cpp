#include "Classes/Worldmap/Worldmap.h"

#include "Classes/Common/Screens.h"
#include "engine/draw/sprite.h"

static const Screen screen{"Worldmap", [] { return Worldmap::createScene(0); }};

Scene* Worldmap::createScene(int openOnAdventure) { return Scene::of(create(openOnAdventure)); }

bool Worldmap::init(int openOnAdventure) {
    if (!Layer::init()) return false;
    setTag(sceneTag);
    map = add(Layer::create());
    map->add(Sprite::file("w_wh1_village_a.jpg"), {.at = {400, 240}});
    map->add(Sprite::frame("worldmap/w_wh1_village_b"), {.at = {0, 480}, .anchor = {0, 1}, .z = 1});
    map->add(Sprite::file("w_wh1_adventure_a.jpg"), {.at = {1200, 240}});
    map->add(Sprite::frame("worldmap/w_wh1_adventure_b"), {.at = {800, 480}, .anchor = {0, 1}, .z = 1});
    if (openOnAdventure) moveRight();
    return true;
}

void Worldmap::moveRight() { map->setX(-width()); }
