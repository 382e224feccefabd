#pragma once
#include "Platform/Base/Value.h"
#include "Platform/Math/Vector.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct Copies;

enum class Inactive { SKIP, INCLUDE };
enum class Keep { WORLD_PLACE, LOCAL_PLACE };

// A named place in the scene with components and children, which it owns. Main thread.
// `New<SceneObject>("Holder", &parent)` puts one into the scene, which keeps it until it is destroyed; every `Ref` to
// it then tests false.
class SceneObject final : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    explicit SceneObject(std::string_view name, SceneObject* parent = nullptr);
    enum class Outside {};  // a template: no part of the scene, no hook ever runs
    SceneObject(Outside, std::string_view name);
    ~SceneObject() override;

    const std::string& Name() const { return mName; }
    void SetName(std::string_view name) { mName = name; }
    const std::string& Tag() const { return mTag; }
    void SetTag(std::string_view tag) { mTag = tag; }
    int Layer() const;  // 0 to 31; the parent's until it is set
    void SetLayer(int layer);
    std::string TextForm() const override { return mName; }

    bool IsActive() const { return mIsActive; }  // its own switch, whatever is above it
    bool IsActiveInHierarchy() const { return mIsActiveInHierarchy; }
    void SetActive(bool active);

    // ---- Hierarchy ----

    SceneObject* Parent() const { return mParent; }                              // null at the top of the scene
    const std::vector<Ref<SceneObject>>& Children() const { return mChildren; }  // copy it to move them in a loop
    void SetParent(SceneObject* parent, Keep keep = Keep::WORLD_PLACE);          // adds it as the last child
    size_t Index() const;                           // its place among its parent's children
    bool IsBefore(const SceneObject& other) const;  // order in the whole scene: parents first, then by their places
    void SetIndex(size_t index);
    bool IsInSubtreeOf(const SceneObject& other) const;   // also true for the same object
    SceneObject* FindChild(std::string_view path) const;  // by a path such as "Buttons/Close"
    // Calls `visit` with the object and then those below, depth first, until it returns true. Returns whether it did.
    // `visit` may change anything but the hierarchy.
    template <class F> bool VisitSubtree(Inactive inactive, F visit) const;
    std::string Path(char separator = '/') const;  // the names from the top of the scene down to this object

    // Copies the object and all below: described fields, references inside lead into the copy. "(Clone)" is added to
    // its name. Its hooks have run when this returns, except `OnFirstFrame`.
    SceneObject& Instantiate(SceneObject* parent = nullptr) const;
    SceneObject& Instantiate(const Vector3& position, const Quaternion& rotation, SceneObject* parent = nullptr) const;

    void Destroy();                 // at the end of the frame; the object stays whole until then
    void DestroyNow();              // tells every component on and below once, from the top down
    bool IsBeingDestroyed() const;  // it or one above was told to `Destroy`

    // Runs each `OnZelDestroy` on and below the object that hasn't run. Destroys nothing.
    void ZelDestroySubtree();

    // ---- Components: by class, base class or interface ----

    template <class T> T& Add() {
        auto component = New<T>();
        Add(component);
        return *component;
    }
    void Add(Ref<Component> component);  // runs its first hooks when the object is active
    const std::vector<Ref<Component>>& Components() const { return mComponents; }
    template <class T> T* Get() const;
    template <class T> T& GetOrAdd() {
        T* component = Get<T>();
        return component ? *component : Add<T>();
    }
    template <class T> std::vector<T*> GetAll() const;
    // Looks on the object itself first, then below it, depth first.
    template <class T> T* GetInSubtree(Inactive inactive = Inactive::SKIP) const;
    template <class T> std::vector<T*> GetAllInSubtree(Inactive inactive = Inactive::SKIP) const;
    template <class T> T* GetInAncestors() const;  // looks on the object itself first, then upwards

    // Runs the method on every component that has it; false when none does. `values` it doesn't take are left out.
    bool CallByName(std::string_view method, std::span<const Value> values = {});
    bool CallByName(std::string_view method, const Value& value) { return CallByName(method, std::span(&value, 1)); }

    // ---- Placement, relative to the parent or in the world ----

    const Vector3& LocalPosition() const { return mPosition; }
    const Quaternion& LocalRotation() const { return mRotation; }
    const Vector3& LocalScale() const { return mScale; }
    void SetLocalPosition(const Vector3& position);
    void SetLocalRotation(const Quaternion& rotation);
    void SetLocalScale(const Vector3& scale);
    Vector3 Position() const { return Vector3(WorldMatrix()[3]); }
    Quaternion Rotation() const;
    Vector3 Scale() const;  // without the distortion by parents that are both turned and stretched
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    Vector3 Right() const { return Rotation() * AXIS_X; }
    Vector3 Up() const { return Rotation() * AXIS_Y; }
    Vector3 Forward() const { return Rotation() * AXIS_Z; }
    const Matrix4& WorldMatrix() const;
    // Changes whenever the object or one above has moved.
    uint32_t MoveCount() const {
        WorldMatrix();
        return mMoveCount;
    }
    Vector3 ToWorld(const Vector3& point) const { return TransformPoint(WorldMatrix(), point); }
    Vector3 ToLocal(const Vector3& point) const;  // 0 along an axis whose scale is 0
    Vector3 DirectionToWorld(const Vector3& direction) const { return Rotation() * direction; }

