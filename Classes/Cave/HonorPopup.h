#pragma once

#include "Classes/Cave/FriendCave.h"
#include "Classes/Common/Popup.h"

// The honor board: what the player has done so often that it earns a name.
class HonorPopup : public Popup2 {
public:
    static HonorPopup* create(const FriendCave* host = nullptr) { return make<HonorPopup>(host); }
    bool init(const FriendCave* host);

private:
    void addHead(int levels, const Title* worn);
    void addCategory(Node* cell, int category) const;

    std::vector<Ref<Honor>> honors;
};
