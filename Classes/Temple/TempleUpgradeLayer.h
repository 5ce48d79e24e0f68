#pragma once

#include "Classes/Common/Popup.h"

class Dragon;

// Dragons that have changed once can do so again, for a temple stone.
class TempleUpgradeLayer : public Popup {
public:
    static TempleUpgradeLayer* create() { return make<TempleUpgradeLayer>(); }
    bool init();

private:
    void showStage(const std::string& words, Node* portrait, MenuItem* button);
    void chooseDragon();
    void onChanged(const Dragon& before);

    Ref<Node> stage;
};

// Those that are ready for it.
class TempleCapsuleDragonListPopup : public Popup2 {
public:
    using Changed = std::function<void(const Dragon& before)>;
    static TempleCapsuleDragonListPopup* create(Changed changed = {}) {
        return make<TempleCapsuleDragonListPopup>(std::move(changed));
    }
    bool init(Changed changed);
};
