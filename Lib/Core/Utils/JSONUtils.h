#pragma once
#include "Platform/Base/TypeInfo.h"

namespace qd::JSONUtils {

[[nodiscard]] bool Deserialise(std::string_view json, void* record, const TypeInfo& type, std::string_view errorMsg);

// Fills a described record from a service's answer; what the answer leaves out stays as it is. False when it is broken
// or doesn't fit: then it is reported, with `errorMsg` to say what was read, and without the answer's values.
template <Described T> [[nodiscard]] bool Deserialise(std::string_view json, T& value, std::string_view errorMsg = {}) {
    return Deserialise(json, RootOfObject(value), T::StaticType(), errorMsg);
}

}  // namespace qd::JSONUtils
