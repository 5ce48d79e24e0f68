#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Fortune/CodePrize.h"
#include "Classes/Model/Item/Card.h"
#include "engine/ui/editbox.h"
#include "engine/ui/tableview.h"

#include <array>

class FortuneButton;

// Turns the code of a card into what it stands for. The player types it, or uses one that came out of a
// present.
class CodeFtPopup : public Popup2 {
public:
    static CodeFtPopup* create() { return make<CodeFtPopup>(); }
    bool init();

private:
    void addCodes();
    void addFields();
    void onTyped(size_t field);
    void onClickInputBtn(std::string letters);
    void onCompleteSendCode(const Reply& reply);
    void showItem();
    void showResult();
    void accept();
    void refuse();
    void onCompleteAccept(const std::vector<Reward>& gain);

    Node* form = nullptr;  // what goes when the code has been understood
    Card::List codes;
    TableView* list = nullptr;
    std::array<EditBox*, 4> fields{};
    FortuneButton* okButton = nullptr;

    std::string code;
    Reply found;  // what it stands for
    CodePrize prize;
    bool isAsked = false;    // whether the server lets it go; the answer was lost
    Node* choice = nullptr;  // to take the prize, or not
    Label* words = nullptr;
};
