#pragma once
#include <cstdint>

namespace qd {

// How colours are mixed and what is hidden. `Material` explains the numbers.
struct RenderState {
    static constexpr uint8_t ZERO = 0, ONE = 1, SOURCE_ALPHA = 5, ONE_MINUS_SOURCE_ALPHA = 10;
    static constexpr uint8_t ALWAYS = 8;  // drawn at any depth
    uint8_t BlendOperation = 0;
    uint8_t BlendSource = 1;
    uint8_t BlendTarget = 0;
    uint8_t DepthTest = ALWAYS;
    bool WritesDepth = false;
    uint8_t Cull = 0;  // 0 shows both sides of triangles, 1 hides the front, 2 the back
    // Whether colours are added to those behind, as for light.
    bool IsLight() const { return BlendOperation == 0 && BlendTarget == ONE; }
    // Whether the larger value of each colour is kept. `BlendSource` and `BlendTarget` then have no effect.
    bool IsCompared() const { return BlendOperation == 4; }
    bool operator==(const RenderState&) const = default;
};

}  // namespace qd
