#pragma once
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/Doors/PlayerDialogs.h"

namespace qd {

struct BattleLootItem {
    std::string Name;
    int Number;
    bool IsBlueprint;
};

// Opens a report that the client has already, with the loot of the battle. `entryId` is empty if the battle log has no
// entry for it.
struct KnownBattleReportInitData : BattleReportInitData {
    KnownBattleReportInitData(
        Ref<BattleResultDescr> report, std::vector<BattleLootItem> loot, std::string_view entryId = {})
        : BattleReportInitData(entryId), Report(std::move(report)), Loot(std::move(loot)) {}
    const Ref<BattleResultDescr> Report;
    const std::vector<BattleLootItem> Loot;
};

}  // namespace qd
