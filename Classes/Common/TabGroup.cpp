#include "Classes/Common/TabGroup.h"

#include "Classes/Common/NewMark.h"

Tab Tab::framed(const std::string& frames, const std::string& picture, std::string newKey) {
    auto inFrame = [&](const char* state) {
        Sprite* frame = Sprite::frame(frames + state);
        frame->add(Sprite::frame(picture), {.at = frame->getContentSize().middle()});
        return frame;
    };
    return {inFrame("_on"), inFrame("_off"), std::move(newKey)};
}

bool TabGroup::init(std::vector<Tab> tabs, Point step, Chosen toTell) {
    if (!Menu::init()) return false;
    chosen = std::move(toTell);
    Point at = step * (static_cast<float>(tabs.size() - 1) / -2);
    for (Tab& tab : tabs) {
        int index = static_cast<int>(buttons.size());
        MenuItem* button = add(MenuItemCustom::of(tab.usual, [this, index] { choose(index); }), {.at = at});
        button->setDisabledPicture(tab.chosen);
        if (!tab.newKey.empty()) addNewMark(button, tab.newKey, {16, button->height() - 6});
        buttons.push_back(button);
        newKeys.push_back(std::move(tab.newKey));
        at = at + step;
    }
    return true;
}

void TabGroup::choose(int tab) {
    current = tab;
    for (int i = 0; i < std::ssize(buttons); ++i) buttons[i]->setEnabled(i != tab);
    if (const std::string& key = newKeys.at(tab); !key.empty()) clearNewMark(buttons[tab], key);
    if (chosen) chosen(tab);
}