private:
    friend class Component;
    friend class World;
    friend class TemplateReader;
    Ref<SceneObject> CopyObjects(Copies& copies) const;
    Ref<SceneObject> Copy(Copies& copies) const;
    Ref<SceneObject> Clone() const;
    std::vector<Ref<SceneObject>>& Siblings() const;
    void Join(SceneObject* parent);
    Ref<SceneObject> Leave();
    void UpdateActivity();
    void TellOfNewPlace() const;
    void GatherChanged(bool isParentActive);
    template <class G, class... R> static bool RunOnEach(G gather, R... run);
    void MarkMoved();
    void PlaceBelow(const SceneObject* parent, const Vector3& position, const Quaternion& rotation);
    void Unlink();

    std::string mName, mTag;
    SceneObject* mParent = nullptr;
    std::vector<Ref<SceneObject>> mChildren;
    std::vector<Ref<Component>> mComponents;
    Vector3 mPosition{0}, mScale{1};
    Quaternion mRotation{1, 0, 0, 0};
    mutable Matrix4 mWorldMatrix{1};
    mutable bool mIsMatrixStale = true;  // if true, those of all objects below are stale, too
    bool mIsActive = true;
    bool mIsActiveInHierarchy = false;
    bool mIsLinked = false;  // is listed by its parent or the scene; not so for the top of a template
    bool mIsDestroyRequested = false;
    bool mHasDestructionBegun = false;
    int8_t mLayer = -1;
    uint32_t mMoveCount = 1;
};

// Destroys the object at the end of the frame and empties the variable. A variable whose object is destroyed already
// stays as it is.
void SafeDispose(Ref<SceneObject>& held);
void SafeDispose(WeakRef<SceneObject>& held);
// The same for the object that a component belongs to.
template <template <class> class R, std::derived_from<Component> T> void SafeDisposeSceneObject(R<T>& component) {
    if (component) std::exchange(component, nullptr)->Object().Destroy();
}

// ---- How components are found ----

template <class T> T* SceneObject::Get() const {
    for (const Ref<Component>& component : mComponents)
        if (T* found = CastTo<T>(component.Get())) return found;
    return nullptr;
}
template <class T> std::vector<T*> SceneObject::GetAll() const {
    std::vector<T*> all;
    for (const Ref<Component>& component : mComponents)
        if (T* found = CastTo<T>(component.Get())) all.push_back(found);
    return all;
}
template <class F> bool SceneObject::VisitSubtree(Inactive inactive, F visit) const {
    if (inactive == Inactive::SKIP && !mIsActiveInHierarchy) return false;
    if (visit(const_cast<SceneObject&>(*this))) return true;
    for (const Ref<SceneObject>& child : mChildren)
        if (child->VisitSubtree(inactive, visit)) return true;
    return false;
}
template <class T> T* SceneObject::GetInSubtree(Inactive inactive) const {
    T* found = nullptr;
    VisitSubtree(inactive, [&](SceneObject& object) { return (found = object.Get<T>()) != nullptr; });
    return found;
}
template <class T> std::vector<T*> SceneObject::GetAllInSubtree(Inactive inactive) const {
    std::vector<T*> all;
    VisitSubtree(inactive, [&](SceneObject& object) {
        for (const Ref<Component>& component : object.mComponents)
            if (T* found = CastTo<T>(component.Get())) all.push_back(found);
        return false;
    });
    return all;
}
template <class T> T* SceneObject::GetInAncestors() const {
    for (const SceneObject* object = this; object; object = object->mParent)
        if (T* found = object->Get<T>()) return found;
    return nullptr;
}

}  // namespace qd
