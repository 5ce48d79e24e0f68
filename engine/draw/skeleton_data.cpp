#include "engine/draw/skeleton_data.h"

#include "engine/base/numbers.h"
#include "engine/base/text.h"
#include "engine/files/files.h"

#include <algorithm>
#include <map>
#include <numbers>
#include <rapidjson/document.h>
#include <set>
#include <unordered_map>

namespace {

// --- the atlas ------------------------------------------------------------------------------------------

struct Region {
    Ref<Texture> texture;
    bool rotated = false;  // lies a quarter turn against the clock
    Point at;              // in pixels from the page's upper left corner
    Size size;             // as it stood before it was turned
    Size whole;            // before the empty borders were cut off
    Point offset;          // of what is left from the whole one's lower left corner
};
using Atlas = std::unordered_map<std::string, Region>;

// A place in a region, in parts of it from its lower left corner, as a place on the page.
Point onPage(const Region& region, Point part) {
    Size size = region.size, page = region.texture->getSize();
    Point at = region.rotated ? Point{(1 - part.y) * size.height, (1 - part.x) * size.width}
                              : Point{part.x * size.width, (1 - part.y) * size.height};
    return {(region.at.x + at.x) / page.width, (region.at.y + at.y) / page.height};
}

std::string_view trimmed(std::string_view text) {
    size_t from = text.find_first_not_of(" \t\r"), to = text.find_last_not_of(" \t\r");
    return from == text.npos ? std::string_view() : text.substr(from, to - from + 1);
}

// A page is a picture's name and some lines about it; then come the regions, each a name and its lines.
// An empty line ends the page.
Atlas readAtlas(std::string_view file, std::string_view text) {
    std::string_view folder = file.substr(0, file.rfind('/') + 1);
    Atlas atlas;
    Ref<Texture> page;
    Region* region = nullptr;
    for (size_t end; !text.empty(); text.remove_prefix(std::min(end + 1, text.size()))) {
        end = std::min(text.find('\n'), text.size());
        std::string_view line = trimmed(text.substr(0, end));
        size_t colon = line.find(':');
        if (line.empty()) {
            page = nullptr;
        } else if (!page) {
            page = Texture::load(std::string(folder).append(line));
            if (!page) return {};
            region = nullptr;
        } else if (colon == line.npos) {
            region = &atlas.try_emplace(std::string(line)).first->second;
            region->texture = page;
        } else if (region) {
            std::string_view key = line.substr(0, colon), value = trimmed(line.substr(colon + 1));
            auto [x, y] = numbersIn<2>(value);
            if (key == "rotate") region->rotated = value == "true";
            else if (key == "xy") region->at = {x, y};
            else if (key == "size") region->size = {x, y};
            else if (key == "orig") region->whole = {x, y};
            else if (key == "offset") region->offset = {x, y};
        }
    }
    return atlas;
}

// --- the skeleton ---------------------------------------------------------------------------------------

using Json = rapidjson::Value;

const Json& member(const Json& object, const char* name) {
    static const Json none;
    if (!object.IsObject()) return none;
    auto found = object.FindMember(name);
    return found == object.MemberEnd() ? none : found->value;
}
std::string textOf(const Json& value, std::string_view none = {}) {
    return value.IsString() ? std::string(value.GetString(), value.GetStringLength()) : std::string(none);
}
float numberOf(const Json& value, float none = 0) {
    constexpr double sane = 1e6;  // what lies beyond can only be damage
    return value.IsNumber() && std::abs(value.GetDouble()) < sane ? static_cast<float>(value.GetDouble())
                                                                  : none;
}
std::string textOf(const Json& object, const char* name, std::string_view none = {}) {
    return textOf(member(object, name), none);
}
float numberOf(const Json& object, const char* name, float none = 0) {
    return numberOf(member(object, name), none);
}
bool flagOf(const Json& object, const char* name, bool none = false) {
    const Json& value = member(object, name);
    return value.IsBool() ? value.GetBool() : none;
}
// "ff8000ff"
std::array<float, 4> colorOf(const Json& object) {
    unsigned r = 255, g = 255, b = 255, a = 255;
    std::sscanf(textOf(object, "color").c_str(), "%2x%2x%2x%2x", &r, &g, &b, &a);
    return {static_cast<float>(r) / 255, static_cast<float>(g) / 255, static_cast<float>(b) / 255,
            static_cast<float>(a) / 255};
}

template<class F> void eachMember(const Json& object, F use) {
    if (!object.IsObject()) return;
    for (auto& one : object.GetObject()) use(textOf(one.name), one.value);
}
template<class F> void eachElement(const Json& array, F use) {
    if (!array.IsArray()) return;
    for (auto& one : array.GetArray()) use(one);
}
std::vector<float> numbersOf(const Json& object, const char* name) {
    std::vector<float> numbers;
    eachElement(member(object, name), [&](const Json& one) { numbers.push_back(numberOf(one)); });
    return numbers;
}
template<class T> int indexOf(const std::vector<T>& list, std::string_view name) {
    auto found = std::find_if(list.begin(), list.end(), [name](auto& one) { return one.name == name; });
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}
template<class T> void sortByTime(std::vector<T>& keys) {
    std::stable_sort(keys.begin(), keys.end(), [](auto& a, auto& b) { return a.time < b.time; });
}

// The curve from (0, 0) to (1, 1) with two control points, x being the time.
SkeletonData::Curve sampled(const std::array<float, 4>& control) {
    auto along = [](float t, float first, float second) {
        float left = 1 - t;
        return 3 * left * left * t * first + 3 * left * t * t * second + t * t * t;
    };
    SkeletonData::Curve curve{};
    for (size_t i = 0; i < curve.size(); ++i) {
        float x = static_cast<float>(i) / static_cast<float>(curve.size() - 1), low = 0, high = 1;
        for (int halving = 0; halving < 20; ++halving) {
            float t = (low + high) / 2;
            (along(t, control[0], control[2]) < x ? low : high) = t;
        }
        curve[i] = along(low, control[1], control[3]);
    }
    curve.back() = 1;
    return curve;
}

class Reader {
public:
    Reader(SkeletonData& to, const Atlas& from) : data(to), atlas(from) {}

