#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Fortune/CodePrize.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Scrambled.h"
#include "Classes/Market/CardTrades.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/Session/ItemCode.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/MasterData.h"
#include "desktop/driver.h"
#include "desktop/player.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
#include "server/server.h"
#include "tests/Proof/changes.h"
#include "tests/Proof/rounds.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr int cards = 40, eggs = 12, species = 3, diamonds = 200, theFriend = 7;
constexpr int pack = 2, bought = 70, cardPack = 1, boughtByCard = 80;
constexpr int treats = 5, surprises = 6;  // eggs that the server gives

int countIn(const std::string& folder) {
    std::error_code none;
    return static_cast<int>(std::distance(std::filesystem::directory_iterator(folder, none), {}));
}

// One player on several devices by turns, whose app ends again and again while cards are offered and taken
// back, eggs become codes and codes eggs, the server gives presents, and diamonds are bought in both ways,
// also for a friend; whose phone is full now and then; and whose answers get lost, or say no. Each life of
// the app is a process of its own with the server in it, which keeps its world in one folder.
class Life : public Driver {
public:
    Life(std::string world, std::string device, unsigned seed, bool isPlain) :
        dice(seed),
        world(std::move(world)),
        device(std::move(device)),
        isPlain(isPlain) {}

    // 0 when it came to its end, 1 when something didn't go on.
    int live(bool isFirst, int deeds) {
        server::start(world);
        server::setPlain(isPlain);
        offerPresents(deeds > 0);
        bool isNew = !std::filesystem::exists(device);
        start({.folder = device, .server = server::address(), .drawing = false});
        if (isFirst) beginPlaying();
        else if (isNew) signIn();
        else if (!enter()) return 1;
        loseAnswers();
        if (deeds) refuseState();
        if (deeds) endAtChange(2 + static_cast<int>(dice() % 25));
        for (int i = 0; i < deeds; ++i)
            if (isPlaying()) act();
            else signIn();
        return 0;
    }

    // All that is still open on this device comes to its end.
    void settleAll() {
        for (int i = 0; i < 20 && isPlaying(); ++i) {
            Screens::open("Worldmap");
            InAppPurchase::settle();
            MasterData::loadGameData([](const MasterData::News*) {});
            advance(3);
        }
        EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_EXCHANGES", -1), 0);
        EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_PURCHASES WHERE STEP = 1", -1), 0);
        EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_PAYMENTS WHERE TX != '' AND NOT IS_DONE", -1),
                  0);
        saveNow();
    }

    // What real money has bought is there, whatever the server.
    void comparePurchases() {
        int sent = countIn(world + "/gift"), codes = codesMade();
        EXPECT_GE(sent, countIn(world + "/paid for a friend"));
        EXPECT_GE(UserStatus::getCash() + codes * codePrice, diamonds + worthOf("paid"));
        EXPECT_GE(Item::getMyItemEggCnt(treats), countIn(world + "/present"));
        std::cout << sent << " gifts, " << UserStatus::getCash() << " diamonds" << std::endl;
    }

    // And where the server knows repeats, all the player's things and its book agree.
    void compare() {
        EXPECT_LE(countIn(world + "/gift"), countIn(world + "/asked for a friend"));
        EXPECT_LE(UserStatus::getCash() + codesMade() * codePrice, diamonds + worthOf("asked"));
        for (int present : {treats, surprises})
            EXPECT_EQ(Item::getMyItemEggCnt(present), countIn(world + "/present"));
        Reply market = Reply::parse(files::read(world + "/market/cards.json").value_or(""));
        std::string user = std::to_string(GameManager::getInstance()->getUserNo()),
                    own = Card::getUserCardTrade();
        int held = 0, offered = 0;
        for (const Card* card : Card::getUserCards()) held += card->count;
        for (Reply sale : market["sales"])
            if (sale.text("user_no") == user) {
                std::string text = sale.text("card_sale");
                offered += static_cast<int>(std::ranges::count(text, '|')) - 1;
                EXPECT_NE(own.find(sale.text("code")), std::string::npos) << "nobody knows of this sale";
            }
        EXPECT_EQ(held + offered, cards);
        int made = codesMade(), used = countIn(world + "/used%20card%20code");
        EXPECT_EQ(Item::getMyItemEggCnt(species) + made - used, eggs);
        std::cout << held << " cards in hand, " << offered << " on the market; " << made << " codes, " << used
                  << " used; " << countIn(world + "/present") << " presents" << std::endl;
    }

