#include "Classes/Common/Pictures/SpiritPictures.h"

#include "engine/base/text.h"
#include "engine/draw/clip.h"
#include "engine/draw/skeleton.h"

#include <algorithm>

namespace pieces {

static constexpr int mostPictured = 4;  // degrees

Node* stars(int degree, std::string_view frame) {
    constexpr int most = 5;  // whatever number a server tells
    Node* row = Node::create();
    Size whole;
    for (int i = 0; i < std::min(degree, most); ++i) {
        Sprite* star = row->add(Sprite::frame(frame), {.at = {whole.width, 0}, .anchor = {0, 0}});
        whole = {whole.width + star->width(), star->height()};
    }
    row->setContentSize(whole);
    row->setAnchor({0.5f, 0.5f});
    return row;
}

Node* figure(const Spirit& spirit, Size window, float scale) {
    if (spirit.degree < 1 || spirit.degree > mostPictured) return nullptr;
    std::string file = format("spirit/%d/%d", spirit.element + 1, spirit.degree);
    Skeleton* skeleton = Skeleton::create(file + ".json", file + ".atlas");
    if (!skeleton) return nullptr;
    skeleton->play(0, "wait", true);
    ClipNode* clip = ClipNode::create(window);
    clip->setAnchor({0.5f, 0.5f});
    clip->add(skeleton, {.at = window.middle() - skeleton->getBounds().middle() * scale, .scale = scale});
    return clip;
}

Sprite* portrait(const Spirit& species, bool isOwned) {
    static constexpr int frames[] = {1, 3, 2, 4, 6, 5};
    bool isKnown = species.element >= 0 && species.element < static_cast<int>(std::size(frames));
    Sprite* frame = Sprite::frame(format("skypalace/element_%d", isKnown ? frames[species.element] : 1));
    Point middle = frame->getContentSize().middle();
    frame->add(stars(species.degree, "skypalace/thumb_star"), {.at = {middle.x, 70}, .z = 2});
    if (species.degree < 1 || species.degree > mostPictured) return frame;
    Sprite* picture = Sprite::frame(format("spirit/%d/profile/%d", species.element + 1, species.degree));
    frame->add(picture, {.at = middle, .scale = 0.6f});
    if (!isOwned) picture->setColor(black);
    return frame;
}

Sprite* battleThumb(const Spirit& spirit, bool isMirrored) {
    int folder = spirit.element + 1;
    Sprite* badge = Sprite::frame(format("skypalace/under_element_%d", folder));
    Sprite* picture = Sprite::frame(format("spirit/%d/profile/%d", folder, spirit.degree));
    picture->setFlip(isMirrored, false);
    badge->add(picture, {.at = badge->getContentSize().middle(), .scale = 0.4f});
    return badge;
}

}  // namespace pieces
