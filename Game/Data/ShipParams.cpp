#include "Game/Data/ShipParams.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(ShipParams::DeathParams)
DESCRIBE_RECORD(ShipParams::DamageParams)
DESCRIBE(ShipParams)

}  // namespace qd
