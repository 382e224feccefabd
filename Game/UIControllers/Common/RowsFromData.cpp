#include "Game/UIControllers/Common/RowsFromData.h"
#include "Lib/Engine/Components/Table/ZelTableComponent.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(RowsFromData)

SceneObject& AddRowTo(SceneObject& place, const Template& row) {
    SceneObject& object = AddChild(place, row);
    if (const auto* below = place.GetInAncestors<Widget>(); below && below->Depth())
        for (Widget* widget : object.GetAllInSubtree<Widget>(Inactive::INCLUDE))
            widget->SetDepth(widget->Depth() + below->Depth());
    // Lists that scroll are drawn by a panel of their own, so its depth must change, too.
    if (const auto* panel = place.GetInAncestors<Panel>(); panel && panel->Depth())
        for (Panel* own : object.GetAllInSubtree<Panel>(Inactive::INCLUDE))
            own->SetDepth(own->Depth() + panel->Depth());
    return object;
}

SceneObject& RowRecycler::Next() {
    SceneObject& row = mCount < mPlace.Children().size() ? *mPlace.Children()[mCount] : AddRowTo(mPlace, *mRow);
    ++mCount;
    row.SetActive(true);
    return row;
}

RowRecycler::~RowRecycler() {
    for (size_t i = mCount; i < mPlace.Children().size(); ++i) mPlace.Children()[i]->SetActive(false);
    if (auto* table = mPlace.Get<LayoutTable>()) table->RepositionLater();
    if (auto* table = mPlace.Get<ZelTableComponent>()) table->RepositionIn(1);
}

void RowsFromData::UpdateValue(Context& context) {
    const Ref<Context> rows = m_Rows.empty() ? Ref<Context>(&context) : Ref<Context>(context.Exists(m_Rows));
    const Template* row = m_Row.Get();
    std::vector<std::string> keys;
    if (rows)
        for (const std::string_view key : rows->Keys())
            if (rows->Exists(key)) keys.emplace_back(key);
    if (m_IsNumbered)
        std::ranges::stable_sort(keys, {}, [](const std::string& key) {
            int number = 0;
            return FromText(key, number) ? number : std::numeric_limits<int>::max();
        });
    if (std::ssize(keys) > m_Most) keys.resize(static_cast<size_t>(std::max(m_Most, 0)));
    if (RowRecycler shown(Object(), row); row)
        for (const std::string& key : keys)
            shown.Next().GetOrAdd<ContextPathComponent>().SetPath(
                "/" + FullContextPath() + (m_Rows.empty() ? "." : "." + m_Rows + ".") + key);
}

}  // namespace qd
