#pragma once

#include <string>
#include <utility>
#include <vector>

// Why gold, rank points, eggs, cards and items come and go: the movement log has it in each row. Holds as
// long as it lives; then the former one holds again, in whichever order they go.
//     Reason reason("교배");
// What an answer or a reply brings later is wrapped: `ask(question, Reason::keep([=] { ... }))`.
class Reason {
public:
    explicit Reason(std::string why) : text(std::move(why)) { all().push_back(this); }
    ~Reason() { std::erase(all(), this); }
    Reason(const Reason&) = delete;
    Reason& operator=(const Reason&) = delete;

    static std::string now() { return all().empty() ? "" : all().back()->text; }

    template<class F> static auto keep(F then) {
        return [then = std::move(then), why = now()](const auto&... values) mutable {
            Reason reason(why);
            return then(values...);
        };
    }

private:
    // Never destroyed: screens may outlive it at the end of the process.
    static std::vector<const Reason*>& all() {
        static auto& reasons = *new std::vector<const Reason*>;
        return reasons;
    }

    std::string text;
};

// Why the player gets rewards, as the movement log has it.
struct RewardReasons {
    const char *goods, *diamonds, *gold;  // goods: items, eggs and cards
};
