#include "Classes/Common/Fight/TeamPicker.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Fight/TeamMateRefreshPopup.h"
#include "Classes/Common/Items/CommonItemUsePopup.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Item/Item.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <algorithm>

static constexpr int firstElement = 1, elements = 6;  // as DragonType has them
static constexpr int botsTab = elements + 2;          // of those with lenders

void PartyLists::sort(List& list) {
    std::vector<std::pair<double, Ref<Dragon>>> rated;
    for (auto& dragon : list) rated.emplace_back(getChangeCompensationDouble(*dragon), dragon);
    std::ranges::stable_sort(rated, std::greater(), [](auto& one) { return one.first; });
    std::ranges::transform(rated, list.begin(), [](auto& one) { return one.second; });
}

bool TeamPicker::init(PartyLists its, TeamOptions how, std::function<void(Cards)> toTell) {
    if (!Layer::init()) return false;
    lists = std::move(its), options = std::move(how), chosen = std::move(toTell);
    if (options.fewest == 0) options.fewest = options.picks;
    std::erase_if(lists.own, [away = getDungeonDragonTag()](const Ref<Dragon>& dragon) {
        return dragon->getTag() == away;
    });
    for (auto* list : {&lists.own, &lists.friends, &lists.bots}) PartyLists::sort(*list);

    add(ColorLayer::create({0, 0, 0, 150}));
    middle = {400, options.care ? 250.0f : 235};
    Sprite* ground = add(Sprite::frame("colosseum/tag_dragon_select_bg"), {.at = middle});
    ground->setScaleY(1.1f);
    bool hasLenders = options.tabs == TeamOptions::Lenders;
    Point box{options.care ? 105.0f : 115, hasLenders ? 131.0f : 140};  // lower where names stand above
    table =
        add(TableView::create(
                {ground->width(), 280},
                {.count = [this] { return static_cast<int>(shown.size()); },
                 .size = {210, 0},
                 .cell = [=, this](Node* cell, int index) { cell->add(makeBox(shown[index]), {.at = box}); },
                 .direction = Scroll::Horizontal}),
            {.at = middle - Point{ground->width() / 2, 140}});
    startButton = MenuItemCustom::create("language/bt_tag_start", [this] { start(); });
    float above = middle.y + ground->height() / 2 + 13;
    add(Menu::of())->add(startButton.get(), {.at = {8, above}, .anchor = {0, 0}});
    TextStyle hint{.size = 17, .bold = true, .outline = 2};
    if (options.picks == 2 || options.picks == 5)
        task = add(Label::create(text(options.picks == 2 ? "teamPickTwo" : "teamPickFive"), hint),
                   {.at = {84, above + 24}});
    if (options.bonuses) add(fitted(text("teamElements"), hint, 640), {.at = {400, 452}});
    nothing = add(emptyList(hasLenders ? "teamAskOthers" : "nothing"), {.at = middle});
    if (options.hasLeader) {
        Dragon* leader = Dragon::getVisibleDragon();
        if (!leader) return false;
        cards.push_back(add(TeamCard::create(leader, TeamCard::Leader, {}, options.spells)));
    }
    if (options.tabs == TeamOptions::NoTabs) showTab(0);
    else addTabs();
    if (options.remembers) recall();
    update();
    return true;
}

// --- tabs ------------------------------------------------------------------------------------------------

