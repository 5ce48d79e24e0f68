#include "Classes/SkyCastle/EnterSkyCastlePopup.h"

#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Item/Deals.h"
#include "engine/base/events.h"
#include "engine/draw/skeleton.h"

static const Window window{"EnterSkyCastlePopup", [] { return EnterSkyCastlePopup::create(); }};

bool EnterSkyCastlePopup::init() {
    if (!setUp(PopupType::Plain, {420, 270})) return false;
    if (Skeleton* hector = add(Skeleton::create("npc/hector.json", "npc/hector.atlas"),
                               {.at = {width() + 40, -110}, .z = -1}))
        hector->play(0, "hector_normal_wait", true);
    Label* words = add(Label::create(text("sky_scenario_enter"), {.color = black, .box = {width() - 60, 0}}),
                       {.at = {width() / 2, height() - 30}, .anchor = {0.5f, 1}});
    if (const Item* item = Item::getItemByNo(deals::skyTicket)) {
        MenuItem* ticket =
            MenuItemCustom::of(getItemSpriteMedium(*item), [this](MenuItem* tapped) { showHint(tapped); });
        ticket->setAnchor({0.5f, 1});
        add(Menu::of(ticket), {.at = {width() / 2, words->getBoundingBox().y - 5}});
        if (!Item::getMyEtcItem(deals::skyTicket)) ticket->getPicture()->setColor({110, 110, 110});
    }
    addButtons(button("ok", [this] {
        hide();
        events::tell("enter_sky_castle");
    }));
    setCloser(nullptr);  // to go back is not to go in
    return true;
}

void EnterSkyCastlePopup::showHint(MenuItem* ticket) {
    ticket->setEnabled(false);
    constexpr Size size{140, 100};
    Node* hint = ticket->add(ColorLayer::create({0, 0, 0, 200}, size),
                             {.at = {-8 - size.width, ticket->height() - size.height}});
    hint->add(Label::create(text("sky_scenario_enter2"), {.size = 18, .box = {130, 0}}),
              {.at = hint->getContentSize().middle()});
    ticket->once(1, [=] {
        hint->remove();
        ticket->setEnabled(true);
    });
}
