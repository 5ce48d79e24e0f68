#include "desktop/archive.h"

#include <minizip/zip.h>

bool makeArchive(const std::string& path, const std::vector<std::pair<std::string, std::string>>& entries) {
    zipFile archive = zipOpen64(path.c_str(), APPEND_STATUS_CREATE);
    if (!archive) return false;
    bool well = true;
    for (auto& [name, content] : entries)
        well =
            well &&
            zipOpenNewFileInZip64(archive, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                                  Z_DEFAULT_COMPRESSION, 0) == ZIP_OK &&
            zipWriteInFileInZip(archive, content.data(), static_cast<unsigned>(content.size())) == ZIP_OK &&
            zipCloseFileInZip(archive) == ZIP_OK;
    return zipClose(archive, nullptr) == ZIP_OK && well;
}
