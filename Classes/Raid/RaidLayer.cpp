#include "Classes/Raid/RaidLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/World/Raid.h"
#include "Classes/Raid/Giants.h"
#include "Classes/Raid/RaidPopup.h"
#include "Classes/Session/Request.h"
#include "engine/base/events.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"

static const Piece piece{"RaidLayer", [](Layer*) { return RaidLayer::create(); }};

static constexpr auto isOpenKey = "raidListShow";
static constexpr float small = 0.6f, iconStep = 90;

// Older apps have no chat on the left.
static float side() { return SystemApp::hasSkyUpdate() ? 1 : 0; }
static Point corner(float fromSide) {
    Size screen = Director::designSize;
    return {side() > 0 ? screen.width - fromSide : fromSide, screen.height};
}

bool RaidLayer::init() {
    if (!Layer::init()) return false;
    raidButton = MenuItemCustom::create("raid/bt_raid", [this] { onclickRaidBtn(); });
    add(Menu::of(), {.at = {0, 0}, .z = 1})->add(raidButton.get(), {.at = corner(4), .anchor = {side(), 1}});
    if (settings::get(isOpenKey, std::string("1")) == "1") showList(0);
    events::listen(this, "giant_arrived", [this] { showList(0.2); });
    return true;
}

void RaidLayer::onclickRaidBtn() {
    if (Raid::getRaidList().empty()) return notice("noRaid");
    settings::set(isOpenKey, std::string(list ? "0" : "1"));
    settings::flush();
    if (list) hideList(0.2);
    else showList(0.2);
}

static void addBoss(Node* list, MenuItem* icon, Raid& raid) {
    Point at = icon->getPosition();
    Sprite* box = list->add(Sprite::frame("raid/time_box"), {.at = at - Point{0, 34}, .z = 2});
    Label* time =
        box->add(Label::create("", {.size = 16, .bold = true}), {.at = box->getContentSize().middle()});
    countDown(
        time, [raid = Ref<Raid>(&raid)] { return raid->isOver() ? 0 : raid->getTime(); },
        [](int64_t left) { return Raid::getTimeFormatStr(static_cast<int>(left)); });
    const char* badge = raid.isOver() ? "raid/icon_finish" : raid.getActive() == 0 ? "common/new" : nullptr;
    if (badge) list->add(Sprite::frame(badge), {.at = at + Point{26, 28}, .z = 2});
}

void RaidLayer::showList(double seconds) {
    const auto& raids = Raid::getRaidList();
    hideList(0);
    if (raids.empty()) return;
    Size size{iconStep * static_cast<float>(raids.size()) + 10, 104};
    list =
        add(Node::create(), {.at = corner(raidButton->width() + 14), .anchor = {side(), 1}, .scale = small});
    list->setContentSize(size);
    list->add(NineSlice::frame("scale9/worldmap_raid_bg", {20, 20, 50, 50}, size), {.at = size.middle()});
    Menu* menu = list->add(Menu::of(), {.at = {0, 0}, .z = 1});
    float x = 5 + iconStep / 2;
    for (const Ref<Raid>& raid : raids) {
        auto open = [this, no = raid->getRaidNo()] { onclickMonsterBtn(no); };
        auto icon = MenuItemCustom::create(GiantLook::of(raid->getMonsterNo()).icon, open);
        addBoss(list, menu->add(icon, {.at = {x, size.height / 2 + 4}, .tag = raid->getRaidNo()}), *raid);
        x += iconStep;
    }
    if (seconds == 0) return;
    Point at = list->getPosition();
    list->setPosition(at + Point{0, size.height});
    list->run(moveTo(seconds, at));
}

void RaidLayer::hideList(double seconds) {
    if (Ref<Node> old = std::exchange(list, nullptr))
        old->run(sequence(moveBy(seconds, {0, old->height()}), removeSelf()));
}

void RaidLayer::onclickMonsterBtn(int raid) {
    request(this, "raid/raid_detail_v2.php", {{"raid_no", std::to_string(raid)}},
            [this](const Reply& reply) { onCompleteLoadData(reply); });
}

void RaidLayer::onCompleteLoadData(const Reply& reply) {
    if (reply.integer("result") != 1) return notice("networkError2");
    RaidPopup* window = RaidPopup::create(reply);
    hideList(0.2);
    // A raid that was closed there is gone from the list.
    window->setOnClosed(whileAlive(this, [this] { showList(0.2); }));
    window->show(getParent());
}
