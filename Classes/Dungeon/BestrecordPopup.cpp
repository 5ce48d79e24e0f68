#include "Classes/Dungeon/BestrecordPopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"

static const Window window{"BestrecordPopup",
                           [](int isRecord) { return BestrecordPopup::create(isRecord == 0, 21, 4472); }};

bool BestrecordPopup::init(bool isRecord, int level, int points) {
    constexpr float crown = 110;
    if (!setUp(PopupType::Plain, {460, 200})) return false;
    std::string words = text(isRecord ? "dungeonMsg1" : "dungeonMsg2", level, points);
    float top = addWords(480, {{words, {.size = 18, .color = black}}}, isRecord ? crown : 0);
    if (isRecord) {
        Sprite* ribbon = add(Sprite::frame("common/ribbon"), {.at = {width() / 2, height()}});
        ribbon->add(Sprite::frame("under/txt_bestrecord"),
                    {.at = ribbon->getContentSize().middle() + Point{0, 14}});
        Sprite* box = add(Sprite::frame("common/pop_item_box"), {.at = {width() / 2, top - crown / 2}});
        box->add(Sprite::frame("colosseum/icon_ranking_point"), {.at = box->getContentSize().middle()});
    }
    addButtons(button("ok", [this] { hide(); }));
    return true;
}
