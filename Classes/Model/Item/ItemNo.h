#pragma once

// Items that rules of several areas know, by their numbers in the catalogue.
namespace ItemNo {
constexpr int incubator = 15, blackIncubator = 158;
constexpr int cure = 16;
constexpr int nestPlace = 42;  // for each dragon beyond the fifth
constexpr int energyDrink = 91;
constexpr int darkBox = 173;
constexpr int warFlag = 250, flagOfCourage = 251, flagOfHope = 252;
constexpr int eventBall = 390;  // money while an event goes on
constexpr int ghostWater = 408, crystal = 413;
constexpr int firstSummons = 445, secondSummons = 446;  // call a raid's giant
}  // namespace ItemNo
