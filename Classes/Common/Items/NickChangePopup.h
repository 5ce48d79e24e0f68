#pragma once

#include "Classes/Common/FormPopup.h"

// Asks for a new nickname. What the server refuses can be corrected, and costs nothing.
class NickChangePopup : public FormPopup {
public:
    static NickChangePopup* create(Node* over, std::function<void()> then) {
        return make<NickChangePopup>(over, std::move(then));
    }
    bool init(Node* over, std::function<void()> then);

private:
    void changeNickname(const std::string& nickname);

    std::function<void()> then;
};
