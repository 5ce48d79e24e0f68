#include "Classes/Temple/TempleUpgradeLayer.h"

#include "Classes/Common/GridTable.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Temple/TempleAnimationManager.h"
#include "Classes/Temple/TempleDragonChangeLayer.h"

static const Window window{"TempleUpgradeLayer", [] { return TempleUpgradeLayer::create(); }};
static const Window list{"TempleCapsuleDragonListPopup",
                         [] { return TempleCapsuleDragonListPopup::create(); }};

bool TempleUpgradeLayer::init() {
    Sprite* board = Sprite::frame("darov/enchant_box");
    if (!setUp(PopupType::None, board->getContentSize())) return false;
    add(board, {.at = getContentSize().middle(), .z = -1});
    addExit("common/exit_6", {width() - 8, height() - 8});
    showStage(text("upgrade_text"), nullptr, button("upgrade_select", [this] { chooseDragon(); }));
    return true;
}

void TempleUpgradeLayer::showStage(const std::string& words, Node* portrait, MenuItem* button) {
    if (stage) stage->remove();
    stage = add(Node::create(), {.at = {0, 0}});
    Point middle = getContentSize().middle();
    Sprite* ground = stage->add(Sprite::frame("darov/darov_dragon_enchant_bg"),
                                {.at = middle - Point{0, 30}, .anchor = {0.5f, 0}});
    ground->add(portrait, {.at = ground->getContentSize().middle()});
    stage->add(Label::create(words, {.size = 17, .color = black, .box = {470, 0}}),
               {.at = middle - Point{0, 55}, .anchor = {0.5f, 1}});
    stage->add(Menu::of(), {.at = {0, 0}})->add(button, {.at = {middle.x, 42}});
}

void TempleUpgradeLayer::chooseDragon() {
    auto changed = [this](const Dragon& before) { onChanged(before); };
    TempleCapsuleDragonListPopup::create(whileAlive(this, changed))->show(this);
}

void TempleUpgradeLayer::onChanged(const Dragon& before) {
    Ref<Dragon> dragon = Dragon::getMyDragonByTag(before.getTag());
    if (!dragon) return;
    auto effect = TempleAnimationManager::create(AnimationType::Upgrade, getThumbnailSprite(before));
    effect->setOnClosed(whileAlive(this, [this, dragon] {
        showStage(text("upgrade_complete", dragon->getName()), getThumbnailSprite(*dragon),
                  button("ok", [this] { hide(); }));
        add(ColorLayer::create(white), {.at = fromScreen({0, 0}), .z = z})
            ->run(sequence(wait(0.7), fadeOut(0.3), removeSelf()));
    }));
    effect->show(this);
}

bool TempleCapsuleDragonListPopup::init(Changed changed) {
    constexpr int frame = 6;
    if (!setUp(frame)) return false;
    setContentSize({600, 428});
    auto dragons = Dragon::getMyDragons(Dragon::Mine::ForSecondCapsule);
    if (dragons.empty()) {
        add(Label::create(text("dragon_upgrade_empty"), {.size = 20}), {.at = getContentSize().middle()});
        return true;
    }
    auto thing = [=, this](int index) {
        Ref<Dragon> dragon = dragons[static_cast<size_t>(index)];
        Sprite* box = Sprite::frame("fortune/heal_dragon_bg");
        Point middle = box->getContentSize().middle();
        box->add(getThumbnailSprite(*dragon), {.at = middle + Point{0, 15}, .scale = 0.8f});
        auto choose = [=, this] {
            auto done = whileAlive(this, [=, this] {
                hide();
                if (changed) changed(*dragon);
            });
            TempleDragonChangeLayer::create(UpgradeType::Temple, dragon->getTag(), done)->show(this);
        };
        box->add(Menu::of(), {.at = {0, 0}})
            ->add(button("upgrade_up", choose, ButtonColor::Style5), {.at = {middle.x, 23}});
        return box;
    };
    constexpr int columns = 4;
    if (std::ssize(dragons) <= columns) add(paperMark(220), {.at = {width() / 2, 120}, .opacity = 30});
    add(GridTable::create({570, 398}, {.count = [count = static_cast<int>(dragons.size())] { return count; },
                                       .columns = columns,
                                       .step = {140, 170},
                                       .thing = thing}),
        {.at = {15, 15}});
    return true;
}
