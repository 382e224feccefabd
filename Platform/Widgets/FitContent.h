#pragma once
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// Keeps the widget on its object as large as what it holds, with margins: a tab around its text, a popup around its
// message.
class FitContent : public Component, protected Follower {
    DESCRIBED(FitContent, Component)
    FIELD(WeakRef<SceneObject>, m_Content);  // a widget such as a label, or what has widgets below it
    FIELD(WeakRef<SceneObject>, m_Below);    // a widget that needs its height, too: what stands at the foot
    FIELD(Vector2, m_Margin);                // of both sides together
    FIELD(Vector2, m_Least);
    FIELD(Vector2, m_Most) = Vector2(100000);
    FIELD(WeakRef<SceneObject>, m_StopsBefore);  // never so high that it reaches this, but for its least height
    FIELD(bool, m_FitsWidth) = true;
    FIELD(bool, m_FitsHeight) = false;
    DESCRIBED_END
protected:
    void OnEnabled() override;
    void OnDisabled() override { Leave(); }
    bool HasTargetChanged() override;
    void Follow() override;
private:
    Vector2 Wanted() const;
    float HeightUntil(const SceneObject& other) const;
};

// The other way round: makes what it holds smaller while that is wider than the widget on its own object, and larger
// where that may be.
class ShrinkToFit : public Component, protected Follower {
    DESCRIBED(ShrinkToFit, Component)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Content);
    FIELD(float, m_Reserved) = 0;           // units of the width that others need
    FIELD(WeakRef<SceneObject>, m_Beside);  // and what stands at the other end, which needs as much as it is wide
    // So much higher the content has all the width: used where it would be much smaller otherwise.
    FIELD(float, m_Rise) = 0;
    FIELD(float, m_MostScale) = 1;
    FIELD(float, m_LeastScale) = 0.3f;
    DESCRIBED_END
protected:
    void OnEnabled() override { Join(); }
    void OnDisabled() override { Leave(); }
    bool HasTargetChanged() override;
    void Follow() override;
private:
    struct Fit {
        float Scale, Rise;
    };
    Fit Wanted() const;
};

// Hides the widget on its object while it wouldn't be whole on the screen: somebody who stands on a frame that grows.
class ShownIfWhole : public Component, protected Follower {
    DESCRIBED(ShownIfWhole, Component)
    DESCRIBED_END
protected:
    void OnEnabled() override { Join(); }
    void OnDisabled() override { Leave(); }
    bool HasTargetChanged() override;
    void Follow() override;
private:
    bool IsWhole() const;
};

}  // namespace qd