void TeamPicker::addTabs() {
    bool hasLenders = options.tabs == TeamOptions::Lenders;
    std::vector<std::string> icons{"darov/txt_all"};
    for (int element = firstElement; element <= elements; ++element)
        icons.push_back(format("common/elemen_%d", element));
    if (hasLenders) icons.insert(icons.begin(), "darov/txt_my"), icons.push_back("darov/txt_random");
    float step = hasLenders ? 60 : 63;
    std::vector<Tab> signs;
    for (const std::string& icon : icons) {
        // The bar of those with lenders has all its icons painted, in pale; only the chosen one lies on it.
        auto onGround = [&](bool isChosen) {
            Node* tab = Node::create();
            tab->setContentSize({50, 50});
            Point at = tab->getContentSize().middle();
            if (!hasLenders) {
                Sprite* plate = tab->add(Sprite::frame("common/black_bg"), {.at = at, .opacity = 150});
                plate->setScale(step / plate->width());
            }
            if (isChosen || !hasLenders)
                tab->add(Sprite::frame(icon), {.at = at, .opacity = isChosen ? 255 : 150});
            if (isChosen) tab->add(Sprite::frame("common/elemen_select"), {.at = at});
            return tab;
        };
        signs.push_back({onGround(false), onGround(true)});
    }
    if (hasLenders) add(Sprite::frame("darov/darov_battle_elemental_bg"), {.at = middle + Point{71, 156}});
    tabs = add(TabGroup::create(std::move(signs), step, [this](int tab) { showTab(tab); }),
               {.at = middle + Point{72, 153}});
    tabs->choose(0);
    if (!options.reroll) return;
    auto offer = [this] {
        TeamMateRefreshPopup::create(options.reroll, options.rerolls, [this](PartyLists::List bots) {
            setBots(std::move(bots));
        })->show(this);
    };
    add(Menu::of())->add(MenuItemCustom::create("darov/bt_reflash", offer), {.at = middle + Point{370, 150}});
}

void TeamPicker::showTab(int tab) {
    bool hasLenders = options.tabs == TeamOptions::Lenders;
    int element = hasLenders ? tab - 1 : tab;
    shown = !hasLenders || tab == 0 ? lists.own : tab == botsTab ? lists.bots : lists.friends;
    if (element >= firstElement && element <= elements)
        std::erase_if(shown, [element](const Ref<Dragon>& dragon) {
            return dragon->getType() != static_cast<DragonType>(element);
        });
    nothing->setVisible(shown.empty());
    table->reload();
    table->toStart();
}

void TeamPicker::setBots(PartyLists::List bots) {
    if (!options.keepsBots)
        for (const auto& dragon : lists.bots) sendHome(dragon);
    lists.bots = std::move(bots);
    PartyLists::sort(lists.bots);
    if (tabs && tabs->getChosen() == botsTab) showTab(botsTab);
    else table->reload();
    update();
}

// --- candidates ------------------------------------------------------------------------------------------

static void addAccessory(Node* box, const Dragon& dragon) {
    int worn = dragon.getAcc(0);
    Sprite* slot = box->add(Sprite::frame("equip/dragonequip_bg"),
                            {.at = {box->width() - 13, box->height() / 2 + 3}, .anchor = {1, 1}});
    const Item* item = worn == 0       ? nullptr
                     : dragon.isLent() ? Item::getItemByNo(worn)
                                       : Item::getMyAccItem(worn);
    if (item)
        slot->add(Sprite::frame("equip/" + item->getPhotoUrl()), {.at = slot->getContentSize().middle()});
}

Node* TeamPicker::makeBox(Dragon* dragon) {
    Sprite* box = Sprite::frame("colosseum/tag_dragon_info_box");
    Point inside{box->width(), box->height()};
    box->add(getDragonSpine(*dragon),
             {.at = Point{inside.x / 2, inside.y / 2 + 20} + getSpriteTeamPadding(*dragon),
              .scale = dragon->getCapsule() > 0 ? 0.6f : 0.4f});
    TextStyle name{
        .size = 15, .bold = true, .color = TextColor::brown, .outline = 2, .outlineColor = TextColor::paper};
    box->add(fitted(dragon->getName(), name, 170), {.at = {inside.x / 2, inside.y - 18}, .z = 1});
    addAccessory(box, *dragon);
    struct {
        int own, bonus;
        Color color;
    } values[] = {{dragon->getInitialHp(), dragon->getBonusHp(options.spells), {255, 0, 0}},
                  {dragon->getAtt(), dragon->getBonusAtt(options.spells), {33, 133, 33}},
                  {dragon->getDef(), dragon->getBonusDef(options.spells), {0, 0, 255}}};
    float y = inside.y / 2 - 47;  // beside their pictures on the box
    for (auto& [own, bonus, color] : values) {
        box->add(Label::create(withBonus(own, bonus), {.size = 15, .bold = true, .color = color}),
                 {.at = {inside.x / 2, y}, .anchor = {0, 1}});
        y -= 18;
    }
    if (options.adorn) options.adorn(box, *dragon);
    if (options.tabs == TeamOptions::Lenders) {
        Sprite* plate = box->add(Sprite::frame("darov/darov_player_name_box"),
                                 {.at = {inside.x / 2, inside.y}, .anchor = {0.5f, 0}});
        const std::string& owner =
            dragon->isLent() ? dragon->getFriendNick() : GameManager::getInstance()->getUserNick();
        plate->add(fitted(owner, {.size = 17, .bold = true}, plate->width() - 16),
                   {.at = plate->getContentSize().middle()});
    }
    if (cardOf(dragon))
        box->add(shadeOf("colosseum/tag_dragon_info_box"), {.at = box->getContentSize().middle(), .z = 1});
    Menu* menu = Menu::of();
    menu->add(MenuItemCustom::of(box, [this, held = Ref(dragon)] { tap(held); }), {.at = {0, 0}});
    return menu;
}

