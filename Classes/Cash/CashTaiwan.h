#pragma once

#include "Classes/Cash/Cash.h"

// The shop for diamonds of the Taiwan edition: twelve packs, paid through MyCard.
class CashTaiwan : public Cash {
public:
    static Scene* createScene(int friendNo = 0) { return Scene::of(make<CashTaiwan>(friendNo)); }
    bool init(int friendNo);

protected:
    void addPacks(Menu* packs) override;
    void readEvents(const Reply& reply) override;
    std::string questionFor(int pack) const override;
    bool pay(int pack) override;
    std::string wordFor(const char* key) const override;
    bool tellsOfRefunds() const override { return false; }

private:
    int diamondsOf(int pack) const;

    bool isEvent = false;  // more diamonds, and balls, with the larger packs
    Ref<Menu> boxes;
};
