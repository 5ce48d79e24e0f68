#pragma once

#include "engine/scene/node.h"

#include <functional>
#include <string>

class EditBox;

// A field, and the button that looks for what was typed there. Its place is that of its lower left corner.
class SearchBox : public Node {
public:
    using Search = std::function<void(const std::string& typed)>;

    static SearchBox* create(const std::string& hint, Search search) {
        return make<SearchBox>(hint, std::move(search));
    }
    static SearchBox* forPeople(Search search);  // by their names or codes; never for an empty text
    bool init(const std::string& hint, Search search);
    void clear();

private:
    EditBox* box = nullptr;
};
