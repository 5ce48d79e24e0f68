#pragma once

#include "Classes/Common/FormPopup.h"

// Gives a ticket for the castle in the sky to another player, whose code the player knows.
class GiveTicketPopup : public FormPopup {
public:
    static GiveTicketPopup* create() { return make<GiveTicketPopup>(); }
    bool init();

private:
    void giveTicket(const std::string& code);
};
