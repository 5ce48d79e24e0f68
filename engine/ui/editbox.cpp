#include "engine/ui/editbox.h"

#include "engine/base/post.h"
#include "engine/base/text.h"
#include "engine/draw/clip.h"
#include "engine/ui/menu.h"
#include "engine/ui/scrollview.h"

#include <algorithm>
#include <climits>

namespace {

// Marks, skin tones and the like belong to the character before them.
bool isAddition(char32_t c) {
    return (c >= 0x300 && c < 0x370) || c == 0x3099 || c == 0x309A || (c >= 0xFE00 && c < 0xFE10) ||
           (c >= 0x1F3FB && c < 0x1F400) || c == 0x200D;
}

// Where each character begins, as a player would count them.
std::vector<size_t> characters(std::string_view text) {
    std::vector<size_t> starts;
    char32_t before = 0;
    for (auto rest = text; !rest.empty();) {
        size_t at = text.size() - rest.size();
        char32_t c = nextCharacter(rest);
        if (starts.empty() || (!isAddition(c) && before != 0x200D)) starts.push_back(at);
        before = c;
    }
    return starts;
}

// Without broken bytes and control characters, which a paste may bring.
std::string clean(std::string_view text, bool manyLines) {
    std::string kept;
    while (!text.empty()) {
        auto rest = text;
        char32_t c = nextCharacter(rest);
        auto bytes = text.substr(0, text.size() - rest.size());
        bool broken = c == 0xFFFD && bytes.size() < 3;
        if ((c >= ' ' && c != 0x7F && !broken) || (c == '\n' && manyLines)) kept += bytes;
        text = rest;
    }
    return kept;
}

}  // namespace

bool EditBox::init(Size size, Node* skin, EditOptions how) {
    if (!Layer::init()) return false;
    options = std::move(how);
    setPositionIsAnchor(true);
    setContentSize(size);
    setCascadeOpacity(true);
    setTouchPriority(Menu::priority);
    if (skin) {
        skin->setContentSize(size);
        add(skin, {.at = size.middle(), .anchor = {0.5f, 0.5f}});
    }

    Point edge{8, options.manyLines ? 6.0f : 0.0f};
    window = add(ClipNode::create({size.width - 2 * edge.x, size.height - 2 * edge.y}), {.at = edge});
    window->setCascadeOpacity(true);
    TextStyle style = options.style;
    style.align = Align::Left;
    style.box = {options.manyLines ? window->width() : 0, 0};
    style.isTyped = true;
    shown = window->add(Label::create("", style), {.anchor = {0, options.manyLines ? 1 : 0.5f}});
    style.bold = false;
    style.color = options.placeholderColor;
    placeholder = window->add(Label::create(options.placeholder, style), {.anchor = shown->getAnchor()});
    if (!options.manyLines && placeholder->width() > window->width())
        placeholder->setScale(window->width() / placeholder->width());
    caret = window->add(ColorLayer::create(options.style.color, {2, std::round(style.size * 1.1f)}));
    caret->setVisible(false);
    show();
    setTouchEnabled(true);
    return true;
}

// --- the text ---------------------------------------------------------------------------------------------

void EditBox::setText(std::string_view to) { change(clean(to, options.manyLines)); }

bool EditBox::change(std::string to) {
    auto starts = characters(to);
    auto longest = static_cast<size_t>(options.longest);
    if (longest > 0 && starts.size() > longest) to.resize(starts[longest]);
    if (to == text) return false;
    text = std::move(to);
    show();
    return true;
}

void EditBox::show() {
    std::string dots;
    if (options.hidden)
        for (size_t i = characters(text).size(); i > 0; --i) dots += "•";
    shown->setText(options.hidden ? dots : text);
    shown->setVisible(!text.empty());
    placeholder->setVisible(text.empty());

    // What doesn't fit runs out at the end; while the player types, at the beginning.
    Point at{0, options.manyLines ? window->height() : window->height() / 2};
    placeholder->setPosition(at);
    Point end = shown->end();
    if (text.empty() && !options.manyLines) end.y = 0;  // no line yet: it will lie about this place
    if (hasKeyboard() && options.manyLines) at.y = std::max(at.y, shown->height());
    else if (hasKeyboard()) at.x = std::min(0.0f, window->width() - end.x - caret->width());
    shown->setPosition(at);

    caret->stopActions();
    caret->setVisible(hasKeyboard());
    if (!hasKeyboard()) return;
    float foot = at.y - shown->getAnchor().y * shown->height();
    caret->setPosition({at.x + end.x, foot + end.y - caret->height() / 2});
    caret->run(forever(wait(0.5), hide(), wait(0.5), ::show()));
}

// --- the keyboard -----------------------------------------------------------------------------------------

void EditBox::takeKeyboard() {
    if (!isRunning()) return;
    bool begins = !hasKeyboard();
    keyboard::open(this, options.keyboard, !options.sensitive && !options.hidden);
    if (!begins || !hasKeyboard()) return;
    setTouchPriority(INT_MIN);  // hears of touches elsewhere before they act
    show();
    tell(options.began);
}

void EditBox::onKeyboardLost() {
    setTouchPriority(Menu::priority);
    show();
    if (interrupted) post(whileAlive(this, [this] { tell(options.ended); }));
    else tell(options.ended);
}

// To the next field beside this one, if there is one.
bool EditBox::passKeyboardOn() {
    auto& fields = getParent()->children();
    for (auto next = std::ranges::find(fields, this, &Ref<Node>::get); ++next != fields.end();)
        if (Ref<EditBox> field = dynamic_cast<EditBox*>(next->get())) {
            field->takeKeyboard();
            return true;
        }
    return false;
}

void EditBox::onTyped(std::string_view typed) {
    if (typed == "\t") return (void)passKeyboardOn();
    if (change(text + clean(typed, options.manyLines))) tell(options.changed);
}

void EditBox::onErased() {
    auto starts = characters(text);
    if (!starts.empty() && change(text.substr(0, starts.back()))) tell(options.changed);
}

void EditBox::onReturn() {
    if (options.manyLines) return onTyped("\n");
    if (!options.returned && passKeyboardOn()) return;
    Ref<EditBox> self(this);
    keyboard::close(this);
    tell(options.returned);
}

// By value: the callback may take the box away.
void EditBox::tell(std::function<void()> callback) {
    if (callback && isRunning()) callback();
}

// --- touches ----------------------------------------------------------------------------------------------

bool EditBox::onTouchBegan(const Touch& touch) {
    bool inside = isTouchable(*this, touch.at);
    if (!inside) keyboard::close(this);
    return inside;
}

void EditBox::onTouchEnded(const Touch& touch) {
    if (isTouchable(*this, touch.at)) takeKeyboard();
}

void EditBox::setTouchEnabled(bool on) {
    Layer::setTouchEnabled(on);
    interrupted = !on;
    if (!on) keyboard::close(this);
}

void EditBox::leave() {
    Layer::leave();
    keyboard::close(this);
}
