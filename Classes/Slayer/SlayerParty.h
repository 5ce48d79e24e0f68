#pragma once

#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Model/Fight/SquadBlow.h"
#include "engine/scene/layer.h"
#include "engine/ui/progress.h"

// Ten dragons with their spirits, in two columns at the sides of the screen. They come from several players:
// the places of those who are still awaited say so.
class SlayerParty : public Layer {
public:
    static SlayerParty* create() { return make<SlayerParty>(); }
    bool init();

    bool join(const Reply& reply);  // who has come since; false: the reply has no party
    bool isComplete() const;
    Dragon* dragonAt(size_t slot) const { return slots[slot].dragon; }
    void showLoss(const SquadBlow& blow);

private:
    struct Slot {
        Ref<Node> picture;
        Ref<ProgressBar> gauge;
        Ref<Dragon> dragon;  // null as long as nobody has come; its hit points are those that it has left
    };
    void place(size_t slot, Node* picture);
    void await(size_t slot);
    void fill(size_t slot, Dragon* dragon, const Spirit& spirit);

    std::array<Slot, SquadBlow::places> slots;
};
