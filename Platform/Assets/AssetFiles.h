#pragma once
#include "Platform/Assets/Assets.h"

namespace qd {

// Reads a file of the assets' folder, on any thread. Returns false if there is none. `AssetKind::ListNeeds` can use it,
// since it runs on a worker thread.
[[nodiscard]] bool ReadAssetBytes(std::string_view path, const AssetKind& kind, std::string& bytes);

}  // namespace qd
