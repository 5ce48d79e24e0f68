#include "Classes/Breed/Breeding.h"
#include "Classes/Fortune/Cure.h"
#include "Classes/Fortune/Enchanting.h"
#include "Classes/Fortune/SlotMachine.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/StateDocument.h"
#include "Classes/Manager/UnzipManager.h"
#include "Classes/Market/CardTrades.h"
#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/Hatching.h"
#include "Classes/Model/Dragon/LevelChange.h"
#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Item/ItemUse.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/Shop/Merchant.h"
#include "Classes/Shop/Trade.h"
#include "Classes/Spirit/Growing.h"
#include "Classes/Temple/RuneMagic.h"
#include "desktop/archive.h"
#include "desktop/machine.h"
#include "engine/base/clock.h"
#include "engine/base/post.h"
#include "engine/base/random.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "tests/Proof/changes.h"
#include "tests/Proof/rounds.h"
#include "tests/support/sample_world.h"

#include <csignal>
#include <deque>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr int gems = 2, bought = 70;  // a pack in the store, and its diamonds

Ref<Dragon> mine() { return Dragon::getVisibleDragon(); }
template<class List> auto& oneOf(const List& list) {
    return list[static_cast<size_t>(randomInt(0, static_cast<int>(std::ssize(list)) - 1))];
}

bool buy(Department::Kind kind, int item) {
    const Department& department = departments[kind];
    Ref<Item> good = Item::getItemByNo(item);
    return trade::buy(*good, randomInt(1, 5), good->getPrice(), Purse::payingFor(*good, department))
        .has_value();
}

bool feed() {
    Ref<Item> food = Item::getUsableFoodForType(mine()->getTypeStr());
    return food && ItemUse::begin(*food).next == ItemUse::Next::Done;
}

constexpr int accessory = 58, runeStone = 208, capsuleBox = 404;

bool receive() {
    db::Scope scope;
    for (auto [item, count] :
         {std::pair{1, 20}, {accessory, 1}, {runeStone, 50}, {capsuleBox, 1}, {skyStory::coin, 200}})
        if (!Item::updateUserItemByNo(item, count, "test")) return false;
    return scope.commit();
}

bool breed() {
    if (getDragonBreed()) return breeding::finish(1).state == breeding::Result::Hatched;
    auto first = breeding::firstParents();
    if (first.empty()) return false;
    auto second = breeding::secondParents(*first[0]);
    return !second.empty() && updateDragonBreed(first[0]->getTag(), second[0]->getTag(), 1, 0);
}

bool enchant() {
    Item::List things = enchanting::improvable();
    if (things.empty()) return false;
    const Item& thing = *oneOf(things);
    Item::List materials = enchanting::materialsFor(thing);
    return !materials.empty() && enchanting::enchant(thing, materials[0]->getNo());
}

bool writeRune() {
    if (auto open = RuneMagic::unfinished()) return randomInt(0, 1) ? open->take() : open->drawAgain();
    int tag = Item::getLastAccItemTag();
    return tag && RuneMagic::draw(tag, runeStone);
}

bool enhanceSpirit() {
    Spirit::List all = Spirit::getSpiritArr();
    return all.size() > 2 && growing::enhance(all.back().keyNo, {all[0]});
}

bool restore() {
    auto state = DBManager::getUserDataJson();
    return state && DBManager::setUserData(*state, 1, "Mina");
}

