#include "Classes/SkyCastle/GiveTicketPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Session/Request.h"
#include "engine/base/events.h"

static const Window window{"GiveTicketPopup", [] { return GiveTicketPopup::create(); }};

bool GiveTicketPopup::init() {
    if (!setUpForm(PopupType::Plain, {440, 180}, 0, orange)) return false;
    addText(text("giveTicket"), 150, {.size = 24, .bold = true, .color = black});
    EditBox* code =
        addField(1, {width() / 2, 102}, {.placeholder = text("friendCodeEmpty"), .sensitive = true});
    addButtons(button(
                   "give", [=, this] { giveTicket(code->getText()); }, ButtonColor::Style5),
               cancelButton(this));
    return true;
}

void GiveTicketPopup::giveTicket(const std::string& code) {
    Params params{{"code", code}, {"nick", GameManager::getInstance()->getUserNick()}};
    request(this, "sky/give_ticket.php", params, [this](const Reply& reply) {
        struct Answer {
            int code;
            const char* words;
        };
        static constexpr Answer answers[] = {{1, "giveTicketSuccess"},
                                             {-1, "giveToSelf"},
                                             {-2, "wrongCode"},
                                             {-3, "alreadyReceived"},
                                             {-4, "giveCntFull"}};
        constexpr int last = 2;  // so many were given before this one
        hide();
        if (reply.integer("cnt") == last) events::tell("sky_tickets_given");
        const char* words = "networkError2";
        for (const Answer& answer : answers)
            if (reply.integer("r") == answer.code) words = answer.words;
        notice(words);
    });
}
