#include "engine/draw/render_texture.h"

#include "engine/scene/scene.h"

#include <algorithm>
#include <cmath>
#include <numbers>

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

RenderTexture* Sprite::createStroke(float width, Color tint) const {
    constexpr int copies = 24;
    Size size = getContentSize();
    RenderTexture* stroke =
        RenderTexture::create({std::trunc(size.width + 2 * width), std::trunc(size.height + 2 * width)});
    if (!stroke) return nullptr;
    Ref<Sprite> copy = make<Sprite>(picture);
    copy->setFlip(flipX, flipY);
    copy->setColor(tint);
    copy->setOpacity(tint.a);
    stroke->paint([&](Renderer& renderer) {
        for (int i = 0; i < copies; ++i) {
            float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / copies;
            copy->setPosition(size.middle() + Point{1 + std::sin(angle), 1 + std::cos(angle)} * width);
            copy->visit(renderer, {}, {});
        }
    });
    stroke->setPosition(getPosition() + size.middle());
    return stroke;
}
