#include "Classes/Slayer/SelectSpiritDragonLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Pictures/SpiritPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/JsonText.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"

#include <algorithm>

static const Window window{"SelectSpiritDragonLayer",
                           [] { return SelectSpiritDragonLayer::create([](const auto&...) {}); }};

static constexpr int level = 30, most = 10;

static Spirit::List carriedSpirits() {
    Spirit::List spirits = Spirit::getSpiritArr();
    std::erase_if(spirits,
                  [](const Spirit& spirit) { return !spirit.isDragonTag || spirit.dragonTag == -1; });
    return spirits;
}

bool SelectSpiritDragonLayer::hasCandidates() { return !carriedSpirits().empty(); }

bool SelectSpiritDragonLayer::init(OnJoined toTell) {
    if (!setUp(PopupType::None)) return false;
    onJoined = std::move(toTell);
    spirits = carriedSpirits();
    PartyLists lists;
    for (const Spirit& spirit : spirits) {
        Dragon* dragon = Dragon::getMyDragonByTag(spirit.dragonTag);
        bool isAway = spirit.dragonTag == getDungeonDragonTag();
        if (dragon && !isAway && dragon->getLevel() >= level) lists.own.push_back(dragon);
    }
    auto addSpirit = [this](Node* box, Dragon& dragon) {
        auto spirit = std::ranges::find(spirits, dragon.getTag(), &Spirit::dragonTag);
        if (spirit != spirits.end())
            if (Node* figure = pieces::figure(*spirit, {70, 70}, 0.5f)) box->add(figure, {.at = {45, 165}});
    };
    TeamOptions options{.picks = most,
                        .fewest = 1,
                        .hasLeader = false,
                        .tabs = TeamOptions::Elements,
                        .bonuses = false,
                        .spells = true,
                        .full = "warning_select_dragon_pull",
                        .adorn = addSpirit};
    auto onChosen = [this](const TeamPicker::Cards& cards) { start(cards); };
    add(TeamPicker::create(std::move(lists), std::move(options), onChosen));
    add(fitted(text("slayer_battle_condition"), {.size = 15, .bold = true}, 600), {.at = {400, 458}, .z = 1});
    addExit("common/exit_3", {width() - 28, height() - 28});
    return true;
}

// --- joining ----------------------------------------------------------------------------------------------

// Free as long as the story leads there.
void SelectSpiritDragonLayer::start(const TeamPicker::Cards& cards) {
    constexpr int lastFree = 27, price = 1;
    picks.clear();
    for (auto& card : cards) {
        picks.push_back(card->getDragon()->getTag());
        card->setTappable(true);
    }
    if (ScenarioManager::getSkyCastleScenarioStatus() <= lastFree) return join(0);
    if (UserStatus::getCash() <= price) return notice("explore_slayer_battle_lack_dia");
    ask(text("explore_slayer_battle"), whileAlive(this, [this] { join(price); }));
}

static const Exchange entrance{"beast's fight",
                               {.path = "slayer/slayer_quick.php",
                                .judge =
                                    [](const Reply& reply) {
                                        bool isParty = reply.has("DRAGON") && reply.has("SPIRIT");
                                        return isParty ? Exchange::Done : Exchange::Refused;
                                    },
                                .isEntrance = true}};

void SelectSpiritDragonLayer::join(int price) {
    Reason reason("슬레이어전투진입");
    entrance.begin(this, {.price = {{Reward::Diamonds, 0, price}}, .form = {{"arrStr", chosenDragons()}}},
                   [this](const Exchange::End& end) {
                       if (end.answer == Exchange::Refused) notice("networkError2");
                       if (end.answer == Exchange::Done && onJoined) onJoined(end.reply);
                   });
}

std::string SelectSpiritDragonLayer::chosenDragons() const {
    JsonText json;
    auto forEach = [&](auto write) {
        for (const Spirit& spirit : spirits)
            if (std::ranges::count(picks, spirit.dragonTag)) {
                json.open('[');
                write(spirit);
                json.close(']');
            }
    };
    json.open('{').key("SPIRIT").open('[');
    forEach([&](const Spirit& s) {
        for (int value :
             {s.keyNo, s.spiritNo, s.level, s.exp, s.degree, s.element, s.turnCount, s.damage, s.enhance})
            json.integer(value);
        if (!s.passives.empty()) json.open('[');
        for (const SpiritPassiveInfo& passive : s.passives)
            json.open('[').integer(passive.type).integer(passive.level).close(']');
        if (!s.passives.empty()) json.close(']');
        json.integer(s.dragonTag).integer(1);
    });
    json.close(']').key("DRAGON").open('[');
    forEach([&](const Spirit& spirit) {
        Dragon* d = Dragon::getMyDragonByTag(spirit.dragonTag);
        for (int value :
             {d->getNo(), d->getLevel(), d->getHp(), d->getBonusHp(true), d->getAtt(), d->getBonusAtt(true),
              d->getDef(), d->getBonusDef(true), d->getBonusCritical(), d->getBonusDodge(), d->getCapsule()})
            json.integer(value);
        json.string(d->getTypeStr()).integer(d->getTag());
        for (int slot : {1, 2}) json.string(d->getMagic(slot).empty() ? "N" : d->getMagic(slot));
    });
    json.close(']').close('}');
    return json.take();
}
