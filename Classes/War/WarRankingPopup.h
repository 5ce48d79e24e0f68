#pragma once

#include "Classes/Common/RankTable.h"

class Reply;

// Who does most for either side of the realm war.
class WarRankingPopup : public RankTable {
public:
    static WarRankingPopup* create(int side) { return make<WarRankingPopup>(side); }
    bool init(int side);

private:
    void onReceiveData(const Reply& reply);

    int side = 1;  // that is shown at first
};
