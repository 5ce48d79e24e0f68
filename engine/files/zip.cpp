#include "engine/files/zip.h"

#include "engine/base/text.h"
#include "engine/files/files.h"

#include <minizip/unzip.h>

std::unique_ptr<Zip> Zip::open(const std::string& path) {
    void* archive = unzOpen64(path.c_str());
    std::unique_ptr<Zip> zip(archive ? new Zip(archive) : nullptr);
    if (zip && zip->readDirectory()) return zip;
    logLine("not a readable archive: " + path);
    return nullptr;
}

Zip::~Zip() { unzClose(archive); }

bool Zip::readDirectory() {
    unz_global_info64 all;
    if (unzGetGlobalInfo64(archive, &all) != UNZ_OK) return false;
    std::vector<Place> found;
    for (uint64_t i = 0; i < all.number_entry; ++i) {
        unz_file_info64 entry;
        unz64_file_pos place;
        if ((i == 0 ? unzGoToFirstFile(archive) : unzGoToNextFile(archive)) != UNZ_OK) return false;
        if (unzGetCurrentFileInfo64(archive, &entry, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK)
            return false;
        std::string name(entry.size_filename, '\0');
        if (unzGetCurrentFileInfo64(archive, nullptr, name.data(), name.size(), nullptr, 0, nullptr, 0) !=
                UNZ_OK ||
            unzGetFilePos64(archive, &place) != UNZ_OK)
            return false;
        entries.push_back(std::move(name));
        found.push_back({place.pos_in_zip_directory, place.num_of_file, entry.uncompressed_size});
    }
    for (size_t i = 0; i < found.size(); ++i) places.emplace(entries[i], found[i]);
    return true;
}

std::optional<std::string> Zip::read(std::string_view name) {
    auto place = places.find(name);
    if (place == places.end()) return {};
    auto [offset, number, size] = place->second;
    std::lock_guard guard(lock);
    unz64_file_pos position{offset, number};
    std::string content;
    int got = -1;
    if (unzGoToFilePos64(archive, &position) == UNZ_OK && unzOpenCurrentFile(archive) == UNZ_OK) {
        char piece[16 * 1024];  // the size that the archive tells may be a lie, so nothing is reserved by it
        while ((got = unzReadCurrentFile(archive, piece, sizeof piece)) > 0)
            content.append(piece, static_cast<size_t>(got));
        if (unzCloseCurrentFile(archive) != UNZ_OK) got = -1;  // the checksum differs
    }
    if (got == 0 && content.size() == size) return content;
    logLine("damaged in its archive: " + std::string(name));
    return {};
}

bool Zip::unpack(const std::string& folder, const std::function<bool(float)>& goOn) {
    for (size_t i = 0; i < entries.size(); ++i) {
        const std::string& name = entries[i];
        std::string path = folder + "/" + name;
        if (!files::staysInside(name)) {
            logLine("refused to unpack outside the folder: " + name);
            return false;
        }
        if (!files::makeFolder(path.substr(0, path.rfind('/')))) return false;
        if (name.back() != '/') {
            auto content = read(name);
            if (!content || !files::write(path, *content)) return false;
        }
        if (goOn && !goOn(static_cast<float>(i + 1) / static_cast<float>(entries.size()) * 100)) return false;
    }
    return true;
}
