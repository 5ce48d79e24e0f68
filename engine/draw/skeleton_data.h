#pragma once

#include "engine/base/geometry.h"
#include "engine/draw/texture.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// What the two files of a skeleton say, read once for all figures that are made from them: the JSON and the
// atlas that Spine 2 exports. Lengths are in the file's units and angles in degrees, counted against the
// clock.
struct SkeletonData {
    struct BonePose {
        float x = 0, y = 0, rotation = 0, scaleX = 1, scaleY = 1;
        bool flipX = false, flipY = false;  // turn over all that hangs on the bone
    };
    struct Bone {
        std::string name;
        int parent = -1;  // stands before it
        BonePose setup;
        bool takesRotation = true, takesScale = true;  // of its parent
        float length = 0;
    };

    struct ReachPose {
        float share = 1;  // of the way there; 0: nothing moves
        bool bendsLeft = true;
    };
    // Inverse kinematics: a bone that turns towards a target. Or two, which bend like an arm until the end of
    // the lower one is there.
    struct Reach {
        std::string name;
        size_t upper = 0, lower = 0;  // the same, or parent and child
        size_t target = 0;            // a bone
        ReachPose setup;
    };

    struct SlotPose {
        std::array<float, 4> color{1, 1, 1, 1};
        int picture = -1;  // of `pictures`, or none
    };
    // The place of a picture in the order of drawing.
    struct Slot {
        std::string name;
        int bone = 0;
        SlotPose setup;
        bool additive = false;
    };
    // Part of a corner's place: what one of several bones says, and how much that counts.
    struct Pull {
        int corner = 0, bone = 0;
        float weight = 1;
    };
    struct Picture {
        std::string skin;
        Ref<Texture> texture;
        std::array<float, 4> color{1, 1, 1, 1};
        std::vector<Point> uv;      // of the corners
        std::vector<Point> places;  // of the corners on the slot's bone, or of the pulls, each on its own
        std::vector<Pull> pulls;
        std::vector<uint16_t> triangles;
    };
    // What a key changes of a picture's places: x, y, x, y ...
    struct Shift {
        size_t first = 0;
        std::vector<float> by;
    };

    // How a value gets from one key to the next: its way at even steps of the time.
    using Curve = std::array<float, 17>;
    struct Key {
        static constexpr int linear = -1, stepped = -2;

        float time = 0;
        std::array<float, 4> value{};
        int curve = linear;  // or a place in `curves`
    };
    // One property of one bone, slot, picture or reach over time.
    struct Channel {
        // From Show on, they change at once.
        enum Property { Rotate, Translate, Scale, Tint, Shape, Share, Show, FlipX, FlipY, BendLeft };

        Property property = Rotate;
        int target = 0;
        std::vector<Key> keys;  // at least one
    };
    // The keys before and after a moment, and how far it lies between them.
    struct Moment {
        const Key &key, &next;
        float part;
    };
    struct DrawOrder {
        float time = 0;
        std::vector<int> slots;  // from back to front
    };
    struct Animation {
        std::string name;
        float duration = 0;
        std::vector<Channel> channels;
        std::vector<DrawOrder> orders;
    };

    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::vector<Reach> reaches;  // in the order in which they move the bones
    std::vector<Picture> pictures;
    std::vector<Shift> shifts;
    std::vector<Curve> curves;
    std::vector<Animation> animations;

    const Animation* find(std::string_view animation) const;
    Moment find(const Channel& channel, float time) const;
    std::array<float, 4> at(const Channel& channel, float time) const;

    // Null, and a line in the log, when a file is missing or damaged.
    static std::shared_ptr<const SkeletonData> load(std::string_view skeletonFile,
                                                    std::string_view atlasFile);
};
