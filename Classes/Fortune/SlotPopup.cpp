#include "Classes/Fortune/SlotPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/GridTable.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/base/text.h"

#include <algorithm>
#include <utility>

// --- the button -------------------------------------------------------------------------------------------

bool FortuneButton::init(std::string_view key, OnTap onTap, bool ready) {
    if (!MenuItemCustom::init(Sprite::frame("fortune/bt_futune"), std::move(onTap))) return false;
    label = add(Label::create(text(key), {.size = 26, .bold = true}), {.at = getContentSize().middle()});
    if (!ready) setReady(false);
    return true;
}

void FortuneButton::setReady(bool on) {
    constexpr Color grey{137, 137, 137};
    if (on == isEnabled()) return;
    setEnabled(on);
    setPicture(Sprite::frame(on ? "fortune/bt_futune" : "fortune/bt_futune_off"));
    label->setColor(on ? white : grey);
    if (on) run(sequence(scaleTo(0.1, 1.1f), scaleTo(0.07, 0.95f), scaleTo(0.05, 1)));
}

// --- what there is to choose from -------------------------------------------------------------------------

namespace {

class ThingList : public Popup2 {
public:
    using Choose = std::function<void(int no)>;
    static ThingList* create(std::vector<SlotPopup::Thing> things, const std::string& nothing, int columns,
                             Choose choose) {
        return make<ThingList>(std::move(things), nothing, columns, std::move(choose));
    }

    bool init(std::vector<SlotPopup::Thing> all, const std::string& nothing, int columns, Choose choose) {
        if (!setUp(6)) return false;
        things = std::move(all);
        if (things.empty()) add(emptyListText(nothing, white), {.at = getContentSize().middle()});
        auto box = [this, choose = std::move(choose)](int index) {
            const SlotPopup::Thing& thing = things[static_cast<size_t>(index)];
            MenuItem* item = MenuItemCustom::of(thing.picture(), [this, choose, no = thing.no] {
                hide();
                choose(no);
            });
            item->add(countPlate(format("x%d", thing.count)),
                      {.at = {item->width() - 4, 8}, .anchor = {1, 0}});
            if (!thing.fits) {
                item->add(ColorLayer::create({0, 0, 0, 150}, item->getContentSize()), {.at = {0, 0}});
                item->setEnabled(false);
            }
            return item;
        };
        constexpr float border = 13;
        add(GridTable::create({width(), 420},
                              {.count = [this] { return static_cast<int>(things.size()); },
                               .columns = columns,
                               .step = {(width() - 2 * border) / static_cast<float>(columns), 186},
                               .thing = box}),
            {.at = {0, 5}});
        return true;
    }

private:
    std::vector<SlotPopup::Thing> things;
};

}  // namespace

// --- the slots --------------------------------------------------------------------------------------------

bool SlotPopup::setUp(const Look& look) {
    if (!Popup2::setUp(6)) return false;
    setContentSize({600, 428});
    columns = look.columns;
    table = add(Node::create());
    table->add(Sprite::frame(look.board), {.at = look.boardAt});
    menu = table->add(Menu::of(), {.at = {0, 0}});
    for (Point at : look.slots) {
        int slot = static_cast<int>(slots.size());
        auto open = [this, slot] { openList(slot); };
        slots.push_back({menu->add(MenuItemCustom::create(look.slot, open), {.at = at})});
    }
    action = FortuneButton::create(
        look.action, [this] { onClickAction(); }, false);
    menu->add(action, {.at = {width() / 2, 48}});
    return true;
}

void SlotPopup::openList(int slot) {
    auto lay = whileAlive(this, [this, slot](int no) { choose(slot, no); });
    ThingList::create(thingsFor(slot), nothingFor(slot), columns, lay)->show(this);
}

std::string SlotPopup::nothingFor(int) const { return text("nothing"); }

void SlotPopup::lay(int index, Node* picture, const std::string& name) {
    Slot& slot = slots[static_cast<size_t>(index)];
    if (slot.picture) std::exchange(slot.picture, nullptr)->remove();
    if (!picture) return;
    slot.picture = table->add(picture, {.at = slot.button->getPosition(), .z = 1});
    slot.picture->setCascadeOpacity(true);
    if (name.empty()) return;
    Sprite* plate =
        slot.picture->add(Sprite::frame("fortune/egg_name_bg"), {.at = {slot.picture->width() / 2, 0}});
    plate->add(fitted(name, {.size = 16, .bold = true}, plate->width() - 10),
               {.at = plate->getContentSize().middle()});
}

void SlotPopup::setSlotEnabled(int slot, bool on) { slots[static_cast<size_t>(slot)].button->setEnabled(on); }

// --- what comes of it -------------------------------------------------------------------------------------

static constexpr Point resultAt{300, 263};

// The things fly together, and in a flash something else is there.
void SlotPopup::onClickAction() {
    if (!begin()) return;
    menu->setEnabled(false);
    closeButton->setEnabled(false);
    for (const Slot& slot : slots)
        if (slot.picture) slot.picture->run(moveTo(1, resultAt));
    auto goOn = [this] {
        closeButton->setEnabled(true);
        if (okButton) okButton->setEnabled(true);
    };
    add(ColorLayer::create(white), {.at = fromScreen({0, 0}), .z = z, .opacity = 0})
        ->run(sequence(fadeIn(0.7), wait(0.2), call([this] { finish(); }), wait(0.3), fadeOut(1.5),
                       call(goOn), removeSelf()));
}

void SlotPopup::showResult(Node* picture, std::string_view words) {
    table->remove();
    addResult(this, picture, words);
    okButton = FortuneButton::create("ok", [this] { hide(); });
    okButton->setEnabled(false);  // until the flash is over
    add(Menu::of(okButton), {.at = {width() / 2, 48}});
    setCloser(okButton);
}

void SlotPopup::showFailure() {
    hide();
    notice("systemError");
}

void addResult(Node* window, Node* picture, std::string_view words) {
    window->add(Sprite::frame("fortune/result_box"), {.at = resultAt});
    window->add(picture, {.at = resultAt, .z = 1});
    window->add(Label::create(words, {.bold = true, .box = {560, 0}}), {.at = {resultAt.x, 130}});
}
