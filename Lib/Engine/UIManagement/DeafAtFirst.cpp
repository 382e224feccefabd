#include "Lib/Engine/UIManagement/DeafAtFirst.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(DeafAtFirst)

void DeafAtFirst::OnEnabled() {
    mSince = TimeManager::GetTimeSeconds();
    Pointer::Shared().OnPressed.Add<&DeafAtFirst::ResponseOnPress>(this);
}

void DeafAtFirst::OnDisabled() { Pointer::Shared().OnPressed.Remove<&DeafAtFirst::ResponseOnPress>(this); }

bool DeafAtFirst::IsDeaf() const { return TimeManager::GetTimeSeconds() < mSince + SECONDS; }

void DeafAtFirst::OnFrame() {
    if (!IsDeaf() && !std::exchange(mWasSeen, true)) OnSeen.Raise();
}

void DeafAtFirst::ResponseOnPress(bool isDown) {
    const Ref<SceneObject> hit = Pointer::Shared().LastHit().Object.Hold();
    if (isDown && hit && IsDeaf() && hit->IsBelow(Object())) Pointer::Shared().CancelClick(*hit);
}

}  // namespace qd
