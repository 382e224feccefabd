#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <map>

namespace qd {

// The usual container: values and children with exact keys, in the order in which they were added.
class ContextMap : public Context {
public:
    ContextMap() : ContextMap(Is::FREE_MAP) {}
    int Count() const { return mCount; }
    bool ContainsKey(std::string_view key) const { return FindOwn(ContextKey(key)); }

    // The entry of a key, if it is at the index where that key was found last, which is usual. Otherwise null, and the
    // caller uses `Find`.
    ContextEntry* FindAgain(const ContextName* name) const {
        if (!name || name->LastPlace >= mEntries.size()) return nullptr;
        const Entry& entry = mEntries[name->LastPlace];
        return entry.Name.Get() == name ? const_cast<ContextEntry*>(&entry.Value) : nullptr;
    }
    ContextEntry* Find(const ContextKey& key, Fallbacks fallbacks) const override;
    void AddValue(const ContextKey& key, ContextValue value) override;
    void RemoveKey(const ContextKey& key) override;
    bool NextKey(int& position, std::string& key) const override;
    void TriggerRebind() override;  // makes everything bind again that is bound to one of its entries
    void Serialize(Serializer& serializer) override;
    // To wait for a missing key, bind to this node: it notifies its bindables once the key is there. Keep a `Ref` to it
    // while you wait.
    Ref<ContextNode> Awaited(const ContextKey& key);
protected:
    explicit ContextMap(Is kind) : Context(kind) {}
    bool Put(const ContextKey& key, ContextValue value);  // true when the key is new
    void TellAwaited(std::string_view key);
private:
    using AwaitedKeys = std::map<std::string, WeakRef<ContextNode>, std::less<>>;
    struct Entry {
        NameRef Name;  // empty after the entry was removed; the place stays unused until the map grows
        ContextEntry Value;
    };
    static constexpr size_t SEARCHED = 8;  // a map with more entries has an index
    Entry* FindOwn(const ContextKey& key) const;
    Entry* Search(const ContextName* name) const;
    // Hashes the name's address, since equal names are the same object.
    static uint32_t HashOf(const ContextName* name) {
        return static_cast<uint32_t>(reinterpret_cast<uintptr_t>(name) * 0x9E3779B97F4A7C15 >> 32);
    }
    auto HashOfPlace() const {
        return [this](uint32_t place) { return HashOf(mEntries[place - 1].Name.Get()); };
    }
    void Tidy();

    std::vector<Entry> mEntries;
    ProbeTable<uint32_t> mIndex;  // indices into `mEntries`, plus 1
    int mCount = 0;
    std::unique_ptr<AwaitedKeys> mAwaited;  // most maps have none
};

// A missing key gives the entry "_default". When a key gets, changes or loses an entry of its own, everything that is
// bound to this key binds again.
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

// A map of definitions: filled, then locked. Later changes of its entries are refused and reported. Containers inside
// it aren't locked.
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

// Contains nothing: the value of every key is the key itself.
class ContextKeyAsValue final : public Context {
public:
    ContextValue ReadKey(const ContextKey& key, ReadAs as) const override;
    bool WriteKey(const ContextKey&, ContextValue) override { return true; }
    void AddValue(const ContextKey&, ContextValue) override {}
    bool NextKey(int&, std::string&) const override { return false; }
    void Serialize(Serializer&) override {}
};

}  // namespace qd
