/*
 * Checks the choice of the view after a battle as a table: how the battle was started and how it
 * ended go in, and the view to open comes out.
 */
#include "Game/Session/ViewAfterBattle.h"
#include "Game/Views/ViewInitParams.h"
#include <gtest/gtest.h>

namespace qd {

TEST(ViewAfterBattle, DependsOnWhereTheBattleBeganAndHowItEnded) {
    using enum ViewAfterBattle;
    // The flags that aren't named keep their defaults. The defence and the replay both return to
    // the base, but only the defence takes place in the client's own base.
    const CombatInitParams fromMap, fromBase{.ReturnToBase = true, .IsForBaseTriggeredCombat = true},
        replay{.ReturnToBase = true}, defence{.ReturnToBase = true, .IsClientBase = true};

    // Some neighbours differ in a single flag, which shows its effect: IsBaseHit turns MAP into
    // BASE. With IsBaseInCombat, leaving without a known map leads to HOME_PLANET instead of BASE,
    // but the defence still leads to BASE.
    const struct {
        const char* Name;
        const CombatInitParams& Battle;
        BattleExit Exit;
        ViewAfterBattle View;
    } ROWS[] = {
        {"over, without a report", fromMap, {.MapId = 501}, MAP},
        {"over, with a report", fromMap, {.MapId = 501, .HasResult = true}, MAP},
        {"over, and the base was damaged", fromMap, {.MapId = 501, .HasResult = true, .IsBaseHit = true}, BASE},
        {"over, started from the base", fromBase, {.HasResult = true}, BASE},
        {"left, started from a map", fromMap, {.MapId = 501, .IsForced = true, .IsBaseInCombat = true}, MAP},
        {"left, without a known map", fromMap, {.IsForced = true}, BASE},
        {"left, without a known map and with a battle in the base", fromMap, {.IsForced = true, .IsBaseInCombat = true},
            HOME_PLANET},
        {"left, started from the base", fromBase, {.MapId = 501, .IsForced = true}, BASE},
        {"the defence is left", defence, {.MapId = 501, .IsForced = true, .IsBaseInCombat = true}, BASE},
        {"a replay is left", replay, {.IsForced = true, .IsReplay = true}, BASE},
        {"a replay is left during a raid", replay, {.IsForced = true, .IsReplay = true, .IsBaseInCombat = true},
            HOME_PLANET},
    };

    for (const auto& row : ROWS) EXPECT_EQ(FindViewAfterBattle(row.Battle, row.Exit), row.View) << row.Name;
}

}  // namespace qd