// --- the team --------------------------------------------------------------------------------------------

static bool isSame(const Dragon& one, const Dragon& other) {
    if (one.getOwner() != other.getOwner()) return false;
    return one.isLent() ? one.getFriendNo() == other.getFriendNo() && one.getNo() == other.getNo()
                        : one.getTag() == other.getTag();
}

TeamCard* TeamPicker::cardOf(const Dragon* dragon) const {
    auto found = std::ranges::find_if(cards, [&](auto& card) { return isSame(*card->getDragon(), *dragon); });
    return found == cards.end() ? nullptr : found->get();
}

void TeamPicker::tap(Dragon* dragon) {
    if (cardOf(dragon)) sendHome(dragon);
    else if (!join(dragon)) return;
    table->reload();
    update();
}

bool TeamPicker::join(Dragon* dragon) {
    if (std::ssize(cards) - options.hasLeader >= options.picks) {
        if (options.full) notice(options.full);
        return false;
    }
    if (options.care && !dragon->isLent()) {
        auto box = CommonItemUsePopup::create(dragon);
        if (box->checkDragonStatusInSky(*options.care)) return box->show(this), false;
    }
    TeamCard::Form form = options.picks > 2 ? TeamCard::Small : TeamCard::Mate;
    cards.push_back(add(TeamCard::create(
        dragon, form, [this, held = Ref(dragon)] { tap(held); }, options.spells)));
    return true;
}

void TeamPicker::sendHome(const Dragon* dragon) {
    TeamCard* card = cardOf(dragon);
    if (!card || (options.hasLeader && card == cards.front())) return;
    Ref<TeamCard> held = card;
    std::erase(cards, held);
    held->remove();
}

// The places of the cards, what they lend each other, and whether the team is complete.
void TeamPicker::update() {
    constexpr float step = 265, margin = 10;
    auto count = static_cast<float>(options.picks);
    for (size_t i = 0; i < cards.size(); ++i) {
        auto place = static_cast<float>(i);
        if (options.picks <= 2) {
            cards[i]->setPosition({place * step, 0});
        } else {
            float apart = std::min(140.0f, (Director::designSize.width - margin) / count);
            float scale = std::min(1.0f, (apart - margin) / cards[i]->width());
            cards[i]->setScale(scale);
            cards[i]->setPosition(
                {middle.x + apart * (place - (count - 1) / 2) - scale * cards[i]->width() / 2, 16});
        }
    }
    auto picked = static_cast<int>(cards.size()) - options.hasLeader;
    startButton->setVisible(picked >= options.fewest);
    if (task) task->setVisible(picked < options.fewest);
    PartyLists::List team;
    for (auto& card : cards) team.push_back(card->getDragon());
    auto bonuses = options.bonuses ? bonusesOf(team) : std::vector<std::vector<TeamBonus>>(team.size());
    if (options.picks <= 2)
        for (size_t i = 0; i < cards.size(); ++i) cards[i]->showIcons(bonuses[i], options.spells);
    if (!options.remembers) return;
    for (int i = 1; i <= options.picks; ++i)
        settings::set(format("dragonTag%d", i),
                      i <= picked ? cards[i - 1 + options.hasLeader]->getDragon()->getTag() : 0);
    settings::flush();
}

void TeamPicker::recall() {
    for (int i = 1; i <= options.picks; ++i) {
        int tag = settings::get(format("dragonTag%d", i), 0);
        for (auto& dragon : lists.own)
            if (dragon->getTag() == tag && !cardOf(dragon)) (void)join(dragon);
    }
    table->reload();
}

void TeamPicker::start() {
    for (auto& card : cards) card->setTappable(false);
    chosen(cards);
}
