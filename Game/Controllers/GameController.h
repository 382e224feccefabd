#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Platform/Math/Shapes.h"
#include <map>
#include <optional>
#include <unordered_map>

namespace qd {

// A new object, as described by a line from the server.
struct NewObject {
    std::string_view Id, Type;   // the type's definition is "objects.TYPE"
    std::string_view Kind = {};  // empty: the "tag" in the type's definition, or the type if it has no tag
    std::optional<int> GridRotation = {};
    bool IsPlacement = false;  // the server has announced the object, and will confirm it later
};

// All objects of one base, map, battle or alliance. Subclasses call this a scope. A scope creates a controller for each
// object, and the object's kind decides the controller's class. It finds objects by their ids, passes lines from the
// server on to them, and removes them once they are disposed. `Docs/WriteAController.md` explains how to write a new
// scope. Main thread; any callback may dispose objects or the scope.
class GameController : public Disposable {
    using Text = std::string_view;
    template <class T> static constexpr bool IS_OBJECT = std::derived_from<T, ObjectController>;
public:
    explicit GameController(std::string_view instancePath) : mInstancePath(instancePath) { RefreshInstancesContext(); }
    virtual std::string_view ControllerTypeName() const = 0;
    virtual int MapId() const { return mMapId; }

    // The path in the data tree below which the objects have their nodes, such as "instances.base".
    const std::string& InstancePath() const { return mInstancePath; }
    Context* CurrentContext() const { return mInstancesContext.Get(); }
    // Call it after the data tree was replaced.
    void RefreshInstancesContext() { mInstancesContext = Context::Root().Get(mInstancePath); }

    // ---- Lines from the server ----

    // Handles the lines that the server sends in all scopes:
    // - "t,ID,TYPE" for a new object, "n,ID,TYPE" for an announced one, and "d,ID" for an object that was removed
    // - "s,ID;ID,NAME,VALUE" for values that are texts, and "i", "f", "b", "l" and "s64" for values of other types
    //
    // A value can also belong to a definition. Then the line has the name of the definition's type in place of an
    // object's id. A scope can have lines of its own, which it handles first:
    //     bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || GameController::Dispatch(line); }
    //
    // Returns false if another object may have to handle the line. Throws `BadLine` if the line can't be read, or an
    // exception of the data tree if the value has the wrong type.
    virtual bool Dispatch(Tokens line) { return LINES.Dispatch(*this, line); }
    void DispatchText(Text lines);  // handles several lines; an unreadable line doesn't affect the others

    // ---- The class for each kind of object ----

    enum class Instances { MANY, ONE };  // `ONE`: a new object replaces the old one of its class
    template <class T> void Register(std::string_view kind, Instances instances = Instances::MANY) {
        mKinds.insert_or_assign(std::string(kind), Creator::Of<T>(instances));
    }
    template <class T> void RegisterMultiple(std::span<const std::string_view> kinds) {
        for (const std::string_view kind : kinds) Register<T>(kind);
    }
    // uses the class `T` wherever `Old` was registered; not for kinds with `Instances::ONE`
    template <class Old, class T> void RegisterOverride() {
        for (auto& [kind, creator] : mKinds)
            if (creator == Creator::Of<Old>(Instances::MANY)) creator = Creator::Of<T>(Instances::MANY);
    }
    template <class T> void SetDefaultType() { mDefaultKind = Creator::Of<T>(Instances::MANY); }

    // ---- Objects ----

    // Creates an object with its node and its place on the grid, and calls its `Init`. An older object with this id is
    // disposed. Returns null if there is no new object: the line only confirms an announced object, the kind is
    // unknown, or an event handler has already disposed the object. Throws `BadLine` if the id or type can't be a name
    // in the data tree.
    ObjectController* CreateInstance(const NewObject& line);
    virtual void AddInstance(const NewObject& line) { CreateInstance(line); }
    // Removes the object and its node. Also removes nodes that have no controller.
    virtual void RemoveInstance(Text id);
    // Both return false if there is no such object, or if it doesn't handle the line.
    bool DispatchToObject(std::string_view id, Tokens line);
    bool DispatchEventToObject(std::string_view id, Tokens line);
    // Tells the object about a value from the server, which is already in the data tree.
    void SetObjectProperty(std::string_view id, std::string_view name, const Value& value);
    virtual void Clear();  // removes all objects without raising `OnObjectRemoved`; the scope can still be used
    void Dispose() override;

