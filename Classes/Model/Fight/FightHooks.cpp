#include "Classes/Model/Fight/FightHooks.h"

// Before all others: the areas set their hooks while the library is loaded.
[[gnu::init_priority(200)]] FightHooks fightHooks;
