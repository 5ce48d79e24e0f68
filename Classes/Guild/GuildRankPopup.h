#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Common/TabGroup.h"
#include "Classes/Model/Player/Guild.h"
#include "engine/ui/tableview.h"

#include <array>

class Reply;

// The guilds by their points of the week, or of all time. A search takes the ranking's place.
class GuildRankList : public Layer {
public:
    static GuildRankList* create(int period) { return make<GuildRankList>(period); }
    bool init(int period);

private:
    struct Ranked {
        Ref<Guild> guild;
        int points = 0;  // of the period
    };
    static Ranked read(const Reply& row);
    void take(const Reply& rows);
    void suggest(const Reply& reply);
    void search(const std::string& name);
    Node* createRow(const Ranked& ranked);

    std::vector<Ranked> guilds;
    TableView* table = nullptr;
};

class GuildRankPopup : public Popup {
public:
    static GuildRankPopup* create() { return make<GuildRankPopup>(); }
    bool init();
    void show(Node* parent, bool animated = true) override;

private:
    void changeTab(int period);

    TabGroup* tabs = nullptr;
    std::array<GuildRankList*, 2> lists{};  // each made when it is first looked at
};
