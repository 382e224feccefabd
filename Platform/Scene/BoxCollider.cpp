#include "Platform/Scene/BoxCollider.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(BoxCollider)

}  // namespace qd
