// The data tree: all state that the player can see, as named values. Main thread.
#pragma once
#include "Lib/Engine/GameData/ContextNode.h"
#include "Lib/Engine/GameData/ContextPath.h"

namespace qd {

class KeyRange;
struct TypeInfo;

// A container of the tree, and all functions that take a path. "type.stats.health" begins at this container,
// "/objects.hull" at the root; the empty path is this container. Reading never creates containers, but `Get` does.
class Context : public ContextNode {
public:
    static Context& Root();
    static Context& Scratch();  // for temporary values of a single text; see `Filled`
    static void Init();         // a new, empty root
    static void ResetStaticDataContext();
    static void SetRootContext(Ref<Context> root);  // replaces the whole tree

    // ---- Reading ----

    // The value at the path, or nothing. Follows redirects. What is missing is looked up in "_inherits".
    ContextValue Item(PathView&& path) const { return Read(path, ReadAs::ITEM); }
    bool TryGetValue(PathView&& path, int& value) const { return Read(path, ReadAs::INT).Read(value); }
    bool TryGetValue(PathView&& path, int64_t& value) const { return Read(path, ReadAs::LONG).Read(value); }
    bool TryGetValue(PathView&& path, float& value) const { return Read(path, ReadAs::FLOAT).Read(value); }
    bool TryGetValue(PathView&& path, std::string& value) const { return Read(path, ReadAs::TEXT).Read(value); }
    int GetValueOrElse(PathView&& path, int orElse) const;
    int64_t GetValueOrElse(PathView&& path, int64_t orElse) const;
    float GetValueOrElse(PathView&& path, float orElse) const;
    std::string GetValueOrElse(PathView&& path, std::string_view orElse) const;
    std::string GetNonEmptyStringOrElse(PathView&& path, std::string_view orElse) const;
    // for a redirect, its own text and not the value to which it leads
    ContextValue GetRawValue(PathView&& path) const;
    ContextValue GetDataWithNumbericScale(PathView&& path, float numbericScale) const;
    Context* Exists(PathView&& path) const;           // the container at the path, or null
    ContextNode* GetDataNode(PathView&& path) const;  // whatever is at the path, or null
    KeyRange Keys() const;                            // without inherited keys, in the order in which they were added

    // ---- Writing ----

    // Adds missing containers of the path. A text that begins with ">/" or ">!/" becomes a redirect, a node becomes a
    // child. Throws when there is a value where the path needs a container, or when the present value has another type.
    void SetItem(PathView&& path, ContextValue value);
    // For texts that players and servers wrote: they are shown unchanged, never expanded and never taken for redirects.
    void SetPlainText(PathView&& path, std::string_view text) { SetItem(std::move(path), ContextValue::Plain(text)); }
    // The container at the path. If it is missing, a map or a `T` is made. Null when there is something else at the
    // path.
    Ref<Context> Get(PathView&& path) { return FindOrAdd(std::move(path), nullptr); }
    template <std::derived_from<Context> T, class... A> Ref<T> Get(PathView&& path, const A&... arguments) {
        Ref<Context> made;
        if (!GetDataNode(PathView(path))) made = New<T>(arguments...);
        return dynamic_cast<T*>(FindOrAdd(std::move(path), std::move(made)).Get());
    }
    void ClearData(PathView&& path);
    // Writes each field of a described record under its name. Flags become 1 and 0, and records inside it become
    // containers.
    template <class T> void WriteTypeReflected(const T* data) {
        WriteFields(static_cast<const typename T::TypeRoot*>(data), T::StaticType());
    }

    // ---- Texts: "[type.name] of [/s.base:U]" ----

    static constexpr int PROCESS_RECURSE_MAX = 10;
    std::string Process(std::string_view value, float numbericScale = -1) const;
    std::string Process(std::string_view value, bool& hasError) const;  // `hasError`: a placeholder had no value
    int ProcessOrElse(std::string_view value, int orElse) const;
    // Expands a text with the given values: "[i0]" is the first whole number, "[f0]" the first real number, "[s0]" the
    // first text. Brackets in these texts aren't expanded: `Context::Filled("[/s.fleet_lost]", {fleet.Name(), 3})`.
    static std::string Filled(std::string_view text, std::initializer_list<ContextValue> values);
    enum class Expansion { DONE, HAS_ERROR, TOO_DEEP };
    Expansion AppendProcessed(std::string& text, std::string_view value, float numbericScale = -1) const;

    // ---- Binding ----

    // Binds to all values on which the placeholders of a text depend; their paths begin at `contextPath`. Earlier binds
    // are released.
    static void SetContextBinds(
        ContextBinds& binds, IBindable& bindable, Context* parent, PathView&& contextPath, std::string_view value);
    static void RemoveContextBinds(ContextBinds& binds, IBindable& bindable) { binds.Remove(bindable); }
    static void SetContextBindsInternal(IBindable& bindable, Context* parent, PathView&& contextPath,
        std::string_view value, ContextBinds& binds, int recurseDepth);

