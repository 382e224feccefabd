#pragma once
#include "Platform/Base/TypeInfo.h"

namespace qd::JSONUtils {

[[nodiscard]] bool Deserialise(std::string_view json, void* record, const TypeInfo& type, std::string_view errorMsg);

// Copies a server's answer into the fields of an object. Fields that the answer doesn't contain keep their values. If
// the answer is invalid JSON or has a value of the wrong type, reports an error, which begins with `errorMsg`, and
// returns false.
template <Described T> [[nodiscard]] bool Deserialise(std::string_view json, T& value, std::string_view errorMsg = {}) {
    return Deserialise(json, RootOfObject(value), T::StaticType(), errorMsg);
}

}  // namespace qd::JSONUtils
