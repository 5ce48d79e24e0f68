#include "tests/World/sample_world.h"

#include "Classes/Manager/Random.h"
#include "Classes/Model/Card.h"
#include "Classes/Model/Dragon.h"
#include "Classes/Model/Exp.h"
#include "Classes/Model/FriendlyRate.h"
#include "Classes/Model/Guild.h"
#include "Classes/Model/Item.h"
#include "Classes/Model/Monster.h"

void SampleWorld::learn(const char* language) {
    struct {
        const char* section;
        bool (*write)(const Reply&);
    } writers[] = {
        {"Dragons", Dragon::updateDragonDataSet},
        {"Monsters", Monster::updateMonsterDataSet},
        {"war_monsters", Monster::updateWarMonsterDataSet},
        {"Items", Item::updateItemDataSet},
        {"wonderSellerInfo", Item::updateWonderSellerDataSet},
        {"EXP", Exp::updateExpDataSet},
        {"FRIENDLY_RATE", FriendlyRate::updateFriendlyRateDataSet},
        {"Card", Card::updateCardDataSet},
        {"Random", Random::updateRandomDataSet},
        {"guildItemInfo", Item::updateGuildItemDataSet},
        {"guildBufInfo", Guild::updateGuildBufDataSet},
        {"guildExpInfo", Guild::updateGuildExpDataSet},
        {"guildStorageList", Guild::updateStorageListData},
    };
    world = Reply::parse(server::world::catalogue(language).text());
    for (auto& [section, write] : writers) {
        EXPECT_GT(world[section].size(), 0u) << section;
        EXPECT_TRUE(write(world[section])) << section;
    }
}
