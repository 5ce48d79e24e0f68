#include "Classes/Adventure/FightHooks.h"

FightHooks fightHooks;
