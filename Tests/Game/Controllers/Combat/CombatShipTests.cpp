/*
 * Checks how a player's ship follows the server's states through warps, jumps, construction and
 * changes of its abilities, icons and parts. A test fills in states 200 ms apart through
 * TellFlight or TellShip, runs frames with Pass, and then reads the ship's modules or the texts
 * that Of looks up. A state holds only what the test sets, so several checks depend on the ship
 * keeping what an earlier state said. Fill in a returned state before running frames.
 */
#include "QDProto/BattleCommands.h"
#include "Tests/Game/Controllers/Combat/BattleTest.h"

namespace qd {

// A battle's connection that records the player's orders.
class ListeningComms : public NullBattleComms {
public:
    // Adds one line for each order, so an empty text proves that none was sent.
    void SendCommand(comms::client::Command& command) override { Orders += ToText(command) + "\n"; }

    std::string Orders;
};

class CombatShipTest : public BattleTest {
protected:
    // Replaces the battle of BattleTest with one that uses Comms, so that tests can read its
    // orders. The ship has the server index 3, on which TellFlight and Of rely.
    CombatShipTest() {
        Battle->Dispose();
        Battle = New<CombatController>(Comms, States);
        comms::BattleState& state = Tell(200, true);
        state.battleTime = 60'000;
        NewShip(state, PLAYER, 3);
        Frame(0.01f);
        Ship = Find(3);
    }

    // Each call adds a state, even if the caller ignores the result. The constructor's state has
    // the time 200, so the first call makes the one for 400.
    comms::ShipState& TellFlight() {  // returns the ship's next state, to be filled in
        mTime += 200;
        return BattleTest::Ship(Tell(mTime), PLAYER, 3);
    }

    comms::CombatEntityState& TellShip() { return TellFlight().entity.Make(); }

    // Runs frames of 20 ms: Pass(0.2) makes 10 of them, which is the time between two states.
    void Pass(double seconds) {
        for (int i = 0; i < seconds * 50; ++i) Frame(0.02f);
    }

    std::string Of(std::string_view key) { return Shown("[instances.combat.3." + std::string(key) + "]"); }

