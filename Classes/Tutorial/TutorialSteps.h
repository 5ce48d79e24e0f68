#pragma once

#include "Classes/Common/Story/Moments.h"
#include "Classes/Model/World/Hub.h"

// A step of the tutorial on one of its hubs.
struct TutorialStep {
    int hub, no;
    bool (*isDue)();
    Moments moments;

    static const TutorialStep* due(int hub, int no);  // null when none begins there
};
