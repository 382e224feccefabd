#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

// Beside a dialog that opens by itself: a press within its first moment was meant for what lay there before.
class DeafAtFirst : public ZelBehaviour {
    DESCRIBED(DeafAtFirst, ZelBehaviour)
    FIELD(float, m_Seconds) = 0.5f;
    DESCRIBED_END
protected:
    void OnEnabled() override {
        mSince = TimeManager::GetTimeSeconds();
        Pointer::Shared().OnPressed.Add<&DeafAtFirst::ResponseOnPress>(this);
    }

    void OnDisabled() override { Pointer::Shared().OnPressed.Remove<&DeafAtFirst::ResponseOnPress>(this); }
private:
    void ResponseOnPress(bool isDown) {
        const Ref<SceneObject> hit = Pointer::Shared().LastHit().Object.Hold();
        if (isDown && hit && TimeManager::GetTimeSeconds() < mSince + m_Seconds && hit->IsBelow(Object()))
            Pointer::Shared().CancelClick(*hit);
    }

    double mSince = 0;
};
DESCRIBE(DeafAtFirst)

}  // namespace qd