    const Ref<ListeningComms> Comms = New<ListeningComms>();
    CombatShipController* Ship = nullptr;
private:
    uint32_t mTime = 200;
};

TEST_F(CombatShipTest, AbilitiesStartOnceTheyAreReady) {
    EXPECT_FALSE(Ship->Abilities.StartAbilityCharge());
    comms::AbilityState& foam = TellShip().abilityStates.Add();
    foam.slotID = "HI_01", foam.status = 0, foam.timer = 0.4f, foam.maxTimer = 4, foam.numCharges = 2,
    foam.componentName = "Foam";
    Frame(0.01f);
    EXPECT_EQ(Of("hasAbility") + Of("defaultAbility.numCharges") + Of("abilities.HI_01.slotId"), "12HI_01");
    // The call returns true although 0.4 s of the timer are left. Only the recorded orders show
    // whether the ability really started.
    EXPECT_TRUE(Ship->Abilities.StartAbilityCharge());
    EXPECT_EQ(Comms->Orders, "") << "an ability that isn't ready must not start";
    Pass(0.2);
    TellShip();
    Pass(0.6);
    EXPECT_TRUE(Ship->Abilities.StartAbilityCharge());
    EXPECT_NE(Comms->Orders.find("HI_01"), std::string::npos) << Comms->Orders;
}

TEST_F(CombatShipTest, AShipDestroyedDuringItsWarpDiesAfterIt) {
    Ship->Warp.InitWorldWarp();
    EXPECT_EQ(Ship->Position().x, -5000);
    for (int i = 0; i < 12; ++i) {
        comms::CombatEntityState& entity = TellShip();
        if (i == 2) entity.health = 0;
        Pass(0.2);
        // Both must change in the same step. A ship that died while still warping, or left its
        // warp before its death took effect, would fail here.
        EXPECT_EQ(Ship->Vitals.IsDead(), !Ship->Warp.IsWrapping());
    }
    EXPECT_TRUE(Ship->Vitals.IsDead());
    EXPECT_EQ(Ship->Position().x, 0);
}

TEST_F(CombatShipTest, KeepsStatusChangesThatArriveDuringItsWarp) {
    TellShip().aggroIdle = true;
    Pass(0.2);
    EXPECT_TRUE(Ship->IsShipIdle());
    Ship->Warp.InitWorldWarp();
    comms::CombatEntityState& entity = TellShip();
    entity.aggroIdle = false;
    comms::BuffSwitch& help = entity.buffs.Add();
    help.iconId = "HELP", help.on = true;
    // These states repeat neither change, so a ship that dropped what came during its warp would
    // never learn of it.
    for (int i = 0; i < 15; ++i) Pass(0.2), TellShip();
    EXPECT_FALSE(Ship->Warp.IsWrapping());
    EXPECT_FALSE(Ship->IsShipIdle());
    EXPECT_TRUE(Ship->Status.Has("HELP"));
}

TEST_F(CombatShipTest, CanReuseAnAbilityThatWasActiveDuringItsJump) {
    const auto tell = [](comms::CombatEntityState& entity, uint32_t status) {
        comms::AbilityState& jump = entity.abilityStates.Add();
        jump.slotID = "HI_01", jump.status = status, jump.timer = 0, jump.numCharges = 1;
    };
    comms::ShipState& flight = TellFlight();
    flight.movement = comms::ShipState::MovementStatus::WARPING, flight.x = 3000, flight.y = 0, flight.warpTime = 1000;
    tell(flight.entity.Make(), ShipAbility::ACTIVE);
    Pass(0.4);
    // Makes sure that the INACTIVE state below arrives during the jump and not after it.
    ASSERT_TRUE(Ship->Warp.IsWrapping());
    tell(TellShip(), ShipAbility::INACTIVE);
    for (int i = 0; i < 10; ++i) Pass(0.2), TellShip();
    EXPECT_FALSE(Ship->Warp.IsWrapping());
    EXPECT_TRUE(Ship->Abilities.First()->CanStart());
}

// A server sends only once how a ship flies after a jump. That can come before the ship is visible, or never.
TEST_F(CombatShipTest, FliesOnAfterAJump) {
    using enum comms::ShipState::MovementStatus;
    for (const bool isTold : {true, false}) {
        comms::ShipState& jump = TellFlight();
        jump.movement = WARPING, jump.x = 3000, jump.y = 0, jump.warpTime = 400;
        for (int i = 1; i <= 12; ++i) {
            Pass(0.2);
            comms::ShipState& state = TellFlight();
            // The first new position comes 400 ms after the jump's state. If isTold is false, the
            // ship must fly on from the positions alone.
            if (i == 2 && isTold) state.movement = MOVING;
            if (i >= 2) state.x = 3000 + 10 * i, state.y = 0;
        }
        Pass(0.6);
        // The last state places the ship at 3000 + 10 * 12 = 3120. One that had stayed where its
        // jump ended would still be at 3000.
        EXPECT_GT(Ship->Position().x, 3100) << isTold;
    }
}

TEST_F(CombatShipTest, ThePhaseScreenShowsItsChargeAndRemainingTime) {
    comms::CombatEntityState& entity = TellShip();
    entity.shieldType = 3;
    comms::PhaseScreen& screen = entity.phaseScreen.Make();
    screen.active = true, screen.health = 40, screen.maxHealth = 100, screen.chargeSpeed = -10,
    screen.initialMaxHealth = 200;
    Pass(0.2);
    TellShip().phaseScreen.Make().active = true;  // from this state on, the screen's charge is known
    Pass(0.2);
    EXPECT_TRUE(Ship->PhaseScreen.IsPhaseScreenEnabled());
    // A health of 40 that falls by 10 a second lasts 4 s, of which about 0.2 s are over.
    EXPECT_NEAR(Ship->PhaseScreen.GetPhaseSwitchCountDown(), 3.8f, 0.3f);
    // Both ratios refer to initialMaxHealth: about 36 of 200 is a charge of 0.18, and maxHealth,
    // 100 of 200, is a base of 0.5.
    EXPECT_NEAR(Ship->PhaseScreen.GetPhaseBarRatio().Charge, 0.18f, 0.02f);
    EXPECT_EQ(Ship->PhaseScreen.GetPhaseBarRatio().Base, 0.5f);
    EXPECT_EQ(Of("hasPhaseScreen"), "1");
}

TEST_F(CombatShipTest, ShowsTheIconOfTheEffectThatEndsNext) {
    Context& root = Context::Root();
    for (const char* type : {"GunA", "GunB"}) root.SetItem("objects." + std::string(type) + ".conditionalIcon", type);
    root.SetItem("conditionalTriggers.boost.duration", 1.f);
    comms::CombatEntityState& entity = TellShip();
    for (const auto& [type, left] : {std::pair{"GunA", 0.9f}, {"GunB", 0.5f}, {"GunC", 0.1f}}) {
        comms::ConditionalTrigger& trigger = entity.conditionalTriggers.Add();
        // The fourth letter picks out GunC. It has the least time left, but its trigger and icon
        // are not in the Context, so it must not hide GunB.
        trigger.componentId = type, trigger.triggerId = type[3] == 'C' ? "unknown" : "boost", trigger.duration = left,
        trigger.countdown = true;
    }
    // Each group of three states covers 0.6 s: first GunB is shown, then GunA, which has more time
    // left, then nothing.
    for (int i = 0; i < 3; ++i) Pass(0.2), TellShip();
    EXPECT_EQ(Of("conditionalTriggerStatus.icon") + Of("conditionalTriggerStatus.enabled"), "GunB1");
    for (int i = 0; i < 3; ++i) Pass(0.2), TellShip();
    EXPECT_EQ(Of("conditionalTriggerStatus.icon"), "GunA");
    for (int i = 0; i < 3; ++i) Pass(0.2), TellShip();
    EXPECT_EQ(Of("conditionalTriggerStatus.enabled"), "0");
}

TEST_F(CombatShipTest, ItsPartsDetermineItsRangeArmourAndSkin) {
    Context& root = Context::Root();
    root.SetItem("objects.LB.tag", "TurretInfo");
    root.SetItem("objects.HullA.type", "HullA");
    root.SetItem("objects.HullA.skins.Red.name", "Red");
    for (const auto& [type, key, value] :
        {std::tuple{"Gun", "fireAtWill", 1}, {"Lure", "fireAtWill", 0}, {"Armour", "lifeStealArmor_health", 200}})
        root.SetItem("objects." + std::string(type) + "." + key, value);
    root.SetItem("objects.Red.category", "skin");
    root.SetItem("objects.Red.type", "Red");

    // The guns together reach from the least minimum, 50, to the greatest maximum, 400. The lure's
    // 900 must not count, since its fireAtWill is 0.
    const struct {
        const char* Type;
        float Min, Max;
    } parts[] = {{"Gun", 100, 400}, {"Gun", 50, 300}, {"Lure", 0, 900}, {"Armour", 0, 0}, {"Red", 0, 0}};

    comms::CombatEntityState& entity = TellShip();
    for (const auto& [type, min, max] : parts) {
        comms::ComponentState& part = entity.components.Add();
        part.index = static_cast<uint32_t>(entity.components.size()), part.componentid = type, part.slotid = "LB_01",
        part.modminrange = min, part.modmaxrange = max;
    }
    Frame(0.2f);
    const ShipStatsFromParts::WeaponRange range = Ship->PartStats.GetMinMaxWeaponRange(FireArcGroup::WEAPON);
    EXPECT_EQ(range.Min, 50);
    EXPECT_EQ(range.Max, 400);
    EXPECT_FALSE(Ship->PartStats.GetMinMaxWeaponRange(FireArcGroup::DRONE).IsKnown());
    EXPECT_EQ(Ship->PartStats.GetMaxWeaponRange(), 400);
    EXPECT_EQ(Ship->PartStats.TotalLifeStealArmor(), 200);
    EXPECT_EQ(Of("skinId") + Of("skin.name"), "RedRed");
}

struct HeardEvent : ZelObject {
    void Note() { ++Times; }

    int Times = 0;
};

// While a ship is being built, later states already call it complete. It must be marked until its time is over.
TEST_F(CombatShipTest, IsMarkedAsUnderConstructionUntilItsTimeIsOver) {
    const Ref<HeardEvent> isMade = New<HeardEvent>();
    Ship->Spawn.OnShipSpawnComplete.Add<&HeardEvent::Note>(isMade.Get());
    TellFlight().spawnIdle = 0.6f;
    Pass(0.2);
    EXPECT_EQ(isMade->Times, 0);
    // The eight states cover 1.6 s, well past the 0.6 s of spawnIdle, and repeat the flag, yet the
    // event may come only once.
    for (int i = 0; i < 8; ++i) TellFlight().shipWasSpawned = true, Pass(0.2);
    EXPECT_EQ(isMade->Times, 1);
}

}  // namespace qd
