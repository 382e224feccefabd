#pragma once
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// Sets the size of its object's widget so that the content fits, with margins.
class FitContent : public Component, protected Follower {
    DESCRIBED(FitContent, Component)
    // a widget such as a label, or an object with widgets below it in the tree
    FIELD(WeakRef<SceneObject>, m_Content);
    FIELD(WeakRef<SceneObject>, m_Below);  // a widget under the content; its height is added
    FIELD(Vector2, m_Margin);              // left and right together, top and bottom together
    FIELD(Vector2, m_Least);
    FIELD(Vector2, m_Most) = Vector2(100000);
    // The widget ends before this object, unless it would then be smaller than `m_Least`.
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

// Scales the content down if it is wider than the widget on this component's object. If there is room, scales it up, at
// most to `m_MostScale`.
class ShrinkToFit : public Component, protected Follower {
    DESCRIBED(ShrinkToFit, Component)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Content);
    FIELD(float, m_Reserved) = 0;           // how much of the width stays free
    FIELD(WeakRef<SceneObject>, m_Beside);  // an object at the other end of the widget; the content doesn't cover it
    // If the content would be too small to read in the remaining room, it uses the whole width and moves up by this
    // distance. With 0, it always stays in the remaining room.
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

// Hides the widget on its object if a part of it would be outside of the screen.
class HiddenIfCutOff : public Component, protected Follower {
    DESCRIBED(HiddenIfCutOff, Component)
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
