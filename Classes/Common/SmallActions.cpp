#include "Classes/Common/SmallActions.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/draw/label.h"

TimedPtr numberFromTo(double seconds, float from, float to) {
    return progress(seconds, [from, to](Node* node, float part) {
        std::string number = std::to_string(static_cast<int>(from + (to - from) * part));
        if (auto label = dynamic_cast<PictureLabel*>(node)) label->setText(number);
        if (auto label = dynamic_cast<Label*>(node)) label->setText(number);
    });
}

void Shake::begin(Node& node) { from = node.getPosition(); }

void Shake::show(Node& node, float part) {
    node.setPosition(
        from + Point{randomFloat(-strength.x, strength.x), randomFloat(-strength.y, strength.y)} * part);
}

void Shake::stop(Node& node) { node.setPosition(from); }

std::string cutToWidth(std::string_view text, float width, float fontSize) {
    TextStyle style{.size = fontSize};
    float limit = width - 20;
    if (Label::measure(text, style).width < limit) return std::string(text);
    std::string cut;
    for (std::string_view rest = text; !rest.empty();) {
        nextCharacter(rest);
        std::string longer = std::string(text.substr(0, text.size() - rest.size())) + "...";
        if (Label::measure(longer, style).width > limit) break;
        cut = std::move(longer);
    }
    return cut.empty() ? "..." : cut;
}
