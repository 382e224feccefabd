#pragma once
#include <string>

namespace qd::battle {

class Battle;
struct Ship;

inline constexpr int REPORT_VERSION = 8;  // from this version on, the report numbers the sides

// Writes the report that players read after a battle: JSON with all who took part. `replay` is the name of the battle's
// recording, or empty.
std::string WriteReport(const Battle& battle, const std::string& replay);

std::string PaintOf(const Ship& ship);  // the type of the part that paints a ship or building; empty: none

}  // namespace qd::battle
