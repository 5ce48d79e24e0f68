#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Session/Exchange.h"
#include "engine/ui/editbox.h"
#include "engine/ui/tableview.h"

// Asks whether to found a guild, or tells the good news with its emblem. Then "ok" leads to the lobby.
class GuildNewPopup : public Popup {
public:
    enum News { Founded, Joined };

    static GuildNewPopup* create(News news, const std::string& guild) {
        return make<GuildNewPopup>(news, guild);
    }
    static GuildNewPopup* create(const std::string& guild, std::function<void()> ifOk) {
        return make<GuildNewPopup>(guild, std::move(ifOk));
    }
    bool init(News news, const std::string& guild);
    bool init(const std::string& guild, std::function<void()> ifOk);

    static constexpr int price = 30;  // of a new guild, in diamonds
};

// A board that fills the screen below the guild's bar.
class GuildBoard : public Popup {
protected:
    bool setUp(std::string_view title);

    Ref<NineSlice> board;
};

// Founds a guild.
class GuildCreateLayer : public GuildBoard {
public:
    static GuildCreateLayer* create() { return make<GuildCreateLayer>(); }
    bool init();

private:
    void onClickCreate();
    void found();
    void founded(const Exchange::End& end);

    Ref<EditBox> name, introduction;
};

// A guild and its members, for who might like to join it.
class GuildInfoLayer : public GuildBoard {
public:
    static GuildInfoLayer* create(Guild* guild) { return make<GuildInfoLayer>(guild); }
    bool init(Guild* guild);

private:
    void addGuild(Node* box);
    void fillRow(Node* row, int index);
    void onClickJoinBtn();
    void join();

    Ref<Guild> guild;
    std::vector<Guild::Member> members;
    TableView* table = nullptr;
    MenuItem* joinButton = nullptr;
};
