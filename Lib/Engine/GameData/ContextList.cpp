/*
 * Keeps ordered elements and reaches them by text keys that hold a position. ContextList turns a
 * key into an index into mData, while ContextListWithPrefix strips its prefix and hands the rest
 * to the same methods. ContextStaticTypedList stores bare ints, floats or strings and maps keys
 * with ToPosition, which also subtracts the number of the first key. A write can name an element,
 * the place just behind the end, or a new element. ContextList triggers a rebind when elements are
 * removed, replaced or sorted; the typed lists notify nobody.
 */
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Core/Data/SerializbleTypes.h"

namespace qd {

static const RecordRegistration<ContextList> LIST_RECORD;
static const RecordRegistration<ContextListWithPrefix> LIST_WITH_PREFIX_RECORD;
static const RecordRegistration<ContextStaticIntList> INT_LIST_RECORD("ContextStaticIntList");
static const RecordRegistration<ContextStaticFloatList> FLOAT_LIST_RECORD("ContextStaticFloatList");
static const RecordRegistration<ContextStaticStringList> STRING_LIST_RECORD("ContextStaticStringList");

template <class T> static void SortBy(
    std::vector<T>& list, const auto& valueOf, const IContextList::Comparison& comparison) {
    // A heap sort, since `std::sort` may access invalid memory if the comparison is inconsistent.
    std::ranges::make_heap(list, [&](const T& a, const T& b) { return comparison(valueOf(a), valueOf(b)) < 0; });
    // Needs the same order as make_heap, or the heap it takes apart would not be a valid one.
    std::ranges::sort_heap(list, [&](const T& a, const T& b) { return comparison(valueOf(a), valueOf(b)) < 0; });
}

static bool IsNew(std::string_view key) {
    return key.empty() || key == IContextList::ADD_TO_LIST_STR || key == IContextList::DISTINCT_ADD_STR;
}

// ---- ContextList ----

static ContextValue ElementValue(const ContextEntry& element) {
    // Plain values come back as they are and containers as themselves. A leaf node gives its
    // current value, and any other node an empty value.
    if (!element.Node()) return element.Get();
    if (Context* context = element.Node()->GetContext()) return context;
    const auto* leaf = dynamic_cast<ValueContextNode*>(element.Node());
    return leaf ? leaf->GetValue() : ContextValue();
}

static ContextValue RawValue(const ContextEntry& element) {
    return element.Node() ? element.Node()->GetRawValue() : element.Get();
}

ContextValue ContextList::ValueAt(int index) const { return ElementValue(mData.at(index)); }

// The pointer leads into mData, so it is invalid once an element is added or removed. Keys that
// aren't an existing position give null.
ContextEntry* ContextList::Find(const ContextKey& key, Fallbacks) const {
    int index = 0;
    return FromText(key.Text(), index) && index >= 0 && index < ListCount() ? const_cast<ContextEntry*>(&mData[index])
                                                                            : nullptr;
}

// Elements are found by Find, so this answers only for the list itself: a RAW read of the empty
// key gives the list, and "count" gives its size unless an ITEM is wanted.
ContextValue ContextList::ReadKey(const ContextKey& key, ReadAs as) const {
    if (as == ReadAs::RAW && key.Text().empty()) return const_cast<ContextList*>(this);
    return as != ReadAs::ITEM && key.Text() == COUNT_STR ? ContextValue(ListCount()) : ContextValue();
}

// The index starts at the end, so keys for new elements append. In a list of 3, "1" replaces the
// second element, "3" and "-1" append, and "5" is logged and stores nothing. A text that is no
// number throws.
void ContextList::AddValue(const ContextKey& key, ContextValue value) {
    int index = ListCount();
    ContextEntry element(value);
    if (key.Text() == DISTINCT_ADD_STR) {
        for (const ContextEntry& other : mData)
            if (RawValue(other) == RawValue(element)) return;
    } else if (!IsNew(key.Text()) && !FromText(key.Text(), index)) {
        throw Error("'" + std::string(key.Text()) + "' is no position in a list");
    }
    if (index < 0 || index == ListCount()) return mData.push_back(std::move(element));
    if (index > ListCount()) {
        log.Error("Failed to insert at index ", key.Text(), ", Current length: ", ListCount());
        return DebugUtils::Break("ContextList: Index cannot be greater then current length");
    }
    // Holds the old node beyond the change, so that its rebind runs when the new value is already
    // in place.
    const Ref<ContextNode> old = mData[index].Node();
    mData[index].Keep(value);
    if (old) old->TriggerRebind();
}

void ContextList::RemoveKey(const ContextKey& key) {
    int index = 0;
    // Empties mData before the old elements are destroyed, so code run by their destructors sees
    // an empty list.
    if (key.Text() == CLEAR_LIST_STR) std::exchange(mData, {}).clear();
    else if (FromText(key.Text(), index) && index >= 0 && index < ListCount()) mData.erase(mData.begin() + index);
    else return log.Error("ContextList: Unable to find index: ", key.Text());
    TriggerRebind();
}

// The qualified call skips the override in ContextListWithPrefix, which would ignore this key
// because it lacks the prefix.
void ContextList::Clear() { ContextList::RemoveKey(ContextKey(CLEAR_LIST_STR)); }

void ContextList::Replace(const std::vector<Ref<Context>>& children) {
    std::vector<ContextEntry> old;
    for (const Ref<Context>& child : children) old.emplace_back(ContextValue(child));
    // After the swap, `old` holds the former elements and keeps them until the rebind is over.
    mData.swap(old);
    TriggerRebind();
}

void ContextList::RemoveValue(ContextValue value) {
    if (std::erase_if(mData, [&](const ContextEntry& element) { return RawValue(element) == value; }) > 0)
        TriggerRebind();
}

void ContextList::Sort(const Comparison& comparison) {
    SortBy(mData, ElementValue, comparison);
    TriggerRebind();
}

bool ContextList::NextKey(int& position, std::string& key) const {
    if (position >= ListCount()) return false;
    key.clear();
    AppendText(key, position++);
    return true;
}

// Plain values are wrapped in nodes for writing and unwrapped after reading, so an element that
// was a ValueContextNode also returns as a plain value. Null nodes are dropped, and later elements
// move up.
void ContextList::Serialize(Serializer& serializer) {
    std::vector<Ref<ContextNode>> nodes;
    for (ContextEntry& element : mData)
        nodes.emplace_back(element.Node() ? element.Node() : New<ValueContextNode>(element.Get()).Get());
    serializer.SerializeList(nodes);
    if (!serializer.IsReader()) return;
    mData.clear();
    for (const auto& node : nodes) {
        const auto* leaf = dynamic_cast<ValueContextNode*>(node.Get());
        if (node) mData.emplace_back(leaf ? leaf->GetValue() : ContextValue(node));
    }
}

// ---- ContextListWithPrefix ----

static bool TakePrefix(ContextKey& key, std::string_view prefix) {
    // With the prefix "item", "item2" becomes "2". If the prefix is missing, the key stays
    // unchanged.
    if (!key.Text().starts_with(prefix)) return false;
    key = ContextKey(key.Text().substr(prefix.size()));
    return true;
}

ContextEntry* ContextListWithPrefix::Find(const ContextKey& key, Fallbacks fallbacks) const {
    ContextKey rest = key;
    return TakePrefix(rest, mPrefix) ? ContextList::Find(rest, fallbacks) : nullptr;
}

void ContextListWithPrefix::AddValue(const ContextKey& key, ContextValue value) {
    ContextKey rest = key;
    // An empty key appends even without the prefix, but a bare "NEW" is rejected if the prefix
    // isn't empty.
    if (key.Text().empty() || TakePrefix(rest, mPrefix)) return ContextList::AddValue(rest, value);
    log.Error("Invalid context key for ContextListWithPrefix '", key.Text(), "', Key must start with '", mPrefix, "'");
    DebugUtils::Break("Invalid context key for ContextListWithPrefix (See log for more info)");
}

void ContextListWithPrefix::RemoveKey(const ContextKey& key) {
    ContextKey rest = key;
    // Keys without the prefix are ignored silently. Clearing by key takes the prefix too, as in
    // "itemCLEARALL".
    if (TakePrefix(rest, mPrefix)) ContextList::RemoveKey(rest);
}

bool ContextListWithPrefix::NextKey(int& position, std::string& key) const {
    if (!ContextList::NextKey(position, key)) return false;
    key.insert(0, mPrefix);
    return true;
}

void ContextListWithPrefix::Serialize(Serializer& serializer) {
    ContextList::Serialize(serializer);
    serializer.SerializeString(mPrefix);
}

// ---- ContextStaticTypedList ----

template <class T> bool ContextStaticTypedList<T>::ToPosition(std::string_view key, int& position) const {
    int number = 0;
    if (!key.starts_with(mPrefix) || !FromText(key.substr(mPrefix.size()), number)) return false;
    // Subtracts in 64 bits, as the difference may not fit into an int, then clamps it. With the
    // first key 1, number 3 gives position 2, and 0 or less gives -1, which callers treat as
    // before the list.
    const int64_t wide = static_cast<int64_t>(number) - mIndexStart;
    position = static_cast<int>(std::clamp<int64_t>(wide, -1, INT32_MAX));
    return true;
}

template <class T> ContextValue ContextStaticTypedList<T>::ReadKey(const ContextKey& key, ReadAs as) const {
    int position = 0;
    if (as == ReadAs::RAW && key.Text().empty()) return const_cast<ContextStaticTypedList*>(this);
    if (!ToPosition(key.Text(), position) || position < 0 || position >= ListCount()) return {};
    // if the caller needs an int, texts that aren't whole numbers count as missing
    if constexpr (std::same_as<T, std::string>) {
        int whole = 0;
        if (as == ReadAs::INT && !FromText(mData[position], whole)) return {};
    }
    return mData[position];
}

// Text is parsed when T is a number, so "12" becomes 12 in an int list. A value that doesn't fit
// throws.
template <class T> static T Convert(ContextValue value) {
    T converted{};
    bool fits = value.Read(converted);
    if (value.IsText() && !std::same_as<T, std::string>) fits = FromText(value.Text(), converted);
    if (!fits) throw Error("a list of " + std::string(TypeName<T>()) + " can't take '" + ToText(value) + "'");
    return converted;
}

template <class T> bool ContextStaticTypedList<T>::WriteKey(const ContextKey& key, ContextValue value) {
    // Converting first means that an unsuitable value throws before the list is changed, whatever
    // the key is.
    T converted = Convert<T>(value);
    int position = ListCount();
    if (key.Text() == DISTINCT_ADD_STR && ContainsValue(converted)) return true;
    // Keys for new elements are compared whole, so here "NEW" takes no prefix. A key with the
    // right prefix but no number throws, while one with another prefix is only logged.
    if (!IsNew(key.Text()) && !ToPosition(key.Text(), position)) {
        if (key.Text().starts_with(mPrefix)) throw Error("'" + std::string(key.Text()) + "' is no position in a list");
        log.Error("ContextList: Failed to set key '", key.Text(), "' as key must start with: ", mPrefix);
        return true;
    }
    // With 3 elements and the first key 1, numbers 1 to 3 replace, 4 appends and 5 throws. A
    // number below the first key appends as well.
    if (position < 0 || position == ListCount()) mData.push_back(std::move(converted));
    else if (position < ListCount()) mData[position] = std::move(converted);
    else throw Error("'" + std::string(key.Text()) + "' is behind the end of a list of " + ToText(ListCount()));
    return true;
}

// Elements behind the removed one move down, so their keys change. The key that clears the list
// has no prefix here.
template <class T> void ContextStaticTypedList<T>::RemoveKey(const ContextKey& key) {
    int position = 0;
    if (key.Text() == CLEAR_LIST_STR) mData.clear();
    else if (ToPosition(key.Text(), position) && position >= 0 && position < ListCount())
        mData.erase(mData.begin() + position);
    else if (key.Text().starts_with(mPrefix)) log.Error("ContextList: Unable to find index: ", key.Text());
    else log.Error("ContextList: Invalid key '", key.Text(), ", key must start with: ", mPrefix);
}

template <class T> void ContextStaticTypedList<T>::RemoveValue(const T& value) {
    const auto found = std::ranges::find(mData, value);
    if (found != mData.end()) mData.erase(found);
}

template <class T> void ContextStaticTypedList<T>::Sort(const Comparison& comparison) {
    SortBy(mData, [](const T& value) { return ContextValue(value); }, comparison);
}

template <class T> bool ContextStaticTypedList<T>::NextKey(int& position, std::string& key) const {
    if (position >= ListCount()) return false;
    key = mPrefix;
    // Adds the start that ToPosition subtracts, so each key made here leads back to the same
    // element.
    AppendText(key, mIndexStart + position++);
    return true;
}

template <class T> void ContextStaticTypedList<T>::Serialize(Serializer& serializer) {
    // Reading and writing share this order: prefix, first number, elements. ContextListWithPrefix
    // stores its prefix last instead.
    serializer.SerializeString(mPrefix);
    serializer.SerializeInt(mIndexStart);
    serializer.SerializeBasicList(mData);
}

// The template's larger methods are defined in this source file, so another element type needs its
// own line here to link.
template class ContextStaticTypedList<int>;
template class ContextStaticTypedList<float>;
template class ContextStaticTypedList<std::string>;

}  // namespace qd
