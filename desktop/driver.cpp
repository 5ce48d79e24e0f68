#include "desktop/driver.h"

#include "Classes/Common/Popup.h"
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Intro/Intro.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "desktop/look.h"
#include "desktop/player.h"
#include "engine/base/clock.h"
#include "engine/base/post.h"
#include "engine/base/random.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"
#include "engine/ui/keyboard.h"
#include "engine/ui/menu.h"
#include "engine/ui/scrollview.h"
#include "server/server.h"

#include <chrono>
#include <climits>
#include <optional>
#include <png.h>
#include <thread>

static constexpr double startTime = 1400000000;  // 13 May 2014
static constexpr double moment = 0.05;

// Runs at the start of each frame: the server has the game's time, and its answers take none of it.
static void keepInStep() {
    using namespace std::chrono;
    server::setTime(Clock::now());
    auto limit = steady_clock::now() + seconds(30);
    while (Errand::count() > server::held() && steady_clock::now() < limit)
        std::this_thread::sleep_for(microseconds(200));
    post(keepInStep);
}

Driver::Driver() { server::setEvent("war", "0"); }

void Driver::start(Device device, Where where) {
    if (device.server.empty()) {
        if (!server::start(device.folder + "/server")) fail("the server doesn't start", where);
        device.server = server::address();
    }
    if (!device.window) {
        if (!Clock::isStepped()) Clock::set(startTime);
        seedRandom(1);
        server::seed(1);
        post(keepInStep);
    }
    if (!phone::start(device)) fail("the game doesn't start", where);
}

void Driver::signIn(Where where) {
    if (!waitFor(db::isOpen)) fail("the player's file doesn't open", where);
    GameManager* game = GameManager::getInstance();
    if (game->getUserNo() > 0) return;
    auto isReady = [] { return Director::get().running()->firstChild()->child(Intro::tapPrompt); };
    if (!waitFor(isReady)) fail("the title doesn't get ready", where);  // it has stored the sample world then
    if (!DBManager::getInstance() || !DBManager::setUserNoAndUserID(1, "Mina"))
        fail("no player's file", where);
    game->setUserNo(1);
    game->setUserNick("Mina");
}

void Driver::giveDragon(int species, int level, int capsule, Where where) {
    signIn(where);
    if (!player::own(species, level, capsule)) fail("there is no such dragon", where);
}

void Driver::becomeExperienced(Where where) {
    signIn(where);
    if (!player::becomeExperienced()) fail("the player can't be made", where);
}

// --- time -------------------------------------------------------------------------------------------------

void Driver::advance(double seconds) {
    if (Clock::isStepped()) return phone::frames(seconds);
    for (double end = Clock::now() + seconds; Clock::now() < end;) phone::frame();
}

