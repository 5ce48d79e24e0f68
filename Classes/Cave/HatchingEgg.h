#pragma once

#include "engine/scene/node.h"

#include <vector>

class Dragon;

// An egg that wobbles, cracks and bursts, while its dragon waits behind it: for the moment in which the cave
// is white. It breaks the one picture that every egg has.
class HatchingEgg : public Node {
public:
    static constexpr double untilOpen = 0.7, seconds = 1.4;

    static HatchingEgg* create(const Dragon& dragon) { return make<HatchingEgg>(dragon); }
    bool init(const Dragon& dragon);

private:
    using Corners = std::vector<Point>;  // measured on the egg's picture, 0 to 1
    static const Corners firstCrack, seam;

    Point on(Point shell) const;
    Node* part(std::initializer_list<Node*> pictures) const;
    Node* picture() const;
    Node* cracks(const Corners& line) const;
    Node* piece(const std::vector<Corners>& forms, const Corners& edge) const;
    void peep();
    void burst();

    std::string file;
    Size size;
    Ref<Node> egg;
};
