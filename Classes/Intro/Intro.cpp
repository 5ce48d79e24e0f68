#include "Classes/Intro/Intro.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Intro/LoginChoice.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/Services.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Manager/TouchMemory.h"
#include "Classes/Manager/UnzipManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/RewardList.h"
#include "engine/base/post.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/java/device.h"

#include <algorithm>
#include <utility>

static const Screen screen{"Intro", Intro::createScene};

bool Intro::init() {
    if (!Layer::init()) return false;
    TouchMemory::getInstance()->start();
    SoundManager* sounds = SoundManager::getInstance();
    sounds->initialize();
    for (auto effect : {"click1.mp3", "click2.mp3", "reverse.mp3", "hit.mp3"}) sounds->preloadEffect(effect);
    showArt();
    DBManager::open(whileAlive(this, [this](bool isOpen) { begin(isOpen); }));
    return true;
}

void Intro::begin(bool isFileOpen) {
    if (!isFileOpen && DBManager::replaceDamagedFile()) {
        run(call([] { notice("fileDamaged"); }));
    } else if (!isFileOpen) {  // it can't be opened, or a newer app has written it
        run(call([] { notice(files::isFull() ? "storageFull" : "updateToLatestVersion", device::exit); }));
        return;
    }
    GameManager::getInstance();  // begins with repairs of the player's file
    GameManager::writeUpdTime();

    if (Market::current().isSmall) GameManager::fingraphLog("");
    if (Market::current().name == "INDONESIA" || Market::current().name == "POLAND")
        settings::set("accountLinked", 1);

    addButtons();
    loadGameData();

    settings::set("raidListShow", "1");
    Card::deleteAbnormalCard();
}

void Intro::showArt() {
    if (art) art->remove();
    art = add(TitleArt::create(), {.z = -1});
}

void Intro::addButtons() {
    auto tapped = [this] { onClickScreen(); };
    tapItem = MenuItem::area(getContentSize(), tapped);
    tapItem->setEnabled(false);
    add(Menu::of(tapItem.get()), {.at = getContentSize().middle()});
    if (Market::current().name != "INDONESIA") return;
    nextButton = MenuItemCustom::of(Sprite::file("btn_next_nor.png"), tapped);
    nextButton->setVisible(false);
    add(Menu::of(nextButton.get()), {.at = {width() / 2, 10 + nextButton->height() / 2}, .z = 10});
}

void Intro::onBackKey() { ExitPopup::create()->show(this); }

// Its pictures take as much memory as the village's, and hardly anybody comes back to it.
void Intro::onLeave() {
    post([] {
        size_t budget = std::exchange(sheets::budget, 0);
        sheets::dropUnused();
        sheets::budget = budget;
    });
}

// --- master data ------------------------------------------------------------------------------------------

void Intro::loadGameData() {
    status = add(Node::create(), {.at = {width() / 2, 20}, .z = 10});
    status->add(Sprite::frame("intro/downloading_bg"));
    comment = status->add(Label::create(text("introComment5"), {.size = 15, .box = {400, 0}}), {.z = 10});
    MasterData::loadGameData(
        whileAlive(this, [this](const MasterData::News* news) { onCompleteLoadGameData(news); }));
}

void Intro::onCompleteLoadGameData(const MasterData::News* news) {
    if (art->getSeason() != TitleArt::Season::now()) showArt();
    if (!news) {
        WarManager::removeInstance();  // how it stands now, nobody knows
        if (files::isFull()) notices = {{text("storageFull")}};
        return onCompleteUploadUserData();
    }
    SystemApp::loadClosePopup(settings::get("imageUrl", ""), settings::get("linkUrl", ""));
    notices = news->notices;
    packs = news->packs;
    if (packs.empty()) return uploadUserData();
    bar = status->add(ProgressBar::frame("intro/downloading_bar"));
    downloadResource(0);
}

// --- new pictures -----------------------------------------------------------------------------------------

static void downloadFailed() { notice("downloadingResourcesFail", device::exit); }

void Intro::updateDownloadPercent(size_t step, float percent) {
    if (bar) bar->setPercentage(percent);
    comment->setText(
        format("%s [%zu/%zu]", text("downloadingResources").c_str(), step + 1, 2 * packs.size()));
}

static std::string archiveName(const std::string& url) { return url.substr(url.find_last_of("/\\") + 1); }

// A pack lies beside the player's own files until it is unpacked: it must not take the place of one.
static bool canBeArchive(std::string_view name) {
    constexpr std::string_view taken[] = {".", "core.", "settings.", "services."};
    return !name.empty() &&
           std::ranges::none_of(taken, [&](std::string_view own) { return name.starts_with(own); });
}

void Intro::downloadResource(size_t index) {
    if (!canBeArchive(archiveName(packs[index].url))) return downloadFailed();
    updateDownloadPercent(2 * index, 0);
    auto done = [=, this](const std::string& root) { onDownloadResourceDone(index, root); };
    auto progress = [=, this](float percent) { updateDownloadPercent(2 * index, percent); };
    NetworkManager::getInstance()->downloadResource(packs[index].url, whileAlive(this, done),
                                                    whileAlive(this, downloadFailed),
                                                    whileAlive(this, progress));
}

void Intro::onDownloadResourceDone(size_t index, const std::string& root) {
    auto done = [=, this](bool succeeded) { onUnzipResourceDone(index, root, succeeded); };
    auto progress = [=, this](float percent) { updateDownloadPercent(2 * index + 1, percent); };
    UnzipManager::getInstance()->unzip(root + archiveName(packs[index].url), whileAlive(this, done),
                                       whileAlive(this, progress));
}

