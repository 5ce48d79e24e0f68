#include "Classes/Mine/MineEffects.h"

#include "Classes/Common/SmallActions.h"
#include "engine/base/random.h"
#include "engine/draw/clip.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"

// --- the warning ------------------------------------------------------------------------------------------

// Pictures side by side, a step apart, that run on without an end.
static Node* runningRow(const char* picture, float gap, float width, float speed) {
    Node* row = Node::create();
    row->setCascadeOpacity(true);
    float step = Sprite::frame(picture)->width() + gap;
    if (step <= 0) return row;
    for (float x = -step; x < width + step; x += step)
        row->add(Sprite::frame(picture), {.at = {x, 0}, .anchor = {0, 0.5f}});
    row->run(forever(moveBy(step / std::abs(speed), {speed < 0 ? -step : step, 0}),
                     callWith([](Node* all) { all->setX(0); })));
    return row;
}

bool MineWarning::init(Size size) {
    constexpr float overlap = -2, gap = 30, stripes = 80, words = 40;
    setContentSize(size);
    setAnchor({0.5f, 0.5f});
    ClipNode* band = add(ClipNode::create(size));
    band->add(ColorLayer::create({0, 0, 0, 180}, size));
    constexpr auto stripe = "mine/mineUI_monster_5";
    float half = Sprite::frame(stripe)->height() / 2;
    band->add(runningRow(stripe, overlap, size.width, -stripes))->setY(size.height - half);
    band->add(runningRow(stripe, overlap, size.width, stripes))->setY(half);
    Node* middle = band->add(Node::create(), {.at = {0, size.height / 2}, .opacity = 0});
    middle->setCascadeOpacity(true);
    middle->add(runningRow("mine/mineUI_monster_6", gap, size.width, -words));
    middle->run(forever(fadeTo(1, 255), fadeTo(1, 0)));
    return true;
}

// --- stones -----------------------------------------------------------------------------------------------

void dustEffect(Node* around, const Node& thing, float scale) {
    Sprite* dust = around->add(Sprite::frame("mine/mineUI_monster_8"),
                               {.at = thing.getPosition(), .z = thing.getZ(), .scale = 0.5f});
    dust->run(sequence(together(scaleTo(0.5, scale), rotateBy(0.5, 180), fadeOut(0.5), moveBy(0.5, {0, 25})),
                       removeSelf()));
}

bool StoneEffect::init() {
    once(0, [this] { fall(); });
    return true;
}

void StoneEffect::fall() {
    for (int stones = randomInt(1, 4); stones > 0; --stones) createStone();
    getScene()->run(Shake::create(1, 2));
    once(randomFloat(5, 8), [this] { fall(); });
}

void StoneEffect::createStone() {
    constexpr Size screen = Director::designSize;
    bool isBehind = randomInt(0, 1);
    Point top{randomFloat(0, screen.width), screen.height};
    Point ground{top.x, isBehind ? randomFloat(100, 150) : 0};
    int z = isBehind ? -1 : 0;
    double pause = randomFloat(0.5, 1.5), falling = randomFloat(0.5, 1) + (isBehind ? 0.5 : 0);
    float height = randomFloat(20, 50), aside = randomFloat(10, 50) * (isBehind ? 0.5f : 1);
    double bouncing = height * 0.025;
    Point bounce{randomInt(0, 1) ? aside : -aside, isBehind ? -randomFloat(0, 30) : 0};

    Node* around = getParent();
    Sprite* stone =
        around->add(Sprite::frame(randomInt(0, 2) ? "mine/mineUI_monster_10" : "mine/mineUI_monster_9"),
                    {.at = top, .z = z, .scale = isBehind ? 0.8f : 1, .rotation = randomFloat(0, 180)});
    stone->setVisible(false);
    auto dust = [=] { return callWith([](Node* node) { dustEffect(node->getParent(), *node, 1); }); };
    stone->run(sequence(wait(pause), show(), Shake::create(0.2, 2),
                        together(jumpTo(falling, ground, 0, 1), rotateBy(falling, 90)), dust(),
                        together(jumpBy(bouncing, bounce, height, 1), rotateBy(bouncing, 180)), dust(),
                        fadeOut(0.3), removeSelf()));
    Sprite* streak = around->add(Sprite::frame("mine/mineUI_monster_7"),
                                 {.at = top, .anchor = {0.5f, 0}, .z = z, .scale = 0.5f});
    streak->setVisible(false);
    streak->run(sequence(wait(pause), show(), together(scaleTo(0.8, 1), fadeOut(0.7), moveTo(3, {top.x, 0})),
                         removeSelf()));
}
