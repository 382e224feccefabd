#include "Lib/Engine/UIManagement/InputGracePeriod.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

DESCRIBE(InputGracePeriod)

// A dialog that the player has already seen doesn't block input when it appears again.
void InputGracePeriod::OnEnabled() {
    if (!mWasSeen) MisclickGuard::BlockInput(&Object());
}

void InputGracePeriod::OnFrame() {
    if (!MisclickGuard::IsInputBlocked(&Object()) && !std::exchange(mWasSeen, true)) OnSeen.Raise();
}

}  // namespace qd
