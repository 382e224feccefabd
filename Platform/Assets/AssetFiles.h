#pragma once
#include "Platform/Assets/Assets.h"

namespace qd {

// Reads a file of the assets' folder. Returns false if there is no such file. Any thread can call this function.
[[nodiscard]] bool ReadAssetBytes(std::string_view path, const AssetKind& kind, std::string& bytes);

}  // namespace qd
