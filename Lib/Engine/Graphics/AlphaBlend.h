#pragma once

namespace qd {

// How the colours of a picture are combined with those behind it. `Max` takes the brighter one of both.
enum class AlphaBlend { None, Lerp, Add, Max };

}  // namespace qd