bool Driver::waitFor(const std::function<bool()>& test) {
    for (double waited = 0; waited < patience; waited += moment) {
        if (test()) return true;
        advance(moment);
    }
    // What others say in the chat takes the machine's time, not the game's: ten seconds, if it is busy.
    for (int i = 0; i < 2000 && !test(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        advance(1.0 / 60);
    }
    return test();
}

static bool isAtRest(const Node& node) {
    auto& kids = node.children();
    return !node.isComingToAnEnd() &&
           std::all_of(kids.begin(), kids.end(), [](auto& kid) { return isAtRest(*kid); });
}

void Driver::settle(double limit) {
    Director& director = Director::get();
    for (double waited = 0; waited < limit; waited += moment) {
        advance(moment);
        if (!director.isChanging() && Errand::count() == 0 && isAtRest(*director.running())) return;
    }
}

// --- finding what is named --------------------------------------------------------------------------------

// Something to be seen, with the part of the screen that it takes.
struct Thing {
    const Node* node;
    Rect seen;
};

// Not below an open window, nor in one that closes.
static bool listens(const Layer* layer) {
    auto order = Director::get().touchOrder();
    return std::count(order.begin(), order.end(), layer) > 0;
}

static bool takesTap(const MenuItem& item, Point at) {
    auto menu = look::above<Menu>(item);
    return menu && menu->isEnabled() && item.isEnabled() && isTouchable(item, at) && listens(menu);
}

static bool isUnderHotSpot(Point at) {
    bool found = false;
    look::each([&](const Node& node, Rect) {
        auto item = dynamic_cast<const MenuItem*>(&node);
        found = found || (item && takesTap(*item, at));
    });
    return found;
}

// Where to tap a thing so that something takes it: its button, or whatever listens to touches there. A text
// below an open window has nothing of the kind.
static std::optional<Point> placeToTap(const Thing& thing) {
    Scene* scene = Director::get().running();
    if (Director::get().isChanging() || scene->children().back()->getZ() == INT_MAX) return {};  // busy
    auto window = look::above<Popup>(*thing.node);
    if (window && window->getScale() != 1 && window->isRunningActions()) return {};  // still opens
    Point at = thing.seen.middle();
    auto button = dynamic_cast<const MenuItem*>(thing.node);
    if (!button) button = look::above<MenuItem>(*thing.node);
    if (!button) {
        for (const Node* node = thing.node; node; node = node->getParent())
            if (auto layer = dynamic_cast<const Layer*>(node); layer && listens(layer)) return at;
        return isUnderHotSpot(at) ? std::optional(at) : std::nullopt;
    }
    for (Point place : {at, button->toScreen(button->getContentSize().middle())})
        if (takesTap(*button, place)) return place;
    return {};
}

static bool shows(const Node& node, const Frame& picture) {
    auto sprite = dynamic_cast<const Sprite*>(&node);
    return sprite && sprite->getFrame().texture == picture.texture && sprite->getFrame().rect == picture.rect;
}

// Whether a text has the part in it, but not within a word or a number: no "ok" in "book", no "10" in "100".
static bool contains(std::string_view text, std::string_view part) {
    auto goOn = [](char one, char next) {
        auto isLetter = [](char c) { return (c | 32) >= 'a' && (c | 32) <= 'z'; };
        auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
        return (isLetter(one) && isLetter(next)) || (isDigit(one) && isDigit(next));
    };
    for (size_t at = text.find(part); at != text.npos; at = text.find(part, at + 1)) {
        size_t end = at + part.size();
        if ((at == 0 || !goOn(text[at - 1], text[at])) &&
            (end == text.size() || !goOn(text[end - 1], text[end])))
            return true;
    }
    return false;
}

// All that the name fits, the best first: whole texts before parts of texts, then what is in front.
static std::vector<Thing> find(std::string_view what) {
    std::vector<Thing> whole, parts;
    for (auto& text : look::texts())
        if (contains(text.text, what)) (text.text == what ? whole : parts).push_back({text.node, text.seen});
    if (what.find('/') != what.npos)
        if (const Frame* picture = sheets::find(what))
            look::each([&](const Node& node, Rect window) {
                if (shows(node, *picture)) whole.push_back({&node, window.common(look::place(node))});
            });
    std::reverse(whole.begin(), whole.end());
    whole.insert(whole.end(), parts.rbegin(), parts.rend());
    return whole;
}

static std::optional<Point> firstPlace(const std::vector<Thing>& things) {
    for (const Thing& thing : things)
        if (auto place = placeToTap(thing)) return place;
    return {};
}

// --- what a person does -----------------------------------------------------------------------------------

static Point toPixel(Point at) {
    Director& director = Director::get();
    Rect view = director.viewport();
    return {view.x + at.x * view.width / Director::designSize.width,
            director.getFrameSize().height - view.y - at.y * view.height / Director::designSize.height};
}

static std::string quoted(std::string_view text) { return "\"" + std::string(text) + "\""; }

static std::string screenNow() {
    std::string box = phone::messageBox();
    return "; on the screen:" + (box.empty() ? "" : "\n  the message box " + quoted(box)) + look::describe();
}

// Until the game takes touches: a new screen fades in first.
void Driver::awaitScreen() {
    waitFor([] { return !Director::get().isChanging(); });
}

void Driver::fingerDown(Point at) {
    awaitScreen();
    Point pixel = toPixel(at);
    phone::down(pixel.x, pixel.y);
    advance(moment);
}

void Driver::fingerUp(Point at) {
    Point pixel = toPixel(at);
    phone::up(pixel.x, pixel.y);
    advance(moment);
}

void Driver::tap(Point at) {
    fingerDown(at);
    fingerUp(at);
}

void Driver::tap(std::string_view what, Where where) {
    if (!phone::messageBox().empty()) {  // nothing else can be reached
        if (what != "ok" && what != "OK")
            fail("a message box is open, so no tap on " + quoted(what) + screenNow(), where);
        phone::closeMessageBox();
        return advance(moment);
    }
    std::optional<Point> place;
    if (!waitFor([&] { return (place = firstPlace(find(what))).has_value(); }))
        fail((find(what).empty() ? "no " : "nothing takes a tap on ") + quoted(what) + screenNow(), where);
    tapAbout(*place);
}

void Driver::tapTag(int tag, Where where) {
    std::optional<Point> place;
    auto find = [&] {
        std::vector<Thing> things;
        look::each([&](const Node& node, Rect window) {
            if (node.getTag() == tag)
                things.insert(things.begin(), {&node, window.common(look::place(node))});
        });
        return (place = firstPlace(things)).has_value();
    };
    if (!waitFor(find)) fail("nothing to tap has the tag " + std::to_string(tag) + screenNow(), where);
    tapAbout(*place);
}

// Nobody hits the same point twice; and the game refuses points that are hit again and again.
void Driver::tapAbout(Point place) {
    static int taps = 0;
    ++taps;
    tap(place + Point{static_cast<float>(taps % 7) * 0.3f - 1, static_cast<float>(taps % 11) * 0.2f - 1});
}

void Driver::drag(Point from, Point to, double seconds) {
    awaitScreen();
    Point pixel = toPixel(from);
    phone::down(pixel.x, pixel.y);
    int steps = std::max(1, static_cast<int>(seconds * 60));
    for (int i = 1; i <= steps; ++i) {
        pixel = toPixel(from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps)));
        phone::move(pixel.x, pixel.y);
        advance(1.0 / 60);
    }
    advance(0.1);  // comes to rest, and throws nothing
    phone::up(pixel.x, pixel.y);
    advance(moment);
}

