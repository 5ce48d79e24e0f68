#pragma once

#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Model/Item/TreasureBox.h"

// Shows what lay in a box. The player has it already.
//     TreasureBoxPopup::create(TreasureBox::Beach)->show(this);
class TreasureBoxPopup : public PrizePopup {
public:
    // Opens a box; null when that fails, and the player was told.
    static TreasureBoxPopup* create(TreasureBox::Kind kind, std::vector<Reward> known = {}) {
        return create(kind, TreasureBox::open(kind, std::move(known)));
    }
    static TreasureBoxPopup* create(TreasureBox::Kind kind, const TreasureBox& opened) {
        return make<TreasureBoxPopup>(kind, opened);
    }
    bool init(TreasureBox::Kind kind, const TreasureBox& box);
    void hide() override;  // shows first what an egg has earned

protected:
    bool showPrizes(const TreasureBox& box, Node* title, const std::string& comment);

private:
    bool raisedHonor = false;
};

// The same for a present.
class GetPresentPopup : public TreasureBoxPopup {
public:
    static GetPresentPopup* create(int item, const TreasureBox& unpacked, const std::string& code = "") {
        return make<GetPresentPopup>(item, unpacked, code);
    }
    bool init(int item, const TreasureBox& box, const std::string& code);
};
