#pragma once
#include "Platform/Base/JsonForward.h"
#include <cstdint>

namespace qd {

struct Reading;

// A set of the scene's 32 layers, one bit for each. In content it is a list of numbers, such as [12, 17].
struct LayerMask {
    uint32_t Bits = ~0u;
    bool Has(int layer) const { return Bits >> layer & 1; }
    bool operator==(const LayerMask&) const = default;
};
bool ReadValue(LayerMask& field, const Json& json, Reading& reading);

}  // namespace qd
