#pragma once

#include "engine/base/object.h"

#include <string>
#include <vector>

// A name that an honor's level earns. The player can wear one.
class Title : public Object {
public:
    using List = std::vector<Ref<Title>>;  // empty also when the database fails

    static Title* create() { return make<Title>(); }
    bool init() { return true; }

    int no = -1;
    bool got = false, worn = false;
    int honor = 0, honorLevel = 0;

    static List getTitleList();
    static List getMyEqTitle();  // the one that is worn, or none
    static std::string getMyEqTitleName(int honor, int level);
    static int getMyTitleCount(bool all);  // or those got
    static int getSelectedTitle();         // 0: none is worn
    static bool setTitleCheck(int no);     // wears it
    // Honor's word that a level was reached; most levels earn no title.
    [[nodiscard]] static bool earn(int honor, int level);
    [[nodiscard]] static bool updateTitleDataSet();  // adds titles that the player's file lacks
};
