#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Event/IEvent.h"
#include "Platform/Base/Call.h"
#include "Platform/Math/Vector.h"

namespace qd {

// While the servers are maintained, developers go on with one unbroken drag from the upper left corner of the screen
// through all others, clockwise. The Back key quits.
class MaintenancePageBypass : public ZelBehaviour, public IEvent {
    DESCRIBED(MaintenancePageBypass, ZelBehaviour)
    DESCRIBED_END
public:
    void Init(Ref<Call> onBypassed);  // processed once
    bool OnInputChanged(ACTION_TYPE action) override;
    void OnMove() override;
    void OnUp() override { mReached = 0; }
protected:
    void OnZelDestroy() override;
private:
    Ref<Call> mOnBypassed;
    std::array<Vector2, 4> mCorners;  // in pixels
    float mRange = 1;
    size_t mReached = 0;  // how many corners the drag has reached
};

}  // namespace qd
