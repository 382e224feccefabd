#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Event/IEvent.h"
#include "Platform/Base/Call.h"
#include "Platform/Math/Vector.h"

namespace qd {

// Lets developers enter the game during a maintenance. For this they drag a finger through all corners of the screen,
// clockwise from the upper left one.
class MaintenancePageBypass : public ZelBehaviour, public IEvent {
    DESCRIBED(MaintenancePageBypass, ZelBehaviour)
    DESCRIBED_END
public:
    void Init(Ref<Call> onBypassed);
    bool OnInputChanged(ACTION_TYPE action) override;
    void OnMove() override;
    void OnUp() override { mReached = 0; }
protected:
    void OnZelDestroy() override;
private:
    Ref<Call> mOnBypassed;
    std::array<Vector2, 4> mCorners;  // in pixels
    float mRange = 1;
    size_t mReached = 0;
};

}  // namespace qd
