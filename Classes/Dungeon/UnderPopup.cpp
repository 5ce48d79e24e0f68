#include "Classes/Dungeon/UnderPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Travel.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/TabGroup.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Dungeon/DungeonUnderCastleManager.h"
#include "Classes/Dungeon/Dungeons.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

static const Window window{"UnderPopup", [](int tag) {
                               auto index = static_cast<size_t>(tag) % dungeons.size();
                               return UnderPopup::createFor(dungeons[index]);
                           }};

static constexpr Size frame{610, 310};

UnderPopup* UnderPopup::createFor(const Dungeon& dungeon) {
    if (dungeon.field == FieldType::UnderCastle) return CastleDungeonPopup::create(dungeon);
    if (dungeon.field == FieldType::UnderDungeon) return PortalPopup::create(dungeon);
    return create(dungeon);
}

bool UnderPopup::init(const Dungeon& of) {
    if (!setUp(PopupType::ThinTitle, frame, {105, 0, 124})) return false;
    dungeon = &of;
    panel = add(Node::create(), {.at = {0, 0}});
    explain(text(std::string(of.name) + "Item"));
    constexpr float besideTheBoss = 411;
    buttons = addButtons(button("explore", [this] { onClickExploreBtn(); }), cancelButton(this));
    buttons->setPosition({besideTheBoss, buttons->getPosition().y});
    return true;
}

void UnderPopup::explain(const std::string& label) {
    constexpr float right = 575;
    panel->removeChildren();
    panel->add(Sprite::frame(dungeon->boss), {.at = {0, 0}, .anchor = {0, 0}, .z = -1});
    Sprite* plate = panel->add(Sprite::frame("dungeon/dungeon_name_bg"),
                               {.at = {right, frame.height - 40}, .anchor = {1, 1}});
    plate->add(Label::create(text(dungeon->name), {.size = 20, .bold = true}),
               {.at = plate->getContentSize().middle()});
    plate->add(levelBadge(dungeon->spot.level, "adventure/lv_s"), {.at = {20, plate->height() / 2}});
    panel->add(Label::create(text(std::string(dungeon->name) + "Explain"),
                             {.size = 15, .color = black, .box = {plate->width(), 0}}),
               {.at = {right, frame.height / 2 + 12}, .anchor = {1, 0.5f}});
    Sprite* finds = panel->add(Sprite::frame("dungeon/item_list_bg"), {.at = {right, 66}, .anchor = {1, 0}});
    finds->add(fitted(label, {.size = 16, .bold = true}, finds->width() - 16),
               {.at = {finds->width() / 2, finds->height() - 15}});
}

void UnderPopup::onClickExploreBtn() {
    hide();
    explore({"FieldAdventure", dungeon->field});
}

// --- the first darkness -----------------------------------------------------------------------------------

void PortalPopup::onClickExploreBtn() {
    auto enter = [] { explore("ZurezizFightScene"); };
    constexpr int price = 1, wealth = 3;
    hide();
    if (UserStatus::getPortalOpen() || deals::openPortal(0)) return enter();
    auto buy = [enter] {
        if (deals::openPortal(price)) enter();
        else notice("systemError");
    };
    confirmPay(text("openPortalMsg", UserStatus::getCash(), price), wealth, buy);
}

// --- the run below the castle -----------------------------------------------------------------------------

bool CastleDungeonPopup::init(const Dungeon& castle) {
    if (!UnderPopup::init(castle)) return false;
    auto tab = [](const char* key) {
        auto look = [key](const char* picture) {
            Sprite* back = Sprite::frame(picture);
            back->add(fitted(text(key), {.size = 18, .bold = true}, back->width() - 12),
                      {.at = back->getContentSize().middle()});
            return back;
        };
        return Tab{look("dungeon/castle_tab_off"), look("dungeon/castle_tab_on")};
    };
    auto choose = [this](int chosen) { chosen ? onClickRankingTab() : onClickExplainTab(); };
    add(TabGroup::create({tab("dungeonInfo"), tab("rankingLabel")}, 104, choose),
        {.at = {112, frame.height + 18}, .z = -1})
        ->choose(0);
    return true;
}

void CastleDungeonPopup::onClickExplainTab() {
    auto* run = DungeonUnderCastleManager::getInstance();
    run->load();
    buttons->setVisible(true);
    explain(text("castleRecord", run->bestLevel + 1));
}

void CastleDungeonPopup::onClickRankingTab() {
    panel->removeChildren();
    buttons->setVisible(false);
    Node* page = panel->add(Node::create(), {.at = {0, 0}});
    constexpr Point table{frame.width / 2, 165};  // the captions and the places are painted on it
    auto show = [page](const Reply& reply) {
        constexpr int most = 8;
        constexpr Size line{580, 26};
        const std::string own = GameManager::getInstance()->getUserNick();
        const TextStyle style{.size = 17, .color = black};
        float y = table.y + 70;
        for (int place = 0; const Reply& row : reply) {
            if (++place > most) break;
            std::string nick = row.text("nick");
            if (nick == own)
                page->add(ColorLayer::create({255, 130, 0}, line),
                          {.at = {table.x - line.width / 2, y - line.height / 2}, .opacity = 50});
            page->add(fitted(nick, style, 280), {.at = {150, y}, .anchor = {0, 0.5f}});
            page->add(Label::create(text("dungeonLevel", row.integer("stage")), style), {.at = {500, y}});
            y -= line.height;
        }
    };
    Node* ground = page->add(Sprite::frame("language/castle_ranking_bg"), {.at = table});
    ground->add(fitted(text("dungeonRankingReset"), {.size = 18, .color = black}, ground->width() - 4),
                {.at = {2, -3}, .anchor = {0, 1}});
    page->add(Menu::of(MenuItemCustom::create("common/exit_5", [this] { hide(); })),
              {.at = {frame.width - 5, frame.height - 5}});
    request(page, "dungeon_rank.php", {{"state", "2"}, {"ver", "381"}}, show, {.loading = false});
}

void CastleDungeonPopup::onClickExploreBtn() {
    hide();
    auto enter = [] { Screens::open("DungeonProgressScene", fade(0.3)); };
    if (getDungeonDragonTag()) enter();
    else ask(text("dungeonWarningMsg", Dragon::getVisibleDragon()->getName()), enter);
}
