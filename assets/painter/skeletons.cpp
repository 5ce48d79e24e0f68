/*
 * Makes moving figures: a skeleton with its animations, an atlas and the texture they share.
 * addSkeletons() adds one job for each figure, and in it a Figure takes its own words off the
 * line, has the parts painted, packs them on a sheet and writes the files from that. A part's
 * number, counted from 1, ties together its slot, its attachment and its place in the atlas. Its
 * name ties it to a bone, which parts of the same name share.
 */
#include "assets/painter/skeletons.h"

#include "assets/painter/complaints.h"
#include "assets/painter/files.h"
#include "assets/painter/sheet.h"

#include <algorithm>
#include <cstdio>
#include <set>

namespace {

// Four digits that count: 1234.56 becomes "1235". The sides of a sheet, at most 4096, come out
// exact.
std::string text(double value) {
    char digits[32];
    std::snprintf(digits, sizeof digits, "%.4g", value);
    return digits;
}

std::string quoted(const std::string& word) { return "\"" + word + "\""; }

std::string joined(const std::vector<std::string>& parts) {
    std::string all;
    for (const std::string& part : parts) all += (all.empty() ? "" : ",") + part;
    return all;
}

// One figure, written in the usual exchange form for 2D skeletons: a skeleton file and an atlas.
class Figure {
public:
    // The line is copied because words are taken out of it. The moves are only referred to and
    // must outlive the figure.
    Figure(const Line& line, const std::vector<Line>& moves) : moves(moves), picture(line) {
        // Answers true for words that are meant for the figure and notes them on the way. They are
        // erased, so that paintParts() gets a plain picture line.
        auto take = [&](const std::string& word) {
            std::string_view value;
            if (option(word, "moves", value)) return family = value, true;
            if (option(word, "as", value)) return prefix = value, true;
            if (word == "mirrored") return mirrored = true;
            return word == "stands" && (stands = true);
        };
        std::erase_if(picture.words, take);
    }

    std::vector<MadeFile> make(const Look& look, const Texts& texts) {
        parts = paintParts(picture, look, texts);
        if (parts.empty()) return {};
        // The first part's image stands for the size of the whole figure, as positions in the
        // parts' images are all read in the same coordinates.
        height = parts[0].image.height();
        rootX = parts[0].image.width() / 2.0;
        // With a height of 256 the root is at 256, the lower edge, if the figure stands, and
        // otherwise at 128.
        rootY = stands ? height : height / 2.0;
        // Packing changes the order, so the number given as name is the way back to the part.
        for (size_t i = 0; i < parts.size(); ++i) sheet.add(std::to_string(i + 1), parts[i].image);
        if (!sheet.pack()) complain(picture.where, "is too large");

        std::string name = picture.words[0], file = name.substr(name.rfind('/') + 1);
        // Skeleton and atlas both read the packed places, so they can be written only after
        // pack().
        return {{"Images/" + name + ".json", skeleton()},
                {"Images/" + name + ".atlas", atlas(file + ".png")},
                {"Images/" + name + ".png", png(sheet.texture())}};
    }

private:
    // With several parts of one name the first is found, and its joint serves for all of them.
    const Part* partOf(const std::string& bone) const {
        auto found =
            std::find_if(parts.begin(), parts.end(), [&](const Part& part) { return part.name == bone; });
        return found == parts.end() ? nullptr : &*found;
    }

