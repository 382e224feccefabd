#pragma once
#include <string>
#include <string_view>

namespace qd {

class ModuleController;

// Asks whether to repair the damaged base at once, for coins or for free. Otherwise the repair takes its time.
// `storeId` is the object of the base that knows the price.
void SpawnBaseRepairDialog(std::string_view storeId);
void EndBaseRepairDialog();  // closes the question when it was answered on another device

bool WaitsForRepair(const ModuleController& module);  // the building is damaged, and its repair hasn't begun

// The text that says what a building is doing, such as "[/s.base_page_state_build]". For a damaged building whose
// repair hasn't begun, it says so.
std::string TextOfWork(const ModuleController& module);

}  // namespace qd