private:
    int codesMade() const {
        std::string user = std::to_string(GameManager::getInstance()->getUserNo());
        Reply player = Reply::parse(files::read(world + "/player/" + user + ".json").value_or(""));
        std::string codes = player["codes"].text(std::to_string(species).c_str());
        return static_cast<int>(codes.empty() ? 0 : std::ranges::count(codes, '|') + 1);
    }

    int worthOf(const std::string& purchases) const {
        return bought * countIn(world + "/" + purchases) +
               boughtByCard * countIn(world + "/" + purchases + " by card");
    }

    // More and more of them, in both lists.
    void offerPresents(bool isMore) {
        if (isMore && dice() % 2) note("present");
        std::string rewards, surprise;
        for (int no = 1; no <= countIn(world + "/present"); ++no) {
            rewards += format(R"(%s{"r_no":%d,"rewardType":"egg","itemNo":%d,"itemCnt":1})",
                              rewards.empty() ? "" : ",", no, treats);
            surprise += format(R"(%s{"title":"%d","rewardType":"egg","itemNo":%d,"itemCnt":1})",
                               surprise.empty() ? "" : ",", no, surprises);
        }
        server::setEvent("rewards", "[" + rewards + "]");
        server::setEvent("speReds", "[" + surprise + "]");
    }

    bool isPlaying() const { return GameManager::getInstance()->getUserNo() > 0; }

    void beginPlaying() {
        advance(3);
        LoginManager::signup("mina1", "Mina", "dragon77");
        ASSERT_TRUE(waitFor([this] { return isPlaying(); }));
        ASSERT_TRUE(player::own(species, 20) && player::setDiamonds(diamonds));
        ASSERT_EQ(Item::updateUserItem(ItemType::Egg, species, eggs, "test"), true);
        for (int card = 1; card <= cards; ++card) ASSERT_TRUE(Card::updateUserCard(card, 1));
        saveNow();
    }
    void signIn() {
        advance(3);
        LoginManager::login("mina1", "dragon77");
        (void)waitFor([this] { return isPlaying(); });
        advance(2);
    }
    bool enter() {  // false: the title has sent the player away
        advance(3);
        if (isSeen(text("logout"))) tap(text("logout"));  // the player has gone on elsewhere
        advance(3);
        if (!isPlaying()) signIn();
        if (!isPlaying()) return false;
        Screens::open("Worldmap");
        advance(2);
        return true;
    }
    void saveNow() {
        bool isSaved = false;
        LoginManager::save([&] { isSaved = true; });
        EXPECT_TRUE(waitFor([&] { return isSaved; }));
    }

    void loseAnswers() {
        for (const char* path : {"card_trade/trade_sale.php", "card_trade/trade_sale_cancel.php",
                                 "trade/item_to_code.php", "upload_data_v4.php"})
            if (dice() % 2) server::reply(path, {.lost = true, .once = true});
    }

    void refuseState() {
        for (const char* no : {R"({"r":0})", R"({"r":-1,"saveDate":"today"})", R"({"r":-2})", "<html>"})
            if (dice() % 8 == 0) server::reply("upload_data_v4.php", {.body = no, .once = true});
    }

    // Nothing can be written then.
    void fillPhone(bool on) {
        isFull = on;
        EXPECT_TRUE(db::script(on ? "PRAGMA query_only = 1" : "PRAGMA query_only = 0"));
    }

    void act() {
        if (isFull != (dice() % 8 == 0)) fillPhone(!isFull);
        switch (dice() % 7) {
        case 0: sell(); break;
        case 1: takeBack(); break;
        case 2:
            if (Item::getMyItemEggCnt(species) > 0 && UserStatus::getCash() >= codePrice)
                requestItemToCode(encodeXOR(species));
            break;
        case 3: enterCode(); break;
        default: buy(dice() % 2, dice() % 2); break;
        }
        advance(0.1 + dice() % 20 * 0.1);
        if (dice() % 4 == 0 && isPlaying()) Screens::open(dice() % 4 ? "Worldmap" : "Intro");
        if (dice() % 16 == 0 && isPlaying()) LoginManager::logout(dice() % 2);
    }
    void buy(bool isForFriend, bool isByCard) {
        int to = isForFriend ? theFriend : 0;
        std::string what = isForFriend ? " for a friend" : isByCard ? " by card" : "";
        if (!(isByCard ? InAppPurchase::buyTaiwanCashItem(cardPack, to, false)
                       : InAppPurchase::buyCashItem({.kind = pack, .friendNo = to})))
            return;
        note("asked" + what);
        if (isByCard) InAppPurchase::completed("gem70_3-" + newKey());
        else InAppPurchase::completed(bought);
        advance(0.1);
        if (!isFull) note("paid" + what);  // the game has heard of it
    }
    void enterCode() {
        std::vector<std::string> codes;
        std::error_code none;
        for (auto& file : std::filesystem::directory_iterator(world + "/item%20code", none))
            codes.push_back(file.path().stem());
        std::ranges::sort(codes);
        Reply found = Reply::parse(format(R"({"reward_type":"E","reward":%d,"cnt":1})", species));
        if (!codes.empty())
            codeUse.begin(windowHost(), {.form = formFor(codes[dice() % codes.size()], found)},
                          [](const Exchange::End&) {});
    }
    void note(const std::string& what) {
        std::filesystem::create_directories(world + "/" + what);
        std::ofstream(world + "/" + what + "/" + std::to_string(countIn(world + "/" + what)));
    }
    void sell() {
        auto owned = Card::getUserCards();
        if (owned.size() < 2) return;
        std::vector<int> two{owned[dice() % (owned.size() / 2)]->no, owned[owned.size() - 1]->no};
        trades::selling.begin(windowHost(),
                              {.price = {{Reward::Card, two[0]}, {Reward::Card, two[1]}},
                               .form = {{"card_sale", trades::textOf(two)}, {"card_want", "41"}}},
                              [](const Exchange::End&) {});
    }
    void takeBack() {
        std::string codes = Card::getUserCardTrade(), code = codes.substr(0, codes.find('|'));
        if (!code.empty())
            trades::cancelling.begin(windowHost(), {.form = {{"card_code", code}}},
                                     [](const Exchange::End&) {});
    }

    [[noreturn]] void fail(const std::string& problem, Where where) override {
        std::cerr << "line " << where.line << ": " << problem << std::endl;
        _exit(1);
    }

    std::mt19937 dice;
    std::string world, device;
    bool isPlain, isFull = false;
};

