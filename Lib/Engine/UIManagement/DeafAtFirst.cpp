#include "Lib/Engine/UIManagement/DeafAtFirst.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(DeafAtFirst)

void DeafAtFirst::OnEnabled() {
    mSince = TimeManager::GetTimeSeconds();
    Pointer::Shared().OnBeforePress.Add<&DeafAtFirst::ResponseBeforePress>(this);
    Pointer::Shared().OnPressed.Add<&DeafAtFirst::ResponseOnPress>(this);
}

void DeafAtFirst::OnDisabled() {
    Pointer::Shared().OnBeforePress.Remove<&DeafAtFirst::ResponseBeforePress>(this);
    Pointer::Shared().OnPressed.Remove<&DeafAtFirst::ResponseOnPress>(this);
}

bool DeafAtFirst::IsDeaf() const { return TimeManager::GetTimeSeconds() < mSince + m_Seconds; }

void DeafAtFirst::ResponseBeforePress() {
    if (const Ref<Call> stepAside = IsDeaf() ? std::exchange(StepAside, nullptr) : nullptr) stepAside->Process();
}

void DeafAtFirst::ResponseOnPress(bool isDown) {
    const Ref<SceneObject> hit = Pointer::Shared().LastHit().Object.Hold();
    if (isDown && hit && IsDeaf() && hit->IsBelow(Object())) Pointer::Shared().CancelClick(*hit);
}

}  // namespace qd
