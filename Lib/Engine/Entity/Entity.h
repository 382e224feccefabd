#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Audio/IAudioPropertyProvider.h"
#include "Lib/Engine/Event/IEvent.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"
#include "Platform/Base/Value.h"
#include "Platform/Math/Shapes.h"
#include <optional>

namespace qd {

class Camera;
class Context;
class EntityManager;
class Layer;

// Something that the player sees or touches: a ship, a planet, a module. Entities form a tree. Each has its place in
// its parent, reads its state from a container of the data tree, and takes input while the pointer is on it. The first
// child is on top. Any handler may change the tree. Main thread.
class Entity : public Disposable, public IEvent, public IKeyboardEvent, public IAudioPropertyProvider {
public:
    enum Option : int {
        None = 0,
        Sticky = 1,
        Draggable = 2,
        Droppable = 4,
        Disabled = 8,
        Focus = 16,
        KeyFocus = 32,
        NoEvents = 64,
        DoubleClickable = 128,
        MouseMove = 256,
        SoftDisabled = 32768,
        Hidden = 65536,
        VisualInit = 131072,
        PrevVisibleState = 262144,
        DepthDirty = 524288,
        Pressed = 1048576,
        Selected = 2097152,
        Default = PrevVisibleState | DepthDirty,
    };
    static constexpr float DepthMultiplier = 0.01f;

    std::string Id;  // the entity's name in the tree
    Event<> OnSelect, OnDeselect;
    Event<std::string_view, const Value&> OnEntityEvent;  // the event's name and its data

    Entity();
    ~Entity() override;
    virtual void Construct(Ref<const EntityParams> params);
    // call it once the entity has its place in the tree; it also calls `Init` of all entities below
    virtual void Init();
    virtual void InitVisual() {}
    void UpdateBindsAndDisplay() { Init(); }
    void Dispose() override;
    const Ref<const EntityParams>& Params() const { return mParams; }
    std::string TextForm() const override;

    // ---- The tree ----

    Entity* Parent() const { return mParent; }
    const std::vector<Ref<Entity>>& Children() const { return mChildren; }
    size_t NumChildren() const { return mChildren.size(); }
    using Comparison = int (*)(const Entity& a, const Entity& b);  // 1 when a comes before b, -1 when after
    static int CompareOrder(const Entity& a, const Entity& b);     // sorts by ascending `Order`
    int Order() const { return mOrder; }
    void SetOrder(int value) { mOrder = value; }

    // Adds the entity as the last child, which is behind all others.
    Entity& AddChild(const Ref<Entity>& entity) { return AddChildAt(entity, mChildren.size()); }
    Entity& AddChildAt(const Ref<Entity>& entity, size_t index);  // removes it from its old parent
    // inserts the entity in front of the first child that `comparison` puts after it
    void InsertChild(const Ref<Entity>& entity, Comparison comparison);
    void ReInsertChild(const Ref<Entity>& entity, Comparison comparison) { InsertChild(entity, comparison); }
    // adds the entity below the one with the name `id`; null when there is none
    Entity* AddChildTo(const Ref<Entity>& entity, std::string_view id);
    void RemoveChild(Entity* entity);
    void RemoveAllChildren();  // also disposes them
    void Unlink() {
        if (mParent) mParent->RemoveChild(this);
    }
    void SetChildTop(Entity* entity);
    void Sort(Comparison comparison);
    void RefreshDepth(size_t startIndex);

    std::vector<Entity*> GetParents() const;  // the nearest parent comes first
    std::vector<Entity*> GetSelfAndParents() const;
    bool IsDescendant(const Entity& entity) const;  // whether this is anywhere below `entity`
    Layer* GetLayer() const;                        // the nearest above
    EntityManager* Owner() const;                   // null outside of the tree
    // Finds this entity or one below it, at any depth. "a.b" finds a "b" at any depth below the first "a".
    Entity* FindChild(std::string_view id);
    int GetNumChildrenRecursive(int offset = 0) const;  // logs all below and counts the leaves