    std::string skeleton() const {
        std::vector<std::string> bones, slots, pictures, animations;
        // Parents have to come before their children in the list. The mirroring bone is above
        // "all", so moves of "all" are mirrored too.
        if (mirrored) bones = {R"({"name":"mirror","flipX":true})", R"({"name":"all","parent":"mirror"})"};
        else bones = {R"({"name":"all"})"};
        std::set<std::string> known;
        for (const Part& part : parts) addBone(part, known, bones);
        for (const Sheet::Place& place : sheet.places()) {
            const Part& part = parts[std::stoul(place.name) - 1];
            // Measured from the joint the bone was made from, which for a second part of the same
            // name isn't its own.
            const Part& joint = *partOf(part.name);
            std::string slot = quoted(place.name);
            // From the joint to the middle of the cut picture, with y turned upwards. Joint at 25,
            // 90 and a cut at 20, 40 of 30 by 60 pixels give x = 20 + 15 - 25 = 10 and y = 90 - 40
            // - 30 = 20.
            double x = place.cutX + place.width / 2.0 - joint.x,
                   y = joint.y - place.cutY - place.height / 2.0;
            pictures.push_back(slot + ":{" + slot + ":{\"x\":" + text(x) + ",\"y\":" + text(y) +
                               ",\"width\":" + text(place.width) + ",\"height\":" + text(place.height) +
                               "}}");
        }
        // In the order of the parts and not of the packing, because slots are drawn in the order
        // they are listed.
        for (size_t i = 0; i < parts.size(); ++i)
            slots.push_back("{\"name\":" + quoted(std::to_string(i + 1)) + ",\"bone\":" +
                            quoted(parts[i].name) + ",\"attachment\":" + quoted(std::to_string(i + 1)) + "}");
        for (const Line& move : moves)
            if (move.words[0].starts_with(family + "/"))
                animations.push_back(quoted(prefix + move.words[0].substr(family.size() + 1)) + ":" +
                                     animation(move));
        if (animations.empty()) complain(picture.where, "there are no moves " + family);
        return "{\"bones\":[" + joined(bones) + "],\n\"slots\":[" + joined(slots) +
               "],\n\"skins\":{\"default\":{" + joined(pictures) + "}},\n\"animations\":{" +
               joined(animations) + "}}\n";
    }

    // With the one it hangs on before it.
    void addBone(const Part& part, std::set<std::string>& known, std::vector<std::string>& bones) const {
        // Noted before its parent is visited, so parts that hang on each other in a circle don't
        // recurse for ever.
        if (!known.insert(part.name).second) return;
        // A part that names nothing hangs on the body. The body itself, or a part whose parent
        // isn't found, hangs on "all".
        const Part* on = part.name == "body" ? nullptr : partOf(part.on.empty() ? "body" : part.on);
        if (on) addBone(*on, known, bones);
        // Relative to the parent and upwards: a part at 60, 40 on a body at 50, 100 gets x = 10
        // and y = 60.
        bones.push_back("{\"name\":" + quoted(part.name) + ",\"parent\":" + quoted(on ? on->name : "all") +
                        ",\"x\":" + text(part.x - (on ? on->x : rootX)) +
                        ",\"y\":" + text((on ? on->y : rootY) - part.y) + "}");
    }

    std::string animation(const Line& move) const {
        std::map<std::string, std::vector<std::string>> bones, slots;
        // A word such as "arm.turn" opens a track, and the words with a colon after it are its
        // keys. The first word is the animation's name.
        for (size_t i = 1; i < move.words.size();) {
            size_t dot = move.words[i].find('.');
            std::string part = move.words[i].substr(0, dot), property = move.words[i].substr(dot + 1);
            std::vector<std::string> keys;
            // Stepping over the track's name here moves the outer loop on even if no key follows.
            for (++i; i < move.words.size() && move.words[i].find(':') != std::string::npos; ++i)
                keys.push_back(key(move, property, move.words[i]));
            // One track without keys gives up the whole animation, which is then written empty.
            if (keys.empty()) return complain(move.where, part + "." + property + " has no keys"), "{}";
            // Visibility belongs to slots, so each part of that name gets its own copy; the other
            // properties go to the one bone.
            if (property == "show") {
                for (size_t slot = 0; slot < parts.size(); ++slot)
                    if (parts[slot].name == part)
                        slots[std::to_string(slot + 1)].push_back("\"color\":[" + joined(keys) + "]");
            } else if (part == "all" || partOf(part)) {
                // Parts this figure doesn't have are passed over without complaint, so figures
                // with different parts can share a family of moves.
                bones[part].push_back(quoted(property == "turn"   ? "rotate"
                                             : property == "move" ? "translate"
                                                                  : property) +
                                      ":[" + joined(keys) + "]");
            }
        }
        std::vector<std::string> both;
        for (auto [kind, channels] : {std::pair("bones", &bones), std::pair("slots", &slots)}) {
            std::vector<std::string> list;
            for (const auto& [target, properties] : *channels)
                list.push_back(quoted(target) + ":{" + joined(properties) + "}");
            both.push_back(quoted(kind) + ":{" + joined(list) + "}");
        }
        return "{" + joined(both) + "}\n";
    }

