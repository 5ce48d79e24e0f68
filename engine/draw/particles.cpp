#include "engine/draw/particles.h"

#include "engine/base/text.h"
#include "engine/draw/renderer.h"
#include "engine/draw/texture.h"
#include "engine/files/files.h"
#include "engine/files/plist.h"

#include <algorithm>
#include <array>
#include <numbers>
#include <random>

namespace {

constexpr float degree = std::numbers::pi_v<float> / 180;

Point direction(float degrees) { return {std::cos(degrees * degree), std::sin(degrees * degree)}; }

// A value that each particle has a little differently.
struct Range {
    float middle = 0, spread = 0;
};

// From its birth to its end.
struct Way {
    float from = 0, to = 0;

    float at(float part) const { return from + (to - from) * part; }
};

struct Particle {
    float life = 0, age = 0;
    Way size, rotation;  // clockwise
    std::array<Way, 4> color;
    Point position, velocity;
    float radial = 0, tangential = 0;  // acceleration away from the source and round it
    Way radius;                        // in place of all that, for what circles the source
    float angle = 0, turning = 0;
};

// What the file says.
struct Recipe {
    enum { Flying, Circling } mode = Flying;
    Ref<Texture> texture;
    Blend blend = Blend::Normal;
    double duration = -1;  // below 0: for ever
    size_t most = 0;       // at a time
    Range life, angle, speed, radial, tangential, outerRadius, innerRadius, turning;
    Range firstSize, lastSize, firstRotation, lastRotation, x, y;
    std::array<Range, 4> firstColor, lastColor;
    Point gravity, source;
    bool keepsSize = false;

    double perSecond() const { return static_cast<double>(most) / std::max(0.001f, life.middle); }
};

Blend blendOf(int source, int destination) {
    constexpr int one = 1, destinationColor = 0x0306;  // OpenGL's numbers
    if (destination != one) return Blend::Normal;
    return source == destinationColor ? Blend::Brighten : Blend::Add;
}

// Tells whether the file is one of particles and its picture is there.
bool read(std::string_view file, Recipe& recipe) {
    auto content = files::read(file);
    Plist plist = Plist::parse(content.value_or(""));
    auto range = [&](const std::string& name, const std::string& spread = {}) {
        return Range{plist[name].real(), plist[spread.empty() ? name + "Variance" : spread].real()};
    };
    recipe.mode = plist["emitterType"].integer() == 1 ? Recipe::Circling : Recipe::Flying;
    recipe.duration = plist["duration"].number(-1);
    if (recipe.duration >= 0) recipe.duration = std::max(recipe.duration, 1.0 / 60);  // a burst takes a frame
    recipe.most = static_cast<size_t>(std::clamp(plist["maxParticles"].integer(), 0, 10000));
    recipe.blend = blendOf(plist["blendFuncSource"].integer(), plist["blendFuncDestination"].integer());
    recipe.source = {plist["sourcePositionx"].real(), plist["sourcePositiony"].real()};
    recipe.gravity = {plist["gravityx"].real(), plist["gravityy"].real()};
    recipe.x.spread = plist["sourcePositionVariancex"].real();
    recipe.y.spread = plist["sourcePositionVariancey"].real();
    recipe.life = range("particleLifespan");
    recipe.angle = range("angle");
    recipe.speed = range("speed");
    recipe.radial = range("radialAcceleration", "radialAccelVariance");
    recipe.tangential = range("tangentialAcceleration", "tangentialAccelVariance");
    recipe.outerRadius = range("maxRadius");
    recipe.innerRadius = range("minRadius");
    recipe.turning = range("rotatePerSecond");
    recipe.firstSize = range("startParticleSize");
    recipe.lastSize = range("finishParticleSize");
    recipe.keepsSize = recipe.lastSize.middle == -1;
    recipe.firstRotation = range("rotationStart");
    recipe.lastRotation = range("rotationEnd");
    const char* channels[] = {"Red", "Green", "Blue", "Alpha"};
    for (size_t i = 0; i < 4; ++i) {
        std::string channel = channels[i];
        recipe.firstColor[i] = range("startColor" + channel, "startColorVariance" + channel);
        recipe.lastColor[i] = range("finishColor" + channel, "finishColorVariance" + channel);
    }

    if (recipe.most == 0) {
        logLine(std::string("Particles: ").append(file).append(content ? " is damaged" : " is missing"));
        return false;
    }
    const std::string& picture = plist["textureFileName"].text();
    std::string beside = std::string(file.substr(0, file.rfind('/') + 1)) + picture;
    recipe.texture = Texture::load(files::exists(beside) ? beside : picture);
    return recipe.texture;
}

}  // namespace

