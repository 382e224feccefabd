#include "Lib/Engine/UIManagement/InputGracePeriod.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

DESCRIBE(InputGracePeriod)

// A dialog ignores input only when it appears for the first time. If another dialog has hidden it for a while, the
// player knows it already.
void InputGracePeriod::OnEnabled() {
    if (!mWasSeen) MisclickGuard::BlockInput(&Object());
}

void InputGracePeriod::OnFrame() {
    if (!MisclickGuard::IsInputBlocked(&Object()) && !std::exchange(mWasSeen, true)) OnSeen.Raise();
}

}  // namespace qd
