#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <map>

namespace qd {

// The most common container: values and children, in the order in which they were added.
class ContextMap : public Context {
public:
    ContextMap() : ContextMap(Is::FREE_MAP) {}
    int Count() const { return mCount; }
    bool ContainsKey(std::string_view key) const { return FindOwn(ContextKey(key)); }

    // A fast search, which looks at a single index: where this key was last found, in this map or another one. Similar
    // maps have the same keys in the same order, so this is usually right. If the result is null, use `Find`.
    ContextEntry* FindAgain(const InternedKey* name) const {
        if (!name || name->LastPlace >= mEntries.size()) return nullptr;
        const Entry& entry = mEntries[name->LastPlace];
        return entry.Name.Get() == name ? const_cast<ContextEntry*>(&entry.Value) : nullptr;
    }
    ContextEntry* Find(const ContextKey& key, Fallbacks fallbacks) const override;
    void AddValue(const ContextKey& key, ContextValue value) override;
    void RemoveKey(const ContextKey& key) override;
    bool NextKey(int& position, std::string& key) const override;
    void TriggerRebind() override;  // updates everything that shows an entry of this map
    void Serialize(Serializer& serializer) override;
    // Returns a node that reports when the missing key is added. Bind to this node, and keep a `Ref` to it while you
    // wait.
    Ref<ContextNode> FindOrAwait(const ContextKey& key);
protected:
    explicit ContextMap(Is kind) : Context(kind) {}
    bool Put(const ContextKey& key, ContextValue value);  // true if the key is new
    void NotifyAwaited(std::string_view key);
private:
    using AwaitedKeys = std::map<std::string, WeakRef<ContextNode>, std::less<>>;
    struct Entry {
        InternedKeyRef Name;  // Empty if the entry was removed.
        ContextEntry Value;
    };
    static constexpr size_t SEARCHED = 8;  // larger maps have an index
    Entry* FindOwn(const ContextKey& key) const;
    Entry* Search(const InternedKey* name) const;
    // Equal names are the same object, so the address is enough.
    static uint32_t HashOf(const InternedKey* name) {
        return static_cast<uint32_t>(reinterpret_cast<uintptr_t>(name) * 0x9E3779B97F4A7C15 >> 32);
    }
    auto HashOfPlace() const {
        return [this](uint32_t place) { return HashOf(mEntries[place - 1].Name.Get()); };
    }
    void Tidy();

    std::vector<Entry> mEntries;
    ProbeTable<uint32_t> mIndex;  // indices of `mEntries`, increased by 1, since 0 marks a free place
    int mCount = 0;
    std::unique_ptr<AwaitedKeys> mAwaited;  // missing keys for whose values somebody waits; null in most maps
};

// A map in which every missing key has the value of the key "_default". When a key is added, changed or removed,
// everything that shows this key is bound again.
class ContextMapWithDefault : public ContextMap {
public:
    static constexpr std::string_view DEFAULT_KEY = "_default";
    ContextMapWithDefault() = default;
    virtual bool RebindOnAdd() const { return mRebindOnAdd; }
    void SetRebindOnAdd(bool rebind) { mRebindOnAdd = rebind; }
    void TriggerKeyRebind(const ContextKey& key);

    ContextEntry* Find(const ContextKey& key, Fallbacks fallbacks) const override;
    void AddValue(const ContextKey& key, ContextValue value) override;
    void RemoveKey(const ContextKey& key) override;
    bool AddChildBind(const ContextKey& key, IBindable& bindable) override;
    void RemoveBind(IBindable& bindable) override;
    void TriggerRebind() override;
    void Serialize(Serializer& serializer) override;
protected:
    using ContextMap::ContextMap;
private:
    std::map<std::string, BindList, std::less<>> mKeyBinds;
    bool mRebindOnAdd = true;
};

class IImmutableContext {
public:
    virtual bool IsLocked() const = 0;
    virtual void Lock() = 0;  // can't be undone
protected:
    ~IImmutableContext() = default;
};

// A map for definitions. It can be locked after it has been filled. From then on, changes are ignored and reported.
// Containers within the map can still change.
template <class Map> class ImmutableMap : public Map, public IImmutableContext {
public:
    ImmutableMap() : Map(Map::Is::MAP) {}
    bool IsLocked() const override { return mIsLocked; }
    void Lock() override { mIsLocked = true; }

    bool WriteKey(const ContextKey& key, ContextValue value) override;
    void AddValue(const ContextKey& key, ContextValue value) override;
    void RemoveKey(const ContextKey& key) override;
    void Serialize(Serializer& serializer) override;
private:
    bool mIsLocked = false;
};
class ImmutableContextMap final : public ImmutableMap<ContextMap> {};
class ImmutableContextMapWithDefault final : public ImmutableMap<ContextMapWithDefault> {
public:
    bool RebindOnAdd() const override { return false; }
};

// A container in which the value of each key is the name of the key.
class ContextKeyAsValue final : public Context {
public:
    ContextValue ReadKey(const ContextKey& key, ReadAs as) const override;
    bool WriteKey(const ContextKey&, ContextValue) override { return true; }
    void AddValue(const ContextKey&, ContextValue) override {}
    bool NextKey(int&, std::string&) const override { return false; }
    void Serialize(Serializer&) override {}
};

}  // namespace qd
