#include "Platform/Scene/SceneObject.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"

namespace qd {

// ---- Hierarchy ----

SceneObject::SceneObject(Outside, std::string_view name) : mName(name) {}

SceneObject::SceneObject(std::string_view name, SceneObject* parent) : mName(name) {
    Join(parent);
    UpdateActivity();
}

SceneObject::~SceneObject() {
    for (const Ref<Component>& component : mComponents) component->mObject = nullptr;
    for (const Ref<SceneObject>& child : mChildren) child->mParent = nullptr;
}

std::vector<Ref<SceneObject>>& SceneObject::Siblings() const {
    return mParent ? mParent->mChildren : World::Current().mRoots;
}

void SceneObject::Join(SceneObject* parent) {
    if (parent && parent->GetObjectHeader()->IsDestroyed()) {
        Console::Problem("Scene: " + mName + " can't go below " + parent->mName + ", which is destroyed");
        parent = nullptr;
    }
    mParent = parent;
    mIsLinked = true;
    Siblings().push_back(this);
    MarkMoved();
}

Ref<SceneObject> SceneObject::Leave() {
    if (!mIsLinked) return this;
    auto& siblings = Siblings();
    const auto place = siblings.begin() + static_cast<ptrdiff_t>(Index());
    Ref<SceneObject> self = std::move(*place);
    siblings.erase(place);
    mParent = nullptr;
    mIsLinked = false;
    return self;
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
    if (mIsLinked && parent == mParent) return;
    if (GetObjectHeader()->IsDestroyed() || (parent && parent->IsInSubtreeOf(*this))) {
        Console::Problem("Scene: " + mName + " can't go below " + (parent ? parent->mName : "the scene"));
        return;
    }
    if (keep == Keep::WORLD_PLACE) {
        const Vector3 scale = Scale(), outer = parent ? parent->Scale() : Vector3(1);
        for (int axis = 0; axis < 3; ++axis)
            if (outer[axis] != 0) mScale[axis] = scale[axis] / outer[axis];
        PlaceBelow(parent, Position(), Rotation());
    }
    const Ref<SceneObject> self = Leave();
    Join(parent);
    UpdateActivity();
    CallOnPlaceInTreeChanged();
}

void SceneObject::CallOnPlaceInTreeChanged() const {
    const auto gather = [&](auto& all) {  // makes a list of all components first, since the calls may add others
        VisitSubtree(Inactive::SKIP, [&](SceneObject& object) {
            for (const Ref<Component>& component : object.mComponents) all.push_back(component.Get());
            return false;
        });
    };
    RunOnEach(gather, [](Component& component) {
        if (component.mIsRunning) component.OnPlaceInTreeChanged();
    });
}

size_t SceneObject::Index() const {
    const auto& siblings = Siblings();
    return static_cast<size_t>(
        std::ranges::find(siblings, GetObjectHeader(), &Ref<SceneObject>::Header) - siblings.begin());
}

void SceneObject::SetIndex(size_t index) {
    auto& siblings = Siblings();
    const auto from = siblings.begin() + static_cast<ptrdiff_t>(Index());
    const auto to = siblings.begin() + static_cast<ptrdiff_t>(std::min(index, siblings.size() - 1));
    if (from < to) std::rotate(from, from + 1, to + 1);
    else std::rotate(to, from, from + 1);
    CallOnPlaceInTreeChanged();
}

bool SceneObject::IsBefore(const SceneObject& other) const {
    const auto depth = [](const SceneObject* object) {
        int count = 0;
        while ((object = object->mParent)) ++count;
        return count;
    };
    int mine = depth(this), its = depth(&other);
    const SceneObject *a = this, *b = &other;
    for (; mine > its; --mine) a = a->mParent;
    for (; its > mine; --its) b = b->mParent;
    if (a == b) return a == this && b != &other;  // if one object contains the other, the outer one comes first
    while (a->mParent != b->mParent) {
        a = a->mParent;
        b = b->mParent;
    }
    return a->Index() < b->Index();
}

bool SceneObject::IsInSubtreeOf(const SceneObject& other) const {
    const SceneObject* object = this;
    while (object && object != &other) object = object->mParent;
    return object;
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
    const std::string_view name = path.substr(0, path.find('/'));
    for (const Ref<SceneObject>& child : mChildren) {
        if (child->mName != name) continue;
        if (name.size() == path.size()) return child.Get();
        if (SceneObject* found = child->FindChild(path.substr(name.size() + 1))) return found;
    }
    return nullptr;
}

std::string SceneObject::Path(char separator) const {
    return mParent ? mParent->Path(separator) + separator + mName : mName;
}

int SceneObject::Layer() const {
    const SceneObject* object = this;
    while (object->mLayer < 0 && object->mParent) object = object->mParent;
    return std::max<int>(object->mLayer, 0);
}

void SceneObject::SetLayer(int layer) { mLayer = static_cast<int8_t>(std::clamp(layer, 0, 31)); }

// ---- Activity ----

void SceneObject::SetActive(bool active) {
    if (mIsActive == active) return;
    mIsActive = active;
    // Nothing else changes when a part of a template is deactivated. `UpdateActivity` isn't called then, since it needs
    // a world, and there may be none yet.
    if (active || mIsActiveInHierarchy) UpdateActivity();
}

// Calls functions for all components that `gather` lists. Each function is called for all of them before the next
// function is called. Returns false if there are no components. The functions may destroy objects.
template <class G, class... R> bool SceneObject::RunOnEach(G gather, R... run) {
    auto& stack = World::Current().mChanging;
    const size_t begin = stack.size();
    gather(stack);
    const size_t end = stack.size();
    const auto runOnAll = [&](auto& one) {
        for (size_t i = begin; i < end; ++i) one(*stack[i]);
    };
    (runOnAll(run), ...);
    stack.resize(begin);
    return end > begin;
}

// Finds the objects in the subtree that have become active or inactive, and tells their components, parents first. A
// component may then activate or deactivate further objects. So `CreateIfActive` and `FollowActivity` check whether the
// object is active now.
void SceneObject::UpdateActivity() {
    if (!mParent && !mIsLinked) return;
    RunOnEach([&](auto&) { GatherChanged(!mParent || mParent->mIsActiveInHierarchy); },
        [](Component& component) { component.CreateIfActive(); },
        [](Component& component) { component.FollowActivity(); });
}

void SceneObject::GatherChanged(bool isParentActive) {
    const bool isActive = isParentActive && mIsActive && !mHasDestructionBegun;
    if (isActive == mIsActiveInHierarchy) return;
    mIsActiveInHierarchy = isActive;
    for (const Ref<Component>& component : mComponents) World::Current().mChanging.push_back(component.Get());
    for (const Ref<SceneObject>& child : mChildren) child->GatherChanged(isActive);
}

// ---- Components ----

void SceneObject::Add(Ref<Component> component) {
    component->mObject = this;
    mComponents.push_back(component);
    component->CreateIfActive();
    component->FollowActivity();
}

bool SceneObject::CallByName(std::string_view method, std::span<const Value> values) {
    bool isHeard = false;
    RunOnEach(
        [&](auto& all) {
            for (const Ref<Component>& component : mComponents) all.push_back(component.Get());
        },
        [&](Component& component) { isHeard |= component.CallByName(method, values); });
    return isHeard;
}

// ---- Copies ----

Ref<SceneObject> SceneObject::CopyObjects(Copies& copies) const {
    auto copy = New<SceneObject>(Outside(), mName);
    copies.emplace(this, copy);
    copy->mTag = mTag;
    copy->mLayer = mLayer;
    copy->mIsActive = mIsActive;
    copy->mPosition = mPosition;
    copy->mRotation = mRotation;
    copy->mScale = mScale;
    for (const Ref<Component>& component : mComponents) {
        const TypeInfo& type = component->GetTypeInfo();
        Ref<ZelObject> made = type.Make ? type.Make() : nullptr;
        const Component& original = *component;
        const ZelObject* copied = made.Get();
        if (!copied || typeid(*copied) != typeid(original)) {
            Console::Problem(
                "Scene: " + Path() + ": " + TypeName(typeid(original)) + " isn't described, so it can't be copied");
            continue;
        }
        copies.emplace(component.Get(), made);
        copy->Add(Ref<Component>(static_cast<Component*>(made.Get())));
    }
    for (const Ref<SceneObject>& child : mChildren) child->CopyObjects(copies)->Join(copy.Get());
    return copy;
}

Ref<SceneObject> SceneObject::Copy(Copies& copies) const {
    Ref<SceneObject> copy = CopyObjects(copies);
    for (const auto& [from, to] : copies) CopyFields(*to, *from, copies);
    return copy;
}

Ref<SceneObject> SceneObject::Clone() const {
    Copies copies;
    Ref<SceneObject> clone = Copy(copies);
    clone->mName += "(Clone)";
    return clone;
}

SceneObject& SceneObject::Instantiate(SceneObject* parent) const {
    const Ref<SceneObject> clone = Clone();
    clone->SetParent(parent, Keep::LOCAL_PLACE);
    return *clone;
}

SceneObject& SceneObject::Instantiate(const Vector3& position, const Quaternion& rotation, SceneObject* parent) const {
    const Ref<SceneObject> clone = Clone();
    clone->PlaceBelow(parent, position, rotation);
    clone->SetParent(parent, Keep::LOCAL_PLACE);
    return *clone;
}

// ---- Destruction ----

void SceneObject::Destroy() {
    mIsDestroyRequested = true;
    World::Current().mToDestroy.push_back(this);
}

bool SceneObject::IsBeingDestroyed() const { return mIsDestroyRequested || (mParent && mParent->IsBeingDestroyed()); }

void SafeDispose(Ref<SceneObject>& held) {
    if (held) std::exchange(held, nullptr)->Destroy();
}

void SafeDispose(WeakRef<SceneObject>& held) {
    if (held) std::exchange(held, nullptr)->Destroy();
}

void SceneObject::DestroyNow() {
    if (GetObjectHeader()->IsDestroyed()) return;
    // A component mustn't destroy its own object in `OnZelDestroy`. If it does, `CallOnZelDestroy` is called a second
    // time and reports the mistake.
    bool isWithinNotice = std::exchange(mHasDestructionBegun, true);
    UpdateActivity();
    const auto gather = [&](auto& untold) {
        for (Component* component : GetAllInSubtree<Component>(Inactive::INCLUDE))
            if (!component->mIsTold || (isWithinNotice && component->mIsBeingTold)) untold.push_back(component);
        isWithinNotice = false;
    };
    const auto tell = [&](Component& component) {
        // An earlier `OnZelDestroy` may have moved the component's object out of the subtree. Such an object isn't
        // destroyed.
        if (component.mObject->IsInSubtreeOf(*this)) component.CallOnZelDestroy();
    };
    while (RunOnEach(gather, tell)) {}             // repeated until `OnZelDestroy` adds no more components
    if (GetObjectHeader()->IsDestroyed()) return;  // a component may have destroyed this object already
    const Ref<SceneObject> self = Leave();
    Unlink();
}

void SceneObject::Unlink() {
    GetObjectHeader()->MarkDestroyed();
    for (const Ref<Component>& component : std::exchange(mComponents, {})) component->Unlink();
    for (const Ref<SceneObject>& child : std::exchange(mChildren, {})) {
        child->mParent = nullptr;
        child->mIsLinked = false;
        child->Unlink();
    }
}

void SceneObject::ZelDestroySubtree() {
    for (Component* component : GetAllInSubtree<Component>(Inactive::INCLUDE))
        if (!component->GetObjectHeader()->IsDestroyed()) component->SafeZelDestroy();
}

// ---- Placement ----

void SceneObject::MarkMoved() {
    if (mIsMatrixStale) return;
    mIsMatrixStale = true;
    ++mMoveCount;
    for (const Ref<SceneObject>& child : mChildren) child->MarkMoved();
}

const Matrix4& SceneObject::WorldMatrix() const {
    if (mIsMatrixStale) {
        mWorldMatrix = mParent ? PlacementMatrix(mParent->WorldMatrix(), mPosition, mRotation, mScale)
                               : PlacementMatrix(mPosition, mRotation, mScale);
        mIsMatrixStale = false;
    }
    return mWorldMatrix;
}

void SceneObject::SetLocalPosition(const Vector3& position) {
    if (mPosition == position) return;
    mPosition = position;
    MarkMoved();
}

void SceneObject::SetLocalRotation(const Quaternion& rotation) {
    if (mRotation == rotation) return;
    mRotation = rotation;
    MarkMoved();
}

void SceneObject::SetLocalScale(const Vector3& scale) {
    if (mScale == scale) return;
    mScale = scale;
    MarkMoved();
}

Quaternion SceneObject::Rotation() const { return mParent ? mParent->Rotation() * mRotation : mRotation; }

Vector3 SceneObject::Scale() const { return mParent ? mParent->Scale() * mScale : mScale; }

void SceneObject::PlaceBelow(const SceneObject* parent, const Vector3& position, const Quaternion& rotation) {
    mPosition = parent ? parent->ToLocal(position) : position;
    mRotation = parent ? inverse(parent->Rotation()) * rotation : rotation;
}

void SceneObject::SetPosition(const Vector3& position) {
    SetLocalPosition(mParent ? mParent->ToLocal(position) : position);
}

void SceneObject::SetRotation(const Quaternion& rotation) {
    SetLocalRotation(mParent ? inverse(mParent->Rotation()) * rotation : rotation);
}

Vector3 SceneObject::ToLocal(const Vector3& point) const {
    const Vector3 turned = inverse(mRotation) * ((mParent ? mParent->ToLocal(point) : point) - mPosition);
    Vector3 local(0);
    for (int axis = 0; axis < 3; ++axis)
        if (mScale[axis] != 0) local[axis] = turned[axis] / mScale[axis];
    return local;
}

}  // namespace qd
