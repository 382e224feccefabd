#include "Game/Data/MapViewParams.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(CameraParams)
DESCRIBE_RECORD(ForegroundParams)
DESCRIBE_RECORD(SceneBackgroundParams)
DESCRIBE(CommonViewParams)
DESCRIBE(GameViewParams)
DESCRIBE_RECORD(StanceParams)
DESCRIBE(MetaViewParams)
DESCRIBE_RECORD(SectorViewParams::OrbitParams)
DESCRIBE_RECORD(SectorViewParams::SectorCamera3DParam)
DESCRIBE(SectorViewParams)
DESCRIBE_RECORD(PlanetViewParams::BandParams)
DESCRIBE(PlanetViewParams)

}  // namespace qd
