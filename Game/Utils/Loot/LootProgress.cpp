#include "Game/Utils/Loot/LootProgress.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

static LootProgress ProgressOf(
    const ContextList& items, const std::string& place, const CurrentLootVersions& versions) {
    // The tier of each item, and the item's index in the list, which may have any order.
    std::vector<std::pair<int, int>> order;
    for (int i = 0; i < items.ListCount(); ++i)
        if (const Context* entry = items.ValueAt(i).GetContext();
            entry && LootHelper::CanDisplayLootItem(*entry, versions))
            order.emplace_back(entry->GetValueOrElse("tier", 0), i);
    std::ranges::sort(order);

    LootProgress progress;
    for (const auto& [step, index] : order) {
        progress.Last = std::max(progress.Last, step);
        if (progress.Next.empty() && step > progress.Step) progress.Step = step, progress.Complete = 0;
        if (step != progress.Step) continue;
        if (LootHelper::IsComplete(*items.ValueAt(index).GetContext())) ++progress.Complete;
        else if (progress.Next.empty()) progress.Next = place + ".items." + ToText(index);
    }
    return progress;
}

LootProgress LootProgress::In(std::span<const std::string> tables, const CurrentLootVersions& versions) {
    LootProgress progress;
    for (const std::string& name : tables) {
        const std::string place = "lootTables." + name;
        const Context* table = Context::Root().Exists(place);
        if (!table) continue;
        const auto read = [&](const Context& from, const std::string& at) {
            const auto* items = dynamic_cast<const ContextList*>(from.Exists("items"));
            if (!items) return;
            progress = ProgressOf(*items, at, versions);
            progress.Title = from.GetValueOrElse("tableTitle", "");
            progress.Needed = from.GetValueOrElse("minimumProgressRequired", 0);
        };
        progress = {};
        read(*table, place);
        if (!table->Exists("items"))
            for (const std::string_view key : table->Keys())
                if (const Context* inner = table->Exists(std::string(key) + ".type"))
                    read(*inner, "lootTables." + inner->GetValueOrElse("type", ""));
        if (progress.Needed == 0) progress.Needed = table->GetValueOrElse("minimumProgressRequired", 0);
        const bool isOpen = progress.Step != progress.Last && progress.Complete >= progress.Needed;
        progress.Reached = progress.Step + (isOpen ? 1 : 0);
    }
    return progress;
}

}  // namespace qd
