#include "Game/UIControllers/Common/MysteryBoxTable.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Platform/Widgets/Label.h"

namespace qd {

void MysteryBoxUtils::PopulateItemsTable(
    const MysteryBoxData& data, DynamicZelTableComponent& table, Label* contentsTitle) {
    const auto& random = data.RandomItems;
    const auto [first, last] = std::ranges::minmax_element(random, {}, &MysteryBoxItemData::RollGroup);
    const bool hasGroups = !random.empty() && (first->RollGroup != last->RollGroup || !data.AlwaysItems.empty());
    const Ref<Context> box = Context::Root().Get("objects." + data.Name);
    if (contentsTitle)
        contentsTitle->SetText(box->Process(hasGroups ? "[contentsTitleWithSubtitles]" : "[contentsTitleNormal]"));

    const auto add = [&](const std::vector<MysteryBoxItemData>& items, std::string_view title, const auto& isIn) {
        bool hasTitle = !hasGroups;
        for (const MysteryBoxItemData& item : items) {
            if (!isIn(item)) continue;
            if (!std::exchange(hasTitle, true)) table.AddItem(box->Process(title));
            table.AddItem(Ref<ZelObject>(New<MysteryBoxTableItem>(item)));
        }
    };
    const auto isFirst = [&](const MysteryBoxItemData& item) {
        return !hasGroups || item.RollGroup == first->RollGroup;
    };
    add(data.AlwaysItems, "[contentsAlwaysSubtitle]", [](const auto&) { return true; });
    add(random, "[contentsFirstGroupSubtitle]", isFirst);
    add(random, "[contentsRemainingGroupSubtitle]", std::not_fn(isFirst));
    table.OnDataUpdated();
}

}  // namespace qd
