#include "Classes/Colosseum/ColosseumRankingPopup.h"

#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Util.h"
#include "Classes/Session/Request.h"

static const Window window{"ColosseumRankingPopup", [] { return ColosseumRankingPopup::create(); }};
static const Window help{"RankinginfoPopup", [] { return RankinginfoPopup::create(); }};

bool ColosseumRankingPopup::init() {
    if (!setUp({.ground = "colosseum_bg.jpg",
                .title = "colosseum/txt_ranking",
                .columns = {430, 612, 777},
                .note = "rankiingcomment1",
                .help = "RankinginfoPopup",
                .stripe = {17, 19, 21}}))
        return false;
    request(this, "colosseum/rank_v3.php", {}, [this](const Reply& reply) { onReceiveData(reply); },
            {.failed = [this] { hide(); }, .loading = false});
    return true;
}

// Members of the own line end in "Month" where they are the week's.
static RankTable::Page readPage(const Reply& reply, const char* caption, const char* list, const char* place,
                                bool isWeekly) {
    RankTable::Page page{text(caption), {}};
    for (Reply ranker : reply[list]) {
        int points = ranker.integer("Point");
        page.lines.push_back({std::to_string(page.lines.size() + 1),
                              RankTable::badge(points, ranker.integer("Rank")),
                              ranker.text("Nick"),
                              {Util::withCommas(isWeekly ? ranker.integer("Point_Month") : points),
                               RankTable::record(ranker.integer("win"), ranker.integer("lose")),
                               RankTable::record(ranker.integer("tag_win"), ranker.integer("tag_lose"))}});
    }
    auto own = [&](std::string member) {
        return reply.integer((isWeekly ? member + "Month" : member).c_str());
    };
    page.own = {std::to_string(reply.integer(place) + 1) + text("position"),
                RankTable::badge(reply.integer("MyPoint"), reply.integer("MyRank")),
                GameManager::getInstance()->getUserNick(),
                {Util::withCommas(own("MyPoint")), RankTable::record(own("MyWin"), own("MyLose")),
                 RankTable::record(own("MyTagWin"), own("MyTagLose"))}};
    return page;
}

// Some markets have rankings of their own besides, which come first to mind there.
void ColosseumRankingPopup::onReceiveData(const Reply& reply) {
    std::vector<Page> pages{readPage(reply, "colosseum_week", "RankerMonth", "MyRankMonth", true),
                            readPage(reply, "colosseum_all", "Ranker", "MyRank", false)};
    const std::string& market = Market::current().name;
    bool isOfRegion = market == "TAIWAN" || market == "TAIWAN_GOOGLE" || market == "HONGKONG";
    if (isOfRegion) {
        pages.push_back(readPage(reply, "colosseum_week_pub", "RankerPubMonth", "MyPubRankMonth", true));
        pages.push_back(readPage(reply, "colosseum_all_pub", "RankerPub", "MyPubRank", false));
    }
    showPages(std::move(pages), isOfRegion ? 2 : 0);
}

bool RankinginfoPopup::init() {
    if (!setUp(PopupType::None)) return false;
    Sprite* panel = add(Sprite::frame("colosseum/ranking_info_bg"), {.at = getContentSize().middle()});
    auto addRow = [](Node* row, int index) { getRankingInfo(row, index, {83, 15}); };
    panel->add(TableView::create({panel->width(), panel->height() - 47},
                                 {.count = [] { return rankRows; }, .size = {0, 30}, .cell = addRow}),
               {.at = {0, 7}});
    addExit("common/exit_7", panel->getPosition() + Point{panel->width() / 2 - 25, panel->height() / 2 - 25});
    return true;
}
