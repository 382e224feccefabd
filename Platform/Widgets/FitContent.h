#pragma once
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// Gives the widget on its object the size of its content, plus margins: a tab fits its text, a popup fits its message.
class FitContent : public Component, protected Follower {
    DESCRIBED(FitContent, Component)
    FIELD(WeakRef<SceneObject>, m_Content);  // a widget such as a label, or an object with widgets in its subtree
    FIELD(WeakRef<SceneObject>, m_Below);    // a widget below the content, whose height is added
    FIELD(Vector2, m_Margin);                // the sum for both sides
    FIELD(Vector2, m_Least);
    FIELD(Vector2, m_Most) = Vector2(100000);
    // The widget doesn't grow into this object, unless `m_Least` requires that.
    FIELD(WeakRef<SceneObject>, m_StopsBefore);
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

// Scales the content down while it is wider than the widget on this component's object. If there is room, it scales the
// content up, at most to `m_MostScale`.
class ShrinkToFit : public Component, protected Follower {
    DESCRIBED(ShrinkToFit, Component)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Content);
    FIELD(float, m_Reserved) = 0;           // a part of the width that is kept free, in units
    FIELD(WeakRef<SceneObject>, m_Beside);  // an object at the other end, whose width is also kept free
    // If the content would become too small to read, it is moved up by so many units, where it can use the whole width.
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

// Hides the widget on its object while a part of it would be outside of the screen. For instance, a portrait on top of
// a window is hidden when the window grows.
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
