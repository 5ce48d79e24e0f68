#pragma once

#include "Classes/Common/Fight/DuelLayer.h"
#include "Classes/Common/Popup.h"
#include "Classes/Model/Item/Reward.h"

// A tournament of eight: its room fills, then the player's fights are replayed, and between them the chart
// shows how the others do. Who leaves finds it again in the hall.
class ColosseumTournamentLayer : public Popup {
public:
    // Room 0: looks for a new one. Who has to pay does so once the server has let them in.
    static ColosseumTournamentLayer* create(int room, bool pays) {
        return make<ColosseumTournamentLayer>(room, pays);
    }
    bool init(int room, bool pays);
    void hide() override;

private:
    void join();
    void wait();
    void onReceiveData(const Reply& reply);
    bool onReceiveWaitData(const Reply& reply);  // false: the room is full, or closed
    void leaveWith(const std::string& words);

    Sprite* portraitOf(int slot);
    void onWriteTournamentChart(const Reply& players);
    void onRequestResultData();
    void onReceiveStartData(const Reply& reply);
    void fight();
    void onShowNextRound(bool won);
    void showMatches();
    void showMatch(int match);
    void onShowReward();
    void showFireworks();

    struct Player {
        Ref<Dragon> dragon;
        std::string name;
        Ref<Node> portrait;  // where it stands now on the chart
    };
    std::vector<Player> players;       // by their slots, from 1
    std::vector<int> winners, losers;  // of the seven matches
    Ref<Dragon> mine;
    Duel::Team rivals;
    std::vector<std::deque<FightStep>> fights;  // the player's
    std::vector<Reward> prizes;
    Ref<Sprite> chart;
    Ref<Node> fightLayer;
    MenuItem* exit = nullptr;
    int room = 0, position = 0, joined = 0, round = 0;
    bool pays = false, isWinning = true;
};
