#include "engine/draw/skeleton.h"

#include "engine/draw/renderer.h"
#include "engine/draw/skeleton_data.h"

#include <algorithm>
#include <deque>
#include <limits>
#include <map>
#include <numbers>

namespace {

using Data = SkeletonData;

constexpr float degrees = 180 / std::numbers::pi_v<float>;

// How the figure stands: bones and slots as the animations leave them.
struct Pose {
    std::vector<Data::BonePose> bones;
    std::vector<Data::SlotPose> slots;
    std::vector<Data::ReachPose> reaches;
    std::map<int, std::vector<Point>> bent;  // the places of pictures that change their shape
    std::vector<int> order;                  // slots from back to front

    void reset(const Data& data) {
        bones.clear(), slots.clear(), reaches.clear(), order.clear();
        for (auto& [picture, places] : bent) places = data.pictures[static_cast<size_t>(picture)].places;
        for (auto& bone : data.bones) bones.push_back(bone.setup);
        for (auto& reach : data.reaches) reaches.push_back(reach.setup);
        for (auto& slot : data.slots) {
            order.push_back(static_cast<int>(slots.size()));
            slots.push_back(slot.setup);
        }
    }

    // Rotations and shifts go on top of the bones' own; a channel counts from its first key on.
    void apply(const Data& data, const Data::Animation& animation, float time) {
        for (auto& channel : animation.channels) {
            if (time < channel.keys.front().time) continue;
            auto value = data.at(channel, time);
            auto target = static_cast<size_t>(channel.target);
            switch (channel.property) {
            case Data::Channel::Rotate:
                bones[target].rotation = data.bones[target].setup.rotation + value[0];
                break;
            case Data::Channel::Translate:
                bones[target].x = data.bones[target].setup.x + value[0];
                bones[target].y = data.bones[target].setup.y + value[1];
                break;
            case Data::Channel::Scale:
                bones[target].scaleX = data.bones[target].setup.scaleX * value[0];
                bones[target].scaleY = data.bones[target].setup.scaleY * value[1];
                break;
            case Data::Channel::FlipX: bones[target].flipX = value[0] != 0; break;
            case Data::Channel::FlipY: bones[target].flipY = value[0] != 0; break;
            case Data::Channel::Tint: slots[target].color = value; break;
            case Data::Channel::Show: slots[target].picture = static_cast<int>(value[0]); break;
            case Data::Channel::Share: reaches[target].share = value[0]; break;
            case Data::Channel::BendLeft: reaches[target].bendsLeft = value[0] != 0; break;
            case Data::Channel::Shape: bend(data, channel, time); break;
            }
        }
        for (auto& change : animation.orders)
            if (change.time <= time) order = change.slots;
    }
    void bend(const Data& data, const Data::Channel& channel, float time) {
        std::vector<Point>& places = bent[channel.target];
        places = data.pictures[static_cast<size_t>(channel.target)].places;
        auto add = [&](const Data::Key& key, float part) {
            auto& [first, by] = data.shifts[static_cast<size_t>(key.value[0])];
            for (size_t i = first; i < std::min(first + by.size(), places.size() * 2); ++i)
                (i % 2 ? places[i / 2].y : places[i / 2].x) += by[i - first] * part;
        };
        auto [key, next, part] = data.find(channel, time);
        add(key, 1 - part);
        add(next, part);
    }
};

// A bone with all that it takes over from its parents. Turns and stretches are added up one by one, so that
// a stretched bone doesn't skew what hangs on it.
struct Joint {
    Affine toFigure;
    float rotation = 0, scaleX = 1, scaleY = 1;
    bool flipX = false, flipY = false;
    bool isMoved = true;  // when bones were last joined

