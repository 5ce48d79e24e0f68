#include "Classes/Spirit/Summoning.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Model/Player/UserStatus.h"

const Summoning summonings[2] = {
    {"1", "skypalace/pull_normal", "sky_palace_pull_normal", "sky_palace_pullcost_normal",
     "skypalace/devine_icon", 500, "sky_palace_warning_devine", "일반정령구매", skyStory::coin},
    {"2", "skypalace/pull_high", "sky_palace_pull_high", "sky_palace_pullcost_high", "common/top_dia", 30,
     "notEnoughCash", "고급정령구매", 0},
};

int Summoning::held() const { return item ? Item::getItemInfo(item) : UserStatus::getCash(); }

Reward Summoning::cost() const {
    return item ? Reward{Reward::Item, item, price} : Reward{Reward::Diamonds, 0, price};
}

Exchange::Answer judgeSpirit(const Reply& reply, const char* field) {
    return reply["spirit"].size() ? Exchange::yesOrNo(reply, field) : Exchange::Refused;
}

static bool receive(Exchange::End& end) {
    auto spirit = readSpirit(end.reply["spirit"]);
    bool isFirst = skyStory::awaitsSummon();
    if (!spirit || !Spirit::addSpirit(*spirit) || (isFirst && !Spirit::addSpirit(*spirit))) return false;
    if (isFirst) skyStory::summoned();
    return true;
}

std::string nameOfLate(const Exchange::End& end) {
    auto spirit = readSpirit(end.reply["spirit"]);
    return text("arrivedLate") + "\n" + (spirit ? spirit->name : "");
}

const Exchange summons{"spirit",
                       {.path = "spirit/spirit_pull.php",
                        .judge = [](const Reply& reply) { return judgeSpirit(reply, "result"); },
                        .receive = receive,
                        .words = nameOfLate}};

std::optional<Spirit> readSpirit(const Reply& told) {
    auto species = Spirit::getSpiritForBookAtNo(told.integer("s_no"));
    if (!species) return {};
    Spirit spirit = *species;
    struct Field {
        const char* name;
        int Spirit::*value;
    };
    static constexpr Field fields[] = {
        {"degree", &Spirit::degree}, {"element", &Spirit::element},     {"lv", &Spirit::level},
        {"exp", &Spirit::exp},       {"turncount", &Spirit::turnCount}, {"health", &Spirit::health},
        {"damage", &Spirit::damage}, {"en_count", &Spirit::enhance},    {"en_exp", &Spirit::enhanceVal},
        {"cost", &Spirit::cost},     {"dragon_tag", &Spirit::dragonTag}};
    for (auto [name, value] : fields) spirit.*value = told.integer(name, spirit.*value);
    constexpr int skills = 8;
    if (int skill = told.integer("skilltype"); skill >= 0 && skill < skills) spirit.skillType = skill;
    for (Reply passive : told["pasive_info"]) {
        int type = passive[size_t{0}].asInteger(), level = passive[size_t{1}].asInteger();
        if (type >= SpiritBonus::AttPercent && type <= SpiritBonus::Hp && level > 0)
            spirit.passives.push_back({SpiritBonus::Kind(type), level});
    }
    return spirit;
}
