#include "Classes/Event/FreeEventPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "engine/files/files.h"

#include <cstdlib>

static const Window window{"FreeEventPopup", [] { return FreeEventPopup::create(); }};

static GameManager::Rows& offers() { return GameManager::getInstance()->otherGames; }

static std::string pictureOf(const std::string& address) {
    return address.substr(address.find_last_of("/\\") + 1);
}

bool FreeEventPopup::init() {
    if (!setUp(PopupType::ThickTitle, {600, 450}, {205, 45, 45})) return false;
    setTitle("freeDiamond", 22);
    add(NineSlice::frame("scale9/pop_gray", {14, 14, 10, 7}, {560, 340}), {.at = {300, 238}});
    table =
        add(TableView::create({560, 325}, {.count = [] { return static_cast<int>(offers().size()); },
                                           .size = {0, 85},
                                           .cell = [this](Node* cell, int index) { addOffer(cell, index); }}),
            {.at = {20, 75}});
    addButtons(button("ok", [this] { hide(); }));
    fetchPictures();
    return true;
}

// Until a picture is there, its offer does without.
void FreeEventPopup::fetchPictures() {
    for (const auto& offer : offers())
        if (const std::string& address = offer.at("img");
            !address.empty() && !files::exists(pictureOf(address)))
            NetworkManager::getInstance()->downloadPicture(address,
                                                           whileAlive(this, [this] { table->reload(); }));
}

void FreeEventPopup::addOffer(Node* cell, int index) {
    const auto& offer = offers()[static_cast<size_t>(index)];
    Node* row = cell->add(NineSlice::frame("scale9/pop", {35, 35, 7, 7}, {545, 80}),
                          {.at = cell->getContentSize().middle()});
    float x = 10;
    if (std::string picture = pictureOf(offer.at("img")); !picture.empty() && files::exists(picture)) {
        Sprite* icon = row->add(Sprite::file(picture), {.at = {10, 40}, .anchor = {0, 0.5f}});
        icon->setScale(64 / std::max(icon->height(), 1.0f));
        x = icon->getBoundingBox().right() + 10;
    }
    MenuItem* item = choice(index);
    const float room = 525 - item->width() - x;
    row->add(ColorLayer::create(black, {row->width() / 2, 2}), {.at = {x, 39}});
    row->add(fitted(offer.at("name"), {.size = 20, .color = black}, room),
             {.at = {x, 56}, .anchor = {0, 0.5f}});
    row->add(
        fitted(text("appDownload", std::atoi(offer.at("cnt").c_str())), {.size = 18, .color = black}, room),
        {.at = {x, 26}, .anchor = {0, 0.5f}});
    row->add(Menu::of(item), {.at = {535 - item->width() / 2, 40}});
}

MenuItem* FreeEventPopup::choice(int index) {
    const auto& offer = offers()[static_cast<size_t>(index)];
    if (UserStatus::receivedFreeDiaInfo(std::atoi(offer.at("no").c_str())))
        return button(
            "received", [] {}, ButtonColor::Cancel);
    if (SystemApp::checkrequestPackage(offer.at("id")))
        return button("giftAccept", [=, this] { claim(index); });
    auto open = [this, page = offer.at("url")] {
        hide();
        SystemApp::requestNewVersion(page);
    };
    return button("setup", open, ButtonColor::Style4);
}

// Once the server has the state before it: so nobody gets an offer again by loading that.
void FreeEventPopup::claim(int index) {
    const auto& offer = offers()[static_cast<size_t>(index)];
    auto credit = [this, no = std::atoi(offer.at("no").c_str()),
                   diamonds = std::atoi(offer.at("cnt").c_str())] {
        if (!UserStatus::claimOffer(no, diamonds)) return notice("systemError");
        table->reload();
        LoginManager::save();
    };
    afterSave(this, credit);
}
