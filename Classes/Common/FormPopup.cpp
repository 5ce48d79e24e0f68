#include "Classes/Common/FormPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/java/device.h"

static constexpr float barRise = 23;  // there the title lies across the frame's upper edge

bool FormPopup::setUpForm(PopupType type, Size size, float headroom, Color titleColor) {
    freeTop = headroom;
    return setUp(type, size, titleColor);
}

void FormPopup::setContentSize(Size to) {
    Popup::setContentSize({to.width, to.height - freeTop});
    if (titleBar && freeTop > 0) titleBar->setY(titleBar->getPosition().y + barRise);
    Layer::setContentSize(to);
}

EditBox* FormPopup::addField(int tag, Point at, EditOptions options, Size size, Node* skin) {
    if (!skin) skin = NineSlice::frame("intro/login_txtbox", {16, 16, 12, 12});
    return add(EditBox::create(size, skin, std::move(options)),
               {.at = at, .anchor = {0.5f, 0.5f}, .tag = tag});
}

std::string FormPopup::typed(int tag) const { return child<EditBox>(tag)->getText(); }

Label* FormPopup::addText(std::string_view text, float y, TextStyle style) {
    style.box.width = width() - 40;
    return add(Label::create(text, style), {.at = {width() / 2, y}});
}

bool FormPopup::passes(std::initializer_list<Check> checks) {
    for (const Check& check : checks) {
        if (check.passed) continue;
        notice(check.otherwise);
        return false;
    }
    return true;
}

bool nickFits(std::string_view nickname) {
    if (Label::measure(nickname, {.size = 20}).width <= 145) return true;
    device::messageBox(text("nickNameTooLong"), "");
    return false;
}
