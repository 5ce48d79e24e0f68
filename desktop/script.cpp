#include "desktop/script.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "desktop/archive.h"
#include "desktop/driver.h"
#include "desktop/player.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"
#include "server/server.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using Words = std::vector<std::string>;

// After a restart the new process finds here where to go on: the step, the game's time and the folder.
constexpr auto resumeVariable = "WYRMHOLLOW_SCRIPT_RESUME";

class Script : public Driver {
public:
    Script(const std::string& file, Device device) : device(std::move(device)), file(file) {}

    int play();
    int play(const std::function<std::string()>& next);
    [[noreturn]] void fail(const std::string& problem, Where = {}) override;
    float number(const std::string& word);
    int whole(const std::string& word) { return static_cast<int>(number(word)); }
    void must(bool done) {
        if (!done) fail("that can't be had");
    }
    using Driver::giveDragon;
    void giveDragon(const Words& words);
    void checkAsked(const Words& words);
    void closePage(const std::string& address);
    void answerStore(const std::string& how);
    void offerPack(const Words& words);
    void signUp();
    void logIn();
    void open(const Words& words, bool over);
    void restart();
    void reinstall();

    Device device;

private:
    [[noreturn]] void startAgain();
    struct Step {
        int line;
        std::string name;
        Words words;
    };
    std::vector<Step> read();
    Step parse(const std::string& text);  // without a name when the line has none

    std::string file;
    int line = 0;
    int life = 0;  // see passingFolder(); 0 when the folder stays
};

// A new player's folder. Another process waits for the end of this one, however it comes, and removes it
// then: `life` is a file that only this one has open.
std::string passingFolder(int& life) {
    std::string path = std::filesystem::temp_directory_path() / "wyrmhollow.XXXXXX";
    int ends[2];
    if (!mkdtemp(path.data()) || pipe(ends) != 0) return {};
    pid_t child = fork();
    if (child == 0) {
        if (fork() != 0) _exit(0);  // so that it isn't ended along with this process
        setsid();
        dup2(ends[0], 0);
        close_range(1, ~0U, 0);
        char nothing;
        while (read(0, &nothing, 1) > 0) continue;
        execlp("rm", "rm", "-rf", path.c_str(), nullptr);
        _exit(1);
    }
    waitpid(child, nullptr, 0);
    close(ends[0]);
    life = ends[1];
    return path;
}

struct Kind {
    size_t least, most;  // words after the name
    enum { Before, Any, Running } when;
    void (*play)(Script& script, const Words& words);
};

