// What a list shows. A row's data is a value: the path of a container, or an object.
#pragma once
#include "Lib/Engine/GameData/ContextList.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Value.h"

namespace qd {

class DynamicZelTableComponent;

class IZelTableDataView : public Disposable {
public:
    virtual int Count() const = 0;
    virtual Value GetItem(int index) const = 0;  // empty outside of the list
    // The kind of the item, which chooses the template of the row if there are several.
    virtual std::string GetType(int /*index*/) const { return {}; }
    virtual void AddItem(Value) {}
    virtual void RemoveItem(const Value&) {}
    virtual int IndexOf(const Value&) const { return -1; }
    bool Contains(const Value& item) const { return IndexOf(item) >= 0; }
    virtual void Clear() {}
    virtual void OnVisualsChanged() {}        // called when other rows have become visible
    WeakRef<DynamicZelTableComponent> Table;  // the table that shows this data; call its `OnDataUpdated` after changes
};

class ArrayZelTableDataView : public IZelTableDataView {
public:
    int Count() const override { return static_cast<int>(mItems.size()); }
    Value GetItem(int index) const override {
        return index >= 0 && index < Count() ? mItems[static_cast<size_t>(index)] : Value();
    }
    // for objects, the name of their class; texts that aren't paths are headings
    std::string GetType(int index) const override;
    void AddItem(Value item) override { mItems.push_back(std::move(item)); }
    void RemoveItem(const Value& item) override;
    int IndexOf(const Value& item) const override;
    void Clear() override { mItems.clear(); }
    // Sorts the items. Equal items keep their order.
    template <class Less> void SortItems(Less less) { std::ranges::stable_sort(mItems, less); }
protected:
    std::vector<Value> mItems;
};
using RosterZelTableDataView = ArrayZelTableDataView;

class FindFriendsZelTableDataView : public ArrayZelTableDataView {  // the newest first
public:
    void AddItem(Value item) override { mItems.insert(mItems.begin(), std::move(item)); }
};

}  // namespace qd
