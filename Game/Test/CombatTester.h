// Shows the results of many battles between one of the player's fleets and an enemy, which a test run has written to a
// file.
#pragma once
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Platform/Base/JsonForward.h"

namespace qd {

struct DebugCombatResultJSON {
    struct PlayerResult {
        DESCRIBED_RECORD(PlayerResult)
        FIELD(std::string, id);
        FIELD(float, health) = 0;
        FIELD(float, damageReceived) = 0;
        DESCRIBED_END
    };
    struct BattleResult {
        DESCRIBED_RECORD(BattleResult)
        FIELD(float, time) = 0;  // milliseconds
        FIELD(std::vector<PlayerResult>, players);
        DESCRIBED_END
        std::string FormattedTime() const;  // minutes and seconds; seconds below 10 have one digit, such as "2:5"
    };
    struct PlayerSummary {
        DESCRIBED_RECORD(PlayerSummary)
        FIELD(std::string, id);
        FIELD(float, averageHealth) = 0;
        FIELD(float, stdDeviation) = 0;
        FIELD(float, minDamageReceived) = 0;
        FIELD(float, maxDamageReceived) = 0;
        DESCRIBED_END
    };
    struct Time {
        DESCRIBED_RECORD(Time)
        FIELD(float, averageTime) = 0;  // milliseconds
        FIELD(float, minTime) = 0;
        FIELD(float, maxTime) = 0;
        DESCRIBED_END
        std::string FormattedTime() const;  // minutes and seconds, such as "2:05"
    };
    DESCRIBED_RECORD(DebugCombatResultJSON)
    FIELD(std::vector<BattleResult>, battles);
    FIELD(std::vector<PlayerSummary>, summary);
    FIELD(Time, times);
    FIELD(std::vector<float>, angles);
    FIELD(std::string, PlayerFleetId);
    FIELD(std::string, EnemyFleetTemplate);
    FIELD(std::string, SpawnerString);
    FIELD(int, RepairTime) = 0;  // seconds
    FIELD(int, TargetLevel) = 0;
    DESCRIBED_END

    enum class Side { PLAYER, ENEMY };
    float GetSD(Side side) const;
    // Treats the values as a sample. Returns 0 for fewer than two values.
    static float CalculateStandardDeviation(const std::vector<float>& values);
    std::string FormattedRepairTime() const;  // such as "1h 02m 05s"
};

// Shows the results of trials: many battles between the same two fleets. The local server runs such a trial and writes
// a file with the results:
//     build/dev/localserver --trial "FLT_05 FLT_08 100"   (two fleets, and the number of battles)
//     ./run --show Samples/CombatTester                   (shows the results of all trials)
class DebugCombatTester : public ZelBehaviour {
    DESCRIBED(DebugCombatTester, ZelBehaviour)
    FIELD(std::string, Folder) = "build/battles";
    FIELD(std::string, Place) = "dialog.combatTester";  // the node in the data tree whose values the lists show
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Matches);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Battles);
    DESCRIBED_END
public:
    void Add(const DebugCombatResultJSON& result) const;
protected:
    void OnCreated() override;
    void OnFirstFrame() override;
private:
    void ShowBattles(const Value& match, std::string_view path);
};

}  // namespace qd
