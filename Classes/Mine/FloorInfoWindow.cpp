#include "Classes/Mine/FloorInfoWindow.h"

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Mine/MineEffects.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/ui/progress.h"

bool FloorInfoWindow::setUp(mine::FloorDetail& of, const Look& look, std::function<void()> onTap) {
    if (!init(Sprite::frame("mine/mineUI_INFObar_1")->getFrame())) return false;
    floor = &of;
    add(fitted(look.title, {.size = 22, .bold = true}, 220), {.at = {width() / 2, height() - 62}});
    MenuItem* button = MenuItemCustom::create(look.button, std::move(onTap));
    button->add(fitted(text(look.caption), {.size = 25, .bold = true}, button->width() - 20),
                {.at = button->getContentSize().middle() + Point{0, 2}});
    add(Menu::of(), {.at = {0, 0}})->add(button, {.at = {width() / 2, 50}});
    return true;
}

// A picture and what it stands for, and below them the value in a box.
Label* FloorInfoWindow::addValue(const char* picture, const char* caption, float y, Color color) {
    constexpr float gap = 5;
    Sprite* icon = Sprite::frame(picture);
    Label* words = fitted(text(caption), {.size = 22, .bold = true, .color = brown}, 185);
    float left = (width() - icon->width() - gap - words->width()) / 2;
    add(icon, {.at = {left, y + 2}, .anchor = {0, 0}});
    add(words, {.at = {left + icon->width() + gap, y + 2 + icon->height() / 2}, .anchor = {0, 0.5f}});
    Sprite* box = add(Sprite::frame("mine/mineUI_INFObar_2"), {.at = {width() / 2, y}, .anchor = {0.5f, 1}});
    return box->add(Label::create("", {.size = 22, .bold = true, .color = color}),
                    {.at = box->getContentSize().middle()});
}

// --- a floor that is being built --------------------------------------------------------------------------

class ProcessInfoWindow : public FloorInfoWindow {
public:
    bool init(mine::FloorDetail& of, std::function<void()> onTap) {
        if (!setUp(of, {text("mine_contri_title", of.no), "mine/mineUI_bt1", "mine_contri_btn2"},
                   std::move(onTap)))
            return false;
        points = addValue("mine/mineUI_INFObar_5", "mine_cur_contri", height() / 2 + 50, white);
        rank = addValue("mine/mineUI_INFObar_6", "mine_rank", height() / 2 - 30, yellow);
        Sprite* frame = add(Sprite::frame("mine/mineUI_INFObar_7"), {.at = {width() / 2, 92}});
        bar =
            frame->add(ProgressBar::frame("mine/mineUI_INFObar_8"), {.at = frame->getContentSize().middle()});
        percent = frame->add(Label::create("", {.size = 18, .bold = true, .outline = 2}),
                             {.at = frame->getContentSize().middle()});
        add(Label::create(text("mine_contri_progress"), {.size = 16, .bold = true, .color = brown}),
            {.at = {width() / 2, frame->getBoundingBox().top()}, .anchor = {0.5f, 0}});
        reflesh();
        return true;
    }
    void reflesh() override {
        points->setText(Util::withCommas(floor->own.score));
        rank->setText(floor->own.rank > 0 ? text("dungeonPosition", floor->own.rank) : "-");
        bar->setPercentage(floor->built());
        percent->setText(format("%d%%", static_cast<int>(floor->built())));
    }

private:
    Ref<Label> points, rank, percent;
    Ref<ProgressBar> bar;
};

// --- one that guilds bid for ------------------------------------------------------------------------------

