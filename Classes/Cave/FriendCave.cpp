#include "Classes/Cave/FriendCave.h"

#include "Classes/Model/Dragon/DragonBook.h"
#include "engine/base/text.h"

// The player's table has all honors there are, in their order, as the reply has. What that doesn't tell of
// hasn't been begun.
static std::vector<Ref<Honor>> honorsOf(const Reply& theirs) {
    auto honors = Honor::getMyHonors();
    for (size_t i = 0; i < honors.size(); ++i) {
        Reply their = theirs[i];
        bool isSame = their.integer("honorNo") == honors[i]->no;
        if (!isSame) logLine("FriendCave: an honor is not at its place");
        honors[i]->count = isSame ? their.integer("honorCnt") : 0;
        honors[i]->level = isSame ? std::clamp(their.integer("honorLv"), 0, 5) : 0;
    }
    return honors;
}

static Ref<Title> titleOf(int no) {
    for (auto& title : Title::getTitleList())
        if (title->no == no) return title;
    return nullptr;
}

FriendCave::FriendCave(const Reply& detail) :
    dragons(Dragon::getDragons(detail)),
    book(getDragonsForBookFriends(detail["books"])),
    quests(Quest::getQuestListFriends(detail["quests"])),
    cards(Card::getAllCardsFriends(detail["cards"])),
    honors(honorsOf(detail["honors"])),
    title(titleOf(detail.integer("titles", -1))) {}
