#include "Classes/Colosseum/ColosseumResultLayer.h"

#include "Classes/Common/Fight/DuelLayer.h"
#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Common/Items/FoundEggPiece.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SoundManager.h"

// A win may leave pieces of temple eggs.
static void findPieces(const MatchEnd& end) {
    constexpr int seldom = 3, moreOften = 37;
    findEggPiece(roll(4) == 0 ? 1 : 5, seldom, moreOften);
    if (end.isTag) findEggPiece(1, seldom, moreOften);
    if (end.winsBefore >= 50 && end.winsBefore % 50 == 0 && roll(2) == 0) foundEggPiece(1 + roll(6), 4);
}

bool ColosseumResultLayer::init(const MatchEnd& end, std::function<void()> leave) {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    std::vector<int> honors = end.settle();
    int wins = end.won ? end.winsBefore + 1 : 0, points = end.points();
    SoundManager::getInstance()->playBackgroundMusic(end.won ? "win.mp3" : "lose.mp3", true);
    add(ColorLayer::create({0, 0, 0, 140}), {.at = {0, 95}});
    addTitle(this, end.won);
    addCounters(wins, points);
    if (!end.isFriendly)
        add(Label::create(text("fight_point_get"), {.size = 22, .bold = true}),
            {.at = {width() / 2, height() / 2 - 100}, .anchor = {0.5f, 1}});
    addWords(end.won && points ? text("colosseum_victory", wins, points)
             : end.won         ? text("colosseum_victory0", wins)
             : points          ? text("colosseum_defeat", points)
                               : text("colosseum_defeat0"));
    exit = MenuItemCustom::create("common/exit_3", [leave = std::move(leave)] {
        SoundManager::getInstance()->stopBackgroundMusic();
        leave();
    });
    add(Menu::of(), {.at = {0, 0}, .z = 6})
        ->add(exit.get(), {.at = {width() - 10, height() - 10}, .anchor = {1, 1}});
    run(call([end, honors] {
        if (end.won) findPieces(end);
        for (int honor : honors) Screens::openWindow({"AchievementCompletePopup", honor});
    }));
    return true;
}

void ColosseumResultLayer::addTitle(Layer* on, bool won) {
    Point at{on->width() / 2, on->height() / 2 + 80};
    Sprite* title =
        on->add(Sprite::frame(won ? "language/txt_win" : "language/txt_lose"), {.at = at, .z = 1});
    if (won) {
        title->setScale(3);
        title->run(scaleTo(0.5, 1));
        title->run(blink(0.2, 2));
    } else {
        title->run(sequence(wait(0.5), together(rotateTo(0.1, -5), moveTo(0.1, at - Point{0, 5}))));
    }
}

void ColosseumResultLayer::addCounters(int wins, int points) {
    Sprite* panel =
        add(Sprite::frame("colosseum/ranking_point_bg"), {.at = {width() / 2, height() / 2 - 30}});
    Point centre = panel->getContentSize().middle();
    Point row = points ? Point{centre.x - 160, panel->height() - 35} : centre + Point{50, 0};
    Sprite* caption = panel->add(Sprite::frame("language/txt_win2"), {.at = row, .anchor = {1, 0.5f}});
    auto won = panel->add(PictureLabel::create("0", "fonts/win_number.fnt"),
                          {.at = row - Point{caption->width() + 5, 0}, .anchor = {1, 0.5f}});
    countUp(won, wins, [won](int now) { won->setText(std::to_string(now)); });
    if (!points) return;
    panel->add(Sprite::frame("colosseum/icon_ranking_point"),
               {.at = centre + Point{-110, 10}, .anchor = {0.5f, 1}});
    auto gained = panel->add(PictureLabel::create("0", "fonts/ranking_number.fnt"),
                             {.at = centre + Point{-70, -20}, .anchor = {0, 0.5f}});
    countUp(gained, points, [gained](int now) { gained->setText("+" + std::to_string(now)); });
}

// A tap shows all of them at once.
void ColosseumResultLayer::addWords(const std::string& words) {
    AnimatedLabel* label = DuelLayer::addWords(this, words, 5);
    add(Menu::of(), {.at = {0, 0}})
        ->add(MenuItem::area(getContentSize(), [label] { label->showAllText(); }),
              {.at = getContentSize().middle()});
}
