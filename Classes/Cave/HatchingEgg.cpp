#include "Classes/Cave/HatchingEgg.h"

#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "engine/base/text.h"
#include "engine/draw/clip.h"
#include "engine/draw/shape.h"
#include "engine/draw/sprite.h"

const HatchingEgg::Corners HatchingEgg::firstCrack{{0.71f, 0.59f}, {0.62f, 0.52f}, {0.66f, 0.47f},
                                                   {0.57f, 0.43f}, {0.61f, 0.37f}, {0.52f, 0.34f}};
// Between its halves.
const HatchingEgg::Corners HatchingEgg::seam{{0, 0.35f},     {0.27f, 0.4f},  {0.33f, 0.33f}, {0.4f, 0.4f},
                                             {0.46f, 0.32f}, {0.54f, 0.39f}, {0.6f, 0.32f},  {0.67f, 0.4f},
                                             {0.73f, 0.34f}, {1, 0.42f}};

bool HatchingEgg::init(const Dragon& dragon) {
    file = format("egg/%d.png", getSpriteNo(dragon));
    setCascadeOpacity(true);
    Sprite* rays =
        add(Sprite::frame(format("added/rays%d", static_cast<int>(dragon.getType()))), {.scale = 0.3f});
    rays->run(scaleTo(seconds, 2));
    rays->run(rotateBy(seconds, 50));

    size = Sprite::file(file)->getContentSize();
    egg = add(part({picture()}), {.at = {0, -size.height / 2}, .anchor = {0.5f, 0.05f}});
    auto wobble = [](double time, float degrees) {
        return sequence(rotateTo(time, degrees), rotateTo(time, -degrees));
    };
    auto crack = [this] { egg->add(cracks(firstCrack)); };
    egg->run(sequence(wobble(0.08, 5), call(crack), wobble(0.08, 9), rotateTo(0.05, 0),
                      call([this] { peep(); }), jumpBy(0.2, {}, 16, 2)));
    run(sequence(wait(untilOpen), call([this] { burst(); }), fadeOut(seconds - untilOpen)));
    return true;
}

Point HatchingEgg::on(Point shell) const { return {shell.x * size.width, shell.y * size.height}; }

// As large as the egg, so that everything on it has the same place.
Node* HatchingEgg::part(std::initializer_list<Node*> pictures) const {
    Node* part = Node::create();
    part->setContentSize(size);
    part->setCascadeOpacity(true);
    for (Node* picture : pictures) {
        picture->setCascadeOpacity(true);
        part->add(picture);
    }
    return part;
}

Node* HatchingEgg::picture() const {
    Sprite* picture = Sprite::file(file);
    picture->setPosition(size.middle());
    return picture;
}

Node* HatchingEgg::cracks(const Corners& line) const {
    constexpr Color ink{43, 42, 76};
    Shape* cracks = Shape::create();
    for (size_t i = 1; i < line.size(); ++i) cracks->line(on(line[i - 1]), on(line[i]), 3, ink);
    MaskNode* shell = MaskNode::create(picture());
    shell->setAlphaThreshold(0.5f);
    shell->setCascadeOpacity(true);
    shell->add(cracks);
    return shell;
}

// Somebody looks out.
void HatchingEgg::peep() {
    egg->add(cracks(seam));
    egg->add(Sprite::frame("added/peep"), {.at = on({0.54f, 0.45f}), .scale = size.width / 180});
}

// What lies in some convex forms, with a line where it broke off.
Node* HatchingEgg::piece(const std::vector<Corners>& forms, const Corners& edge) const {
    Shape* form = Shape::create();
    for (Corners corners : forms) {
        for (Point& corner : corners) corner = on(corner);
        form->polygon(corners, white);
    }
    MaskNode* inside = MaskNode::create(form);
    inside->add(picture());
    return part({inside, cracks(edge)});
}

// The upper half flies off, and pieces to all sides.
void HatchingEgg::burst() {
    std::vector<Corners> upper, lower;
    for (size_t i = 1; i < seam.size(); ++i) {
        Point from = seam[i - 1], to = seam[i];
        upper.push_back({from, to, {to.x, 1}, {from.x, 1}});
        lower.push_back({from, to, {to.x, 0}, {from.x, 0}});
    }
    auto fly = [this](Node* piece, Point way, float height, float degrees) {
        egg->add(piece, {.at = size.middle(), .anchor = {0.5f, 0.5f}});
        piece->run(jumpBy(seconds - untilOpen, way, height, 1));
        piece->run(rotateBy(seconds - untilOpen, degrees));
    };
    egg->removeChildren();
    fly(piece(lower, seam), {}, 0, 0);
    fly(piece(upper, seam), {30, 120}, 60, 40);
    struct Splinter {
        Corners corners;
        Point way;
        float height, degrees;
    };
    static const Splinter splinters[] = {
        {{{0.34f, 0.51f}, {0.5f, 0.57f}, {0.55f, 0.46f}, {0.43f, 0.4f}}, {190, -40}, 130, 300},
        {{{0.47f, 0.34f}, {0.62f, 0.37f}, {0.66f, 0.27f}, {0.54f, 0.23f}}, {150, -90}, 60, -260},
        {{{0.27f, 0.24f}, {0.41f, 0.27f}, {0.44f, 0.17f}, {0.33f, 0.15f}}, {-200, -60}, 110, -320}};
    for (auto& [corners, way, height, degrees] : splinters) {
        Corners edge = corners;
        edge.push_back(corners.front());
        fly(piece({corners}, edge), way, height, degrees);
    }
}
