#pragma once
#include "Platform/Assets/Assets.h"

namespace qd {

// The bytes of a file of the built-in set, from any thread; false when there is none. A kind's `ListNeeds` runs on a
// worker, and reads other files with it.
[[nodiscard]] bool ReadAssetBytes(std::string_view path, const AssetKind& kind, std::string& bytes);

}  // namespace qd
