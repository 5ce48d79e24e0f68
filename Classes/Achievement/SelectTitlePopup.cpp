#include "Classes/Achievement/SelectTitlePopup.h"

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "engine/base/text.h"

static const Window window{"SelectTitlePopup", [] { return SelectTitlePopup::create(); }};

static constexpr Point corner{80, 70};
static constexpr float strip = 30;  // below the list

bool SelectTitlePopup::init() {
    if (!setUp(PopupType::None)) return false;
    setIsBlockBg(false);
    Node* panel = add(Sprite::frame("language/select_title_bg"), {.at = corner, .anchor = {0, 0}});
    std::string count = format("%d/%d", Title::getMyTitleCount(false), Title::getMyTitleCount(true));
    panel->add(Label::create(count, {.size = 20, .bold = true, .color = black}),
               {.at = {panel->width() - 18, panel->height() - 40}, .anchor = {1, 1}});
    list = panel->add(TableView::create({panel->width(), panel->height() - 60 - strip},
                                        {.count = [this] { return static_cast<int>(titles.size()); },
                                         .size = {0, 32},
                                         .cell = [this](Node* cell, int index) { addTitle(cell, index); }}),
                      {.at = {0, strip}});
    follow(this, [this] { titles = Title::getTitleList(), list->reload(); });
    return true;
}

void SelectTitlePopup::addTitle(Node* cell, int index) {
    const Title& title = *titles[index];
    MenuItem* plate =
        MenuItemCustom::create("honor/title_textbox", [no = title.no] { (void)Title::setTitleCheck(no); });
    plate->setEnabled(title.got);
    plate->add(fitted(Title::getMyEqTitleName(title.honor, title.honorLevel),
                      {.size = 17, .bold = true, .color = title.got ? black : Color{150, 140, 130}},
                      plate->width() - 55),
               {.at = plate->getContentSize().middle()});
    if (title.worn)
        plate->add(Sprite::frame("honor/select_mark"),
                   {.at = {plate->width() - 4, plate->height() / 2}, .anchor = {1, 0.5f}});
    cell->add(Menu::of(plate), {.at = {113, cell->height() / 2}});
}

bool SelectTitlePopup::onTouchBegan(const Touch& touch) {
    float fromCorner = touch.at.y - corner.y;
    if (touch.at.x > 350 || (fromCorner >= 0 && fromCorner < strip)) hide();
    return true;
}