    Joint() = default;
    Joint(const Joint& parent, const Data::Bone& bone, const Data::BonePose& pose) :
        rotation(pose.rotation + (bone.takesRotation ? parent.rotation : 0)),
        scaleX(pose.scaleX * (bone.takesScale ? parent.scaleX : 1)),
        scaleY(pose.scaleY * (bone.takesScale ? parent.scaleY : 1)),
        flipX(pose.flipX != parent.flipX),
        flipY(pose.flipY != parent.flipY) {
        float angle = rotation / degrees, cosine = std::cos(angle), sine = std::sin(angle);
        float sideX = flipX ? -1 : 1, sideY = flipY ? -1 : 1;
        Point at = parent.toFigure * Point{pose.x, pose.y};
        toFigure = {sideX * cosine * scaleX,
                    sideY * sine * scaleX,
                    -sideX * sine * scaleY,
                    sideY * cosine * scaleY,
                    at.x,
                    at.y};
    }
};

// What some pictures fill.
struct Extent {
    static constexpr float far = std::numeric_limits<float>::max();
    Point low{far, far}, high{-far, -far};

    Extent& add(const std::vector<Vertex>& corners) {
        for (auto& corner : corners) {
            low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
            high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
        }
        return *this;
    }
    Rect rect() const { return low.x > high.x ? Rect{} : Rect{low.x, low.y, high.x - low.x, high.y - low.y}; }
};

// An animation that plays or waits for its turn.
struct Play {
    const Data::Animation* animation = nullptr;
    bool loop = false;
    double delay = 0;  // after the start of the one before; 0: at the end of it, or of its loop
    std::function<void()> onEnd;
};

struct Track {
    Play now;
    std::deque<Play> next;
    double time = 0;        // within the animation
    double sinceStart = 0;  // with all loops
    bool ended = false;

    void begin(Play play) {
        now = std::move(play);
        time = sinceStart = 0;
        ended = false;
    }
};

}  // namespace

struct Skeleton::State {
    std::shared_ptr<const Data> data;
    Affine toNode;
    std::map<int, Track> tracks;
    double timeScale = 1;

    // Worked out when somebody looks.
    Pose pose;
    std::vector<Joint> joints;
    bool old = true;

    // Of the picture that is looked at.
    std::vector<Point> pulled;
    std::vector<Vertex> vertices;

    void start(Track& track, Play play) {
        track.begin(std::move(play));
        old = true;
    }

    // Goes on from one turning point to the next: the end of the animation or of its loop, the start of the
    // next one. What is to be told is collected, for who hears it may change everything.
    void advance(Track& track, double seconds, std::vector<std::function<void()>>& news) {
        constexpr double never = std::numeric_limits<double>::infinity();
        constexpr double still = 0.001;  // shorter than that, there is nothing to repeat
        old |= !track.ended;
        for (bool goesOn = true; goesOn;) {
            const Data::Animation& animation = *track.now.animation;
            double toEnd = track.ended ? never : animation.duration - track.time;
            double toNext = never;
            if (!track.next.empty()) {
                double delay = track.next.front().delay;
                toNext = delay > 0 ? std::max(0.0, delay - track.sinceStart) : track.ended ? 0 : toEnd;
            }
            double way = std::min({seconds, toEnd, toNext});
            seconds -= way;
            track.sinceStart += way;
            track.time = way == toEnd ? animation.duration : track.time + way;
            if (way == toEnd) {
                if (track.now.onEnd) news.push_back(track.now.onEnd);
                track.ended = !track.now.loop || animation.duration < still;
                if (!track.ended) track.time = 0;
            }
            if (way == toNext) {
                Play play = std::move(track.next.front());
                track.next.pop_front();
                start(track, std::move(play));
            }
            goesOn = way == toEnd || way == toNext;
        }
    }

    void stand() {
        if (!old) return;
        old = false;
        pose.reset(*data);
        for (auto& [number, track] : tracks)
            pose.apply(*data, *track.now.animation, static_cast<float>(track.time));
        joints.resize(data->bones.size());
        join(0);
        for (size_t i = 0; i < data->reaches.size(); ++i)
            if (pose.reaches[i].share > 0) reach(data->reaches[i], pose.reaches[i]);
    }

