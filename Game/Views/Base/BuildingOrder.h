#pragma once

// While the player is asked whether to buy the missing resources for a new building, `BaseOrders::ConsumeBuildingOrder`
// returns false. A building that appears in this time was ordered on the player's other device, which finds a place for
// it.
namespace qd::BuildingOrder {

void OnMissingOffered();
void OnMissingAnswered(bool isBought);

}  // namespace qd::BuildingOrder
