#include "engine/draw/render_texture.h"

#include "engine/scene/scene.h"

#include <algorithm>
#include <cmath>

bool RenderTexture::init(Size size) {
    if (size.width <= 0 || size.height <= 0) return false;
    // As fine as the screen, within what graphics chips take.
    Rect view = Director::get().viewport();
    float finest =
        std::max(view.width / Director::designSize.width, view.height / Director::designSize.height);
    float scale = std::min(finest, 4096 / std::max(size.width, size.height));
    auto pixels = [scale](float units) { return static_cast<int>(std::ceil(units * scale)); };
    return Sprite::init(Frame::whole(Texture::target(pixels(size.width), pixels(size.height), size)));
}

void RenderTexture::paint(const std::function<void(Renderer&)>& drawing) {
    Renderer& renderer = Renderer::get();
    renderer.pushTarget(*getTexture(), getTexture()->getSize());
    drawing(renderer);
    renderer.popTarget();
}

void RenderTexture::paint(Node* node) {
    if (node) paint([node](Renderer& renderer) { node->visit(renderer, {}, {}); });
}
