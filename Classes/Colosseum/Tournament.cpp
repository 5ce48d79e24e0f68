#include "Classes/Colosseum/Tournament.h"

#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"

namespace tournament {

static constexpr int ticket = 211;

bool hasEntered(int room) { return room > 0 && UserStatus::getMyTournamentInfo() == room; }

static bool hasPrizes(int room) {
    return db::value("tournament::hasPrizes", "SELECT PRIZED FROM TB_TOURNAMENT_DATA WHERE T_NO = ?", 0,
                     room) > 0;
}

Fee feeAtHand() {
    return Item::getItemInfo(ticket) > 0 ? Fee::Ticket : UserStatus::getCash() > 0 ? Fee::Diamond : Fee::None;
}

bool enter(int room) {
    Fee fee = feeAtHand();
    Ref<Dragon> dragon = Dragon::getVisibleDragon();
    if (fee == Fee::None || !dragon) return false;
    db::Scope scope;
    bool isPaid = fee == Fee::Ticket ? Item::updateUserItemByNo(ticket, -1, "토너먼트")
                                     : UserStatus::updateCash(-1, "토너먼트 참여");
    // An older one that the player returns to may have given its prizes.
    if (!isPaid || !(hasEntered(room) || UserStatus::updateMyTournamentInfo(room))) return false;
    dragon->updateMyEyePieceUsage(2);
    return scope.commit();
}

End settle(int room, bool won, std::vector<Reward> prizes) {
    constexpr int tournamentsWon = 3;
    if (hasPrizes(room)) return {.box = {std::move(prizes)}, .isStored = true};
    db::Scope scope;
    End end{.isNew = true};
    if (won) {
        end.box = TreasureBox::open(TreasureBox::Tournament, std::move(prizes));
        if (end.box.prizes.empty()) return {};
        end.raisedHonor = Honor::updateMyHonor(tournamentsWon);
    }
    GiftPoint::updateGiftPoint(2);
    end.isStored =
        db::exec("tournament::settle", "UPDATE TB_TOURNAMENT_DATA SET PRIZED = 1") && scope.commit();
    return end.isStored ? end : End{};
}

}  // namespace tournament
