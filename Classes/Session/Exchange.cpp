#include "Classes/Session/Exchange.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/JsonText.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "Classes/Session/StateSender.h"
#include "engine/base/text.h"

#include <algorithm>
#include <deque>
#include <map>

namespace {

// A row of TB_EXCHANGES.
struct Open {
    std::string key, name, form, price, reason;
    // Takes the price. Who has this has no row: it is asked once, and pays with the yes.
    std::function<bool()> pay = {};
};

auto& kinds() {
    static auto& all = *new std::map<std::string, Exchange::Rules, std::less<>>;
    return all;
}

// Who hears of an answer: a window, as long as it is open.
struct Listener {
    WeakRef<Node> window;
    Exchange::Then then;

    bool tell(const Exchange::End& end) const {
        Ref<Node> open = window.get();
        if (open) then(end);
        return open;
    }
};

const Exchange::Rules& rulesOf(const Open& open) { return kinds().at(open.name); }

bool isWrittenDown(const Exchange::Rules& rules) { return !rules.judge || NetworkManager::knowsKeys(); }

// Those that are under way, by key.
auto& asked() {
    static auto& all = *new std::map<std::string, Listener>;
    return all;
}

// --- the price --------------------------------------------------------------------------------------------

// "|card 12 1|dia 0 30|". Single things have the amount 0.
std::string textOf(const Exchange::Offer& offer) {
    std::string text = "|";
    for (const Reward& one : offer.price) text += format("%s %d %d|", one.typeName(), one.no, one.amount);
    for (auto [kind, no] : offer.held) text += format("%s %d 0|", kind, no);
    return text;
}

std::vector<Reward> priceIn(const std::string& text) {
    std::vector<Reward> price;
    for (const std::string& one : Util::strSplit(text, "|")) {
        auto words = Util::strSplit(one, " ");
        if (words.size() != 3) continue;
        Reward reward = Reward::of(words[0], std::atoi(words[1].c_str()), std::atoi(words[2].c_str()));
        if (reward.amount > 0) price.push_back(reward);
    }
    return price;
}

// --- the row ----------------------------------------------------------------------------------------------

bool write(const Open& open) {
    return db::exec("Exchange::write",
                    "INSERT INTO TB_EXCHANGES (KEY, NAME, FORM, PRICE, REASON) VALUES (?, ?, ?, ?, ?)",
                    open.key, open.name, open.form, open.price, open.reason);
}

bool hasRow(const std::string& key) {
    return db::value("Exchange::hasRow", "SELECT count(*) FROM TB_EXCHANGES WHERE KEY = ?", 0, key);
}
bool isOpen(const Open& open) { return open.pay || hasRow(open.key); }

bool strike(const Open& open) {
    return db::exec("Exchange::strike", "DELETE FROM TB_EXCHANGES WHERE KEY = ?", open.key);
}

std::vector<Open> allOpen() {
    return db::list("Exchange::allOpen",
                    "SELECT KEY, NAME, FORM, PRICE, REASON FROM TB_EXCHANGES ORDER BY rowid",
                    [](const db::Row& row) {
                        Open open;
                        row.read(0, open.key, open.name, open.form, open.price, open.reason);
                        return open;
                    });
}

std::vector<Open> openOf(std::string_view name) {
    auto all = allOpen();
    std::erase_if(all, [=](const Open& open) { return open.name != name; });
    return all;
}

std::string textOf(const Params& form) {
    JsonText json;
    json.open('{');
    for (const Param& field : form) json.key(field.name).string(field.value);
    return json.close('}').take();
}

bool payBack(const Open& open) {
    if (open.pay) return true;  // nothing is taken yet
    Reason reason(open.reason);
    db::Durable durable;
    db::Scope scope;
    return strike(open) && std::ranges::all_of(priceIn(open.price), &Reward::payBack) && scope.commit();
}

// --- the answer -------------------------------------------------------------------------------------------

Exchange::Answer judge(const Open& open, const Reply& reply) {
    const Exchange::Rules& rules = rulesOf(open);
    if (!reply.isReadable()) return Exchange::Waits;
    return rules.judge ? rules.judge(reply) : Exchange::Done;
}

bool receive(const Open& open, Exchange::End& end) {
    Reason reason(open.reason);
    db::Durable durable;
    db::Scope scope;
    return (open.pay ? open.pay() : strike(open)) && rulesOf(open).receive(end) &&
           std::ranges::all_of(end.gain,
                               [&](Reward& one) { return one.isGiven || one.give(end.raisedHonor); }) &&
           scope.commit();
}

void tellLate(const Open& open, const Exchange::End& end) {
    if (end.answer != Exchange::Done) return;
    auto words = rulesOf(open).words;
    if (words || !end.gain.empty()) Exchange::onLate(words ? words(end) : text("arrivedLate"), end.gain);
}

// What came of it, once the player's file says so too.
Exchange::End close(const Open& open, const Reply& reply, bool hasWindow) {
    Exchange::End end{.asked = Reply::parse(open.form), .reply = reply, .hasWindow = hasWindow};
    Exchange::Answer answer = judge(open, reply);
    if (rulesOf(open).isEntrance && (answer == Exchange::Waits || !hasWindow)) answer = Exchange::Refused;
    bool isClosed = answer == Exchange::Done    ? receive(open, end)
                  : answer == Exchange::Refused ? payBack(open)
                                                : false;
    bool costs = !priceIn(open.price).empty();
    end.answer = isClosed ? answer : open.pay && costs ? Exchange::Off : Exchange::Waits;
    if (!isClosed) end.gain.clear();
    return end;
}

// Why a window has to go on without it.
void sayWhy(const Open& open, const Exchange::End& end) {
    const char* waiting = rulesOf(open).waiting;
    bool isAnswered = judge(open, end.reply) != Exchange::Waits;
    const char* key = isAnswered                  ? (open.pay ? "systemError" : "gainLater")
                    : end.answer == Exchange::Off ? "networkError"
                    : waiting                     ? waiting
                    : priceIn(open.price).empty() ? "networkError"
                                                  : "paidLater";
    if (*key) screenHooks.notice(key);
}

void ask(const Open& open, const Listener& listener);

// Those that settle() asks for, by name: of each kind one after the other. Where nobody answers, a long list
// would hold up all else.
auto& queues() {
    static auto& all = *new std::map<std::string, std::deque<Open>>;
    return all;
}

// How often nobody answered, by key. One that never is must not keep those behind it back for good.
auto& unanswered() {
    static auto& all = *new std::map<std::string, int>;
    return all;
}

void askNext(const std::string& name) {
    auto& queue = queues()[name];
    if (queue.empty()) return;
    Open next = std::move(queue.front());
    queue.pop_front();
    ask(next, {});
}

void finish(const Open& open, const Listener& listener, const Reply& reply) {
    if (!isOpen(open)) {  // its player has logged out, or has given it up
        listener.tell({.answer = Exchange::Off});
        return askNext(open.name);
    }
    Exchange::End end = close(open, reply, bool(listener.window));
    if (end.answer == Exchange::Done || end.answer == Exchange::Refused) LoginManager::save({}, inBackground);
    else if (listener.window) sayWhy(open, end);
    bool isTold = listener.tell(end);
    if (!isTold) tellLate(open, end);
    if (end.raisedHonor && !(isTold && rulesOf(open).showsHonor)) screenHooks.honorReached(Honor::ofEggs);
    if (reply.isReadable()) return askNext(open.name);
    ++unanswered()[open.key];
    queues().erase(open.name);
}

// --- the question -----------------------------------------------------------------------------------------

Params formOf(const Open& open) {
    Params params;
    Reply form = Reply::parse(open.form);
    for (size_t i = 0; i < form.size(); ++i)
        if (std::string name = form.name(i); !name.starts_with('_'))
            params.emplace_back(name, form[i].asText());
    return repeatable(std::move(params), open.key);
}

// The uploads' queue sees to it that this is asked once at a time.
void sendWithState(const Open& open, const Listener& listener) {
    constexpr int refusal = -3;
    auto answer = [=](const Reply& reply) { finish(open, listener, reply); };
    StateSender::send(
        {.path = rulesOf(open).path,
         .fields = formOf(open),
         .logSave = 1,
         .options = {.failed = [=] { answer({}); }, .loading = bool(listener.window), .says = false},
         .ownAnswer = refusal,
         .before = [=] { return isOpen(open); },
         .taken = answer});
}

void ask(const Open& open, const Listener& listener) {
    if (!isOpen(open)) return finish(open, listener, {});
    const Exchange::Rules& rules = rulesOf(open);
    if (rules.carriesState) return sendWithState(open, listener);
    auto [place, isNew] = asked().try_emplace(open.key, listener);
    if (!isNew) {  // the answer is on its way; a window that waits for it goes on waiting
        if (listener.window) place->second = listener;
        return;
    }
    auto answered = [=](const Reply& reply) { finish(open, asked().extract(open.key).mapped(), reply); };
    bool countsTwice = !rules.judge && !NetworkManager::knowsKeys();  // a report, if it came again
    RequestOptions options{.failed = [=] { answered({}); },
                           .loading = bool(listener.window),
                           .says = false,
                           .wanted = countsTwice ? Wanted::Nothing : rules.wanted};
    if (rules.carry) return rules.carry(rules.path, formOf(open), answered, options);
    NetworkManager::getInstance()->loadJson(rules.path, formOf(open), answered, options);
}

// What the player has earned is asked for later, if the server's copy can't say now what for.
void askOnceSaved(const Open& open, const Listener& listener) {
    if (!rulesOf(open).savesFirst) return ask(open, listener);
    LoginManager::save([=] { ask(open, listener); },
                       {.failed = [=] { finish(open, listener, {}); }, .says = false});
}

}  // namespace

