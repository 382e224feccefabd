#pragma once
#include "Platform/Math/Curve.h"
#include "Platform/Scene/Animator.h"

namespace qd {

enum class AnimatedValue { X, Y, ROTATION, SCALE, ALPHA, FILL, WIDTH, HEIGHT, ACTIVE };

struct WidgetTrack {  // one value of an object, such as its position, over time
    DESCRIBED_RECORD(WidgetTrack)
    FIELD(WeakRef<SceneObject>, Target);  // null for the animator's own object
    FIELD(AnimatedValue, Moves) = AnimatedValue::ALPHA;
    FIELD(Curve, Keys);
    DESCRIBED_END
};
struct WidgetClip : AnimationClip {
    DESCRIBED_PART(WidgetClip, AnimationClip)
    FIELD(std::vector<WidgetTrack>, Tracks);
    DESCRIBED_END
};

// Moves objects of the interface. The files of templates contain the animation clips.
class WidgetAnimator : public Animator {
    DESCRIBED(WidgetAnimator, Animator)
    FIELD(std::vector<WidgetClip>, m_Clips);
    DESCRIBED_END
private:
    size_t ClipCount() const override { return m_Clips.size(); }
    const AnimationClip& ClipAt(size_t index) const override { return m_Clips[index]; }
    void Show(const AnimationClip& clip, float time) override;
};

}  // namespace qd
