#pragma once

#include "Classes/Common/Buttons.h"
#include "Classes/Model/Dragon/Strength.h"
#include "engine/ui/progress.h"

// The card of a dragon in a team: how strong it is, and how much life it has left. The picker makes it as the
// dragon is chosen; the fight keeps it and tells it of each blow.
class TeamCard : public Node {
public:
    enum Form {
        Leader,
        Mate,
        Small,  // only a portrait and its life: for teams of more than three
    };
    // Where spirits and spells count, its values have what they add.
    static TeamCard* create(Dragon* dragon, Form form, OnTap onTap = {}, bool hasSpirit = false) {
        return make<TeamCard>(dragon, form, std::move(onTap), hasSpirit);
    }
    bool init(Dragon* dragon, Form form, OnTap onTap, bool hasSpirit);

    Dragon* getDragon() const { return dragon; }
    void setTappable(bool on) { tapArea->setEnabled(on); }

    // Icons above it: what the others lend it, and, where they count, the spells that lie on it. A tap
    // explains one, or offers to wash a spell off.
    void showIcons(std::vector<TeamBonus> bonuses, bool withSpells);
    const std::vector<TeamBonus>& getBonuses() const { return bonuses; }

    // What it has left, what it has at best, and what the fight adds to that.
    void showHp(int hp, int full, int extra, double seconds);
    void showStrength(int att, int extraAtt, int def, int extraDef);
    void offerHeal(std::function<void()> heal);  // none: no longer

    // --- blows
    void showHurt(double pace);  // the red of a blow
    void flash();                // and that of one in the sky, which is over at once
    void leap(double pace);      // as it strikes
    void showNumber(const std::string& words, Color color, double pace);

private:
    void addPortrait(Form form, float left);
    void addSpirit();
    void addFrame(Form form);
    Label* addValue(const char* icon, float x, Color color);
    void placeIcons();
    void addIcon(const std::string& frame, const std::string& words, OnTap onTap);
    void explain(Node* icon, const std::string& words);
    void washOff(const char* spell);

    Ref<Dragon> dragon;
    Ref<Sprite> portrait;
    Ref<Node> frame, icons, spirit;
    Ref<ProgressBar> hpBar;
    Ref<Label> hpLabel, attLabel, defLabel;
    Ref<MenuItem> tapArea, healButton;
    std::vector<TeamBonus> bonuses;
    bool withSpells = false;
};
