#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/UIControllers/Common/ColorNamed.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/Utils/Stats/ShipResistances.h"
#include "Lib/Core/Math/ColorUtils.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/Components/Table/ZelTableComponent.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(StatRows)
DESCRIBE(StatsList)
DESCRIBE(ContextStatsList)
DESCRIBE(StatsTable)
DESCRIBE(ModifiableStatsList)
DESCRIBE(ShipResistanceBars)
DESCRIBE(ResistanceBar)
DESCRIBE(StatsListItem)

static void ShowRows(SceneObject& place, const Template* row, const std::vector<StatRow>& rows,
    const std::string& other, const std::string& highest = {}) {
    if (!row) return;
    RowRecycler shown(place, row);
    for (const StatRow& stat : rows)
        if (const Ref<StatsListItem> line = shown.Next().Get<StatsListItem>()) line->Show(stat, other, highest);
}

void StatsList::SetOther(std::string_view path) {
    if (std::exchange(m_Other, path) != path) ForceFullRebind();
}

void StatsList::SetHighest(std::string_view path) {
    if (std::exchange(m_Highest, path) != path) ForceFullRebind();
}

void StatsList::SetList(std::string_view name) {
    if (std::exchange(mList, name) != name) ForceFullRebind();
}

void StatsList::UpdateValue(Context& context) {
    const std::string item = "/" + FullContextPath();
    std::string other;
    if (!m_Other.empty() && context.Exists(m_Other)) other = m_Other.starts_with('/') ? m_Other : item + "." + m_Other;
    mRows = Collect(item);
    const Context* before = other.empty() ? nullptr : Context::Root().Exists(other);
    if (before)
        for (StatRow& row : Collect(other)) {
            const bool isListed = std::ranges::find(mRows, row.Stat, &StatRow::Stat) != mRows.end();
            if (!isListed && StatRules::Compare(context, *before, row.Stat))
                mRows.push_back({.Stat = row.Stat, .Item = item, .Icon = row.Icon, .IsLost = true});
        }
    if (m_OnlyShowDifference && before)
        std::erase_if(mRows, [&](const StatRow& row) {
            const Context* node = Context::Root().Exists(row.Item);
            return !node || !StatRules::Differs(*node, *before, row.Stat);
        });
    // When two items are compared, better stats come first. While the player changes a ship, the rows keep their order.
    if (before && !other.starts_with("/dialog.shipStatsBefore."))
        std::ranges::stable_partition(mRows, [&](const StatRow& row) {
            const Context* node = Context::Root().Exists(row.Item);
            const auto change = node ? StatRules::Compare(*node, *before, row.Stat) : std::nullopt;
            return change && change->IsBetter;
        });
    ShowRows(Object(), m_Row.Get(), mRows, other, m_Highest);
}

void StatRows::Show(const std::vector<StatRow>& rows, const std::string& otherPath) {
    ShowRows(Object(), m_Row.Get(), rows, otherPath);
}

// ---- Stats of ships ----

// The keys of all numbers in the list of a ship's stats, such as "dps" and "type.speed".
static std::vector<std::string> ShipStatKeys(std::string_view list) {
    std::vector<std::string> numbers{"type.type", "isOverweight"};
    const Context* names = Context::Root().Exists("dialog.shipStats." + std::string(list));
    if (!names) return numbers;
    for (std::string_view key : names->Keys()) {
        const std::string stat = Context::Root().GetValueOrElse(
            "dialog.shipStatCategories." + names->GetValueOrElse(key, "") + ".stat", "");
        const std::string value = StatRules::NameAndValue("[" + stat + "]").second;
        if (const size_t open = value.find('['); open != value.npos)
            numbers.push_back(value.substr(open + 1, value.find_first_of(":]", open) - open - 1));
    }
    return numbers;
}

// Adds the numbers that a row's popup shows, such as how much damage the shield resists.
static void AddPopupNumbers(const Context& ship, std::vector<std::string>& numbers) {
    const GameState* state = GameState::Current();
    if (!state) return;
    for (const StatsOverflowDataItem* group : state->StatOverflowPopupData().GetOverflowDataFromContextKeys(ship))
        for (std::string_view stat : group->SupportedStatsKeys())
            if (std::string number = Context::Root().GetValueOrElse(
                    "dialog.statsCategories." + std::string(stat) + ".genericStatType", "");
                !number.empty())
                numbers.push_back(std::move(number));
}

std::string_view StatsTable::GetBindString() {
    mBindString.clear();
    for (const std::string& number : ShipStatKeys(m_ShipStatContext)) mBindString += "[" + number + "]";
    return mBindString;
}

