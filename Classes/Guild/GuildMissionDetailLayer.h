#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Guild/GuildMissionLayer.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Session/Exchange.h"

// The guild's open mission of one kind: what to do, how far it is, and what it brings.
class GuildMissionDetailLayer : public Popup {
public:
    // When the mission was completed or given up.
    using Ended = std::function<void(GuildMissionLayer::News news, const std::string& message)>;

    static GuildMissionDetailLayer* create(GuildMissionLayer::Kind kind, Ended ended) {
        return make<GuildMissionDetailLayer>(kind, std::move(ended));
    }
    bool init(GuildMissionLayer::Kind kind, Ended ended);

private:
    // What is in the box; the window's title.
    std::string collectMission();
    std::string adventureMission(const Guild::Mission& mission);
    std::string dungeonMission(const Guild::Mission& mission);
    void setCountBox(const Guild::Mission& mission);
    void showReward();

    void onClickMonsterBtn(MenuItem* monster, const std::string& field);
    void finish();
    void finished(const Exchange::End& end);
    void giveUp();
    void close(GuildMissionLayer::News news, const std::string& message = {});  // the missions have changed

    std::string letter;
    std::vector<Guild::Mission> missions;
    Ended ended;
    Node* box = nullptr;
};