const std::map<std::string, Kind, std::less<>> kinds{
    {"market", {1, 1, Kind::Before, [](Script& it, const Words& words) { it.device.market = words[0]; }}},
    {"version",
     {1, 1, Kind::Before,
      [](Script& it, const Words& words) { it.device.versionCode = it.whole(words[0]); }}},
    {"language", {1, 1, Kind::Before, [](Script& it, const Words& words) { it.device.language = words[0]; }}},
    {"plain", {0, 0, Kind::Before, [](Script&, const Words&) { server::setPlain(true); }}},
    {"reply", {2, 2, Kind::Any, [](Script&, const Words& words) { server::reply(words[0], words[1]); }}},
    {"event", {2, 2, Kind::Any, [](Script&, const Words& words) { server::setEvent(words[0], words[1]); }}},
    {"down",
     {1, 1, Kind::Any, [](Script&, const Words& words) { server::reply(words[0], {.status = 503}); }}},
    {"lost", {1, 1, Kind::Any, [](Script&, const Words& words) { server::reply(words[0], {.lost = true}); }}},
    {"up", {1, 1, Kind::Any, [](Script&, const Words& words) { server::replyAsUsual(words[0]); }}},
    {"trouble",
     {2, 2, Kind::Any,
      [](Script& it, const Words& words) {
          server::setTrouble(static_cast<unsigned>(it.whole(words[0])), it.whole(words[1]));
      }}},
    {"pack", {2, 99, Kind::Any, [](Script& it, const Words& words) { it.offerPack(words); }}},
    {"asked", {1, 99, Kind::Running, [](Script& it, const Words& words) { it.checkAsked(words); }}},
    {"signup", {0, 0, Kind::Running, [](Script& it, const Words&) { it.signUp(); }}},
    {"login", {0, 0, Kind::Running, [](Script& it, const Words&) { it.logIn(); }}},
    {"dragon", {1, 5, Kind::Running, [](Script& it, const Words& words) { it.giveDragon(words); }}},
    {"experienced", {0, 0, Kind::Running, [](Script& it, const Words&) { it.becomeExperienced(); }}},
    {"hurt",
     {0, 0, Kind::Running, [](Script&, const Words&) { Dragon::getVisibleDragon()->updateDStun(1); }}},
    {"have",
     {3, 3, Kind::Running,
      [](Script& it, const Words& words) {
          it.must(words[0] == "item" && player::have(it.whole(words[1]), it.whole(words[2])));
      }}},
    {"gold",
     {1, 1, Kind::Running,
      [](Script& it, const Words& words) { it.must(player::setGold(it.whole(words[0]))); }}},
    {"diamonds",
     {1, 1, Kind::Running,
      [](Script& it, const Words& words) { it.must(player::setDiamonds(it.whole(words[0]))); }}},
    {"story",
     {2, 2, Kind::Running,
      [](Script& it, const Words& words) { it.must(player::tell(words[0], it.whole(words[1]))); }}},
    {"luck",
     {1, 1, Kind::Running,
      [](Script& it, const Words& words) {
          seedRandom(static_cast<unsigned>(it.whole(words[0])));
          server::seed(static_cast<unsigned>(it.whole(words[0])));
      }}},
    {"setting",
     {2, 2, Kind::Running,
      [](Script& it, const Words& words) {
          settings::set(words[0], it.whole(words[1]));
          settings::flush();
      }}},
    {"later",
     {1, 1, Kind::Running, [](Script& it, const Words& words) { Clock::advance(it.number(words[0])); }}},
    {"wait", {1, 1, Kind::Running, [](Script& it, const Words& words) { it.advance(it.number(words[0])); }}},
    {"tap",
     {1, 2, Kind::Running,
      [](Script& it, const Words& words) {
          if (words.size() == 2) it.tap(Point{it.number(words[0]), it.number(words[1])});
          else if (words[0][0] == '#') it.tapTag(it.whole(words[0].substr(1)));
          else it.tap(words[0]);
      }}},
    {"drag",
     {4, 4, Kind::Running,
      [](Script& it, const Words& words) {
          it.drag({it.number(words[0]), it.number(words[1])}, {it.number(words[2]), it.number(words[3])});
      }}},
    {"press",
     {2, 2, Kind::Running,
      [](Script& it, const Words& words) {
          it.fingerDown({it.number(words[0]), it.number(words[1])});
      }}},
    {"release",
     {2, 2, Kind::Running,
      [](Script& it, const Words& words) {
          it.fingerUp({it.number(words[0]), it.number(words[1])});
      }}},
    {"type", {1, 1, Kind::Running, [](Script& it, const Words& words) { it.type(words[0]); }}},
    {"back", {0, 0, Kind::Running, [](Script& it, const Words&) { it.back(); }}},
    {"listen",
     {0, 1, Kind::Running, [](Script& it, const Words& words) { it.listen(words.empty() ? "" : words[0]); }}},
    {"see", {1, 1, Kind::Running, [](Script& it, const Words& words) { it.see(words[0]); }}},
    {"gone", {1, 1, Kind::Running, [](Script& it, const Words& words) { it.gone(words[0]); }}},
    {"page", {1, 1, Kind::Running, [](Script& it, const Words& words) { it.closePage(words[0]); }}},
    {"store", {1, 1, Kind::Running, [](Script& it, const Words& words) { it.answerStore(words[0]); }}},
    {"picture", {1, 1, Kind::Running, [](Script& it, const Words& words) { it.picture(words[0]); }}},
    {"open", {1, 2, Kind::Running, [](Script& it, const Words& words) { it.open(words, false); }}},
    {"visit", {1, 2, Kind::Running, [](Script& it, const Words& words) { it.open(words, true); }}},
    {"leave", {0, 0, Kind::Running, [](Script&, const Words&) { phone::leave(); }}},
    {"comeback", {0, 0, Kind::Running, [](Script&, const Words&) { phone::comeBack(); }}},
    {"restart", {0, 0, Kind::Running, [](Script& it, const Words&) { it.restart(); }}},
    {"reinstall", {0, 0, Kind::Running, [](Script& it, const Words&) { it.reinstall(); }}},
};

