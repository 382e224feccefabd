#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(SimpleButton)

}  // namespace qd
