#include "Classes/Common/Items/Smoke.h"

Sprite* smoke(int times, std::function<void()> then) {
    constexpr float width = 116, height = 110;
    std::vector<Rect> pictures;
    for (int i = 0; i < 8; ++i)
        pictures.push_back({static_cast<float>(i % 4) * width, i < 4 ? 0 : height, width, height});
    Texture* texture = Sprite::file("mario.png")->getTexture();
    Sprite* cloud = texture ? Sprite::part(texture, pictures.front()) : Sprite::of(nullptr);
    cloud->run(
        sequence(repeat(times, animate(texture, pictures, 0.05)), call(std::move(then)), removeSelf()));
    return cloud;
}
