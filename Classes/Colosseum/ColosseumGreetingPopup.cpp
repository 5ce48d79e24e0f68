#include "Classes/Colosseum/ColosseumGreetingPopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

static const Window window{"ColosseumGreetingPopup",
                           [] { return ColosseumGreetingPopup::create(1, [](int) {}); }};

bool ColosseumGreetingPopup::init(int current, Changed toTell) {
    Sprite* panel = Sprite::frame("colosseum/greetings_pop");
    if (!setUp(PopupType::None, panel->getContentSize())) return false;
    selected = current, changed = std::move(toTell);
    add(panel, {.at = getContentSize().middle()});
    add(fitted(text("greeting_text"), {.size = 25, .bold = true, .outline = 2}, width() - 80),
        {.at = {20, height() - 25}, .anchor = {0, 0.5f}});
    addExit("common/exit_3", {width() - 25, height() - 25});
    table = add(TableView::create({width(), height() - 60},
                                  {.count = [] { return greetings; },
                                   .size = {0, 40},
                                   .cell = [this](Node* row, int index) { addRow(row, index + 1); }}),
                {.at = {0, 10}});
    return true;
}

void ColosseumGreetingPopup::addRow(Node* row, int greeting) {
    auto choose = [this, greeting] {
        selected = greeting;
        changed(greeting);
        table->reload();
    };
    MenuItem* box = row->add(Menu::of(), {.at = {0, 0}})
                        ->add(MenuItemCustom::create("colosseum/greetings_box", choose),
                              {.at = row->getContentSize().middle()});
    Point middle = box->getContentSize().middle();
    box->add(fitted(text(format("greetings%d", greeting)), {.size = 15, .bold = true, .color = black},
                    box->width() - 70),
             {.at = middle});
    if (greeting == selected)
        box->add(Sprite::frame("honor/select_mark"), {.at = {box->width(), middle.y}, .anchor = {1, 0.5f}});
}

void ColosseumGreetingPopup::hide() {
    if (isClosing()) return;
    request(getParent(), "colosseum/update_greetings.php", {{"gNo", std::to_string(selected)}},
            [](const Reply&) {}, {.loading = false, .wanted = Wanted::AnyReply});
    Popup::hide();
}
