#include "Classes/Common/Story/StoryPlayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Buttons.h"
#include "Classes/Common/Screens.h"
#include "engine/scene/scene.h"

#include <algorithm>
#include <utility>

bool StoryPlayer::init(Moments toTell, int fromMark) {
    if (!Layer::init()) return false;
    auto left = std::ranges::find(toTell, fromMark, &Moment::mark);
    bool isInMidst = fromMark && left != toTell.end();
    moments.assign(isInMidst ? left + 1 : toTell.begin(), toTell.end());
    scene = add(Layer::create());
    scene->setScale(1.04f);  // its edges stay out of sight when it shakes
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
    if (moments.empty()) return remove();
    Moment moment = std::move(moments.front());
    moments.pop_front();
    moment(*this);
}

void StoryPlayer::rest(double seconds) {
    openStage();
    once(seconds, [this] { onceInFront(this, stage, [this] { goOn(); }); });
}

void StoryPlayer::insert(Moments toTell) {
    moments.insert(moments.begin(), std::make_move_iterator(toTell.begin()),
                   std::make_move_iterator(toTell.end()));
}

void StoryPlayer::skip() {
    isSkippable = isTapLocked = false;
    stopActions();
    cancelTimers();
    clear();
    if (!moments.empty()) moments.erase(moments.begin(), moments.end() - 1);
    goOn();
}

Layer* StoryPlayer::openStage() {
    closeStage();
    stage = getParent()->add(Layer::create(), {.z = getZ()});
    stage->setModal(true);
    if (isSkippable)
        stage->add(Menu::of(MenuItemCustom::create("tutorial/skip", [this] { skip(); })),
                   {.at = {width() - 70, height() - 30}});
    return stage;
}

void StoryPlayer::closeStage() {
    if (stage) std::exchange(stage, {})->remove();
}

bool tellOver(Layer* hub, std::string_view story) {
    return hub->add(Screens::createPiece(story, hub), {.z = StoryPlayer::z});
}

// --- the scene --------------------------------------------------------------------------------------------

Node* StoryPlayer::show(const std::string& name, Node* picture, const Place& place) {
    hide(name);
    if (picture) pictures[name] = scene->add(picture, place);
    return picture;
}

Node* StoryPlayer::find(const std::string& name) const {
    auto found = pictures.find(name);
    return found == pictures.end() ? nullptr : found->second.get();
}

void StoryPlayer::hide(const std::string& name, double seconds) {
    auto picture = pictures.extract(name);
    if (picture.empty()) return;
    if (seconds > 0) picture.mapped()->run(sequence(fadeOut(seconds), removeSelf()));
    else picture.mapped()->remove();
}

void StoryPlayer::clear() {
    pictures.clear();
    scene->removeChildren();
}

Node* StoryPlayer::whole() const { return pictures.empty() ? getParent() : scene.get(); }

// --- speech -----------------------------------------------------------------------------------------------

void StoryPlayer::say(std::vector<SpeechLine> toSay) {
    lines = std::move(toSay);
    line = 0;
    showLine();
}

void StoryPlayer::showLine() {
    if (line == lines.size()) return goOn();
    Layer* screen = openStage();
    if (pictures.empty()) screen->add(ColorLayer::create({0, 0, 0, 90}), {.z = -2});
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
