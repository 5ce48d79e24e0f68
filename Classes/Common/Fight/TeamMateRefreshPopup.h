#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Dragon/Dragon.h"

// Asks the server for other bots, who cost gold: twice as much for each time that it has counted.
class TeamMateRefreshPopup : public Popup {
public:
    using Bots = std::vector<Ref<Dragon>>;
    static TeamMateRefreshPopup* create(const std::string& path, int rerolls,
                                        std::function<void(Bots)> then) {
        return make<TeamMateRefreshPopup>(path, rerolls, std::move(then));
    }
    bool init(const std::string& path, int rerolls, std::function<void(Bots)> then);

private:
    void askForBots(const std::string& path);

    int price = 0;
    std::function<void(Bots)> then;
};

std::vector<Ref<Dragon>> readBots(const Reply& reply);
