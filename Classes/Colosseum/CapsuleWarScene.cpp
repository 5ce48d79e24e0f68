#include "Classes/Colosseum/CapsuleWarScene.h"

#include "Classes/Colosseum/CapsuleWarFightResultLayer.h"
#include "Classes/Colosseum/StartMessage.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Poll.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/text.h"

static const Screen screen{"CapsuleWarScene", [] { return CapsuleWarScene::createScene({}); }};

static constexpr auto path = "colosseum/multiple_fight_wait.php";

bool CapsuleWarScene::init(std::optional<capsulewar::Buffs> its) {
    if (!Layer::init()) return false;
    chosen = std::move(its);
    field = add(CapsuleWarField::create(CapsuleWarField::Waiting));
    float y = CapsuleWarField::ground - 30;
    add(fitted(text("multiFight_wait"), {.size = 25}, 190), {.at = {width() / 2, y}});
    add(Sprite::frame("capsule/green_bg"), {.at = {width() / 2, 50}});
    count = add(Label::create("", {.size = 30}), {.at = {width() / 2, 40}});
    showCount();
    add(Menu::of(MenuItemCustom::create("common/exit_3", [] { Screens::open("Worldmap", fade(0.3)); })),
        {.at = {width() - 25, height() - 25}, .z = 2});
    once(0, [this] { afterSave(this, [this] { onRequestData(); }, {.failed = [this] { goBack(); }}); });
    return true;
}

void CapsuleWarScene::goBack() { Screens::open(chosen ? "CapsuleWarLobbyScene" : "Worldmap", fade(0.3)); }

// --- the way in -------------------------------------------------------------------------------------------

void CapsuleWarScene::onRequestData() {
    Ref<Dragon> dragon = Dragon::getVisibleDragon();
    if (!dragon || (chosen && !capsulewar::setOwing(true))) return goBack();
    std::array<int, 5> rates{};
    for (size_t i = 0; chosen && i < rates.size(); ++i)
        if (const Item* item = Item::getItemByNo((*chosen)[i])) rates[i] = item->getRate();
    // The bonuses come first: what an eye piece has changed is known once they were asked for.
    int hp = dragon->getBonusHp(), att = dragon->getBonusAtt(), def = dragon->getBonusDef(),
        critical = dragon->getBonusCritical(), dodge = dragon->getBonusDodge();
    const std::pair<const char*, int> values[] = {{"dragon_no", dragon->getNo()},
                                                  {"level", dragon->getLevel()},
                                                  {"hp", dragon->getInitialHp()},
                                                  {"hp_add", hp + rates[2]},
                                                  {"att", dragon->getAtt()},
                                                  {"att_add", att + rates[0]},
                                                  {"def", dragon->getDef()},
                                                  {"def_add", def + rates[1]},
                                                  {"criticalPlus", critical + rates[3]},
                                                  {"feePlus", dodge + rates[4]},
                                                  {"capsule", dragon->getCapsule()},
                                                  {"changeAtt", dragon->getChangeAtt()},
                                                  {"changeDef", dragon->getChangeDef()},
                                                  {"changeHp", dragon->getChangeHp()},
                                                  {"changeCritical", dragon->getChangeCritical()},
                                                  {"changeDodge", dragon->getChangeDodge()},
                                                  {"skin", dragon->getSkin()},
                                                  {"rank", UserStatus::getRank()},
                                                  {"point", UserStatus::getPoint()},
                                                  {"drinkBuf", dragon->getMyBufDrinkNum()},
                                                  {"buf1", rates[0]},
                                                  {"buf2", rates[1]},
                                                  {"buf3", rates[2]},
                                                  {"buf4", rates[3]},
                                                  {"buf5", rates[4]}};
    Params params{{"name", GameManager::getInstance()->getUserNick()}};
    for (auto [name, value] : values) params.emplace_back(name, std::to_string(value));
    auto answered = [this](const Reply& reply) {
        constexpr double pause = 3;
        if (!onReceiveData(reply)) return;
        auto ask = [this] { return Params{{"r_no", std::to_string(room)}}; };
        add(Poll::create(path, ask, pause, [this](const Reply& next) { return onReceiveData(next); }));
    };
    request(this, path, std::move(params), answered, {.failed = [this] { goBack(); }});
}

bool CapsuleWarScene::onReceiveData(const Reply& reply) {
    std::string status = reply.text("status");
    int result = reply.integer("rs");
    if (status == "DONE" && result == -1) {
        if (capsulewar::callOff(reply.integer("r_no", room))) LoginManager::save({}, inBackground);
        notice("multiFight_fail");
        return false;
    }
    bool isDone = status == "DONE" && result == 1;
    if (!isDone && status != "WAIT") {
        notice("networkError2", whileAlive(this, [this] { goBack(); }));
        return false;
    }
    room = reply.integer("r_no", room);
    if (reply["userData"].size() == 0) {
        notice("multiFight_data_fail", [] { Screens::open("Worldmap", fade(0.3)); });
        return false;
    }
    field->showPlayers(reply["userData"]);
    showCount();
    if (capsulewar::isOwing() && !payFor(reply)) {
        notice("multiFight_NoCash", [] { Screens::open("Worldmap", fade(0.3)); });
        return false;
    }
    if (!isDone) return true;
    if (reply["fightResult"].size() == 0) {
        notice("multiFight_register");
        return false;
    }
    showStartMsg(this, "multiFight_start");
    once(2, [this, reply] { CapsuleWarFightResultLayer::create(reply, room)->show(this, false); });
    return false;
}

// The server knows what helps the player: who asks a second time gets what was chosen at first.
bool CapsuleWarScene::payFor(const Reply& reply) {
    int own = field->getOwn();
    if (own < 0) return true;  // the server tells later
    capsulewar::Buffs got;
    const CapsuleWarPlayer& player = field->getPlayers()[static_cast<size_t>(own)];
    for (size_t i = 0; i < got.size(); ++i)
        if (player.buffs[i] > 0) got[i] = capsulewar::firstBuff + static_cast<int>(i);
    if (!capsulewar::pay(room, got)) return false;
    LoginManager::save({}, inBackground);
    return true;
}

// --- what is shown ----------------------------------------------------------------------------------------

void CapsuleWarScene::showCount() {
    count->setText(format("%d/%d", static_cast<int>(field->getPlayers().size()), 2 * capsulewar::teamSize));
}
