#include "Classes/Chat/ChatNoticeLayer.h"

#include "Classes/Chat/ChatLine.h"
#include "Classes/Common/Popup.h"

bool ChatNoticeLayer::init() {
    if (!ColorLayer::init({0, 0, 0, 200}, {Director::designSize.width, 50})) return false;
    label = add(Label::create("", {.size = 40, .color = getTypeColor(MessageType::Notice)}),
                {.anchor = {0, 0.5f}});
    return true;
}

void ChatNoticeLayer::show(const std::string& text) {
    static WeakRef<ChatNoticeLayer> shown;
    Scene* scene = Director::get().running();
    if (!scene) return;
    Ref<ChatNoticeLayer> strip = shown.get();
    if (strip && strip->getScene() == scene) return strip->waiting.push_back(text);
    strip = make<ChatNoticeLayer>();
    shown = strip.get();
    strip->waiting.push_back(text);
    scene->add(strip.get(), {.at = {0, Director::designSize.height - 50}, .z = Popup::z + 1, .opacity = 0});
    strip->run(sequence(fadeTo(1, 200), call([strip = strip.get()] { strip->showMessage(); })));
}

void ChatNoticeLayer::showMessage() {
    constexpr double seconds = 10;
    if (waiting.empty()) return remove();
    label->setText(waiting.front());
    waiting.pop_front();
    label->setPosition({width(), height() / 2});
    label->run(sequence(moveTo(seconds, {-label->width(), height() / 2}), call([this] { showMessage(); })));
}
