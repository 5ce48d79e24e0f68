#pragma once

#include "Classes/Common/Hub/FieldPopup.h"

struct Field;

// Asks before a field is explored, and shows what can be found there. Exploring takes one point of energy.
class AdventurePopup : public FieldPopup {
public:
    static AdventurePopup* create(const Field& field) { return make<AdventurePopup>(field); }
    bool init(const Field& field);

private:
    void explore(MenuItem* button, const Field& field);
};
