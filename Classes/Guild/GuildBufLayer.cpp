#include "Classes/Guild/GuildBufLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

static const Window window{"GuildBufLayer", [] { return GuildBufLayer::create(); }};
static const Window upgrade{"GuildBufUpgradePopup", [](int guildLevel) {
                                return GuildBufUpgradePopup::create(std::max(guildLevel, 1));
                            }};

static constexpr int room = 5;  // the blessing that counts members, not percent
static constexpr Color gold{254, 182, 10};

static int amountOf(int no, int level) {
    auto found = Guild::getBufInfo(level, no);
    return found.empty() ? 0 : found[0].amount;
}

static Node* levelBox(int level) { return levelBadge(level, "guild/shop_levelbox"); }

// --- all of them ------------------------------------------------------------------------------------------

bool GuildBufLayer::init() {
    if (!setUp("guild/subject_box_txt5", "guild_comment_buf")) return false;
    request(this, "guild/loadBufData.php", {{"status", "1"}, guildNo()},
            [this](const Reply& reply) { parseBufData(reply["bufList"]); }, {.failed = [this] { hide(); }});
    return true;
}

void GuildBufLayer::parseBufData(const Reply& list) {
    if (!Guild::setBufData(list)) notice("systemError");
    Menu* menu = ground->add(Menu::of(), {.at = {0, 0}});
    constexpr int count = 5, columns = 3;
    for (int i = 0; i < count; ++i) {
        int no = i + 1;
        MenuItem* buf = menu->add(addBuf(no, Guild::loadBufLevel(no)));
        bool isLower = i >= columns;
        float column = static_cast<float>(i % columns), top = ground->height() - 133;
        buf->setPosition(
            {(isLower ? 170 : 100) + column * (buf->width() + 5), top - (isLower ? buf->height() + 10 : 0)});
    }
}

MenuItem* GuildBufLayer::addBuf(int no, int level) {
    MenuItem* buf = MenuItemCustom::create("guild/buff_bg",
                                           [=, this](MenuItem* item) { onClickBufIcon(item, no, level); });
    Point middle = buf->getContentSize().middle();
    buf->add(Sprite::frame(format("guild/buff_txt%d", no)), {.at = {middle.x, buf->height() - 25}});
    buf->add(Sprite::frame(format("guild/buff_icon%d", no)), {.at = middle});
    buf->add(levelBox(level), {.at = {0, buf->height() - 3}});
    buf->add(bufGauge(format("guild/buff_gauge_%d", no - 1), level), {.at = {middle.x, 25}});
    return buf;
}

void GuildBufLayer::onClickBufIcon(Node* icon, int no, int level) {
    static constexpr const char* next[] = {"guild_buf_next", "guild_buf_next", "guild_buf_next2",
                                           "guild_buf_next", "guild_buf_next3"};
    if (hint) hint->remove();
    hint = ground->add(Sprite::frame("guild/buff_txtbox"));
    // Stays on the ground, also beside the icons at its edges.
    float half = hint->width() / 2;
    hint->setPosition(
        {std::clamp(icon->getPosition().x, half, ground->width() - half), icon->getPosition().y});
    constexpr int fewestMembers = 6;
    std::string now = no == room ? text("raidInfo3_2", level ? amountOf(no, level) : fewestMembers)
                                 : format("%s%d%%", level ? "+" : "", amountOf(no, level));
    Point middle = hint->getContentSize().middle();
    bool isHighest = level >= highestBuf;
    hint->add(Label::create(now, {.size = isHighest ? 20.0f : 16.0f, .color = isHighest ? gold : white}),
              {.at = middle + Point{0, isHighest ? 0.0f : 12.0f}});
    if (!isHighest)
        hint->add(fitted(text(next[no - 1], amountOf(no, level + 1)), {.size = 16, .color = gold},
                         hint->width() - 20),
                  {.at = middle - Point{0, 12}});
    hint->run(sequence(wait(2), removeSelf()));
}

// --- the one that has grown -------------------------------------------------------------------------------

bool GuildBufUpgradePopup::init(int guildLevel) {
    constexpr Size size{420, 300};
    if (!setUp(PopupType::ThickTitle, size, {178, 100, 55})) return false;
    addButtons(button("ok", [this] { hide(); }));
    auto grown = Guild::getBufData(guildLevel);
    if (grown.empty()) return true;  // beyond the last level
    const Guild::Buf& buf = grown[0];
    SoundManager::getInstance()->playEffect("guild_buff.mp3");
    if (!Guild::updateBufLevel(buf.no, buf.level)) notice("systemError");

    setTitleNode(Label::create(buf.name, {.size = 22, .bold = true, .outline = 1}));
    float middle = size.width / 2;
    Node* box = add(NineSlice::frame("scale9/pop_gray", {20, 20, 4, 4}, {100, 100}), {.at = {middle, 195}});
    box->add(Sprite::frame(format("guild/buff_icon%d", buf.no)), {.at = {50, 50}});
    box->add(levelBox(buf.level), {.at = {0, 100}});
    add(bufGauge("guild/buff_gauge_rainbow", buf.level), {.at = {middle, 130}});
    Label* what = add(Label::create(text(format("guild_buf_txt%d", buf.no)), {.size = 20, .color = black}));
    Label* amount = add(Label::create(format(" +%d", buf.amount), {.size = 20, .bold = true, .color = red}));
    what->setPosition({middle - amount->width() / 2, 103});
    amount->setPosition({middle + what->width() / 2, 103});
    add(fitted(text("guild_popup_buf_comment"), {.size = 20, .color = black}, size.width - 40),
        {.at = {middle, 78}});
    return true;
}
