#include "Game/Data/ShieldParams.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(ShieldDisplayParams)
DESCRIBE_RECORD(ShieldTypeParams)
DESCRIBE_RECORD(ShieldMeshParams)
DESCRIBE_RECORD(ShieldsParams)
DESCRIBE(GlobalParams)

const ShieldTypeParams* ShieldsParams::FindType(std::string_view name) const {
    const auto found = std::ranges::find(ShieldTypes, name, &ShieldTypeParams::Name);
    return found == ShieldTypes.end() ? nullptr : &*found;
}

}  // namespace qd
