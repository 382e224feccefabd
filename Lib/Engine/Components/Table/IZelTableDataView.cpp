#include "Lib/Engine/Components/Table/IZelTableDataView.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

std::string ArrayZelTableDataView::GetType(int index) const {
    const Value item = GetItem(index);
    const auto* object = item.Object<ZelObject>();
    if (object) return TypeName(typeid(*object));
    return std::string(item.Text().starts_with('/') ? DynamicZelTableItem::DEFAULT_TYPE : DynamicZelTableItem::HEADING_TYPE);
}
int ArrayZelTableDataView::IndexOf(const Value& item) const {
    const auto found = std::ranges::find(mItems, item);
    return found == mItems.end() ? -1 : static_cast<int>(found - mItems.begin());
}
void ArrayZelTableDataView::RemoveItem(const Value& item) {
    if (const int index = IndexOf(item); index >= 0) mItems.erase(mItems.begin() + index);
}

bool ContextListTableDataView::SetPath(std::string_view path) {
    const Ref<ContextList> found = dynamic_cast<ContextList*>(Context::Root().Exists(path));
    if (found) mContextList = found;
    else log.Remote("ERROR.ContextListTableDataView.Init", "Path is not a ContextList");
    return found != nullptr;
}
int ContextListTableDataView::IndexOf(const Value& item) const {
    int index = 0;
    return FromText(item.Text(), index) && index >= 0 && index < Count() ? index : -1;
}
int ContextListTableDataView::Count() const { return mContextList ? mContextList->GetValueOrElse("count", 0) : 0; }

}  // namespace qd
