#include "Classes/Common/Items/ChestDraw.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/Request.h"
#include "engine/draw/skeleton.h"

#include <array>

static const Window window{
    "ChestDraw", [](int victory) { return ChestDraw::create(static_cast<Chests::Victory>(victory), {}); }};

static constexpr float ground = 165, prizeY = 325, wordsY = 180;
static constexpr std::array<float, 3> places{180, 400, 620};

static ChestPrize prizeOf(const Exchange::End& end) {
    return {static_cast<ChestPrize::Kind>(end.asked.integer("type")), end.asked.integer("amount")};
}

// The device draws, and the server writes down what it was.
static const Exchange prizes{
    "chest",
    {.path = "tower/updateReward.php",
     .receive = [](Exchange::End& end) { return end.gain = prizeOf(end).gain(), true; },
     .words =
         [](const Exchange::End& end) {
             std::string rubies = end.gain.empty() ? "\n" + prizeOf(end).name() : "";
             return text("arrivedLate") + rubies;
         }}};

static Params report(const ChestPrize& prize) {
    return {{"amount", std::to_string(prize.value)}, {"type", std::to_string(prize.kind)}};
}

bool ChestDraw::init(Chests::Victory victory, std::function<void()> toDo) {
    if (!setUp(PopupType::None)) return false;
    then = std::move(toDo);
    rules = &ChestRules::of(victory);
    chests = Chests::fill(victory);
    Reason reason(rules->reason);
    if (!prizes.promise(report(chests.won))) {  // the phone has no room for it
        once(0, [this] { hide(), notice("systemError", then); });
        return true;
    }
    float middle = width() / 2;
    add(Sprite::frame("language/tower_reward"), {.at = {middle, 470}, .anchor = {0.5f, 1}});
    words = add(fitted(text(rules->words), {.size = 20}, 760), {.at = {middle, 402}});
    exit = addExit("common/exit_3", {765, 445}, [this] {
        hide();
        if (then) then();
    });
    second = add(Node::create());
    second->add(fitted(text("bonusExplain"), {.size = 20, .color = {52, 221, 255}}, 760),
                {.at = {middle, 100}});
    second->add(Menu::of(button(
                    "retry", [this] { offerSecond(); }, ButtonColor::Style5)),
                {.at = {middle, 50}});
    addChests();
    allowExit(false);
    return true;
}

void ChestDraw::allowExit(bool on) {
    exit->setVisible(on);
    setBackKeyEnabled(on);
}

void ChestDraw::addChests() {
    second->setVisible(false);
    if (row) row->remove();
    row = add(Node::create());
    Menu* menu = row->add(Menu::of());
    for (int i = 0; i < std::ssize(places); ++i) {
        Point at{places[static_cast<size_t>(i)], ground};
        std::string figure = rules->figure;
        if (Skeleton* chest =
                row->add(Skeleton::create(figure + ".json", figure + ".atlas"), {.at = at, .tag = 100 + i})) {
            chest->play(0, "action1", false);
            chest->queue(0, "action2", true);
        }
        menu->add(MenuItem::area({170, 170}, [this, i] { openChest(i); }), {.at = at + Point{0, 75}});
    }
    menu->setTag(200);
}

// Behind a flash of light.
static void flash(Node* on, std::function<void()> change) {
    ColorLayer* light = on->add(ColorLayer::create(white), {.z = 1, .opacity = 0});
    light->run(sequence(fadeIn(0.5), wait(0.5), call(std::move(change)), fadeOut(1), removeSelf()));
}

void ChestDraw::openChest(int chest) {
    allowExit(false);  // who left now would leave the reward here
    row->child<Menu>(200)->setEnabled(false);
    if (auto* figure = row->child<Skeleton>(100 + chest)) figure->play(0, "action3", false);
    flash(this, [this, chest] { drawFirst(chest); });
}

// After a lost answer another tap asks again. Who leaves instead gets it all the same.
void ChestDraw::drawFirst(int chest) {
    auto drawn = [this, chest](const Exchange::End& end) {
        if (end.answer == Exchange::Done) return revealFirst(chest);
        addChests();
        allowExit(true);
    };
    if (!prizes.resume(this, drawn)) drawn({});
}

static Sprite* pictureOf(const ChestPrize& prize) {
    if (prize.kind == ChestPrize::Egg) return getThumbnailSprite(*Dragon::getDragon(prize.value));
    return Sprite::frame(prize.kind == ChestPrize::Rubies ? "item/medium/414" : "item/medium/401");
}

void ChestDraw::addPrize(const ChestPrize& prize, float x, bool isWon) {
    if (isWon)
        row->add(Sprite::frame("skypalace/reward_effect"), {.at = {x, prizeY - 20}})
            ->run(forever(rotateBy(2, 90)));
    Sprite* picture = row->add(pictureOf(prize), {.at = {x, prizeY - 20}, .opacity = isWon ? 255 : 150});
    Label* words = fitted(prize.name(), {.size = 20}, 200);
    Size size{words->width() * words->getScale() + 16, words->height() + 10};
    row->add(NineSlice::frame("scale9/quickitem_bg", {14, 14, 6, 6}, size), {.at = {x, wordsY}});
    row->add(words, {.at = {x, wordsY}});
    if (!isWon || !picture) return;
    picture->run(blink(1, 2));
    picture->run(forever(moveBy(0.8, {0, 20}), moveBy(0.8, {0, -20})));
}

void ChestDraw::revealFirst(int chest) {
    row->removeChildren();
    words->setText(text("chestTaken"));
    addPrize(chests.won, places[static_cast<size_t>(chest)], true);
    size_t other = 0;
    for (int i = 0; i < std::ssize(places); ++i)
        if (i != chest) addPrize(chests.others[other++], places[static_cast<size_t>(i)], false);
    second->setVisible(true);
    allowExit(true);
}

// --- once more --------------------------------------------------------------------------------------------

void ChestDraw::offerSecond() {
    if (UserStatus::getCash() < Chests::secondPrice) return askForGemShop(text("pickAgainNoDia"));
    ask(text("pickAgain"), whileAlive(this, [this] { drawSecond(); }));
}

void ChestDraw::drawSecond() {
    ChestPrize prize = chests.second();
    Reason reason(rules->secondReason);
    prizes.begin(this, {.price = {{Reward::Diamonds, 0, Chests::secondPrice}}, .form = report(prize)},
                 [this, prize](const Exchange::End& end) {
                     if (end.answer == Exchange::Done) revealSecond(prize);
                     else second->setVisible(end.answer == Exchange::Off);
                 });
}

void ChestDraw::revealSecond(const ChestPrize& prize) {
    second->setVisible(false);
    allowExit(false);
    flash(this, [this, prize] {
        row->removeChildren();
        addPrize(prize, width() / 2, true);
        allowExit(true);
    });
}
