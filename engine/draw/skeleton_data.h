#pragma once

#include "engine/base/geometry.h"
#include "engine/draw/texture.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// What the two files of a skeleton say, read once for all figures that are made from them. Lengths are in
// the file's units and angles in degrees, counted against the clock.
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
    struct Picture {
        std::string name;
        int slot = 0;
        Ref<Texture> texture;
        std::array<Point, 4> corners;  // on its bone: lower left, upper left, upper right, lower right
        std::array<Point, 4> uv;
        std::array<float, 4> color{1, 1, 1, 1};
    };

    // How a value gets from one key to the next: its way at even steps of the time.
    using Curve = std::array<float, 17>;
    struct Key {
        static constexpr int linear = -1, stepped = -2;

        float time = 0;
        std::array<float, 4> value{};
        int curve = linear;  // or a place in `curves`
    };
    // One property of one bone or slot over time.
    struct Channel {
        enum Property { Rotate, Translate, Scale, FlipX, FlipY, Tint, Show };

        Property property = Rotate;
        int target = 0;
        std::vector<Key> keys;  // at least one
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
    std::vector<Picture> pictures;
    std::vector<Curve> curves;
    std::vector<Animation> animations;

    const Animation* find(std::string_view animation) const;
    std::array<float, 4> at(const Channel& channel, float time) const;

    // Null, and a line in the log, when a file is missing or damaged.
    static std::shared_ptr<const SkeletonData> load(std::string_view skeletonFile,
                                                    std::string_view atlasFile);
};
