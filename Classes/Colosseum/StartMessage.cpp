#include "Classes/Colosseum/StartMessage.h"

#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/scene/layer.h"

void showStartMsg(Layer* on, const char* key) {
    on->add(ColorLayer::create(black), {.z = 3, .opacity = 0})
        ->run(sequence(fadeTo(1, 170), wait(1), removeSelf()));
    Sprite* box =
        on->add(Sprite::frame("colosseum/tournament_txt_bg"), {.at = on->getContentSize().middle(), .z = 4});
    box->add(fitted(text(key), {}, box->width() - 40), {.at = box->getContentSize().middle()});
    box->setVisible(false);
    box->run(sequence(wait(1), show(), wait(1), removeSelf()));
}
