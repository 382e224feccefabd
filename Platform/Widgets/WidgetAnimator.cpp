/*
 * Plays clips on interface objects. For the requested time, `Show` evaluates the curve of each
 * track in a clip and `Move` writes the result to one property of the track's target. Tracks are
 * applied in list order, so if two of them set the same property of an object, the later one wins.
 */
#include "Platform/Widgets/WidgetAnimator.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

DESCRIBE_RECORD(WidgetTrack)
DESCRIBE_RECORD(WidgetClip)
DESCRIBE(WidgetAnimator)

static void Move(SceneObject& object, AnimatedValue what, float value) {
    const Vector3 place = object.LocalPosition();
    auto* element = object.Get<InterfaceElement>();
    auto* widget = object.Get<Widget>();
    switch (what) {
        // The other two coordinates are kept, so an X track and a Y track can move the same object
        // together.
        case AnimatedValue::X: return object.SetLocalPosition({value, place.y, place.z});
        case AnimatedValue::Y: return object.SetLocalPosition({place.x, value, place.z});
        case AnimatedValue::ROTATION: return object.SetLocalRotation(AngleAxis(value, AXIS_Z));
        case AnimatedValue::SCALE: return object.SetLocalScale({value, value, 1});
        case AnimatedValue::ALPHA:
            if (element) element->SetAlpha(value);
            return;
        case AnimatedValue::FILL:
            // The cast gives null for another kind of widget and also for no widget at all; the
            // track then has no effect.
            if (auto* sprite = dynamic_cast<Sprite*>(widget)) sprite->SetFillAmount(value);
            return;
        case AnimatedValue::WIDTH:
            if (widget) widget->SetWidth(ToInt(value));
            return;
        case AnimatedValue::HEIGHT:
            if (widget) widget->SetHeight(ToInt(value));
            return;
        // A curve has no on and off, so 0.5 is the border: 0.49 hides the object, 0.5 shows it.
        case AnimatedValue::ACTIVE: return object.SetActive(value >= 0.5f);
    }
}

void WidgetAnimator::Show(const AnimationClip& clip, float time) {
    // The cast is unchecked. It holds for clips that come from `ClipAt`, which hands out elements
    // of `m_Clips`.
    for (const WidgetTrack& track : static_cast<const WidgetClip&>(clip).Tracks)
        Move(track.Target ? *track.Target : Object(), track.Moves, track.Keys.Evaluate(time));
}

}  // namespace qd
