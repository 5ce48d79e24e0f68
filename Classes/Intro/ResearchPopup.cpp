#include "Classes/Intro/ResearchPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/DataManager.h"
#include "Classes/Session/LoginManager.h"

static const Window window{"ResearchPopup", ResearchPopup::create};

enum Field { School = 1, Age = 2 };
static constexpr float rows[] = {244, 174, 112};  // the heights of the questions
static constexpr float answersX = 492;

bool ResearchPopup::init() {
    if (!setUpForm(PopupType::Main, {681, 386})) return false;
    setMakerTitle();
    addText(text("researchTiltle"), height() - 81, {.size = 27, .bold = true, .color = black});
    add(NineSlice::frame("scale9/pop_gray2", {12, 12, 2, 2}, {608, 203}), {.at = {width() / 2, 172}});
    const char* questions[] = {"researchQ1", "researchQ2", "researchQ3"};
    for (int i = 0; i < 3; ++i)
        add(Label::create(text(questions[i]), {.size = 22, .color = black}),
            {.at = {58, rows[i]}, .anchor = {0, 0.5f}});
    addAnswers();
    addField(School, {answersX, rows[1]}, {.placeholder = text("researchQ2PlaceHolder"), .sensitive = true},
             {270, 36});
    addField(
        Age, {answersX, rows[2]},
        {.placeholder = text("researchQ3PlaceHolder"), .keyboard = KeyboardType::Phone, .sensitive = true},
        {270, 36});

    auto ok = button(
        "ok", [this] { onClickOkBtn(); }, ButtonColor::Blue);
    ok->setContentSize({183, ok->height()});
    addButtons(ok);
    // Nobody has to answer.
    addExit("intro/bt_exit", {width() - 30, height() - 23});
    return true;
}

void ResearchPopup::addAnswers() {
    auto yes = MenuItemRounded::create("YES", ButtonColor::Blue2, [this] { choose(Yes); });
    auto no = MenuItemRounded::create("NO", ButtonColor::Red2, [this] { choose(No); });
    add(Menu::of(yes, no), {.at = {answersX, rows[0]}});
    buttons[Yes] = yes;
    buttons[No] = no;
    for (MenuItem* item : buttons)
        item->add(Sprite::frame("common/pop_check"),
                  {.at = {item->width() - 18, item->height() / 2 + 10}, .z = 10});
    choose(Unanswered);
}

void ResearchPopup::choose(Answer chosen) {
    answer = chosen;
    for (Answer each : {No, Yes}) {
        buttons[each]->setEnabled(each != chosen);
        buttons[each]->children().back()->setVisible(each == chosen);
    }
}

void ResearchPopup::onClickOkBtn() {
    if (paid) return thank();
    std::string school = typed(School), age = typed(Age);
    if (passes({{answer != Unanswered, "researchQ1Warning"},
                {!school.empty(), "researchQ2Warning"},
                {!age.empty(), "researchQ3Warning"}}))
        DataManager::requestResearch(this, answer, school, age,
                                     [this](const Reply& reply) { onUIHandler(reply); });
}

void ResearchPopup::onUIHandler(const Reply& reply) {
    if (reply.integer("rs") != 1) return;
    int diamonds = reply.integer("dia");
    if (diamonds && !UserStatus::updateCash(diamonds, "리서치")) return;
    paid = diamonds;
    GameManager::getInstance()->research = 1;  // it isn't asked for any more
    thank();
}

// Once the server has the diamonds, too. Until then "ok" tries that again.
void ResearchPopup::thank() {
    afterSave(this, [this] {
        int now = UserStatus::getCash();
        hide();
        showPrizes({{Reward::Diamonds, 0, *paid}}, text("diamondRewardMessage", *paid, now - *paid, now));
    });
}
