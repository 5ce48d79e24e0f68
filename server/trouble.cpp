#include "server/answer.h"
#include "server/garble.h"

#include <map>
#include <mutex>

namespace server {

static std::mutex lock;
static unsigned seedOfTrouble = 0;
static int chance = 0;  // in a hundred
static std::map<std::string, unsigned> asked;

void setTrouble(unsigned seed, int percent) {
    std::lock_guard guard(lock);
    seedOfTrouble = seed;
    chance = percent;
    asked.clear();
}

Reply spoil(const Request& request, Reply reply) {
    std::lock_guard guard(lock);
    if (chance == 0) return reply;
    unsigned mixed = seedOfTrouble * 31 + ++asked[request.path];
    for (char letter : request.path) mixed = mixed * 16777619 ^ static_cast<unsigned char>(letter);
    Dice dice(mixed);
    dice.discard(3);
    if (dice() % 100 >= static_cast<unsigned>(chance)) return reply;
    switch (dice() % 6) {
    case 0: reply.cut = true; break;
    case 1: reply.status = 500; break;
    case 2: reply.delay += 1 + dice() % 10; break;
    default: reply.body = garble(std::move(reply.body), dice);
    }
    return reply;
}

}  // namespace server