    // Joins a bone to its parent, and to the bone all that hangs on it.
    void join(size_t bone) {
        joinOne(bone);
        for (size_t i = bone + 1; i < joints.size(); ++i) {
            auto parent = static_cast<size_t>(data->bones[i].parent);
            joints[i].isMoved = parent >= bone && joints[parent].isMoved;
            if (joints[i].isMoved) joinOne(i);
        }
    }
    void joinOne(size_t i) {
        auto& bone = data->bones[i];
        joints[i] = {bone.parent < 0 ? Joint() : joints[static_cast<size_t>(bone.parent)], bone,
                     pose.bones[i]};
    }

    // Turns a bone until what lies in one direction from it lies in another one, or so many degrees beyond.
    void turn(size_t bone, Point from, Point to, float beyond = 0) {
        auto angle = [&joint = joints[bone]](Point way) {
            return std::atan2(joint.flipY ? -way.y : way.y, joint.flipX ? -way.x : way.x) * degrees;
        };
        pose.bones[bone].rotation += angle(to) - angle(from) + beyond;
        joinOne(bone);
    }
    void reach(const Data::Reach& reach, Data::ReachPose how) {
        size_t upper = reach.upper, lower = reach.lower;
        float upperBefore = pose.bones[upper].rotation, lowerBefore = pose.bones[lower].rotation;
        auto place = [&](size_t bone, float along = 0) { return joints[bone].toFigure * Point{along, 0}; };
        Point target = place(reach.target);
        if (upper != lower) {  // shoulder, elbow and target: of this triangle's sides the lengths are known
            Point arm = place(lower) - place(upper), way = target - place(upper);
            float a = arm.length(), b = way.length();
            float c = (place(lower, data->bones[lower].length) - place(lower)).length();
            float cosine = (a * a + b * b - c * c) / std::max(2 * a * b, 1e-6f);
            float angle = std::acos(std::clamp(cosine, -1.0f, 1.0f)) * degrees;
            turn(upper, arm, way, how.bendsLeft ? -angle : angle);
            joinOne(lower);
        }
        turn(lower, place(lower, 1) - place(lower), target - place(lower));

        // Both go only part of the way, if the figure wants it so.
        auto goBack = [&](size_t bone, float before) {
            float& now = pose.bones[bone].rotation;
            now = before + std::remainder(now - before, 360.0f) * how.share;
        };
        goBack(lower, lowerBefore);
        if (upper != lower) goBack(upper, upperBefore);
        join(upper);
    }

    const Data::Picture* picture(size_t slot) const {
        int index = pose.slots[slot].picture;
        return index < 0 ? nullptr : &data->pictures[static_cast<size_t>(index)];
    }
    // The corners of the picture that a slot shows, until the next one is looked at.
    const std::vector<Vertex>& corners(size_t slot, const Affine& to, Color color = white) {
        const Data::Picture& shown = *picture(slot);
        auto bent = pose.bent.find(pose.slots[slot].picture);
        const std::vector<Point>* places = bent == pose.bent.end() ? &shown.places : &bent->second;
        Affine whole = to;
        if (shown.pulls.empty()) {
            whole = to * joints[static_cast<size_t>(data->slots[slot].bone)].toFigure;
        } else {
            pulled.assign(shown.uv.size(), {});
            for (size_t i = 0; i < shown.pulls.size(); ++i) {
                auto [corner, bone, weight] = shown.pulls[i];
                pulled[static_cast<size_t>(corner)] +=
                    joints[static_cast<size_t>(bone)].toFigure * (*places)[i] * weight;
            }
            places = &pulled;
        }
        vertices.resize(shown.uv.size());
        for (size_t i = 0; i < vertices.size(); ++i) {
            Point at = whole * (*places)[i], uv = shown.uv[i];
            vertices[i] = {at.x, at.y, uv.x, uv.y, color};
        }
        return vertices;
    }
};

Skeleton::Skeleton() = default;
Skeleton::~Skeleton() = default;

