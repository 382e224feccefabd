#pragma once
#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>

namespace qd {

enum class CurveName { None, DetailTextFade, BaseNameTextFade, COUNT };

// How visible certain texts and effects are at the current zoom, from 0 to 1. The view sets these values in each frame.
class GfxParametricCurves {
public:
    struct Data {
        float Float = 0;
        uint8_t Byte = 0;  // the same value from 0 to 255, for opacities
    };
    void Clear() { mValues.fill({1, 255}); }
    void Set(CurveName name, float value) {
        mValues[static_cast<size_t>(name)] = {value, static_cast<uint8_t>(std::clamp(value * 255, 0.f, 255.f))};
    }
    const Data& Get(CurveName name) const { return mValues[static_cast<size_t>(name)]; }
private:
    std::array<Data, static_cast<size_t>(CurveName::COUNT)> mValues{};
};

}  // namespace qd
