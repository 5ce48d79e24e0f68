#include "server/answer.h"
#include "server/luck.h"
#include "server/people.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>
#include <map>
#include <set>

// The chat. Whoever is in a channel hears all that is said there; whispers and blocks go by names. The people
// of the sample world greet who comes, talk now and then, and answer.
namespace server {

namespace {

struct Member {
    std::string nickname, channel;  // "en_1"
    int64_t userNo;
    std::set<std::string> blocked;  // whose whispers are not wanted
};
std::map<int, Member> members;  // by their clients

Json event(const char* name, Json args) { return {{"name", name}, {"args", std::move(args)}}; }

Json message(const char* type, const std::string& nickname, int64_t userNo, const std::string& text) {
    return event("msg", Json{{"type", type}, {"nickname", nickname}, {"userno", userNo}, {"msg", text}});
}

int clientOf(const Request& request) { return number(request["client"]); }
Json argsOf(const Request& request) { return Json::parse(request.body)["args"]; }

// --- the people of the sample world -----------------------------------------------------------------------

void sayInChannel(const std::string& channel, const Json& said) {
    for (auto& [client, member] : members)
        if (member.channel == channel) tell(said.text(), client);
}

void sayLater(double seconds, const std::string& channel, const std::string& line) {
    after(seconds, [=] {
        std::vector<Person> all = people();
        const Person& person = anyOf(all);
        sayInChannel(channel, message("global", person.name, person.no, line));
    });
}

std::string languageOf(const std::string& channel) { return channel.substr(0, channel.find('_')); }

// After some seconds somebody says something for that mood to everybody in the channel.
void chatter(double seconds, const std::string& channel, const char* mood) {
    sayLater(seconds, channel, say(mood, languageOf(channel)));
}

// One asks, and another one knows.
void askAndAnswer(const std::string& channel) {
    auto questions = lines("question", languageOf(channel)), answers = lines("answer", languageOf(channel));
    auto which = static_cast<size_t>(roll(static_cast<int>(std::min(questions.size(), answers.size()))));
    sayLater(0, channel, questions[which]);
    sayLater(6, channel, answers[which]);
}

// Goes on as long as somebody listens.
void keepTalking(int client) {
    after(20 + roll(40), [=] {
        auto member = members.find(client);
        if (member == members.end()) return;
        static constexpr const char* moods[] = {"talk", "talk", "greeting", "advice", "goodbye"};
        size_t luck = static_cast<size_t>(roll(std::size(moods) + 2));
        if (luck < std::size(moods)) chatter(0, member->second.channel, moods[luck]);
        else askAndAnswer(member->second.channel);
        keepTalking(client);
    });
}

// --- what the players do ----------------------------------------------------------------------------------

Json enter(Member& member, const std::string& channel) {
    constexpr int channels = 99;
    int number = std::atoi(channel.substr(std::min(channel.find('_') + 1, channel.size())).c_str());
    if (number < 1 || number > channels) return event("err", Json{{"type", "CHANNEL_MAX"}});
    member.channel = channel;
    chatter(2, channel, "welcome");
    return event("channel", channel);
}

// Names stay blocked when the player comes back: "blocked" in the store, by user number.
std::set<std::string> blockedBy(int64_t user) {
    std::set<std::string> names;
    for (const Json& name : store::load("blocked", std::to_string(user)).elements())
        names.insert(name.string());
    return names;
}

Reply join(const Request& request) {
    const Json args = argsOf(request);
    int client = clientOf(request);
    Member& member = members[client];
    member = {args["nickname"].string(), args["lang"].string("en") + "_1", args["userno"].integer()};
    member.blocked = blockedBy(member.userNo);
    keepTalking(client);
    return enter(member, args["channel"].string(member.channel));
}

Reply move(const Request& request) {
    auto member = members.find(clientOf(request));
    if (member == members.end()) return {};
    return enter(member->second, argsOf(request)["channel"].string());
}

// The one who whispers reads it under the name of the other.
Reply whisper(const Member& from, const std::string& to, const std::string& text, int client) {
    Json echo = message("whisper", to, from.userNo, text);
    for (auto& [other, member] : members) {
        if (member.nickname != to) continue;
        if (!member.blocked.contains(from.nickname))
            tell(message("whisper", from.nickname, from.userNo, text).text(), other);
        return echo;
    }
    for (const Person& person : people()) {
        if (person.name != to) continue;
        after(3, [=, language = languageOf(from.channel)] {
            auto asker = members.find(client);
            if (asker != members.end() && !asker->second.blocked.contains(to))
                tell(message("whisper", to, person.no, say("whisper", language)).text(), client);
        });
        return echo;
    }
    return event("err", Json{{"type", "NO_USER"}});
}

Reply speak(const Request& request) {
    auto found = members.find(clientOf(request));
    if (found == members.end()) return {};
    const Member& member = found->second;
    const Json args = argsOf(request);
    std::string text = args["msg"].string();
    if (args["type"].string() == "whisper") return whisper(member, args["to"].string(), text, found->first);
    sayInChannel(member.channel, message("global", member.nickname, member.userNo, text));
    chatter(4, member.channel, text.ends_with('?') ? "advice" : "talk");
    return {};
}

Reply report(const Request&) { return event("system", Json{{"type", "SEND_REPORT"}}); }

Reply block(const Request& request) {
    auto member = members.find(clientOf(request));
    if (member == members.end()) return {};
    const Json args = argsOf(request);
    std::string nickname = args["nickname"].string();
    std::set<std::string>& blocked = member->second.blocked;
    if (args["enable"].integer()) blocked.insert(nickname);
    else blocked.erase(nickname);
    store::save("blocked", std::to_string(member->second.userNo),
                Json::list({blocked.begin(), blocked.end()}));
    return event("block", Json{{"enable", args["enable"].integer()}, {"nickname", nickname}});
}

Reply leave(const Request& request) {
    members.erase(clientOf(request));
    return {};
}

const Route routes[] = {{"chat/join", join},     {"chat/channel", move}, {"chat/msg", speak},
                        {"chat/report", report}, {"chat/block", block},  {"chat/disconnect", leave}};

}  // namespace

}  // namespace server
