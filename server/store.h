#pragma once

#include "server/json.h"

// What the sample world remembers: small documents, each with a kind ("player") and a name of its own.
// Only for the server's thread.
namespace server::store {

void open(std::string folder);  // and finishes what the server was writing when it ended

Json load(std::string_view kind, std::string_view name);  // null when there is none, or it is damaged
void save(std::string_view kind, std::string_view name, const Json& document);
void remove(std::string_view kind, std::string_view name);
std::vector<std::string> names(std::string_view kind);

// What is saved and removed while one lives happens all together in commit(), or never: whatever ends in
// between. Each request is one.
class Step {
public:
    Step();
    ~Step();
    Step(const Step&) = delete;
    [[nodiscard]] bool commit();
};

}  // namespace server::store
