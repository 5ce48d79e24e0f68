#include "Classes/Common/Hub/ChatButton.h"

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/SystemApp.h"

void addChatButton(Layer* hub) {
    if (!SystemApp::hasSkyUpdate() || Market::current().isSmall) return;
    Point corner{12, hub->height() - 12};
    MenuItem* button = MenuItemCustom::create("chat/wh1_chat_1", [] { Screens::openWindow("ChatLayer"); });
    hub->add(Menu::of(), {.at = {0, 0}})->add(button, {.at = corner, .anchor = {0, 1}});
    hub->add(Screens::createPiece("ChatSmallLayer", hub),
             {.at = corner + Point{button->width() + 4, 0}, .anchor = {0, 1}});
}
