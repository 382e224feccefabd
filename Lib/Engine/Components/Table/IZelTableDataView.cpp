/*
 * Decides by which type a list item is shown, and finds or removes items by comparing values.
 */
#include "Lib/Engine/Components/Table/IZelTableDataView.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

std::string ArrayZelTableDataView::GetType(int index) const {
    const Value item = GetItem(index);
    const auto* object = item.Object<ZelObject>();
    // `typeid` looks at the object itself, so an item of a derived class gets the name of that
    // class.
    if (object) return TypeName(typeid(*object));
    return std::string(
        item.Text().starts_with('/') ? DynamicZelTableItem::DEFAULT_TYPE : DynamicZelTableItem::HEADING_TYPE);
}

int ArrayZelTableDataView::IndexOf(const Value& item) const {
    // Finds the first equal item, so `RemoveItem` erases one of several duplicates per call.
    const auto found = std::ranges::find(mItems, item);
    return found == mItems.end() ? -1 : static_cast<int>(found - mItems.begin());
}

void ArrayZelTableDataView::RemoveItem(const Value& item) {
    if (const int index = IndexOf(item); index >= 0) mItems.erase(mItems.begin() + index);
}

}  // namespace qd