    // Turns "0.5:30!" into a key at half a second with the value 30 that holds until the next. The
    // word is a copy because the mark is cut off.
    std::string key(const Line& move, const std::string& property, std::string word) const {
        bool stays = word.ends_with('!');
        if (stays) word.pop_back();
        size_t colon = word.find(':');
        std::vector<std::string> values = split(word.substr(colon + 1), ',');
        double time = 0, first = 0, second = 0;
        if (!number(word.substr(0, colon), time) || !number(values[0], first) ||
            (values.size() > 1 && !number(values[1], second)))
            complain(move.where, "what does \"" + word + "\" mean?");
        std::string result = "{\"time\":" + text(time);
        if (property == "turn") {
            result += ",\"angle\":" + text(first);
        } else if (property == "show") {
            char colour[16];
            // White with the value as alpha in two hex digits: 0.5 gives 127, and so "ffffff7f".
            std::snprintf(colour, sizeof colour, "ffffff%02x", static_cast<unsigned>(first * 255) & 255);
            result += ",\"color\":" + quoted(colour);
        } else if (property == "move") {
            // Moves are written for a height of 256: 64 on a figure 512 high becomes 128. A
            // missing second value counts as 0.
            result += ",\"x\":" + text(first * height / 256) + ",\"y\":" + text(second * height / 256);
        } else if (property == "scale") {
            // A single value scales both ways.
            result += ",\"x\":" + text(first) + ",\"y\":" + text(values.size() > 1 ? second : first);
        } else {
            complain(move.where, "there is no property " + property);
        }
        // Closes the brace opened with the time. The curve starts and ends slowly.
        return result + (stays ? ",\"curve\":\"stepped\"}" : ",\"curve\":[0.4,0,0.6,1]}");
    }

    // Each part is given as upright and uncut, with no offset, because skeleton() has already
    // placed the cut picture by its own middle.
    std::string atlas(const std::string& page) const {
        std::string result = "\n" + page + "\nsize: " + text(sheet.width) + "," + text(sheet.height) +
                             "\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n";
        for (const Sheet::Place& place : sheet.places()) {
            std::string size = std::to_string(place.width) + ", " + std::to_string(place.height);
            result += place.name + "\n  rotate: false\n  xy: " + std::to_string(place.x) + ", " +
                      std::to_string(place.y) + "\n  size: " + size + "\n  orig: " + size +
                      "\n  offset: 0, 0\n  index: -1\n";
        }
        return result;
    }

    const std::vector<Line>& moves;
    Line picture;
    std::string family, prefix;
    bool stands = false, mirrored = false;
    std::vector<Part> parts;
    // atlas() writes "rotate: false" throughout, so this sheet must not turn its pictures.
    Sheet sheet{false};
    double height = 0, rootX = 0, rootY = 0;
};

}  // namespace

void addSkeletons(std::vector<Job>& jobs, const std::string& version, const std::filesystem::path& assets,
                  const Look& look, const Texts& texts) {
    // Shared by the jobs, which run after this function has returned.
    auto moves = std::make_shared<std::vector<Line>>(readManifest(assets / "moves.txt", "assets/moves.txt"));
    Digest shared;
    shared.add(version);
    // Each figure's digest takes in the whole list of moves, so changing one move changes the
    // digests of all figures.
    for (const Line& move : *moves) shared.add(move.text);
    for (const Line& line : readManifest(assets / "skeletons.txt", "assets/skeletons.txt")) {
        Digest digest = shared;
        digest.add(look.digest(line));
        // Line, moves pointer and text lookup are copied into the job. The look is only referred
        // to and must outlive it.
        jobs.push_back({"skeleton " + line.words[0], digest.text(),
                        [=, &look] { return Figure(line, *moves).make(look, texts); }});
    }
}
