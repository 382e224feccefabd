#pragma once
#include "Platform/Base/Value.h"
#include "Platform/Math/Vector.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct Copies;

enum class Inactive { SKIP, INCLUDE };
enum class Keep { WORLD_PLACE, LOCAL_PLACE };

// An object in the scene with a name, a place, components and children. It owns the last two. Main thread.
// `New<SceneObject>("Holder", &parent)` adds it to the scene, which keeps it until it is destroyed. After that, every
// `Ref` to it converts to false.
class SceneObject final : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    explicit SceneObject(std::string_view name, SceneObject* parent = nullptr);
    enum class Outside {};  // for a template, which isn't a part of the scene and whose hooks are never called
    SceneObject(Outside, std::string_view name);
    ~SceneObject() override;

    const std::string& Name() const { return mName; }
    void SetName(std::string_view name) { mName = name; }
    const std::string& Tag() const { return mTag; }
    void SetTag(std::string_view tag) { mTag = tag; }
    int Layer() const;  // from 0 to 31; the parent's layer until another one is set
    void SetLayer(int layer);
    std::string TextForm() const override { return mName; }

    bool IsActive() const { return mIsActive; }  // its own setting, whatever its ancestors have
    bool IsActiveInHierarchy() const { return mIsActiveInHierarchy; }
    void SetActive(bool active);

    // ---- Hierarchy ----

    SceneObject* Parent() const { return mParent; }  // null for the topmost objects of the scene
    // Make a copy of the list before a loop that moves children.
    const std::vector<Ref<SceneObject>>& Children() const { return mChildren; }
    void SetParent(SceneObject* parent, Keep keep = Keep::WORLD_PLACE);  // the object becomes the parent's last child
    size_t Index() const;                                                // its place among its parent's children
    // By the order in the whole scene: parents come before their children.
    bool IsBefore(const SceneObject& other) const;
    void SetIndex(size_t index);
    bool IsInSubtreeOf(const SceneObject& other) const;   // also true for the same object
    SceneObject* FindChild(std::string_view path) const;  // by a path such as "Buttons/Close"
    // Calls `visit` for this object and all below it, depth first, until `visit` returns true. Returns whether that has
    // happened. `visit` must not change the hierarchy.
    template <class F> bool VisitSubtree(Inactive inactive, F visit) const;
    std::string Path(char separator = '/') const;  // the names from the top of the scene down to this object

    // Copies the object and its whole subtree. Described fields are copied, and references within the subtree lead to
    // the copies. "(Clone)" is added to the name. When this returns, the copies' hooks have been called, except
    // `OnFirstFrame`.
    SceneObject& Instantiate(SceneObject* parent = nullptr) const;
    SceneObject& Instantiate(const Vector3& position, const Quaternion& rotation, SceneObject* parent = nullptr) const;

    void Destroy();                 // takes effect at the end of the frame; until then, the object stays complete
    void DestroyNow();              // tells each component in the subtree once, from the top down
    bool IsBeingDestroyed() const;  // whether `Destroy` was called for it or for an ancestor

    // Calls `OnZelDestroy` for all components in the subtree for which it wasn't called yet. It destroys nothing.
    void ZelDestroySubtree();

    // ---- Components: by class, base class or interface ----

    template <class T> T& Add() {
        auto component = New<T>();
        Add(component);
        return *component;
    }
    void Add(Ref<Component> component);  // calls the component's first hooks if the object is active
    const std::vector<Ref<Component>>& Components() const { return mComponents; }
    template <class T> T* Get() const;
    template <class T> T& GetOrAdd() {
        T* component = Get<T>();
        return component ? *component : Add<T>();
    }
    template <class T> std::vector<T*> GetAll() const;
    // These search the object itself first, then its subtree, depth first.
    template <class T> T* GetInSubtree(Inactive inactive = Inactive::SKIP) const;
    template <class T> std::vector<T*> GetAllInSubtree(Inactive inactive = Inactive::SKIP) const;
    template <class T> T* GetInAncestors() const;  // searches the object itself first, then its ancestors

    // Calls the method of every component that has it. Returns false if none has. `values` for which the method has no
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
    Vector3 Scale() const;  // without the distortion by ancestors that are both rotated and scaled unevenly
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    Vector3 Right() const { return Rotation() * AXIS_X; }
    Vector3 Up() const { return Rotation() * AXIS_Y; }
    Vector3 Forward() const { return Rotation() * AXIS_Z; }
    const Matrix4& WorldMatrix() const;
    // A number that changes whenever the object or an ancestor has moved.
    uint32_t MoveCount() const {
        WorldMatrix();
        return mMoveCount;
    }
    Vector3 ToWorld(const Vector3& point) const { return TransformPoint(WorldMatrix(), point); }
    Vector3 ToLocal(const Vector3& point) const;  // the result is 0 along an axis whose scale is 0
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
    mutable bool mIsMatrixStale = true;  // if true, the matrices of all objects in the subtree are outdated, too
    bool mIsActive = true;
    bool mIsActiveInHierarchy = false;
    bool mIsLinked = false;  // whether its parent or the scene lists it; false for the root of a template
    bool mIsDestroyRequested = false;
    bool mHasDestructionBegun = false;
    int8_t mLayer = -1;
    uint32_t mMoveCount = 1;
};

// Destroys the object at the end of the frame and clears the variable. If the object is destroyed already, the variable
// isn't changed.
void SafeDispose(Ref<SceneObject>& held);
void SafeDispose(WeakRef<SceneObject>& held);
// The same for the object to which a component belongs.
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
