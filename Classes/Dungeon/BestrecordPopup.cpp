#include "Classes/Dungeon/BestrecordPopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"

static const Window window{"BestrecordPopup",
                           [](int isRecord) { return BestrecordPopup::create(isRecord == 0, 21, 4472); }};

bool BestrecordPopup::init(bool isRecord, int level, int points) {
    Label* words = Label::create(text(isRecord ? "dungeonMsg1" : "dungeonMsg2", level, points),
                                 {.size = 18, .color = black, .box = {430, 0}});
    float top = isRecord ? 140 : 30;  // for the picture
    if (!setUp(PopupType::Plain, {480, top + words->height() + 90})) return false;
    add(words, {.at = {width() / 2, height() - top}, .anchor = {0.5f, 1}});
    if (isRecord) {
        Sprite* ribbon = add(Sprite::frame("common/ribbon"), {.at = {width() / 2, height()}});
        ribbon->add(Sprite::frame("under/txt_bestrecord"),
                    {.at = ribbon->getContentSize().middle() + Point{0, 14}});
        Sprite* box = add(Sprite::frame("common/pop_item_box"), {.at = {width() / 2, height() - 85}});
        box->add(Sprite::frame("colosseum/icon_ranking_point"), {.at = box->getContentSize().middle()});
    }
    addButtons(button("ok", [this] { hide(); }));
    return true;
}
