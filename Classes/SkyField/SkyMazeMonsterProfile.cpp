#include "Classes/SkyField/SkyMazeMonsterProfile.h"

#include "Classes/Common/Widgets.h"
#include "Classes/Manager/Random.h"
#include "engine/base/text.h"
#include "engine/scene/scene.h"

#include <algorithm>

static constexpr float floorY = 300, panelY = 477;

bool SkyMazeMonsterProfile::init(const std::vector<Ref<Monster>>& monsters) {
    if (!Layer::init()) return false;
    auto count = static_cast<float>(monsters.size());
    float step = width() / (count + 0.4f), x = width() / 2 - step * (count - 1) / 2;
    for (auto& monster : monsters) {
        foes.push_back(makeFoe(monster, x, monsters.size() > 1 ? 0.6f : 0.75f));
        x += step;
    }
    return true;
}

SkyMazeMonsterProfile::Foe SkyMazeMonsterProfile::makeFoe(Monster* monster, float x, float scale) {
    Foe foe{.monster = monster};
    foe.figure = add(SpineFigure::create(*monster), {.at = {x, floorY}, .scale = scale});
    foe.front = add(Node::create(), {.at = {x, floorY}, .z = 2, .scale = scale});
    addPanel(foe, x);
    auto choose = [this, held = Ref(monster)] { select(held); };
    foe.front->add(Menu::of(MenuItem::area({300, 300}, choose)), {.at = {0, 0}});
    return foe;
}

void SkyMazeMonsterProfile::addPanel(Foe& foe, float x) {
    const Monster& monster = *foe.monster;
    Sprite* plate =
        add(Sprite::frame("sky_maze/skycastle_e_namebar"), {.at = {x, panelY}, .anchor = {0.5f, 1}, .z = 1});
    foe.panel = plate;
    plate->add(levelBadge(monster.getLevel(), "adventure/lv_s"), {.at = {2, plate->height() / 2}, .z = 1});
    Sprite* frame = plate->add(Sprite::frame("sky_maze/hp_bar_1"), {.at = {plate->width() / 2 + 8, 40}});
    Point middle = frame->getContentSize().middle();
    foe.hpBar = frame->add(ProgressBar::frame("adventure/hp_bar"), {.at = middle});
    foe.hpBar->setScale((frame->width() - 6) / foe.hpBar->width(),
                        (frame->height() - 4) / foe.hpBar->height());
    foe.hpLabel =
        frame->add(Label::create("", {.size = 14, .bold = true, .outline = 1}), {.at = middle, .z = 1});
    auto addValue = [plate](const char* icon, float at, int value, Color color) {
        plate->add(Sprite::frame(icon), {.at = {at, 16}});
        plate->add(Label::create(std::to_string(value), {.size = 14, .bold = true, .color = color}),
                   {.at = {at + 14, 16}, .anchor = {0, 0.5f}});
    };
    addValue("adventure/atk_stat", 40, monster.getAtt(), TextColor::att);
    addValue("adventure/def_stat", 116, monster.getDef(), TextColor::def);
    showHp(foe, 0);
}

void SkyMazeMonsterProfile::showHp(const Foe& foe, double seconds) {
    int hp = foe.monster->getHp(), full = std::max(1, foe.monster->getInitialHp());
    foe.hpLabel->setText(format("%d/%d", hp, full));
    foe.hpBar->stopActions();
    foe.hpBar->run(progressTo(seconds, foe.hpBar->getPercentage(),
                              100 * static_cast<float>(hp) / static_cast<float>(full)));
}

void SkyMazeMonsterProfile::select(const Monster* monster) {
    auto foe = std::ranges::find(foes, monster, [](const Foe& foe) { return foe.monster.get(); });
    if (foe == foes.end()) return;
    target = foe->monster;
    if (mark) mark->remove();
    Point at = foe->figure->getPosition() + Point{0, 90};
    mark = add(Sprite::frame("sky_maze/skycastle_attack"), {.at = at, .z = 3, .scale = 0.7f});
    mark->run(forever(moveBy(0.4, {0, 8}), moveBy(0.4, {0, -8})));
}

const SkyMazeMonsterProfile::Foe& SkyMazeMonsterProfile::next() const {
    auto chosen = std::ranges::find(foes, target, &Foe::monster);
    return chosen == foes.end() ? pick(foes) : *chosen;
}

void SkyMazeMonsterProfile::takeAway(const Monster* beaten) {
    auto foe = std::ranges::find(foes, beaten, [](const Foe& foe) { return foe.monster.get(); });
    if (foe == foes.end()) return;
    foe->panel->remove();
    foe->front->remove();
    foe->figure->run(sequence(fadeOut(0.3), removeSelf()));
    foes.erase(foe);
    if (mark) std::exchange(mark, nullptr)->remove();
    target = nullptr;
}
