#pragma once

// If resources for a new building are missing, the player is asked whether to buy them. A new building that appears
// before the answer was ordered on the player's other device, which also finds a place for it. So
// `BaseOrders::ConsumeBuildingOrder` returns false during this time.
namespace qd::BuildingOrder {

void OnMissingOffered();
void OnMissingAnswered(bool isBought);

}  // namespace qd::BuildingOrder
