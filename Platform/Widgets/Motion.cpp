/*
 * Blends a `VisualOverride` from a start to an end over time, and `LookOf` combines the present
 * values of an object and its ancestors. `Enter`, `Pulse` and `Play` lead to `Begin`, `OnFrame`
 * advances the blend, and `sMoved` holds the motions that `LookOf` searches. `FadeAway` needs no
 * `Motion`: it moves the drawing of panels to new objects that fade and then destroy themselves.
 */
#include "Platform/Widgets/Motion.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

DESCRIBE(Motion)

std::vector<Motion*> Motion::sMoved;

// `part` can leave the range 0 to 1 if a curve overshoots. Offset and scale may follow it, but
// alpha is clamped.
static VisualOverride Between(const VisualOverride& from, const VisualOverride& to, float part) {
    return {glm::mix(from.Offset, to.Offset, part), glm::mix(from.Scale, to.Scale, part),
        std::clamp(glm::mix(from.Alpha, to.Alpha, part), 0.0f, 1.0f), glm::mix(from.Light, to.Light, part)};
}

void Motion::OnEnabled() {
    if (m_Enters && sAreOn)
        Begin({.Offset = m_From, .Scale = m_Scale, .Alpha = m_Alpha}, {}, m_Delay, m_Duration, m_Curve);
}

void Motion::OnDisabled() {
    mIsMoving = false;
    mNow = {};
    // The list holds plain pointers, so a disabled motion mustn't stay in it.
    std::erase(sMoved, this);
}

void Motion::Begin(
    const VisualOverride& from, const VisualOverride& to, float delay, float seconds, const Curve& curve) {
    // The start look applies at once, so it is also shown during the delay.
    mFrom = mNow = from;
    mTo = to;
    mWay = curve;
    mTime = -delay;
    mSeconds = seconds;
    mIsMoving = true;
    if (std::ranges::find(sMoved, this) == sMoved.end()) sMoved.push_back(this);
    MarkSeen();
}

void Motion::Enter(SceneObject& object, const VisualOverride& from) {
    const Ref<Motion> motion = New<Motion>();
    // `OnEnabled` reads these values, so they must be set before the object gets the component.
    motion->SetStart(from);
    object.Add(motion);
}

Motion* Motion::Of(SceneObject& object) {
    if (!sAreOn || !object.IsActiveInHierarchy()) return nullptr;
    auto* motion = object.Get<Motion>();
    if (!motion) {
        const Ref<Motion> made = New<Motion>();
        // Otherwise adding the component would play the entrance animation.
        made->m_Enters = false;
        object.Add(made);
        motion = made.Get();
    }
    return motion->IsRunning() ? motion : nullptr;
}

void Motion::Pulse(SceneObject& object) {
    constexpr VisualOverride LARGER{.Scale = 1.12f};
    constexpr float SECONDS = 0.7f;
    if (Motion* motion = Of(object)) motion->Begin(LARGER, {}, 0, SECONDS, Curve::Named("in-out"));
}

void Motion::Play(SceneObject& object, const VisualOverride& to, float seconds, const Curve& curve) {
    if (!object.Get<Motion>() && to == VisualOverride()) return;
    // Starting from `mNow` avoids a jump if another animation is still running.
    if (Motion* motion = Of(object)) motion->Begin(motion->mNow, to, 0, seconds, curve);
}

void Motion::OnFrame() {
    if (!mIsMoving) return;
    mTime += static_cast<float>(World::Current().FrameTime());
    const float part = mSeconds > 0 ? std::clamp(mTime / mSeconds, 0.0f, 1.0f) : 1;
    // The last step uses exactly 1 instead of the curve's value, so that `mNow` ends equal to
    // `mTo`.
    mNow = Between(mFrom, mTo, part < 1 ? mWay.Evaluate(part) : 1);
    MarkSeen();
    if (part < 1) return;
    mIsMoving = false;
    // A motion that ends in a changed look stays in the list, so that `LookOf` still finds it.
    if (mNow == VisualOverride()) std::erase(sMoved, this);
}

// Marks all panels that show a part of the object, so that they are drawn again.
void Motion::MarkSeen() const {
    if (const auto* widget = Object().GetInSubtree<Widget>(); widget && widget->GetPanel())
        widget->GetPanel()->MarkChanged();
    for (Panel* panel : Object().GetAllInSubtree<Panel>()) panel->MarkChanged();
}

Motion::Look Motion::LookOf(const SceneObject& object) {
    Look look;
    if (sMoved.empty()) return look;
    for (const SceneObject* at = &object; at; at = at->Parent()) {
        const auto found = std::ranges::find(sMoved, at, [](const Motion* motion) { return &motion->Object(); });
        if (found == sMoved.end()) continue;
        const VisualOverride& seen = (*found)->mNow;
        const auto* element = at->Get<InterfaceElement>();
        const Vector2 middle = element ? element->WorldRect().Center() : Vector2(at->Position());
        // Keeps the middle in place while scaling: with a middle at 100 and a scale of 1.12, the
        // shift is -12, and 112 - 12 is 100 again.
        const Vector2 moved = middle * (1 - seen.Scale)
            + seen.Offset * Vector2(at->WorldMatrix()[0][0], at->WorldMatrix()[1][1]);
        // Ancestors come later in this loop and are multiplied from the left, so they act on the
        // already moved child.
        look.Place = PlacementMatrix({moved, 0}, Quaternion(1, 0, 0, 0), {seen.Scale, seen.Scale, 1}) * look.Place;
        look.Alpha *= seen.Alpha;
        look.Light *= seen.Light;
        look.IsMoved = true;
    }
    return look;
}

// ---- Parts that fade away ----

namespace {

class FadingPicture : public Component {
public:
    float Seconds = 0, Left = 0;
private:
    void OnFrame() override {
        Left -= static_cast<float>(World::Current().FrameTime());
        if (Left <= 0) return Object().Destroy();
        const float part = 1 - Left / Seconds;
        // Fades slowly at first: halfway through, the alpha is still 0.75.
        for (Panel* panel : Object().GetAllInSubtree<Panel>()) panel->SetPictureAlpha(1 - part * part);
    }
};

}  // namespace

void FadeAway(SceneObject& object, float seconds) {
    if (!Motion::AreOn() || !object.IsActiveInHierarchy() || !object.Parent() || object.IsBeingDestroyed()) return;
    SceneObject* top = nullptr;
    for (Panel* panel : object.GetAllInSubtree<Panel>()) {
        // The first copy hangs below the object's parent, so it outlives the object. The others
        // hang below the first and vanish with it.
        SceneObject& left = *New<SceneObject>("Fading", top ? top : object.Parent());
        auto& shown = left.Add<Panel>();
        shown.SetLayer(panel->IsLayer());
        shown.SetDepth(panel->Depth());
        shown.TakeOverDrawing(*panel);
        if (!top) top = &left;
    }
    if (!top) return;
    top->SetIndex(object.Index() + 1);
    auto& fading = top->Add<FadingPicture>();
    fading.Seconds = fading.Left = seconds;
}

}  // namespace qd
