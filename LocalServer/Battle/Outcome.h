#pragma once
#include <string>

namespace qd::battle {

class Battle;
struct Ship;

inline constexpr int REPORT_VERSION = 8;  // in which sides are numbered

// What a battle's players read of it once it is over: JSON with all who took part. `replay` is the name of its
// recording, or empty.
std::string WriteReport(const Battle& battle, const std::string& replay);

std::string PaintOf(const Ship& ship);  // or building: the type of the part that paints it; empty: none

}  // namespace qd::battle
