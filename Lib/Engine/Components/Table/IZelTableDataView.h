// The data of a list. Each item is either a path in the data tree or an object.
#pragma once
#include "Lib/Engine/GameData/ContextList.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Value.h"

namespace qd {

class DynamicZelTableComponent;

class IZelTableDataView : public Disposable {
public:
    virtual int Count() const = 0;
    virtual Value GetItem(int index) const = 0;  // an empty value if the index is invalid
    // Returns the type of an item. `m_TableItemTypeTemplates` has a template for each type.
    virtual std::string GetType(int /*index*/) const { return {}; }
    virtual void AddItem(Value) {}
    virtual void RemoveItem(const Value&) {}
    virtual int IndexOf(const Value&) const { return -1; }
    bool Contains(const Value& item) const { return IndexOf(item) >= 0; }
    virtual void Clear() {}
    virtual void OnVisualsChanged() {}
    WeakRef<DynamicZelTableComponent> Table;  // the list that shows this data; call its `OnDataUpdated` after changes
};

class ArrayZelTableDataView : public IZelTableDataView {
public:
    int Count() const override { return static_cast<int>(mItems.size()); }
    Value GetItem(int index) const override {
        return index >= 0 && index < Count() ? mItems[static_cast<size_t>(index)] : Value();
    }
    // The type of an object is the name of its class. Paths have the default type, and all other texts are headings.
    std::string GetType(int index) const override;
    void AddItem(Value item) override { mItems.push_back(std::move(item)); }
    void RemoveItem(const Value& item) override;
    int IndexOf(const Value& item) const override;
    void Clear() override { mItems.clear(); }
    template <class Less> void SortItems(Less less) { std::ranges::stable_sort(mItems, less); }
protected:
    std::vector<Value> mItems;
};
using RosterZelTableDataView = ArrayZelTableDataView;

class FindFriendsZelTableDataView : public ArrayZelTableDataView {  // sorts the newest friends first
public:
    void AddItem(Value item) override { mItems.insert(mItems.begin(), std::move(item)); }
};

}  // namespace qd
