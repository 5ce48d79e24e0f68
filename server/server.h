#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The local game server: real HTTP on this machine for every service that the game talks to. It answers
// with what a test has set, else with its own sample world (see route.h).
//
// All services lie behind one address. The game API has no prefix ("login_v3.php"), the others have theirs:
//     member/  the account service          web/   the maker's and the game's web pages
//     sequel1/, sequel2/  the sequel game's servers     chat/  the chat
// The chat speaks Socket.IO. An event "join" with a text is the request "chat/join" with that text as its
// body and the field "client"; a reply {"name": "channel", ...} goes back as the event "channel". When a
// client has gone, that is the request "chat/disconnect".
namespace server {

struct Request {
    using Pairs = std::vector<std::pair<std::string, std::string>>;

    std::string method;
    std::string path;  // without the address
    Pairs headers;
    Pairs fields;      // of the form and of the address, decoded, in their order
    std::string body;  // as it came

    bool has(std::string_view field) const;
    const std::string& operator[](std::string_view field) const;  // the last of that name; or an empty text
};

struct Reply {
    std::string body;
    int status = 200;   // the chat knows none, and ends the connection for another
    double delay = 0;   // seconds of the server's time
    double pause = 0;   // the same, after half of the body
    bool cut = false;   // ends the connection without a word
    bool lost = false;  // the sample world does what is asked, but its answer never arrives
    bool raw = false;   // the body is all that is sent: for replies that are broken or stop half-way
    bool once = false;  // for one request; several such go out in the order in which they were set
};

// The folder is where it keeps its players. No port: any free one. False when it can't listen there.
// It ends with the process, if not before.
bool start(const std::string& folder, int port = 0);
void stop();
// "http://127.0.0.1:40123/folder/", where each start has a folder that nobody guesses; empty while it doesn't
// run. Only the chat is open to all on this machine.
std::string address();

// Sets what the path is answered with from now on, in place of the sample world's reply.
void reply(std::string_view path, std::string body);
void reply(std::string_view path, Reply reply);
void replyAsUsual(std::string_view path);  // the sample world's again

// Loses, delays or garbles so many replies in a hundred from now on; which ones hangs on the seed alone, and
// on how often a path was asked.
void setTrouble(unsigned seed, int percent);

// Makes it a server that knows neither requests that come again nor the state's sections for them, and takes
// no state with those. For games that start after this.
void setPlain(bool on);

// Has new pictures for the players: a zip archive, which they get at their next start unless they have this
// number or a higher one. It comes in two halves, a second apart.
void offerPack(int number, std::string archive);

// Sends a message to a client of the chat without being asked.
constexpr int everybody = -1;
void tell(std::string message, int client = everybody);

// What was asked so far, in order; no path: everything.
std::vector<Request> requests(std::string_view path = {});

// Sets something that goes on in the sample world (world/events.txt) until the server ends: a member of the
// reply with which the game starts.
void setEvent(std::string_view name, std::string_view json);

// Makes its dice fall the same way from now on.
void seed(unsigned number);

// The server's time is the machine's until a test sets it; then it stands still in between, and delayed
// replies go out when it reaches them.
void setTime(double now);
double now();
int held();  // delayed replies that wait for their time

}  // namespace server