void Intro::onUnzipResourceDone(size_t index, const std::string& root, bool succeeded) {
    if (!succeeded) return downloadFailed();
    // The next master data is asked for with this number. Where it can't be written, the pack comes again.
    for (const char* file : {"Images/.ver", ".ver"})
        if (!files::write(root + file, std::to_string(packs[index].no)))
            logLine("Can't write " + root + file);
    if (index + 1 < packs.size()) downloadResource(index + 1);
    else uploadUserData();
}

// --- the player's state -----------------------------------------------------------------------------------

// What doesn't get through goes up with the next save. After a refusal the player has read so, and comes here
// again: once is enough.
void Intro::uploadUserData() {
    if (GameManager::getInstance()->getUserNo() < 1 || LoginManager::isUploadRefused())
        return onCompleteUploadUserData();
    bool isFirst = settings::get("lastUpdTime", "").empty();
    comment->setText(text("introComment7") + (isFirst ? "\n" + text("introComment8") : ""));
    auto goOn = [this] { onCompleteUploadUserData(); };
    afterSave(this, goOn, {.failed = goOn, .says = false});
}

// --- the rest ---------------------------------------------------------------------------------------------

void Intro::onCompleteUploadUserData() {
    status->remove();
    GameManager* game = GameManager::getInstance();
    if (game->newerVersion) {  // this one goes no further
        auto openStore = [page = game->marketUrl] { SystemApp::requestNewVersion(page); };
        return notice("wyrmhollowNotUpdatedMsg", openStore, {.stays = true});
    }
    // Nobody waits for that list.
    NetworkManager::getInstance()->loadJson(services::address("web") + "app/game_list.php",
                                            {{"os", "android"}}, parseGameList, inBackground);
    touchToStart();
}

void Intro::parseGameList(const Reply& games) {
    GameManager* manager = GameManager::getInstance();
    manager->otherGames.clear();
    manager->hasNewGame = false;
    for (Reply game : games) {
        std::string id = game.text("id");
        if (id == "com.parvolen.game" || id == "Wyrmhollow://") continue;  // this one
        auto& row = manager->otherGames.emplace_back();
        for (const char* member : {"name", "id", "img", "url", "new"}) row[member] = game.text(member);
        for (const char* member : {"no", "cnt"}) row[member] = std::to_string(game.integer(member));
        if (game.integer("new") == 1) manager->hasNewGame = true;
    }
}

void Intro::touchToStart() {
    auto prompt = add(Node::create(), {.at = {width() / 2, height() / 2 - 160}, .z = 5, .tag = tapPrompt});
    prompt->add(Sprite::frame("intro/intro_text"));
    prompt->run(sequence(hide(), wait(2), show(), forever(blink(2, 2))));
    if (nextButton) nextButton->setVisible(true);
    tapItem->setEnabled(true);
    setBackKeyEnabled(true);
    receiveRewards();
    showNoticePopup();
}

// --- rewards and notices ----------------------------------------------------------------------------------

void Intro::receiveRewards() {
    if (LoginManager::isUploadRefused()) return;  // the server hasn't got what they would be added to
    auto report = RewardList::receiveRewards(
        {.goods = "아이템 지급", .diamonds = "다이아 보상 인트로", .gold = "골드 보상 지급"});
    // The report is kept until the player has seen it.
    if (!report.words.empty()) settings::set("rewardString", report.words);
    rewardReport = settings::get("rewardString", "");
    if (!rewardReport.empty()) notices.push_back({rewardReport, std::move(report.given)});
}

void Intro::showNoticePopup() {
    if (notices.empty()) return askPlayer();
    MasterData::News::Notice notice = std::move(notices.front());
    notices.erase(notices.begin());
    if (notice.words == rewardReport) {
        settings::set("rewardString", "");
        settings::set("rewardTime", 0.0);
    }
    showPrizes(std::move(notice.gain), notice.words, [this] { showNoticePopup(); });
}

// Two questions that the server may have for a player, one at a start.
void Intro::askPlayer() {
    GameManager* game = GameManager::getInstance();
    if (game->getUserNo() < 1) return;
    if (game->smsAgree == 0) Screens::openWindow("SMSAgreePopup");
    else if (game->research == 0) Screens::openWindow("ResearchPopup");
}

// --- the tap ----------------------------------------------------------------------------------------------

// Every 20th start of a day counts for a mission.
static void countStart() {
    int day = Util::today();
    int count = settings::get("ADDICT_TIME", 0) == day ? settings::get("ADDICT", 0) + 1 : 1;
    if (count == 20) {
        Quest::updateQuestStatus("WHA");
        count = 0;
    }
    settings::set("ADDICT_TIME", day);
    settings::set("ADDICT", count);
}

void Intro::onClickScreen() {
    GameManager* game = GameManager::getInstance();
    bool isSignedIn = game->getUserNo() > 0;
    SystemApp::requestMobilAppTracking(isSignedIn ? 0 : 1);

    if (!settings::get("dataReceived", 0)) {
        notice("dataStoreFailed", [this] {
            setBackKeyEnabled(false);
            tapItem->setEnabled(false);
            if (nextButton) nextButton->setVisible(false);
            child(tapPrompt)->remove();
            loadGameData();
        });
        return;
    }
    if (!isSignedIn) {
        child(tapPrompt)->stopActions();
        child(tapPrompt)->setVisible(true);
        return showLoginPopup("parvolen", this);
    }
    if (WarManager::getInstance()->joinError) return notice("warJoinedError");
    Quest::updateQuestStatus("WHM");
    countStart();
    LoginManager::enterGame(1);
}