    // ---- Place, in units of its parent ----

    const Vector2& Pos() const { return mPos; }
    // the position at which a camera looks that follows the entity
    virtual Vector2 FollowedPos() const { return mPos; }
    virtual void SetPos(const Vector2& value);
    const Rect& Area() const { return mArea; }
    virtual void SetArea(const Rect& value);
    Vector2 AbsPos() const { return OwnPos() + ParentsPos(); }
    Rect AbsArea() const;
    void Centre();  // moves the entity to the middle of its parent
    float Depth() const { return mDepth; }
    virtual void SetDepth(float value) { mDepth = value; }

    // ---- Hits ----

    // the topmost entity at a point, given in the parent's space: one of those below, or this one
    virtual Entity* FindAt(const Vector2& point);
    virtual Entity* FindThisAt(const Vector2& point);
    virtual Entity* FindThisIn(const Rect& rect);
    bool IsInsideArea(const Vector2& point) const { return mArea.Contains(point); }
    bool IsInsideRect(const Rect& rect) const;
    // How much of a square around `point` hits this entity, from 0 to 1. On both axes, the square reaches from `start`
    // to `end`.
    virtual float FindThisCoverageAt(const Vector2& point, int start, int end);
    Vector2 FindAtLocalPosition{};  // the place at which the entity was hit last
    // A search for the frontmost entity whose picture or model is visible at a point. `Shown` is the point as the
    // layer's camera sees it, `Ground` the position in the game that is at this point.
    struct PickQuery {
        Vector2 Shown, Ground;
        Entity* Front = nullptr;
        std::pair<int, float> Place{};  // the viewport of `Front`, then its depth there
    };
    virtual void Pick(PickQuery& query);
    // The area of its picture, as the camera of its layer sees it. Empty without a picture.
    virtual std::optional<Rect> PictureArea() const { return {}; }
    // Entities whose area touches a square around the point, at most `num`. Children of found entities aren't searched.
    using Test = std::function<bool(const Entity& entity)>;
    std::vector<Entity*> FindAllInArea(const Vector2& point, float distance, const Test& test, int num);
    template <class T> std::vector<T*> FindAllInArea(const Vector2& point, float distance, int num) {
        std::vector<T*> found;
        for (Entity* entity : FindAllInArea(point, distance, IsA<T>, num)) found.push_back(static_cast<T*>(entity));
        return found;
    }
    template <class T> static bool IsA(const Entity& entity) {
        if constexpr (std::same_as<T, Entity>) return true;
        else return dynamic_cast<const T*>(&entity) != nullptr;
    }

    // ---- State ----

    int Options() const { return mOptions; }
    void SetOption(int bits) { mOptions |= bits; }
    void ClearOption(int bits) { mOptions &= ~bits; }
    bool HasOption(int bits) const { return mOptions & bits; }
    bool IsDisabled() const { return HasOption(Disabled | SoftDisabled); }
    bool HasEvents() const { return !HasOption(Hidden | NoEvents); }
    bool IsHidden() const { return HasOption(Hidden); }
    bool IsSelected() const { return HasOption(Selected); }
    bool HasFocus() const { return HasOption(Focus); }
    void Hide();  // also hides everything below it
    void Show();
    virtual void Select();
    virtual void Deselect();
    void SendEntityEvent(std::string_view message, const Value& data = {}) { OnEntityEvent.Raise(message, data); }
    bool OnEnter() override;
    bool OnLeave() override;

    // ---- Its container in the data tree ----

    // Its part of the path: "ship.3" is added to the path of the parents, "/instances.ship.3" starts at the root.
    const std::string& ContextStr() const { return mContextStr; }
    void SetContextStr(std::string_view value);
    const std::string& FullContextStr() const;
    Context* CurrentContext() const;  // null while there is none
    // the container at `lookup`, a single key below the entity's own
    Context* GetContext(std::string_view lookup) const;
    bool HasAudioProperty(std::string_view key, std::string_view value) const override;

