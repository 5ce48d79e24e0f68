#pragma once

#include "Classes/Guild/GuildCommonLayer.h"

#include <vector>

// A board in the guild's hall on which somebody has written line after line, page after page.
class GuildPagesLayer : public GuildCommonLayer {
protected:
    struct Line {
        std::string number, text, end;  // at the left, and at the right
        Color color = black;
        std::function<void()> onTap = {};
    };
    bool setUp(const char* title, const char* comment, const char* board, const Line& head);
    void setLines(const std::vector<Line>& lines);
    void setPages(int lines, int perPage, int current, std::function<void(int page)> chosen);

private:
    Node *board = nullptr, *written = nullptr, *links = nullptr;
};
