#include "Classes/Mine/MineGivePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Session/Exchange.h"

#include <numeric>

struct MineGivePopup::Kind {
    Size size;
    float picturesAt, countsAt, wordsAt;  // the lower edge of the first, the middles of the others
    float letters;
    const char *title, *button, *nothing;
    const char* field;   // of the request
    const char* reason;  // in the movement log
    struct Good {
        int item;
        const char* picture;
        const char* comment;  // where it is found
        const char* place;
    };
    std::vector<Good> goods;
};

const MineGivePopup::Kind MineGivePopup::material{
    .size = {570, 360},
    .picturesAt = 195,
    .countsAt = 150,
    .wordsAt = 105,
    .letters = 22,
    .title = "mine_contri_popup_title",
    .button = "mine_contri_btn1",
    .nothing = "mine_no_contri",
    .field = "contribution",
    .reason = "광산 공사",
    .goods = {{409, "mine/mineUI_popup_2", "mine_item_comment", "bg_dryplain"},
              {179, "mine/mineUI_popup_3", "mine_item_comment2", ""},
              {411, "mine/mineUI_popup_4", "mine_item_comment", "bg_ruinedcastle"}}};

const MineGivePopup::Kind MineGivePopup::medals{.size = {476, 350},
                                                .picturesAt = 120,
                                                .countsAt = 97,
                                                .wordsAt = 270,
                                                .letters = 18,
                                                .title = "mine_vote_popup_title",
                                                .button = "mine_vote_btn1",
                                                .nothing = "mine_no_vote",
                                                .field = "tender",
                                                .reason = "광산 입찰",
                                                .goods = {{402, "mine/mineUI_popup_1", "", ""}}};

static Popup* sample(mine::Stage stage) {
    mine::FloorDetail floor;
    floor.no = 1;
    floor.stage = stage;
    return MineGivePopup::create(
        floor, [](const Reply&) {}, [] {});
}
static const Window processWindow{"ProcessPopup", [] { return sample(mine::Stage::Building); }};
static const Window tenderWindow{"TenderPopup", [] { return sample(mine::Stage::Open); }};

bool MineGivePopup::init(const mine::FloorDetail& of, OnReply whenTaken, std::function<void()> whenRefused) {
    kind = of.isForGuilds() ? &medals : &material;
    if (!setUp(PopupType::Plain, kind->size)) return false;
    floor = of.no;
    if (of.isForGuilds()) target = mine::targetOf(of);
    onTaken = std::move(whenTaken), onRefused = std::move(whenRefused);
    add(fitted(text(kind->title), {.size = 22, .bold = true, .color = black}, width() - 40),
        {.at = {width() / 2, height() - 25}, .anchor = {0.5f, 1}});
    constexpr float step = 190;
    float x = width() / 2 - step * static_cast<float>(kind->goods.size() - 1) / 2;
    for (size_t i = 0; i < kind->goods.size(); ++i, x += step) addGood(i, x);
    words = add(Label::create("", {.size = kind->letters, .bold = true, .color = {0, 0, 255}}),
                {.at = {width() / 2, kind->wordsAt}});
    showWorth();
    addChoice(kind->button, [this] { mainBtn(); });
    return true;
}

void MineGivePopup::addGood(size_t place, float x) {
    const Kind::Good& good = kind->goods[place];
    const Item* owned = Item::getMyEtcItem(good.item);
    int most = owned ? owned->getCount() : 0;
    int opacity = most ? 255 : 100;  // there is nothing to count where the player has none
    Place stands{.at = {x, kind->picturesAt}, .anchor = {0.5f, 0}, .opacity = opacity};
    if (*good.comment)
        add(Menu::of(), {.at = {0, 0}})
            ->add(
                MenuItemCustom::create(good.picture, [=, this](MenuItem* item) { selectItem(item, place); }),
                stands);
    else add(Sprite::frame(good.picture), stands);
    auto change = [=, this](int count, int) {
        counts[place] = count;
        showWorth();
    };
    add(AmountControl::create(change, {.value = 0, .least = 0, .most = most, .wraps = true}),
        {.at = {x, kind->countsAt}, .opacity = opacity});
}

// Tells for a second what it is.
void MineGivePopup::selectItem(MenuItem* button, size_t place) {
    constexpr int tipTag = 10;
    const Kind::Good& good = kind->goods[place];
    const Item* item = Item::getItemByNo(good.item);
    std::string name = item ? item->getName() : "";
    if (Node* tip = child(tipTag)) tip->remove();
    Label* comment = Label::create(text(good.comment, name, text(good.place)), {.size = 20, .bold = true});
    Size size{comment->width() + 20, comment->height() + 10};
    float half = size.width / 2 + 5;
    Point at = button->getPosition() + Point{0, button->height() + 3};
    Node* tip = add(
        NineSlice::frame("scale9/txt_box", {}, size),
        {.at = {std::clamp(at.x, std::min(half, width() / 2), std::max(width() - half, width() / 2)), at.y},
         .anchor = {0.5f, 0},
         .z = 1,
         .tag = tipTag});
    tip->setCascadeOpacity(true);
    tip->add(comment, {.at = size.middle()});
    tip->run(sequence(wait(1), fadeOut(0.5), removeSelf()));
}

int MineGivePopup::worth() const { return kind == &material ? mine::pointsFor(counts) : counts[0]; }

void MineGivePopup::showWorth() {
    if (kind == &material) words->setText(text("mine_contribution", worth()));
    else if (target)
        words->setText(text("mine_vote_target_msg", target->rank, std::max(0, target->medals - worth())));
}

// Too late where others have ended the floor's stage meanwhile.
static Exchange::Answer judge(const Reply& reply) {
    return reply.has("remain") || reply.integer("rs", 1) != 0 ? Exchange::Done : Exchange::Refused;
}
static const Exchange contribution{"mine contribution", {.path = "mine/contribution.php", .judge = judge}},
    bid{"mine bid", {.path = "mine/tender.php", .judge = judge}};

void MineGivePopup::mainBtn() {
    if (worth() == 0) return notice(kind->nothing);
    std::vector<Reward> given;
    for (size_t i = 0; i < kind->goods.size(); ++i)
        given.push_back({Reward::Item, kind->goods[i].item, counts[i]});
    Reason reason(kind->reason);
    (kind == &medals ? bid : contribution)
        .begin(this,
               {.price = given,
                .form = {{"f_no", std::to_string(floor)}, {kind->field, std::to_string(worth())}}},
               [this](const Exchange::End& end) {
                   if (end.answer == Exchange::Off) return;
                   hide();
                   if (end.answer == Exchange::Done) onTaken(end.reply);
                   if (end.answer == Exchange::Refused) notice("mine_moved_on", onRefused);
               });
}