Exchange::Exchange(const char* its, Rules rules) : name(its) { kinds()[its] = rules; }

void Exchange::begin(Node* window, Offer offer, Then then) const {
    const Rules& rules = kinds().at(name);
    Open open{offer.key.empty() ? newKey() : offer.key, name, textOf(offer.form), textOf(offer),
              Reason::now()};
    Listener listener{window, std::move(then)};
    if (hasRow(open.key)) return;
    if (offer.price.empty() && !offer.also)
        for (const Open& same : openOf(name))
            if (same.form == open.form && same.price == open.price) return askOnceSaved(same, listener);
    auto pay = [offer, user = GameManager::getInstance()->getUserNo()] {
        return GameManager::getInstance()->getUserNo() == user &&
               std::ranges::all_of(offer.price, &Reward::pay) && (!offer.also || offer.also());
    };
    if (isWrittenDown(rules)) {
        db::Durable durable;
        db::Scope scope;
        if (!pay() || !write(open) || !scope.commit()) {
            screenHooks.notice("systemError");
            listener.tell({.answer = Off});
            return;
        }
    } else {
        open.pay = pay;
        open.key = open.name + open.form;  // one at a time
    }
    if (offer.price.empty() || rules.carriesState) return askOnceSaved(open, listener);
    // The server's copy has to say both before it is asked: the price is gone, and what for.
    auto failed = [=] {
        if (payBack(open)) listener.tell({.answer = Off});
    };
    LoginManager::save([=] { ask(open, listener); }, {.failed = failed});
}

