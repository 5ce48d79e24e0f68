#pragma once

#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/Title.h"

// What another player has, as "social/friend_detail.php" tells of it. The windows of the cave show that
// instead of the player's own.
struct FriendCave {
    explicit FriendCave(const Reply& detail);

    std::vector<Ref<Dragon>> dragons;
    DragonBook book;
    Quest::List quests;
    Card::List cards;
    std::vector<Ref<Honor>> honors;
    Ref<Title> title;  // that is worn, or null
};
