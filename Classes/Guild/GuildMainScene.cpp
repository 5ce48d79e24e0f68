#include "Classes/Guild/GuildMainScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildCommonLayer.h"
#include "Classes/Guild/GuildCreateLayer.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Guild/GuildRankPopup.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"

static const Screen screen{"GuildMainScene", GuildMainScene::createScene};

bool GuildMainScene::init() {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    SoundManager::getInstance()->playBackgroundMusic("BGM/guild_lobby.mp3", true);
    add(Sprite::file("guild_bg.jpg"), {.at = getContentSize().middle()});
    constexpr int unknown = -1;
    bar = add(GuildStatusBar::create(unknown, GuildStatusBar::ToWorldmap));
    auto ask = [this] {
        request(this, "guild/guild_status.php", {}, [this](const Reply& reply) { parseGuildData(reply); },
                {.failed = [this] { run(sequence(wait(2), call([this] { toWorldmap(); }))); }});
    };
    auto failed = [this] {
        Guild::deleteInstance();
        toWorldmap();
    };
    afterSave(this, ask, {.failed = whileAlive(this, failed), .loading = false});
    return true;
}

void GuildMainScene::toWorldmap() { Screens::open("Worldmap", fade(0.3)); }

void GuildMainScene::onBackKey() {
    Guild::deleteInstance();
    toWorldmap();
}

void GuildMainScene::parseGuildData(const Reply& reply) {
    int status = reply.integer("rs", -1);
    if (status == NoGuild) {
        Guild::deleteInstance();
        if (!Guild::deleteGuildData()) notice("systemError");
    }
    Guild* guild = Guild::getInstance();
    if (status >= Member && status <= Invited) {
        guild->status = reply.integer("status");
        guild->no = reply.integer("guild_no");
        guild->name = reply.text("guild_name");
        guild->memberCount = reply.integer("guild_member");
        guild->level = reply.integer("guild_level");
        guild->points = reply.integer("guild_point");
        guild->rank = reply.integer("rank");
    }
    if (status == Member) {
        guild->grade = reply.integer("myGrade");
        if (!Guild::setBufData(reply["bufList"])) notice("systemError");
    }
    guild->money = reply.integer("money");
    guild->setMatrix(reply["cost"]);
    initWidget(status);
}

// --- what is on it ----------------------------------------------------------------------------------------

void GuildMainScene::initWidget(int status) {
    bar->remove();
    bar = add(GuildStatusBar::create(status, GuildStatusBar::ToWorldmap));
    panel = add(Sprite::frame("guild/guild_main_bg"), {.at = getContentSize().middle() + Point{0, -20}});

    constexpr const char* infos[] = {"guild_main_join_x", "guild_main_guild_member", "guild_main_join_ing",
                                     "guild_main_join_invite", "guild_main_join_x"};
    const Guild* guild = Guild::getInstance();
    bool known = status >= 0 && status < std::ssize(infos);
    Node* own = addBox(0, {"guild_main_my_guild", known ? infos[status] : nullptr, guild->memberCount},
                       guildEmblem());
    addOwn(own, status);

    auto addButton = [](Node* box, MenuItemRounded* item) {
        item->setContentSize({150, 40});
        box->add(Menu::of(item), {.at = {box->width() / 2, 50}});
        return item;
    };
    Node* all = addBox(1,
                       {"guild_main_all_guild",
                        status == Member ? "guild_main_ranking" : "guild_main_join_info", guild->rank},
                       Sprite::frame("guild/guild_all"));
    addButton(all, button(
                       "guild_main_guild_ranking", [this] { open(GuildRankPopup::create()); },
                       ButtonColor::Style8));
    Node* war = addBox(2, {"guild_main_fight", guild->no < 1 ? "guild_main_join_info" : "guild_raid_join"},
                       Sprite::frame("guild/guild_war_on"));
    MenuItem* fight = addButton(war, button("guild_raid_join", {}, ButtonColor::Cancel));
    fight->setEnabled(false);
}

