#pragma once
#include <string>
#include <string_view>

namespace qd {

class ModuleController;

// Offers to repair the whole damaged base at once, for coins or for free. If the player declines, the repair takes its
// normal time. `storeId` is the id of the object that contains the price.
void SpawnBaseRepairDialog(std::string_view storeId);
void EndBaseRepairDialog();

bool WaitsForRepair(const ModuleController& module);

// Says what the building is doing, or that it waits for its repair. The text is a placeholder for labels, such as
// "[/s.base_page_state_build]".
std::string TextOfWork(const ModuleController& module);

}  // namespace qd
