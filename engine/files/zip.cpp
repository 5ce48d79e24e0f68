/*
 * Reads zip archives through minizip, into memory or unpacked below a folder. Opening walks the
 * archive's directory once and notes where each entry lies; these notes don't change afterwards.
 * Both ways of reading share one routine that jumps to a noted place, hands the content on in
 * pieces and checks size and checksum. The minizip handle has a single current entry, so a mutex
 * is held for the whole of such a read.
 */
#include "engine/files/zip.h"

#include "engine/base/text.h"
#include "engine/files/files.h"

#include <algorithm>
#include <minizip/unzip.h>

// What is packed grows up to a thousand times, and who packed it may mean harm.
static constexpr uint64_t largestFile = 64 << 20, largestArchive = 512 << 20;

std::unique_ptr<Zip> Zip::open(const std::string& path) {
    void* archive = unzOpen64(path.c_str());
    // The Zip owns the handle from here on, so it is closed as well when the directory can't be
    // read.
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
    // The keys are views into the strings of `entries`, which may move while that vector grows, so
    // the map is filled only afterwards. Of two entries with one name it keeps the first.
    for (size_t i = 0; i < found.size(); ++i) places.emplace(entries[i], found[i]);
    return true;
}

std::optional<std::string> Zip::read(std::string_view name) {
    std::string content;
    auto take = [&](std::string_view piece) { return content.append(piece), true; };
    return readPieces(name, take) ? std::optional(std::move(content)) : std::nullopt;
}

bool Zip::readPieces(std::string_view name, const Take& take) {
    auto place = places.find(name);
    if (place == places.end()) return false;
    auto [offset, number, size] = place->second;
    // Held while `take` runs too: a `take` that read from the same Zip would wait for itself.
    std::lock_guard guard(lock);
    unz64_file_pos position{offset, number};
    uint64_t left = size;
    bool whole = size <= largestFile && unzGoToFilePos64(archive, &position) == UNZ_OK &&
                 unzOpenCurrentFile(archive) == UNZ_OK;
    if (whole) {
        char piece[16 * 1024];
        int got = 0;
        while (whole && (got = unzReadCurrentFile(archive, piece, sizeof piece)) > 0) {
            auto length = static_cast<size_t>(got);
            // 40000 bytes come as 16384, 16384 and 7232, which brings `left` to 0. A piece that is
            // too long isn't handed on; `left` wraps then, but `whole` is already false.
            whole = length <= left && take({piece, length});  // the size that the archive tells may be a lie
            left -= length;
        }
        // Closing stands first in the chain, so it also happens after a failure.
        whole =
            unzCloseCurrentFile(archive) == UNZ_OK && whole && got == 0 && left == 0;  // with its checksum
    }
    if (!whole) logLine("can't unpack " + std::string(name));
    return whole;
}

bool Zip::unpack(const std::string& folder, const std::function<bool(float)>& goOn) {
    uint64_t size = 0;
    // Without the cap, two entries that claim 2^63 bytes each would wrap the sum to 0.
    for (auto& [name, place] : places) size += std::min(place.size, largestArchive);
    if (size > largestArchive) {
        logLine("refused to unpack an archive of more than 512 MB");
        return false;
    }
    for (size_t i = 0; i < entries.size(); ++i) {
        const std::string& name = entries[i];
        std::string path = folder + "/" + name;
        if (!files::staysInside(name)) {
            logLine("refused to unpack outside the folder: " + name);
            return false;
        }
        // Both "a/b.png" and "a/" ask for the folder "a" here.
        if (!files::makeFolder(path.substr(0, path.rfind('/')))) return false;
        if (name.back() != '/') {
            files::Writer file(path);
            auto write = [&](std::string_view piece) { return file.add(piece); };
            if (!readPieces(name, write) || !file.finish()) return false;
        }
        if (goOn && !goOn(static_cast<float>(i + 1) / static_cast<float>(entries.size()) * 100)) return false;
    }
    return true;
}
