#include "Classes/Colosseum/CapsuleWarRankingLayer.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Request.h"

static const Window window{"CapsuleWarRankingLayer", [] { return CapsuleWarRankingLayer::create(); }};

bool CapsuleWarRankingLayer::init() {
    if (!setUp({.ground = "capsule0_lobby_bg.jpg",
                .title = "colosseum/txt_ranking",
                .top = "capsule/capsule_top",
                .titleBelow = 13,
                .panel = "language/ranking_bg",
                .columns = {430, 642},
                .header = "language/capsule_rank_title",
                .help = "RankinginfoPopup",
                .exit = "common/exit_5"}))
        return false;
    request(this, "colosseum/capsule_rank.php", {}, [this](const Reply& reply) { onReceiveData(reply); },
            {.failed = [this] { hide(); }});
    return true;
}

// Members of the own line end in "Month" where they are the season's.
static RankTable::Page readPage(const Reply& reply, const char* caption, const char* list, const char* points,
                                const std::string& ending) {
    RankTable::Page page{text(caption), {}};
    for (Reply ranker : reply[list])
        page.lines.push_back({std::to_string(page.lines.size() + 1),
                              RankTable::badge(ranker.integer("Point"), ranker.integer("Rank")),
                              ranker.text("Nick"),
                              {Util::withCommas(ranker.integer(points)),
                               RankTable::record(ranker.integer("win"), ranker.integer("lose"))}});
    auto own = [&](const char* member) { return reply.integer((member + ending).c_str()); };
    page.own = {std::to_string(own("MyRank") + 1) + text("position"),
                RankTable::badge(UserStatus::getPoint(), UserStatus::getRank()),
                GameManager::getInstance()->getUserNick(),
                {Util::withCommas(own("MyPoint")), RankTable::record(own("MyWin"), own("MyLose"))}};
    return page;
}

void CapsuleWarRankingLayer::onReceiveData(const Reply& reply) {
    showPages({readPage(reply, "colosseum_week", "RankerMonth", "Point_Month", "Month"),
               readPage(reply, "colosseum_all", "Ranker", "capPoint", "")});
}
