#include "Game/UIControllers/Common/SortedRows.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(SortedRows)

static bool IsDescending(std::string_view value) { return value.starts_with('-'); }

// The list is bound to all values on which its order depends, such as "[Place.ID.medals]".
std::string_view SortedRows::GetBindString() {
    mBindString.clear();
    const Ref<Context> own = Context::Root().Exists(FullContextPath());
    const Ref<Context> place = own ? own->Exists(m_Place) : nullptr;
    if (!place) return mBindString;
    std::string values = m_If ? m_If->Binds() : std::string();
    if (m_StartsAt) values += m_StartsAt->Binds();
    for (const std::string& value : m_By) values += "[" + value.substr(IsDescending(value) ? 1 : 0) + "]";
    if (!m_Heading.empty()) values += "[" + m_Heading + "]";
    for (const std::string_view key : place->Keys())
        if (place->Exists(key))
            for (const char letter : values) {
                mBindString += letter;
                if (letter == '[')
                    mBindString.append(m_Place).append(m_Place.empty() ? "" : ".").append(key).append(".");
            }
    return mBindString;
}

// Returns the number in a value, or 0 for a text. A `float` can't store large whole numbers exactly, such as dates in
// seconds.
static double NumberIn(const ContextValue& value) {
    float real = 0;
    int whole = 0;
    if (value.IsText()) return 0;
    if (value.GetKind() == ContextValue::Kind::FLOAT) return value.Read(real) ? real : 0;
    return value.Read(whole) ? whole : 0;
}

void SortedRows::UpdateValue(Context& context) {
    struct Row {
        const Context* Item;
        std::string Path, Heading;
        std::vector<std::pair<double, std::string>> Order;
    };

    std::vector<Row> rows;
    std::string start = m_Place;
    if (!m_Place.starts_with('/')) start = "/" + FullContextPath() + (m_Place.empty() ? "" : "." + m_Place);
    if (const Ref<Context> place = context.Exists(m_Place))
        for (const std::string_view key : place->Keys()) {
            const Context* item = place->Exists(key);
            // The same item may be in the data tree twice: under its own id, and as a link such as "player". It gets
            // only one row.
            const bool isLink = place->GetRawValue(key).Text().starts_with('>');
            const auto twin = std::ranges::find(rows, item, &Row::Item);
            if (twin != rows.end() && !isLink) twin->Path = start + "." + std::string(key);
            if (!item || twin != rows.end() || (m_If && !m_If->Holds(*item))) continue;
            Row& row = rows.emplace_back(
                item, start + "." + std::string(key), m_Heading.empty() ? "" : item->GetValueOrElse(m_Heading, ""));
            for (const std::string& value : m_By) {
                const ContextValue found = item->Item(value.substr(IsDescending(value) ? 1 : 0));
                auto& order = row.Order.emplace_back(NumberIn(found), "");
                if (found.IsText()) AppendLower(order.second, found.Text());
            }
        }
    std::ranges::stable_sort(rows, [&](const Row& one, const Row& other) {
        const auto [first, second] = std::ranges::mismatch(one.Order, other.Order);
        if (first == one.Order.end()) return false;
        return IsDescending(m_By[static_cast<size_t>(first - one.Order.begin())]) ? *second < *first : *first < *second;
    });
    std::vector<std::string> items;
    for (std::string heading; const Row& row : rows) {
        if (row.Heading != heading) items.push_back(heading = row.Heading);
        items.push_back(row.Path);
    }
    m_List->ShowItems(items);
    if (!m_StartsAt || mHasStarted) return;
    const auto wanted = std::ranges::find_if(rows, [this](const Row& row) { return m_StartsAt->Holds(*row.Item); });
    mHasStarted = wanted != rows.end();
    if (mHasStarted) m_List->JumpToItem(static_cast<int>(std::ranges::find(items, wanted->Path) - items.begin()));
}

}  // namespace qd
