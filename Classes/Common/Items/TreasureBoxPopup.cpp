#include "Classes/Common/Items/TreasureBoxPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/Honor.h"
#include "engine/base/text.h"

static const Window window{"TreasureBoxPopup", [] { return TreasureBoxPopup::create(TreasureBox::Beach); }};

bool TreasureBoxPopup::init(TreasureBox::Kind kind, const TreasureBox& box) {
    bool hasLock = kind == TreasureBox::Secret || kind == TreasureBox::Dark;
    return showPrizes(box, Sprite::frame(hasLock ? "language/txt_secretbox" : "language/txt_treasurebox"),
                      hasLock                      ? text("secretBoxComment")
                      : kind == TreasureBox::Beach ? text("infoMessage")
                                                   : "");
}

// Presents hold one thing or three.
static std::string contents(const std::vector<Reward>& prizes) {
    if (prizes.size() == 1) return text("presentMsg2", prizes[0].name());
    return prizes.size() < 3 ? "" : text("presentMsg1", prizes[0].name(), prizes[1].name(), prizes[2].name());
}

bool GetPresentPopup::init(int item, const TreasureBox& box, const std::string& code) {
    struct Look {
        int item, title;
    };
    constexpr Look looks[] = {{416, 1}, {417, 2}, {418, 3}, {419, 1}, {420, 2}, {421, 3}, {428, 5}, {429, 6}};
    int title = 4;
    for (const Look& look : looks)
        if (look.item == item) title = look.title;
    return showPrizes(box, PrizePopup::title(text(format("open_present%d", title))),
                      code.empty() ? contents(box.prizes) : text("cardCodeGet") + "\n" + code);
}

bool TreasureBoxPopup::showPrizes(const TreasureBox& box, Node* title, const std::string& comment) {
    if (box.prizes.empty()) {
        notice("systemError");
        return false;
    }
    if (!PrizePopup::init(title, box.prizes, comment)) return false;
    raisedHonor = box.raisedHonor;
    return true;
}

void TreasureBoxPopup::hide() {
    Popup* honor = std::exchange(raisedHonor, false)
                     ? Screens::openWindow({"AchievementCompletePopup", Honor::ofEggs})
                     : nullptr;
    if (!honor) return Popup::hide();
    setVisible(false);
    honor->setOnClosed(whileAlive(this, [this] { hide(); }));
}
