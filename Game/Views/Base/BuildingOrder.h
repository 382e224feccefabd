#pragma once

// If resources for a new building are missing, the player is asked whether to buy them. These functions are called when
// the question is asked and when it is answered.
//
// If a new building appears before the answer, the player has ordered it on another device. That device also finds a
// place for it. So `BaseOrders::ConsumeBuildingOrder` returns false until the player has answered.
namespace qd::BuildingOrder {

void OnMissingOffered();
void OnMissingAnswered(bool isBought);

}  // namespace qd::BuildingOrder
