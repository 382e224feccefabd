#include "Lib/Engine/Graphics/EntityParams.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(EntityParams)

}  // namespace qd
