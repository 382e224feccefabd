#pragma once

namespace qd {

// How a batch is drawn over what is behind it: covering it, blended with it, added to it, or keeping the brighter
// colour.
enum class AlphaBlend { None, Lerp, Add, Max };

}  // namespace qd
