#include "Classes/Common/Hub/HubMap.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Arrival.h"
#include "Classes/Common/Hub/ChatButton.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/EventManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Session/Exchange.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <utility>

namespace {

// A finger that moves on from a hot spot drags the map.
class HotSpotMenu : public Menu {
public:
    static HotSpotMenu* create(HubMap* hub) { return make<HotSpotMenu>(hub); }
    bool init(HubMap* of) {
        hub = of;
        return Menu::init();
    }
    void onTouchMoved(const Touch& touch) override {
        if (touch.isDrag()) Director::get().handTouchTo(hub);
        else Menu::onTouchMoved(touch);
    }

private:
    HubMap* hub = nullptr;
};

}  // namespace

bool HubMap::setUp(Hub::Tag hub, const char* itsMusic, int how) {
    if (!Layer::init()) return false;
    arrival = how;
    setTag(hub);
    music = itsMusic;
    setTouchEnabled(true);
    setBackKeyEnabled(true);
    map = add(Node::create(), {.tag = MapTag});
    labels = map->add(Node::create(), {.z = 3, .tag = LabelsTag});
    spots = map->add(HotSpotMenu::create(this), {.z = 3, .tag = SpotsTag});
    return true;
}

// Also when the player comes back from a shop.
void HubMap::onEnter() { SoundManager::getInstance()->playBackgroundMusic(music, true); }

HotSpot* HubMap::addSpot(const Spot& spot, OnTap onTap) {
    Sprite* sign = labels->add(Sprite::frame(spot.sign), {.at = spot.signAt, .tag = spot.tag});
    if (spot.level)
        sign->add(Sprite::frame(format("worldmap/txt_lv_%d", spot.level)),
                  {.at = {0, sign->height()}, .anchor = {0, 0}});
    if (spot.badge) sign->add(Sprite::frame(spot.badge), {.at = {0, sign->height() / 2}});
    return spots->add(HotSpot::create(spot.size, sign, std::move(onTap)), {.at = spot.at, .tag = spot.tag});
}

void HubMap::addArrow(const char* frame, Point at, Point way) {
    labels->add(Sprite::frame(frame), {.at = at})->run(forever(moveBy(0.4, way), moveBy(0.4, way * -1)));
}

void HubMap::addMark(Point at, int spot) {
    Sprite* mark = labels->add(Sprite::frame("worldmap/mission"), {.at = at, .z = 4});
    mark->run(forever(scaleTo(0.5, 1.1f), scaleTo(0.5, 1)));
    // It can lie beside the place that it marks.
    auto goThere = [this, spot] { spots->child<MenuItem>(spot)->fire(); };
    spots->add(HotSpot::create(mark->getContentSize(), labels->child(spot), goThere), {.at = at});
}

void HubMap::addBars(PlaceAtSeeStatus where, ProfileType type) {
    place = where;
    status = add(UserProfile::create(type, place), {.z = 2, .tag = StatusTag});
    status->delegate = this;
    addChatButton(this);
}

Label* HubMap::addClock(const char* sign, const Place& place) {
    constexpr float border = 5, scale = 0.85f;
    Sprite* words = Sprite::frame(sign);
    Label* clock = Label::create("00:00:00", {.size = 18, .bold = true});
    float wide = words->width() * scale, middle = words->height() * scale / 2 + border;
    Node* plate = add(
        NineSlice::frame("scale9/pop_black", {9, 9, 9, 9}, {wide + clock->width() + 4 * border, 2 * middle}),
        place);
    plate->add(words, {.at = {border, middle}, .anchor = {0, 0.5f}, .scale = scale});
    return plate->add(clock, {.at = {wide + 2 * border, middle}, .anchor = {0, 0.5f}});
}

void HubMap::showNotice() {
    GameManager* game = GameManager::getInstance();
    EventManager::closeEventBanner();
    if (!std::exchange(game->worldmapNoticeShown, true) && !game->noticeUrl.empty() &&
        settings::get("bannerDateNotic", 0) != Util::today())
        EventManager::showFullscreenWebviewNotic(game->noticeUrl, false);
}

void HubMap::showPromo() {
    const std::string& banner = GameManager::getInstance()->fullSizeBanner;
    if (!banner.empty() && settings::get("bannerDatePromo", 0) != Util::today())
        EventManager::showFullscreenWebviewPromo(banner);
}

void HubMap::begin() {
    Exchange::settle();
    // Nothing may ask behind a story.
    if (arrival & FromFight && ScenarioManager::checkPopup(this)) status->checkDragonStatus(place);
    ScenarioManager::checkScenario(this);
    if (Item::checkAccFull() > Item::mostAccessories) notice("accFullCommentMsg");
}

bool HubMap::isStrongEnough(const Dragon* dragon, int level, const std::string& where) {
    if (!dragon) notice("warning_nochar_comment");
    else if (dragon->getLevel() < level)
        noticeText(text("isWeakMsg", dragon->getName(), where) + "\n" + text("opensAtLevel", level));
    else return true;
    return false;
}

// --- touches ----------------------------------------------------------------------------------------------

bool HubMap::onTouchBegan(const Touch&) { return true; }

void HubMap::onTouchMoved(const Touch& touch) {
    if (touch.isDrag()) labels->setVisible(false);
}

void HubMap::onTouchEnded(const Touch&) { updateLabelVisible(); }

void HubMap::onBackKey() { ExitPopup::create()->show(this); }
