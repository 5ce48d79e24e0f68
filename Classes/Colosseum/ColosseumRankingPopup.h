#pragma once

#include "Classes/Common/RankTable.h"

class Reply;

// The arena's rankings, of the week and of all time.
class ColosseumRankingPopup : public RankTable {
public:
    static ColosseumRankingPopup* create() { return make<ColosseumRankingPopup>(); }
    bool init();

private:
    void onReceiveData(const Reply& reply);
};

// Which badge stands for how many points.
class RankinginfoPopup : public Popup {
public:
    static RankinginfoPopup* create() { return make<RankinginfoPopup>(); }
    bool init();
};
