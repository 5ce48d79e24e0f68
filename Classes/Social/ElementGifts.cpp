#include "Classes/Social/ElementGifts.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

#include <numeric>

static const Window windows[] = {
    {"SocialElementSelectPopup", [] { return SocialElementSelectPopup::create("", [] {}); }},
    {"SocialElementReceiveOnePopup", [] { return SocialElementReceiveOnePopup::create(12, 3); }},
    {"SocialElementReceivePopup", [] {
         return SocialElementReceivePopup::create({1, 0, 12, 3, 4, 5});
     }}};

static Sprite* stonePicture(int item) { return Sprite::frame(format("item/medium/%d", item)); }

// A text above a grey box. Gives the box's middle.
static Point addBox(Popup* window, const std::string& text, float width) {
    Point middle = window->getContentSize().middle() + Point{0, 10};
    TextStyle style{.color = black, .box = {window->width() - 40, 0}};
    window->add(Label::create(text, style), {.at = {window->width() / 2, window->height() - 30}});
    window->add(NineSlice::frame("scale9/pop_gray", {15, 15, 14, 14}, {width, 105}), {.at = middle});
    return middle;
}

static Point placeOf(size_t stone, Point middle) {
    return middle + Point{(static_cast<float>(stone) - 2.5f) * 94, 0};
}

static void addStone(Popup* window, int item, int count, Point at) {
    window->add(stonePicture(item), {.at = at});
    Sprite* plate = window->add(Sprite::frame("social/receive_number_bg"), {.at = at - Point{0, 35}});
    plate->add(Label::create(format("x %d", count), {.size = 18}), {.at = plate->getContentSize().middle()});
}

// --- sending ----------------------------------------------------------------------------------------------

bool SocialElementSelectPopup::init(std::string to, std::function<void()> then) {
    if (!setUp(PopupType::Plain, {620, 230})) return false;
    code = std::move(to);
    sent = std::move(then);
    Point middle = addBox(this, text("socialGiftSendMsg1"), width() - 40);
    Menu* menu = add(Menu::of(), {.at = {0, 0}});
    for (size_t i = 0; i < Item::elementNo.size(); ++i) {
        auto choose = [this](MenuItem* stone) { onClickElementBtn(stone); };
        MenuItem* stone = menu->add(MenuItemCustom::of(stonePicture(Item::elementNo[i]), choose),
                                    {.at = placeOf(i, middle), .tag = static_cast<int>(i) + 1});
        stone->add(Sprite::frame("social/elemental_black"),
                   {.at = stone->getContentSize().middle(), .tag = 1});
        stones.push_back(stone);
    }
    addButtons(button("ok", [this] { onClickOkBtn(); }), cancelButton(this))->alignRow(38);
    return true;
}

void SocialElementSelectPopup::onClickElementBtn(MenuItem* chosen) {
    element = chosen->getTag();
    for (MenuItem* stone : stones) {
        stone->setEnabled(stone != chosen);
        if (Node* shade = stone->child(1)) shade->setVisible(stone != chosen);
    }
}

void SocialElementSelectPopup::onClickOkBtn() {
    if (!element) return notice("socialGiftSendMsg1");
    Params params;
    if (!code.empty()) params.emplace_back("code", code);
    params.emplace_back("element", std::to_string(element));
    request(this, code.empty() ? "social/send_gift_all.php" : "social/send_gift.php", std::move(params),
            [this](const Reply& reply) { onSent(reply); });
}

void SocialElementSelectPopup::onSent(const Reply& reply) {
    hide();
    if (reply.integer("result") == 1) sent();
    if (reply.has("msg")) noticeText(reply.text("msg"));

    constexpr int gifts = 11;  // the honor, which counts one a day
    int day = reply.integer("servTime");
    if (!reply.has("servTime") || day == Honor::loadHonorGiftData()) return;
    Honor::earn(gifts);
    Honor::updateHonorGiftDate(day);
}

// --- receiving --------------------------------------------------------------------------------------------

bool SocialElementReceiveOnePopup::init(int item, int count) {
    if (!setUp(PopupType::Plain, {420, 230})) return false;
    addStone(this, item, count, addBox(this, text("socialAcceptMsg3", count), 150));
    addButtons(button("ok", [this] { hide(); }));
    return true;
}

bool SocialElementReceivePopup::init(const ElementCounts& counts) {
    if (!setUp(PopupType::Plain, {620, 230})) return false;
    int all = std::accumulate(counts.begin(), counts.end(), 0);
    Point middle = addBox(this, text("socialAcceptMsg3", all), width() - 40);
    for (size_t i = 0; i < counts.size(); ++i)
        addStone(this, Item::elementNo[i], counts[i], placeOf(i, middle));
    addButtons(button("ok", [this] { hide(); }));
    return true;
}
