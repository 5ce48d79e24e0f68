#include "Classes/Spirit/SkySpiritEnhanceLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Spirit/Growing.h"
#include "Classes/Spirit/SpiritPieces.h"
#include "Classes/Spirit/SpiritResultInfoPopup.h"
#include "engine/base/text.h"

#include <algorithm>

static constexpr Point benchAt{197, 196}, cardAt{162, 242};
static constexpr double slide = 0.5;  // of the list, each way

bool SkySpiritEnhanceLayer::init() {
    if (!setUp("sky_palace_btn_enhan")) return false;
    for (const char* sound : {"fx_build_up.mp3", "fx_build_up_bbong.mp3"})
        SoundManager::getInstance()->preloadEffect(sound);
    bench = add(SpiritBench::create("skypalace/bg_enhan_left", "sky_palace_enhan_text",
                                    [this] { pressEnhanceBtn(); }),
                {.at = benchAt, .z = 1});
    setTarget({});
    return true;
}

void SkySpiritEnhanceLayer::setTarget(std::optional<Spirit> spirit) {
    target = std::move(spirit);
    materials.clear();
    Point at{573, target ? 215.0f : 205}, away{width() / 2 + 100, 0};  // the panel with the boxes is taller
    double pause = choice ? 0.5 : 0;
    if (choice) choice->run(sequence(easeBounceOut(moveBy(pause, away)), removeSelf()));
    choice = EnhanceMaterialSelect::create({.badge = [this](const Spirit& one) { return badgeOf(one); },
                                            .tapped = [this](const Spirit& one) { choose(one); },
                                            .isLow = target.has_value()});
    add(choice, {.at = at + away, .z = 1});
    Layer* untouched = add(Layer::create(), {.z = 2});
    untouched->setModal(true);
    untouched->run(sequence(wait(pause + slide), removeSelf()));
    choice->run(sequence(wait(pause), easeBounceOut(moveTo(slide, at))));
    boxes = choice->add(Node::create(), {.z = 1});
    show();
}

// --- what is chosen ---------------------------------------------------------------------------------------

void SkySpiritEnhanceLayer::show() {
    bench->clear(growing::priceOf(materials), !materials.empty());
    bench->addCard(target, "sky_palace_empty_comment_enhan", cardAt, [this] { setTarget({}); });
    if (target) showTarget();
    boxes->removeChildren();
    if (target) showMaterials();
    choice->reload();
    if (focus) std::exchange(focus, nullptr)->remove();
    if (skyStory::awaitsEnhancement()) once(2 * slide + 0.1, [this] { guide(); });
}

void SkySpiritEnhanceLayer::showTarget() {
    growing::Enhancement next = growing::preview(*target, materials);
    Node* things = bench->things();
    things->add(Label::create(std::to_string(next.level), {.size = 18, .bold = true}), {.at = {66, 99}});
    things->add(pieces::enhanceGauge(next), {.at = {80, 101}, .anchor = {0, 0.5f}});
}

void SkySpiritEnhanceLayer::showMaterials() {
    boxes->add(fitted(text("sky_palace_material_text", static_cast<int>(materials.size()),
                           static_cast<int>(growing::mostMaterials)),
                      {.size = 15, .bold = true}, 130),
               {.at = {314, 415}});
    Menu* menu = boxes->add(Menu::of(), {.at = {0, 0}});
    for (size_t i = 0; i < growing::mostMaterials; ++i) {
        Point at = EnhanceMaterialSelect::firstBox +
                   Point{EnhanceMaterialSelect::boxStep * static_cast<float>(i), 0};
        if (i < materials.size())
            menu->add(MenuItemCustom::of(pieces::thumb(materials[i]),
                                         [this, key = materials[i].keyNo] { removeMaterial(key); }),
                      {.at = at});
        else addEmptyBox(at);
    }
}

void SkySpiritEnhanceLayer::addEmptyBox(Point at) {
    Sprite* box = boxes->add(Sprite::frame("skypalace/box_material"), {.at = at});
    box->add(Label::create(text("sky_palace_enhan_material_text"),
                           {.size = 15, .bold = true, .box = {box->width() - 8, 0}}),
             {.at = box->getContentSize().middle()});
}

void SkySpiritEnhanceLayer::guide() {
    constexpr Size thumb{80, 83};
    if (focus) focus->remove();
    focus = materials.empty() ? guideTo(choice->placeOf(target ? 1 : 0), thumb) : guideTo(bench->getButton());
}

// --- choosing ---------------------------------------------------------------------------------------------

bool SkySpiritEnhanceLayer::isMaterial(const Spirit& spirit) const {
    return std::ranges::count(materials, spirit.keyNo, &Spirit::keyNo);
}

const char* SkySpiritEnhanceLayer::badgeOf(const Spirit& spirit) const {
    if (target && spirit.keyNo == target->keyNo) return "skypalace/check_target";
    if (isMaterial(spirit)) return "skypalace/check_select";
    return !target && spirit.enhance >= Spirit::mostEnhanced ? "skypalace/check_max" : nullptr;
}

