#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/Hatching.h"
#include "Classes/Session/MasterData.h"
#include "Classes/Shop/Goods.h"
#include "desktop/archive.h"
#include "engine/base/post.h"
#include "engine/base/text.h"
#include "engine/draw/decode.h"
#include "engine/draw/particles.h"
#include "engine/draw/skeleton.h"
#include "engine/files/files.h"
#include "engine/files/plist.h"
#include "engine/files/settings.h"
#include "engine/files/zip.h"
#include "engine/net/socket_io.h"
#include "engine/scene/scene.h"
#include "server/garble.h"
#include "tests/Proof/apart.h"
#include "tests/Proof/relay.h"
#include "tests/Proof/rounds.h"
#include "tests/support/sample_world.h"

#include <cstring>
#include <filesystem>
#include <fstream>

namespace {

using server::garble;

// Breaks whatever comes from outside. None of it may end the game or leave the player with half of something.
class BrokenInput : public SampleWorld {
protected:
    void SetUp() override {}  // the player's file belongs to the processes below

    // Rounds in one process after the other, each with its own dice.
    static void play(
        int few, const std::function<void(server::Dice& dice)>& round,
        const std::function<void()>& first = [] {}) {
        Rounds rounds(few);
        constexpr int together = 1000;
        for (int begin = rounds.from; rounds.goOn(begin); begin += together)
            apart("broken input", [&](Notes& notes) {
                files::setWritable(notes.folder);
                files::setSearchPaths({notes.folder, "Images/language/en", "Images"});
                first();
                for (int number = begin; number < begin + together && rounds.goOn(number); ++number) {
                    notes.instead(format("round %d", number));
                    server::Dice dice(static_cast<unsigned>(number));
                    round(dice);
                    endFrameObjects();
                }
            });
    }
    void begin() {
        SampleWorld::SetUp();
        ASSERT_TRUE(player::becomeExperienced());
    }
};

// What one text has where it leaves the other.
std::string difference(const std::string& one, const std::string& other) {
    auto at = static_cast<size_t>(std::ranges::mismatch(one, other).in1 - one.begin());
    size_t from = at - std::min<size_t>(at, 60);
    return one == other ? "" : one.substr(from, 120) + " in place of " + other.substr(from, 120);
}

TEST_F(BrokenInput, StateDocumentsAreRestoredWholeOrNotAtAll) {
    std::string whole;
    play(
        400,
        [&](server::Dice& dice) {
            std::string before = *DBManager::getUserDataJson(), broken = garble(before, dice);
            if (!DBManager::setUserData(broken, 1, "Mina")) {
                ASSERT_EQ(difference(*DBManager::getUserDataJson(), before), "")
                    << difference(broken, before);
                return;
            }
            for (const Ref<Dragon>& dragon : Dragon::getMyDragons()) (void)getBookStage(*dragon);
            for (ItemType kind : {ItemType::Food, ItemType::Gem, ItemType::Egg, ItemType::Etc})
                (void)Item::getUserItem(kind);
            auto restored = DBManager::getUserDataJson();
            ASSERT_TRUE(restored) << difference(broken, before);
            ASSERT_TRUE(DBManager::setUserData(*restored, 1, "Mina"))
                << "it can't come back: " << difference(*restored, whole);
            ASSERT_TRUE(DBManager::setUserData(whole, 1, "Mina"));
        },
        [&] {
            begin();
            whole = *DBManager::getUserDataJson();
        });
}

// The rules go on with whatever the catalogues have become.
TEST_F(BrokenInput, MasterDataEndsNothing) {
    std::vector<std::string> texts;
    play(
        120,
        [&](server::Dice& dice) {
            size_t which = dice() % texts.size();
            (void)MasterData::catalogues()[which].store(Reply::parse(garble(texts[which], dice)));
            for (const auto& [no, facts] : Item::catalogue())
                if (Ref<Item> item = Item::getItemByNo(no)) (void)item->getPrice();
            for (const Ref<Dragon>& dragon : Dragon::getMyDragons()) (void)getBookStage(*dragon);
            for (const Department& department : departments) (void)goods::offered(department);
            for (int egg = 0; egg < 10; ++egg) (void)Hatching(egg).hatch();
        },
        [&] {
            begin();
            server::Json world = server::world::catalogue("en");
            for (const Catalogue& catalogue : MasterData::catalogues())
                texts.push_back(world[catalogue.member].text());
        });
}

// Each kind of file is read as the game does it, from the player's folder: there it goes before the packaged
// one.
TEST_F(BrokenInput, FilesEndNothing) {
    struct Kind {
        const char* name;
        std::function<void(const std::string& name, const std::string& content)> read;
    };
    auto decode = [](auto&, const std::string& content) {
        std::vector<uint8_t> pixels;
        int width = 0, height = 0;
        (void)pictures::readSize(content, width, height);
        (void)pictures::decode(content, pixels);
    };
    auto unpack = [](const std::string& name, auto&) {
        if (auto zip = Zip::open(files::writable() + name)) (void)zip->unpack(files::writable() + "unpacked");
    };
    auto animate = [](auto&, auto&) {
        if (Skeleton* figure = Skeleton::create("npc/aria.json", "npc/aria.atlas")) {
            figure->play(0, "aria_happy_speak", true);
            Scene::of(figure)->removeChildren();
        }
    };
    const Kind kinds[] = {
        {"cash_bg.jpg", decode},
        {"btn_gem.png", decode},
        {"common.pvr.ccz", decode},
        {"pack.zip", unpack},
        {"npc/aria.json", animate},
        {"npc/aria.atlas", animate},
        {"Particle/flame.plist", [](const std::string& name, auto&) { (void)Particles::create(name); }},
        {"Particle/flame.plist", [](auto&, const std::string& content) { (void)Plist::parse(content); }},
        {"settings.properties", [](auto&, auto&) { (void)settings::get("eggNo", 0), settings::flush(); }},
        {"texts.csv", [](auto&, const std::string& content) { KCSVParse().read(content); }},
    };
    std::vector<std::string> whole;
    play(
        3000,
        [&](server::Dice& dice) {
            size_t which = dice() % whole.size();
            std::string content = garble(whole[which], dice), path = files::writable() + kinds[which].name;
            std::filesystem::create_directories(std::filesystem::path(path).parent_path());
            ASSERT_TRUE(files::write(path, content, false));
            kinds[which].read(kinds[which].name, content);
            std::filesystem::remove(path);
        },
        [&] {
            files::setPackage(PAINTED);
            std::string own = files::writable();
            makeArchive(own + "pack.zip", {{"a/", ""}, {"a/b.png", std::string(3000, 'b')}, {"c.txt", "c"}});
            std::ofstream(own + "settings.properties") << "# \\u0041\neggNo=3\nname = a\\\n  b\n";
            std::ofstream(own + "texts.csv") << "key,\"a \"\"text\"\"\",%d of %s\nother,<red>x</red>,\n";
            for (const Kind& kind : kinds) {
                whole.push_back(files::read(kind.name).value_or(""));
                ASSERT_FALSE(whole.back().empty()) << kind.name;
            }
        });
}

class Listener : public SocketIO::Delegate {
public:
    bool init() { return true; }
    void onConnect(SocketIO*) override {}
    void onClose(SocketIO*) override { ++ends; }
    void onError(SocketIO*, const std::string&) override { ++ends; }

    int ends = 0;
};

// Frames that are cut, lengths that lie, packets that are no JSON: the chat ends once, and can be opened
// again.
TEST_F(BrokenInput, SocketFramesEndNothingButTheirConnection) {
    play(
        80,
        [&](server::Dice& dice) {
            Relay relay(std::atoi(server::address().substr(strlen("http://127.0.0.1:")).c_str()), dice);
            Ref<Listener> listener = make<Listener>();
            Ref<SocketIO> client =
                SocketIO::connect("ws://127.0.0.1:" + std::to_string(relay.port()), listener);
            client->on("talk", [](const std::string& said) { (void)Reply::parse(said); });
            auto frames = [&](int count) {
                for (int frame = 0; frame < count && !listener->ends; ++frame) {
                    runPosted();
                    usleep(500);
                }
            };
            for (int message = 0; message < 30; ++message) {
                if (client->isOpen()) client->emit("join", R"({"channel":1})");
                server::tell(R"({"name":"talk","text":")" + std::string(dice() % 300, 'a') + R"("})");
                frames(2);
            }
            client->disconnect();
            frames(10000);
            ASSERT_EQ(listener->ends, 1);
        },
        [] { ASSERT_TRUE(server::start(files::writable())); });
}

}  // namespace
