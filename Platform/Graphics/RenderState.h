#pragma once
#include <cstdint>

namespace qd {

// How colours mix and what is hidden, in the numbers that materials write: see `Material`.
struct RenderState {
    // factors for blending
    static constexpr uint8_t ZERO = 0, ONE = 1, SOURCE_ALPHA = 5, ONE_MINUS_SOURCE_ALPHA = 10;
    static constexpr uint8_t ALWAYS = 8;  // drawn whatever the depth is
    uint8_t BlendOperation = 0;
    uint8_t BlendSource = 1;
    uint8_t BlendTarget = 0;
    uint8_t DepthTest = ALWAYS;
    bool WritesDepth = false;
    uint8_t Cull = 0;  // 0 shows both faces, 1 hides the front, 2 the back
    // Whether its colours are added to those behind it.
    bool IsLight() const { return BlendOperation == 0 && BlendTarget == ONE; }
    // Whether the larger value of each colour is kept. The factors then have no effect.
    bool IsCompared() const { return BlendOperation == 4; }
    bool operator==(const RenderState&) const = default;
};

}  // namespace qd
