#include "Game/UIControllers/Common/DetailPane.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(DetailPane)

void DetailPane::OnCreated() { OnItemSelected({}, {}); }

void DetailPane::OnItemSelected(const Value& item, std::string_view path) {
    SetCurrentSelectedData(item);
    if (!path.empty() || !mPath.empty()) mDisappeared = path.empty() && mPath != mOrdered ? mPath : "";
    mPath = path.empty() || path.starts_with('/') ? std::string(path) : "/" + std::string(path);
    if (!mPath.empty()) m_Item->SetPath(mPath);
    m_Item->Object().SetActive(!mPath.empty());
    if (m_Nothing) m_Nothing->SetActive(mPath.empty());
    OnChosen.Raise();
}

void DetailPane::OnListChanged(DynamicZelTableComponent& list) {
    const std::string wanted = m_Wanted.empty() ? "" : Context::Root().GetValueOrElse(m_Wanted, "");
    if (!wanted.empty() && list.Data() && list.Data()->Contains(Value(wanted))) {
        Context::Root().SetItem(m_Wanted, "");
        list.Choose(Value(wanted));
    }
    // An empty list shows a text of its own, so `m_Nothing` isn't needed then.
    if (m_Nothing) m_Nothing->SetActive(mPath.empty() && list.GetNumItems() > 0);
    if (!m_ChoosesFirst || !mPath.empty()) return;
    // If the selected item has disappeared and `m_SelectsNext` is false, no other item is selected. Otherwise the
    // player's next press could act on the wrong item.
    if (list.GetNumItems() == 0) mDisappeared.clear();
    if (!m_SelectsNext && !mDisappeared.empty()) return void(list.Choose(Value(mDisappeared)));
    DynamicZelTableItem* first = list.GetVisualWithId(0);
    if (first && first->GetDataType() == DynamicZelTableItem::HEADING_TYPE) first = list.GetVisualWithId(1);
    if (first) list.OnItemClicked(Value(first->Data()), first->Path());
}

}  // namespace qd
