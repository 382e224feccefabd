#pragma once
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Base/Ships.h"
#include "LocalServer/Fights/Fights.h"
#include "Tests/LocalServer/BaseRulesTest.h"

namespace qd {

// For tests of battles in the player's base. `FightOut` ends them at once.
struct FightTests : BaseRulesTests {
    FightTests() {
        std::string problem;
        EXPECT_TRUE(mBattleDefinitions.Load("Content/definitions", problem)) << problem;
    }
    std::string FightOut() {  // fights all battles that have been announced
        std::string lines;
        while (!mBase->Fights.empty()) {
            const server::Fight fight = mBase->Fights.front();
            server::BaseChange base(*mBase, mDefinitions);
            battle::Battle battle(mBattleDefinitions, fight.Seed);
            if (!fight.Fleet) server::CallDefenders(base);
            server::Prepare(base, fight, server::BattlefieldCentre(base, fight), battle, mPlayer->Id);
            while (!battle.HasEnded()) battle.Step();
            mBase->Fights.erase(mBase->Fights.begin());
            server::EndFight(base, fight, battle, mPlayer->Id, "501", "replay");
            lines += base.Lines;
        }
        return lines;
    }
    void Arm(int building) {  // gives the building a turret's gun
        const int gun = 900 + building;
        mBase->Objects.push_back({.Id = gun, .Type = "WEA_REB_MOD_GRP_01_01"});
        mBase->Find(building)->Fitted = {gun}, mBase->Find(building)->Slots = {"DC_01"};
    }
    auto CountDamaged() const {
        return std::ranges::count_if(mBase->Objects,
            [](const server::BaseObject& object) { return !object.At.empty() && server::HealthOf(object) < 1; });
    }
    std::string_view StateOf(int fleet) { return server::TextIn(mBase->Find(fleet)->Values, "state"); }
    battle::BattleDefinitions mBattleDefinitions;
};

}  // namespace qd