struct Particles::State {
    Recipe recipe;
    std::vector<Particle> flying;  // by age
    std::minstd_rand chance;       // its own, so that the game's own chances don't hang on what is shown
    double elapsed = 0, due = 1;   // `due`: how many are to be born, the last one in part
    bool started = true;

    float pick(Range range) {
        float random = std::uniform_real_distribution<float>(-1, 1)(chance);
        return range.middle + range.spread * random;
    }

    Particle born() {
        Particle one;
        one.life = std::max(0.0f, pick(recipe.life));
        one.position = {pick(recipe.x), pick(recipe.y)};
        one.size.from = std::max(0.0f, pick(recipe.firstSize));
        one.size.to = recipe.keepsSize ? one.size.from : std::max(0.0f, pick(recipe.lastSize));
        one.rotation = {pick(recipe.firstRotation), pick(recipe.lastRotation)};
        for (size_t i = 0; i < 4; ++i)
            one.color[i] = {std::clamp(pick(recipe.firstColor[i]), 0.0f, 1.0f),
                            std::clamp(pick(recipe.lastColor[i]), 0.0f, 1.0f)};
        one.angle = pick(recipe.angle);
        if (recipe.mode == Recipe::Circling) {
            one.radius = {pick(recipe.outerRadius), pick(recipe.innerRadius)};
            one.turning = pick(recipe.turning);
        } else {
            one.velocity = direction(one.angle) * pick(recipe.speed);
            one.radial = pick(recipe.radial);
            one.tangential = pick(recipe.tangential);
        }
        return one;
    }

    void move(Particle& one, float seconds) {
        one.age += seconds;
        if (recipe.mode == Recipe::Circling) {
            one.position = direction(one.angle + one.turning * one.age) * -one.radius.at(one.age / one.life);
            return;
        }
        float distance = one.position.length();
        Point away = distance > 0 ? one.position * (1 / distance) : Point{};
        Point round{-away.y, away.x};
        one.velocity += (recipe.gravity + away * one.radial + round * one.tangential) * seconds;
        one.position += one.velocity * seconds;
    }

    void advance(double seconds) {
        for (auto& one : flying) move(one, static_cast<float>(seconds));
        std::erase_if(flying, [](auto& one) { return one.age >= one.life; });
        if (!started) return;
        bool ends = recipe.duration >= 0 && elapsed + seconds >= recipe.duration;
        double emitting = ends ? recipe.duration - elapsed : seconds;
        elapsed += seconds;
        // After a long frame, only those are born that may still live.
        due = std::min(due + emitting * recipe.perSecond(), static_cast<double>(recipe.most) + 1);
        for (; due >= 1; --due) {
            Particle one = born();
            double age = seconds - emitting + (due - 1) / recipe.perSecond();
            move(one, static_cast<float>(age));
            if (one.age < one.life && flying.size() < recipe.most) flying.push_back(one);
        }
        started = !ends;
    }
};

Particles::Particles() = default;
Particles::~Particles() = default;

bool Particles::init(std::string_view file) {
    static unsigned made = 0;
    state = std::make_unique<State>();
    state->chance.seed(++made);
    if (!read(file, state->recipe)) return false;
    setPosition(state->recipe.source);
    return true;
}

void Particles::start() {
    state->started = true;
    state->elapsed = 0;
    state->due = 1;
    state->flying.clear();
}
void Particles::stop() { state->started = false; }
bool Particles::isStarted() const { return state->started; }
int Particles::count() const { return static_cast<int>(state->flying.size()); }

void Particles::enter() {
    timer = eachFrame([this](double seconds) { state->advance(seconds); });
    Node::enter();
}

void Particles::leave() {
    cancel(timer);
    Node::leave();
}

void Particles::draw(Renderer& renderer, const Affine& toScreen, Color shade) {
    for (auto& one : state->flying) {
        float part = one.age / one.life, half = one.size.at(part) / 2;
        auto channel = [&](size_t i) {
            return static_cast<uint8_t>(std::lround(one.color[i].at(part) * 255));
        };
        Color color = Tint{shade}.over({channel(0), channel(1), channel(2), channel(3)});
        Point along = direction(-one.rotation.at(part));
        Affine turned{along.x, along.y, -along.y, along.x, one.position.x, one.position.y};
        renderer.quad(state->recipe.texture, toScreen * turned, {-half, -half, 2 * half, 2 * half},
                      {0, 0, 1, 1}, color, state->recipe.blend);
    }
}
