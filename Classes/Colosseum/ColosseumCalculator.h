#pragma once

#include "Classes/Common/Popup.h"

// Now and then the arena wants to see a person: a sum, and keys that lie elsewhere each time.
class ColosseumCalculator : public Popup {
public:
    static ColosseumCalculator* create() { return make<ColosseumCalculator>(); }
    bool init();

private:
    void ask();
    void setEntered(int number);
    void confirm();

    int entered = 0, answer = 0;
    Ref<Label> question, number;
    std::vector<Ref<MenuItem>> digits;
};
