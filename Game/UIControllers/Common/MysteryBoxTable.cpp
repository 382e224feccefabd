#include "Game/UIControllers/Common/MysteryBoxTable.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Platform/Widgets/Label.h"
#include <set>

namespace qd {

void MysteryBoxUtils::PopulateItemsTable(
    const MysteryBoxData& data, DynamicZelTableComponent& table, Label* contentsTitle) {
    const auto& random = data.RandomItems;
    std::set<int> groups;
    for (const MysteryBoxItemData& item : random) groups.insert(item.RollGroup);
    const bool hasGroups = groups.size() > 1 || (!random.empty() && !data.AlwaysItems.empty());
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
    add(data.AlwaysItems, "[contentsAlwaysSubtitle]", [](const auto&) { return true; });
    // The box contains one item of each group.
    for (const int group : groups)
        add(random, group == *groups.begin() ? "[contentsFirstGroupSubtitle]" : "[contentsRemainingGroupSubtitle]",
            [&](const MysteryBoxItemData& item) { return item.RollGroup == group; });
    table.OnDataUpdated();
}

}  // namespace qd
