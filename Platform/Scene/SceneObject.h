#pragma once
#include "Platform/Base/Value.h"
#include "Platform/Math/Vector.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct Copies;

enum class Inactive { SKIP, INCLUDE };
enum class Keep { WORLD_PLACE, LOCAL_PLACE };

// An object in the scene, with a name, a position, components and child objects. It owns its components and children.
// `New<SceneObject>("Holder", &parent)` adds an object to the scene, where it stays even if there is no `Ref` to it.
// After the object is destroyed, every `Ref` to it converts to false. Main thread only.
class SceneObject final : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    explicit SceneObject(std::string_view name, SceneObject* parent = nullptr);
    // For templates: the object isn't a part of the scene. Functions such as `OnCreated` and `OnFrame` are never called
    // for its components.
    enum class Outside {};
    SceneObject(Outside, std::string_view name);
    ~SceneObject() override;

    const std::string& Name() const { return mName; }
    void SetName(std::string_view name) { mName = name; }
    const std::string& Tag() const { return mTag; }
    void SetTag(std::string_view tag) { mTag = tag; }
    int Layer() const;  // from 0 to 31; by default the parent's layer
    void SetLayer(int layer);
    std::string TextForm() const override { return mName; }

    bool IsActive() const { return mIsActive; }  // the object's own setting; an inactive ancestor doesn't change it
    bool IsActiveInHierarchy() const { return mIsActiveInHierarchy; }
    void SetActive(bool active);

    // ---- Hierarchy ----

    SceneObject* Parent() const { return mParent; }  // null at the top of the scene
    // Copy this list before a loop that moves children, since the list changes then.
    const std::vector<Ref<SceneObject>>& Children() const { return mChildren; }
    void SetParent(SceneObject* parent, Keep keep = Keep::WORLD_PLACE);  // the object becomes the parent's last child
    size_t Index() const;
    // Whether this object comes first in a list of the whole scene, in which parents are before their children.
    bool IsBefore(const SceneObject& other) const;
    void SetIndex(size_t index);
    bool IsInSubtreeOf(const SceneObject& other) const;   // also true if `other` is this object
    SceneObject* FindChild(std::string_view path) const;  // `path` is a name, or several such as "Buttons/Close"
    // Calls `visit` for this object and for all objects below it, parents first. Stops when `visit` returns true, and
    // then returns true itself. `visit` mustn't change parents or children.
    template <class F> bool VisitSubtree(Inactive inactive, F visit) const;
    // the names of all ancestors from the top of the scene, and its own name
    std::string Path(char separator = '/') const;

    // Copies the object and everything below it, with all described fields. References to objects inside the subtree
    // lead to their copies. "(Clone)" is added to the name.
    SceneObject& Instantiate(SceneObject* parent = nullptr) const;
    SceneObject& Instantiate(const Vector3& position, const Quaternion& rotation, SceneObject* parent = nullptr) const;

    void Destroy();                 // takes effect at the end of the frame; until then, the object stays complete
    void DestroyNow();              // also calls `OnZelDestroy` of all components in the subtree, from the top down
    bool IsBeingDestroyed() const;  // whether `Destroy` was called for it or for an ancestor

    // Calls `OnZelDestroy` of all components in the subtree for which it wasn't called yet. Nothing is destroyed.
    void ZelDestroySubtree();

    // ---- Components: `T` can be a class, a base class or an interface ----

    template <class T> T& Add() {
        auto component = New<T>();
        Add(component);
        return *component;
    }
    void Add(Ref<Component> component);  // if the object is active, the component's first hooks are called at once
    const std::vector<Ref<Component>>& Components() const { return mComponents; }
    template <class T> T* Get() const;
    template <class T> T& GetOrAdd() {
        T* component = Get<T>();
        return component ? *component : Add<T>();
    }
    template <class T> std::vector<T*> GetAll() const;
    // These search the object itself, then all objects below it.
    template <class T> T* GetInSubtree(Inactive inactive = Inactive::SKIP) const;
    template <class T> std::vector<T*> GetAllInSubtree(Inactive inactive = Inactive::SKIP) const;
    template <class T> T* GetInAncestors() const;  // searches the object itself, then its ancestors

    // Calls a method of each component that has it. Returns false if none has it. Values for which the method has no
    // parameter are ignored.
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
    Vector3 Scale() const;  // not exact if an ancestor is both rotated and scaled unevenly
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    Vector3 Right() const { return Rotation() * AXIS_X; }
    Vector3 Up() const { return Rotation() * AXIS_Y; }
    Vector3 Forward() const { return Rotation() * AXIS_Z; }
    const Matrix4& WorldMatrix() const;
    // Returns a number that changes when the object or an ancestor moves.
    uint32_t MoveCount() const {
        WorldMatrix();
        return mMoveCount;
    }
    Vector3 ToWorld(const Vector3& point) const { return TransformPoint(WorldMatrix(), point); }
    Vector3 ToLocal(const Vector3& point) const;  // 0 along an axis on which the scale is 0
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
    void CallOnPlaceInTreeChanged() const;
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
    // whether the matrix is outdated; if it is, those of all objects below are outdated, too
    mutable bool mIsMatrixStale = true;
    bool mIsActive = true;
    bool mIsActiveInHierarchy = false;
    // whether the parent or the scene has this object in its list; false for the root of a template
    bool mIsLinked = false;
    bool mIsDestroyRequested = false;
    bool mHasDestructionBegun = false;
    int8_t mLayer = -1;
    uint32_t mMoveCount = 1;
};

// Destroys the object at the end of the frame and clears the variable. If the object is destroyed already, the variable
// isn't changed.
void SafeDispose(Ref<SceneObject>& held);
void SafeDispose(WeakRef<SceneObject>& held);
// Destroys the component's object, and clears the variable.
template <template <class> class R, std::derived_from<Component> T> void SafeDisposeSceneObject(R<T>& component) {
    if (component) std::exchange(component, nullptr)->Object().Destroy();
}

// ---- Templates that find components ----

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
