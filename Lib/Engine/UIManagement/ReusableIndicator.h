#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Vector.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// A mark of the interface in front of a place in the view, such as a place that the player has touched. The same mark
// is used each time.
class ReusableIndicator : public ZelBehaviour {
    DESCRIBED(ReusableIndicator, ZelBehaviour)
public:
    FIELD(WeakRef<Tween>, mTweenScale);
    FIELD(WeakRef<Tween>, mTweenAlpha);  // the mark disappears when both have ended
    DESCRIBED_END
    void Reset(const Vector2& entityPosition);  // shows the mark at this position, and starts its animation anew
protected:
    void OnCreated() override;
private:
    void OnFinished();
};

}  // namespace qd
