#pragma once
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// Keeps the widget on its object as large as what it holds, with margins: a tab around its text, a popup around its
// message.
class FitContent : public Component, protected Follower {
    DESCRIBED(FitContent, Component)
    FIELD(WeakRef<SceneObject>, m_Content);  // a widget such as a label, or what has widgets below it
    FIELD(WeakRef<SceneObject>, m_Below);    // a widget at the foot, whose height is added
    FIELD(Vector2, m_Margin);                // both sides together
    FIELD(Vector2, m_Least);
    FIELD(Vector2, m_Most) = Vector2(100000);
    FIELD(WeakRef<SceneObject>, m_StopsBefore);  // doesn't grow into this object, unless `m_Least` says so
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

// The other way round: makes the content smaller while it is wider than the widget on its own object, and larger up to
// `m_MostScale`.
class ShrinkToFit : public Component, protected Follower {
    DESCRIBED(ShrinkToFit, Component)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Content);
    FIELD(float, m_Reserved) = 0;           // units of the width that are kept free for others
    FIELD(WeakRef<SceneObject>, m_Beside);  // an object at the other end, whose width is kept free, too
    // Where the content would become too small to read, it moves up by so many units and uses the whole width.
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

// Hides the widget on its object while it wouldn't be whole on the screen, such as a portrait on top of a window that
// grows.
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
