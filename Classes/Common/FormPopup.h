#pragma once

#include "Classes/Common/Popup.h"
#include "engine/ui/editbox.h"

// A window in which the player types something:
//     bool SignupPopup::init() {
//         if (!setUpForm(PopupType::Main, {460, 300})) return false;
//         setMakerTitle();
//         addField(Id, {230, 200}, {.placeholder = text("loginMent1")});
//         add(Menu::of(button("ok", [this] { onClickOkBtn(); })), {.at = {230, 40}});
//         return true;
//     }
//     void SignupPopup::onClickOkBtn() {
//         std::string id = typed(Id);
//         if (!passes({{!id.empty(), "enterID"}, {id.size() < 20, "idTooLong"}})) return;
//         ...
//     }
class FormPopup : public Popup {
public:
    void setContentSize(Size to) override;

protected:
    // Above the frame, `headroom` of the window's height stays free.
    bool setUpForm(PopupType type, Size size, float headroom = 0, Color titleColor = night);

    EditBox* addField(int tag, Point at, EditOptions options, Size size = {400, 40}, Node* skin = nullptr);
    std::string typed(int tag) const;
    Label* addText(std::string_view text, float y, TextStyle style);  // centred; wraps within the window

    struct Check {
        bool passed;
        const char* otherwise;  // the key of what the player is told
    };
    static bool passes(std::initializer_list<Check> checks);  // tells of the first that didn't

private:
    float freeTop = 0;
};

// Whether a nickname is short enough for all places that show it; tells the player when it isn't.
bool nickFits(std::string_view nickname);
