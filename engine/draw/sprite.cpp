#include "engine/draw/sprite.h"

#include "engine/base/text.h"

#include <algorithm>

static constexpr Point middle{0.5f, 0.5f};

// --- sprite -----------------------------------------------------------------------------------------------

static Frame frameOf(std::string_view name) {
    const Frame* found = sheets::find(name);  // which logs what is missing
    return found ? *found : Frame{};
}

Sprite* Sprite::frame(std::string_view name) { return make<Sprite>(frameOf(name)); }

Sprite* Sprite::file(std::string_view name) { return of(Texture::load(name)); }

bool Sprite::init(const Frame& frame) {
    setAnchor(middle);
    setFrame(frame);
    return true;
}

bool Sprite::setFrame(std::string_view name) {
    const Frame* found = sheets::find(name);
    if (found) setFrame(*found);
    return found;
}

void Sprite::setFrame(const Frame& frame) {
    picture = frame;
    setContentSize(frame.size);
}

void Sprite::draw(Renderer& renderer, const Affine& toScreen, Color shade) {
    if (!picture.texture) return;
    Rect cut = picture.cut();
    renderer.picture(picture, flipped(toScreen), cut, cut, shade, blend);
}

Affine Sprite::flipped(const Affine& toScreen) const {
    if (!flipX && !flipY) return toScreen;
    return toScreen *
           Affine{flipX ? -1.0f : 1.0f,           0, 0, flipY ? -1.0f : 1.0f, flipX ? picture.size.width : 0,
                  flipY ? picture.size.height : 0};
}

// --- nine-slice -------------------------------------------------------------------------------------------

NineSlice* NineSlice::frame(std::string_view name, Rect cap, Size size) {
    return make<NineSlice>(frameOf(name), cap, size);
}

NineSlice* NineSlice::file(std::string_view name, Rect cap, Size size) {
    return of(Texture::load(name), cap, size);
}

NineSlice* NineSlice::of(Texture* texture, Rect cap, Size size) {
    return make<NineSlice>(texture ? Frame::whole(texture) : Frame{}, cap, size);
}

bool NineSlice::init(const Frame& frame, Rect stretching, Size size) {
    picture = frame;
    Size whole = frame.size;
    Rect third{whole.width / 3, whole.height / 3, whole.width / 3, whole.height / 3};
    cap = stretching == Rect{} ? third : stretching;
    setAnchor(middle);
    setContentSize(size == Size{} ? whole : size);
    return true;
}

namespace {

// Corner, middle or corner of one axis: from where on the picture to where on the node.
struct Strip {
    float from, fromEnd, to, toEnd;
};

// `cut`: what of the axis is on the sheet.
std::array<Strip, 3> divide(float whole, float capStart, float capEnd, float cutStart, float cutEnd,
                            float length) {
    capStart = std::clamp(capStart, 0.0f, whole);
    capEnd = std::clamp(capEnd, capStart, whole);
    float corners = capStart + whole - capEnd;
    float shrink = corners > length ? length / corners : 1;
    float from[]{0, capStart, capEnd, whole};
    float to[]{0, capStart * shrink, length - (whole - capEnd) * shrink, length};
    std::array<Strip, 3> strips{};
    for (size_t i = 0; i < 3; ++i) {
        float start = std::clamp(from[i], cutStart, cutEnd), end = std::clamp(from[i + 1], cutStart, cutEnd);
        strips[i] = {start, end, 0, 0};
        if (from[i + 1] < cutStart || from[i] > cutEnd) continue;  // nothing of it is on the sheet
        float stretch = from[i] < from[i + 1] ? (to[i + 1] - to[i]) / (from[i + 1] - from[i]) : 0;
        strips[i].to = to[i] + (start - from[i]) * stretch;
        strips[i].toEnd = to[i + 1] - (from[i + 1] - end) * stretch;
    }
    // Stretched, the middle's first and last pixel would run into their neighbours: the corners, or what lies
    // beside the picture on its sheet. So it runs from the middle of the one to the middle of the other.
    Strip& middle = strips[1];
    float pixels = middle.fromEnd - middle.from, room = middle.toEnd - middle.to;
    if (pixels <= 1) {
        float first = cutStart + 0.5f;
        middle.from = middle.fromEnd =
            std::clamp(middle.from + pixels / 2, first, std::max(first, cutEnd - 0.5f));
    } else if (room > pixels) {
        float inset = 0.5f - 0.5f * (pixels - 1) / (room - 1);
        middle.from += inset, middle.fromEnd -= inset;
    }
    return strips;
}

}  // namespace

void NineSlice::draw(Renderer& renderer, const Affine& toScreen, Color shade) {
    if (!picture.texture) return;
    Rect cut = picture.cut();
    Size whole = picture.size;
    auto columns = divide(whole.width, cap.x, cap.right(), cut.x, cut.right(), width());
    auto rows =
        divide(whole.height, whole.height - cap.top(), whole.height - cap.y, cut.y, cut.top(), height());
    for (const Strip& y : rows)
        for (const Strip& x : columns)
            if (x.to < x.toEnd && y.to < y.toEnd)
                renderer.picture(picture, toScreen, {x.to, y.to, x.toEnd - x.to, y.toEnd - y.to},
                                 {x.from, y.from, x.fromEnd - x.from, y.fromEnd - y.from}, shade, blend);
}

// --- frame animation --------------------------------------------------------------------------------------

namespace {

class Animate : public TimedAction {
public:
    Animate(std::vector<Frame> pictures, double secondsEach, bool backToFirst) :
        TimedAction(secondsEach * static_cast<double>(pictures.size())),
        frames(std::move(pictures)),
        each(secondsEach),
        back(backToFirst) {}

    void begin(Node&) override { shown = frames.size(); }
    void show(Node& node, float part) override {
        if (frames.empty()) return;
        auto last = frames.size() - 1;
        size_t now = part >= 1 ? (back ? 0 : last)
                               : std::min(last, static_cast<size_t>(std::max(0.0f, part) *
                                                                    static_cast<float>(frames.size())));
        if (now == shown) return;
        shown = now;
        if (auto sprite = dynamic_cast<Sprite*>(&node)) sprite->setFrame(frames[now]);
    }
    ActionPtr reversed() const override {
        return std::make_unique<Animate>(std::vector<Frame>(frames.rbegin(), frames.rend()), each, back);
    }

private:
    std::vector<Frame> frames;
    size_t shown = 0;
    double each;
    bool back;
};

}  // namespace

TimedPtr animate(std::vector<std::string> names, double secondsEach, bool backToFirst) {
    std::vector<Frame> frames;
    for (auto& name : names)
        if (const Frame* frame = sheets::find(name)) frames.push_back(*frame);
    return std::make_unique<Animate>(std::move(frames), secondsEach, backToFirst);
}

TimedPtr animate(const char* numbered, int first, int last, double secondsEach, bool backToFirst) {
    std::vector<std::string> names;
    std::string_view pattern = numbered;
    size_t number = pattern.find("%d");
    for (int i = first; number != pattern.npos && i <= last; ++i)
        names.push_back(std::string(pattern.substr(0, number)) + std::to_string(i) +
                        std::string(pattern.substr(number + 2)));
    return animate(std::move(names), secondsEach, backToFirst);
}

TimedPtr animate(Texture* texture, std::vector<Rect> parts, double secondsEach) {
    std::vector<Frame> frames;
    for (Rect part : parts)
        if (texture) frames.push_back(Frame::part(texture, part));
    return std::make_unique<Animate>(std::move(frames), secondsEach, false);
}
