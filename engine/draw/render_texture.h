#pragma once

#include "engine/draw/sprite.h"

// A picture that the game draws itself. Its texture also serves others: NineSlice::of(picture->getTexture()).
class RenderTexture : public Sprite {
public:
    static RenderTexture* create(Size size) { return make<RenderTexture>(size); }
    bool init(Size size);

    // Empties the picture and draws what the function draws, measured from the picture's lower left corner:
    //     picture->paint([&](Renderer& renderer) { for (auto& part : parts) part->visit(renderer, {}, {});
    //     });
    void paint(const std::function<void(Renderer&)>& drawing);
    void paint(Node* node);  // as it stands now
};
