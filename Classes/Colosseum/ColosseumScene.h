#pragma once

#include "Classes/Colosseum/ColosseumPopup.h"
#include "engine/scene/scene.h"

// The hall of the arena: the ways to its matches, the rankings, and the greeting that opponents read.
class ColosseumScene : public Layer {
public:
    // Who comes from the map asks the server how they stand; who comes from a match knows.
    static Scene* createScene(int asks) { return Scene::of(make<ColosseumScene>(asks != 0)); }
    bool init(bool asks);

    void onBackKey() override { leave->fire(); }

private:
    void addMatches();
    void addRooms();
    void addGreeting();
    void showRooms(bool on);
    void askStatus();
    void onClickTournamentBtn();
    void enterTournament();
    void onChangeGreeting(int number);
    void onClickSoloBtn();
    void onClickTagBtn(const Match& match);
    void onClickFriendBtn(bool isTag);
    void onClickPrivateBtn();
    void onClickJoinBtn();
    void onClickCloseBtn();

    Ref<Menu> matches, rooms;  // one of them is shown
    struct Way {
        Ref<Node> item;
        float home, gone;  // where it stands, and where it leaves
    };
    std::vector<Way> ways;  // to the matches
    Ref<MenuItem> leave;
    Ref<Label> greeting;
    bool isTagRoom = false;  // of friends
};
