#include "Classes/Temple/TempleGameLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/MonsterSpine.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/Monster.h"
#include "Classes/Session/Request.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/ui/progress.h"

#include <algorithm>
#include <cmath>

static const Window window{"TempleGameLayer", [] { return TempleGameLayer::create(); }};

static constexpr Size board{700, 440};
static constexpr double tick = 0.3;

bool TempleGameLayer::init() {
    if (!setUp(PopupType::None, board)) return false;
    SoundManager::getInstance()->playBackgroundMusic("mini.mp3", true);
    items = QuizGame::heldItems();
    if (items[QuizGame::Lantern]) seconds = 60;
    add(Sprite::frame("darov/bg_minigame"), {.at = board.middle(), .z = -1});
    feverLine = add(Sprite::frame("darov/fever_line"), {.at = board.middle()});
    feverLine->setVisible(false);
    addItems(addClock());
    addBars();
    beforeGameStart();
    return true;
}

// Whoever closes it is in the temple again.
void TempleGameLayer::hide() {
    if (!isClosing()) SoundManager::getInstance()->playBackgroundMusic("star_and_water.mp3", true);
    Popup::hide();
}

// --- what is on it ----------------------------------------------------------------------------------------

// Gives its right end.
float TempleGameLayer::addClock() {
    Sprite* timer = add(Sprite::frame("darov/timer"), {.at = {30, 20}, .anchor = {0, 0}});
    Sprite* frame = add(Sprite::frame("darov/timer_bar"),
                        {.at = {30 + timer->width(), 20 + timer->height() / 2}, .anchor = {0, 0.5f}});
    Point middle = frame->getContentSize().middle();
    timeBar = frame->add(ProgressBar::frame("darov/timer_bar2"), {.at = middle});
    timeLabel = frame->add(Label::create(format("%.0f", seconds), {.size = 20, .bold = true, .outline = 2}),
                           {.at = middle});
    return frame->getBoundingBox().right();
}

void TempleGameLayer::addItems(float beside) {
    static constexpr const char* pictures[] = {"darov/item_darov", "darov/item_quiz",
                                               "darov/item_shield_miss", "darov/item_time"};
    Point at{beside + 45, 45};
    for (int item = QuizGame::Star; item <= QuizGame::Lantern; ++item, at.x += 64) {
        Sprite* slot = add(Sprite::frame("darov/box_item_use"), {.at = at});
        if (!items[static_cast<size_t>(item)]) continue;
        slot->add(Sprite::frame(pictures[item - 1]), {.at = slot->getContentSize().middle(), .scale = 0.8f})
            ->run(sequence(scaleTo(0.3, 1.2f), wait(0.2), scaleTo(0.3, 0.9f)));
    }
}

void TempleGameLayer::addBars() {
    float x = board.width / 2;
    scoreLabel = add(Label::create("0", {.size = 25, .bold = true, .color = black}), {.at = {x, 418}});
    Sprite* frame = add(Sprite::frame("darov/bar_fever5"), {.at = {x, 380}});
    Point middle = frame->getContentSize().middle();
    static constexpr const char* bars[] = {"darov/bar_fever", "darov/bar_fever2", "darov/bar_fever3",
                                           "darov/bar_fever4"};
    for (size_t i = 0; i < feverBars.size(); ++i)
        feverBars[i] = frame->add(ProgressBar::frame(bars[i]), {.at = middle});
    feverLabel = frame->add(Label::create("", {.size = 20, .bold = true, .color = black}), {.at = middle});
    Sprite* box = add(Sprite::frame("darov/box_quiz"), {.at = {x, 360}, .anchor = {0.5f, 1}});
    questionLabel = box->add(Label::create("", {.size = 15, .color = black, .box = {box->width() - 40, 0}}),
                             {.at = box->getContentSize().middle()});
}

// --- ready, go --------------------------------------------------------------------------------------------

void TempleGameLayer::beforeGameStart() {
    timeBar->run(progressTo(0.5, 0, 100));
    auto callOut = [this](const char* picture, float left, double after) {
        add(Sprite::frame(picture), {.at = board.middle() - Point{left, 0}, .z = 5, .opacity = 0})
            ->run(sequence(wait(after), fadeIn(0.5), wait(1), fadeOut(0.5), removeSelf()));
    };
    callOut("darov/ready", 15, 0.5);
    callOut("darov/go", 30, 2.5);
    once(5, [this] { onGameStart(); });
}

void TempleGameLayer::onGameStart() {
    QuizGame::use(items);
    game.begin(items);
    if (items[QuizGame::Star]) feverBars[0]->setPercentage(100);
    timeLeft = seconds;
    clock = every(tick, [this] { gameTimeManager(); });
    fever = every(1, [this] { feverTimeManager(); });
    showQuestion(1);
}

// --- questions --------------------------------------------------------------------------------------------

static void getQuizSprite(Node* parent, Point at, Point anchor, const Quiz::Option& option) {
    Node* picture = nullptr;
    Place place{.at = at - Point{0, 40}, .anchor = anchor};
    if (option.kind == Quiz::Option::Monster) {
        picture = plainMonster(*Monster::createWithMonsterNo(option.no));
        place.scale = 0.8f;
    } else if (Dragon* dragon = Dragon::getDragon(option.no)) {
        if (option.kind == Quiz::Option::Effect) {
            picture = Sprite::frame(getEffectUrl(*dragon) + "/adv_action1");
            place.at.y = at.y - 35;
            place.scale = 0.4f;
        } else {
            dragon->setLevel(30);  // as an adult
            DragonSpine* figure = getDragonSpine(*dragon);
            if (figure) figure->play(0, "att", false);
            picture = figure;
            place.scale = 0.6f;
        }
    }
    if (picture) picture->setCascadeOpacity(true);
    parent->add(picture, place);
}

