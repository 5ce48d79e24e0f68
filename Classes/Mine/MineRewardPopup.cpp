#include "Classes/Mine/MineRewardPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"

static const Window window{"MineRewardPopup", [] {
                               return MineRewardPopup::create({{3, "C", "", 4}, {7, "R", "", 10}});
                           }};

static std::string makeRewardMsg(const std::vector<mine::Prize>& prizes) {
    std::string message;
    for (const mine::Prize& prize : prizes) {
        const char* kind = prize.kind == "C" ? "mine_contri_reward"
                         : prize.kind == "R" ? "mine_raid_reward"
                                             : "mine_vote_reward";
        message +=
            text("mine_reward", text("mine_floor", prize.floor) + " " + text(kind), prize.name, prize.count);
    }
    while (message.ends_with('\n')) message.pop_back();
    return message;
}

bool MineRewardPopup::init(const std::vector<mine::Prize>& prizes) {
    if (!setUp(PopupType::None)) return false;
    SoundManager::getInstance()->playEffect("guild_buff.mp3");
    Point middle = getContentSize().middle();
    scroll = add(ParchmentPaper::create(0.8), {.at = middle, .scale = 0.5f});
    if (!mine::give(prizes)) {
        once(0, [this] { hide(), notice("systemError"); });
        return true;
    }
    contents = add(createContents(prizes), {.at = middle});
    contents->setVisible(false);
    scroll->run(sequence(together(scaleTo(0.8, 1, stretch), rotateBy(0.8, 720)),
                         call([this] { isSpinning = false; }), wait(0.25), call([this] { paperOpen(); })));
    return true;
}

Node* MineRewardPopup::createContents(const std::vector<mine::Prize>& prizes) {
    Node* all = Node::create();
    bool isOne = prizes.size() == 1;
    Label* message = all->add(Label::create(makeRewardMsg(prizes),
                                            {.size = isOne ? 20.0f : 18.0f, .color = black, .box = {380, 0}}),
                              {.at = {0, isOne ? -70.0f : 0}, .anchor = {0.5f, 0.5f}});
    if (!isOne) {
        stretch = (message->height() + 50) / scroll->height();
        return all;
    }
    constexpr Point light{0, 30};
    all->add(Sprite::frame("skypalace/card_ef_normal"), {.at = light, .scale = 0.3f});
    all->add(Sprite::frame("skypalace/card_ef_high"), {.at = light, .scale = 0.5f})
        ->run(forever(rotateBy(1, 90)));
    all->add(Sprite::frame("skypalace/devine_icon"), {.at = light, .scale = 1.5f});
    return all;
}

void MineRewardPopup::paperOpen() {
    scroll->setScale(1, stretch);
    scroll->open();
    contents->run(sequence(wait(0.5), ::show()));
}

bool MineRewardPopup::onTouchBegan(const Touch&) {
    if (scroll->isMoving()) return false;
    if (scroll->isOpen()) {
        hide();
    } else if (isSpinning) {
        isSpinning = false;
        scroll->stopActions();
        scroll->setRotation(0);
        paperOpen();
    }
    return true;
}

void MineRewardPopup::onBackKey() { onTouchBegan({}); }
