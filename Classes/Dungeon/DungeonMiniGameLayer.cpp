#include "Classes/Dungeon/DungeonMiniGameLayer.h"

#include "Classes/Common/Screens.h"
#include "Classes/Dungeon/DungeonUnderCastleManager.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "engine/base/random.h"

static const Window window{"DungeonMiniGameLayer", [] { return DungeonMiniGameLayer::create(); }};

static constexpr int mostPerfects = 5;

bool DungeonMiniGameLayer::init() {
    constexpr Size size{560, 340};
    const Point middle = size.middle();
    if (!setUp(PopupType::None, size)) return false;
    add(Sprite::frame("dungeon/under_dungeon/minigame_bg"), {.at = middle, .z = -1});
    bar = add(Sprite::frame("dungeon/under_dungeon/minigame_bar_bg"), {.at = middle + Point{0, 35}});
    marks = bar->add(Node::create(), {.at = {0, 0}});
    arrow = bar->add(Sprite::frame("dungeon/under_dungeon/minigame_arrow"), {.anchor = {0.5f, 0}, .z = 1});
    Sprite* field =
        add(Sprite::frame("dungeon/under_dungeon/minigame_txt_bg"), {.at = middle - Point{0, 40}});
    message = field->add(Label::create(text("miniGameStart"), {.size = 15, .bold = true, .color = black}),
                         {.at = field->getContentSize().middle()});
    stop = button(
        "stop", [this] { stopGame(); }, ButtonColor::Style4);
    close = button("ok", [this] { hide(); });
    for (const auto& item : {stop, close})
        add(Menu::of(), {.at = {0, 0}})->add(item.get(), {.at = {middle.x, 60}, .anchor = {0.5f, 0}});
    close->setVisible(false);
    startGame();
    return true;
}

// A zone in each third of the bar. The one in the middle heals.
void DungeonMiniGameLayer::startGame() {
    static constexpr Kind sides[][2] = {{Attack, Defence}, {Defence, Gold}, {Gold, Attack}};
    static constexpr const char* icons[] = {
        "dungeon/under_dungeon/icon_atk_up", "dungeon/under_dungeon/icon_def_up",
        "dungeon/under_dungeon/icon_gold_up", "dungeon/under_dungeon/icon_hp_up"};
    const auto& [left, right] = sides[randomInt(0, 2)];
    marks->removeChildren();
    for (size_t i = 0; i < zones.size(); ++i) {
        Zone& zone = zones[i];
        Sprite* mark = Sprite::frame("dungeon/under_dungeon/minigame_gauge");
        float third = bar->width() / 3;
        int room = static_cast<int>(third - mark->width());
        zone = {third * static_cast<float>(i) + static_cast<float>(randomInt(0, room - 1)), mark->width(),
                i == 0   ? left
                : i == 1 ? Life
                         : right};
        marks->add(mark, {.at = {zone.x, bar->height() / 2}, .anchor = {0, 0.5f}});
        mark->add(Sprite::frame(icons[zone.kind]), {.at = {mark->width() / 2, -2}, .anchor = {0.5f, 1}});
    }
    double seconds = 2 - 0.4 * perfects;
    Point start{0, bar->height() + 2};
    arrow->setPosition(start);
    arrow->run(forever(moveBy(seconds, {bar->width(), 0}), moveBy(seconds, {-bar->width(), 0})));
    stop->setVisible(true);
    setCloser(stop);
}

DungeonMiniGameLayer::Result DungeonMiniGameLayer::judge(float at, float zone, float width) {
    float in = at - zone;
    if (in < 0 || in > width) return Miss;
    return in > width / 4 && in < width * 3 / 4 ? Perfect : Great;
}

void DungeonMiniGameLayer::stopGame() {
    stop->setVisible(false);
    arrow->stopActions();
    for (const Zone& zone : zones) {
        Result result = judge(arrow->getPosition().x, zone.x, zone.width);
        if (result == Miss) continue;
        return showResult(result, reward(zone.kind, result));
    }
    showResult(Miss, text("miniGameMsg6"));
}

// Gives the words for it.
std::string DungeonMiniGameLayer::reward(Kind kind, Result result) {
    static constexpr RunBuf bufs[] = {RunBuf::Attack, RunBuf::Defence, RunBuf::Gold};
    static constexpr const char* greats[] = {"miniGameMsg4", "miniGameMsg5", "miniGameMsg2", "miniGameMsg3"};
    static constexpr const char* perfectOnes[] = {"miniGameMsg14", "miniGameMsg15", "miniGameMsg12",
                                                  "miniGameMsg13"};
    int percent = kind == Life ? 10 + 5 * lifeBonus : kind == Gold ? 10 : 5;
    if (kind == Life) DungeonUnderCastleManager::heal(percent);
    else updateBuf(bufs[kind]);
    bool hasTurns = kind == Attack || kind == Defence;
    int turns = getBufTurn();
    if (result == Great) return hasTurns ? text(greats[kind], percent, turns) : text(greats[kind], percent);
    ++perfects;
    if (kind == Life) ++lifeBonus;
    return hasTurns ? text(perfectOnes[kind], perfects, percent, turns)
                    : text(perfectOnes[kind], perfects, percent);
}

void DungeonMiniGameLayer::showResult(Result result, const std::string& gain) {
    static constexpr const char* words[] = {"dungeon/under_dungeon/text_miss",
                                            "dungeon/under_dungeon/text_great",
                                            "dungeon/under_dungeon/text_perfect"};
    static constexpr const char* sounds[] = {"minigamemiss.mp3", "minigamegreat.mp3", "minigameperfect.mp3"};
    SoundManager::getInstance()->playEffect(sounds[result]);
    bool goesOn = result == Perfect && perfects < mostPerfects;
    auto next = [=, this] {
        message->setText(gain);
        if (goesOn) return startGame();
        close->setVisible(true);
        setCloser(close);
    };
    add(Sprite::frame(words[result]), {.at = getContentSize().middle(), .z = 2, .scale = 0.01f})
        ->run(sequence(scaleTo(0.1, 2.1f), scaleTo(0.1, 0.98f), scaleTo(0.1, 1), wait(1), call(next),
                       removeSelf()));
}
