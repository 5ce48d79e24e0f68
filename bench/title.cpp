// How long a player waits for the title until it takes a tap, beside what opening the database alone takes.
// It begins when the phone hands over its screen: Java and the driver of the graphics run by then.
#include "Classes/Intro/Intro.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "desktop/phone.h"
#include "server/server.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <thread>

static double milliseconds(const std::function<void()>& work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// At the pace of a screen: drawing without a pause would take what the other threads need.
static void untilReady() {
    while (!Director::get().running()->firstChild()->child(Intro::tapPrompt)) {
        auto next = std::chrono::steady_clock::now() + std::chrono::milliseconds(16);
        phone::frame();
        std::this_thread::sleep_until(next);
    }
}

int main() {
    auto folder = std::filesystem::temp_directory_path() / "title-bench";
    std::filesystem::remove_all(folder);
    if (!server::start(folder / "server")) return 1;
    if (!phone::switchOn({.folder = folder, .server = server::address()})) return 1;

    double first = milliseconds([&] {
        phone::launch();
        untilReady();
    });

    std::vector<double> openings;
    for (int round = 0; round < 7; ++round) {
        db::close();
        openings.push_back(milliseconds([] { DBManager::reopenDatabase(); }));
    }
    std::sort(openings.begin(), openings.end());
    double open = openings[openings.size() / 2];
    std::printf("opening the database %.0f ms\n", open);
    std::printf("a new player's title %.0f ms: %.1f times\n", first, first / open);

    // Who has played before also sends the state.
    if (!DBManager::setUserNoAndUserID(1, "Mina")) phone::end(1);
    GameManager::getInstance()->setUserNo(1);
    double next = open + milliseconds([] {
                      Director::get().replace(Intro::createScene());
                      untilReady();
                  });
    std::printf("a player's title     %.0f ms: %.1f times\n", next, next / open);
    std::filesystem::remove_all(folder);
    phone::end(0);
}