// Splits a line at its blanks. A text in quotes is one word, and JSON goes to the end of the line.
bool split(std::string_view text, Words& words) {
    for (;;) {
        text.remove_prefix(std::min(text.find_first_not_of(" \t\r"), text.size()));
        if (text.empty() || (text[0] == '#' && !(text.size() > 1 && std::isdigit(text[1])))) return true;
        std::string word;
        if (text[0] == '{' || text[0] == '[') {
            words.emplace_back(text);
            return true;
        }
        if (text[0] == '"') {
            size_t at = 1;
            for (; at < text.size() && text[at] != '"'; ++at) {
                if (text[at] != '\\' || at + 1 == text.size()) word += text[at];
                else if (char next = text[++at]; next == 'n' || next == 'b')
                    word += next == 'n' ? '\n' : '\b';
                else word += next;
            }
            if (at == text.size()) return false;
            text.remove_prefix(at + 1);
        } else {
            word = text.substr(0, text.find_first_of(" \t\r"));
            text.remove_prefix(word.size());
        }
        words.push_back(word);
    }
}

Script::Step Script::parse(const std::string& text) {
    Words words;
    if (!split(text, words)) fail("a quote is missing");
    if (words.empty()) return {};
    Step step{line, words[0], {words.begin() + 1, words.end()}};
    auto kind = kinds.find(step.name);
    if (kind == kinds.end()) fail("there is no step \"" + step.name + "\"");
    if (step.words.size() < kind->second.least || step.words.size() > kind->second.most)
        fail(step.name + " takes another number of words");
    return step;
}

// All of the file is checked before anything is played.
std::vector<Script::Step> Script::read() {
    std::ifstream in(file);
    if (!in) fail("can't be read");
    std::vector<Step> steps;
    bool running = false;
    line = 0;
    for (std::string text; std::getline(in, text);) {
        ++line;
        Step step = parse(text);
        if (step.name.empty()) continue;
        auto when = kinds.find(step.name)->second.when;
        running = running || when == Kind::Running;
        if (running && when == Kind::Before) fail(step.name + " must stand before the start");
        steps.push_back(std::move(step));
    }
    return steps;
}

int Script::play() {
    std::vector<Step> steps = read();
    int doneTo = 0;
    if (const char* resume = std::getenv(resumeVariable)) {
        std::istringstream in(resume);
        double time = 0;
        in >> doneTo >> time >> life >> std::ws;
        std::getline(in, device.folder);
        if (!device.window) Clock::set(time);
    } else if (device.folder.empty()) {
        device.folder = passingFolder(life);
        if (device.folder.empty()) fail("there is no place for the player's files");
    }
    bool started = false;
    for (const Step& step : steps) {
        const Kind& kind = kinds.find(step.name)->second;
        if (kind.when == Kind::Running && step.line <= doneTo) continue;
        line = step.line;
        if (kind.when == Kind::Running && !std::exchange(started, true)) start(device);
        kind.play(*this, step.words);
    }
    if (!started) start(device);
    return 0;
}

int Script::play(const std::function<std::string()>& next) {
    start(device);
    for (std::string text; !(text = next()).empty();) {
        ++line;
        Step step = parse(text);
        kinds.find(step.name)->second.play(*this, step.words);
    }
    return 0;
}

void Script::fail(const std::string& problem, Where) {
    std::fprintf(stderr, "%s:%d: %s\n", file.c_str(), line, problem.c_str());
    phone::end(1);
}

float Script::number(const std::string& word) {
    char* end = nullptr;
    float value = std::strtof(word.c_str(), &end);
    if (word.empty() || *end) fail("\"" + word + "\" is no number");
    return value;
}

void Script::signUp() {
    see("intro/intro_text");
    tap(Point{400, 240});
    tap(text("signUp"));
    for (const auto& [field, typed] : {std::pair{text("parvolenID"), "mina1\n"},
                                       {text("parvolenEmail"), "mina@example.com\n"},
                                       {"PASSWORD", "dragon77\n"},
                                       {"RE-TYPE PASSWORD", "dragon77\n"}})
        tap(field), type(typed);
    tap(text("ok"));
    tap("NICKNAME");
    type("Mina\n");
    tap(text("ok"));
    see("intro/skip");
}

void Script::logIn() {
    see("intro/intro_text");
    tap(Point{400, 240});
    tap(text("loginMent1"));
    type("mina1\n");
    tap(text("loginMent10"));
    type("dragon77\n");
    tap(text("login"));
    gone(text("login"));
}

