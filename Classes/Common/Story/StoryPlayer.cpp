#include "Classes/Common/Story/StoryPlayer.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "engine/scene/scene.h"
#include "engine/ui/menu.h"

#include <utility>

bool StoryPlayer::init(Moments toTell) {
    if (!Layer::init()) return false;
    moments = std::move(toTell);
    return true;
}

void StoryPlayer::onEnter() {
    setModal(true);
    if (isWaiting) goOn();
}

void StoryPlayer::onLeave() {
    if (!getParent()) closeStage();
}

void StoryPlayer::goOn() {
    closeStage();
    isWaiting = getScene() != Director::get().running();
    if (isWaiting) return;
    if (next == moments.size()) return remove();
    moments[next++](*this);
}

Layer* StoryPlayer::openStage() {
    constexpr int inFront = 9999;
    closeStage();
    stage = getParent()->add(Layer::create(), {.z = inFront});
    stage->setModal(true);
    return stage;
}

void StoryPlayer::closeStage() {
    if (stage) std::exchange(stage, {})->remove();
}

// --- speech -----------------------------------------------------------------------------------------------

void StoryPlayer::say(std::vector<SpeechLine> toSay) {
    lines = std::move(toSay);
    line = 0;
    showLine();
}

void StoryPlayer::showLine() {
    if (line == lines.size()) return goOn();
    Layer* screen = openStage();
    screen->add(ColorLayer::create({0, 0, 0, 90}), {.z = -2});
    speech = screen->add(SpeechPopup::create(lines[line++]));
    screen->add(Menu::of(MenuItem::area(screen->getContentSize(), [this] { onClickScreen(); })),
                {.at = screen->getContentSize().middle(), .z = -1});
}

void StoryPlayer::onClickScreen() {
    if (isTapLocked) return;
    isTapLocked = true;
    once(0.5, [this] { isTapLocked = false; });
    if (speech->isTyping()) speech->showAllText();
    else showLine();
}

// --- moments ----------------------------------------------------------------------------------------------

StoryPlayer::Moment says(std::string keys, std::vector<Saying> sayings) {
    return [keys = std::move(keys), sayings = std::move(sayings)](StoryPlayer& story) {
        const std::string& player = GameManager::getInstance()->getUserNick();
        std::vector<SpeechLine> lines;
        for (auto [speaker, number] : sayings)
            lines.push_back({speaker, text(keys + std::to_string(number), player)});
        story.say(std::move(lines));
    };
}

StoryPlayer::Moment says(std::string keys, int first, std::vector<int> speakers) {
    std::vector<Saying> lines;
    for (int speaker : speakers) lines.push_back({speaker, first++});
    return says(std::move(keys), std::move(lines));
}

StoryPlayer::Moment then(std::function<void()> action) {
    return [action = std::move(action)](StoryPlayer& story) {
        action();
        story.goOn();
    };
}
