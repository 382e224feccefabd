#include "Lib/Engine/UIManagement/ReusableIndicator.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(ReusableIndicator)

void ReusableIndicator::OnCreated() {
    for (const auto& tween : {mTweenScale, mTweenAlpha})
        if (tween) tween->OnFinished.Add<&ReusableIndicator::OnFinished>(this);
}

void ReusableIndicator::Reset(const Vector2& entityPosition) {
    Object().SetActive(true);
    WidgetHelper::AttachToWorldPosition(&Object(), entityPosition);
    for (const auto& tween : {mTweenScale, mTweenAlpha}) {
        if (!tween) continue;
        tween->SetFactor(0);
        tween->PlayForward();
    }
}

void ReusableIndicator::OnFinished() {
    if ((!mTweenScale || !mTweenScale->IsEnabled()) && (!mTweenAlpha || !mTweenAlpha->IsEnabled()))
        Object().SetActive(false);
}

}  // namespace qd
