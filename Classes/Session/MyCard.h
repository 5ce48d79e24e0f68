#pragma once

#include <array>

// What the Taiwan edition sells through the payment service MyCard. Its answer is a transaction only; what
// was paid tells the service's page, by the price.
struct MyCardPack {
    int price;  // in New Taiwan dollars
    int diamonds, eventDiamonds;
    int balls;  // come along while the event goes on
    int gold;
    const char* product;
};
inline constexpr std::array<MyCardPack, 12> myCardPacks{{{50, 25, 25, 0, 0, "gem25_3"},
                                                         {150, 80, 80, 0, 0, "gem70_3"},
                                                         {300, 175, 175, 0, 0, "gem200_3"},
                                                         {350, 210, 210, 0, 0, "gem240_3"},
                                                         {400, 245, 345, 100, 0, "gem270_3"},
                                                         {450, 280, 430, 150, 30000, "gem310_3"},
                                                         {500, 320, 620, 300, 40000, "gem345_3"},
                                                         {1000, 650, 1150, 500, 100000, "gem710_3"},
                                                         {1150, 760, 1335, 575, 150000, "gem825_3"},
                                                         {2000, 1350, 2350, 1000, 350000, "gem1465_3"},
                                                         {3000, 2100, 3600, 1500, 500000, "gem2250_3"},
                                                         {5000, 3600, 6100, 2500, 1000000, "gem3800_3"}}};
