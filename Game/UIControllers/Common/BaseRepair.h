#pragma once
#include <string>
#include <string_view>

namespace qd {

class ModuleController;

// Offers to repair the whole damaged base at once, for coins or for free. If the player declines, the repair takes its
// normal time. `storeId` names the object of the base that has the price, as "repairAll".
void SpawnBaseRepairDialog(std::string_view storeId);
void EndBaseRepairDialog();

bool WaitsForRepair(const ModuleController& module);

// Returns the placeholder of a text that says what the building is doing, or that it is damaged and waits for its
// repair.
std::string TextOfWork(const ModuleController& module);

}  // namespace qd
