#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Game/Doors/Dialogs.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

DESCRIBE(StatsList)
DESCRIBE(ContextStatsList)
DESCRIBE(StatsListItem)

void StatsList::SetOther(std::string_view path) {
    if (std::exchange(m_Other, path) != path) ForceFullRebind();
}
void StatsList::UpdateValue(Context& context) {
    const std::string item = "/" + FullContextPath();
    const std::string other = m_Other.empty() || !context.Exists(m_Other) ? "" : m_Other.starts_with('/') ? m_Other : item + "." + m_Other;
    mRows = Collect(item);
    const Template* row = m_Row.Get();
    if (!row) return;
    RowsAgain rows(Object(), row);
    for (const StatRow& stat : mRows)
        if (const Ref<StatsListItem> line = rows.Next().Get<StatsListItem>()) line->Show(stat, other);
}

void StatsListItem::Show(const StatRow& row, const std::string& otherPath) {
    mRow = row;
    mOtherPath = otherPath;
    m_Path->SetPath(row.Item);
    const auto [name, value] = StatRules::NameAndValue(row.Stat);
    m_Name->SetText(name);
    m_Value->SetText(value);
    const Context* item = Context::Root().Exists(row.Item);
    const Context* other = otherPath.empty() ? nullptr : Context::Root().Exists(otherPath);
    if (!item) return;
    if (m_Icon) {
        m_Icon->ContextValue = StatRules::IconOf(row.Stat, *item);
        m_Icon->ForceFullRebind();
    }
    if (m_Change) {
        const std::optional<StatRules::Change> change = other ? StatRules::Compare(*item, *other, row.Stat) : std::nullopt;
        m_Change->SetText(change ? change->Text : "");
        const Color* color = Theme::Current().FindColor(change && change->IsBetter ? "good" : "badLight");
        if (const Ref<Label> label = m_Change->Object().Get<Label>(); label && color) label->SetColor(*color);
    }
    if (m_StatsInfoButton) m_StatsInfoButton->SetActive(!row.Info.empty() && doors::Dialogs::ShowStatInfo);
}
void StatsListItem::OnStatsListItemClick() { doors::Dialogs::ShowStatInfo(mRow.Info, StatRules::KeyOf(mRow.Stat), mOtherPath); }

}  // namespace qd
