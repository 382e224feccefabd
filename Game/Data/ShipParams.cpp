/*
 * Describes the ship settings, with the nested records named through ShipParams because they are
 * declared inside it.
 */
#include "Game/Data/ShipParams.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/GraphicsAssets.h"

namespace qd {

DESCRIBE_RECORD(ShipParams::DeathParams)
DESCRIBE_RECORD(ShipParams::DamageParams)
DESCRIBE_RECORD(ShipParams::AnimParams)
DESCRIBE(ShipParams)
DESCRIBE(MegaShipParams)

}  // namespace qd
