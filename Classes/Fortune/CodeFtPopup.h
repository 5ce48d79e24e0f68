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
    void onClickInputBtn(std::string letters, int row);
    void onCompleteSendCode(const Reply& reply);
    void showItem();
    void showResult();
    void accept();
    void onCompleteAccept();

    static constexpr int typed = -1;
    Node* form = nullptr;  // what goes when the code has been understood
    Card::List codes;
    TableView* list = nullptr;
    std::array<EditBox*, 4> fields{};
    FortuneButton* okButton = nullptr;

    std::string code;
    int storedCode = typed;
    CodePrize prize;
    bool isConfirmed = false;  // the server has let it go
    Node* choice = nullptr;    // to take the prize, or not
    Label* words = nullptr;
};
