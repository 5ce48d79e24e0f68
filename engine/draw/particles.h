#pragma once

#include "engine/scene/node.h"

// Many small pictures that fly from one place: flames, falling leaves, bursts. A property list says how.
// It begins with its scene unless stopped before, and moves as a whole with its node.
class Particles : public Node {
public:
    // Null, and a line in the log, when the file or its picture is missing or damaged.
    static Particles* create(std::string_view file) { return make<Particles>(file); }
    bool init(std::string_view file);
    Particles();
    ~Particles() override;

    void start();  // from the beginning
    void stop();   // what flies already flies on
    bool isStarted() const;
    int count() const;  // what flies now

    void enter() override;
    void leave() override;

protected:
    void draw(Renderer& renderer, const Affine& toScreen, Color shade) override;

private:
    struct State;

    std::unique_ptr<State> state;
    Timer timer = 0;
};
