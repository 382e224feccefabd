#pragma once
#include <string>
#include <vector>

namespace qd::SectorTargets {

// Marks fleets as targets of an activity, and all that they may drop, what is in boxes too; or takes the marks away.
// Lists and tooltips show them.
void Mark(const std::vector<std::string>& fleetTemplates, const std::string& activityId, bool isMarked);

}  // namespace qd::SectorTargets
