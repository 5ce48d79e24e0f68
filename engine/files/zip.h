#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// A zip archive that is read: the app's own, or a pack of pictures that was downloaded. Any thread may ask
// it.
class Zip {
public:
    static std::unique_ptr<Zip> open(const std::string& path);  // null when it isn't there or damaged
    ~Zip();

    const std::vector<std::string>& names() const {
        return entries;
    }  // as they lie in it; folders end in "/"
    bool has(std::string_view name) const { return places.count(name) > 0; }
    std::optional<std::string> read(std::string_view name);  // nothing when it is damaged or far too large

    // Writes everything below a folder, making the folders it needs. Stops and is false at the first entry
    // that is damaged, can't be written or would leave the folder, or when `goOn` (told the percent done
    // after each entry) says so. Doesn't begin with an archive that would fill the disk.
    bool unpack(const std::string& folder, const std::function<bool(float)>& goOn = nullptr);

private:
    struct Place {
        uint64_t offset, number, size;
    };

    explicit Zip(void* opened) : archive(opened) {}
    bool readDirectory();
    using Take = std::function<bool(std::string_view piece)>;
    bool readPieces(std::string_view name, const Take& take);

    void* archive;
    std::mutex lock;  // the library reads one entry at a time
    std::vector<std::string> entries;
    std::unordered_map<std::string_view, Place> places;
};