bool Skeleton::init(std::string_view skeletonFile, std::string_view atlasFile, float scale) {
    auto data = SkeletonData::load(skeletonFile, atlasFile);
    if (!data) return false;
    state = std::make_unique<State>();
    state->data = std::move(data);
    state->toNode = {scale, 0, 0, scale, 0, 0};
    return true;
}

bool Skeleton::play(int track, std::string_view name, bool loop, std::function<void()> onEnd) {
    const Data::Animation* animation = state->data->find(name);
    if (!animation) return false;
    state->tracks[track].next.clear();
    state->start(state->tracks[track], {animation, loop, 0, std::move(onEnd)});
    return true;
}

bool Skeleton::queue(int track, std::string_view name, bool loop, double delay, std::function<void()> onEnd) {
    if (!state->tracks.count(track)) return play(track, name, loop, std::move(onEnd));
    const Data::Animation* animation = state->data->find(name);
    if (animation) state->tracks[track].next.push_back({animation, loop, delay, std::move(onEnd)});
    return animation;
}

void Skeleton::clear(int track) {
    state->tracks.erase(track);
    state->old = true;
}

std::string_view Skeleton::playing(int track) const {
    auto found = state->tracks.find(track);
    return found == state->tracks.end() ? std::string_view() : found->second.now.animation->name;
}

void Skeleton::setTimeScale(double factor) { state->timeScale = std::max(0.0, factor); }

double Skeleton::duration(std::string_view name) const {
    const Data::Animation* animation = state->data->find(name);
    return animation ? animation->duration : 0;
}

std::vector<std::string> Skeleton::animations() const {
    std::vector<std::string> names;
    for (auto& animation : state->data->animations) names.push_back(animation.name);
    return names;
}

Rect Skeleton::getBounds() const {
    state->stand();
    Extent all;
    for (size_t slot = 0; slot < state->data->slots.size(); ++slot)
        if (state->picture(slot) && state->pose.slots[slot].color[3] > 0)
            all.add(state->corners(slot, state->toNode));
    return all.rect();
}

std::optional<Point> Skeleton::find(std::string_view boneOrSlot) const {
    state->stand();
    auto place = [&](size_t bone) { return state->toNode * state->joints[bone].toFigure * Point{}; };
    auto& data = *state->data;
    for (size_t i = 0; i < data.bones.size(); ++i)
        if (data.bones[i].name == boneOrSlot) return place(i);
    for (size_t i = 0; i < data.slots.size(); ++i) {
        if (data.slots[i].name != boneOrSlot) continue;
        if (!state->picture(i)) return place(static_cast<size_t>(data.slots[i].bone));
        return Extent().add(state->corners(i, state->toNode)).rect().middle();
    }
    return std::nullopt;
}

void Skeleton::enter() {
    timer = eachFrame([this](double seconds) {
        std::vector<std::function<void()>> news;
        for (auto& [number, track] : state->tracks) state->advance(track, seconds * state->timeScale, news);
        for (auto& tell : news) tell();
    });
    Node::enter();
}

void Skeleton::leave() {
    cancel(timer);
    Node::leave();
}

void Skeleton::draw(Renderer& renderer, const Affine& toScreen, Color shade) {
    state->stand();
    Affine figure = toScreen * state->toNode;
    for (int number : state->pose.order) {
        auto slot = static_cast<size_t>(number);
        const Data::Picture* picture = state->picture(slot);
        if (!picture) continue;
        auto part = [&](size_t i) {
            float both = state->pose.slots[slot].color[i] * picture->color[i];
            return static_cast<uint8_t>(std::lround(std::clamp(both, 0.0f, 1.0f) * 255));
        };
        Color color = Tint{shade}.over({part(0), part(1), part(2), part(3)});
        if (color.a == 0) continue;
        renderer.triangles(picture->texture, state->corners(slot, figure, color), picture->triangles,
                           state->data->slots[slot].additive ? Blend::Add : Blend::Normal);
    }
}
