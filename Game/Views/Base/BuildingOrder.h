#pragma once

// If resources for a new building are missing, the player is asked whether to buy them. These functions are called when
// the question is asked and when it is answered. A building that appears in between was ordered on another device,
// which also chooses its place.
namespace qd::BuildingOrder {

void OnMissingOffered();
void OnMissingAnswered(bool isBought);

}  // namespace qd::BuildingOrder
