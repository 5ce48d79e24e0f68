#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Model/World/Quiz.h"
#include "Classes/Temple/QuizGame.h"

class ProgressBar;

// The temple's quiz: which of three pictures is it? Right answers in a row bring on a fever, in which they
// count for more.
class TempleGameLayer : public Popup {
public:
    static TempleGameLayer* create() { return make<TempleGameLayer>(); }
    bool init();
    void hide() override;

private:
    float addClock();
    void addItems(float beside);
    void addBars();
    void beforeGameStart();
    void onGameStart();

    void showQuestion(int kind);
    void onClickAnswer(MenuItem* answer, bool isRight);
    void onNextQuestion();
    void showFever(int levelBefore, double seconds);
    void setFeverLine(bool on);

    void gameTimeManager();
    void feverTimeManager();
    void onGameEnd();
    void onSaveData();
    void onReceiveData(const Reply& reply);

    QuizGame game;
    QuizGame::Held items{};
    double seconds = 45, timeLeft = 0;
    bool isLocked = true;  // until the next question

    Timer clock = 0, fever = 0;
    Ref<Node> answers;
    Ref<ProgressBar> timeBar;
    std::array<Ref<ProgressBar>, QuizGame::highest> feverBars;
    Ref<Label> timeLabel, feverLabel, questionLabel, scoreLabel;
    Ref<Sprite> feverLine;
};
