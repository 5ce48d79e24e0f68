#pragma once

#include "Classes/Common/Fight/Adventure.h"

// The first fight of all, which can't be lost. Guides explain it, and what comes after it.
class TutorialAdventure : public Adventure {
public:
    static Scene* createScene() { return sceneOf<TutorialAdventure>(); }
    bool init() { return setUp(FieldType::Tutorial); }

    void showFightRunBtn() override;
    void showFightWin() override;

protected:
    void openMap() override;
    Monster* meet() override;
    void setMonsterStat() override;
    bool canRun() const override { return false; }
};
