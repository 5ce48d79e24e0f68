#include "Classes/Breed/BreedSuccessPopup.h"

#include "Classes/Breed/Breeding.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Player/Honor.h"

static const Window window{"BreedSuccessPopup", [](int dragon) {
                               return BreedSuccessPopup::create(Dragon::getDragon(dragon ? dragon : 1));
                           }};

bool BreedSuccessPopup::finish(int price) {
    breeding::Result result = breeding::finish(price);
    if (result.state != breeding::Result::Hatched) {
        notice(result.state == breeding::Result::NoParents ? "breedNoParents" : "breedTimeError");
        return false;
    }
    BreedSuccessPopup* window = create(result.child);
    if (result.isHonor) window->setOnClosed([] { screenHooks.honorReached(Honor::ofEggs); });
    window->show(windowHost());
    return true;
}

bool BreedSuccessPopup::init(const Dragon* child) {
    if (!setUp(PopupType::Plain, {450, 280})) return false;
    float middle = width() / 2;

    Node* box =
        add(Sprite::frame("common/pop_item_box"), {.at = {middle, height() - 37}, .anchor = {0.5f, 1}});
    add(Sprite::frame("common/ribbon"), {.at = {middle, height() + 50}, .anchor = {0.5f, 1}});
    add(Sprite::frame("breed/txt_success"), {.at = {middle, height() + 20}});
    Point inside = box->getContentSize().middle();
    bool isDark = child->getType() == DragonType::Dark;
    box->add(Sprite::frame(isDark ? "breed/dark_effect" : "breed/light_effect"), {.at = inside, .z = -1})
        ->run(forever(rotateBy(1, -15)));
    Sprite* portrait = box->add(Sprite::frame(getEggPicture(child->getNo())), {.at = inside});
    portrait->run(sequence(scaleTo(0.2, 1.2f), scaleTo(0.2, 1)));

    add(Label::create(text("breedSuccessMsg1", child->getName()), {.color = black, .box = {350, 0}}),
        {.at = {middle, 85}, .anchor = {0.5f, 0}});
    add(Menu::of(button("ok", [this] { hide(); })), {.at = {middle, 35}});
    return true;
}
