#include "tests/support/sample_world.h"

#include "Classes/Session/MasterData.h"

void SampleWorld::learn(const char* language) {
    world = Reply::parse(server::world::catalogue(language).text());
    for (const Catalogue& catalogue : MasterData::catalogues()) {
        if (catalogue.ofSpirits) continue;  // these tests play an older app
        EXPECT_GT(world[catalogue.member].size(), 0u) << catalogue.member;
        EXPECT_TRUE(catalogue.store(world[catalogue.member])) << catalogue.member;
    }
}
