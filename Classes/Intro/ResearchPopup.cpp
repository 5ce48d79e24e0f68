#include "Classes/Intro/ResearchPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"

static const Window window{"ResearchPopup", ResearchPopup::create};

enum Field { School = 1, Age = 2 };
static constexpr float rows[] = {244, 174, 112};  // the heights of the questions
static constexpr float answersX = 492;

bool ResearchPopup::init() {
    if (!setUpForm(PopupType::Main, {681, 386})) return false;
    setMakerTitle();
    addText(text("researchTiltle"), height() - 81, {.size = 27, .bold = true, .color = black});
    add(NineSlice::frame("scale9/pop_gray2", {12, 12, 2, 2}, {608, 203}),
        {.at = {width() / 2, 172}, .opacity = 60});
    const char* questions[] = {"researchQ1", "researchQ2", "researchQ3"};
    for (int i = 0; i < 3; ++i)
        add(Label::create(text(questions[i]), {.size = 22, .color = black}),
            {.at = {58, rows[i]}, .anchor = {0, 0.5f}});
    addAnswers();
    for (Field field : {School, Age})
        addField(field, {answersX, rows[field]},
                 {.placeholder = text(field == School ? "researchQ2PlaceHolder" : "researchQ3PlaceHolder"),
                  .placeholderColor = white,
                  .keyboard = field == School ? KeyboardType::Any : KeyboardType::Phone,
                  .sensitive = true},
                 {270, 36}, NineSlice::frame("scale9/pop2_5_bg", {16, 16, 12, 12}));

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

static const Exchange survey{"survey",
                             {.path = "event/questionnaire.php",
                              .judge = [](const Reply& reply) { return Exchange::yesOrNo(reply, "rs"); },
                              .receive =
                                  [](Exchange::End& end) {
                                      GameManager::getInstance()->research =
                                          1;  // it isn't asked for any more
                                      if (int diamonds = end.reply.integer("dia"))
                                          end.gain = {{Reward::Diamonds, 0, diamonds}};
                                      return true;
                                  },
                              .savesFirst = true}};

void ResearchPopup::onClickOkBtn() {
    std::string school = typed(School), age = typed(Age);
    if (!passes({{answer != Unanswered, "researchQ1Warning"},
                 {!school.empty(), "researchQ2Warning"},
                 {!age.empty(), "researchQ3Warning"}}))
        return;
    auto answered = [this](const Exchange::End& end) {
        if (end.answer == Exchange::Refused) notice("networkError4");
        if (end.answer == Exchange::Done) thank(end.gain);
    };
    Reason reason("리서치");
    if (!survey.resume(this, answered))  // the answer to that may have been lost
        survey.begin(
            this, {.form = {{"schoolChild", std::to_string(answer)}, {"schoolName", school}, {"age", age}}},
            answered);
}

void ResearchPopup::thank(const std::vector<Reward>& gain) {
    int diamonds = gain.empty() ? 0 : gain[0].amount, now = UserStatus::getCash();
    hide();
    showPrizes(gain, text("diamondRewardMessage", diamonds, now - diamonds, now));
}