    // ---- Drawing ----

    // Called in each frame with the entity's position in its layer, even while the entity is hidden.
    virtual void Render(const Vector2& /*position*/) {}
    virtual void GfxUpdate(const Vector2& offset);  // draws this entity, then all below it

    // Notes whether the class overrides drawing or hit tests. Entities of other classes are skipped, which saves time.
    template <class T> void MadeAs() {
        mIsDrawn = !requires {
            requires std::same_as<decltype(&T::Render), void (Entity::*)(const Vector2&)>;
            requires std::same_as<decltype(&T::GfxUpdate), void (Entity::*)(const Vector2&)>;
        };
        mIsSeen = !requires { requires std::same_as<decltype(&T::Pick), void (Entity::*)(PickQuery&)>; };
        mHitsWithinArea = requires {
            requires std::same_as<decltype(&T::FindAt), Entity* (Entity::*)(const Vector2&)>;
            requires std::same_as<decltype(&T::FindThisAt), Entity* (Entity::*)(const Vector2&)>;
        };
    }

protected:
    virtual Vector2 OwnPos() const { return mPos; }  // the place with which `AbsPos` begins
    // whether a point within its area really hits the entity
    virtual bool IsMaskHit(const Vector2& /*point*/) const { return true; }
    Vector2 ParentsPos() const;

private:
    struct PreparedPath;
    static constexpr Logger log = Log::GetLoggerForClass<Entity>();
    Ref<Entity> TakeOut(const Entity* entity);
    Entity* FindInSubtree(std::string_view id) const;
    void CollectInArea(const Vector2& point, float distance, const Test& test, int& left, std::vector<Entity*>& found);
    const PreparedPath& Path() const;
    std::string JoinContextStr() const;

    // These are read for every entity in each frame, so they are close together in memory.
    int mOptions = Default;
    bool mIsDrawn = true, mIsSeen = true;
    bool mHitsWithinArea = false;
protected:
    Vector2 mPos{};
    Rect mArea;
private:
    std::vector<Ref<Entity>> mChildren;
    Entity* mParent = nullptr;
    float mDepth = 0;
    int mOrder = 0;
    Ref<const EntityParams> mParams;
    std::string mContextStr;
    mutable std::unique_ptr<PreparedPath> mPath;
    // grows with each change of the tree; paths that were joined before are then joined anew
    inline static uint32_t sTreeChanges = 1;
};

// A part of a view. Its entities have positions in units of the game; its camera decides where these are on the screen.
// The layer itself can't be hit.
class Layer : public Entity {
public:
    enum class Draws { NO, YES };
    Layer() = default;
    explicit Layer(std::string_view name, Draws draws = Draws::NO);
    void RegisterForGfxUpdate();  // drawn each frame from now on
    void Init() override;
    void UpdateSize();  // gives the layer "dialog" the size of the screen
    Entity* FindAt(const Vector2& point) override;
    Entity* FindThisAt(const Vector2&) override { return nullptr; }
    void Pick(PickQuery& query) override;
    std::string TextForm() const override { return "LayerName: " + (Id.empty() ? "<noname>" : Id); }

    Camera* GetCamera() const;
    void SetCamera(Camera* value);
private:
    WeakRef<Camera> mCamera;
};

// All layers of a view, in pixels of the screen. A touch hits what the player sees at this point: first pictures by
// their shape, from front to back, then the ground area of an entity.
class ViewRoot : public Entity {
public:
    Entity* FindAt(const Vector2& screen) override;
};

// The top of the tree, in pixels of the screen. It is hit where no other entity is.
class Root : public Entity {
public:
    Entity* FindThisAt(const Vector2&) override { return this; }
};

}  // namespace qd
