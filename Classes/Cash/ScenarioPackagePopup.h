#pragma once

#include "Classes/Common/Popup.h"

// Three packages that help with the first and the second story, for real money.
class ScenarioPackagePopup : public Popup {
public:
    static ScenarioPackagePopup* create() { return make<ScenarioPackagePopup>(); }
    bool init();

private:
    void onClickPackage(int package);
};

// What is in one of them. Packages count from 0.
class ScenarioPackageExplainPopup : public Popup {
public:
    static ScenarioPackageExplainPopup* create(int package) {
        return make<ScenarioPackageExplainPopup>(package);
    }
    bool init(int package);
};
