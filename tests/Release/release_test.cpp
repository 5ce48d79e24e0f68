#include "desktop/phone.h"
#include "server/server.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <thread>

// The library as the phones' app takes it: small, without symbols, and of nothing but what Java sees. The
// last that the title asks for before it lets the player in is the list of the maker's other games.
TEST(ReleaseTest, ReachesTheTitle) {
    TestFolder folder;
    ASSERT_TRUE(server::start(folder.path + "server"));
    ASSERT_TRUE(phone::start({.folder = folder.path,
                              .server = server::address(),
                              .drawing = false,
                              .library = TESTS "/../../build/release/libwyrmhollow.so"}));
    auto isReached = [] { return !server::requests("web/app/game_list.php").empty(); };
    for (int i = 0; i < 5000 && !isReached(); ++i) {
        phone::frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(16));
    }
    EXPECT_TRUE(isReached());
    auto asked = phone::asked();
    EXPECT_TRUE(std::ranges::any_of(asked, [](auto& what) { return what.starts_with("loadClosePopup"); }))
        << "the master data has arrived and is stored";
}
