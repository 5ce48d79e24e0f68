// The slowest frame of each way from the village to another screen and back, beside drawing the same picture:
// for a new player, and for one with 300 dragons. A way should have none above 10 ms.
#include "Classes/Common/Screens.h"
#include "Classes/Manager/DBManager.h"
#include "desktop/driver.h"
#include "engine/base/post.h"
#include "engine/draw/renderer.h"
#include "server/server.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <map>
#include <thread>
#include <utility>

namespace {

using Time = std::chrono::steady_clock;

double millisecondsSince(Time::time_point start) {
    return std::chrono::duration<double, std::milli>(Time::now() - start).count();
}

class Player : public Driver {
    [[noreturn]] void fail(const std::string& problem, Where) override {
        std::fprintf(stderr, "%s\n", problem.c_str());
        phone::end(1);
    }
};

// A frame of its usual length. Gives what it took beside drawing what it shows.
double frame() {
    auto start = Time::now();
    phone::frame();
    glFinish();
    double all = millisecondsSince(start);
    auto again = Time::now();
    Director::get().draw(Renderer::get());
    glFinish();
    double drawing = millisecondsSince(again);
    std::this_thread::sleep_until(start + std::chrono::milliseconds(16));
    return all - drawing;
}

double slowestFrameTo(const std::string& name) {
    constexpr int framesAfter = 20;  // in which what belongs to the screen still comes
    post([name] { Screens::open(name); });
    double slowest = frame();
    for (int after = 0; after < framesAfter; after += !Director::get().isChanging())
        slowest = std::max(slowest, frame());
    return slowest;
}

void forgetPictures() {
    size_t budget = std::exchange(sheets::budget, 0);
    sheets::dropUnused();
    sheets::budget = budget;
}

void measure(const char* player) {
    constexpr int rounds = 5;  // other programs disturb some
    std::map<std::string, std::pair<double, double>> ways;
    slowestFrameTo("Worldmap");
    for (int round = 0; round < rounds; ++round)
        for (const std::string& name : Screens::names()) {
            if (name == "Worldmap" || name.starts_with("Gallery")) continue;
            forgetPictures();  // the first visit counts
            double there = slowestFrameTo(name), back = slowestFrameTo("Worldmap");
            auto [way, isNew] = ways.try_emplace(name, there, back);
            way->second = {std::min(way->second.first, there), std::min(way->second.second, back)};
        }
    for (auto& [name, way] : ways)
        std::printf("%-12s to %-12s %5.1f ms, back %5.1f ms\n", player, name.c_str(), way.first, way.second);
}

void giveDragons(int count) {
    db::Scope scope;
    bool done =
        db::exec("bench",
                 "WITH RECURSIVE round(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM round WHERE i < 50) "
                 "INSERT INTO TB_MYDRAGONS (D_NO, D_TAG, D_EXP, D_HP) "
                 "SELECT D_NO, 1000 + i * 1000 + D_NO, i * 500, 560 FROM round, TB_DRAGONS_NEW LIMIT ?",
                 count);
    if (!done || !scope.commit()) phone::end(1);
}

}  // namespace

int main() {
    auto folder = std::filesystem::temp_directory_path() / "ways-bench";
    std::filesystem::remove_all(folder);
    if (!server::start(folder / "server")) return 1;
    if (!phone::start({.folder = folder, .versionCode = 512, .server = server::address()})) return 1;
    Player player;
    player.giveDragon(3);
    measure("new player");
    giveDragons(299);
    measure("300 dragons");
    std::filesystem::remove_all(folder);
    phone::end(0);
}