    // Finds an object by its id, but never a disposed one. `AllObjects` can also contain disposed objects while the
    // scope removes its objects.
    template <class T = ObjectController> T* FindObj(std::string_view id) const {
        const auto found = mObjects.find(id);
        return found == mObjects.end() ? nullptr : FoundAs<T>(found->second);
    }
    // Returns the first object for which `fits` returns true. The oldest object comes first.
    template <class T, class Fits>
        requires std::predicate<Fits, T&>
    T* FindObj(const Fits& fits) const {
        for (size_t i = 0; i < mAllObjects.size(); ++i)
            if (auto* object = FoundAs<T>(mAllObjects[i]); object && fits(*object)) return object;
        return nullptr;
    }
    template <class T> T* FindFirstObj() const {
        return FindObj<T>([](T&) { return true; });
    }
    // Returns a copy of the list, so objects may be created or disposed while the caller uses it. Disposed objects in
    // it must be skipped.
    template <class T> std::vector<Ref<T>> FindAllObjectsOf() const {
        std::vector<Ref<T>> found;
        for (const auto& object : mAllObjects)
            if (auto* typed = FoundAs<T>(object)) found.emplace_back(typed);
        return found;
    }
    const std::vector<Ref<ObjectController>>& AllObjects() const { return mAllObjects; }

    // The limits of the area in which objects can be, once the server has sent them.
    const Rect& Bounds() const { return mBounds; }
    bool BoundsSet() const { return mBoundsSet; }
    void SetBounds(const Rect& bounds) {
        mBounds = bounds;
        mBoundsSet = true;
    }

    Event<> OnDisposed;  // raised before the objects are disposed
    Event<ObjectController&> OnObjectRemoved;

protected:
    virtual void OnObjectDisposing(ObjectController& object);
    // Removes a disposed or replaced object from all lists.
    virtual void Forget(ObjectController& object);
    // Throws `BadLine` for a name that can't be used in the data tree.
    static void CheckName(Text name);
    // Called when the server has changed a value of the definition "objects.TYPE".
    virtual void OnDefinitionSet(Text /*type*/, Text /*name*/) {}
    int mMapId = -1;
private:
    struct Creator {
        template <class T> static Creator Of(Instances instances) {
            static_assert(IS_OBJECT<T>, "a kind needs an ObjectController");
            return {&typeid(T), [] { return Ref<ObjectController>(New<T>()); }, instances};
        }
        bool operator==(const Creator& other) const { return *Type == *other.Type && Has == other.Has; }
        const std::type_info* Type = nullptr;
        Ref<ObjectController> (*Make)() = nullptr;
        Instances Has = Instances::MANY;
    };
    static constexpr Logger log = Log::GetLoggerForClass<GameController>();
    static const LineTable<GameController> LINES;
    template <class T> static T* FoundAs(const Ref<ObjectController>& held) {
        return held->IsDisposed() ? nullptr : dynamic_cast<T*>(held.Get());
    }
    void ResponseOnInstanceCreated(Text id, Text type, std::optional<int> gridRotation);
    void ResponseOnInstanceAnnounced(Text id, Text type, std::optional<int> gridRotation);
    template <class T> void SetProperty(Text ids, Text name, T value);
    void SetFlag(Text ids, Text name, Text value) { SetProperty(ids, name, value == "0" ? 0 : 1); }
    void SetText(Text ids, Text name, Text value);
    void SetEncodedText(Text ids, Text name, Text value);

    Ref<ObjectController> Create(std::string_view id, std::string_view kind);
    static void PlaceOnGrid(ObjectController& object, std::optional<int> rotation);
    void Replace(Ref<ObjectController> object);
    void DisposeObjects();
    const std::string mInstancePath;
    Ref<Context> mInstancesContext;
    std::map<std::string, Creator, std::less<>> mKinds;
    Creator mDefaultKind;
    std::unordered_map<std::string, Ref<ObjectController>, TextHash, std::equal_to<>> mObjects;
    std::vector<Ref<ObjectController>> mAllObjects;
    Rect mBounds;
    bool mBoundsSet = false, mIsDisposing = false;
};

}  // namespace qd
