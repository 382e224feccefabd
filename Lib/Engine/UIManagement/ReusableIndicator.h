#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Math/Vector.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// A mark of the interface over a place of the view, such as where the player touched. One is used again and again.
class ReusableIndicator : public ZelBehaviour {
    DESCRIBED(ReusableIndicator, ZelBehaviour)
public:
    FIELD(WeakRef<Tween>, mTweenScale);
    FIELD(WeakRef<Tween>, mTweenAlpha);  // the mark disappears when both have ended
    DESCRIBED_END
    void Reset(const Vector2& entityPosition);  // shows it there, from the beginning
protected:
    void OnCreated() override;
private:
    void OnFinished();
};

}  // namespace qd
