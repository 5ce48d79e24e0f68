#pragma once

#include "Classes/Mine/MineFloor.h"
#include "Classes/Mine/MinePopup.h"

#include <functional>

// Asks how much the player gives for a floor: material to build it, or medals that the guild bids for it.
class MineGivePopup : public MinePopup {
public:
    using OnReply = std::function<void(const Reply&)>;
    static MineGivePopup* create(const mine::FloorDetail& floor, OnReply onTaken,
                                 std::function<void()> onRefused) {
        return make<MineGivePopup>(floor, std::move(onTaken), std::move(onRefused));
    }
    bool init(const mine::FloorDetail& floor, OnReply onTaken, std::function<void()> onRefused);

private:
    struct Kind;
    static const Kind material, medals;

    void addGood(size_t place, float x);
    void selectItem(MenuItem* good, size_t place);
    int worth() const;
    void showWorth();
    void mainBtn();

    const Kind* kind = nullptr;
    int floor = 0;
    std::optional<mine::Target> target;  // of the guild
    std::array<int, 3> counts{};
    Ref<Label> words;
    OnReply onTaken;
    std::function<void()> onRefused;
};
