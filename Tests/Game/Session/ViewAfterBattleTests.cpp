#include "Game/Session/ViewAfterBattle.h"
#include "Game/Views/ViewInitParams.h"
#include <gtest/gtest.h>

namespace qd {

TEST(ViewAfterBattle, DependsOnWhereTheBattleBeganAndHowItEnded) {
    using enum ViewAfterBattle;
    const CombatInitParams fromMap, fromBase{.ReturnToBase = true, .IsForBaseTriggeredCombat = true},
        replay{.ReturnToBase = true}, defence{.ReturnToBase = true, .IsClientBase = true};

    const struct {
        const char* Name;
        const CombatInitParams& Battle;
        BattleExit Exit;
        ViewAfterBattle View;
    } ROWS[] = {
        {"over, without a report", fromMap, {.MapId = 501}, MAP},
        {"over, with one", fromMap, {.MapId = 501, .HasResult = true}, MAP},
        {"over, the base was hit", fromMap, {.MapId = 501, .HasResult = true, .IsBaseHit = true}, BASE},
        {"over, from the base", fromBase, {.HasResult = true}, BASE},
        {"left, from a map", fromMap, {.MapId = 501, .IsForced = true, .IsBaseInCombat = true}, MAP},
        {"left, from nowhere", fromMap, {.IsForced = true}, BASE},
        {"left, and nowhere to go", fromMap, {.IsForced = true, .IsBaseInCombat = true}, HOME_PLANET},
        {"left, from the base", fromBase, {.MapId = 501, .IsForced = true}, BASE},
        {"the defence is left", defence, {.MapId = 501, .IsForced = true, .IsBaseInCombat = true}, BASE},
        {"a replay is left", replay, {.IsForced = true, .IsReplay = true}, BASE},
        {"a replay is left during a raid", replay, {.IsForced = true, .IsReplay = true, .IsBaseInCombat = true},
            HOME_PLANET},
    };

    for (const auto& row : ROWS) EXPECT_EQ(FindViewAfterBattle(row.Battle, row.Exit), row.View) << row.Name;
}

}  // namespace qd
