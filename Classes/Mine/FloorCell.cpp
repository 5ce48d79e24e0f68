#include "Classes/Mine/FloorCell.h"

#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/base/text.h"

static constexpr Color cyan{0, 255, 255}, green{0, 255, 0}, red{255, 0, 0};

bool FloorCell::init(const mine::Floor& floor, Size size, bool isRallyPoint) {
    using enum mine::Stage;
    setContentSize(size);
    const char* frame = floor.stage == Building ? "mine/mineUI_lobbybar3"
                      : floor.stage == Raid     ? "mine/mineUI_lobbybar2"
                                                : "mine/mineUI_lobbybar1";
    bar = add(Sprite::frame(frame), {.at = size.middle()});
    if (floor.stage == Building) showBuilding();
    else if (floor.stage == Raid) showRaid(floor.boss);
    else if (floor.stage != None) showOre(floor);
    bar->add(Label::create(text("mine_floor", floor.no), {.size = 18, .bold = true, .color = cyan}),
             {.at = {10, bar->height() - 5}, .anchor = {0, 1}});
    if (isRallyPoint)
        bar->add(Sprite::frame("mine/mineUI_rallypoint"),
                 {.at = {bar->width() + 15, bar->height() + 2}, .anchor = {1, 1}});
    return true;
}

// --- under construction -----------------------------------------------------------------------------------

void FloorCell::showBuilding() {
    Point middle = bar->getContentSize().middle();
    bar->add(Sprite::frame("mine/mineUI_lobbybar3_3"), {.at = middle});
    auto fly = [ground = bar.get(), middle] {
        for (auto [frame, x] : {std::pair{"mine/mineUI_lobbybar3_1", -85}, {"mine/mineUI_lobbybar3_2", 85}})
            ground->add(Sprite::frame(frame), {.at = {middle.x + static_cast<float>(x), 30}, .scale = 0.2f})
                ->run(sequence(together(scaleTo(0.5, 1), fadeOut(0.5), moveBy(0.6, {0, 50})), removeSelf()));
    };
    bar->run(forever(wait(0.5), call(fly)));
}

// --- a giant ----------------------------------------------------------------------------------------------

void FloorCell::showRaid(const mine::Boss& boss) {
    Point middle = bar->getContentSize().middle();
    bar->add(Sprite::frame(format("mine/mine_raid_m%d", boss.no)), {.at = middle - Point{15, 0}});
    Sprite* life = bar->add(gauge("mine/mineUI_lobbybar2_1", "mine/mineUI_lobbybar2_2", boss.hp, boss.full),
                            {.at = {middle.x - 15, 20}});
    life->add(Label::create(format("%d / %d", boss.hp, boss.full), {.size = 16, .bold = true, .outline = 1}),
              {.at = life->getContentSize().middle()});
}

// --- ore --------------------------------------------------------------------------------------------------

void FloorCell::showOre(const mine::Floor& floor) {
    constexpr float gap = 5;
    bool isHeld = floor.stage == mine::Stage::Held;
    Point middle = bar->getContentSize().middle();
    auto addPair = [this, y = middle.y](float x, const char* caption, const std::string& value, Color color) {
        TextStyle style{.size = 16, .bold = true};
        Label* first = bar->add(Label::create(text(caption), style), {.at = {x, y}, .anchor = {0, 1}});
        style.color = color;
        bar->add(Label::create(value, style), {.at = {x + first->width() + gap, y}, .anchor = {0, 1}});
    };
    addPair(120, "mine_totalvote", text("mine_amount", floor.bids), green);
    addPair(middle.x + 30, "mine_remain_mineral2", text(mine::oreState(floor.oreLeft, floor.ore)),
            floor.oreLeft > 0 ? green : red);
    if (isHeld) {
        bar->add(Sprite::frame("mine/mineUI_guildbox"), {.at = {85, middle.y}});
        bar->add(fitted("< " + floor.holder + " >", {.size = 22, .bold = true, .color = yellow}, 260),
                 {.at = middle, .anchor = {0.5f, 0}});
    }
    addPickaxe(isHeld || floor.oreLeft > 0);
}

void FloorCell::addPickaxe(bool swings) {
    Sprite* pickaxe = bar->add(Sprite::frame("mine/mineUI_lobbybar1_1"),
                               {.at = {bar->width() - 20, 20}, .anchor = {1, 0}, .rotation = -10});
    if (!swings) return;
    auto chip = [ground = bar.get()] {
        ground
            ->add(Sprite::frame("mine/mineUI_lobbybar1_2"),
                  {.at = {ground->width() - 75, 20}, .anchor = {0.5f, 0}, .scale = 0.2f})
            ->run(sequence(together(scaleTo(0.5, 1.5), fadeOut(0.5)), removeSelf()));
    };
    pickaxe->run(forever(easeSineIn(rotateBy(0.8, 45)), easeSineOut(rotateBy(0.4, -45)), call(chip)));
}
