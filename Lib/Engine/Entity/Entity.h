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

// Something in a view that the player can see or touch, such as a ship or a planet. Entities form a tree, in which the
// first child of each is drawn in front. An entity reads its data from a container of the data tree. Event handlers may
// change the tree of entities. Main thread.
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

    std::string Id;
    Event<> OnSelect, OnDeselect;
    Event<std::string_view, const Value&> OnEntityEvent;  // the event's name and data

    Entity();
    ~Entity() override;
    virtual void Construct(Ref<const EntityParams> params);
    // Call this after the entity has been added to the tree. It also calls `Init` of all descendants.
    virtual void Init();
    virtual void InitVisual() {}
    void UpdateBindsAndDisplay() { Init(); }
    void Dispose() override;
    const Ref<const EntityParams>& Params() const { return mParams; }
    std::string TextForm() const override;

    // ---- Parents and children ----

    Entity* Parent() const { return mParent; }
    const std::vector<Ref<Entity>>& Children() const { return mChildren; }
    size_t NumChildren() const { return mChildren.size(); }
    using Comparison = int (*)(const Entity& a, const Entity& b);  // 1 if a comes before b, -1 if it comes after b
    static int CompareOrder(const Entity& a, const Entity& b);     // the lowest `Order` comes first
    int Order() const { return mOrder; }
    void SetOrder(int value) { mOrder = value; }

    // Adds the entity as the last child, which is drawn behind all others.
    Entity& AddChild(const Ref<Entity>& entity) { return AddChildAt(entity, mChildren.size()); }
    Entity& AddChildAt(const Ref<Entity>& entity, size_t index);  // also removes the entity from its old parent
    // Inserts the entity in front of the first child that comes after it according to `comparison`.
    void InsertChild(const Ref<Entity>& entity, Comparison comparison);
    void ReInsertChild(const Ref<Entity>& entity, Comparison comparison) { InsertChild(entity, comparison); }
    // Adds the entity as a child of the descendant with this `id`. Returns null if there is no such descendant.
    Entity* AddChildTo(const Ref<Entity>& entity, std::string_view id);
    void RemoveChild(Entity* entity);
    void RemoveAllChildren();  // also disposes them
    void Unlink() {
        if (mParent) mParent->RemoveChild(this);
    }
    void SetChildTop(Entity* entity);
    void Sort(Comparison comparison);
    void RefreshDepth(size_t startIndex);

    std::vector<Entity*> GetParents() const;  // begins with the nearest parent
    std::vector<Entity*> GetSelfAndParents() const;
    // whether `entity` is a parent of this one, or a parent's parent and so on
    bool IsDescendant(const Entity& entity) const;
    Layer* GetLayer() const;       // the nearest layer among the parents
    EntityManager* Owner() const;  // null if the entity isn't in the tree
    // Finds this entity or a descendant by its `Id`. "a.b" finds the first "b" among the descendants of the first "a".
    Entity* FindChild(std::string_view id);
    // for debugging: logs all descendants, and counts those without children
    int GetNumChildrenRecursive(int offset = 0) const;

    // ---- Position, relative to the parent ----

    const Vector2& Pos() const { return mPos; }
    // the position at which a camera looks while it follows the entity
    virtual Vector2 FollowedPos() const { return mPos; }
    virtual void SetPos(const Vector2& value);
    const Rect& Area() const { return mArea; }
    virtual void SetArea(const Rect& value);
    Vector2 AbsPos() const { return OwnPos() + ParentsPos(); }
    Rect AbsArea() const;
    void Centre();
    float Depth() const { return mDepth; }
    virtual void SetDepth(float value) { mDepth = value; }

    // ---- Finding entities at a point ----

    // The front entity at a point, which is relative to the parent: a descendant, or this entity.
    virtual Entity* FindAt(const Vector2& point);
    virtual Entity* FindThisAt(const Vector2& point);
    virtual Entity* FindThisIn(const Rect& rect);
    bool IsInsideArea(const Vector2& point) const { return mArea.Contains(point); }
    bool IsInsideRect(const Rect& rect) const;
    // Returns how much of a square around `point` lies on this entity, from 0 to 1. On both axes, the square reaches
    // from `start` to `end`, relative to `point`.
    virtual float FindThisCoverageAt(const Vector2& point, int start, int end);
    Vector2 FindAtLocalPosition{};  // where the entity was hit last, relative to the entity
    // Finds the front entity at a point of the screen, by the pixels of its picture or model. `Shown` is the point
    // relative to the layer's camera, and `Ground` its position in the game's world.
    struct PickQuery {
        Vector2 Shown, Ground;
        Entity* Front = nullptr;
        // how near `Front` is to the player: the index of its viewport, and its depth there
        std::pair<int, float> Place{};
    };
    virtual void Pick(PickQuery& query);
    // The area of the entity's picture, if it has one, relative to the layer's camera.
    virtual std::optional<Rect> PictureArea() const { return {}; }
    // Finds at most `num` entities whose area touches a square around `point`. The square is `distance` wide. Children
    // of entities that are found aren't tested.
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
    void Hide();
    void Show();
    virtual void Select();
    virtual void Deselect();
    void SendEntityEvent(std::string_view message, const Value& data = {}) { OnEntityEvent.Raise(message, data); }
    bool OnEnter() override;
    bool OnLeave() override;

    // ---- The entity's container in the data tree ----

    // The entity's part of its path in the data tree. "ship.3" continues the path of the parents; "/instances.ship.3"
    // is a path from the root.
    const std::string& ContextStr() const { return mContextStr; }
    void SetContextStr(std::string_view value);
    const std::string& FullContextStr() const;
    Context* CurrentContext() const;  // null if the container doesn't exist
    // A child of the entity's container; `lookup` is its key.
    Context* GetContext(std::string_view lookup) const;
    bool HasAudioProperty(std::string_view key, std::string_view value) const override;

    // ---- Drawing ----

    // Called in each frame with the entity's position in its layer, even if the entity is hidden.
    virtual void Render(const Vector2& /*position*/) {}
    virtual void GfxUpdate(const Vector2& offset);  // draws this entity, then all descendants

    // Remembers whether the class overrides the functions for drawing and for hit tests, as entities without them are
    // skipped to save time.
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
    // `AbsPos` is the sum of this position and the positions of the parents.
    virtual Vector2 OwnPos() const { return mPos; }
    // Called for points within the entity's area. Returns whether the point is on the entity itself.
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

    // These fields are read for every entity in each frame, so keep them close together in memory.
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
    // counts changes of the tree, after which a `PreparedPath` is out of date
    inline static uint32_t sTreeChanges = 1;
};

