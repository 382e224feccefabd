#pragma once

// While the player is asked whether to buy what is missing for a new building, any building that appears was ordered on
// their other device, which finds a place for it. Then `BaseOrders::TakeBuildingOrder` returns false.
namespace qd::BuildingOrder {

void OnMissingOffered();
void OnMissingAnswered(bool isBought);

}  // namespace qd::BuildingOrder