int apart(const std::function<int()>& work) {
    pid_t app = fork();
    if (app == 0) {
        int result = work();
        std::cout.flush();
        _exit(testing::Test::HasFailure() ? 1 : result);
    }
    int status = 0;
    waitpid(app, &status, 0);
    return status;
}

TEST(Exchanges, ArriveOnceWhateverEndsInBetween) {
    constexpr unsigned devices = 3;
    Rounds rounds(3);
    for (int round = rounds.from; rounds.goOn(round); ++round) {
        SCOPED_TRACE(round);
        TestFolder folder;
        std::mt19937 dice(static_cast<unsigned>(round));
        std::string world = folder.path + "world";
        unsigned device = 0;
        enum { KnowsKeys, Plain, Changes } kind = std::array{KnowsKeys, KnowsKeys, Plain, Changes}[round % 4];
        auto on = [&](unsigned seed) {
            return Life(world, folder.path + "device" + std::to_string(device) + "/", seed,
                        kind == Plain || (kind == Changes && seed % 2));
        };
        ASSERT_EQ(apart([&] { return on(1).live(true, 0); }), 0);
        for (int life = 0; life < 12; ++life) {
            if (dice() % 4 == 0) device = dice() % devices;
            int status = apart([&, seed = dice()] { return on(seed).live(false, 10); });
            ASSERT_TRUE(WIFSIGNALED(status) ? WTERMSIG(status) == SIGKILL : status == 0) << "life " << life;
        }
        for (device = 0; device < devices; ++device) {
            int status = apart([&] {
                Life last = on(1);
                int result = last.live(false, 0);
                last.settleAll();
                if (device + 1 == devices) last.comparePurchases();
                if (device + 1 == devices && kind == KnowsKeys) last.compare();
                return result;
            });
            EXPECT_EQ(status, 0) << "device " << device;
        }
    }
}

}  // namespace