class TenderInfoWindow : public FloorInfoWindow {
public:
    bool init(mine::FloorDetail& of, std::function<void()> onTap) {
        if (!setUp(of, {text("mine_mineral_title", of.no), "mine/mineUI_bt1", "mine_vote_btn2"},
                   std::move(onTap)))
            return false;
        left = addValue("mine/mineUI_INFObar_4", "mine_remain_mineral1", height() / 2 + 60, white);
        today = addValue("mine/mineUI_INFObar_4", "mine_today_mineral", height() / 2 - 25, yellow);
        Sprite* frame = add(Sprite::frame("mine/mineUI_INFObar_3"), {.at = {width() / 2, 106}});
        TextStyle style{.size = 16, .bold = true, .color = cyan};
        Point middle = frame->getContentSize().middle() + Point{10, 0};
        frame->add(fitted(text("mine_vote_time"), style, frame->width() - 45),
                   {.at = middle, .anchor = {0.5f, 0}});
        time = frame->add(Label::create("", style), {.at = middle, .anchor = {0.5f, 1}});
        reflesh();
        return true;
    }
    void reflesh() override {
        left->setText(Util::withCommas(floor->oreLeft - floor->todaysOre()));
        today->setText(Util::withCommas(floor->todaysOre()));
        countDown(
            time, [this] { return floor->biddingEnds - Clock::seconds(); }, Util::clockLeft);
    }

private:
    Ref<Label> left, today, time;
};

// --- one with a giant -------------------------------------------------------------------------------------

class RaidInfoWindow : public FloorInfoWindow {
public:
    bool init(mine::FloorDetail& of, std::function<void()> onTap) {
        if (!setUp(of, {text("mine_raid_title"), "mine/mineUI_bt2", "mine_raid_btn"}, std::move(onTap)))
            return false;
        damage = addValue("mine/mineUI_INFObar_9", "totaldamage", height() / 2 + 50, white);
        rank = addValue("mine/mineUI_INFObar_6", "mine_rank", height() / 2 - 20, yellow);
        panel = add(Sprite::frame("mine/mineUI_fati_1"), {.at = {width() / 2, height() / 2 - 75}});
        float y = panel->height() / 2;
        for (Ref<Node>& cover : covers) {
            Sprite* slot = Sprite::frame("mine/mineUI_fati_2");
            Point at{(static_cast<float>(&cover - covers.data()) + 0.5f) * slot->width() + 4, y};
            panel->add(slot, {.at = at});
            cover = panel->add(Sprite::frame("mine/mineUI_fati_3"), {.at = at});
        }
        time = panel->add(Label::create("", {.size = 16, .bold = true}), {.at = {panel->width() - 28, y}});
        reflesh();
        return true;
    }
    void reflesh() override {
        damage->setText(Util::withCommas(floor->own.score));
        rank->setText(floor->own.rank > 0 ? text("dungeonPosition", floor->own.rank) : "-");
        for (size_t i = 0; i < covers.size(); ++i)
            covers[i]->setVisible(std::cmp_greater_equal(i, floor->stamina));
        auto write = [this](int64_t seconds) {
            bool isWaiting = floor->stamina < floor->mostStamina && seconds > 0;
            return isWaiting
                     ? format("%02d:%02d", static_cast<int>(seconds / 60), static_cast<int>(seconds % 60))
                     : "-- : --";
        };
        auto left = [this] { return floor->nextStaminaAt - Clock::seconds(); };
        countDown(time, left, write, [this] { addStamina(); });
    }

private:
    void addStamina() {
        if (floor->stamina >= floor->mostStamina) return;
        dustEffect(panel, *covers[static_cast<size_t>(floor->stamina)], 1.5);
        floor->restStamina();
        reflesh();
    }

    Ref<Label> damage, rank, time;
    Ref<Sprite> panel;
    std::array<Ref<Node>, mine::FloorDetail::mostStamina> covers;
};

FloorInfoWindow* FloorInfoWindow::create(mine::FloorDetail& floor, std::function<void()> onTap) {
    if (floor.stage == mine::Stage::Building) return make<ProcessInfoWindow>(floor, std::move(onTap));
    if (floor.stage == mine::Stage::Raid) return make<RaidInfoWindow>(floor, std::move(onTap));
    return make<TenderInfoWindow>(floor, std::move(onTap));
}
