#include "Classes/Session/StateSender.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/StateDocument.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/text.h"
#include "engine/files/files.h"

#include <algorithm>
#include <deque>

using namespace StateSender;
using Batch = std::vector<Upload>;  // one request serves them all

static std::shared_ptr<Batch> current;  // under way; what it is asked for ends with it
static std::deque<Upload> waiting;
static WeakRef<Node> busy;
static bool refused = false;

static void next();

static bool goTogether(const Upload& a, const Upload& b) {
    return a.path == b.path && a.fields.empty() && b.fields.empty() && !a.before && !b.before &&
           a.logout == b.logout && a.logSave == b.logSave;
}

static bool blocksScreen(const Upload& upload) { return upload.options.loading; }

// The screen is free only when nobody asked to wait.
static void showBusy() {
    bool wanted = std::ranges::any_of(waiting, blocksScreen) ||
                  (current && std::ranges::any_of(*current, blocksScreen));
    if (wanted && !busy) busy = screenHooks.showLoading();
    if (!wanted && busy) busy->remove(), busy = nullptr;  // it lives to the end of the frame
}

static void drop() {
    current = nullptr;
    waiting.clear();
    showBusy();
}

static void saveFailed() {
    refused = true;
    drop();
    screenHooks.tell(
        {text(files::isFull() ? "storageFull" : "dataSaveFailed"), [] { screenHooks.open("Intro", {}); }});
}

static void warnAndLogOut(const Reply& reply) {
    refused = true;
    drop();
    auto logOut = [] { LoginManager::logout(false); };
    screenHooks.tell({text("logoutSaveWarning", reply.text("saveDate")), logOut, "logout"});
}

// The server has the state: what was asked for follows, and then the next upload, which has its results.
static void finish(std::shared_ptr<Batch> batch, const Reply& reply) {
    for (Upload& upload : *batch) {
        if (current != batch) return;  // the one before has logged out
        if (upload.taken) upload.taken(reply);
    }
    if (current != batch) return;
    current = nullptr;
    next();
}

static void answered(std::shared_ptr<Batch> batch, const StateUpload& state, const Reply& reply) {
    const Upload& first = batch->front();
    if (!first.state) return finish(batch, reply);
    int answer = reply.integer("r");
    if (answer == 1 && state.accepted()) return finish(batch, reply);
    if (answer != 1 && answer == first.ownAnswer) return finish(batch, reply);
    if (answer == -1) return warnAndLogOut(reply);
    if (answer == -2) {
        LoginManager::logout(false);
        screenHooks.tell({reply.text("msg")});
        return;
    }
    if (first.ownAnswer != 1 && first.taken) first.taken(reply);  // what it asked for has its no, too
    GameManager::logError("LoginManager::save2_", __PRETTY_FUNCTION__, "", "");
    saveFailed();
}

static void lost() {
    std::vector<Upload> all = std::move(*current);
    std::move(waiting.begin(), waiting.end(), std::back_inserter(all));  // would be lost likewise
    drop();
    bool says = false, isWaitedFor = false;
    for (Upload& upload : all) {
        says |= upload.options.says;
        isWaitedFor |= upload.taken || upload.options.failed;
        if (upload.options.failed) upload.options.failed();
    }
    // What is done already is saved with the next: nobody should do it again.
    if (says) screenHooks.notice(isWaitedFor ? "networkError" : "dataSaveFailed");
}

static Params formOf(const Upload& upload, StateUpload& state) {
    if (!upload.state) return upload.fields;
    Params form;
    if (upload.logout) form.emplace_back("logout", "1");
    form.emplace_back("logSave", std::to_string(upload.logSave));
    form.emplace_back("saveCnt", std::to_string(state.saveCount));
    form.insert(form.end(), upload.fields.begin(), upload.fields.end());
    form.emplace_back("DATA", std::exchange(state.data, {}));
    form.emplace_back("LOGS", state.diamondLog);
    form.emplace_back("LOGS2", std::exchange(state.movementLog, {}));
    form.emplace_back("LOGS3", std::exchange(state.levelLog, {}));
    return form;
}

static void next() {
    while (!current && !waiting.empty() && waiting.front().before && !waiting.front().before())
        waiting.pop_front();
    if (current || waiting.empty()) return showBusy();
    auto state = waiting.front().state ? StateUpload::build() : StateUpload();
    if (!state) {
        GameManager::logError("LoginManager::save1_", __PRETTY_FUNCTION__, "", "");
        return saveFailed();
    }
    current = std::make_shared<Batch>();
    do {
        current->push_back(std::move(waiting.front()));
        waiting.pop_front();
    } while (!waiting.empty() && goTogether(current->front(), waiting.front()));

    Params form = formOf(current->front(), *state);
    // Who has logged out meanwhile gets no answer.
    std::weak_ptr<Batch> asked = current;
    auto onOk = [asked, state = std::move(*state)](const Reply& reply) {
        if (auto batch = asked.lock()) answered(batch, state, reply);
    };
    auto onFail = [asked] {
        if (asked.lock()) lost();
    };
    NetworkManager::getInstance()->loadJson(current->front().path, std::move(form), onOk,
                                            {.failed = onFail, .loading = false, .says = false});
    showBusy();
}

void StateSender::send(Upload upload) {
    if (GameManager::getInstance()->getUserNo() < 1) {
        logLine("Nobody is signed in: the state stays here");
        if (upload.options.failed) upload.options.failed();
        return;
    }
    waiting.push_back(std::move(upload));
    next();
}

void StateSender::forget() {
    refused = false;  // whoever signs in next begins with what the server has
    drop();
}

bool StateSender::isRefused() { return refused; }
