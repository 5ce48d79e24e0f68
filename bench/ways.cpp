// The slowest frame of each way from the village to another screen and back, and of each window that opens,
// beside drawing the same picture: for a new player, and for one who has nearly everything. None should take
// more than 10 ms.
#include "Classes/Common/Screens.h"
#include "Classes/Manager/DBManager.h"
#include "desktop/driver.h"
#include "desktop/player.h"
#include "engine/base/post.h"
#include "engine/draw/renderer.h"
#include "engine/draw/sprite.h"
#include "server/server.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <functional>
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

double slowestFrame(std::function<void()> open) {
    constexpr int framesAfter = 20;  // in which what belongs to the screen still comes
    post(std::move(open));
    double slowest = frame();
    for (int after = 0; after < framesAfter; after += !Director::get().isChanging())
        slowest = std::max(slowest, frame());
    return slowest;
}
double slowestFrameTo(const std::string& name) {
    return slowestFrame([name] { Screens::open(name); });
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

void measureWindows() {
    constexpr int rounds = 3;
    std::vector<std::pair<double, std::string>> windows;
    for (const std::string& name : Screens::windowNames()) {
        if (name.starts_with("Gallery")) continue;
        double slowest = 1e9;
        for (int round = 0; round < rounds; ++round) {
            Director::get().replace(Scene::of(Sprite::file("cave_bg.jpg")));
            frame();
            forgetPictures();
            slowest = std::min(slowest, slowestFrame([name] { Screens::openWindow(name); }));
        }
        windows.emplace_back(slowest, name);
    }
    std::ranges::sort(windows, std::greater());
    auto isSlow = [](auto& window) { return window.first > 10; };
    std::printf("%zu windows, %zu of them above 10 ms; the slowest:\n", windows.size(),
                static_cast<size_t>(std::ranges::count_if(windows, isSlow)));
    for (size_t i = 0; i < 20 && i < windows.size(); ++i)
        std::printf("  %-32s %5.1f ms\n", windows[i].second.c_str(), windows[i].first);
}

void giveMuch() {
    constexpr int dragons = 299;
    db::Scope scope;
    bool done =
        db::exec("bench",
                 "WITH RECURSIVE round(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM round WHERE i < 50) "
                 "INSERT INTO TB_MYDRAGONS (D_NO, D_TAG, D_EXP, D_HP) "
                 "SELECT D_NO, 1000 + i * 1000 + D_NO, i * 500, 560 FROM round, TB_DRAGONS_NEW LIMIT ?",
                 dragons) &&
        db::exec("bench",
                 "INSERT OR REPLACE INTO TB_MYCARD (CARD_NO, CARD_CNT) SELECT CARD_NO, 2 FROM TB_CARD");
    auto items = db::list("bench", "SELECT ITEM_NO FROM TB_ITEMS_NEW",
                          [](const db::Row& row) { return row.integer(0); });
    for (int item : items) (void)player::have(item, 5);  // some can't be had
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
    giveMuch();
    measure("300 dragons");
    measureWindows();
    std::filesystem::remove_all(folder);
    phone::end(0);
}
