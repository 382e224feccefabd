#pragma once

// If resources for a new building are missing, the player is asked whether to buy them. These functions are called when
// the question is asked and when it is answered.
//
// Until the answer, nothing has been ordered on this device. A new building that appears meanwhile was ordered on
// another device, which also finds a place for it. So `BaseOrders::ConsumeBuildingOrder` returns false.
namespace qd::BuildingOrder {

void OnMissingOffered();
void OnMissingAnswered(bool isBought);

}  // namespace qd::BuildingOrder
