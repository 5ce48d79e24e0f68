#include "Classes/Spirit/SkySpiritEvolLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Spirit/Growing.h"
#include "Classes/Spirit/SpiritPieces.h"
#include "Classes/Spirit/Summoning.h"

#include <algorithm>

bool SkySpiritEvolLayer::init() {
    if (!setUp("sky_palace_btn_evol")) return false;
    SoundManager::getInstance()->preloadEffect("fx_evolution.mp3");
    bench = add(SpiritBench::create("skypalace/bg_evol_left", "spirit_evol_text", [this] { pressEvolBtn(); }),
                {.at = {196, 196}, .z = 1});
    choice = add(EnhanceMaterialSelect::create({.badge = [this](const Spirit& one) { return badgeOf(one); },
                                                .tapped = [this](const Spirit& one) { choose(one); }}),
                 {.at = {579, 206}, .z = 1});
    show();
    return true;
}

void SkySpiritEvolLayer::show() {
    bench->clear(isReady() ? growing::evolutionPrice(slots[0]->degree) : 0, isReady());
    float x = 81;
    for (const auto& slot : slots) {
        bench->addCard(
            slot, "sky_palace_empty_comment_evol", {x, 246},
            [this, key = slot ? slot->keyNo : -1] { removeTarget(key); }, &slot == &slots[0] || slots[0]);
        x += 178;
    }
    bench->things()->add(Label::create(text("spirit_evol_cond"), {.size = 13, .bold = true, .box = {320, 0}}),
                         {.at = {bench->width() / 2, 104}});
    choice->reload();
}

// --- choosing ---------------------------------------------------------------------------------------------

bool SkySpiritEvolLayer::isChosen(const Spirit& spirit) const {
    return std::ranges::any_of(slots, [&](auto& slot) { return slot && slot->keyNo == spirit.keyNo; });
}

const char* SkySpiritEvolLayer::badgeOf(const Spirit& spirit) const {
    if (isChosen(spirit)) return "skypalace/check_select";
    return growing::whyNot(spirit) ? "skypalace/box_warning" : nullptr;
}

void SkySpiritEvolLayer::choose(const Spirit& spirit) {
    if (isChosen(spirit)) return removeTarget(spirit.keyNo);
    if (const char* reason = growing::whyNot(spirit)) return notice(reason);
    offerToUseUp(spirit, this, [=, this] { addTarget(spirit); });
}

void SkySpiritEvolLayer::addTarget(const Spirit& spirit) {
    auto free = std::ranges::find_if(slots, [](auto& slot) { return !slot; });
    if (free == slots.end()) return;
    const auto& other = slots[free == slots.begin()];
    if (const char* reason = other ? growing::whyNot(*other, spirit) : nullptr) return notice(reason);
    *free = spirit;
    show();
}

void SkySpiritEvolLayer::removeTarget(int keyNo) {
    for (auto& slot : slots)
        if (slot && slot->keyNo == keyNo) slot.reset();
    show();
}

// --- evolving ---------------------------------------------------------------------------------------------

void SkySpiritEvolLayer::pressEvolBtn() {
    if (!isReady()) return;
    Spirit first = *slots[0], second = *slots[1];
    int price = growing::evolutionPrice(first.degree);
    if (Item::getItemInfo(skyStory::coin) < price) return notice("sky_palace_warning_devine");
    Reason reason("정령진화");
    growing::evolution.begin(
        this,
        {.price = {{Reward::Item, skyStory::coin, price}},
         .form = {{"sp_1", std::to_string(first.keyNo)}, {"sp_2", std::to_string(second.keyNo)}},
         .held = {{"spirit", first.keyNo}, {"spirit", second.keyNo}}},
        [=, this](const Exchange::End& end) {
            if (end.answer == Exchange::Refused) notice("networkError2");
            if (end.answer != Exchange::Refused && end.answer != Exchange::Off) slots = {};
            show();
            if (end.answer == Exchange::Done)
                evolutionComplete(first, second, *readSpirit(end.reply["spirit"]));
        });
}

void SkySpiritEvolLayer::evolutionComplete(const Spirit& first, const Spirit& second, const Spirit& result) {
    SoundManager::getInstance()->playEffect("fx_evolution.mp3");
    Layer* stage = add(ColorLayer::create({0, 0, 0, 150}), {.z = 10});
    stage->setModal(true);
    auto clear = [this](bool on) {
        for (Node* one : std::initializer_list<Node*>{bench, choice, exit.get()}) one->setVisible(!on);
    };
    clear(true);
    Point middle = getContentSize().middle();
    Node* pair = stage->add(Node::create());
    for (auto [spirit, side] : {std::pair{&first, -150.0f}, {&second, 150.0f}})
        pair->add(pieces::card(*spirit), {.at = middle + Point{side, 0}})
            ->run(easeIn(moveTo(1.5, middle), 1.5f));
    ColorLayer* flash = stage->add(ColorLayer::create(white), {.z = 2, .opacity = 0});
    auto become = [=] {
        pair->remove();
        stage->add(pieces::inGlow(pieces::card(result), true), {.at = middle});
    };
    auto welcome = [=] {
        auto close = [=] {
            clear(false);
            stage->remove();
        };
        stage->add(Menu::of(button("spirit_get", close)), {.at = {middle.x, 45}});
    };
    flash->run(sequence(fadeIn(1.5), call(become), wait(1), fadeOut(1), call(welcome)));
}
