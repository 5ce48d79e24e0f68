#pragma once

#include "Classes/Common/FormPopup.h"
#include "Classes/Model/Item/Reward.h"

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
    void thank(const std::vector<Reward>& gain);

    Answer answer = Unanswered;  // to the first question
    Ref<MenuItem> buttons[2];
};
