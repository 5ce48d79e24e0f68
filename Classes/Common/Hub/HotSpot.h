#pragma once

#include "Classes/Common/Buttons.h"

// A place on a map to tap: the ground itself, named by a sign that lies elsewhere. It answers the finger as
// every button does, and its sign grows.
class HotSpot : public MenuItemCustom {
public:
    static HotSpot* create(Size size, Node* sign, OnTap onTap) {
        return make<HotSpot>(size, sign, std::move(onTap));
    }
    bool init(Size size, Node* sign, OnTap onTap);

protected:
    void onPressed() override;
    void onReleased() override;

private:
    Ref<Node> sign;
};
