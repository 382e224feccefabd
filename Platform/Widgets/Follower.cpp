#include "Platform/Widgets/Follower.h"
#include "Platform/Base/Console.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Panel.h"
#include <set>

namespace qd {

constexpr int MOST_ROUNDS = 20;  // a limit, since two followers could move each other for ever

static Rect Transformed(const Rect& rect, const Matrix4& way) {
    const Vector2 corners[] = {rect.Min(), rect.Max(), {rect.x, rect.Max().y}, {rect.Max().x, rect.y}};
    const bool isTurned = way[0][1] != 0 || way[1][0] != 0;  // without a rotation, two opposite corners are enough
    Vector2 min(INFINITY), max(-INFINITY);
    for (const Vector2& corner : std::span(corners).first(isTurned ? 4 : 2)) {
        const Vector2 point(TransformPoint(way, Vector3(corner, 0)));
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    return Rect::Between(min, max);
}

static Matrix4 MatrixFromChild(const SceneObject& child, const Matrix4& wayOfParent) {
    return PlacementMatrix(wayOfParent, child.LocalPosition(), child.LocalRotation(), child.LocalScale());
}

// Returns the matrix that converts one object's coordinates to another's. If one object contains the other, this also
// works while their ancestors have the scale 0, as when a dialog appears.
static Matrix4 MatrixBetween(const SceneObject& from, const SceneObject& to) {
    if (to.IsInSubtreeOf(from) && &from != &to) return inverse(MatrixBetween(to, from));
    if (!from.IsInSubtreeOf(to)) return inverse(to.WorldMatrix()) * from.WorldMatrix();
    return &from == &to ? Matrix4(1) : MatrixFromChild(from, MatrixBetween(*from.Parent(), to));
}

Rect MapRect(const Rect& rect, const SceneObject& from, const SceneObject& to) {
    return &from == &to ? rect : Transformed(rect, MatrixBetween(from, to));
}

struct BoundsFinder {
    BoundsFinder() { Label::ProcessWaiting(); }

    void Add(const Rect& local, const Matrix4& way) {
        const Rect rect = Transformed(local, way);
        Found = Found ? Rect::Between(glm::min(Found->Min(), rect.Min()), glm::max(Found->Max(), rect.Max())) : rect;
    }

    void AddTree(const SceneObject& object, const Matrix4& way, bool isTop) {
        if (!object.IsActiveInHierarchy() || object.IsBeingDestroyed()) return;
        const auto& components = object.Components();
        for (const Ref<Component>& component : components)
            if (const auto* panel = isTop ? nullptr : CastTo<Panel>(component.Get()); panel && panel->IsClipping())
                return Add(panel->LocalRect(), way);
        for (const Ref<Component>& component : components)
            if (const auto* widget = CastTo<Widget>(component.Get()); widget && widget->IsRunning())
                Add(widget->LocalRect(), way);
        for (const Ref<SceneObject>& child : object.Children()) AddTree(*child, MatrixFromChild(*child, way), false);
    }

    std::optional<Rect> Found = {};
};

std::optional<Rect> BoundsOf(const SceneObject& object, const SceneObject& space) {
    BoundsFinder finder;
    finder.AddTree(object, MatrixBetween(object, space), true);
    return finder.Found;
}

std::optional<Rect> ChildrenBounds(const SceneObject& object) {
    BoundsFinder finder;
    for (const Ref<SceneObject>& child : object.Children())
        finder.AddTree(*child, MatrixFromChild(*child, Matrix4(1)), false);
    return finder.Found;
}

// ---- Targets ----

bool FollowedTarget::Set(SceneObject* object) {
    if (mObject.Get() == object) return false;
    mObject = object;
    mElement = object ? object->Get<InterfaceElement>() : nullptr;
    mMoves = 0;
    return true;
}

bool FollowedTarget::HasChanged(const SceneObject* parent) {
    if (!mObject) return false;
    const uint32_t moves = mObject.Get() == parent ? 1 : mObject->MoveCount();
    const Rect rect = mElement ? mElement->LocalRect() : Rect();
    const bool hasMoved = std::exchange(mMoves, moves) != moves;
    return !(std::exchange(mRect, rect) == rect) || hasMoved;
}

Rect FollowedTarget::In(const SceneObject& space) const {
    return MapRect(mElement ? mElement->LocalRect() : Rect(), *mObject, space);
}

// ---- Followers ----

std::vector<Follower*> Follower::sAll;

void Follower::Join() {
    if (std::ranges::find(sAll, this) == sAll.end()) sAll.push_back(this);
}

void Follower::Leave() { std::ranges::replace(sAll, this, nullptr); }

const SceneObject* Follower::Placed() const {
    const auto* component = dynamic_cast<const Component*>(this);
    return component ? &component->Object() : nullptr;
}

void Follower::UpdateAll() {
    std::erase(sAll, nullptr);
    std::set<std::string> restless;
    for (int round = 0; round < MOST_ROUNDS; ++round) {
        Label::ProcessWaiting();
        LayoutTable::FindChanged();
        bool isDone = !LayoutTable::RunWaiting();
        for (size_t i = 0; i < sAll.size(); ++i) {  // the list may become longer during the loop
            if (!sAll[i] || !sAll[i]->HasTargetChanged()) continue;
            if (round == MOST_ROUNDS - 1)
                if (const SceneObject* placed = sAll[i]->Placed()) restless.insert(placed->Path());
            sAll[i]->Follow();
            isDone = false;
        }
        if (isDone) return;
    }
    static std::set<std::string> sTold;
    std::string names;
    for (const std::string& name : restless)
        if (sTold.insert(name).second) (names += names.empty() ? "" : ", ") += name;
    if (!names.empty()) Console::Warning("These parts of the interface push each other for ever: " + names);
}

}  // namespace qd
