/*
 * Describes the shield and phase screen settings, and finds their types by name through one shared
 * linear search.
 */
#include "Game/Data/ShieldParams.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(ShieldDisplayParams)
DESCRIBE_RECORD(ShieldTypeParams)
DESCRIBE_RECORD(ShieldMeshParams)
DESCRIBE_RECORD(ShieldsParams)
DESCRIBE_RECORD(PhaseScreenTypeParams)
DESCRIBE_RECORD(PhaseScreenParams)
DESCRIBE(GlobalParams)

template <class T> static const T* Find(const std::vector<T>& types, std::string_view name) {
    const auto found = std::ranges::find(types, name, &T::Name);
    // An unknown name gives null, and the first of equal names wins. The pointer leads into the
    // vector, so reallocation invalidates it.
    return found == types.end() ? nullptr : &*found;
}

const ShieldTypeParams* ShieldsParams::FindType(std::string_view name) const { return Find(ShieldTypes, name); }

const PhaseScreenTypeParams* PhaseScreenParams::FindType(std::string_view name) const {
    return Find(PhaseScreenTypes, name);
}

}  // namespace qd