// A part of a view, with a camera that decides what is visible. Positions in a layer are in units of the game's world.
class Layer : public Entity {
public:
    enum class Draws { NO, YES };
    Layer() = default;
    explicit Layer(std::string_view name, Draws draws = Draws::NO);
    void RegisterForGfxUpdate();  // from now on, the layer is drawn in each frame
    void Init() override;
    void UpdateSize();  // makes the layer "dialog" as large as the screen
    Entity* FindAt(const Vector2& point) override;
    Entity* FindThisAt(const Vector2&) override { return nullptr; }
    void Pick(PickQuery& query) override;
    std::string TextForm() const override { return "LayerName: " + (Id.empty() ? "<noname>" : Id); }

    Camera* GetCamera() const;
    void SetCamera(Camera* value);
private:
    WeakRef<Camera> mCamera;
};

// Contains all layers of a view. Positions are in pixels of the screen. A touch hits the front entity whose picture has
// a visible pixel there, or else one whose area on the ground contains the point.
class ViewRoot : public Entity {
public:
    Entity* FindAt(const Vector2& screen) override;
};

// The top of the tree of entities, which gets all touches that hit no other entity. Positions are in pixels of the
// screen.
class Root : public Entity {
public:
    Entity* FindThisAt(const Vector2&) override { return this; }
};

}  // namespace qd