    // False when the file is no skeleton.
    bool read(const Json& file) {
        if (!readBones(member(file, "bones")) || !readSlots(member(file, "slots"))) return false;
        readReaches(member(file, "ik"));
        readSkins(member(file, "skins"));
        eachMember(member(file, "animations"),
                   [&](const std::string& name, const Json& animation) { readAnimation(name, animation); });
        static const std::set<std::string> known{"skeleton", "bones",  "ik",        "slots",
                                                 "skins",    "events", "animations"};
        eachMember(file, [&](const std::string& name, const Json&) {
            if (!known.count(name)) leftOut.insert(name);
        });
        return true;
    }

    std::set<std::string> leftOut;

private:
    bool readBones(const Json& bones) {
        bool good = true;
        eachElement(bones, [&](const Json& from) {
            SkeletonData::Bone bone{textOf(from, "name"), indexOf(data.bones, textOf(from, "parent"))};
            good &= bone.parent >= 0 || data.bones.empty();
            bone.setup = {numberOf(from, "x"),         numberOf(from, "y"),
                          numberOf(from, "rotation"),  numberOf(from, "scaleX", 1),
                          numberOf(from, "scaleY", 1), flagOf(from, "flipX"),
                          flagOf(from, "flipY")};
            bone.takesRotation = flagOf(from, "inheritRotation", true);
            bone.takesScale = flagOf(from, "inheritScale", true);
            bone.length = numberOf(from, "length");
            data.bones.push_back(std::move(bone));
        });
        return good && !data.bones.empty();
    }

    bool readSlots(const Json& slots) {
        bool good = true;
        eachElement(slots, [&](const Json& from) {
            SkeletonData::Slot slot{textOf(from, "name"), indexOf(data.bones, textOf(from, "bone"))};
            good &= slot.bone >= 0;
            slot.setup.color = colorOf(from);
            slot.additive = flagOf(from, "additive") || textOf(from, "blend") == "additive";
            shownFirst.push_back(textOf(from, "attachment"));
            data.slots.push_back(std::move(slot));
        });
        return good;
    }