// A screen, in place of the one that runs or over it; or a window. Some have nothing to show, and don't open.
void Script::open(const Words& words, bool over) {
    ScreenName name{words[0], words.size() == 2 ? number(words[1]) : 0};
    if (Scene* scene = Screens::create(name)) {
        if (over) Director::get().push(scene);
        else Director::get().replace(scene);
    } else if (Popup* window = Screens::createWindow(name)) {
        window->show(windowHost());
    } else if (!Screens::has(name.name) && !std::ranges::count(Screens::windowNames(), name.name)) {
        fail("there is no screen or window " + words[0]);
    }
}

// "3", "3 level 24", "3 level 24 capsule 1"
void Script::giveDragon(const Words& words) {
    int level = 1, capsule = 0;
    for (size_t i = 1; i + 1 < words.size(); i += 2) {
        if (words[i] == "level") level = whole(words[i + 1]);
        else if (words[i] == "capsule") capsule = whole(words[i + 1]);
        else fail("a dragon has a level and a capsule, but no " + words[i]);
    }
    Driver::giveDragon(whole(words[0]), level, capsule);
}

void Script::checkAsked(const Words& words) {
    auto fits = [&](const server::Request& request) {
        return std::all_of(words.begin() + 1, words.end(), [&](const std::string& pair) {
            size_t equals = std::min(pair.find('='), pair.size());
            return request.has(pair.substr(0, equals)) &&
                   (equals == pair.size() || request[pair.substr(0, equals)] == pair.substr(equals + 1));
        });
    };
    auto wasAsked = [&] {
        auto requests = server::requests(words[0]);
        return std::any_of(requests.begin(), requests.end(), fits);
    };
    if (waitFor(wasAsked)) return;
    std::string all;
    for (auto& request : server::requests()) {
        all += "\n  " + request.path;
        for (auto& [name, value] : request.fields) all += " " + name + "=" + value.substr(0, 100);
    }
    fail("the server was not asked that, but" + (all.empty() ? " nothing" : all));
}

void Script::answerStore(const std::string& how) {
    if (!waitFor([] { return !phone::openPurchase().empty(); })) fail("nothing is being bought");
    phone::answerPurchase(how.c_str());
}

void Script::closePage(const std::string& address) {
    if (!waitFor([&] { return phone::webPage().find(address) != std::string::npos; }))
        fail("no such web page is open, but \"" + phone::webPage() + "\"");
    phone::closeWebPage();
}

static std::string contentOf(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return std::string(std::istreambuf_iterator<char>(file), {});
}

void Script::offerPack(const Words& words) {
    std::vector<std::pair<std::string, std::string>> pictures;
    for (auto pair = words.begin() + 1; pair != words.end(); ++pair) {
        size_t equals = std::min(pair->find('='), pair->size() - 1);
        pictures.emplace_back(pair->substr(0, equals),
                              contentOf(PAINTED "/Images/" + pair->substr(equals + 1)));
        if (pictures.back().second.empty()) fail("there is no picture for " + *pair);
    }
    std::string path = std::filesystem::temp_directory_path() / ("pack." + std::to_string(getpid()));
    if (!makeArchive(path, pictures)) fail("can't write " + path);
    server::offerPack(whole(words[0]), contentOf(path));
    std::filesystem::remove(path);
}

// The new process goes on after this line. It has read the lines before it again, and so knows the device and
// the server's replies.
void Script::startAgain() {
    std::string resume = format("%d %.3f %d ", line, Clock::now(), life) + device.folder;
    setenv(resumeVariable, resume.c_str(), 1);

    std::ifstream in("/proc/self/cmdline", std::ios::binary);
    Words arguments;
    for (std::string argument; std::getline(in, argument, '\0');) arguments.push_back(argument);
    std::vector<char*> list;
    for (auto& argument : arguments) list.push_back(argument.data());
    list.push_back(nullptr);
    std::fflush(nullptr);
    close_range(3, ~0U, CLOSE_RANGE_CLOEXEC);
    if (life) fcntl(life, F_SETFD, 0);
    execv("/proc/self/exe", list.data());
    fail("the app doesn't start again");
}

void Script::restart() {
    phone::leave();
    startAgain();
}

// All that the app has written is gone; the server keeps what it knows.
void Script::reinstall() {
    phone::leave();
    std::error_code ignored;
    for (auto& entry : std::filesystem::directory_iterator(device.folder, ignored))
        if (entry.path().filename() != "server") std::filesystem::remove_all(entry, ignored);
    startAgain();
}

}  // namespace

int runScript(const std::string& file, Device device) { return Script(file, std::move(device)).play(); }
int playSteps(const std::function<std::string()>& next, Device device) {
    return Script("step", std::move(device)).play(next);
}