bool buyDiamonds() {
    if (!InAppPurchase::buyCashItem({.kind = gems})) return false;
    InAppPurchase::completed(bought);
    runPosted();
    return true;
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
using Deed = bool (*)();
constexpr Deed deeds[] = {
    [] { return buy(Department::Food, 1); },
    [] { return buy(Department::Gems, 5); },
    [] { return trade::sell(departments[Department::Food], 1, 1); },
    [] { return mine()->updateDFood(-50), true; },
    [] { return UserStatus::getInstance()->setHealth(-1), true; },
    feed,
    [] { return updateEgg(randomInt(1, 8), 2) != EggFailed; },
    [] { return Hatching(oneOf(getMyEggs())->getNo()).hatch(); },
    receive,
    [] { return !deals::openCardPack(3).empty(); },
    [] { return deals::openCapsuleBox(*Item::getItemByNo(capsuleBox)) != nullptr; },
    [] { return Reward::of("gold", 0, randomInt(1, 5000)).give(); },
    [] { return deals::removeGem(mine()->getTag(), randomInt(0, 4)); },
    [] { return wearAccessory(Item::getLastAccItemTag()); },
    [] { return deals::sellAccessory(Item::getLastAccItemTag()); },
    [] { return LevelChange::apply(LevelType::SureGrowth).has_value(); },
    [] { return LevelChange::apply(LevelType::Down).has_value(); },
    [] { return cure::begin(oneOf(Dragon::getMyDragons())->getTag()); },
    [] { return slots::play(1).has_value(); },
    [] { return !TreasureBox::open(TreasureBox::Beach).prizes.empty(); },
    [] { return merchant::buy(*oneOf(merchant::offered()), 1).has_value(); },
    [] {
        Ref<Item> thing = oneOf(merchant::wanted());
        return merchant::sell(*thing, thing->getSellCount()).has_value();
    },
    [] { return trades::move({randomInt(1, 40)}, 1, "test"); },
    breed,
    enchant,
    writeRune,
    enhanceSpirit,
    [] {
        auto upload = StateUpload::build();
        return upload && upload->accepted();
    },
    restore,
    buyDiamonds,
    unpack,
    [] {
        settings::set("done", settings::get("done", 0) + 1);
        return settings::flush();
    },
};

void act(int round, int number) {
    Reason reason("test");
    seedRandom(static_cast<uint32_t>(round * 1000 + number));
    (void)deeds[static_cast<size_t>(number) % std::size(deeds)]();
}

// Everything that the player has: all rows of all tables but those whose keys are random.
size_t possessions() {
    static std::deque<std::string> kept;  // a text for each table
    static const auto tables =
        db::list("test",
                 "SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT IN ('TB_PURCHASES', "
                 "'TB_RECEIPTS', 'TB_SENT_STATES') ORDER BY name",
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
        endAtChange(mostChanges);
        for (;; act(round, next++)) {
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

    void beginAnew() const {
        std::filesystem::remove_all(player);
        std::filesystem::copy(ready, player, std::filesystem::copy_options::recursive);
    }

    int round = 0, mostChanges = 0;
    pid_t app = 0;
    int words = -1;
    const std::string player = folder.path + "player/";
    const std::string ready = folder.path + "ready";  // the player as each round begins
    std::vector<size_t> expected;                     // what the player has before each deed
};

// The same deeds are done twice: once in peace, and once by an app that ends at the second change of its
// file, again and again. So a deed that needs two of them is found in between.
TEST_F(Kills, NeitherLoseNorDoubleWhatWasConfirmed) {
    Rounds rounds(1);
    constexpr int last = 2 * std::size(deeds);
    std::filesystem::create_directory(player);
    startApp(0, 0);
    ASSERT_EQ(end(), 0);
    std::filesystem::rename(player, ready);
    for (round = rounds.from; rounds.goOn(round); ++round) {
        beginAnew();
        expected.clear();
        mostChanges = 0;
        startApp(0, last);
        std::vector<size_t> peace;
        for (Told told; hear(told);) peace.push_back(told.possessions);
        ASSERT_EQ(end(), 0);
        ASSERT_EQ(peace.size(), last + 1u);
        int changes = 0;
        for (size_t deed = 0; deed < last; ++deed) changes += peace[deed] != peace[deed + 1];
        ASSERT_GT(changes, last / 2) << "too many deeds were refused";

        beginAnew();
        expected = peace;
        int kills = 0;
        mostChanges = 2;
        for (Told told{0, 0}; told.deed < last; ++kills) {
            startApp(told.deed, last);
            int before = told.deed;
            while (hear(told)) continue;
            int status = end();
            ASSERT_TRUE(WIFSIGNALED(status) || status == 0)
                << "round " << round << ": killed after deed " << before << ", the next start says "
                << WEXITSTATUS(status);
        }
        std::cout << "round " << round << ": " << kills << " kills" << std::endl;
    }
}

}  // namespace
