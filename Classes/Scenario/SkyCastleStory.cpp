// The third story, of the castle in the sky and of the song that has no end.
#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Popup.h"
#include "Classes/Common/Story/Moments.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Model/World/FieldType.h"

#include <vector>

namespace {

// --- what is said ------------------------------------------------------------------------------------------

Moment says(int chapter, int first, std::vector<int> speakers) {
    return ::says("skycastleScenario" + std::to_string(chapter) + "_", first, std::move(speakers));
}

// --- where it plays ----------------------------------------------------------------------------------------

const ScreenName castle{"SkyCastleScene"}, hall{"SkyPalaceScene"}, spirits{"SkySpiritPalaceScene"};
ScreenName fields(FieldType field) { return {"SkyFieldAdventureScene", field}; }

Moment end(ScreenName next) { return ends(ScenarioType::SkyCastle, next); }

Moment travels(const char* picture, const char* music = nullptr) {
    return flash(black, 1, 1, 0.5, {ground(picture, music, corner)});
}
Moment returns(const char* music) { return flash(black, 1, 1, 0.5, {clears(), plays(music)}); }

Moment darkens(double seconds) {
    return all(
        {shows("night", black, {.opacity = 0}), moves("night", seconds, {.opacity = 255}), waits(seconds)});
}
Moment trembles() { return all({waits(1), shakes(1, 5), waits(1)}); }

Moment comes(int who, float above) { return shows("beast", monster(who), {.at = {400, 240 + above}}); }
Moment goes() { return hides("beast"); }

// --- what is done ------------------------------------------------------------------------------------------

// Stores the number of a place further on, where the story begins again.
Moment notes(int place) {
    return then([place] { (void)ScenarioManager::updateScenarioParameter(place); });
}

// The map goes on with the story when the player has accepted. Who stays finds the way to the castle open.
void invites(StoryPlayer& story) {
    Node* map = story.getParent();
    story.remove();
    Popup* gate = Screens::openWindow("EnterSkyCastlePopup");
    gate->setOnClosed([map] {
        map->once(0.3, [] {
            if (ScenarioManager::getScenarioParameter() < 2) Screens::open("Worldmap");
        });
    });
}

void givesCoins(StoryPlayer& story) {
    const Item* coin = Item::getItemByNo(skyStory::coin);
    showPrizes({{Reward::Item, skyStory::coin}}, text("sky_scenario_stone", coin ? coin->getName() : ""),
               whileAlive(&story, [&story] {
                   skyStory::takeFirstCoins();
                   story.goOn();
               }));
}

// clang-format off
const std::vector<Moments>& chapters() {
    static const std::vector<Moments> chapters{
        // The castle comes down
        {
            plays(nullptr),
            darkens(0.7),
            says(0, 0, {1, 1, 1, 1, 1}),
            waits(1),
            hides("night", 0.3),
            plays("BGM/worldmap.mp3"),
            says(0, 5, {0}),
            trembles(),
            says(0, 6, {3, 8, 4, 6, 6, 0, 6, 4, 0, 0, 7, 20, 3, 6, 20, 23, 0, 20, 20, 6, 20, 20, 20, 23, 23,
                0, 23, 23, 23, 6, 20, 20, 20, 20, 0, 5, 8, 8, 30, 3, 3, 6, 4, 6, 30, 2, 30, 30}),
            notes(1),
            invites,
            mark(1),
            either({says(0, 54, {33})}, {says(0, 55, {33})}),
            invites,
            mark(2),
            waits(1),
            says(0, 56, {30, 30, 3, 8, 0}),
            end("Worldmap"),
        },
        // A quarter to bedtime
        {
            waits(2),
            says(1, 0, {0, 0, 7, 30, 30, 30, 6, 3, 0, 26, 0, 26, 6, 26}),
            mark(1),
            travels("w_wh1_sky_topr_a.jpg", "BGM/Sky_Ancient_Tower.mp3"),
            says(1, 14, {38, 38, 38, 28, 28, 28}),
            mark(2),
            returns("BGM/Sky_Chamber.mp3"),
            says(1, 20, {6, 6, 2, 7, 7, 26, 26, 26, 6, 5, 8, 0, 26, 26, 26, 26, 2, 2, 28, 28, 28, 9, 5, 0, 26,
                26, 31, 3, 8, 4, 0, 31, 0}),
            end(castle),
        },
        // Spirits want to be paid
        {
            travels("bg_sky_mine.jpg", "BGM/Sky_mine.mp3"),
            says(2, 0, {0, 0}),
            trembles(),
            says(2, 2, {2, 8, 32, 30, 30, 30, 3, 6, 0}),
            end(castle),
        },
        // Ten coins
        {
            travels("bg_sky_mine.jpg", "BGM/Sky_mine.mp3"),
            says(3, 0, {3, 8, 31, 0, 6, 4, 8, 30, 30, 7, 4, 31, 0}),
            end(castle),
        },
        // He walks in his sleep
        {
            travels("bg_sky_mine.jpg", "BGM/Sky_mine.mp3"),
            says(4, 0, {0, 3, 9}),
            trembles(),
            says(4, 3, {2, 32}),
            plays("Boss.mp3"),
            comes(124, -60),
            says(4, 5, {0}),
            goes(),
            says(4, 6, {8}),
            comes(124, -60),
            says(4, 7, {0}),
            goes(),
            says(4, 8, {9, 0}),
            end(fields(FieldType::SkyMine)),
        },
        // The gate that stayed shut
        {
            waits(2),
            says(5, 0, {0, 0, 31, 31, 31, 6, 8, 30, 0, 0, 34, 31, 31, 0, 34, 34, 8, 34, 34, 3, 31, 31, 5, 5,
                0, 0, 34, 31, 34, 0, 32, 35, 32, 35, 35, 35, 35, 35, 0, 32, 32, 35, 35, 35, 0, 0, 34, 34, 34,
                33, 0, 5, 6, 0}),
            end(castle),
        },
        // Letters that never came
        {
            waits(2),
            says(6, 0, {0, 0, 31, 26, 0, 0, 26, 26, 26, 26, 30, 2, 2, 0}),
            trembles(),
            says(6, 14, {8, 4, 26, 26, 26, 26, 0, 4, 6, 8, 4, 0, 0, 33, 0}),
            end(castle),
        },
        // Squeak
        {
            travels("bg_ruinedcastle.jpg", "Sky_Ruined_Castle.mp3"),
            says(7, 0, {0, 8, 5, 30, 30, 6, 30, 30, 30, 6, 30, 31, 5, 31, 0, 0, 0}),
            end(castle),
        },
        // The third bed
        {
            travels("bg_ruinedcastle.jpg", "Sky_Ruined_Castle.mp3"),
            says(8, 0, {0, 30, 5, 8, 5, 31, 31, 5, 8, 31, 30, 30, 6, 5, 8, 8, 5, 6, 0, 0, 0, 0, 33, 0}),
            end(castle),
        },
        // The last waltz
        {
            travels("bg_ruinedcastle.jpg", "Sky_Ruined_Castle.mp3"),
            says(9, 0, {31}),
            trembles(),
            says(9, 1, {5, 6, 32, 0, 0}),
            plays("Boss.mp3"),
            comes(129, 0),
            says(9, 6, {0}),
            goes(),
            says(9, 7, {32}),
            comes(129, 0),
            says(9, 8, {0}),
            goes(),
            says(9, 9, {32, 32, 6}),
            comes(129, 0),
            says(9, 12, {0, 0, 0}),
            goes(),
            says(9, 15, {9, 0}),
            end(fields(FieldType::RuinedCastle)),
        },
        // A guest for tea
        {
            travels("bg_ruinedcastle.jpg", "Sky_Ruined_Castle.mp3"),
            says(10, 0, {0, 0, 31, 30, 2, 6, 33, 31, 0, 31}),
            waits(1),
            leaveFor(castle),
            mark(1),
            waits(2),
            says(10, 10, {3, 5}),
            plays("fight1.mp3"),
            waits(1),
            says(10, 12, {8, 32, 0}),
            leaveFor(hall),
            mark(2),
            waits(2),
            says(10, 15, {32, 0, 0, 0, 38, 32, 38, 32, 28, 8, 32, 38, 38, 32, 38, 38, 32, 38, 28, 28, 28, 38,
                38, 4, 8, 8, 0, 0, 38, 38, 32, 38, 38, 0, 0}),
            end(castle),
        },
        // The empty basket
        {
            waits(2),
            says(11, 0, {30, 26, 32, 26, 26, 26, 31, 31, 26, 26, 26, 26, 30, 26, 6, 6, 26, 4, 8, 0, 0, 26, 28,
                30, 30, 28, 30, 4, 6, 4, 4, 28, 28, 4, 0, 8, 30, 0}),
            darkens(1),
            leaveFor(castle),
            mark(1),
            waits(2),
            says(11, 38, {0, 30, 5, 8, 5, 6, 0, 0, 5, 33, 33, 33, 33, 2, 33, 0, 33, 33, 33, 33, 33, 33, 6, 4,
                31, 2, 31, 0, 0, 2, 6, 3, 8, 0}),
            end(castle),
        },
        // Where the garden was
        {
            travels("bg_dryplain.jpg", "Sky_Dry_Plain.mp3"),
            says(12, 0, {5, 6, 6, 30, 6, 32, 0, 0, 5, 8, 32, 32, 32, 8, 8, 30, 30, 0, 0}),
            end(castle),
        },
        // The lamp that ran away
        {
            travels("bg_dryplain.jpg", "Sky_Dry_Plain.mp3"),
            says(13, 0, {0, 2, 31, 3, 6, 30, 5, 30, 30, 6, 4, 30, 0, 0}),
            end(castle),
        },
        // A wolf with a light on
        {
            travels("bg_dryplain.jpg", "Sky_Dry_Plain.mp3"),
            says(14, 0, {0, 0, 8, 32, 0, 0}),
            plays("Boss.mp3"),
            comes(134, -30),
            says(14, 6, {0}),
            goes(),
            says(14, 7, {32, 32}),
            comes(134, -30),
            says(14, 9, {0, 0}),
            goes(),
            says(14, 11, {32, 8, 0}),
            end(fields(FieldType::DryPlain)),
        },
        // Somebody has a shop up there
        {
            travels("bg_dryplain.jpg", "Sky_Dry_Plain.mp3"),
            says(15, 0, {0, 0, 3, 7, 30, 6, 2, 6, 0, 0, 30, 30, 30, 2, 30, 30, 6, 6, 30, 6, 2, 2, 2, 6, 31,
                0}),
            end(castle),
        },
        // What was sold in the tower
        {
            shows("dusk", Color{0, 0, 0, 90}),
            waits(1),
            says(16, 0, {0, 0, 5, 8, 0}),
            plays("Boss.mp3"),
            comes(141, -80),
            says(16, 5, {0}),
            goes(),
            says(16, 6, {0, 0, 5, 8, 0}),
            comes(141, -80),
            says(16, 11, {0}),
            goes(),
            says(16, 12, {0, 8, 5}),
            comes(141, -80),
            says(16, 15, {0}),
            goes(),
            darkens(1),
            says(16, 16, {0, 0, 0}),
            mark(1),
            travels("w_wh1_sky_topr_a.jpg", "BGM/Sky_Ancient_Tower.mp3"),
            says(16, 19, {1, 0, 38, 8, 5, 33, 0, 6, 5, 33, 8, 9, 38, 38, 5, 6, 5, 5, 0, 0, 33, 8, 33, 0, 33,
                33, 2, 6, 33, 33, 33, 33, 6, 38, 38, 32, 38, 38, 32, 38, 38, 2, 6, 0, 38, 6, 0}),
            travels("sky_scene1.jpg", "BGM/Sky_Remembrance.mp3"),
            says(16, 66, {0, 0, 0, 0}),
            travels("sky_scene2.jpg"),
            says(16, 70, {0, 0, 0}),
            travels("w_wh1_sky_topr_a.jpg", "BGM/Sky_Ancient_Tower.mp3"),
            says(16, 73, {33, 33, 33, 38, 38, 33, 8, 33, 5, 38, 0, 8, 33, 2, 9, 38, 38}),
            mark(2),
            plays(nullptr),
            darkens(1),
            waits(1),
            says(16, 90, {1, 1, 1, 38, 1, 38, 38, 1, 38, 38, 1}),
            plays("Boss.mp3"),
            says(16, 101, {1, 1, 1}),
            ground("sky_scene3.jpg"),
            waits(1),
            says(16, 104, {1, 1}),
            ground("sky_scene4.jpg"),
            waits(1),
            says(16, 106, {1, 1}),
            travels("w_wh1_sky_topr_a.jpg", "BGM/Sky_Ancient_Tower.mp3"),
            says(16, 108, {5, 6, 0, 0, 38, 38, 8, 38, 38, 38, 6, 0, 38, 38, 38}),
            notes(3),
            plays(nullptr),
            darkens(0.8),
            says(16, 123, {0}),
            leaveFor(castle),
            mark(3),
            waits(1),
            says(16, 124, {2, 6, 5, 33, 8, 33, 33}),
            end(castle),
        },
        // What helps against bad dreams
        {
            waits(1),
            says(17, 0, {0, 0, 0, 0, 33, 0, 0, 29, 2, 8, 4, 26, 2, 26, 26, 26, 6, 6, 26, 6, 26, 26, 2, 5, 26,
                26, 26, 2, 9, 26, 2, 26, 26, 0, 0, 2, 6, 2, 2, 7, 7, 3, 6, 26, 0, 26, 26, 26, 0, 6, 6, 26, 2,
                26, 3, 26, 29, 7, 6, 26, 3, 6, 0}),
            end(castle),
        },
        // The bench at the well
        {
            waits(2),
            says(18, 0, {0}),
            trembles(),
            says(18, 1, {6, 5, 8, 34, 6, 34, 8, 2, 8, 0, 34, 34, 6, 34, 0}),
            mark(1),
            travels("bg_sky_mine.jpg", "BGM/Sky_mine.mp3"),
            says(18, 16, {0, 34, 34, 6, 30, 0, 2, 8, 30, 2, 30, 8, 30}),
            plays(nullptr),
            leaveFor(hall),
            mark(2),
            waits(2),
            says(18, 29, {26, 26, 33, 26, 33, 28, 33, 26, 33, 33, 28, 28, 33, 26, 26, 30, 30, 30, 26, 26, 26,
                33, 26, 26, 30, 26, 26}),
            mark(3),
            travels("bg_sky_mine.jpg", "BGM/Sky_mine.mp3"),
            says(18, 56, {30, 8, 33, 33, 30, 8, 2, 8, 30, 0, 30, 30, 2, 30, 30, 6, 6, 30, 8, 30, 0}),
            end(castle),
        },
        // Money for the journey home
        {
            travels("bg_sky_mine.jpg", "BGM/Sky_mine.mp3"),
            says(19, 0, {30}),
            trembles(),
            says(19, 1, {7, 3, 34, 3, 3, 34, 34}),
            givesCoins,
            says(19, 8, {6, 34, 34, 31, 5, 31}),
            end(spirits),
        },
        // Somebody's good dream
        {
            waits(1),
            says(20, 0, {0, 0, 0, 26, 6, 26, 26, 26, 26, 5, 6, 26, 2, 26, 26, 26, 26}),
            end(spirits),
        },
        // Freckles
        {
            waits(1),
            says(21, 0, {26, 26, 3, 2, 26, 6, 26, 26, 32, 26, 26, 26, 26, 2, 26, 26, 26, 26, 26, 5, 8, 30, 32,
                0}),
            end(castle),
        },
        // Please wipe your feet
        {
            travels("w_wh1_sky_topr_a.jpg", "BGM/Sky_Ancient_Tower.mp3"),
            says(22, 0, {0, 0}),
            plays("Boss.mp3"),
            comes(141, -80),
            says(22, 2, {0}),
            goes(),
            says(22, 3, {8, 32}),
            comes(141, -80),
            says(22, 5, {0, 0}),
            goes(),
            says(22, 7, {32}),
            end(castle),
        },
        // Who sat on the lid
        {
            travels("w_wh1_sky_topr_a.jpg", "BGM/Sky_Ancient_Tower.mp3"),
            says(23, 0, {32, 32, 38, 32, 0}),
            trembles(),
            says(23, 5, {32, 38, 5, 8, 8, 38, 38, 32, 38, 6, 38, 2, 32, 38, 38, 38, 8, 38, 38, 8, 38, 38, 0,
                0}),
            then(skyStory::fightsTold),
            end(castle),
        },
        // Pillows against the dark
        {
            travels("bg_sky_castle.jpg", "BGM/Sky_Chamber.mp3"),
            says(24, 0, {30, 26, 26, 3, 26, 26, 31, 26, 33, 6, 33, 0, 26, 2, 6, 26, 5, 26, 6, 26, 26, 26, 6,
                3, 8}),
            travels("bg_sky_specter3.jpg", "BGM/Sky_Specter_Hideout.mp3"),
            says(24, 25, {0, 6, 32}),
            comes(142, -15),
            says(24, 28, {0}),
            goes(),
            says(24, 29, {0, 0}),
            end(castle),
        },
        // Is it morning yet?
        {
            travels("bg_sky_specter3.jpg", "BGM/Sky_Specter_Hideout.mp3"),
            says(25, 0, {30, 2, 6, 1, 8}),
            plays("Boss.mp3"),
            trembles(),
            comes(145, -30),
            says(25, 5, {0}),
            goes(),
            says(25, 6, {5}),
            comes(145, -30),
            says(25, 7, {0}),
            goes(),
            says(25, 8, {8, 5}),
            comes(145, -30),
            says(25, 10, {0, 0}),
            goes(),
            says(25, 12, {9, 32, 0}),
            end(castle),
        },
        // How to put a nightmare to bed
        {
            travels("bg_sky_specter3.jpg", "Boss.mp3"),
            comes(145, 0),
            shakes(1, 5),
            says(26, 0, {0, 0}),
            goes(),
            trembles(),
            says(26, 2, {5, 32, 30, 6}),
            plays(nullptr),
            then(skyStory::fightsTold),
            leaveFor(hall),
            mark(1),
            waits(1),
            says(26, 6, {28, 9, 28, 26, 26, 26, 5, 6, 26, 26, 26, 26, 6, 0, 0}),
            end({"SkySlayerBattleScene", FieldType::Slayer}),
        },
        // Somebody's there
        {
            travels("sky_scene5.jpg", "BGM/Sky_Specter_Hideout.mp3"),
            says(27, 0, {0, 0, 0, 0, 0, 0, 0, 0, 0, 0}),
            mark(1),
            travels("bg_sky_specter3.jpg"),
            says(27, 10, {2, 6, 31, 7, 3, 30, 0, 31, 0, 0}),
            plays(nullptr),
            leaveFor(hall),
            mark(2),
            waits(1),
            says(27, 20, {26, 3, 26, 26, 5, 8, 4, 8, 4, 8, 31, 27, 0, 0, 31, 0, 26, 26, 26, 26, 7, 3, 6, 26,
                33, 26, 26, 33, 26, 26, 2, 6, 33, 26, 0, 0, 0, 2, 26, 6, 2, 26, 26, 9, 4, 8, 28, 2, 4, 8, 26,
                9, 2, 2, 2, 26, 0, 26, 26, 26, 26, 26, 6, 3, 30, 30, 30, 3, 8, 3, 6, 0, 0}),
            end(castle),
        },
    };
    return chapters;
}
// clang-format on

const Piece layer{"SkyCastleScenarioLayer", [](Layer*) -> Node* {
                      auto chapter = static_cast<size_t>(ScenarioManager::getSkyCastleScenarioStatus());
                      if (chapter >= chapters().size()) return nullptr;
                      return StoryPlayer::create(chapters()[chapter],
                                                 ScenarioManager::getScenarioParameter());
                  }};

}  // namespace
