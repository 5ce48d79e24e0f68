#include "Classes/Manager/Services.h"

#include "engine/base/text.h"
#include "engine/files/files.h"

#include <map>
#include <sstream>

static std::map<std::string, std::string> read() {
    std::map<std::string, std::string> addresses;
    // Never through the search paths: whoever made a pack of pictures could name the servers, too.
    constexpr auto name = "services.txt";
    for (const auto& file : {files::read(files::writable() + name), files::readPackaged(name)}) {
        std::istringstream lines(file.value_or(""));
        for (std::string service, address; lines >> service >> address;) addresses.emplace(service, address);
    }
    return addresses;
}

std::string services::address(const std::string& service) {
    static const auto& addresses = *new std::map<std::string, std::string>(read());
    auto found = addresses.find(service);
    if (found != addresses.end()) return found->second;
    logLine("services.txt names no address for " + service);
    return {};
}