bool Exchange::promise(Params form) const {
    return write({newKey(), name, textOf(form), "|", Reason::now()});
}

bool Exchange::resume(Node* window, Then then) const {
    auto open = openOf(name);
    if (open.empty()) return false;
    askOnceSaved(open.back(), {window, std::move(then)});
    return true;
}

void Exchange::giveUp() const {
    for (const Open& open : openOf(name))
        if (!payBack(open)) screenHooks.notice("systemError");
}

bool Exchange::isOpen() const { return !openOf(name).empty(); }

void Exchange::settle() {
    std::map<std::string, std::deque<Open>> open;
    for (const Open& one : allOpen()) {
        auto kind = kinds().find(one.name);
        if (kind == kinds().end()) continue;  // a newer app may have left one
        const Rules& rules = kind->second;
        // The way in can't be found again, nor a question by a server that has forgotten how to repeat
        // itself.
        bool isOver = rules.isEntrance || !isWrittenDown(rules);
        if (isOver && !asked().contains(one.key)) (void)payBack(one);
        if (!isOver && !rules.waitsForScreen) open[one.name].push_back(one);
    }
    if (open.empty()) return;
    for (auto& [name, all] : open)
        std::ranges::stable_sort(all, {}, [](const Open& one) { return unanswered()[one.key]; });
    LoginManager::save(
        [open] {
            for (const auto& [name, all] : open) {
                queues()[name] = all;
                askNext(name);
            }
        },
        inBackground);
}

bool Exchange::isHeld(const char* kind, int no) {
    return db::value("Exchange::isHeld", "SELECT count(*) FROM TB_EXCHANGES WHERE instr(PRICE, ?)", 0,
                     format("|%s %d 0|", kind, no));
}

Exchange::Answer Exchange::yesOrNo(const Reply& reply, const char* field) {
    return reply.integer(field) == 1 ? Done : Refused;
}
