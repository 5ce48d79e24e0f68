#pragma once

#include "Classes/Colosseum/MatchEnd.h"
#include "Classes/Common/Buttons.h"

// Tells the player what a match has brought, and leaves for the hall.
class ColosseumResultLayer : public Layer {
public:
    static ColosseumResultLayer* create(const MatchEnd& end, std::function<void()> leave) {
        return make<ColosseumResultLayer>(end, std::move(leave));
    }
    bool init(const MatchEnd& end, std::function<void()> leave);
    void onBackKey() override { exit->fire(); }

    static void addTitle(Layer* on, bool won);

private:
    void addCounters(int wins, int points);
    void addWords(const std::string& words);

    Ref<MenuItem> exit;
};
