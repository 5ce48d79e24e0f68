#pragma once

#include "Classes/Common/Hub/HotSpot.h"
#include "Classes/Common/Hub/UserProfile.h"
#include "Classes/Model/World/Hub.h"

// A map with places to tap: signs name them, and hide while the player drags. In front lie the status bar and
// the newest line of the chat. The back key asks whether to leave the game.
//
//     bool CoastMap::init(int arrival) {
//         if (!setUp(Hub::Coast, "waves.mp3", arrival)) return false;
//         map->add(Sprite::file("coast.jpg"), {.at = {400, 240}, .z = -1});
//         for (const Spot& spot : spots) addSpot(spot, [this](MenuItem* item) { onClickFieldBtn(item); });
//         addBars(PlaceAtSeeStatus::Coast);
//         run(call([this] { begin(); }));
//         return true;
//     }
class HubMap : public Layer, public UserProfileDelegate {
public:
    // Where others find things: the map itself, and on it the places to tap and what is written over them.
    enum Tag { MapTag = 1, StatusTag, SpotsTag = Hub::hotSpotsTag, LabelsTag = 20 };

    struct Spot {
        int tag;
        Point at;
        Size size;
        const char* sign;
        Point signAt;
        int level = 0;                // that a dragon needs: a plate above the sign
        const char* badge = nullptr;  // at the sign's left end
    };

    Node* getMap() const { return map; }
    Node* getLabels() const { return labels; }
    UserProfile* getUserProfile() const { return status; }

    static void showNotice();  // the maker's, once after each start
    static void showPromo();   // until the player has had enough of it for today

    // Whether the main dragon may go there; otherwise a window says why not.
    static bool isStrongEnough(const Dragon* dragon, int level, const std::string& place);

    void updateLabelVisible() override { labels->setVisible(true); }
    bool onTouchBegan(const Touch& touch) override;
    void onTouchMoved(const Touch& touch) override;
    void onTouchEnded(const Touch& touch) override;
    void onBackKey() override;

protected:
    bool setUp(Hub::Tag hub, const char* music, int arrival = 0);  // see Arrival.h
    HotSpot* addSpot(const Spot& spot, OnTap onTap);
    void addArrow(const char* frame, Point at, Point way);  // to another map
    void addMark(Point at, int spot);                       // a story goes on there; leads there, too
    void addBars(PlaceAtSeeStatus place, ProfileType type = ProfileType::Hub);

    Label* addClock(const char* sign, const Place& place);  // its owner counts it down

    // Once it is on the screen, and so can show windows: asks for what was paid and didn't come yet, looks
    // after the dragon that comes from a fight, and goes on with the story. The world map has more to tell.
    void begin();

    void onEnter() override;

    int arrival = 0;
    Node* map = nullptr;  // all that moves
    Node* labels = nullptr;
    Menu* spots = nullptr;
    UserProfile* status = nullptr;

private:
    const char* music = nullptr;
    PlaceAtSeeStatus place{};
};