    void readReaches(const Json& reaches) {
        eachElement(reaches, [&](const Json& from) {
            std::string name = textOf(from, "name");
            const Json& bones = member(from, "bones");  // one, or a parent and its child
            int bone = -1, target = indexOf(data.bones, textOf(from, "target"));
            eachElement(bones, [&](const Json& one) { bone = indexOf(data.bones, textOf(one)); });
            if (bone < 0 || target < 0) return void(leftOut.insert("ik " + name));
            auto lower = static_cast<size_t>(bone), upper = lower;
            if (bones.Size() == 2 && lower > 0) upper = static_cast<size_t>(data.bones[lower].parent);
            SkeletonData::ReachPose setup{numberOf(from, "mix", 1), flagOf(from, "bendPositive", true)};
            data.reaches.push_back({name, upper, lower, static_cast<size_t>(target), setup});
        });
    }

    // The pictures of all skins are taken together: where several have one of the same name, the default
    // skin's counts.
    void readSkins(const Json& skins) {
        readSkin("default", member(skins, "default"));
        eachMember(skins, [&](const std::string& name, const Json& skin) { readSkin(name, skin); });
        for (size_t i = 0; i < data.slots.size(); ++i)
            data.slots[i].setup.picture = picture(static_cast<int>(i), shownFirst[i]);
    }
    void readSkin(const std::string& skin, const Json& pictures) {
        eachPicture(pictures, [&](int slot, const std::string& name, const Json& from) {
            if (picture(slot, name) < 0) readPicture(skin, slot, name, from);
        });
    }
    template<class F> void eachPicture(const Json& skin, F use) {
        eachMember(skin, [&](const std::string& slotName, const Json& pictures) {
            int slot = indexOf(data.slots, slotName);
            if (slot < 0) return;
            eachMember(pictures, [&](const std::string& name, const Json& from) { use(slot, name, from); });
        });
    }
    void readPicture(const std::string& skin, int slot, const std::string& name, const Json& from) {
        std::string type = textOf(from, "type", "region");
        if (type == "boundingbox") return;  // nobody sees it
        bool isMesh = type == "mesh" || type == "skinnedmesh";
        if (!isMesh && type != "region") return void(leftOut.insert(type));
        std::string regionName = textOf(from, "path", textOf(from, "name", name));
        auto found = atlas.find(regionName);
        if (found == atlas.end()) return void(leftOut.insert("picture " + regionName));
        const Region& region = found->second;
        if (region.size.width <= 0 || region.size.height <= 0) return void(leftOut.insert(regionName));

        SkeletonData::Picture made{skin, region.texture, colorOf(from)};
        if (!isMesh) readCorners(made, region, from);
        else if (!readMesh(made, region, from)) return void(leftOut.insert("mesh " + name));
        places[{slot, name}] = static_cast<int>(data.pictures.size());
        data.pictures.push_back(std::move(made));
    }
    static void readCorners(SkeletonData::Picture& made, const Region& region, const Json& from) {
        Size size = region.size, whole = region.whole;
        if (whole.width <= 0 || whole.height <= 0) whole = size;
        float x = numberOf(from, "width", whole.width) / whole.width * numberOf(from, "scaleX", 1);
        float y = numberOf(from, "height", whole.height) / whole.height * numberOf(from, "scaleY", 1);
        float angle = numberOf(from, "rotation") * std::numbers::pi_v<float> / 180;
        Affine onBone{std::cos(angle) * x, std::sin(angle) * x, -std::sin(angle) * y,
                      std::cos(angle) * y, numberOf(from, "x"), numberOf(from, "y")};
        for (Point part : {Point{0, 0}, {0, 1}, {1, 1}, {1, 0}}) {
            Point pixel{region.offset.x + part.x * size.width, region.offset.y + part.y * size.height};
            made.places.push_back(onBone * (pixel - whole.middle()));
            made.uv.push_back(onPage(region, part));
        }
        made.triangles = {0, 1, 2, 0, 2, 3};
    }
    // Each corner has a place on the slot's bone; or, where there are more numbers, it says how many bones
    // pull at it, and for each of them its number, the place and the weight.
    bool readMesh(SkeletonData::Picture& made, const Region& region, const Json& from) {
        std::vector<float> uv = numbersOf(from, "uvs"), numbers = numbersOf(from, "vertices");
        bool isPulled = numbers.size() > uv.size();
        size_t next = 0;
        auto take = [&] { return next++ < numbers.size() ? numbers[next - 1] : -1; };
        for (size_t i = 0; i + 1 < uv.size(); i += 2) {
            float bones = isPulled ? take() : 1;
            if (bones < 1) return false;
            for (; bones >= 1; --bones) {
                int bone = isPulled ? static_cast<int>(take()) : 0;
                made.places.push_back({take(), take()});
                if (isPulled) made.pulls.push_back({static_cast<int>(made.uv.size()), bone, take()});
                if (bone < 0 || bone >= static_cast<int>(data.bones.size()) || next > numbers.size())
                    return false;
            }
            made.uv.push_back(onPage(region, {uv[i], 1 - uv[i + 1]}));
        }
        auto corners = static_cast<float>(std::min<size_t>(made.uv.size(), 0x10000));
        for (float corner : numbersOf(from, "triangles")) {
            if (corner < 0 || corner >= corners) return false;
            made.triangles.push_back(static_cast<uint16_t>(corner));
        }
        return !made.triangles.empty() && made.triangles.size() % 3 == 0;
    }
    int picture(int slot, const std::string& name) const {
        auto found = places.find({slot, name});
        return found == places.end() ? -1 : found->second;
    }

