#pragma once

#include "Classes/Guild/War/Guardian.h"
#include "engine/draw/label.h"
#include "engine/scene/scene.h"
#include "engine/ui/tableview.h"

#include <optional>

// The war of the guilds: each has a guardian, and who has one may attack those of others. Once begun, a war
// goes on against the same guild until its guardian has fallen or the time is over.
class GuildWarLobbyScene : public Layer {
public:
    static Scene* createScene() { return Scene::of(create()); }
    static GuildWarLobbyScene* create() { return make<GuildWarLobbyScene>(); }
    bool init();
    void onBackKey() override;

private:
    struct Event {  // of the wars so far
        WarGuild other;
        bool isAttack, isWon;
    };

    void requestList();
    void parseList(const Reply& reply);
    void search(const std::string& name);
    void fillRow(Node* row, int index);
    const char* obstacleTo(const WarGuild& other) const;  // why it can't be attacked now, or null
    void onClickCell(const WarGuild& other);
    bool isWarOver() const;  // since the list was made
    void showGuardian(const WarGuild& other);
    void showOwn();
    void showLog(const std::vector<Event>& log);

    Ref<Node> panel, ownBox;
    TableView* table = nullptr;
    Label* pieces = nullptr;
    std::vector<WarGuild> guilds;
    std::optional<WarGuild> own;  // with its guardian
    std::optional<WarGuild> enemy;
};
