#pragma once

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Hub/Place.h"
#include "Classes/Common/Screens.h"
#include "Classes/Model/Dragon/Dragon.h"

// What a hub does for its status bar.
class UserProfileDelegate {
public:
    virtual void updateAdventureState() {}  // the main dragon is another one, or has changed
    virtual void updateLabelVisible() {}    // a window opens: what a drag has hidden comes back

protected:
    ~UserProfileDelegate() = default;
};

enum class ProfileType { Hub, War };

// The status bar of every hub: the main dragon and what it lacks, the player, gold and energy, and the
// buttons of what can be had everywhere. It shows whatever is stored as soon as it changes: nobody has to
// tell it.
//     bar = add(UserProfile::create(ProfileType::Hub, PlaceAtSeeStatus::Sea), {.z = 2});
//     bar->delegate = this;
class UserProfile : public Layer {
public:
    enum Tag { StunTag = 100, HungerTag };  // the warnings

    static UserProfile* create(ProfileType type, PlaceAtSeeStatus place) {
        return make<UserProfile>(type, place);
    }
    bool init(ProfileType type, PlaceAtSeeStatus place);

    UserProfileDelegate* delegate = nullptr;  // the hub that it lies on

    // Asked before the main dragon goes somewhere. True: it needs care first, and a window says so.
    bool checkDragonStatus(PlaceAtSeeStatus place);

    // In the castle in the sky, once it is known that the player has tickets left to give away.
    void offerTickets();

    void func_refreshProfile();  // after the war's figures have changed, which aren't stored

private:
    void addPlayer();
    void addDragon();
    void addButtons();
    void showPlayer();
    void showEnergy();
    void showDragon();
    void openWindow(ScreenName name);
    void onWarning(Tag tag);

    ProfileType type = ProfileType::Hub;
    PlaceAtSeeStatus place = PlaceAtSeeStatus::Worldmap;
    Ref<Dragon> dragon;

    Menu* menu = nullptr;
    Node* player = nullptr;  // what is on the plate
    Label *energy = nullptr, *countdown = nullptr;
    Node* clock = nullptr;
    MenuItem *portrait = nullptr, *tickets = nullptr;
    Sprite* level = nullptr;
};
