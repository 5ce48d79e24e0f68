#pragma once

#include "Classes/Common/AnimatedLabel.h"
#include "Classes/Common/Fight/CharacterProfileLayer.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Fight/FightStep.h"

// A fight of the player's dragons against another player's, as a server has computed it.
struct Duel {
    using Team = std::vector<Ref<Dragon>>;
    Team mine, theirs;            // in the order in which they fight; three make a tag match
    std::deque<FightStep> steps;  // "S" is the player
    const char* title = "colosseum/txt_solomatch";
    const char* ground = "colosseum_game_bg6.jpg";
    int greeting = 0;           // the player's
    bool isAgainstBot = false;  // whose name is red
    int room = 0;               // where the two show each other faces; 0: nowhere
    bool canSkip = false;
    std::string words = {};  // in place of the greetings
    // The opponent's place among the best, with a picture for what it is the best in.
    struct Fame {
        int place = 0;  // 0: none
        const char* picture = "";
    } fame = {};

    bool isTag() const { return mine.size() > 1; }
};

// Replays it, from the greetings to the last blow; the back key leads there at once. What follows is told
// once, and is the caller's matter.
class DuelLayer : public Layer {
public:
    using OnEnd = std::function<void(bool won)>;
    static DuelLayer* create(Duel duel, OnEnd onEnd) {
        return make<DuelLayer>(std::move(duel), std::move(onEnd));
    }
    bool init(Duel duel, OnEnd onEnd);
    void onBackKey() override { skip(); }

    // What is written of a blow; nothing for a kind that nobody knows.
    static std::string wordsFor(const FightStep& step, const std::string& striker);

    // Who stands before the gate looks the same.
    static Sprite* nameBox(const std::string& name, Node* badge, Color color = white);
    static void addReserve(Node* on, const Duel::Team& team, size_t fallen, bool isMine);
    // The box at the lower edge where all is told, typed out.
    static AnimatedLabel* addWords(Node* on, const std::string& words, int z = 0);

private:
    // Strength that its own dragon has, and what it carries on top.
    struct Value {
        int own = 0, extra = 0;
        Value lifted() const;
    };
    struct Side {
        bool isMine;
        Duel::Team& team;
        size_t fallen = 0;      // those of the team are out
        bool isLifted = false;  // the stage helps the one in front
        int left = 0;           // of its life
        Ref<Node> corner;       // all that shows who is in front
        Ref<CharacterProfileLayer> panel;
        Ref<DragonSpine> figure;
        Ref<Node> face;  // that its player shows

        Dragon& front() const { return *team[fallen]; }
        std::string name() const;
        Value hp() const, att() const, def() const;
    };

    void bring(Side& side);
    void addName(Side& side);
    void addWins(Side& side);
    void addFame();
    void showFame();
    void greet();
    void showStage();
    void lift(Side& side);
    void showStrength(Side& side);
    void showRound();
    void mark(const Side& side, const char* what, double delay);
    void next();
    void strike(const FightStep& step);
    void showMight(const Side& striker, bool isOwnSkill);
    void showSkill(const Side& striker, const Side& struck);
    void showHurt(Side& struck, const FightStep& step);
    void skip();
    void end();
    void say(const std::string& what, double secondsToRead, std::function<void()> then);

    void addFaces();
    void showFace(int which, Side& side);

    Duel duel;
    OnEnd onEnd;
    Side mine{true, duel.mine}, theirs{false, duel.theirs};
    Ref<Node> ground, faceControls;
    Ref<Node> banner;  // that names the round
    Ref<AnimatedLabel> words;
    int round = 1;
    int face = 0;  // that the player shows
    bool won = false;
};
