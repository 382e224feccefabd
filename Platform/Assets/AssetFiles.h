#pragma once
#include "Platform/Assets/Assets.h"

namespace qd {

// The bytes of a file of the built-in set, from any thread; false when there is none. A kind's `ListNeeds`, which runs
// on a worker, looks with it into the files that its own names.
[[nodiscard]] bool ReadAssetBytes(std::string_view path, const AssetKind& kind, std::string& bytes);

}  // namespace qd