    // ---- Overridden by classes of containers ----

    enum class Fallbacks { NONE, INCLUDED };  // "_inherits" and "_default"
    enum class ReadAs { ITEM, RAW, INT, LONG, FLOAT, TEXT };
    // The place where the container keeps the value or child of a key. Containers that compute their values or pack
    // them tightly have no such place; they implement `ReadKey`, where `as` says as what the value will be used.
    virtual ContextEntry* Find(const ContextKey& key, Fallbacks fallbacks) const;
    virtual ContextValue ReadKey(const ContextKey& key, ReadAs as) const;
    // False: the value is of the wrong kind.
    [[nodiscard]] virtual bool WriteKey(const ContextKey& key, ContextValue value);
    // Adds or replaces a value, without notifying anything that is bound.
    virtual void AddValue(const ContextKey& key, ContextValue value);
    virtual void RemoveKey(const ContextKey& key);
    // Gives the key at the position and moves on; false at the end.
    virtual bool NextKey(int& position, std::string& key) const = 0;
    // Some containers register bindables for each key. They return true when they have done so.
    virtual bool AddChildBind(const ContextKey& key, IBindable& bindable);
    // Some containers compute their values from others. They bind to these.
    virtual void AddCustomBinds(IBindable& bindable, ContextBinds& binds);

protected:
    static constexpr int PROTOTYPES_MAX = 50;  // how many containers may be searched for one key
    explicit Context(Is kind = Is::CONTAINER) : ContextNode(kind) {}
    Context* Prototype() const;  // the container at its own "_inherits"
private:
    template <class T> T ReadOr(PathView& path, ReadAs as, T orElse) const;
    void WriteFields(const void* data, const TypeInfo& type);
    Context& Start(const PathView& path) const { return path.StartsAtRoot() ? Root() : const_cast<Context&>(*this); }
    ContextEntry* EntryOf(const ContextKey& key, Fallbacks fallbacks) const;
    static ContextEntry* FollowKept(Context*& at, PathView& path);
    ContextValue Read(PathView& path, ReadAs as) const;
    ContextValue ReadAll(PathView& path, ReadAs as) const;
    ContextValue ReadLast(const ContextKey& key, ReadAs as) const;
    ContextValue Step(Context& at, const ContextKey& key);
    ContextValue StepBack(const ContextKey& key);
    Context* WalkToLast(PathView& path, ContextKey& key, ContextValue& value) const;
    Ref<Context> FindOrAdd(PathView&& path, Ref<Context> made);
    void Write(PathView& path, ContextValue value);
    void AddContainersAndWrite(ContextKey& key, PathView& path, std::string_view whole, ContextValue value);
    bool ReplaceKey(const ContextKey& key, ContextValue value, ContextEntry* present);
    static void Register(ContextNode& node, IBindable& bindable, ContextBinds& binds);
    static void RegisterOnWay(ContextNode& node, IBindable& bindable, ContextBinds& binds);
    static Ref<Context> StepAndBind(
        const Ref<Context>& at, const ContextKey& key, IBindable& bindable, ContextBinds& binds);
    static Ref<Context> WalkAndBind(Ref<Context> at, PathView&& path, IBindable& bindable, ContextBinds& binds);
    void Bind(const ContextKey& key, IBindable& bindable, ContextBinds& binds);
};

// `for (std::string_view key : context.Keys())`; a key is valid until the next step, even if the tree changes.
class KeyRange {
public:
    explicit KeyRange(const Context& context) : mContext(&context) {}
    class Iterator {
    public:
        explicit Iterator(const Context& context) : mContext(context) { ++*this; }
        std::string_view operator*() const { return mKey; }
        Iterator& operator++() {
            mHasMore = mContext.NextKey(mPosition, mKey);
            return *this;
        }
        bool operator!=(std::nullptr_t) const { return mHasMore; }
    private:
        const Context& mContext;
        int mPosition = 0;
        std::string mKey;
        bool mHasMore = false;
    };
    Iterator begin() const { return Iterator(*mContext); }
    std::nullptr_t end() const { return nullptr; }
private:
    Ref<const Context> mContext;
};

inline Context* ContextNode::AsContext(ContextNode* node) {
    return node && node->IsContainer() ? static_cast<Context*>(node) : nullptr;
}
inline Context* ContextValue::GetContext() const { return Node() ? Node()->GetContext() : nullptr; }
inline KeyRange Context::Keys() const { return KeyRange(*this); }

}  // namespace qd
