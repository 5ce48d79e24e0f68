#include "Classes/Common/Fight/TeamCard.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Common/Items/BMRemovePopup.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/SpiritPictures.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Item/ItemNo.h"
#include "engine/base/text.h"
#include "engine/draw/render_texture.h"

#include <algorithm>

static constexpr float textSize = 15, pictureScale = 0.8f;

bool TeamCard::init(Dragon* its, Form form, OnTap onTap, bool hasSpirit) {
    if (!its) return false;
    dragon = its;
    apply({}, *dragon);
    addPortrait(form, hasSpirit ? 10 : 0);  // a spirit looks out on the left
    if (hasSpirit && !dragon->isLent()) addSpirit();
    if (form == Small) {
        tapArea = MenuItem::area(portrait->getContentSize(), std::move(onTap));
        portrait->add(Menu::of())->add(tapArea.get(), {.at = portrait->getContentSize().middle()});
        Sprite* gauge = portrait->add(Sprite::frame("skypalace/bg_dragon_gauge"),
                                      {.at = {portrait->width() / 2, 3}, .anchor = {0.5f, 0}});
        hpBar = gauge->add(ProgressBar::frame("skypalace/dragon_gauge"),
                           {.at = gauge->getContentSize().middle()});
        hpBar->setPercentage(100);
        setContentSize(portrait->getContentSize());
        return true;
    }
    addFrame(form);
    tapArea = MenuItem::area(getContentSize(), std::move(onTap));
    add(Menu::of())->add(tapArea.get(), {.at = getContentSize().middle()});
    icons = add(Menu::of());
    int bonus = dragon->getBonusHp(hasSpirit), hp = dragon->getInitialHp();
    showHp(hp + bonus, hp, bonus, 0);
    showStrength(dragon->getAtt(), dragon->getBonusAtt(hasSpirit), dragon->getDef(),
                 dragon->getBonusDef(hasSpirit));
    return true;
}

void TeamCard::addPortrait(Form form, float left) {
    portrait = getThumbnailSprite(*dragon);
    if (!portrait) portrait = Sprite::frame("common/dragonthumb_9");
    if (form == Small) return (void)add(portrait.get(), {.anchor = {0, 0}});
    add(portrait.get(), {.at = {left, 0}, .anchor = {0, 0}, .z = 1, .scale = pictureScale});
    portrait->add(levelBadge(dragon->getLevel(), "adventure/lv_s"), {.at = {20, 20}, .z = 1});
}

void TeamCard::addSpirit() {
    if (auto carried = Spirit::getSpiritAtTaggedDragon(dragon->getTag()))
        spirit = portrait->add(pieces::battleThumb(*carried, true), {.at = {10, portrait->height()}, .z = 1});
}

void TeamCard::addFrame(Form form) {
    float left = portrait->getPosition().x, top = portrait->height() * pictureScale;
    float x = portrait->width() - 24;
    frame = add(Sprite::frame("adventure/adventure_profile"), {.at = {x, 4}, .anchor = {0, 0}});
    Sprite* plate = add(Sprite::frame("adventure/player"), {.at = {x - left, top - 3}, .anchor = {0, 1}});
    float covered = portrait->getBoundingBox().right() - plate->getPosition().x;  // by the portrait
    plate->add(fitted(dragon->getName(), {.size = textSize, .color = TextColor::brown},
                      plate->width() - 2 * covered - 4),
               {.at = plate->getContentSize().middle()});
    if (form == Leader)
        add(Sprite::frame("colosseum/reader_mark"),
            {.at = plate->getPosition() + Point{plate->width() + 3, -plate->height()}, .anchor = {0, 0}});
    constexpr float lifeY = 35;
    hpBar = frame->add(ProgressBar::frame("adventure/hp_bar"),
                       {.at = {frame->width() - 13, lifeY}, .anchor = {1, 0.5f}});
    hpBar->setPercentage(100);
    frame->add(Sprite::frame("adventure/hp_stat"), {.at = {25, lifeY}});
    hpLabel = hpBar->add(Label::create("", {.size = textSize, .bold = true, .outline = 1}),
                         {.at = hpBar->getContentSize().middle()});
    attLabel = addValue("adventure/atk_stat", 22, TextColor::att);
    defLabel = addValue("adventure/def_stat", 112, TextColor::def);
    setContentSize({frame->getPosition().x + frame->width(), top});
}

Label* TeamCard::addValue(const char* icon, float x, Color color) {
    Sprite* picture = frame->add(Sprite::frame(icon), {.at = {x, 13}});
    return picture->add(Label::create("", {.size = textSize, .bold = true, .color = color}),
                        {.at = {picture->width() + 2, picture->height() / 2}, .anchor = {0, 0.5f}});
}

// --- what it tells ---------------------------------------------------------------------------------------

void TeamCard::showHp(int hp, int full, int extra, double seconds) {
    if (hpLabel) hpLabel->setText(format("%d/%d", hp, full) + (extra > 0 ? format("+(%d)", extra) : ""));
    float part = 100 * static_cast<float>(hp) / static_cast<float>(std::max(full + extra, 1));
    hpBar->stopActions();
    hpBar->run(progressTo(seconds, hpBar->getPercentage(), std::clamp(part, 0.0f, 100.0f)));
}

void TeamCard::showStrength(int att, int extraAtt, int def, int extraDef) {
    constexpr float room = 66;
    setFitted(attLabel.get(), withBonus(att, extraAtt), room);
    setFitted(defLabel.get(), withBonus(def, extraDef), room);
}

void TeamCard::offerHeal(std::function<void()> heal) {
    if (healButton) healButton->getParent()->remove();
    healButton = heal ? MenuItemCustom::create("darov/heal", std::move(heal)) : nullptr;
    if (healButton) frame->add(Menu::of())->add(healButton.get(), {.at = hpBar->getPosition() - Point{5, 0}});
}

