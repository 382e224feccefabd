#pragma once
#include "Platform/Math/Color.h"
#include <algorithm>

namespace qd {

// The colours of light and shadow for sprites that are lit.
class GfxLighting {
public:
    const Color& TintColorShadow() const { return mTintColorShadow; }
    const Color& TintColorHighlight() const { return mTintColorHighlight; }
    void SetTintColorShadow(const Color& value) { mTintColorShadow = Clamped(value); }
    void SetTintColorHighlight(const Color& value) { mTintColorHighlight = Clamped(value); }
private:
    static constexpr float BRIGHTEST = 0.99f;  // the shader divides by 1 minus the colour, so 1 isn't allowed
    static Color Clamped(const Color& value) {
        return {std::min(value.r, BRIGHTEST), std::min(value.g, BRIGHTEST), std::min(value.b, BRIGHTEST), value.a};
    }
    Color mTintColorShadow{0.5f, 0.5f, 0.5f}, mTintColorHighlight{0.5f, 0.5f, 0.5f};
};

}  // namespace qd
