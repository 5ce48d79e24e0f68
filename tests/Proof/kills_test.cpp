#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/StateDocument.h"
#include "Classes/Manager/UnzipManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Hatching.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Item/ItemUse.h"
#include "Classes/Model/Player/InAppPurchase.h"
#include "Classes/Shop/Trade.h"
#include "desktop/archive.h"
#include "desktop/machine.h"
#include "engine/base/clock.h"
#include "engine/base/post.h"
#include "engine/base/random.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "tests/Proof/rounds.h"
#include "tests/support/sample_world.h"

#include <csignal>
#include <deque>
#include <filesystem>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr int gems = 2, bought = 70;  // a pack in the store, and its diamonds

bool buy(Department::Kind kind, int item) {
    const Department& department = departments[kind];
    Ref<Item> good = Item::getItemByNo(item);
    return good && trade::buy(*good, randomInt(1, 5), good->getPrice(), Purse::payingFor(*good, department))
                       .has_value();
}

bool hatch(int egg) {
    db::Scope scope;
    return Dragon::updateEgg(egg, 1) && Hatching(egg).hatch() && scope.commit();
}

bool unpack() {
    std::string pack = files::writable() + "pack.zip";
    bool done = false;
    makeArchive(pack, {{"a.png", std::string(300'000, 'a')}, {"b.png", std::string(300'000, 'b')}});
    UnzipManager::getInstance()->unzip(pack, [&](bool well) { done = well; });
    while (Errand::count() > 0 || !done) runPosted();
    return done;
}

// What a player does with what is worth something, as the windows do it. What isn't possible changes nothing.
void act(int number) {
    Reason reason("test");
    seedRandom(static_cast<uint32_t>(number));
    Ref<Dragon> dragon = Dragon::getVisibleDragon();
    switch (number % 12) {
    case 0: (void)buy(Department::Food, 1); break;
    case 1: (void)buy(Department::Gems, 5); break;
    case 2: (void)trade::sell(departments[Department::Food], 1, 1); break;
    case 3: (void)ItemUse::begin(*Item::getItemByNo(randomInt(1, 4))); break;
    case 4: (void)hatch(randomInt(1, 8)); break;
    case 5: (void)deals::openCardPack(3); break;
    case 6: (void)Reward::of("gold", 0, randomInt(1, 5000)).give(); break;
    case 7: (void)deals::removeGem(dragon->getTag(), 0); break;
    case 8:
        if (auto upload = StateUpload::build()) (void)upload->accepted();
        break;
    case 9:
        if (auto state = DBManager::getUserDataJson()) (void)DBManager::setUserData(*state, 1, "Mina");
        break;
    case 10:
        if (InAppPurchase::buyCashItem({.kind = gems})) InAppPurchase::completed(bought);
        runPosted();
        break;
    case 11:
        settings::set("done", number);
        (void)settings::flush();
        if (number % 5 == 0) (void)unpack();
    }
}

// Everything that the player has: all rows of all tables.
size_t possessions() {
    static std::deque<std::string> kept;  // a text for each table
    static const auto tables =
        db::list("test", "SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name",
                 [](const db::Row& row) { return row.text(0); });
    if (kept.empty())
        for (const std::string& table : tables) {
            std::string all;
            for (const std::string& column : db::columns(table.c_str()))
                all += (all.empty() ? "quote(" : "||','||quote(") + column + ")";
            kept.push_back("SELECT " + all + " FROM " + table + " ORDER BY 1");
        }
    size_t sum = std::hash<int>()(settings::get("done", 0));
    for (const std::string& statement : kept)
        (void)db::each("test", db::Sql::built(statement), [&](const db::Row& row) {
            sum = sum * 31 + std::hash<std::string_view>()(row.view(0));
        });
    return sum;
}

class Kills : public SampleWorld {
protected:
    void SetUp() override {}  // the player's file belongs to the processes below

    struct Told {
        int deed;
        size_t possessions;
    };

    // The app in a process of its own, until it has done the last deed. It tells after each what the player
    // has. After a restart that must be what was there before one of two deeds: the one that was to come, or
    // the next.
    void startApp(int next, int last) {
        int pipes[2];
        ASSERT_EQ(pipe(pipes), 0);
        app = fork();
        if (app == 0) {
            close(pipes[0]);
            _exit(run(next, last, pipes[1]));
        }
        close(pipes[1]);
        close(std::exchange(words, pipes[0]));
    }
    int run(int next, int last, int words) {
        setenv("SDL_AUDIODRIVER", "none", 1);
        files::setWritable(player);
        bool isNew = !files::exists(DBManager::getDBFilePath());
        if (!startMachine({.folder = player}) || !DBManager::getInstance()) return 2;
        if (db::value("test", "PRAGMA integrity_check", "") != "ok") return 3;
        GameManager::getInstance()->setUserNo(1);
        if (isNew) {
            SampleWorld::SetUp();
            if (!player::becomeExperienced()) return 4;
        }
        // A store tells of what was paid until somebody has heard it.
        if (db::value("test", "SELECT count(*) FROM TB_PURCHASES WHERE STEP = 0", 0)) {
            InAppPurchase::completed(bought);
            runPosted();
        }
        InAppPurchase::settle();
        if (size_t now = possessions(); !expected.empty() && now != expected[static_cast<size_t>(next)])
            if (now != expected[static_cast<size_t>(++next)]) return 5;
        for (;; act(next++)) {
            Told told{next, possessions()};
            if (write(words, &told, sizeof told) < 0) return 6;
            if (next == last) return 0;
        }
    }
    bool hear(Told& told) const { return read(words, &told, sizeof told) == sizeof told; }
    int end() const {
        int status = 0;
        waitpid(app, &status, 0);
        return status;
    }

    pid_t app = 0;
    int words = -1;
    std::string player = folder.path + "player/";
    std::vector<size_t> expected;  // what the player has before each deed
};

// The same deeds are done twice: once in peace, and once by an app that is killed again and again.
TEST_F(Kills, NeitherLoseNorDoubleWhatWasConfirmed) {
    Rounds rounds(1);
    constexpr int deeds = 240;
    std::filesystem::create_directory(player);
    startApp(0, 0);
    ASSERT_EQ(end(), 0);
    for (int round = rounds.from; rounds.goOn(round); ++round) {
        std::filesystem::copy(player, folder.path + "copy", std::filesystem::copy_options::recursive);
        std::vector<size_t> peace;
        startApp(0, deeds);
        for (Told told; hear(told);) peace.push_back(told.possessions);
        ASSERT_EQ(end(), 0);
        ASSERT_EQ(peace.size(), deeds + 1u);
        std::filesystem::remove_all(player);
        std::filesystem::rename(folder.path + "copy", player);

        std::mt19937 dice(static_cast<unsigned>(round));
        expected = peace;
        int kills = 0;
        for (Told told{0, 0}; told.deed < deeds; ++kills) {
            startApp(told.deed, deeds);
            int before = told.deed;
            for (unsigned left = dice() % 25; hear(told) && left > 0; --left) continue;
            usleep(dice() % 6000);
            kill(app, SIGKILL);
            int status = end();
            while (hear(told)) continue;
            ASSERT_TRUE(WIFSIGNALED(status) || status == 0)
                << "round " << round << ": killed after deed " << before << ", the next start says "
                << WEXITSTATUS(status);
        }
        std::cout << "round " << round << ": " << kills << " kills" << std::endl;
        expected.clear();
    }
}

}  // namespace
