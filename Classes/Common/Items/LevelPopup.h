#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Dragon/LevelChange.h"

class Dragon;

// The main dragon has reached another level: shows how it has grown. Making the window stores the change, so
// it is made once for each. Null when there is no such level, which the player is told, or when it can't be
// stored.
//     if (auto window = LevelPopup::create(LevelType::Fight, from, to, exp)) window->show(this);
class LevelPopup : public Popup {
public:
    // Without levels it is the next one, or the one before. `then` follows the "ok".
    static LevelPopup* create(LevelType type, int fromLevel = 0, int toLevel = 0, int exp = 0,
                              std::function<void()> then = {}) {
        return make<LevelPopup>(type, fromLevel, toLevel, exp, std::move(then));
    }
    bool init(LevelType type, int fromLevel, int toLevel, int exp, std::function<void()> then);

private:
    void addDragon(const Dragon& dragon);
    void addValues(const LevelChange& change, bool isUp);
    void onClickOk();

    std::function<void()> then;
};
