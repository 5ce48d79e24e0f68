#include "Classes/Intro/Intro.h"

bool Intro::init() { return Layer::init(); }
