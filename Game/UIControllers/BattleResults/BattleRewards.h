#pragma once
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include <map>

namespace qd {

class BattleResultToast;
class SceneObject;

struct BattleLootItem { std::string Name; int Number; bool IsBlueprint; };

// What battles bring. The server tells of it line by line, often before the battle's end is shown: it then waits for the battle's toast. One
// for each session.
class BattleRewards : public Disposable {
    using Text = std::string_view;
public:
    BattleRewards();
    using RewardCall = CallWith<BattleResultToast&>;
    bool Dispatch(Tokens line) { return LINES.Dispatch(*this, line); }

    // Shows how a battle went, once the player is back from it.
    void LoadBattleToast(BattleResultDescr& report);
    // A row in the toast of that battle, at once or when it comes. The next toast of another battle ends the waiting.
    void AddNewBattleReportReward(Text battleId, Ref<RewardCall> reward);
    // What the last battle has brought, for the first one who shows it.
    std::vector<BattleLootItem> TakeLastBattleLoot();
private:
    static const LineTable<BattleRewards> LINES;
    void ResponseOnBattleLootGained(Text battleId, Text type, int count, Text objectId);
    void ResponseOnMissionLootGained(Text battleId, Text item, int count);
    void ResponseOnBattleEventPointsGained(Text battleId, int points, Text eventId);
    void SetLoot(Text battleId, Text type, int count, Text objectId);
    static void TellOfLoot(Text type, Text objectId);
    void ShowWaitingToast();
    void OnCombatToastLoaded(SceneObject* toast, BattleResultDescr* report);

    Ref<BattleResultDescr> mReport;                     // of the battle that the player sees yet
    std::map<std::string, std::vector<Ref<RewardCall>>, std::less<>> mPendingBattleResultCalls;
    std::vector<BattleLootItem> mLastBattleLootItems;
    std::string mLastBattleId;
};

}  // namespace qd