    // --- animations
    using Channel = SkeletonData::Channel;
    struct Kind {
        const char* name;
        Channel::Property property;
        std::array<const char*, 2> values;
        float none;  // the value of what a key doesn't say
    };
    static constexpr Kind boneKinds[] = {
        {"rotate", Channel::Rotate, {"angle", nullptr}, 0}, {"translate", Channel::Translate, {"x", "y"}, 0},
        {"scale", Channel::Scale, {"x", "y"}, 1},           {"flipX", Channel::FlipX, {"x", nullptr}, 0},
        {"flipY", Channel::FlipY, {"y", nullptr}, 0},
    };
    static constexpr Kind slotKinds[] = {
        {"color", Channel::Tint, {}, 0},
        {"attachment", Channel::Show, {}, 0},
    };

    static constexpr Kind reachKinds[] = {
        {"mix", Channel::Share, {"mix", nullptr}, 1},
        {"bendPositive", Channel::BendLeft, {"bendPositive", nullptr}, 1},
    };
    static constexpr Kind shape{"ffd", Channel::Shape, {}, 0};

    void readAnimation(const std::string& name, const Json& from) {
        SkeletonData::Animation animation;
        animation.name = name;
        eachMember(from, [&](const std::string& part, const Json& content) {
            if (part == "bones") readChannels(animation, data.bones, boneKinds, content);
            else if (part == "slots") readChannels(animation, data.slots, slotKinds, content);
            else if (part == "ik") readReachChannels(animation, content);
            else if (part == "ffd") readShapes(animation, content);
            else if (part == "draworder" || part == "drawOrder") readOrders(animation, content);
            else if (part == "events") readEvents(animation, content);
            else leftOut.insert(part);
        });
        data.animations.push_back(std::move(animation));
    }