void Driver::type(std::string_view text, Where where) {
    if (!waitFor([] { return keyboard::target() != nullptr; }))
        fail("no text field is open for " + quoted(text) + screenNow(), where);
    phone::type(std::string(text));
    advance(moment);
}

void Driver::back() {
    if (phone::messageBox().empty()) phone::back();
    else phone::closeMessageBox();
    advance(moment);
}

static bool isStoryTold() {
    bool found = false;
    look::each([&](const Node& node, Rect) { found = found || dynamic_cast<const StoryPlayer*>(&node); });
    return found;
}

void Driver::listen(std::string_view what, Where where) {
    constexpr int most = 600;
    auto isHeard = [&] {
        if (!what.empty()) return isSeen(what);
        awaitScreen();
        if (!isStoryTold()) advance(1);  // the next chapter may begin
        return !isStoryTold();
    };
    for (int taps = 0; !isHeard(); ++taps) {
        if (taps == most) fail("nobody says " + quoted(what) + screenNow(), where);
        Point somewhere{200.0f + 7 * static_cast<float>(taps % 50), 60.0f + static_cast<float>(taps % 31)};
        tap(firstPlace(find("OK")).value_or(somewhere));
        advance(0.5);
    }
}

// --- what a person sees -----------------------------------------------------------------------------------

bool Driver::isSeen(std::string_view what) const {
    return contains(phone::messageBox(), what) || !find(what).empty();
}

void Driver::see(std::string_view what, Where where) {
    if (!waitFor([&] { return isSeen(what); })) fail("no " + quoted(what) + screenNow(), where);
}

void Driver::gone(std::string_view what, Where where) {
    if (!waitFor([&] { return !isSeen(what); })) fail(quoted(what) + " is still there" + screenNow(), where);
}

void Driver::picture(const std::string& file, Where where) {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels = phone::picture(width, height);
    png_image image{.version = PNG_IMAGE_VERSION,
                    .width = static_cast<png_uint_32>(width),
                    .height = static_cast<png_uint_32>(height),
                    .format = PNG_FORMAT_RGBA};
    if (pixels.empty() || !png_image_write_to_file(&image, file.c_str(), 0, pixels.data(), 0, nullptr))
        fail("no picture in " + quoted(file), where);
}
