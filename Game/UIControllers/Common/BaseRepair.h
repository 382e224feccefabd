#pragma once
#include <string>
#include <string_view>

namespace qd {

class ModuleController;

// Offers to repair the whole damaged base at once, for coins or for free. If the player declines, the repair takes its
// normal time. `storeId` is the object of the base that knows the price.
void SpawnBaseRepairDialog(std::string_view storeId);
void EndBaseRepairDialog();

bool WaitsForRepair(const ModuleController& module);

// The text that says what a building is doing, such as "[/s.base_page_state_build]". It also says if the building is
// damaged and its repair hasn't begun.
std::string TextOfWork(const ModuleController& module);

}  // namespace qd
