#pragma once
#include <string>
#include <string_view>

namespace qd {

class ModuleController;

// Asks whether the damaged base is to be repaired at once, for coins or for free; else it takes its time. The server's
// store, an object of the base, knows the price.
void SpawnBaseRepairDialog(std::string_view storeId);
void EndBaseRepairDialog();  // it has been answered on another device

bool WaitsForRepair(const ModuleController& module);  // it is damaged, and nobody has begun to mend it

// What a building is busy with, "[/…]". A repair that nobody has begun has a text of its own.
std::string TextOfWork(const ModuleController& module);

}  // namespace qd
