// The data tree: everything that the interface can show, as named values in containers. Main thread.
#pragma once
#include "Lib/Engine/GameData/ContextNode.h"
#include "Lib/Engine/GameData/ContextPath.h"

namespace qd {

class KeyRange;
struct TypeInfo;

// A container of the data tree. Most of its functions take a path: "type.stats.health" begins at this container,
// "/objects.hull" at the root, and an empty path is this container. Reading doesn't create missing containers, except
// for `Get`.
class Context : public ContextNode {
public:
    static Context& Root();
    static Context& Scratch();  // a container for values that are only needed to fill in the placeholders of one text
    static void Init();         // creates a new, empty root
    static void ResetStaticDataContext();
    static void SetRootContext(Ref<Context> root);  // replaces the whole data tree

    // ---- Reading ----

    // The value at the path, or an empty value. Follows redirects (references to another path). A value that is missing
    // is looked up in the container that "_inherits" refers to.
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
    // For a redirect, returns the text that contains its path, and not the value at that path.
    ContextValue GetRawValue(PathView&& path) const;
    ContextValue GetDataWithNumbericScale(PathView&& path, float numbericScale) const;
    Context* Exists(PathView&& path) const;           // the container at the path, or null
    Context& At(PathView&& path) const;               // the same, but throws if there is none
    ContextNode* GetDataNode(PathView&& path) const;  // a value, container or redirect; null if there is none
    KeyRange Keys() const;                            // in the order in which they were added; without inherited keys

    // ---- Writing ----

    // Sets a value and creates missing containers. A text that begins with ">/" or ">!/" becomes a redirect (a
    // reference to another path). A container is stored itself, and not as a copy. Throws if the path leads through a
    // value, or if there is a value of another type.
    void SetItem(PathView&& path, ContextValue value);
    // For texts that come from players or servers. Placeholders and redirects in them have no effect.
    void SetPlainText(PathView&& path, std::string_view text) { SetItem(std::move(path), ContextValue::Plain(text)); }
    // The container at the path. If it is missing, a `ContextMap` or a `T` is created. Null if there is something else
    // at the path.
    Ref<Context> Get(PathView&& path) { return FindOrAdd(std::move(path), nullptr); }
    template <std::derived_from<Context> T, class... A> Ref<T> Get(PathView&& path, const A&... arguments) {
        Ref<Context> made;
        if (!GetDataNode(PathView(path))) made = New<T>(arguments...);
        return dynamic_cast<T*>(FindOrAdd(std::move(path), std::move(made)).Get());
    }
    void ClearData(PathView&& path);
    // Writes all described fields of an object, with their names as keys. Bools become 1 or 0, and inner objects become
    // containers.
    template <class T> void WriteTypeReflected(const T* data) {
        WriteFields(static_cast<const typename T::TypeRoot*>(data), T::StaticType());
    }

    // ---- Texts with placeholders, such as "[type.name] of [/s.base:U]" ----

    static constexpr int PROCESS_RECURSE_MAX = 10;
    std::string Process(std::string_view value, float numbericScale = -1) const;
    // `hasError` is set if a placeholder has no value
    std::string Process(std::string_view value, bool& hasError) const;
    int ProcessOrElse(std::string_view value, int orElse) const;
    // Replaces placeholders in `text` by the given values: "[i0]" by the first whole number, "[f0]" by the first real
    // number, "[s0]" by the first text. Brackets within the values are shown as they are.
    static std::string Filled(std::string_view text, std::initializer_list<ContextValue> values);
    enum class Expansion { DONE, HAS_ERROR, TOO_DEEP };
    Expansion AppendProcessed(std::string& text, std::string_view value, float numbericScale = -1) const;

    // ---- Binding ----

