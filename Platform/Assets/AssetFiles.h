#pragma once
#include "Platform/Assets/Assets.h"

namespace qd {

// Reads a file of the built-in set, from any thread. Returns false if there is none. A kind's `ListNeeds` can use it,
// since that runs on a worker and may have to read other files.
[[nodiscard]] bool ReadAssetBytes(std::string_view path, const AssetKind& kind, std::string& bytes);

}  // namespace qd
