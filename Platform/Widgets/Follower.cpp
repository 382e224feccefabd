#include "Platform/Widgets/Follower.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Panel.h"

namespace qd {

constexpr int MOST_ROUNDS = 10;                         // ends two that push each other for ever

Rect MapRect(const Rect& rect, const SceneObject& from, const SceneObject& to) {
    if (&from == &to) return rect;
    const Matrix4 way = inverse(to.WorldMatrix()) * from.WorldMatrix();
    Vector2 min(INFINITY), max(-INFINITY);
    for (const Vector2& corner : {rect.Min(), rect.Max(), Vector2(rect.x, rect.Max().y), Vector2(rect.Max().x, rect.y)}) {
        const Vector2 point(TransformPoint(way, Vector3(corner, 0)));
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    return Rect::Between(min, max);
}

static Rect Around(const std::optional<Rect>& all, const Rect& one) {
    return all ? Rect::Between(glm::min(all->Min(), one.Min()), glm::max(all->Max(), one.Max())) : one;
}
static void AddBounds(const SceneObject& object, const SceneObject& top, const SceneObject& space, std::optional<Rect>& bounds) {
    if (!object.IsActiveInHierarchy() || object.IsGoing()) return;
    if (const auto* panel = &object == &top ? nullptr : object.Get<Panel>(); panel && panel->IsClipping()) {
        bounds = Around(bounds, MapRect(panel->LocalRect(), object, space));
        return;
    }
    for (const Ref<Component>& component : object.Components())
        if (const auto* widget = dynamic_cast<const Widget*>(component.Get()); widget && widget->IsRunning())
            bounds = Around(bounds, MapRect(widget->LocalRect(), object, space));
    for (const Ref<SceneObject>& child : object.Children()) AddBounds(*child, top, space, bounds);
}
std::optional<Rect> BoundsOf(const SceneObject& object, const SceneObject& space) {
    Label::ProcessWaiting();
    std::optional<Rect> bounds;
    AddBounds(object, object, space, bounds);
    return bounds;
}
std::optional<Rect> BoundsBelow(const SceneObject& object) {
    Label::ProcessWaiting();
    std::optional<Rect> bounds;
    for (const Ref<SceneObject>& child : object.Children()) AddBounds(*child, object, object, bounds);
    return bounds;
}

// ---- Targets ----

void FollowedTarget::Set(SceneObject* object) {
    if (mObject.Get() == object) return;
    mObject = object;
    mArea = object ? object->Get<InterfaceArea>() : nullptr;
    mMoves = 0;
}
bool FollowedTarget::HasChanged() {
    if (!mObject) return false;
    const uint32_t moves = mObject->MoveCount();
    const Rect rect = mArea ? mArea->LocalRect() : Rect();
    const bool hasMoved = std::exchange(mMoves, moves) != moves;
    return !(std::exchange(mRect, rect) == rect) || hasMoved;
}
Rect FollowedTarget::In(const SceneObject& space) const { return MapRect(mArea ? mArea->LocalRect() : Rect(), *mObject, space); }

// ---- Followers ----

void Follower::Join() {
    if (std::ranges::find(sAll, this) == sAll.end()) sAll.push_back(this);
}
void Follower::Leave() { std::ranges::replace(sAll, this, nullptr); }

void Follower::UpdateAll() {
    std::erase(sAll, nullptr);
    for (int round = 0; round < MOST_ROUNDS; ++round) {
        Label::ProcessWaiting();
        bool isDone = !LayoutTable::RunWaiting();
        for (size_t i = 0; i < sAll.size(); ++i) {      // a handler may add some
            if (!sAll[i] || !sAll[i]->HasTargetChanged()) continue;
            sAll[i]->Follow();
            isDone = false;
        }
        if (isDone) return;
    }
}

}  // namespace qd
