#include "Classes/Mine/MineRaidLayer.h"

#include "Classes/Common/Pictures/MonsterSpine.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Mine/MineEffects.h"
#include "Classes/Model/World/Monster.h"
#include "engine/base/text.h"

static const Window window{"MineRaidEffect", [] { return MineRaidEffect::create([] {}); }};

bool MineRaidLayer::init(const mine::Boss& boss) {
    constexpr Color attack{0, 120, 42}, defence{0, 68, 140};
    full = boss.full;
    Monster* monster = Monster::createWithMonsterNo(boss.no);
    add(monsterPicture(*monster));

    Sprite* panel = add(Sprite::frame("mine/mineUI_monster_1"), {.at = {0, -145}, .z = 2});
    float y = panel->height() / 2;
    panel->add(fitted(monster->getName(), {.size = 22, .bold = true, .color = black}, 132),
               {.at = {40, y}, .anchor = {0, 0.5f}});
    panel->add(Label::create(std::to_string(boss.att), {.size = 20, .bold = true, .color = attack}),
               {.at = {224, y}});
    panel->add(Label::create(std::to_string(boss.def), {.size = 20, .bold = true, .color = defence}),
               {.at = {296, y}});

    Sprite* frame = panel->add(Sprite::frame("mine/mineUI_monster_3"),
                               {.at = {panel->width() / 2, -3}, .anchor = {0.5f, 1}});
    Point middle = frame->getContentSize().middle();
    bar = frame->add(ProgressBar::frame("mine/mineUI_monster_4"), {.at = middle});
    life = frame->add(Label::create("", {.size = 18, .bold = true, .outline = 1}), {.at = middle});
    frame->add(Sprite::frame("mine/mineUI_monster_2"), {.at = {0, middle.y}, .z = 1})
        ->run(forever(easeSineIn(scaleTo(0.2, 1.3)), easeSineOut(scaleTo(0.5, 1))));
    changeHp(boss.hp);
    return true;
}

void MineRaidLayer::changeHp(int hp) {
    bar->setPercentage(full > 0 ? static_cast<float>(hp) * 100 / static_cast<float>(full) : 0);
    life->setText(format("%d/%d", hp, full));
}

bool MineRaidEffect::init(std::function<void()> then) {
    if (!setUp(PopupType::None)) return false;
    setIsBlockBg(false);
    setBackKeyEnabled(false);
    add(MineWarning::create({width(), 160}), {.at = getContentSize().middle()});
    add(ColorLayer::create({255, 0, 0}), {.z = 1, .opacity = 0})
        ->run(forever(easeSineOut(fadeTo(0.5, 70)), easeSineIn(fadeTo(0.4, 0)), wait(0.5)));
    once(4, [this, then = std::move(then)] {
        hide();
        if (then) then();
    });
    return true;
}
