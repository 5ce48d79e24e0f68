#include "Classes/Fortune/CodePrize.h"

#include "Classes/Fortune/EggRecipes.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Item/TreasureBox.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>

CodePrize CodePrize::of(const std::string& type, int no, int count) {
    auto thing = [=](Reward::Kind kind) { return CodePrize{Thing, {kind, no, count}}; };
    if (type == "E" || type == "M") return thing(Reward::Egg);
    if (type == "I" || type == "F" || type == "A") return thing(Reward::Item);
    if (type == "G") return thing(Reward::Gold);
    if (type == "C") return thing(Reward::Diamonds);
    if (type == "P") return {EggPiece, {}, no, count};
    if (type == "B") return {Box};
    if (type == "Z") return {Dragon, {}, no - std::min(no / 1000, 2) * 1000, no > 2000 ? 1 : 0};
    return {};
}

Ref<Dragon> CodePrize::dragon() const {
    Ref<::Dragon> dragon = ::Dragon::getDragon(number);
    if (!dragon) return dragon;
    dragon->setLevel(1);
    dragon->setCapsule(amount);
    return dragon;
}

// --- what the player is told ------------------------------------------------------------------------------

std::string CodePrize::name() const {
    switch (kind) {
    case Thing:
        if (thing.kind == Reward::Gold) return text("goldCardReward", UserStatus::gainOf(thing.amount));
        if (thing.kind == Reward::Diamonds) return text("diamondCardReward", thing.amount);
        return thing.kind == Reward::Egg ? eggs::nameOf(thing.no) : Reward{thing.kind, thing.no}.name();
    case EggPiece: return Reward{Reward::EggPiece, ::EggPiece::itemNo(number, amount)}.name();
    case Box: return text("cardCodeBox");
    case Dragon: return dragon() ? dragon()->getName() : "";
    case Unknown: break;
    }
    return "";
}

std::string CodePrize::promise() const {
    bool isDragonEgg = kind == Thing && thing.kind == Reward::Egg && thing.no > 0;
    return text(isDragonEgg ? "cardCodeEggReward" : "cardCodeReward", name());
}

std::string CodePrize::words() const {
    bool isMoney = thing.kind == Reward::Gold || thing.kind == Reward::Diamonds;
    if (kind == Thing && isMoney) return text("itemRewardedDiamond", name());
    if (kind == EggPiece) return text("itemRewardedEggPiece", text("eggName_2"), 1);
    return text("itemRewarded", name(), kind == Thing ? thing.amount : 1);
}

const char* CodePrize::whyNot() const {
    constexpr size_t most = 50, free = 5;
    if (kind == Unknown || name().empty()) return "systemError";
    if (kind != Dragon) return nullptr;
    size_t owned = ::Dragon::getMyDragons().size();
    if (owned >= most) return "caveFull";
    return owned >= free && !::Item::getMyEtcItem(ItemNo::nestPlace) ? "cardCodeNoNest" : nullptr;
}

// --- taking it --------------------------------------------------------------------------------------------

static bool takeDragon(const ::Dragon& dragon) {
    constexpr size_t free = 5;
    bool needsPlace = ::Dragon::getMyDragons().size() >= free;
    constexpr int best = 1;
    const Species& species = dragon.getSpecies();
    ::Dragon::Stats stats{std::max(species.hp - 1, 0), std::max(species.att - 1, 0),
                          std::max(species.def - 1, 0)};
    if (int capsule = dragon.getCapsule())
        stats = {getChangeDefaultHP(dragon, best, capsule), getChangeDefaultATT(dragon, best, capsule),
                 getChangeDefaultDEF(dragon, best, capsule)};
    return ::Dragon::rewardedDragon(dragon.getNo(), stats, dragon.getCapsule()) &&
           (!needsPlace || ::Item::updateUserItemByNo(ItemNo::nestPlace, -1));
}

// Eggs of the rarest dragons have an honor of their own.
static bool isRare(int dragon) { return (dragon >= 78 && dragon <= 80) || (dragon >= 92 && dragon <= 94); }

std::optional<std::vector<Reward>> CodePrize::take() const {
    if (whyNot()) return {};
    Reason reason(kind == Thing && thing.kind == Reward::Gold       ? "카드 코드"
                  : kind == Thing && thing.kind == Reward::Diamonds ? "카드 코드 보상"
                                                                    : "점술집 카드코드");
    std::vector<Reward> gain;
    bool taken = false;
    switch (kind) {
    case Thing:
        gain = {thing};
        taken = gain[0].give();
        if (taken && thing.kind == Reward::Egg && isRare(thing.no)) Honor::earn(Honor::ofRareEggs);
        break;
    case EggPiece:
        gain = {{.kind = Reward::EggPiece, .no = ::EggPiece::itemNo(number, amount), .isGiven = true}};
        taken = ::EggPiece::updateMyEggPiece(number, amount, 1);
        break;
    case Box: {
        TreasureBox box = TreasureBox::open(TreasureBox::CardCode);
        gain = box.prizes;
        taken = !gain.empty();
        if (box.raisedHonor) screenHooks.honorReached(Honor::ofEggs);
        break;
    }
    case Dragon: taken = takeDragon(*dragon()); break;
    case Unknown: break;
    }
    return taken ? std::optional(gain) : std::nullopt;
}

// --- using a code -----------------------------------------------------------------------------------------

static CodePrize prizeIn(const Reply& asked) {
    return CodePrize::of(asked.text("_type"), asked.integer("_reward"), asked.integer("_count"));
}

Params formFor(const std::string& code, const Reply& found) {
    return {{"code", code},
            {"result", "1"},
            {"_type", found.text("reward_type")},
            {"_reward", found.text("reward")},
            {"_count", found.text("cnt")}};
}

const Exchange codeUse{"card code",
                       {.path = "card_code_success_v2.php",
                        .judge = [](const Reply& reply) { return Exchange::yesOrNo(reply, "result"); },
                        .receive =
                            [](Exchange::End& end) {
                                auto gain = prizeIn(end.asked).take();
                                if (!gain) return false;
                                end.gain = *gain;
                                return Card::deleteCardCode(end.asked.text("code"));
                            },
                        .words = [](const Exchange::End& end) { return prizeIn(end.asked).words(); },
                        .savesFirst = true}};
