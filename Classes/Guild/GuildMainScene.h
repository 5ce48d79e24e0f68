#pragma once

#include "Classes/Common/Buttons.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/Reply.h"
#include "engine/scene/scene.h"

class GuildStatusBar;
class Popup;

// The guild's lobby: the own guild, all others and the war. Each visit asks the server how things stand.
class GuildMainScene : public Layer {
public:
    static Scene* createScene() { return Scene::of(create()); }
    static GuildMainScene* create() { return make<GuildMainScene>(); }
    bool init();
    void onBackKey() override;

private:
    void toWorldmap();
    void parseGuildData(const Reply& reply);
    void initWidget(int status);

    struct Box {
        const char *title, *info;
        int value = 0;  // in the info
    };
    Node* addBox(int place, const Box& box, Node* icon);
    void addOwn(Node* box, int status);
    void open(Popup* window);

    void changeMembership(const char* question, Params params, std::function<void(const Reply&)> onReply);
    void cancelApplication();
    void acceptInvitation();
    void rejectInvitation();

    Node* panel = nullptr;
    GuildStatusBar* bar = nullptr;
};
