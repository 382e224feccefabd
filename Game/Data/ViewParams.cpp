#include "Game/Data/ViewParams.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(CameraParams)
DESCRIBE_RECORD(ForegroundParams)
DESCRIBE_RECORD(SceneBackgroundParams)
DESCRIBE(CommonViewParams)
DESCRIBE(GameViewParams)

}  // namespace qd
