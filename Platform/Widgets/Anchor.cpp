/*
 * Keeps objects placed or sized by other objects or by the whole screen. `HasTargetChanged` stores
 * the current targets and reports whether something moved; `Follow` reads the stored targets and
 * writes the new place or size. So `HasTargetChanged` has to run before `Follow`, and `UpdateNow`
 * and `UpdateAnchors` call it even though they ignore its result. Targets are measured in the
 * coordinates of the object's parent.
 */
#include "Platform/Widgets/Anchor.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/InterfaceElement.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

DESCRIBE_RECORD(ContainerFollower)
DESCRIBE(Anchor)
DESCRIBE(Stretch)

// While the parent's scale is 0, positions and sizes aren't finite. The object then stays as it is.
static bool IsFinite(const Vector2& place) { return std::isfinite(place.x) && std::isfinite(place.y); }

// ---- Followers of a container ----

bool ContainerFollower::HasTargetChanged() {
    const InterfaceRoot* root = m_Container ? nullptr : InterfaceRoot::Of(Object());
    SceneObject *container = root ? &root->Object() : m_Container.Get(), *parent = Object().Parent();
    mTarget.Set(container);
    // If the container isn't the parent, its place in the parent's coordinates also changes when
    // the parent moves, so the parent is watched too.
    mParent.Set(container == parent ? nullptr : parent);
    // Asked before the `||`, which would skip it whenever the target has changed.
    const bool hasMoved = mParent.HasChanged(nullptr);
    return mTarget.HasChanged(parent) || hasMoved;
}

Rect ContainerFollower::Target() const { return mTarget.In(*Object().Parent()); }

void ContainerFollower::UpdateNow() {
    HasTargetChanged();
    if (m_Container || InterfaceRoot::Of(Object())) Follow();
}

void ContainerFollower::OnEnabled() {
    Join();
    UpdateNow();
}

void Anchor::Follow() {
    const Rect target = Target();
    const int side = static_cast<int>(m_Side);  // `AnchorSide` lists its values row by row, beginning at the top left
    // Column and row become shares of the size, with y pointing up: `RIGHT` is 5, so column 2
    // gives x = 1 and row 1 gives y = 0.5.
    const Vector2 part(static_cast<float>(side % 3) / 2, 1 - static_cast<float>(side / 3) / 2);
    const Vector2 place = target.Min() + (part + m_Relative) * target.Size() + m_Offset;
    if (IsFinite(place)) Object().SetLocalPosition({place, Object().LocalPosition().z});
}

void Stretch::Follow() {
    auto* element = Object().Get<InterfaceElement>();
    if (!element) return;
    Vector2 size = Target().Size();
    // The inset goes off at both ends before the share applies: width 1000, inset 20 and share 0.5
    // give 480.
    if (IsScreen()) size -= InterfaceRoot::Of(Object())->SafeInset() * 2.0f;
    size *= m_Relative;
    const Vector2 old = element->LocalRect().Size();
    if (IsFinite(size)) element->Resize({m_Relative.x > 0 ? size.x : old.x, m_Relative.y > 0 ? size.y : old.y});
}

// ---- The sides of a widget or panel ----

class SideFollower : Follower {
public:
    explicit SideFollower(InterfaceElement& element) : mElement(element) { Join(); }

    bool HasTargetChanged() override {
        const SideAnchors& sides = mElement.Anchors();
        SceneObject *parent = mElement.Object().Parent(), *farTarget = nullptr, *asked = nullptr;
        bool hasChanged = false;
        // This order must match the indices that `Follow` passes to `place`: 0 for the pair left
        // and right, 2 for bottom and top.
        for (size_t i = 0; const SideAnchor* side : {&sides.Left, &sides.Right, &sides.Bottom, &sides.Top}) {
            SceneObject* target = side->Target.Get();
            if (target && target != parent) farTarget = target;
            hasChanged |= mTargets[i].Set(target);
            // If the previous side has the same target, that target has already been checked.
            if (target && std::exchange(asked, target) != target) hasChanged |= mTargets[i].HasChanged(parent);
            ++i;
        }
        mParent.Set(farTarget ? parent : nullptr);
        return mParent.HasChanged(nullptr) || hasChanged;
    }

    void Follow() override {
        const SideAnchors& sides = mElement.Anchors();
        SceneObject& object = mElement.Object();
        if (!object.Parent()) return;
        // One tied side moves the rectangle and keeps its length; two tied sides also set the
        // length. For a target from 0 to 200, a left side 10 inside and a right side 10 inside
        // give start 10 and length 180. With the right side alone and a length of 50, the start is
        // 140.
        const auto place = [&](int axis, const SideAnchor& from, const SideAnchor& to, size_t first, float& start,
                               float& length) {
            const auto at = [&](const SideAnchor& side, size_t index) {
                const Rect target = mTargets[index].In(*object.Parent());
                return target.Min()[axis] + target.Size()[axis] * side.Relative + static_cast<float>(side.Absolute);
            };
            if (from.Target) start = at(from, first);
            if (to.Target) (from.Target ? length : start) = at(to, first + 1) - (from.Target ? start : length);
        };
        const Vector2 origin(object.LocalPosition());
        const Rect own = mElement.LocalRect(), old{own.x + origin.x, own.y + origin.y, own.width, own.height};
        Rect rect = old;
        place(0, sides.Left, sides.Right, 0, rect.x, rect.width);
        place(1, sides.Bottom, sides.Top, 2, rect.y, rect.height);
        if (rect == old || !IsFinite(rect.Min()) || !IsFinite(rect.Size())) return;
        auto* widget = dynamic_cast<Widget*>(&mElement);
        // A plain element's object stays where it is, and only its rectangle changes. A widget's
        // object has to move to the pivot: a rectangle from x = 10 with width 180 and pivot 0.5
        // puts it at x = 100.
        if (!widget) return mElement.SetLocalRect({rect.x - origin.x, rect.y - origin.y, rect.width, rect.height});
        widget->Resize(rect.Size());
        object.SetLocalPosition({rect.Min() + widget->Pivot() * rect.Size(), object.LocalPosition().z});
    }

    const SceneObject* Placed() const override { return &mElement.Object(); }
private:
    // Stays valid because the element owns this follower through `mFollower`.
    InterfaceElement& mElement;
    FollowedTarget mTargets[4];  // for the left, right, bottom and top side
    // The parent, while a side is tied to some other object; else null. When the parent moves, that object's place in
    // the parent's coordinates changes.
    FollowedTarget mParent;
};

void InterfaceElement::UpdateAnchors() {
    if (!m_Anchors.AreSet() || !IsRunning()) return mFollower.reset();
    if (!mFollower) mFollower = std::make_unique<SideFollower>(*this);
    mFollower->HasTargetChanged();
    mFollower->Follow();
}

// Both are defined here because destroying `mFollower` needs the complete `SideFollower`, which is
// defined in this file.
InterfaceElement::InterfaceElement() = default;
InterfaceElement::~InterfaceElement() = default;

}  // namespace qd
