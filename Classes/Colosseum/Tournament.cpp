#include "Classes/Colosseum/Tournament.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/Receipts.h"
#include "Classes/Model/Player/UserStatus.h"

namespace tournament {

static constexpr int ticket = 211;

bool hasEntered(int room) { return room > 0 && UserStatus::getMyTournamentInfo() == room; }

// What the player's state says of it.
static std::string returnTo(int room) { return receipts::keyOf("tournamentreturn", room); }
static std::string prizesOf(int room) { return receipts::keyOf("tournament", room); }

bool hasReturned(int room) { return receipts::has(returnTo(room)); }

Fee feeAtHand() {
    return Item::getItemInfo(ticket) > 0 ? Fee::Ticket : UserStatus::getCash() > 0 ? Fee::Diamond : Fee::None;
}

bool enter(int room, bool isReturn) {
    Fee fee = feeAtHand();
    Ref<Dragon> dragon = Dragon::getVisibleDragon();
    if (fee == Fee::None || !dragon) return false;
    db::Scope scope;
    bool isPaid = fee == Fee::Ticket ? Item::updateUserItemByNo(ticket, -1, "토너먼트")
                                     : UserStatus::updateCash(-1, "토너먼트 참여");
    if (!isPaid || !(hasEntered(room) || UserStatus::updateMyTournamentInfo(room)) ||
        (isReturn && !receipts::write(returnTo(room))))
        return false;
    dragon->updateMyEyePieceUsage(2);
    return scope.commit();
}

// The cup has an egg of its own, whose number is an item's, too.
std::vector<Reward> prizesIn(const Reply& result) {
    constexpr int ownEgg = 192;
    int no = result.integer("reward");
    return {{no == ownEgg ? Reward::Egg : Reward::Item, no},
            {Reward::RankPoints, 0, result.integer("rank_point")},
            {Reward::Gold, 0, result.integer("gold")}};
}

End settle(int room, bool won, std::vector<Reward> prizes) {
    constexpr int tournamentsWon = 3;
    if (receipts::has(prizesOf(room))) return {.box = {std::move(prizes)}, .isStored = true};
    db::Scope scope;
    End end{.isNew = true};
    if (won) {
        end.box = TreasureBox::open(TreasureBox::Tournament, std::move(prizes));
        if (end.box.prizes.empty()) return {};
        end.raisedHonor = Honor::updateMyHonor(tournamentsWon);
    }
    GiftPoint::updateGiftPoint(2);
    end.isStored = receipts::write(prizesOf(room)) && scope.commit();
    return end.isStored ? end : End{};
}

bool forget(int room) { return receipts::tearUp(returnTo(room)) && receipts::tearUp(prizesOf(room)); }

}  // namespace tournament