    // The placeholders in `value` refer to values in the data tree. From now on, `bindable` is notified when one of
    // these values changes. The placeholders' paths begin at `contextPath`. Earlier binds are removed.
    static void SetContextBinds(
        BoundNodes& binds, IBindable& bindable, Context* parent, PathView&& contextPath, std::string_view value);
    static void RemoveContextBinds(BoundNodes& binds, IBindable& bindable) { binds.Remove(bindable); }
    static void SetContextBindsInternal(IBindable& bindable, Context* parent, PathView&& contextPath,
        std::string_view value, BoundNodes& binds, int recurseDepth);

    // ---- Functions that derived classes override ----

    // whether to look in the containers that "_inherits" and "_default" refer to
    enum class Fallbacks { NONE, INCLUDED };
    enum class ReadAs { ITEM, RAW, INT, LONG, FLOAT, TEXT };
    // Returns the entry with this key. Some containers have no entries, since they compute their values or store them
    // in a compact form. They override `ReadKey` instead, where `as` is the type that the caller needs.
    virtual ContextEntry* Find(const ContextKey& key, Fallbacks fallbacks) const;
    virtual ContextValue ReadKey(const ContextKey& key, ReadAs as) const;
    // False if the value has the wrong type.
    [[nodiscard]] virtual bool WriteKey(const ContextKey& key, ContextValue value);
    // Adds or replaces a value without notifying anything.
    virtual void AddValue(const ContextKey& key, ContextValue value);
    virtual void RemoveKey(const ContextKey& key);
    // Returns the key at `position`, and increases `position`. False at the end.
    virtual bool NextKey(int& position, std::string& key) const = 0;
    // Some containers keep their own list of the objects to notify for each key. They override this and return true.
    virtual bool AddChildBind(const ContextKey& key, IBindable& bindable);
    // Some containers compute their values from other values. They override this to notify `bindable` when those
    // change.
    virtual void AddCustomBinds(IBindable& bindable, BoundNodes& binds);

protected:
    static constexpr int PROTOTYPES_MAX = 50;  // the maximum number of containers in which a key is searched
    explicit Context(Is kind = Is::CONTAINER) : ContextNode(kind) {}
    Context* Prototype() const;  // the container to which the key "_inherits" refers
private:
    template <class T> T ReadOr(PathView& path, ReadAs as, T orElse) const;
    void WriteFields(const void* data, const TypeInfo& type);
    Context& Start(const PathView& path) const { return path.StartsAtRoot() ? Root() : const_cast<Context&>(*this); }
    ContextEntry* EntryOf(const ContextKey& key, Fallbacks fallbacks) const;
    static ContextEntry* FollowByCachedIndex(Context*& at, PathView& path);
    ContextValue Read(PathView& path, ReadAs as) const;
    ContextValue ReadAll(PathView& path, ReadAs as) const;
    ContextValue ReadLast(const ContextKey& key, ReadAs as) const;
    ContextValue Step(Context& at, const ContextKey& key);
    ContextValue ResolveSpecialStep(const ContextKey& key);
    Context* WalkToLast(PathView& path, ContextKey& key, ContextValue& value) const;
    Ref<Context> FindOrAdd(PathView&& path, Ref<Context> made);
    void Write(PathView& path, ContextValue value);
    void AddContainersAndWrite(ContextKey& key, PathView& path, std::string_view whole, ContextValue value);
    bool ReplaceKey(const ContextKey& key, ContextValue value, ContextEntry* present);
    static void Register(ContextNode& node, IBindable& bindable, BoundNodes& binds);
    static void RegisterOnWay(ContextNode& node, IBindable& bindable, BoundNodes& binds);
    static Ref<Context> StepAndBind(
        const Ref<Context>& at, const ContextKey& key, IBindable& bindable, BoundNodes& binds);
    static Ref<Context> WalkAndBind(Ref<Context> at, PathView&& path, IBindable& bindable, BoundNodes& binds);
    void Bind(const ContextKey& key, IBindable& bindable, BoundNodes& binds);
};

// For loops: `for (std::string_view key : context.Keys())`. The tree may change meanwhile. Each key is valid until the
// next one is read.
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