// --- icons -----------------------------------------------------------------------------------------------

void TeamCard::showIcons(std::vector<TeamBonus> lent, bool spellsCount) {
    static constexpr struct {
        const char *frame, *words;
    } kinds[] = {{"common/icon_cri", "buf_critical"},
                 {"common/icon_attack", "buf_attack"},
                 {"common/icon_defence", "buf_defence"},
                 {"common/icon_hitpoint", "buf_healthup"},
                 {"common/icon_miss", "buf_missup"}};
    static constexpr struct {
        const char *code, *frame;
    } spells[] = {{"R", "common/darkspell_1"},
                  {"G", "common/darkspell_4"},
                  {"B", "common/darkspell_5"},
                  {"Y", "common/darkspell_3"},
                  {"O", "common/darkspell_2"}};
    bonuses = std::move(lent), withSpells = spellsCount;
    icons->removeChildren();
    for (auto [kind, percent] : bonuses) {
        std::string words = text(kinds[kind].words, percent);
        addIcon(kinds[kind].frame, format("+%d%%", percent),
                [this, words](MenuItem* icon) { explain(icon, words); });
    }
    for (auto& [code, picture] : spells)
        if (withSpells && (dragon->getMagic(1) == code || dragon->getMagic(2) == code))
            addIcon(picture, "", [this, spell = code] { washOff(spell); });
    if (withSpells && dragon->getCrazy())
        addIcon("common/crazy_1", "", [this](MenuItem* icon) { explain(icon, text("buf_crazy")); });
    placeIcons();
}

// Beside the spirit, and not over the next card.
void TeamCard::placeIcons() {
    const auto& all = icons->children();
    if (all.empty()) return;
    float from = spirit ? 32 : 0, whole = all.back()->getBoundingBox().right();
    float part = std::min(1.0f, (width() - from) / whole);
    for (auto& icon : all) {
        icon->setScale(part);
        icon->setX(from + part * icon->getPosition().x);
    }
}

void TeamCard::addIcon(const std::string& picture, const std::string& words, OnTap onTap) {
    float x = 4;
    if (auto& others = icons->children(); !others.empty()) {
        const Rect last = others.back()->getBoundingBox();
        x = last.right() + 6;
    }
    Label* label = Label::create(words, {.size = 17, .bold = true, .outline = 2});
    Sprite* sprite = Sprite::frame(picture);
    Node* both = Node::create();
    both->setContentSize({32 + (words.empty() ? 0 : label->width() + 4), 32});
    both->add(sprite, {.at = {16, 16}, .scale = 32 / sprite->width()});
    both->add(label, {.at = {36, 16}, .anchor = {0, 0.5f}});
    icons->add(MenuItemCustom::of(both, std::move(onTap)), {.at = {x, height() - 3}, .anchor = {0, 0}});
}

// For a second; one at a time.
void TeamCard::explain(Node* icon, const std::string& words) {
    constexpr int boxTag = 10;
    if (Node* box = child(boxTag)) box->remove();
    Label* label = Label::create(words, {.size = 17, .bold = true, .box = {230, 0}});
    NineSlice* box =
        NineSlice::frame("scale9/txt_box", {8, 8, 11, 11}, {label->width() + 20, label->height() + 16});
    add(box,
        {.at = {width() / 2, icon->getBoundingBox().y + 36}, .anchor = {0.5f, 0}, .z = 2, .tag = boxTag});
    box->add(label, {.at = box->getContentSize().middle()});
    box->run(sequence(wait(1), removeSelf()));
}

void TeamCard::washOff(const char* spell) {
    auto wash = [this, spell] {
        constexpr const char* none = "N";
        int slot = dragon->getMagic(2) == spell ? 2 : 1;
        auto lift = [&] {
            dragon->updateBlackMagic(slot, none);
            return dragon->getMagic(slot) == none;
        };
        Reason reason("탑 용 고를때");
        const Item* water = Item::getMyTowerItem(ItemNo::ghostWater);
        if (!water || !deals::spend(*water, lift)) return notice("systemError");
        showIcons(bonuses, withSpells);
    };
    BMRemovePopup::create(this, spell, wash)->show(getScene());
}

// --- blows -----------------------------------------------------------------------------------------------

void TeamCard::showHurt(double pace) {
    Node* body = frame ? frame.get() : portrait.get();
    body->stopActions();  // a blow may follow before it stands still again
    body->run(Shake::create(1.2 * pace, 10));
    Size size{body->width() - 17, body->height() - 15};
    ColorLayer* red = body->add(ColorLayer::create({255, 0, 0, 125}, size), {.at = {8, 8}});
    red->run(sequence(wait(1.3 * pace), removeSelf()));
}

void TeamCard::flash() {
    RenderTexture* glow = RenderTexture::create(getContentSize());
    glow->paint([this](Renderer& renderer) {
        for (auto& part : children()) part->visit(renderer, {}, {});
    });
    glow->setColor({255, 0, 0});
    add(glow, {.at = getContentSize().middle(), .z = 100, .opacity = 180})
        ->run(sequence(fadeOut(0.1), removeSelf()));
}

void TeamCard::leap(double pace) {
    Point at = getPosition();
    run(sequence(place(at + Point{0, 30}), wait(0.7 * pace), place(at)));
}

void TeamCard::showNumber(const std::string& words, Color color, double pace) {
    rise(this, words, color, {.at = {width() - 60, height() + 25}, .z = 3, .scale = 0.5f}, 0,
         sequence(wait(pace), fadeOut(0.3 * pace)));
}
