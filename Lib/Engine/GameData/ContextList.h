// Containers whose keys are positions: "0", "1" and so on. Writing to the key "NEW" appends a value. "NEW_DISTINCT"
// does this only if the list doesn't contain the value. Clearing the key "CLEARALL" removes all elements.
#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <functional>

namespace qd {

// A list that components can show. Its elements are plain values or containers, or links to them.
class IContextList {
public:
    // Negative if `a` comes before `b`.
    using Comparison = std::function<int(const ContextValue& a, const ContextValue& b)>;
    static constexpr std::string_view ADD_TO_LIST_STR = "NEW", DISTINCT_ADD_STR = "NEW_DISTINCT",
                                      CLEAR_LIST_STR = "CLEARALL";

    virtual int ListCount() const = 0;
    virtual ContextValue ValueAt(int index) const = 0;    // throws if there is no such element
    virtual int FirstKey() const { return 0; }            // the key of the first element
    virtual void Sort(const Comparison& comparison) = 0;  // elements that are equal may change their order

    // Includes elements that are added meanwhile.
    void ForEachListValue(const auto& call) const {
        for (int i = 0; i < ListCount(); ++i) call(FirstKey() + i, ValueAt(i));
    }
    // For loops: `for (ContextValue value : list.GetValueIterator())`
    auto GetValueIterator() const { return Range<false>{*this}; }
    // For loops: `for (auto [index, value] : list.GetKeyValueIterator())`
    auto GetKeyValueIterator() const { return Range<true>{*this}; }
protected:
    ~IContextList() = default;
private:
    template <bool WITH_KEY> struct Range {
        struct Iterator {
            auto operator*() const {
                if constexpr (WITH_KEY) return std::pair(Index, List.ValueAt(Index));
                else return List.ValueAt(Index);
            }
            Iterator& operator++() {
                ++Index;
                return *this;
            }
            bool operator!=(std::nullptr_t) const { return Index < List.ListCount(); }
            const IContextList& List;
            int Index;
        };
        Iterator begin() const { return {List, 0}; }
        std::nullptr_t end() const { return nullptr; }
        const IContextList& List;
    };
};

// A list of values and containers. Everything that shows the list reads it anew when elements are removed, replaced or
// sorted, but not when one is appended. To change all elements, use `Replace`.
class ContextList : public Context, public IContextList {
public:
    static constexpr std::string_view COUNT_STR = "count", COUNT_BIND_STR = "[count]";
    explicit ContextList(int initialSize = 0) : Context(Is::LIST) { mData.reserve(initialSize); }
    void Clear();
    // Replaces all elements, and notifies the objects that show the list only once.
    void Replace(const std::vector<Ref<Context>>& children);
    // Removes all elements with this value. For a redirect (a reference to another path), its text is compared.
    void RemoveValue(ContextValue value);

    int ListCount() const override { return static_cast<int>(mData.size()); }
    ContextValue ValueAt(int index) const override;
    void Sort(const Comparison& comparison) override;

    ContextEntry* Find(const ContextKey& key, Fallbacks fallbacks) const override;
    ContextValue ReadKey(const ContextKey& key, ReadAs as) const override;
    void AddValue(const ContextKey& key, ContextValue value) override;
    void RemoveKey(const ContextKey& key) override;
    bool NextKey(int& position, std::string& key) const override;
    void Serialize(Serializer& serializer) override;
private:
    std::vector<ContextEntry> mData;
};

// A list with keys such as "item0" and "item1". Writing to "itemNEW" appends a value.
class ContextListWithPrefix final : public ContextList {
public:
    explicit ContextListWithPrefix(std::string_view prefix = {}, int initialSize = 0)
        : ContextList(initialSize), mPrefix(prefix) {}
    ContextEntry* Find(const ContextKey& key, Fallbacks fallbacks) const override;
    void AddValue(const ContextKey& key, ContextValue value) override;
    void RemoveKey(const ContextKey& key) override;
    bool NextKey(int& position, std::string& key) const override;
    void Serialize(Serializer& serializer) override;
private:
    std::string mPrefix;
};

// A list of many plain values. Objects can't be notified of its changes. Its keys consist of a prefix and a number,
// which begins at `indexStart`.
template <class T> class ContextStaticTypedList final : public Context, public IContextList {
public:
    explicit ContextStaticTypedList(std::string_view prefix = {}, int indexStart = 0)
        : mPrefix(prefix), mIndexStart(indexStart) {}
    bool ContainsValue(const T& value) const { return std::ranges::find(mData, value) != mData.end(); }
    void RemoveValue(const T& value);  // removes the first element with this value
    int GetListCount() const { return ListCount(); }

    int ListCount() const override { return static_cast<int>(mData.size()); }
    ContextValue ValueAt(int index) const override { return mData.at(index); }
    int FirstKey() const override { return mIndexStart; }
    void Sort(const Comparison& comparison) override;

    ContextValue ReadKey(const ContextKey& key, ReadAs as) const override;
    bool WriteKey(const ContextKey& key, ContextValue value) override;
    void RemoveKey(const ContextKey& key) override;
    bool NextKey(int& position, std::string& key) const override;
    void TriggerRebind() override {}
    void Serialize(Serializer& serializer) override;
private:
    // False if the key isn't a number with the right prefix. The position may be outside of the list.
    bool ToPosition(std::string_view key, int& position) const;
    std::string mPrefix;
    int mIndexStart;
    std::vector<T> mData;
};
using ContextStaticIntList = ContextStaticTypedList<int>;
using ContextStaticFloatList = ContextStaticTypedList<float>;
using ContextStaticStringList = ContextStaticTypedList<std::string>;

}  // namespace qd
