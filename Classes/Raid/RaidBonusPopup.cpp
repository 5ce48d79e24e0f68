#include "Classes/Raid/RaidBonusPopup.h"

#include "Classes/Common/Items/Smoke.h"
#include "Classes/Common/Pictures/RewardPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"

static const Window window{"RaidBonusPopup", [] { return RaidBonusPopup::create({Reward::Item, 17, 3}); }};

bool RaidBonusPopup::init(const Reward& reward) {
    if (!setUp(PopupType::Plain, {366, 265})) return false;
    setIsBlockBg(false);
    Point top{width() / 2, height()};
    add(Sprite::frame("common/ribbon"), {.at = top});
    add(Sprite::frame("honor/txt_achieved"), {.at = top + Point{0, 14}});
    box = add(Sprite::frame("common/pop_item_box"), {.at = {width() / 2, 184}});
    okButton = button("ok", [this] { hide(); });
    okButton->setEnabled(false);
    addButtons(okButton.get());
    box->add(smoke(1, [this, reward] { reveal(reward); }),
             {.at = box->getContentSize().middle(), .scale = 0.7f});
    return true;
}

static std::string wordsFor(const Reward& reward) {
    std::string name = Reward{reward.kind, reward.no}.name();  // without the amount
    switch (reward.kind) {
    case Reward::Gold: return text("raidMsg5", reward.amount);
    case Reward::RankPoints: return text("rankingPointEarned", reward.amount);
    case Reward::Egg: return text("raidMsg4", Dragon::getDragon(reward.no)->getName());
    default: return text(reward.amount == 1 ? "raidMsg6" : "raidMsg7", name);
    }
}

void RaidBonusPopup::reveal(const Reward& reward) {
    okButton->setEnabled(true);
    if (Sprite* picture = pictureOf(reward)) box->add(picture, {.at = box->getContentSize().middle()});
    add(Label::create(wordsFor(reward), {.size = 18, .bold = true, .color = black, .box = {width() - 40, 0}}),
        {.at = {width() / 2, 92}});
}
