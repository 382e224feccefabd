#include "Lib/Engine/UIManagement/InputGracePeriod.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

DESCRIBE(InputGracePeriod)

// If the dialog was only hidden by another one, the player knows it, so it accepts input at once.
void InputGracePeriod::OnEnabled() {
    if (!mWasSeen) MisclickGuard::BlockInput(&Object());
}

void InputGracePeriod::OnFrame() {
    if (!MisclickGuard::IsInputBlocked(&Object()) && !std::exchange(mWasSeen, true)) OnSeen.Raise();
}

}  // namespace qd
