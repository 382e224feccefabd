#include "Lib/Engine/Graphics/Fx/FxGang.h"
#include "Platform/Base/Console.h"

namespace qd {

Ref<FxGang> FxGang::Make(const FxObjectEventParams&, FxObject&) {
    NOT_BUILT("FxSwarm, FxBoid");
    return nullptr;
}

}  // namespace qd
