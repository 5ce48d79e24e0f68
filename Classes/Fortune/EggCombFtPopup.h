#pragma once

#include "Classes/Fortune/SlotPopup.h"

#include <array>
#include <optional>

// Three eggs become another one, if they are the right ones or the player is lucky.
class EggCombFtPopup : public SlotPopup {
public:
    static EggCombFtPopup* create() { return make<EggCombFtPopup>(); }
    bool init();

private:
    std::vector<Thing> thingsFor(int slot) override;
    void choose(int slot, int no) override;
    void finish() override;

    std::array<std::optional<int>, 3> chosen;  // by slot
};
