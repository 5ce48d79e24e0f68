#include "Classes/Guild/GuildPagesLayer.h"

#include "Classes/Common/PageLinks.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Common/Widgets.h"

static constexpr float headHeight = 24, lineHeight = 31;

bool GuildPagesLayer::setUp(const char* title, const char* comment, const char* frame, const Line& head) {
    if (!GuildCommonLayer::setUp(title, comment)) return false;
    board = ground->add(Sprite::frame(frame), {.at = ground->getContentSize().middle() + Point{0, 5}});
    TextStyle style{.size = 18, .color = head.color};
    float top = board->height() - 3;
    board->add(fitted(head.number, style, 70), {.at = {13, top}, .anchor = {0, 1}});
    bool isNumbered = !head.number.empty();
    board->add(fitted(head.text, style, isNumbered ? 150 : 280),
               {.at = {isNumbered ? 170.0f : 26, top}, .anchor = {0, 1}});
    board->add(fitted(head.end, style, 100), {.at = {board->width() - 32, top}, .anchor = {1, 1}});
    return true;
}

static void write(Node* line, const auto& words) {
    constexpr Point left{0, 0.5f};
    constexpr float number = 41, endWidth = 105;
    TextStyle style{.size = 18, .color = words.color};
    float y = line->height() / 2, start = words.number.empty() ? 26 : 86, end = line->width() - endWidth - 8;
    if (words.number.empty() && words.end.empty())
        return (void)line->add(fitted(words.text, style, line->width() - 30), {.at = {line->width() / 2, y}});
    line->add(fitted(words.number, style, 74), {.at = {number, y}});
    // Set smaller as long as it can be read, and only then cut.
    auto add = [&](const std::string& text, float x, float width) {
        line->add(fitted(cutToWidth(text, 1.2f * width, style.size), style, width),
                  {.at = {x, y}, .anchor = left});
    };
    add(words.text, start, end - start - 8);
    add(words.end, end, endWidth);
}

void GuildPagesLayer::setLines(const std::vector<Line>& lines) {
    if (written) written->remove();
    written = board->add(Menu::of(), {.at = {0, 0}});
    float free = board->height() - headHeight;
    for (const Line& line : lines) {
        MenuItem* item = written->add(MenuItem::area({board->width(), lineHeight}, line.onTap),
                                      {.at = {board->width() / 2, free - lineHeight / 2}});
        write(item, line);
        free -= lineHeight;
    }
    written->add(paperMark(free), {.at = {board->width() / 2, free / 2}, .z = -1});
}

void GuildPagesLayer::setPages(int lines, int perPage, int current, std::function<void(int page)> chosen) {
    if (links) links->remove();
    links =
        ground->add(PageLinks::create(lines / perPage + (lines % perPage > 0), current, std::move(chosen)),
                    {.at = {ground->width() / 2, 46}});
}
