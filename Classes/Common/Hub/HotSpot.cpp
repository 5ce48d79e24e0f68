#include "Classes/Common/Hub/HotSpot.h"

bool HotSpot::init(Size size, Node* named, OnTap onTap) {
    sign = named;
    if (!MenuItemCustom::init(nullptr, std::move(onTap))) return false;
    setContentSize(size);
    return true;
}

void HotSpot::onPressed() {
    MenuItemCustom::onPressed();
    if (sign) sign->run(scaleTo(0.05, 1.12f));
}

void HotSpot::onReleased() {
    MenuItemCustom::onReleased();
    if (sign) sign->run(scaleTo(0.1, 1));
}