void StatsTable::CacheStatsList() {
    Context* ship = Context::Root().Exists(FullContextPath());
    if (!ship) return;
    ShipResistances::Update(*ship);
    // several tables may be visible, so each stores the ship's earlier stats at a key of its own
    static int sNumber = 0;
    if (mCache.empty()) mCache = "dialog.shipStatsBefore." + std::to_string(++sNumber);
    Context::Root().ClearData(mCache);
    const Ref<Context> cache = Context::Root().Get(mCache);
    std::vector<std::string> numbers = ShipStatKeys(m_ShipStatContext);
    AddPopupNumbers(*ship, numbers);
    for (const std::string& number : numbers)
        if (float value = 0; !ship->Item(number).IsText() && ship->TryGetValue(number, value))
            cache->SetItem(number, value);
    SetOther("/" + mCache);
    ForceFullRebind();
}

void StatsTable::OnZelDestroy() {
    if (!mCache.empty()) Context::Root().ClearData(mCache);
    StatsList::OnZelDestroy();
}

void ModifiableStatsList::CacheStatsList() {
    for (StatsTable* table : Object().GetAllInSubtree<StatsTable>()) table->CacheStatsList();
}

void ShipResistanceBars::UpdateValue(Context& context) {
    if (!m_Row.Get()) return;
    const bool hasScreen = !context.GetValueOrElse("phaseScreen_category", "").empty();
    RowRecycler rows(Object(), m_Row.Get());
    for (const ShipResistances::Row& row : ShipResistances::Update(context))
        if (const Ref<ResistanceBar> bar = rows.Next().Get<ResistanceBar>())
            bar->Show(Context::Root().At(row.DamageType), hasScreen ? std::max(row.Shield, row.Screen) : row.Shield);
}

void ResistanceBar::Show(const Context& damageType, float resistance) {
    const float part = std::clamp(resistance, 0.f, 1.f);
    m_Fill->SetHeight(std::max(ToInt(static_cast<float>(m_Back->Height()) * part), 2));
    if (Color color; ColorUtils::TryHexToColor(damageType.GetValueOrElse("damageTypeColour", ""), color))
        m_Fill->SetColor(color);
    m_Value->SetText(ToText(static_cast<int>(std::lround(resistance * 100))));
    m_Icon->SetName(damageType.GetValueOrElse("icon", ""));
}

// ---- One row ----

void StatsListItem::Show(const StatRow& row, const std::string& otherPath, const std::string& highestPath) {
    mRow = row;
    if (mRow.Other.empty()) mRow.Other = otherPath;
    m_Path->SetPath(row.Item);
    const auto [name, value] = StatRules::NameAndValue(row.Stat);
    m_Name->SetText(row.AppliesTo.empty() ? name : name + " (" + row.AppliesTo + ")");
    const auto at = [](const std::string& path) { return path.empty() ? nullptr : Context::Root().Exists(path); };
    const Context *item = at(row.Item), *other = at(mRow.Other), *highest = at(highestPath);
    const std::string range = item && highest ? StatRules::RangeOf(*item, *highest, row.Stat) : "";
    const std::string& shown = range.empty() ? value : range;
    m_Value->SetText(row.IsLost ? "" : shown);
    if (!item) return;
    if (m_Icon) {
        m_Icon->ContextValue = row.Icon.empty() ? StatRules::IconOf(row.Stat, *item) : row.Icon;
        m_Icon->ForceFullRebind();
    }
    if (m_Change) {
        std::optional<StatRules::Change> change = other ? StatRules::Compare(*item, *other, row.Stat) : std::nullopt;
        if (row.IsLost) change = {Context::Root().Process("[/s.stat_lost]")};
        m_Change->SetText(change ? change->Text : "");
        const Color color = ColorNamed(change ? change->ColorName() : "text");
        if (const Ref<Label> label = m_Change->Object().Get<Label>()) label->SetColor(color);
        if (m_SpriteChangeIcon) {
            m_SpriteChangeIcon->Object().SetActive(change && !change->IsMixed);
            m_SpriteChangeIcon->SetName(change && change->IsMore ? "change.more" : "change.less");
            m_SpriteChangeIcon->SetColor(color);
        }
    }
    if (const Ref<Label> label = m_Value->Object().Get<Label>(); label)
        label->SetColor(ColorNamed(row.IsHighlighted ? "badLight" : "text"));
    if (m_StatsInfoButton) m_StatsInfoButton->SetActive(!row.InfoItem.empty() || !row.InfoStat.empty());
}

void StatsListItem::OnStatsListItemClick() {
    UIManager::Inst().QueueDialog(New<StatInfoInitData>(
        mRow.InfoItem, mRow.InfoStat.empty() ? StatRules::KeyOf(mRow.Stat) : mRow.InfoStat, mRow.Other));
}

}  // namespace qd