void SkySpiritEnhanceLayer::choose(const Spirit& spirit) {
    if (!target) {
        if (spirit.enhance >= Spirit::mostEnhanced) return notice("sky_palace_warning_enhan");
        auto take = whileAlive(this, [=, this] { setTarget(spirit); });
        return SpiritInfoPopup::create(spirit, SpiritInfoPopup::ToGrow, take)->show(this, false);
    }
    if (isMaterial(spirit)) return removeMaterial(spirit.keyNo);
    if (spirit.keyNo == target->keyNo) return;
    if (materials.size() >= growing::mostMaterials) return notice("sky_palace_enhan_full");
    offerToUseUp(spirit, this, [=, this] { addMaterial(spirit); });
}

void SkySpiritEnhanceLayer::addMaterial(const Spirit& spirit) {
    materials.push_back(spirit);
    show();
}

void SkySpiritEnhanceLayer::removeMaterial(int keyNo) {
    std::erase_if(materials, [=](const Spirit& one) { return one.keyNo == keyNo; });
    show();
}

// --- enhancing --------------------------------------------------------------------------------------------

void SkySpiritEnhanceLayer::pressEnhanceBtn() {
    if (!target || materials.empty()) return;
    if (Item::getItemInfo(skyStory::coin) < growing::priceOf(materials))
        return notice("sky_palace_warning_devine");
    afterSave(this, [this] { setEnhance(); });
}

void SkySpiritEnhanceLayer::setEnhance() {
    Spirit before = *target;
    size_t used = materials.size();
    if (!growing::enhance(before.keyNo, materials)) return notice("systemError");
    LoginManager::save();
    target = Spirit::getSpiritAtKeyNo(before.keyNo).value_or(before);
    enhanceComplete(before, used);
}

// The others leap into the one that grows, which then shows itself.
void SkySpiritEnhanceLayer::enhanceComplete(const Spirit& before, size_t used) {
    if (focus) std::exchange(focus, nullptr)->remove();
    exit->setVisible(false);
    stage = add(Layer::create(), {.z = 10});
    stage->setModal(true);
    Point to = stage->fromScreen(bench->toScreen(cardAt));
    Sprite* goal = stage->add(Sprite::frame("skypalace/enhance_target_eff"), {.at = to});
    goal->run(forever(rotateBy(0.5, 360)));
    double delay = 0;
    for (size_t i = 0; i < used; ++i, delay += 0.1) {
        bool isLast = i + 1 == used;
        Point from = EnhanceMaterialSelect::firstBox +
                     Point{EnhanceMaterialSelect::boxStep * static_cast<float>(i), 0};
        auto arrive = [=] {
            SoundManager::getInstance()->playEffect("fx_build_up_bbong.mp3");
            if (isLast) goal->run(easeSineOut(scaleBy(1, 1.5f)));
            else goal->run(sequence(easeSineOut(scaleBy(0.1, 1.2f)), easeSineIn(scaleBy(0.1, 1.1f))));
        };
        Sprite* spark = stage->add(Sprite::frame("skypalace/enhance_material_eff"),
                                   {.at = stage->fromScreen(choice->toScreen(from))});
        spark->run(forever(easeSineOut(scaleTo(0.2, 0.9f, 1.1f)), easeSineIn(scaleTo(0.3, 1)),
                           easeSineIn(scaleTo(0.2, 1.1f, 0.9f))));
        spark->run(sequence(wait(delay), easeIn(jumpTo(0.4, to, 50, 1), 1.5f), call(arrive), fadeOut(0.05),
                            removeSelf()));
    }
    SoundManager::getInstance()->playEffect("fx_build_up.mp3");
    ColorLayer* flash = stage->add(ColorLayer::create(white), {.z = 2, .opacity = 0});
    flash->run(sequence(wait(delay + 0.4), fadeIn(1), call([this] { showGrown(); }), fadeOut(1), wait(1),
                        call([=, this] { showResult(before); })));
}

void SkySpiritEnhanceLayer::showGrown() {
    for (Node* panel : std::initializer_list<Node*>{bench, choice}) panel->setVisible(false);
    for (const Ref<Node>& part : stage->children())
        if (part->getZ() < 2) part->setVisible(false);
    grown =
        stage->add(pieces::inGlow(pieces::card(*target), true), {.at = getContentSize().middle(), .z = 1});
}

void SkySpiritEnhanceLayer::showResult(const Spirit& before) {
    constexpr float left = 204.5f;
    grown->run(moveBy(0.3, {-left, 0}));
    auto window = SpiritResultInfoPopup::create(*target, before, SpiritResultInfoPopup::Enhanced);
    window->setOnClosed(whileAlive(this, [this] { enhanceActEnded(); }));
    window->show(this, false);
}

void SkySpiritEnhanceLayer::enhanceActEnded() {
    if (ScenarioManager::getSkyCastleScenarioStatus() == skyStory::enhances)
        return Screens::open("SkyPalaceScene", fade(0.3));
    stage->remove();
    exit->setVisible(true);
    bench->setVisible(true);
    bool isDone = !target || target->enhance >= Spirit::mostEnhanced;
    setTarget(isDone ? std::nullopt : target);
}