Node* GuildMainScene::addBox(int place, const Box& look, Node* icon) {
    Sprite* box = panel->add(Sprite::frame("guild/guild_mainbox"));
    box->setAnchor({0, 0.5f});
    box->setPosition({(box->width() + 7) * static_cast<float>(place) + 50, panel->height() / 2 - 10});
    Point middle = box->getContentSize().middle();
    float room = box->width() - 20;
    box->add(icon, {.at = middle + Point{0, 25}});
    box->add(fitted(text(look.title), {.size = 30, .color = {98, 50, 38}}, room),
             {.at = {middle.x, box->height() - 20}, .anchor = {0.5f, 1}});
    if (look.info)
        box->add(fitted(text(look.info, look.value), {.size = 18, .color = {68, 43, 18}}, room),
                 {.at = middle - Point{0, 48}});
    return box;
}

void GuildMainScene::addOwn(Node* box, int status) {
    struct Choice {
        const char* key;
        ButtonColor color;
        std::function<void()> onTap;
    };
    std::vector<Choice> choices;
    if (status == Member) {
        auto enter = [this] {
            GuildMenuLayer* hall = GuildMenuLayer::create();
            panel->setVisible(false);
            hall->setOnClosed(whileAlive(this, [this] {  // somebody may have come or gone
                panel->remove();
                initWidget(Member);
            }));
            open(hall);
        };
        choices = {{"guild_main_menu", ButtonColor::Style8, enter}};
    } else if (status == Applied) {
        choices = {{"guild_main_cancel", ButtonColor::Style5, [this] { cancelApplication(); }}};
    } else if (status == Invited) {
        choices = {{"agree", ButtonColor::Style4, [this] { acceptInvitation(); }},
                   {"guild_main_reject", ButtonColor::Style5, [this] { rejectInvitation(); }}};
    } else if (status == NoGuild || status == 4) {
        choices = {{"guild_popup_create", ButtonColor::Style8, [this] { open(GuildCreateLayer::create()); }}};
    }
    constexpr float gap = 10;
    auto count = static_cast<float>(choices.size());
    float room = choices.size() > 1 ? 200 : 150;
    float width = (room - gap * (count - 1)) / count, x = (box->width() - room + width) / 2;
    Menu* menu = box->add(Menu::of(), {.at = {0, 0}});
    for (auto& [key, color, onTap] : choices) {
        MenuItem* item = menu->add(button(key, std::move(onTap), color), {.at = {x, 50}});
        item->setContentSize({width, 40});
        x += width + gap;
    }
}

void GuildMainScene::open(Popup* window) { window->show(this, false); }

// --- the player's relation to a guild ---------------------------------------------------------------------

void GuildMainScene::changeMembership(const char* question, Params params,
                                      std::function<void(const Reply&)> onReply) {
    params.push_back(guildNo());
    params.push_back({"member_no", std::to_string(GameManager::getInstance()->getUserNo())});
    ask(text(question), whileAlive(this, [=, this] {
            request(this, "guild/updateMemberState.php", params, onReply, {.wanted = Wanted::AnyReply});
        }));
}

void GuildMainScene::cancelApplication() {
    changeMembership("guild_join_cancel", {{"status", "2"}, {"caseNo", "2"}}, [](const Reply& reply) {
        if (reply.integer("rs") != 1) return notice("guild_member_leave2", openLobby);
        Guild::deleteInstance();
        notice("guild_join_cancel_ok", openLobby);
    });
}

void GuildMainScene::acceptInvitation() {
    changeMembership("guild_manage_accept", {{"status", "1"}}, [this](const Reply& reply) {
        int result = reply.integer("rs", -1);
        if (result == 2) return notice("guild_main_prevent3", openLobby);
        if (result == 3) return noticeText(waitText("guild_create_delay3", reply.integer("time")));
        if (result != 0) return notice("guild_member_leave", openLobby);
        SoundManager::getInstance()->playEffect("create_guild.mp3");
        GuildNewPopup::create(GuildNewPopup::Joined, Guild::getInstance()->name)->show(this);
    });
}

void GuildMainScene::rejectInvitation() {
    changeMembership("guild_manage_reject", {{"status", "3"}, {"caseNo", "4"}},
                     [](const Reply&) { notice("guild_manage_reject2", openLobby); });
}
