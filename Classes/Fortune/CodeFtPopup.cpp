#include "Classes/Fortune/CodeFtPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Items/Smoke.h"
#include "Classes/Common/Items/TreasureBoxPopup.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/RewardPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Fortune/SlotPopup.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window window{"CodeFtPopup", [] { return CodeFtPopup::create(); }};

static constexpr size_t groupLength = 4, codeLength = 16;

bool CodeFtPopup::init() {
    if (!setUp(6)) return false;
    setContentSize({600, 428});
    form = add(Node::create());
    addCodes();
    addFields();
    if (codeUse.isOpen()) Exchange::settle();  // or its player would try that code again, which is used up
    return true;
}

// --- which code -------------------------------------------------------------------------------------------

void CodeFtPopup::addCodes() {
    Node* nothing = form->add(Node::create());
    nothing->add(Sprite::frame("fortune/code_bg"), {.at = getContentSize().middle()});
    nothing->add(Label::create(text("codeWhere")), {.at = {width() / 2, 175}});
    auto fill = [this](Node* row, int index) {
        const Card& stored = *codes[static_cast<size_t>(index)];
        float middle = row->height() / 2;
        row->add(Label::create(stored.code, {.size = 30, .bold = true}),
                 {.at = {400, middle}, .anchor = {1, 0.5f}});
        MenuItem* use = button(
            "using", [this, code = stored.code] { onClickInputBtn(code); }, ButtonColor::Style5);
        use->setContentSize({105, row->height() - 10});
        row->add(Menu::of(use), {.at = {500, middle}});
    };
    list = form->add(
        TableView::create(
            {width(), 240},
            {.count = [this] { return static_cast<int>(codes.size()); }, .size = {0, 60}, .cell = fill}),
        {.at = {0, 142}});
    follow(list, [this, nothing] {
        codes = Card::getCardCodes();
        nothing->setVisible(codes.empty());
        list->reload();
    });
}

void CodeFtPopup::addFields() {
    for (size_t i = 0; i < fields.size(); ++i) {
        EditOptions options{.placeholder = "CODE",
                            .style = {.size = 21, .color = black},  // four wide letters fit
                            .longest = groupLength,
                            .keyboard = KeyboardType::Address,
                            .sensitive = true,
                            .changed = [this, i] { onTyped(i); }};
        fields[i] = form->add(EditBox::create({102, 55}, NineSlice::frame("scale9/code_text_box"), options),
                              {.at = {110 + 129 * static_cast<float>(i), 115}});
    }
    auto use = [this] {
        std::string letters;
        for (const EditBox* field : fields) letters += field->getText();
        onClickInputBtn(letters);
    };
    okButton = FortuneButton::create("ok", use, false);
    form->add(Menu::of(okButton), {.at = {width() / 2, 48}});
}

void CodeFtPopup::onTyped(size_t field) {
    size_t length = 0;
    for (const EditBox* each : fields) length += each->getText().size();
    okButton->setReady(length == codeLength);
    if (fields[field]->getText().size() == groupLength && field + 1 < fields.size())
        fields[field + 1]->takeKeyboard();
}

void CodeFtPopup::onClickInputBtn(std::string letters) {
    std::erase(letters, '-');
    code = letters;
    request(this, "card_code_v2.php", {{"code", code}},
            [this](const Reply& reply) { onCompleteSendCode(reply); });
}

void CodeFtPopup::onCompleteSendCode(const Reply& reply) {
    if (!reply.has("msg")) {
        found = reply;
        prize = CodePrize::of(reply.text("reward_type"), reply.integer("reward"), reply.integer("cnt"));
        if (const char* obstacle = prize.whyNot()) notice(obstacle);
        else showItem();
        return;
    }
    noticeText(reply.text("msg"));
    (void)Card::deleteCardCode(code);
}

// --- what it stands for -----------------------------------------------------------------------------------

static constexpr Point revealAt{300, 263};

void CodeFtPopup::showItem() {
    form->remove();
    closeButton->setVisible(false);
    add(Sprite::frame("fortune/result_box"), {.at = revealAt});
    add(smoke(2, [this] { showResult(); }), {.at = revealAt, .z = 1});
}

static Node* pictureOf(const CodePrize& prize) {
    switch (prize.kind) {
    case CodePrize::EggPiece:
        return Sprite::file(format("item/large/%d.png", EggPiece::itemNo(prize.number, prize.amount)));
    case CodePrize::Box: return Sprite::frame("worldmap/anticbox1");
    case CodePrize::Dragon: return getThumbnailSprite(*prize.dragon());
    default: return pictureOf(prize.thing);
    }
}

void CodeFtPopup::showResult() {
    constexpr float large = 1.5f;
    bool isSmall = prize.kind == CodePrize::Dragon || prize.thing.kind == Reward::Egg;
    Point beside = prize.kind == CodePrize::Box ? Point{10, 5} : Point();
    add(pictureOf(prize), {.at = revealAt + beside, .z = 1})
        ->run(sequence(scaleTo(0.1, 1.3f), scaleTo(0.07, 0.85f), scaleTo(0.05, isSmall ? large : 1)));
    words = add(Label::create(prize.promise(), {.bold = true, .box = {560, 0}}), {.at = {width() / 2, 133}});

    auto choose = [](const char* frame, const char* key, Color color, OnTap onTap) {
        MenuItem* item = MenuItemCustom::create(frame, std::move(onTap));
        item->add(Label::create(text(key), {.size = 26, .bold = true, .color = color}),
                  {.at = item->getContentSize().middle()});
        return item;
    };
    MenuItem* agree = choose("fortune/bt_fortune_s", "agree", white, [this] { accept(); });
    MenuItem* cancel = choose("fortune/bt_fortune_s_off", "cancel", {166, 166, 166}, [this] { refuse(); });
    Menu* menu = add(Menu::of(), {.at = {0, 0}});
    menu->add(agree, {.at = {185, 48}});
    menu->add(cancel, {.at = {width() - 185, 48}});
    setCloser(cancel);
    choice = menu;
}

void CodeFtPopup::refuse() {
    if (isAsked) return hide();
    RequestOptions options{.failed = [this] { hide(); }, .says = false};
    request(
        this, "card_code_cancel_v2.php", {{"code", code}}, [this](const Reply&) { hide(); }, options);
}

void CodeFtPopup::accept() {
    auto answered = [this](const Exchange::End& end) {
        isAsked = end.answer == Exchange::Waits;
        if (end.answer == Exchange::Refused) notice("networkError4");
        if (end.answer == Exchange::Done) onCompleteAccept(end.gain);
    };
    if (!isAsked || !codeUse.resume(this, answered))
        codeUse.begin(this, {.form = formFor(code, found)}, answered);
}

void CodeFtPopup::onCompleteAccept(const std::vector<Reward>& gain) {
    if (prize.kind == CodePrize::Box) {
        Node* house = getParent();
        hide();
        TreasureBoxPopup::create(TreasureBox::CardCode, TreasureBox{gain})->show(house);
        return;
    }
    words->setText(prize.words());
    choice->remove();
    MenuItem* ok = FortuneButton::create("ok", [this] { hide(); });
    add(Menu::of(ok), {.at = {width() / 2, 48}});
    setCloser(ok);
}
