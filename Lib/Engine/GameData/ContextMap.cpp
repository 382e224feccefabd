/*
 * Stores values by interned key in a vector of slots, in the order they were added. Small maps are
 * searched slot by slot, and larger ones through mIndex, which holds places counted from 1.
 * Removing a key leaves an empty slot, so other places stay valid until Tidy closes the gaps and
 * rebuilds the index. Find can fall back to prototypes, and ContextMapWithDefault then tries a
 * default entry. Code that waits for a missing key gets a node from FindOrAwait, which is notified
 * when the key is added. ImmutableMap blocks changes while it is locked.
 */
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Core/Data/SerializbleTypes.h"

namespace qd {

static const RecordRegistration<ContextMap> MAP_RECORD;
static const RecordRegistration<ContextMapWithDefault> MAP_WITH_DEFAULT_RECORD;
static const RecordRegistration<ImmutableContextMap> IMMUTABLE_MAP_RECORD;
static const RecordRegistration<ImmutableContextMapWithDefault> IMMUTABLE_MAP_WITH_DEFAULT_RECORD;
static const RecordRegistration<ContextKeyAsValue> KEY_AS_VALUE_RECORD;

// ---- ContextMap ----

inline ContextMap::Entry* ContextMap::FindOwn(const ContextKey& key) const {
    // Names are compared by address, so a key without an interned name can't match an entry.
    const InternedKey* name = key.Name();
    if (!name) return nullptr;
    auto* entries = const_cast<Entry*>(mEntries.data());
    // LastPlace belongs to the name, which other maps may share, and it can be outdated after
    // Tidy. It is therefore only a hint that must pass both checks.
    if (name->LastPlace < mEntries.size() && entries[name->LastPlace].Name.Get() == name)
        return entries + name->LastPlace;
    return Search(name);
}

// Place 0 means not found. An entry in slot 4 has place 5, and its name remembers 4 for the next
// FindOwn.
ContextMap::Entry* ContextMap::Search(const InternedKey* name) const {
    const auto isIt = [&](uint32_t place) { return mEntries[place - 1].Name.Get() == name; };
    uint32_t place = static_cast<uint32_t>(mIndex.IsEmpty() ? mEntries.size() : mIndex.Find(HashOf(name), isIt));
    if (mIndex.IsEmpty())
        while (place > 0 && !isIt(place)) --place;
    if (place == 0) return nullptr;
    name->LastPlace = place - 1;
    return const_cast<Entry*>(&mEntries[place - 1]);
}

ContextEntry* ContextMap::Find(const ContextKey& key, Fallbacks fallbacks) const {
    if (Entry* entry = FindOwn(key)) return &entry->Value;
    if (fallbacks == Fallbacks::NONE) return nullptr;
    const Context* prototype = Prototype();
    if (!prototype) return nullptr;
    // Shared by all maps, since each step along the prototypes is a nested call of Find. The limit
    // ends a ring of prototypes with null instead of endless recursion.
    static int depth = 0;
    ContextEntry* found = nullptr;
    if (++depth > PROTOTYPES_MAX)
        log.Error("Prototypes follow each other in a ring, or ", PROTOTYPES_MAX, " deep, at the key: ", key.Text());
    else found = prototype->Find(key, fallbacks);
    --depth;
    return found;
}

// Replacing an existing value doesn't notify waiting nodes, as only Put knows whether the key is
// new and returns true for that.
void ContextMap::AddValue(const ContextKey& key, ContextValue value) {
    if (Put(key, value) && mAwaited) NotifyAwaited(key.Text());
}

bool ContextMap::Put(const ContextKey& key, ContextValue value) {
    if (Entry* entry = FindOwn(key)) {
        // destroys the old value after this change, since its destructor may run code that reads this map
        const ContextEntry old = std::exchange(entry->Value, ContextEntry(value));
        return false;
    }
    // When the vector is full, closes the gaps instead of growing if they exceed a quarter. Of 16
    // slots, 11 in use leave 5 gaps, which is more than 4, so Tidy runs; with 12 in use the vector
    // grows.
    if (mEntries.size() == mEntries.capacity() && mEntries.size() - mCount > mEntries.size() / 4) Tidy();
    mEntries.push_back({key.Take(), ContextEntry(value)});
    ++mCount;
    // After the push, the size equals the new entry's place. Without an index, passing SEARCHED
    // slots makes Tidy build one if enough entries remain without the gaps.
    if (!mIndex.IsEmpty()) mIndex.Add(static_cast<uint32_t>(mEntries.size()), HashOfPlace());
    else if (mEntries.size() > SEARCHED) Tidy();
    return true;
}

void ContextMap::RemoveKey(const ContextKey& key) {
    Entry* entry = FindOwn(key);
    if (!entry) return;
    // Takes the place out of the index while the slot still has its name.
    if (!mIndex.IsEmpty()) mIndex.Remove(static_cast<uint32_t>(entry - mEntries.data()) + 1, HashOfPlace());
    // Destroyed at the end of this function, since its destructor may run code that reads this map.
    const Entry removed = std::exchange(*entry, {});
    // The slot stays behind without a name, which marks it as a gap. Only removing the last entry
    // drops all slots.
    if (--mCount == 0) {
        mEntries.clear();
        mIndex.Clear();
    }
    // Makes widgets that showed the removed value wait for the key to be added again.
    const Ref<ContextNode> node = removed.Value.Node();
    if (node && !node->GetRawValue().Node()) node->TriggerRebind();
}

// Entries move, so every place in the index is outdated and it is built anew. At SEARCHED entries
// or fewer it stays empty, which tells Search to go through the slots. mCount doesn't change,
// since it leaves out gaps.
void ContextMap::Tidy() {
    std::erase_if(mEntries, [](const Entry& entry) { return !entry.Name.Get(); });
    mIndex.Clear();
    if (mEntries.size() <= SEARCHED) return;
    for (uint32_t place = 1; place <= mEntries.size(); ++place) mIndex.Add(place, HashOfPlace());
}

// The position counts slots, gaps included, so removing keys during a walk skips nothing. Adding
// one may run Tidy and shift the positions.
bool ContextMap::NextKey(int& position, std::string& key) const {
    while (static_cast<size_t>(position) < mEntries.size()) {
        const InternedKey* name = mEntries[static_cast<size_t>(position)].Name.Get();
        ++position;
        if (!name) continue;
        key = name->Text();
        return true;
    }
    return false;
}

void ContextMap::TriggerRebind() {
    log.Warn("Triggering rebind on every item in a context map");
    // Rebinding may run code that releases this map or changes its entries. The map is therefore
    // kept alive, and keys and nodes are copied before their loops.
    const Ref<ContextNode> alive(this);
    std::vector<std::string> awaited;
    if (mAwaited)
        for (const auto& [key, node] : *mAwaited) awaited.push_back(key);
    for (const std::string& key : awaited) NotifyAwaited(key);
    std::vector<Ref<ContextNode>> nodes;
    for (const Entry& entry : mEntries)
        if (entry.Value.Node()) nodes.emplace_back(entry.Value.Node());
    for (const auto& node : nodes) node->TriggerRebind();
}

// Everyone who waits for the same key shares one empty node. The map refers to it only weakly, so
// it disappears when nobody holds it.
Ref<ContextNode> ContextMap::FindOrAwait(const ContextKey& key) {
    if (!mAwaited) mAwaited = std::make_unique<AwaitedKeys>();
    const auto known = mAwaited->find(key.Text());
    if (known != mAwaited->end())
        if (Ref<ContextNode> node = known->second.Hold()) return node;
    // When the number of keys has doubled, removes those that nobody waits for any more.
    if (known == mAwaited->end() && std::has_single_bit(mAwaited->size() + 1))
        std::erase_if(*mAwaited, [](const auto& entry) { return !entry.second; });
    const Ref<ContextNode> node = New<ValueContextNode>();
    // Overwrites a known key too, because its former node may be gone.
    mAwaited->insert_or_assign(std::string(key.Text()), WeakRef(node.Get()));
    return node;
}

void ContextMap::NotifyAwaited(std::string_view key) {
    if (!mAwaited) return;
    const auto found = mAwaited->find(key);
    if (found == mAwaited->end()) return;
    const Ref<ContextNode> alive(this), node = found->second.Hold();
    // Removed before the rebind, so code that waits for the key again during it gets a fresh node.
    mAwaited->erase(found);
    if (node) node->TriggerRebind();
}

void ContextMap::Serialize(Serializer& serializer) {
    int count = serializer.SerializeCount(mCount, 5);
    if (serializer.IsReader()) {
        mEntries.clear();
        mIndex.Clear();
        mCount = 0;
        mEntries.reserve(count);
        // A failed read ends the loop early, whatever count was announced. A key with a null node
        // is skipped, and a repeated key makes the read fail.
        for (; count > 0 && !serializer.HasFailed(); --count) {
            const ContextKey key(serializer.ReadString().value_or(std::string_view()));
            Ref<ContextNode> node;
            serializer.SerializeClass(node);
            if (FindOwn(key)) serializer.Fail("the key '" + std::string(key.Text()) + "' is there twice");
            else if (node) ContextMap::AddValue(key, node->IsValue() ? node->GetValue() : ContextValue(node));
        }
        return;
    }
    for (Entry& entry : mEntries) {
        // Gaps aren't part of mCount, so writing them would contradict the count written above.
        if (!entry.Name.Get()) continue;
        std::string key(entry.Name.Get()->Text());
        Ref<ContextNode> node = entry.Value.Node();
        if (!node) node = New<ValueContextNode>(entry.Value.Get());
        serializer.SerializeString(key);
        serializer.SerializeClass(node);
    }
}

// ---- ContextMapWithDefault ----

ContextEntry* ContextMapWithDefault::Find(const ContextKey& key, Fallbacks fallbacks) const {
    // The default comes after the prototypes, and only from this map's own entries. A prototype
    // that has a default itself answers with that one first.
    static const InternedKeyRef DEFAULT(DEFAULT_KEY);
    ContextEntry* found = ContextMap::Find(key, fallbacks);
    return found || fallbacks == Fallbacks::NONE ? found
                                                 : ContextMap::Find(ContextKey(*DEFAULT.Get()), Fallbacks::NONE);
}

void ContextMapWithDefault::AddValue(const ContextKey& key, ContextValue value) {
    // Callbacks in the first notification could release the map, which the second one still uses.
    const Ref<ContextNode> alive(this);
    const bool isNew = Put(key, value);
    if (RebindOnAdd()) TriggerKeyRebind(key);
    if (isNew) NotifyAwaited(key.Text());
}

void ContextMapWithDefault::RemoveKey(const ContextKey& key) {
    // Removing a key that only a prototype has changes nothing and notifies nobody.
    if (!ContextMap::Find(key, Fallbacks::NONE)) return;
    const Ref<ContextNode> alive(this);
    ContextMap::RemoveKey(key);
    // Runs after the removal, so objects that read the key again get the fallback value.
    // RebindOnAdd has no influence here.
    TriggerKeyRebind(key);
}

bool ContextMapWithDefault::AddChildBind(const ContextKey& key, IBindable& bindable) {
    // The key needs no entry in the map, so objects can be bound before it is added.
    auto binds = mKeyBinds.find(key.Text());
    if (binds == mKeyBinds.end()) binds = mKeyBinds.try_emplace(std::string(key.Text())).first;
    binds->second.Add(bindable);
    return true;
}

void ContextMapWithDefault::RemoveBind(IBindable& bindable) {
    // Objects are stored per key, so all keys must be searched. A key stays in mKeyBinds even when
    // its last object is removed.
    for (auto& [key, binds] : mKeyBinds) binds.Remove(bindable);
}

void ContextMapWithDefault::TriggerKeyRebind(const ContextKey& key) {
    const auto binds = mKeyBinds.find(key.Text());
    if (binds == mKeyBinds.end()) return;
    const Ref<ContextNode> alive(this);
    binds->second.Rebind();
}

void ContextMapWithDefault::TriggerRebind() {
    const Ref<ContextNode> alive(this);
    for (auto& [key, binds] : mKeyBinds) binds.Rebind();
    ContextMap::TriggerRebind();
}

void ContextMapWithDefault::Serialize(Serializer& serializer) {
    ContextMap::Serialize(serializer);
    serializer.SerializeBool(mRebindOnAdd);
}

// ---- ImmutableMap ----

template <class Map> bool ImmutableMap<Map>::WriteKey(const ContextKey& key, ContextValue value) {
    // A locked map reports true although it keeps its old value. `Map::` is needed before `log`
    // because the base class depends on the template parameter.
    if (!mIsLocked) return Map::WriteKey(key, value);
    Map::log.Error("Attempted to update locked context key '", key.Text(), "' with value: ", value);
    Map::log.Remote("ERROR.ImmutableContextMap.TryUpdate", "Attempting to update context key '", key.Text(),
        "' when context is locked");
    return true;
}

template <class Map> void ImmutableMap<Map>::AddValue(const ContextKey& key, ContextValue value) {
    if (!mIsLocked) return Map::AddValue(key, value);
    Map::log.Remote("ERROR.ImmutableContextMap.AddNodeValue", "Attempting to create new context value '", key.Text(),
        "' when context is locked");
}

template <class Map> void ImmutableMap<Map>::RemoveKey(const ContextKey& key) {
    if (!mIsLocked) return Map::RemoveKey(key);
    Map::log.Remote("ERROR.ImmutableContextMap.RemoveKey", "Attempting to remove context key '", key.Text(),
        "' when context is locked");
}

template <class Map> void ImmutableMap<Map>::Serialize(Serializer& serializer) {
    // The lock is read before the entries, yet they still load into a locked map, because
    // ContextMap::Serialize calls its own AddValue directly and not this override.
    serializer.SerializeBool(mIsLocked);
    Map::Serialize(serializer);
}

template class ImmutableMap<ContextMap>;
template class ImmutableMap<ContextMapWithDefault>;

// ---- ContextKeyAsValue ----

ContextValue ContextKeyAsValue::ReadKey(const ContextKey& key, ReadAs) const { return key.Text(); }

}  // namespace qd
