#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Event/IEvent.h"
#include "Platform/Base/Call.h"
#include "Platform/Math/Vector.h"

namespace qd {

// During a maintenance, developers can enter the game by a secret gesture: one drag from the upper left corner of the
// screen through the other corners, clockwise. The Back key quits the game.
class MaintenancePageBypass : public ZelBehaviour, public IEvent {
    DESCRIBED(MaintenancePageBypass, ZelBehaviour)
    DESCRIBED_END
public:
    void Init(Ref<Call> onBypassed);  // `onBypassed` is processed once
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
