#include "Lib/Engine/UIManagement/DeafAtFirst.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Intent.h"

namespace qd {

DESCRIBE(DeafAtFirst)

// A dialog that comes back from behind another one was seen before, and surprises nobody.
void DeafAtFirst::OnEnabled() {
    if (!mWasSeen) Intent::Startle(&Object());
}

void DeafAtFirst::OnFrame() {
    if (!Intent::IsStartling(&Object()) && !std::exchange(mWasSeen, true)) OnSeen.Raise();
}

}  // namespace qd
