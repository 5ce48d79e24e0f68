#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Dragon/Dragon.h"

enum class UpgradeType { Capsule, Temple };  // a dragon's first change, and its second

// What a dragon is, and what it would be after its change. "ok" changes it.
class TempleDragonChangeLayer : public Popup {
public:
    static TempleDragonChangeLayer* create(UpgradeType type, int tag, std::function<void()> changed = {}) {
        return make<TempleDragonChangeLayer>(type, tag, std::move(changed));
    }
    bool init(UpgradeType type, int tag, std::function<void()> changed);

private:
    struct Look {
        Node* portrait;
        int level;
        std::array<std::string, 3> values;  // life, attack, defence
        std::string growth;
    };
    void addPanel(float y, const Look& look);
    Look now() const;
    Look then() const;
    void onClickUpgradeBtn();

    UpgradeType type{};
    Ref<Dragon> dragon;
    std::function<void()> changed;
};
