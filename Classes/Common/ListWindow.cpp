#include "Classes/Common/ListWindow.h"

#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"

namespace {
// What scrolls behind it can't be tapped through it.
class Band : public ColorLayer {
public:
    static Band* create(Size size) { return make<Band>(Popup::shade, size); }
    bool init(Color color, Size size) {
        if (!ColorLayer::init(color, size)) return false;
        setTouchEnabled(true);
        setTouchPriority(Menu::priority);
        return true;
    }
    bool onTouchBegan(const Touch& touch) override { return covers(touch.at); }
};
}  // namespace

bool ListWindow::setUp(int color) {
    if (!Popup2::setUp(color)) return false;
    constexpr float border = 10, shadow = 30;
    float wide = width() - 2 * border, bottom = height() - 5 - bandHeight;
    add(Band::create({wide, bandHeight}), {.at = {border, bottom}, .z = 1});
    add(GradientLayer::create(shade, {shade.r, shade.g, shade.b, 0}, {0, -1}, {wide, shadow}),
        {.at = {border, bottom - shadow}, .z = 1});
    return true;
}

void ListWindow::addCaption(std::string_view key) {
    add(fitted(text(key), {.size = 24, .bold = true}, width() - 160), {.at = onBand(width() / 2), .z = 2});
}

// --- a grid -----------------------------------------------------------------------------------------------

bool GridWindow::setUp(int color, float rowHeight) {
    if (!ListWindow::setUp(color)) return false;
    list = setList(GridTable::create(listSize(), {.count = [this] { return countThings(); },
                                                  .columns = 5,
                                                  .step = {145, rowHeight},
                                                  .thing = [this](int index) { return thing(index); },
                                                  .inset = inset,
                                                  .isOnPaper = true}));
    nothing = add(Node::create(), {.at = listSize().middle()});
    return true;
}

void GridWindow::reload(std::string_view ifEmpty) {
    nothing->removeChildren();
    if (countThings() == 0) nothing->add(emptyList(ifEmpty));
    list->reload();
}
