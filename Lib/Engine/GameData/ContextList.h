// Containers whose children are addressed by position: "0", "1" … Writing to "NEW" appends a value; writing to
// "NEW_DISTINCT" appends it unless the list has it. Clearing the key "CLEARALL" removes all.
#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <functional>

namespace qd {

// Interface of lists that components can show. If an element is a redirect, its value is the container to which it
// leads.
class IContextList {
public:
    // Returns a number below 0 when `a` comes first.
    using Comparison = std::function<int(const ContextValue& a, const ContextValue& b)>;
    static constexpr std::string_view ADD_TO_LIST_STR = "NEW", DISTINCT_ADD_STR = "NEW_DISTINCT",
                                      CLEAR_LIST_STR = "CLEARALL";

    virtual int ListCount() const = 0;
    virtual ContextValue ValueAt(int index) const = 0;    // throws when there is no such element
    virtual int FirstKey() const { return 0; }            // the number of the first element in keys
    virtual void Sort(const Comparison& comparison) = 0;  // equal elements may change places

    // Also calls `call` for elements that are added meanwhile.
    void ForEachListValue(const auto& call) const {
        for (int i = 0; i < ListCount(); ++i) call(FirstKey() + i, ValueAt(i));
    }
    // `for (ContextValue value : list.GetValueIterator())`
    auto GetValueIterator() const { return Range<false>{*this}; }
    // `for (auto [index, value] : list.GetKeyValueIterator())`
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

// A list of any values and children. Removing, clearing, replacing and sorting change which element a position means,
// so everything that is bound through the list binds again. Appending doesn't cause this. To fill the list anew, use
// `Replace`.
class ContextList : public Context, public IContextList {
public:
    static constexpr std::string_view COUNT_STR = "count", COUNT_BIND_STR = "[count]";
    explicit ContextList(int initialSize = 0) : Context(Is::LIST) { mData.reserve(initialSize); }
    void Clear();
    // Replaces all elements, and notifies what is bound only once.
    void Replace(const std::vector<Ref<Context>>& children);
    // removes every element with this value; redirects are compared by their text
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

// A `ContextList` with keys like "item0", "item1", "itemNEW".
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

// A list of plain values, for large data to which nothing binds. Its keys are a prefix and a number from `indexStart`
// on.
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
    // False when the key is no position; a position may be out of range.
    bool ToPosition(std::string_view key, int& position) const;
    std::string mPrefix;
    int mIndexStart;
    std::vector<T> mData;
};
using ContextStaticIntList = ContextStaticTypedList<int>;
using ContextStaticFloatList = ContextStaticTypedList<float>;
using ContextStaticStringList = ContextStaticTypedList<std::string>;

}  // namespace qd
