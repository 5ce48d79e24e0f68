#include "Classes/Colosseum/ColosseumSelectFriendLayer.h"

#include "Classes/Common/Fight/TeamPicker.h"
#include "Classes/Common/Screens.h"

static const Window window{"ColosseumSelectFriendLayer",
                           [] { return ColosseumSelectFriendLayer::create([](const Duel::Team&) {}); }};

bool ColosseumSelectFriendLayer::init(Chosen chosen) {
    if (!setUp(PopupType::None)) return false;
    Point top{width() / 2, height()};
    add(Sprite::file("colosseum_bg.jpg"), {.at = getContentSize().middle()});
    add(Sprite::frame("colosseum/top_deco"), {.at = top, .anchor = {0.5f, 1}});
    add(Sprite::frame("colosseum/txt_tagmatch"), {.at = top - Point{0, 5}, .anchor = {0.5f, 1}});
    auto start = [this, chosen = std::move(chosen)](const TeamPicker::Cards& cards) {
        Duel::Team team;
        for (auto& card : cards) team.push_back(card->getDragon());
        hide();
        chosen(std::move(team));
    };
    add(TeamPicker::create({.own = Dragon::getMyDragons(Dragon::Mine::GrownOthers)},
                           {.bonuses = false, .remembers = true}, std::move(start)));
    addExit("common/exit_3", {width() - 32, height() - 32});
    return true;
}
