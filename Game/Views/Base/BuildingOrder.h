#pragma once

// Call these functions when the player is asked whether to buy missing resources for a new building, and when they have
// answered. A building that appears in between was ordered on another device.
namespace qd::BuildingOrder {

void OnMissingOffered();
void OnMissingAnswered(bool isBought);

}  // namespace qd::BuildingOrder
