#include "Classes/SkyField/SkyMazeResultPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window window{"SkyMazeResultPopup",
                           [](int wave) { return SkyMazeResultPopup::create(wave ? wave : 10, 12345); }};

// For the ranking.
static const Exchange results{"maze result", {.path = "sky/saveMazeResult.php", .waiting = ""}};

static void openLobby() { Screens::open("SkyMazeLobbyScene", fade(1)); }

bool SkyMazeResultPopup::init(int wave, int damage) {
    if (!setUp(PopupType::Plain, {480, 310})) return false;
    if (!results.promise({{"round_no", std::to_string(wave)}, {"point", std::to_string(damage)}})) {
        once(0, [this] { hide(), notice("systemError", openLobby); });  // the phone has no room for it
        return true;
    }
    Sprite* ribbon = add(Sprite::frame("common/ribbon"), {.at = {width() / 2, height() - 10}, .z = 1});
    ribbon->add(Sprite::frame("language/txt_treasurebox"),
                {.at = ribbon->getContentSize().middle() + Point{0, 14}});
    if (auto prizes = draw(wave); !prizes.empty()) {
        showPrizes(prizes);
    } else {
        Sprite* box = add(Sprite::frame("common/pop_item_box"), {.at = {width() / 2, height() - 110}});
        box->add(Sprite::frame("colosseum/icon_ranking_point"), {.at = box->getContentSize().middle()});
        add(Label::create(text("guild_raid_get_point", damage),
                          {.size = 20, .color = black, .box = {430, 0}}),
            {.at = {width() / 2, 100}});
    }
    addButtons(button("ok", [this](MenuItem* ok) {
        ok->setEnabled(false);
        save();
    }));
    return true;
}

// Every tenth wave brings three things, the others from there on one, maybe many of it.
std::vector<SkyMazeResultPopup::Prize> SkyMazeResultPopup::draw(int wave) {
    constexpr int first = 10, boxes = 3;
    std::vector<int> pool{179, 401, 402, 409, 411};
    std::vector<Prize> prizes;
    if (wave < first) return prizes;
    bool isTenth = wave % first == 0;
    for (int i = 0; i < (isTenth ? boxes : 1); ++i) {
        auto drawn = pool.begin() + roll(static_cast<int>(pool.size()));
        int amount = isTenth ? 1 : 1 + roll(wave);
        Item* item = Item::getItemByNo(*drawn);
        if (item && Item::updateUserItemByNo(*drawn, amount, "왕궁본체 무한미궁 보상"))
            prizes.push_back({item, amount});
        pool.erase(drawn);
    }
    return prizes;
}

void SkyMazeResultPopup::showPrizes(const std::vector<Prize>& prizes) {
    constexpr float step = 150;
    float x = width() / 2 - step * static_cast<float>(prizes.size() - 1) / 2;
    for (auto& [item, amount] : prizes) {
        NineSlice* box = add(NineSlice::frame("scale9/pop_gray", {20, 20, 4, 4}, {120, 110}),
                             {.at = {x, height() - 85}, .anchor = {0.5f, 1}});
        box->add(getItemSpriteMedium(*item), {.at = box->getContentSize().middle()});
        if (amount > 1)
            box->add(countPlate(format("X %d", amount)), {.at = {box->width() - 4, 4}, .anchor = {1, 0}});
        x += step;
    }
    auto name = [&](size_t i) { return prizes[i].item->getName(); };
    std::string words = prizes.size() == 3 ? text("secretRewardMsg", name(0), name(1), name(2))
                                           : text("secretRewardMsg2", name(0));
    add(Label::create(words, {.size = 18, .color = black, .box = {width() - 50, 0}}),
        {.at = {width() / 2, 85}});
}

// Who can't reach the server goes back all the same, and it hears of it later.
void SkyMazeResultPopup::save() {
    if (!results.resume(this, [](const Exchange::End&) { openLobby(); })) openLobby();
}
