#include "Classes/Slayer/SlayerParty.h"

#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/SpiritPictures.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/draw/label.h"

#include <algorithm>

static constexpr size_t column = SquadBlow::places / 2;
static constexpr float pictureWidth = 64;

bool SlayerParty::init() {
    if (!Layer::init()) return false;
    for (size_t i = 0; i < slots.size(); ++i) await(i);
    return true;
}

void SlayerParty::place(size_t slot, Node* picture) {
    bool isLeft = slot < column;
    float y = height() - 90 - 80 * static_cast<float>(slot % column), margin = 30;
    if (slots[slot].picture) slots[slot].picture->remove();
    slots[slot].picture = add(picture, {.at = {isLeft ? margin : width() - margin, y},
                                        .anchor = {isLeft ? 0.0f : 1, 0.5f},
                                        .scale = pictureWidth / picture->width()});
}

void SlayerParty::await(size_t slot) {
    Sprite* empty = Sprite::frame("skypalace/under_char_empty");
    Label* words = empty->add(Label::create("", {.size = 15, .bold = true, .outline = 1}),
                              {.at = {6, 4}, .anchor = {0, 0}, .z = 1});
    auto write = [words](const char* dots) {
        return call([=] { words->setText(text("wait_msg_slayer_battle", dots)); });
    };
    words->run(forever(write("."), wait(1), write(".."), wait(1), write("..."), wait(1)));
    empty
        ->add(Sprite::frame("common/icon_loading"),
              {.at = empty->getContentSize().middle() + Point{0, 8}, .scale = 0.5f})
        ->run(forever(rotateBy(1, 400)));
    place(slot, empty);
}

void SlayerParty::fill(size_t slot, Dragon* dragon, const Spirit& spirit) {
    bool isLeft = slot < column;
    Sprite* picture = getThumbnailSprite(*dragon, true, isLeft);
    if (!picture) picture = Sprite::frame("common/dragonthumb_9");
    Sprite* level = picture->add(Sprite::frame("skypalace/bg_slayer_lv"),
                                 {.at = {isLeft ? 20 : picture->width() - 20, 20}, .z = 3});
    level->add(Label::create(std::to_string(dragon->getLevel()), {.size = 15, .bold = true, .outline = 2}),
               {.at = level->getContentSize().middle()});
    picture->add(pieces::battleThumb(spirit, isLeft),
                 {.at = {isLeft ? picture->width() : 0, picture->height()}, .z = 1});
    Sprite* frame = picture->add(Sprite::frame("skypalace/bg_dragon_gauge"),
                                 {.at = {picture->width() / 2, 8}, .anchor = {0.5f, 0}, .z = 2});
    slots[slot].gauge = frame->add(
        ProgressBar::frame("skypalace/dragon_gauge", isLeft ? ProgressBar::FromLeft : ProgressBar::FromRight),
        {.at = frame->getContentSize().middle()});
    slots[slot].gauge->setPercentage(100);
    slots[slot].dragon = dragon;
    place(slot, picture);
}

static Dragon* readDragon(const Reply& told) {
    Dragon* dragon = Dragon::getDragon(told.integer("no"));
    if (!dragon) dragon = Dragon::getDragon(1);
    if (!dragon) return nullptr;
    int more = told.integer("hp_add");
    dragon->setLevel(told.integer("lv"));
    dragon->setCapsule(told.integer("capsule"));
    dragon->setHp(std::max(1, told.integer("hp") + more));
    dragon->setInitialHp(dragon->getHp());
    return dragon;
}

// Who has a place already keeps it as it is.
bool SlayerParty::join(const Reply& reply) {
    Reply spirits = reply["SPIRIT"], dragons = reply["DRAGON"];
    auto isList = [](const Reply& part) { return part.json() && part.json()->IsArray(); };
    if (!isList(spirits) || !isList(dragons)) return false;
    for (size_t i = 0; i < std::min({slots.size(), dragons.size(), spirits.size()}); ++i) {
        if (slots[i].dragon) continue;
        Spirit spirit;
        spirit.spiritNo = spirits[i].integer("no");
        spirit.degree = spirits[i].integer("degree");
        spirit.element = spirits[i].integer("eleno");
        if (Dragon* dragon = readDragon(dragons[i])) fill(i, dragon, spirit);
    }
    return true;
}

bool SlayerParty::isComplete() const {
    return std::ranges::all_of(slots, [](const Slot& slot) { return slot.dragon != nullptr; });
}

// The end of the gauge lies below the level.
void SlayerParty::showLoss(const SquadBlow& blow) {
    constexpr float hidden = 20;
    for (size_t i = 0; i < slots.size(); ++i) {
        auto& [picture, gauge, dragon] = slots[i];
        int before = dragon->getHp(), now = std::max(0, blow.hp[i]), change = now - before;
        dragon->setHp(now);
        float part = static_cast<float>(now) / static_cast<float>(dragon->getInitialHp());
        gauge->stopActions();
        gauge->run(progressTo(1, gauge->getPercentage(), std::min(100.0f, part * (100 - hidden) + hidden)));
        if (change == 0 || before == 0) continue;
        bool isLeft = i < column;
        Point beside = picture->getPosition() + Point{(pictureWidth + 20) * (isLeft ? 1 : -1), 0};
        rise(this, std::to_string(std::abs(change)), change < 0 ? NumberColor::loss : NumberColor::healed,
             {.at = beside, .z = 10, .scale = 0.4f}, 0, sequence(wait(0.5), fadeOut(0.3)));
        if (change < 0) picture->run(Shake::create(0.5, 10));
    }
}
