#pragma once
#include "Game/Comms/Combat/FakeBattleStates.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Math/MathUtils.h"
#include "Platform/Base/Clock.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

// For tests of a battle. The test takes the place of the server. The player 1001 fights on side 1, and the computer
// with the number 7 on side 2.
//
//     comms::BattleState& state = Tell(200);                   // the server's time in milliseconds
//     Ship(state, 1001, 3).x = 100;
//     Frame(0.016f);
//     EXPECT_EQ(Battle->FindByServerIndex<CombatShipController>(3)->Position().x, 100);
class BattleTest : public testing::Test {
protected:
    static constexpr int PLAYER = 1001, FOE = 7;
    explicit BattleTest(BattleStart start = {}) {
        Battle = New<CombatController>(New<NullBattleComms>(), States, std::move(start));
        Context::Root().SetItem("objects.HullA.health", 100.f);
    }
    ~BattleTest() override {
        Battle->Dispose();
        Config::Inst().SetPlayerId("1000");
    }
    comms::BattleState& Tell(uint32_t serverTime, bool isWhole = false) const {
        comms::BattleState& state = *States->Add();
        state.time = 200, state.serverTime = serverTime, state.frameNum = static_cast<int>(serverTime / 200);
        if (isWhole) state.isfullstate = true;
        return state;
    }
    static comms::PlayerState& Player(comms::BattleState& state, int user) {
        for (comms::PlayerState& player : state.playerstates)
            if (player.userid == user) return player;
        comms::PlayerState& player = state.playerstates.Add();
        player.userid = user, player.side = user == PLAYER ? 1 : 2;
        return player;
    }
    static comms::ShipState& Ship(comms::BattleState& state, int user, uint32_t index) {
        comms::ShipState& ship = Player(state, user).fleetstate.Make().shipstates.Add();
        ship.entity.Make().serverInd = index;
        return ship;
    }
    static comms::ShipState& NewShip(comms::BattleState& state, int user, uint32_t index, const Vector2& place = {}) {
        comms::ShipState& ship = Ship(state, user, index);
        ship.entity.Make().typeId = "HullA", ship.entity.Make().health = 1, ship.entity.Make().shieldHealth = 1;
        ship.x = place.x, ship.y = place.y, ship.rotation = 0;
        return ship;
    }
    CombatShipController* Find(uint32_t ship) const { return Battle->FindByServerIndex<CombatShipController>(ship); }
    void Frame(float seconds) {
        Time.Advance(seconds);
        Battle->Update(seconds);
        EndFrame();
    }
    static std::string Shown(std::string_view text) { return Context::Root().Process(text); }

    Clock::Manual Time;
    CapturedLog Log;
private:
    struct Beginning {
        Beginning() {
            Context::Init();
            Config::Inst().SetPlayerId("1001");
        }
    } mBeginning;
protected:
    const Ref<FakeBattleStates> States = New<FakeBattleStates>();
    Ref<CombatController> Battle;
};

}  // namespace qd
