#pragma once
#include "Platform/Assets/Assets.h"

namespace qd {

// Reads a file of the built-in set, from any thread. False when there is none. For a kind's `ListNeeds`, which runs on
// a worker and may have to look into other files.
[[nodiscard]] bool ReadAssetBytes(std::string_view path, const AssetKind& kind, std::string& bytes);

}  // namespace qd
