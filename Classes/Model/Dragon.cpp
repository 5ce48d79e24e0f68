#include "Classes/Model/Dragon.h"

DragonHooks dragonHooks;
