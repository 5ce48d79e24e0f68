#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Dragon/LevelChange.h"

class Dragon;

// The main dragon has reached another level: shows how it has grown.
//     if (auto change = LevelChange::apply(LevelType::Fight, from, to, exp))
//         LevelPopup::create(*change)->show(this);
class LevelPopup : public Popup {
public:
    // `then` follows the "ok".
    static LevelPopup* create(const LevelChange& change, std::function<void()> then = {}) {
        return make<LevelPopup>(change, std::move(then));
    }
    bool init(const LevelChange& change, std::function<void()> then);

private:
    void addDragon(const Dragon& dragon);
    void addValues(const LevelChange& change, bool isUp);
    void onClickOk();

    std::function<void()> then;
};