void TempleGameLayer::showQuestion(int kind) {
    // In the third fever they are seen by who has the scroll only: the pictures tell enough.
    static constexpr int guessed[] = {1, 3, 4, 5, 7, 9};
    constexpr int lastFever = 3;
    Quiz::Question question = Quiz::onLoadQuiz(kind);
    questionLabel->setText(question.text);
    questionLabel->setVisible(game.getLevel() != lastFever || items[QuizGame::Scroll] ||
                              !std::ranges::count(guessed, kind));
    std::array<size_t, 3> order{0, 1, 2};
    for (size_t i = 2; i > 0; --i)
        std::swap(order[i], order[static_cast<size_t>(randomInt(0, static_cast<int>(i)))]);
    answers = add(Node::create(), {.at = {0, 0}});
    Menu* menu = answers->add(Menu::of(), {.at = {0, 0}, .z = 1});
    Point at{150, 240};
    for (size_t i : order) {
        getQuizSprite(answers, at, {0.5f, 0.5f}, question.options[i]);
        MenuItem* area = MenuItem::area({150, 150});
        area->setOnTap([this, isRight = i == 0](MenuItem* tapped) { onClickAnswer(tapped, isRight); });
        menu->add(area, {.at = at - Point{0, 30}, .tag = static_cast<int>(i) + 1});
        at.x += 200;
    }
    isLocked = false;
}

void TempleGameLayer::onClickAnswer(MenuItem* answer, bool isRight) {
    if (isLocked) return;
    isLocked = true;
    answer->add(Sprite::frame(isRight ? "darov/o" : "darov/x"), {.at = answer->getContentSize().middle()});
    int before = game.getLevel();
    game.answer(isRight);
    scoreLabel->setText(Util::withCommas(game.getScore()));
    showFever(before, isRight ? 0.2 : 0);
    if (game.getLevel() == 0) feverLabel->setText("");
    if (game.getLevel() > before) {
        cancel(fever);
        fever = every(1, [this] { feverTimeManager(); });
    }
    once(0.7, [this] { onNextQuestion(); });
}

void TempleGameLayer::onNextQuestion() {
    if (timeLeft <= 0) return;
    answers->remove();
    showQuestion(randomInt(1, Quiz::kinds - 1));
}

// --- the fever --------------------------------------------------------------------------------------------

// The bars lie over each other: those of the levels below stay full.
void TempleGameLayer::showFever(int before, double duration) {
    for (int i = 0; i < QuizGame::highest; ++i) {
        ProgressBar* bar = feverBars[static_cast<size_t>(i)];
        int level = game.getLevel(), to = i < level ? 100 : i == level ? game.getGauge() : 0;
        if (i > std::max(before, level)) continue;
        bar->stopActions();
        bar->run(progressTo(duration, bar->getPercentage(), static_cast<float>(to)));
    }
}

void TempleGameLayer::feverTimeManager() {
    static constexpr const char* names[] = {"", "FEVER", "SUPER FEVER", "ULTRA FEVER"};
    int before = game.getLevel();
    if (before < std::ssize(names)) feverLabel->setText(names[before]);
    if (game.passSecond()) return;
    cancel(fever);
    feverLabel->setText("");
    setFeverLine(false);
    for (const auto& bar : feverBars) {
        bar->stopActions();
        bar->run(progressTo(0.2, bar->getPercentage(), 0));
    }
}

void TempleGameLayer::setFeverLine(bool on) {
    feverLine->stopActions();
    feverLine->setVisible(on);
    if (on) feverLine->run(blink(0.4, 2));
}

// --- the end ----------------------------------------------------------------------------------------------

void TempleGameLayer::gameTimeManager() {
    timeLabel->setText(format("%.0f", std::ceil(std::max(timeLeft, 0.0))));
    timeLeft -= tick;
    if (timeLeft <= 0) return onGameEnd();
    auto percent = [this](double left) { return static_cast<float>(left / seconds * 100); };
    timeBar->run(progressTo(tick, percent(timeLeft + tick), percent(timeLeft)));
    setFeverLine(game.getLevel() > 0);
}

void TempleGameLayer::onGameEnd() {
    isLocked = true;
    cancel(clock);
    cancel(fever);
    setFeverLine(false);
    timeLabel->setText("0");
    feverLabel->setText("");
    add(Sprite::frame("darov/gameover"), {.at = board.middle(), .z = 5})
        ->run(sequence(blink(1, 2), ::show(), wait(0.5), call([this] { onSaveData(); })));
}

void TempleGameLayer::onSaveData() {
    auto failed = [this] {
        askAgain(
            this, [this] { onSaveData(); }, [this] { hide(); });
    };
    request(this, "temple/temple_updateUserRank.php", {{"rankPoint", std::to_string(game.getScore())}},
            [this](const Reply& reply) { onReceiveData(reply); }, {.failed = failed, .says = false});
}

void TempleGameLayer::onReceiveData(const Reply& reply) {
    constexpr int refused = -1, doubted = -2;
    auto close = whileAlive(this, [this] { hide(); });
    int points = reply.integer("point", refused);
    if (points == refused) return notice("networkError4", close);
    if (points == doubted) return notice("mini_pointError", close);
    noticeText(text("mini_gameTotalText", text("mini_gameover"), text("mini_resultPoint", game.getScore())),
               close);
}
