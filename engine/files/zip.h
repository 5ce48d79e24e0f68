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
    std::optional<std::string> read(std::string_view name);

    // Writes everything below a folder, making the folders it needs. Stops and is false at the first entry
    // that is damaged, can't be written or would leave the folder, or when `goOn` (told the percent done
    // after each entry) says so.
    bool unpack(const std::string& folder, const std::function<bool(float)>& goOn = nullptr);

private:
    struct Place {
        uint64_t offset, number, size;
    };

    explicit Zip(void* opened) : archive(opened) {}
    bool readDirectory();

    void* archive;
    std::mutex lock;  // the library reads one entry at a time
    std::vector<std::string> entries;
    std::unordered_map<std::string_view, Place> places;
};
