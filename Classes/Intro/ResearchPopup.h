#pragma once

#include "Classes/Common/FormPopup.h"
#include "Classes/Manager/Reply.h"

#include <optional>

// Three questions to the player, paid with diamonds. The title shows them as long as the server asks for it.
class ResearchPopup : public FormPopup {
public:
    static ResearchPopup* create() { return make<ResearchPopup>(); }
    bool init();

private:
    enum Answer { Unanswered = -1, No, Yes };

    void addAnswers();
    void choose(Answer chosen);
    void onClickOkBtn();
    void onUIHandler(const Reply& reply);
    void thank();

    Answer answer = Unanswered;  // to the first question
    Ref<MenuItem> buttons[2];
    std::optional<int> paid;  // diamonds, once the server has taken the answers
};
