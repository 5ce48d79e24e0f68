#include "Classes/Colosseum/CapsuleWarResultLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Pictures/RewardPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

// Teams of the first dragons of the catalogue.
static CapsuleWarEnd sample(bool won) {
    CapsuleWarEnd end{.room = 1, .won = won};
    for (int i = 0; i < capsulewar::teamSize; ++i) {
        CapsuleWarPlayer player{.number = i, .userNo = i ? -i : GameManager::getInstance()->getUserNo()};
        player.dragon = Dragon::getDragon(i + 1);
        if (!player.dragon) player.dragon = Dragon::create();
        player.dragon->setUserName(player.dragon->getName());
        player.damage = 900 - 70 * i;
        player.isOut = i != 0;
        end.winners.push_back(player);
    }
    return end;
}
static const Window window{"CapsuleWarResultLayer",
                           [](int won) { return CapsuleWarResultLayer::create(sample(won == 0)); }};

bool CapsuleWarResultLayer::init(CapsuleWarEnd its) {
    if (!setUp(PopupType::None)) return false;
    setBackKeyEnabled(false);
    end = std::move(its);
    std::ranges::stable_sort(end.winners, std::greater(), &CapsuleWarPlayer::damage);
    int user = GameManager::getInstance()->getUserNo();
    auto own = std::ranges::find(end.winners, user, &CapsuleWarPlayer::userNo);
    if (end.won && own != end.winners.end())
        points = capsulewar::pointsOf(static_cast<int>(own - end.winners.begin()));
    add(ColorLayer::create({0, 0, 0, 170}), {.at = {0, 0}});
    SoundManager::getInstance()->playBackgroundMusic(end.won ? "win_cap.mp3" : "lose_cap.mp3", false);
    showResultPopup();
    return true;
}

void CapsuleWarResultLayer::goBack() { Screens::open("CapsuleWarLobbyScene", fade(0.3)); }

// --- who was how good -------------------------------------------------------------------------------------

void CapsuleWarResultLayer::showResultPopup() {
    bool hasBest = std::ranges::count(end.winners, false, &CapsuleWarPlayer::isOut) == 1;
    constexpr Rect below{0, 115, 5, 2};  // the title's part
    panel = add(NineSlice::frame("capsule/popup_rank_bg", below), {.at = getContentSize().middle()});
    Size size{panel->width(), height() - (hasBest ? 40 : 100)};
    panel->setContentSize(size);
    float middle = size.width / 2;
    panel->add(Sprite::frame(end.won ? "language/popup_win" : "language/popup_lose"),
               {.at = {middle, size.height - 20}, .anchor = {0.5f, 1}});
    panel->add(fitted(text(end.won ? "multiFight_result_win" : "multiFight_result_lose"),
                      {.size = 23, .bold = true, .color = black}, size.width - 40),
               {.at = {middle, size.height - (hasBest ? 83 : 87)}, .anchor = {0.5f, 1}});
    Node* box = panel->add(Sprite::frame("capsule/popup_ranking"),
                           {.at = {middle, size.height / 2 - (hasBest ? 50 : 30)}});
    addRanking(box);
    if (hasBest) addBest(box, *std::ranges::find(end.winners, false, &CapsuleWarPlayer::isOut));
    auto next = [this] {
        if (end.won && !capsulewar::hasPrizes(end.room)) return selectRewardItem();
        panel->remove();
        saveResult();
    };
    panel->add(Menu::of(button(end.won ? "raidBtn3" : "ok", next, ButtonColor::Style5)),
               {.at = {middle, 38}});
}

void CapsuleWarResultLayer::addRanking(Node* box) {
    constexpr int rows = 5;
    float half = box->width() / 2, top = box->height() / 2 + 40;
    for (int column = 0; column < 2; ++column) {
        float left = half * static_cast<float>(column);
        box->add(Sprite::frame(format("language/rank_number%d", column + 1)),
                 {.at = {left + 10, top - 60}, .anchor = {0, 0.5f}, .z = 1});
        box->add(Sprite::frame("language/popup_ranking_point"),
                 {.at = {left + half - 10, top + 20}, .anchor = {1, 0}});
    }
    for (int place = 0; place < std::min<int>(capsulewar::teamSize, std::ssize(end.winners)); ++place) {
        const CapsuleWarPlayer& player = end.winners[static_cast<size_t>(place)];
        float left = half * static_cast<float>(place / rows), y = top - 30 * static_cast<float>(place % rows);
        if (player.userNo == GameManager::getInstance()->getUserNo())
            box->add(Sprite::frame("capsule/popup_ranking_br"), {.at = {left + 5, y}, .anchor = {0, 0.5f}});
        box->add(getRankImg(player.dragon->getPoint(), player.dragon->getRank()),
                 {.at = {left + 60, y}, .anchor = {0, 0.5f}});
        box->add(fitted(player.dragon->getUserName(), {.size = 18}, 92),
                 {.at = {left + 105, y}, .anchor = {0, 0.5f}});
        box->add(Label::create(Util::withCommas(capsulewar::pointsOf(place)), {.size = 18}),
                 {.at = {left + half - 15, y}, .anchor = {1, 0.5f}});
    }
}

