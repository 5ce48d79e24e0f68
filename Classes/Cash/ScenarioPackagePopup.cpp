#include "Classes/Cash/ScenarioPackagePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window windows[] = {{"ScenarioPackagePopup", [] { return ScenarioPackagePopup::create(); }},
                                 {"ScenarioPackageExplainPopup",
                                  [](int package) { return ScenarioPackageExplainPopup::create(package); }}};

static std::string pictureOf(int package) { return format("package/packUI_%d", package + 3); }

bool ScenarioPackagePopup::init() {
    if (!setUp(PopupType::None)) return false;
    add(Sprite::frame("language/packUI_2"), {.at = {400, 430}});
    add(Label::create(text("scPackageExplain"), {.size = 20, .bold = true, .box = {700, 0}}),
        {.at = {400, 380}});
    Menu* menu = add(Menu::of(), {.at = {0, 0}});
    for (int package = 0; package < 3; ++package) {
        MenuItem* button =
            menu->add(MenuItemCustom::create(pictureOf(package), [=, this] { onClickPackage(package); }));
        button->setPosition({400 + static_cast<float>(package - 1) * (button->width() + 30), 240});
        Node* plate = add(Sprite::frame("package/packUI_6"), {.at = button->getPosition() - Point{0, 110}});
        plate->add(Label::create(text(format("scPackage%d", package + 1)), {.size = 15, .bold = true}),
                   {.at = plate->getContentSize().middle()});
    }
    MenuItem* exit = addExit("common/exit_2", {0, 0});
    exit->getParent()->setPosition({790 - exit->width() / 2, 470 - exit->height() / 2});
    return true;
}

// The second package is for who has seen the first story to its end, the others for who hasn't.
void ScenarioPackagePopup::onClickPackage(int package) {
    constexpr int lastChapter = 21;
    bool isOver = ScenarioManager::getMyScenarioStatus() > lastChapter;
    int bought = ScenarioManager::getScenarioPackage();
    if (package == 1 ? bought >= 2 : isOver || bought > 0)
        return Alert::create("", text("scAlreadyDone"))->show(this);
    if (package == 1 && !isOver) return Alert::create("", text("scNotDone"))->show(this);
    ScenarioPackageExplainPopup::create(package)->show(this);
}

bool ScenarioPackageExplainPopup::init(int package) {
    if (!setUp(PopupType::Plain, {450, 420})) return false;
    package = std::clamp(package, 0, 2);
    auto write = [package](const char* key) { return text(format("%s%d", key, package + 1)); };
    Node* plate = add(NineSlice::frame("scale9/pop_gray2", {13, 13, 1, 1}, {380, 30}), {.at = {225, 390}});
    plate->add(Label::create(write("scPackageName"), {.size = 20, .bold = true, .color = black}),
               {.at = {190, 15}});
    add(Sprite::frame(pictureOf(package)), {.at = {100, 280}});
    add(Label::create(write("scPackageExplain"), {.size = 18,
                                                  .bold = true,
                                                  .color = black,
                                                  .box = {230, 200},
                                                  .align = Align::Left,
                                                  .vertical = VerticalAlign::Center}),
        {.at = {300, 290}});
    add(fitted(text("scPackageCondition"), {.size = 18, .color = red}, 230), {.at = {300, 230}});
    Node* contents =
        add(NineSlice::frame("scale9/pop_black", {13, 13, 1, 1}, {380, 100}), {.at = {225, 130}});
    contents->add(Label::create(write("scPackageItem"), {.size = 20, .box = {370, 0}}), {.at = {190, 50}});

    auto buy = [this, package] {
        hide();
        afterSave(getParent(), [package] {
            if (!InAppPurchase::buyCashItem({.kind = Purchase::Package + package}))
                notice("inapp_error_mesg");
        });
    };
    addButtons(button(package == 2 ? "pkgPrice2" : "pkgPrice1", buy, ButtonColor::Style5),
               cancelButton(this));
    return true;
}
