#pragma once
#include <string_view>

namespace qd {

// The settings. A page's name opens that one: "notices", "account"; empty for the first.
void SpawnPlayerSettings(std::string_view startTab);

}  // namespace qd