    template<class Target, size_t count>
    void readChannels(SkeletonData::Animation& animation, const std::vector<Target>& targets,
                      const Kind (&kinds)[count], const Json& content) {
        eachMember(content, [&](const std::string& targetName, const Json& channels) {
            int target = indexOf(targets, targetName);
            eachMember(channels, [&](const std::string& kindName, const Json& keys) {
                auto kind = std::find_if(std::begin(kinds), std::end(kinds),
                                         [&](auto& one) { return kindName == one.name; });
                if (target < 0 || kind == std::end(kinds)) return void(leftOut.insert(kindName));
                readChannel(animation, *kind, target, keys);
            });
        });
    }
    void readReachChannels(SkeletonData::Animation& animation, const Json& content) {
        eachMember(content, [&](const std::string& name, const Json& keys) {
            int reach = indexOf(data.reaches, name);
            if (reach < 0) return;
            for (auto& kind : reachKinds) readChannel(animation, kind, reach, keys);
        });
    }
    void readShapes(SkeletonData::Animation& animation, const Json& skins) {
        eachMember(skins, [&](const std::string& skin, const Json& pictures) {
            eachPicture(pictures, [&](int slot, const std::string& name, const Json& keys) {
                int mesh = picture(slot, name);
                if (mesh >= 0 && data.pictures[static_cast<size_t>(mesh)].skin == skin)
                    readChannel(animation, shape, mesh, keys);
            });
        });
    }
    void readChannel(SkeletonData::Animation& animation, const Kind& kind, int target, const Json& keys) {
        Channel channel{kind.property, target};
        eachElement(keys, [&](const Json& key) { channel.keys.push_back(readKey(kind, target, key)); });
        if (channel.keys.empty()) return;
        sortByTime(channel.keys);
        animation.duration = std::max(animation.duration, channel.keys.back().time);
        animation.channels.push_back(std::move(channel));
    }
    SkeletonData::Key readKey(const Kind& kind, int target, const Json& from) {
        SkeletonData::Key key{numberOf(from, "time")};
        switch (kind.property) {
        case Channel::Tint: key.value = colorOf(from); break;
        case Channel::Show: key.value[0] = static_cast<float>(picture(target, textOf(from, "name"))); break;
        case Channel::FlipX:
        case Channel::FlipY:
        case Channel::BendLeft: key.value[0] = flagOf(from, kind.values[0], kind.none != 0); break;
        case Channel::Shape:
            key.value[0] = static_cast<float>(data.shifts.size());
            data.shifts.push_back(
                {static_cast<size_t>(std::max(0.0f, numberOf(from, "offset"))), numbersOf(from, "vertices")});
            break;
        default:
            for (size_t i = 0; i < 2 && kind.values[i]; ++i)
                key.value[i] = numberOf(from, kind.values[i], kind.none);
        }
        key.curve =
            kind.property >= Channel::Show ? SkeletonData::Key::stepped : readCurve(member(from, "curve"));
        return key;
    }
    int readCurve(const Json& from) {
        if (textOf(from) == "stepped") return SkeletonData::Key::stepped;
        if (!from.IsArray() || from.Size() != 4) return SkeletonData::Key::linear;
        std::array<float, 4> control{};
        for (unsigned i = 0; i < 4; ++i) control[i] = numberOf(from[i]);
        auto [place, isNew] = curves.try_emplace(control, static_cast<int>(data.curves.size()));
        if (isNew) data.curves.push_back(sampled(control));
        return place->second;
    }

    // A key names only the slots that leave their place, and by how many places.
    void readOrders(SkeletonData::Animation& animation, const Json& keys) {
        eachElement(keys, [&](const Json& from) {
            std::vector<int> order(data.slots.size(), -1);
            std::vector<bool> moved(data.slots.size());
            eachElement(member(from, "offsets"), [&](const Json& one) {
                int slot = indexOf(data.slots, textOf(one, "slot"));
                int place = slot + static_cast<int>(numberOf(one, "offset"));
                if (slot < 0 || place < 0 || place >= static_cast<int>(order.size())) return;
                if (order[static_cast<size_t>(place)] >= 0 || moved[static_cast<size_t>(slot)]) return;
                order[static_cast<size_t>(place)] = slot;
                moved[static_cast<size_t>(slot)] = true;
            });
            size_t next = 0;
            for (int& place : order) {
                if (place >= 0) continue;
                while (moved[next]) ++next;
                place = static_cast<int>(next++);
            }
            animation.orders.push_back({numberOf(from, "time"), std::move(order)});
        });
        sortByTime(animation.orders);
        if (!animation.orders.empty())
            animation.duration = std::max(animation.duration, animation.orders.back().time);
    }

