#pragma once

// While the player is asked whether to buy what is missing for a new building, whatever is built comes from their other
// device, which finds a place for it. `BaseOrders::TakeBuildingOrder` heeds it.
namespace qd::BuildingOrder {

void OnMissingOffered();
void OnMissingAnswered(bool isBought);

}  // namespace qd::BuildingOrder
