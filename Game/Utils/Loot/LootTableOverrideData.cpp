#include "Game/Utils/Loot/LootTableOverrideData.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Text.h"

namespace qd {

static constexpr Logger overrideLog("LootHelper");

// ---- The server's line ----

std::vector<LootTableItem> LootHelper::CreateItemsForLootTableOverrides(std::string_view items) {
    std::vector<LootTableItem> result;
    for (std::string_view text : Split(items, ';')) {
        const std::vector<std::string_view> fields = Split(text, ':');
        LootTableItem& item = result.emplace_back();
        item.mBlueprint = fields.empty() ? "" : fields[0];
        // if an entry has a tier but no last version, the last version is 0
        if (fields.size() == 2 || fields.size() == 3) item.mMaximumVersion = 0;
        const auto read = [&](size_t index, const char* name, const char* longName, int& value) {
            if (index >= fields.size() || FromText(fields[index], value)) return;
            overrideLog.Error("Failed parse on ", name, " value from LootTableOverrides. Value of ", fields[index],
                " cannot be converted to an integer for item ", item.mBlueprint, ".");
            overrideLog.Remote("ERROR.LootHelper.CreateItemsForLootTableOverrides", "Parsing ", longName,
                " value for LootTableOverrides failed unexpectedly");
        };
        read(1, "tier", "tier", item.mTier);
        read(2, "minVersion", "minimumVersion", item.mMinimumVersion);
        read(3, "maxVersion", "maximumVersion", item.mMaximumVersion);
    }
    return result;
}

LootTableOverrideData LootHelper::CreateNewLootTableOverride(std::span<const std::string_view> tokens) {
    LootTableOverrideData data;
    if (tokens.size() < 8) {
        overrideLog.Error("Tokens length is too small to properly parse the message. Tokens.Length = ", tokens.size());
        overrideLog.Remote(
            "ERROR.LootHelper.CreateNewLootTableOverride", "Tokens length is too small to properly parse the message.");
        return data;
    }
    data.mName = tokens[3];
    data.mOverrideType = tokens[4];
    if (!tokens[5].empty() && !FromText(tokens[5], data.mMinimumProgress))
        overrideLog.Error("Failed parse on minimum progress value from LootTableOverrides. Value of ", tokens[5],
            " for loot override ", data.mName);
    if (!tokens[6].empty()) data.mItemOverrides = CreateItemsForLootTableOverrides(tokens[6]);
    if (!tokens[7].empty()) data.mItemRemoves = CreateItemsForLootTableOverrides(tokens[7]);
    return data;
}

// ---- The table ----

static void Write(Context& entry, const LootTableItem& item) {
    entry.SetItem("tier", item.mTier);
    entry.SetItem("minVersion", item.mMinimumVersion);
    entry.SetItem("maxVersion", item.mMaximumVersion);
}

static void Add(ContextList& list, const LootTableItem& item) {
    const auto entry = New<ContextMap>();
    entry->SetItem("type", ">!/objects." + item.mBlueprint);
    Write(*entry, item);
    list.SetItem(IContextList::ADD_TO_LIST_STR, entry);
}

static std::vector<int> Find(const ContextList& list, const LootTableItem& item) {
    std::vector<int> found;
    for (int i = 0; i < list.ListCount(); ++i) {
        const Context* entry = list.ValueAt(i).GetContext();
        if (entry && entry->GetValueOrElse("type.type", "") == item.mBlueprint) found.push_back(i);
    }
    return found;
}

void LootTableOverrideData::WriteValuesToContext(Context& lootTable) const {
    lootTable.SetItem("minimumProgressRequired", mMinimumProgress);
    const Ref<ContextList> list = lootTable.Get<ContextList>("items");
    if (!list) return;
    if (!ModifiesExisting()) list->Clear();
    for (const LootTableItem& item : mItemOverrides) {
        const std::vector<int> present = ModifiesExisting() ? Find(*list, item) : std::vector<int>();
        for (int index : present) Write(*list->ValueAt(index).GetContext(), item);
        if (present.empty()) Add(*list, item);
    }
    if (!ModifiesExisting()) return;
    for (const LootTableItem& item : mItemRemoves) {
        const std::vector<int> present = Find(*list, item);
        for (size_t i = present.size(); i-- > 0;) list->ClearData(ToText(present[i]));
    }
}

// ---- The player's stock ----

bool GameUtils::IsItemAtMax(const Context& item) {
    const auto number = [&](const char* path) { return int64_t(item.GetValueOrElse(path, 0)); };
    const std::string tag = item.GetValueOrElse("type.tag", "");
    bool hasSoftCap = false;
    if (tag == "Blueprint" || tag == "Resource" || tag == "Consumable")
        return GameContextUtils::GetRemainingTillMax(item.At("type"), hasSoftCap) < 1;
    return number("quantity") + number("completedItem.cur") > number("completedItem.max");
}

bool GameUtils::IsItemAtMax(std::string_view path) {
    const Context* item = Context::Root().Exists(path);
    return item && IsItemAtMax(*item);
}

}  // namespace qd
