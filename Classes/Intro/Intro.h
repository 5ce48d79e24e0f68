#pragma once

#include "Classes/Intro/TitleArt.h"
#include "Classes/Session/MasterData.h"
#include "engine/draw/label.h"
#include "engine/scene/scene.h"
#include "engine/ui/menu.h"
#include "engine/ui/progress.h"

// The title: the first thing a player sees. It brings the game up to date step by step (master data, new
// pictures, the upload of the player's state, the maker's other games), hands out what the server has for the
// player, and then waits for a tap.
class Intro : public Layer {
public:
    static constexpr int tapPrompt = 1000;  // its tag

    static Scene* createScene() { return Scene::of(create()); }
    static Intro* create() { return make<Intro>(); }
    bool init();
    void onBackKey() override;
    void onLeave() override;

private:
    void begin(bool isFileOpen);
    void showArt();
    void addButtons();

    // --- the start, in its order
    void loadGameData();
    void onCompleteLoadGameData(const MasterData::News* news);
    void downloadResource(size_t index);
    void onDownloadResourceDone(size_t index, const std::string& root);
    void onUnzipResourceDone(size_t index, const std::string& root, bool succeeded);
    void uploadUserData();
    void onCompleteUploadUserData();
    static void parseGameList(const Reply& games);
    void touchToStart();

    void updateDownloadPercent(size_t step, float percent);

    // --- what the player meets then
    void receiveRewards();
    void showNoticePopup();
    void askPlayer();
    void onClickScreen();

    Ref<TitleArt> art;
    Ref<Node> status;  // tells what is under way
    Ref<Label> comment;
    Ref<ProgressBar> bar;
    Ref<MenuItem> tapItem, nextButton;
    std::vector<MasterData::News::Pack> packs;
    std::vector<MasterData::News::Notice> notices;
    std::string rewardReport;  // one of them, with what came now
};
