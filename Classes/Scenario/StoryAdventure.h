#pragma once

#include "Classes/Common/Fight/Adventure.h"

// The fights below the castle that the story of Zureziz tells of: at the altar, where one monster waits
// behind the other, and with the first darkness. They begin and end in the midst of a chapter.
class StoryAdventure : public Adventure {
public:
    static Scene* createScene(FieldType type, int stage) { return sceneOf<StoryAdventure>(type, stage); }
    bool init(FieldType type, int stage);  // the altar's, from 1 on

    bool setUp(FieldType type) override;
    bool checkEvent(Moment moment) override;

protected:
    void openMap() override;
    std::string placeName() const override;
    bool canRun() const override { return fieldType == FieldType::StoryUnderDungeon; }
    void stun() override {}

private:
    void winAtAltar();
};
