#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Platform/Math/Shapes.h"
#include <map>
#include <optional>
#include <unordered_map>

namespace qd {

// A new object, as the server's line describes it.
struct NewInstance {
    std::string_view Id, Type;   // the type's definition is "objects.TYPE"
    std::string_view Kind = {};  // empty: the definition's "tag", or else the type
    std::optional<int> GridRotation = {};
    bool IsPlacement = false;  // the server has announced the object, but hasn't confirmed it yet
};

// A scope: all objects of one base, map, battle or alliance. It creates a controller for each object, whose class
// depends on the object's kind. It finds objects by their ids, passes the server's lines to them, and forgets them once
// they are disposed. A new scope is a class with a path, a table of kinds and a table of lines;
// `Docs/WriteAController.md` shows one. Main thread; every callback may dispose objects or the scope.
class GameController : public Disposable {
    using Text = std::string_view;
    template <class T> static constexpr bool IS_OBJECT = std::derived_from<T, ObjectController>;
public:
    explicit GameController(std::string_view instancePath) : mInstancePath(instancePath) { RefreshInstancesContext(); }
    virtual std::string_view ControllerTypeName() const = 0;
    virtual int MapId() const { return mMapId; }

    // Where the data tree has the nodes of the scope's objects: "instances.base".
    const std::string& InstancePath() const { return mInstancePath; }
    Context* CurrentContext() const { return mInstancesContext.Get(); }
    // Call it after the data tree was replaced.
    void RefreshInstancesContext() { mInstancesContext = Context::Root().Get(mInstancePath); }

    // ---- Lines of the server ----

    // Handles the lines that the server sends in all scopes: "t,ID,TYPE" for a new object, "n,ID,TYPE" for an announced
    // one, "d,ID" for one that is gone, and "s,ID;ID,NAME,VALUE" for values, with "i", "f", "b", "l" and "s64" for
    // other types. An id that isn't a number is that of a definition. A scope with lines of its own handles these
    // first:
    //     bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || GameController::Dispatch(line); }
    // Returns false if other code may need the line. Throws `BadLine`, and the data tree's exceptions for a value of
    // the wrong type.
    virtual bool Dispatch(Tokens line) { return LINES.Dispatch(*this, line); }
    void DispatchText(Text lines);  // handles several lines; one that can't be read doesn't affect the others

    // ---- Kinds: which class mirrors what ----

    enum class Instances { MANY, ONE };  // `ONE`: a new object replaces the old one of its class
    template <class T> void Register(std::string_view kind, Instances instances = Instances::MANY) {
        mKinds.insert_or_assign(std::string(kind), Creator::Of<T>(instances));
    }
    template <class T> void RegisterMultiple(std::span<const std::string_view> kinds) {
        for (const std::string_view kind : kinds) Register<T>(kind);
    }
    template <class Old, class T> void RegisterOverride() {  // can't be used for kinds with `Instances::ONE`
        for (auto& [kind, creator] : mKinds)
            if (creator == Creator::Of<Old>(Instances::MANY)) creator = Creator::Of<T>(Instances::MANY);
    }
    template <class T> void SetDefaultType() { mDefaultKind = Creator::Of<T>(Instances::MANY); }

    // ---- Objects ----

    // Creates an object with its node and its place on the grid, and calls its `Init`. Disposes an older object with
    // the same id. Returns null if there is no new object: the line only confirms an announced one, its kind is
    // unknown, or a listener has already disposed the object. Throws `BadLine` if the id or type can't be a name in the
    // data tree.
    ObjectController* CreateInstance(const NewInstance& line);
    // Creates the object. Scopes override this function to do more with new objects.
    virtual void AddInstance(const NewInstance& line) { CreateInstance(line); }
    // removes the object and its node; the node is removed even if it has no controller
    virtual void RemoveInstance(Text id);
    // Returns false if the object doesn't handle the line, or if there is no such object.
    bool DispatchToObject(std::string_view id, Tokens line);
    bool DispatchEventToObject(std::string_view id, Tokens line);
    // Tells the object that the server has set a value, which is already in the data tree.
    void SetObjectProperty(std::string_view id, std::string_view name, const Value& value);
    virtual void Clear();  // removes all objects without raising `OnObjectRemoved`; the scope stays usable
    void Dispose() override;

    // While the scope disposes its objects, `AllObjects` still has those that are already disposed. This function
    // doesn't find them.
    template <class T = ObjectController> T* FindObj(std::string_view id) const {
        const auto found = mObjects.find(id);
        return found == mObjects.end() ? nullptr : FoundAs<T>(found->second);
    }
    // Returns the first object for which `fits` returns true, in the order in which the objects were created.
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
    // Returns a copy of the list, so the scope's objects may change meanwhile. Skip those that are disposed.
    template <class T> std::vector<Ref<T>> FindAllObjectsOf() const {
        std::vector<Ref<T>> found;
        for (const auto& object : mAllObjects)
            if (auto* typed = FoundAs<T>(object)) found.emplace_back(typed);
        return found;
    }
    const std::vector<Ref<ObjectController>>& AllObjects() const { return mAllObjects; }

    // The limits of the scope's world, once the server has sent them.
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
    // Removes an object from all lists when it was disposed or replaced.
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
