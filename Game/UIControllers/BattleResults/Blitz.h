#pragma once
#include <string_view>

namespace qd {

// Of all that go on, the one that ends first. False when there is none.
bool AnnounceNextBlitz(std::string_view exceptId = {});

}  // namespace qd
