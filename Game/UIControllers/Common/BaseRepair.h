#pragma once
#include <string_view>

namespace qd {

// Asks whether the damaged base is to be repaired at once, for coins or for free; else it takes its time. The server's
// store, an object of the base, knows the price.
void SpawnBaseRepairDialog(std::string_view storeId);
void EndBaseRepairDialog();  // it has been answered on another device

}  // namespace qd
