#include "Lib/Engine/UIManagement/InputGracePeriod.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

DESCRIBE(InputGracePeriod)

// A dialog that comes back from behind another one was seen before, so it takes input at once.
void InputGracePeriod::OnEnabled() {
    if (!mWasSeen) MisclickGuard::BlockInput(&Object());
}

void InputGracePeriod::OnFrame() {
    if (!MisclickGuard::IsInputBlocked(&Object()) && !std::exchange(mWasSeen, true)) OnSeen.Raise();
}

}  // namespace qd