// The only one left standing.
void CapsuleWarResultLayer::addBest(Node* on, const CapsuleWarPlayer& best) {
    isBest = end.won && best.userNo == GameManager::getInstance()->getUserNo();
    Sprite* box = on->add(Sprite::frame("capsule/popup_ranking_mvp"),
                          {.at = {on->width() / 2, on->height() - 4}, .anchor = {0.5f, 0}});
    float y = box->height() / 2;
    box->add(Sprite::frame("language/popup_mvp"), {.at = {28, box->height() - 13}, .anchor = {0, 1}});
    Node* badge = box->add(getRankImg(best.dragon->getPoint(), best.dragon->getRank()),
                           {.at = {130, y}, .anchor = {0, 0.5f}});
    box->add(fitted(best.dragon->getUserName(), {}, 140),
             {.at = {135 + badge->width(), y}, .anchor = {0, 0.5f}});
    box->add(Label::create(Util::withCommas(best.damage) + " P"),
             {.at = {box->width() - 110, y}, .anchor = {1, 0.5f}});
    box->add(Sprite::frame("shop/icon_dia2"), {.at = {box->width() - 50, y}, .anchor = {1, 0.5f}});
    box->add(Label::create("x 5"), {.at = {box->width() - 45, y}, .anchor = {0, 0.5f}});
}

// --- the reward -------------------------------------------------------------------------------------------

static Point capsuleAt(int index) { return {180 + 220 * static_cast<float>(index), 25}; }

void CapsuleWarResultLayer::selectRewardItem() {
    panel->remove();
    Sprite* title =
        add(Sprite::frame("language/reward"), {.at = {width() / 2, height() - 40}, .anchor = {0.5f, 1}});
    Node* box = add(NineSlice::frame("capsule/reward_bg", {16, 16, 12, 12}, {0.75f * width(), 70}),
                    {.at = {width() / 2, title->getBoundingBox().y - 50}});
    std::string question = text("multiFight_reward", UserStatus::gainOf(capsulewar::goldFor(points)), points);
    words = box->add(fitted(question, {.color = black}, box->width() - 30),
                     {.at = box->getContentSize().middle()});
    buttons = add(Menu::of(), {.at = {0, 0}});
    for (int i = 0; i < 3; ++i) {
        Point at = capsuleAt(i);
        if (auto capsule = Skeleton::create("capsule/reward.json", "capsule/reward.atlas")) {
            capsules.push_back(add(capsule, {.at = at}));
            capsule->play(0, "normal", true);
        }
        buttons->add(MenuItem::area({180, 190}, [this, i] { onClickCapsuleBtn(i); }),
                     {.at = at + Point{0, 80}});
    }
}

void CapsuleWarResultLayer::onClickCapsuleBtn(int picked) {
    buttons->setEnabled(false);
    SoundManager::getInstance()->playEffect("reward_cap.mp3");
    for (int i = 0; auto& capsule : capsules)
        if (i++ == picked) capsule->play(0, "click", false);
    once(2.8, [this, picked] { showItems(picked); });
}

void CapsuleWarResultLayer::showItems(int picked) {
    std::array<Reward, 3> prizes = capsulewar::drawPrizes();
    if (!capsulewar::settle(end.room, points, isBest, prizes.at(static_cast<size_t>(picked))))
        return notice("systemError", whileAlive(this, [this] { goBack(); }));
    SoundManager::getInstance()->playEffect("reward2_cap.mp3");
    words->setText(text("chestTaken"));
    for (int i = 0; const Reward& prize : prizes) {
        bool isPicked = i == picked;
        Point at = capsuleAt(i) + Point{0, isPicked ? 60.0f : 80};
        if (!isPicked && i < std::ssize(capsules)) capsules[static_cast<size_t>(i)]->play(0, "open", false);
        ++i;
        Sprite* picture = add(pictureOf(prize), {.at = at, .anchor = {0.5f, 0}, .z = 2});
        if (!picture || !isPicked) continue;
        picture->setScale(1.3f);
        picture->run(sequence(blink(1, 2), call([picture] {
                                  picture->run(forever(moveBy(0.8, {0, 20}), moveBy(0.8, {0, -20})));
                              })));
        add(fitted(prize.name(), {.bold = true, .outline = 2}, 220), {.at = at - Point{0, 10}, .z = 2});
    }
    saveResult();
}

// The server forgets the war once it hears of its end, now or later: nobody waits for that.
static const Exchange ending{
    "capsule war's end", {.path = "colosseum/multiple_result_check.php", .receive = [](Exchange::End& end) {
                              return capsulewar::forget(end.asked.integer("r_no"));
                          }}};

void CapsuleWarResultLayer::saveResult() {
    ending.begin(nullptr,
                 {.form = {{"r_no", std::to_string(end.room)},
                           {"win", end.won ? "1" : "0"},
                           {"point", std::to_string(points)}}},
                 {});
    if (!end.won) return goBack();
    addButtons(button("ok", [this] { goBack(); }));
    setBackKeyEnabled(true);
}
