#include "engine/base/numbers.h"
#include "engine/base/text.h"
#include "engine/draw/texture.h"
#include "engine/files/files.h"
#include "engine/files/plist.h"

#include <map>
#include <set>

namespace sheets {
namespace {

using Sheet = std::vector<std::pair<std::string, Frame>>;

struct Loaded {
    std::map<std::string, Sheet, std::less<>> sheets;
    std::map<std::string_view, const Frame*> frames;  // of all sheets
    std::set<std::string> complaints;                 // each is made once
};

Loaded& loaded() {
    static Loaded& all = *new Loaded;
    return all;
}

void complain(const char* what, std::string_view name) {
    std::string line = what + std::string(name);
    if (loaded().complaints.insert(line).second) logLine(line);
}

void listFrames(const Sheet& sheet) {
    for (auto& [name, frame] : sheet) loaded().frames[name] = &frame;
}

Frame readFrame(const Plist& entry, Texture* texture) {
    auto [x, y, width, height] = numbersIn<4>(entry["frame"].text());
    auto [right, up] = numbersIn<2>(entry["offset"].text());
    auto [wholeWidth, wholeHeight] = numbersIn<2>(entry["sourceSize"].text());
    Frame frame{
        texture, {x, y, width, height}, entry["rotated"].boolean(), {right, up}, {wholeWidth, wholeHeight}};
    if (frame.size == Size{}) frame.size = {width, height};
    // The file tells the picture's own width and height, also where it lies on its side.
    if (frame.rotated) std::swap(frame.rect.width, frame.rect.height);
    frame.rect = frame.rect.common(Frame::whole(texture).rect);
    return frame;
}

}  // namespace

bool load(std::string_view name) {
    if (loaded().sheets.count(name)) return true;
    auto content = files::read(name);
    if (!content) return complain("no sheet ", name), false;
    Plist file = Plist::parse(*content);
    if (!file["frames"]) return complain("damaged sheet ", name), false;
    std::string picture = file["metadata"]["textureFileName"].text();
    Texture* texture = Texture::load(std::string(name.substr(0, name.rfind('/') + 1)) + picture);
    if (!texture) return false;

    Sheet& sheet = loaded().sheets[std::string(name)];
    for (auto& [frame, entry] : file["frames"]) sheet.emplace_back(frame, readFrame(entry, texture));
    listFrames(sheet);
    return true;
}

const Frame* find(std::string_view name) {
    auto& frames = loaded().frames;
    auto found = frames.find(name);
    size_t folder = name.rfind('/');
    if (found == frames.end() && folder != name.npos && load(std::string(name.substr(0, folder)) + ".plist"))
        found = frames.find(name);
    if (found != frames.end()) return found->second;
    complain("no picture ", name);
    return nullptr;
}

std::vector<std::string> names(std::string_view name) {
    std::vector<std::string> list;
    if (load(name))
        for (auto& [frame, place] : loaded().sheets.find(name)->second) list.push_back(frame);
    return list;
}

void dropUnused() {
    auto& all = loaded().sheets;
    // The sheets let go of their textures for a moment, so that only what shows them counts.
    std::vector<WeakRef<Texture>> textures;
    for (auto& [name, sheet] : all) {
        textures.emplace_back(sheet.empty() ? nullptr : sheet.front().second.texture.get());
        for (auto& [picture, frame] : sheet) frame.texture = nullptr;
    }
    Texture::dropUnused(budget);
    size_t before = all.size();
    auto texture = textures.begin();
    for (auto sheet = all.begin(); sheet != all.end(); ++texture) {
        for (auto& [picture, frame] : sheet->second) frame.texture = texture->get();
        sheet = *texture ? std::next(sheet) : all.erase(sheet);
    }
    if (all.size() == before) return;
    loaded().frames.clear();
    for (auto& [name, sheet] : all) listFrames(sheet);
}

void forgetFiles() {
    Texture::forgetFiles();
    loaded().frames.clear();
    loaded().sheets.clear();
}

}  // namespace sheets
