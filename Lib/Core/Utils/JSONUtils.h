#pragma once
#include "Platform/Base/TypeInfo.h"

namespace qd::JSONUtils {

[[nodiscard]] bool Deserialise(std::string_view json, void* record, const TypeInfo& type, std::string_view errorMsg);

// Fills a described record from the answer of a service. Fields that the answer doesn't have stay as they are. False
// when the answer is broken or doesn't fit; this is reported together with `errorMsg`, which says what was read, but
// without the answer's values.
template <Described T> [[nodiscard]] bool Deserialise(std::string_view json, T& value, std::string_view errorMsg = {}) {
    return Deserialise(json, RootOfObject(value), T::StaticType(), errorMsg);
}

}  // namespace qd::JSONUtils
