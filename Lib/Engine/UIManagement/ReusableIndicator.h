#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Vector.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// A mark that shows a position in the view, for example where the player has touched it.
class ReusableIndicator : public ZelBehaviour {
    DESCRIBED(ReusableIndicator, ZelBehaviour)
public:
    FIELD(WeakRef<Tween>, mTweenScale);
    FIELD(WeakRef<Tween>, mTweenAlpha);  // the mark disappears when both animations have ended
    DESCRIBED_END
    void Reset(const Vector2& entityPosition);  // also starts its animation again
protected:
    void OnCreated() override;
private:
    void OnFinished();
};

}  // namespace qd
