#include "Classes/Guild/GuildPagesLayer.h"

#include "Classes/Common/PageLinks.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Common/Widgets.h"

static constexpr float lineHeight = 29;

static void write(Node* line, const auto& words) {
    constexpr float left = 8, afterNumber = 60, endWidth = 110;
    TextStyle style{.size = 17, .color = words.color};
    float y = line->height() / 2, start = words.number.empty() ? left : afterNumber;
    line->add(fitted(words.number, style, afterNumber - left - 6), {.at = {left, y}, .anchor = {0, 0.5f}});
    line->add(Label::create(cutToWidth(words.text, line->width() - start - endWidth + 10, style.size), style),
              {.at = {start, y}, .anchor = {0, 0.5f}});
    // Set smaller as long as it can be read, and only then cut.
    line->add(fitted(cutToWidth(words.end, 1.5f * endWidth, style.size), style, endWidth - left),
              {.at = {line->width() - left, y}, .anchor = {1, 0.5f}});
}

bool GuildPagesLayer::setUp(const char* title, const char* comment, const Line& head) {
    if (!GuildCommonLayer::setUp(title, comment)) return false;
    board = addPaper();
    NineSlice* top = board->add(NineSlice::frame("scale9/pop_head_thin", {}, {board->width(), 34}),
                                {.at = {board->width() / 2, board->height() - 12}});
    top->setColor({84, 62, 50});
    write(top, head);
    return true;
}

static constexpr float linksHeight = 44;  // at the lower edge

void GuildPagesLayer::setLines(const std::vector<Line>& lines) {
    if (written) written->remove();
    written = board->add(Menu::of(), {.at = {0, 0}});
    float y = board->height() - 46;
    for (const Line& line : lines) {
        MenuItem* item = written->add(MenuItem::area({board->width(), lineHeight}, line.onTap),
                                      {.at = {board->width() / 2, y}});
        write(item, line);
        y -= lineHeight;
    }
    float free = y + lineHeight / 2 - linksHeight;
    written->add(paperMark(free), {.at = {board->width() / 2, linksHeight + free / 2}, .z = -1});
}

void GuildPagesLayer::setPages(int lines, int perPage, int current, std::function<void(int page)> chosen) {
    if (links) links->remove();
    links = board->add(PageLinks::create(lines / perPage + (lines % perPage > 0), current, std::move(chosen)),
                       {.at = {board->width() / 2, 25}});
}
