#pragma once

#include "Classes/Common/RankTable.h"

class Reply;

// The capsule war's rankings, of the season and of all time.
class CapsuleWarRankingLayer : public RankTable {
public:
    static CapsuleWarRankingLayer* create() { return make<CapsuleWarRankingLayer>(); }
    bool init();

private:
    void onReceiveData(const Reply& reply);
};
