#pragma once

#include "Classes/Manager/Reply.h"
#include "engine/base/object.h"

#include <array>
#include <vector>

class Dragon;

// --- eggs ---------------------------------------------------------------------------------------------

enum EggChange { EggFailed, EggChanged, EggHonor };  // the last: it has also raised an honor
EggChange updateEgg(int no, int change);             // 0 is the egg that is an item
[[nodiscard]] bool updateEggWithComb(int result, int first, int second, int third);
std::vector<Ref<Dragon>> getMyEggs();
std::vector<Ref<Dragon>> getDragonsList();  // without the egg that is an item
bool haveEgg(int no);

// --- the collection book: stages 1 egg, 2 child, 3 grown child, 4 to 6 adult and its capsules

int getBookStage(const Dragon& dragon);      // that this one has reached; 0: not yet met
int getLastBookStage(const Dragon& dragon);  // that its species can reach
int getDragonBook(int stage, int bookNo);
void recordMyDragons();  // as they are now
void updateDragonBook(int stage, int no);
using DragonBook = std::array<std::vector<Ref<Dragon>>, 7>;  // a page for each element, and the special one
DragonBook getDragonsForBook();
DragonBook getDragonsForBookFriends(const Reply& book);
