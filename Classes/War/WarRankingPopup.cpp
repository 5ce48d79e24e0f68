#include "Classes/War/WarRankingPopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/Request.h"

static const Window window{"WarRankingPopup", [](int side) { return WarRankingPopup::create(side); }};

bool WarRankingPopup::init(int shown) {
    side = shown == WarManager::Dark ? WarManager::Dark : WarManager::Light;
    if (!setUp({.ground = "colosseum_bg.jpg",
                .title = side == WarManager::Dark ? "war/rank_dark" : "war/rank_light",
                .panel = "language/ranking_bg",
                .columns = {430, 612, 777},
                .header = "war/rank_title",
                .help = "RankinginfoPopup"}))
        return false;
    request(this, "war/war_rank_v3.php", {{"side", std::to_string(WarManager::getInstance()->warSide)}},
            [this](const Reply& reply) { onReceiveData(reply); }, {.loading = false});
    return true;
}

void WarRankingPopup::onReceiveData(const Reply& reply) {
    auto values = [](const Reply& of, const char* points) {
        return std::vector{Util::withCommas(of.integer(points)), Util::withCommas(of.integer("kills")),
                           Util::withCommas(of.integer("source"))};
    };
    std::vector<Page> pages{{.caption = text("lightSide"), .title = "war/rank_light"},
                            {.caption = text("darkSide"), .title = "war/rank_dark"}};
    for (int i = 0; const char* list : {"lightRanker", "darkRanker"}) {
        Page& page = pages[static_cast<size_t>(i++)];
        for (Reply ranker : reply[list])
            page.lines.push_back({std::to_string(page.lines.size() + 1),
                                  badge(ranker.integer("Point"), ranker.integer("Rank")), ranker.text("Nick"),
                                  values(ranker, "war_point")});
        page.own = Line{.name = text("notSameSide")};
        if (WarManager::getInstance()->warSide == i)
            page.own = {std::to_string(reply.integer("MyRank") + 1) + text("position"),
                        badge(reply.integer("MyOriginalPoint"), reply.integer("MyOriginalRank")),
                        GameManager::getInstance()->getUserNick(), values(reply, "MyPoint")};
    }
    showPages(std::move(pages), side - 1);
}
