#include "tests/support/game.h"

#include "desktop/machine.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/files/files.h"
#include "engine/scene/scene.h"

void GameTest::start(Device device, Where where) {
    device.folder = folder.path;
#ifdef __arm__
    device.drawing = false;  // an emulator takes minutes for it
#endif
    Driver::start(device, where);
}

void GameTest::fail(const std::string& problem, Where where) {
    testing::TestPartResult result(testing::TestPartResult::kFatalFailure, where.file, where.line,
                                   problem.c_str());
    GTEST_MESSAGE_AT_(where.file, where.line, problem.c_str(), testing::TestPartResult::kFatalFailure);
    throw testing::AssertionException(result);  // ends the test
}

RulesTest::RulesTest() {
    files::setPackage(PAINTED);
    files::setWritable(folder.path);
    files::setSearchPaths({folder.path, "Images/language/en", "Images"});
    Clock::set(1400000000);
    seedRandom(1);
}

void RulesTest::startJava(Device device) {
    device.folder = folder.path;
    ASSERT_TRUE(startMachine(device));
}

void RulesTest::advance(double seconds) {
    for (long left = std::lround(seconds * 60); left > 0; --left) Director::get().frame(1.0 / 60);
}
