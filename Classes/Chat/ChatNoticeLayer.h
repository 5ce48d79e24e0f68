#pragma once

#include "engine/draw/label.h"
#include "engine/scene/layer.h"

#include <deque>

// A strip at the top of the screen, through which notices run one after the other. It goes with the last one.
class ChatNoticeLayer : public ColorLayer {
public:
    static void show(const std::string& text);
    bool init();

private:
    void showMessage();

    std::deque<std::string> waiting;
    Label* label = nullptr;
};
