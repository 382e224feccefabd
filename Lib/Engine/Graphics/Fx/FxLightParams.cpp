#include "Lib/Engine/Graphics/Fx/FxLightParams.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(FxLightComponentParams)
DESCRIBE_RECORD(FxLightParams)

}  // namespace qd
