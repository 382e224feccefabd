#pragma once

namespace qd {

// How a batch mixes with what is behind it: it covers, blends, glows or keeps the brighter.
enum class AlphaBlend { None, Lerp, Add, Max };

}  // namespace qd