    // Nobody hears them, but they may make an animation longer.
    void readEvents(SkeletonData::Animation& animation, const Json& keys) {
        eachElement(keys, [&](const Json& from) {
            animation.duration = std::max(animation.duration, numberOf(from, "time"));
        });
    }

    SkeletonData& data;
    const Atlas& atlas;
    std::vector<std::string> shownFirst;  // by slot
    std::map<std::pair<int, std::string>, int> places;
    std::map<std::array<float, 4>, int> curves;
};

std::shared_ptr<const SkeletonData> readFiles(std::string_view skeletonFile, std::string_view atlasFile) {
    auto refuse = [](std::string_view file, const char* why) {
        logLine(std::string("Skeleton: ").append(file).append(why));
        return nullptr;
    };
    auto skeletonText = files::read(skeletonFile), atlasText = files::read(atlasFile);
    if (!skeletonText) return refuse(skeletonFile, " is missing");
    if (!atlasText) return refuse(atlasFile, " is missing");
    Atlas atlas = readAtlas(atlasFile, *atlasText);
    if (atlas.empty()) return refuse(atlasFile, " has no pictures");

    rapidjson::Document json;
    json.Parse<rapidjson::kParseIterativeFlag>(skeletonText->data(), skeletonText->size());
    auto data = std::make_shared<SkeletonData>();
    Reader reader(*data, atlas);
    if (json.HasParseError() || !reader.read(json)) return refuse(skeletonFile, " is damaged");
    if (!reader.leftOut.empty()) {
        std::string names;
        for (auto& name : reader.leftOut) names.append(names.empty() ? "" : ", ").append(name);
        logLine(std::string("Skeleton: ").append(skeletonFile).append(" is shown without ").append(names));
    }
    return data;
}

}  // namespace

std::shared_ptr<const SkeletonData> SkeletonData::load(std::string_view skeletonFile,
                                                       std::string_view atlasFile) {
    static std::map<std::pair<std::string, std::string>, std::weak_ptr<const SkeletonData>> loaded;
    auto& known = loaded[{std::string(skeletonFile), std::string(atlasFile)}];
    auto data = known.lock();
    if (!data) known = data = readFiles(skeletonFile, atlasFile);
    return data;
}

const SkeletonData::Animation* SkeletonData::find(std::string_view animation) const {
    int index = indexOf(animations, animation);
    return index < 0 ? nullptr : &animations[static_cast<size_t>(index)];
}

SkeletonData::Moment SkeletonData::find(const Channel& channel, float time) const {
    auto later = std::upper_bound(channel.keys.begin(), channel.keys.end(), time,
                                  [](float moment, const Key& key) { return moment < key.time; });
    const Key& key = later == channel.keys.begin() ? *later : *std::prev(later);
    if (later == channel.keys.begin() || later == channel.keys.end() || key.curve == Key::stepped)
        return {key, key, 0};
    float part = (time - key.time) / (later->time - key.time);
    if (key.curve >= 0) {
        const Curve& curve = curves[static_cast<size_t>(key.curve)];
        float place = part * static_cast<float>(curve.size() - 1);
        size_t before = std::min(static_cast<size_t>(place), curve.size() - 2);
        part = curve[before] + (curve[before + 1] - curve[before]) * (place - static_cast<float>(before));
    }
    return {key, *later, part};
}

std::array<float, 4> SkeletonData::at(const Channel& channel, float time) const {
    auto [key, next, part] = find(channel, time);
    std::array<float, 4> value = key.value;
    if (part == 0) return value;
    for (size_t i = 0; i < value.size(); ++i) {
        float way = next.value[i] - key.value[i];
        if (channel.property == Channel::Rotate) way = std::remainder(way, 360.0f);  // the shorter way
        value[i] += way * part;
    }
    return value;
}
