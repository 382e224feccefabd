#pragma once
#include <string>

namespace qd::battle {

class Battle;
struct Ship;

// In reports with a lower version, clients ignore on which side each player fought.
inline constexpr int REPORT_VERSION = 8;

// Writes the report that players read after a battle: JSON with all participants. `replay` is the name of the battle's
// recording, or empty.
std::string WriteReport(const Battle& battle, const std::string& replay);

std::string PaintOf(const Ship& ship);  // the type of the part that gives a ship or building its paint; empty: none

}  // namespace qd::battle
