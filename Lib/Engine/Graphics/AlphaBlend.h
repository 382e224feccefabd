#pragma once

namespace qd {

// How the colours of a picture are combined with those behind it. `Max` shows the brighter of the two colours.
enum class AlphaBlend { None, Lerp, Add, Max };

}  // namespace qd
