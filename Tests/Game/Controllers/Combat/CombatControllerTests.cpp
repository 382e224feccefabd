#include "Platform/Base/Random.h"
#include "Tests/Game/Controllers/Combat/BattleTest.h"

namespace qd {
namespace {

// Does something drastic as soon as it hears of an event.
struct Saboteur : Disposable {
    using Listen = void (*)(CombatController& battle, Saboteur& by);
    Saboteur(CombatController& battle, Listen listen, bool endsIt) : Battle(&battle), ListenTo(listen), EndsIt(endsIt) {
        battle.OnNewObject.Add<&Saboteur::ResponseOnNewObject>(this);
        listen(battle, *this);
    }
    void ResponseOnNewObject() { ListenTo(*Battle, *this); }
    void Act() {
        ++Heard;
        if (EndsIt) Battle->Dispose();
        else if (Heard == 1) Battle->Clear();
    }
    const Ref<CombatController> Battle;
    const Listen ListenTo;
    const bool EndsIt;
    int Heard = 0;
};

}  // namespace

class CombatControllerTest : public BattleTest {
protected:
    void TellAll(uint32_t time) const {                 // of the player's own ship, and of an enemy
        const bool isWhole = time == 200;
        comms::BattleState& state = Tell(time, isWhole);
        if (isWhole) state.countdownTime = 100;
        else state.battleTime = 60'000;
        for (const int user : {PLAYER, FOE}) {
            const uint32_t index = user == PLAYER ? 1 : 2;
            comms::ShipState& ship = isWhole ? NewShip(state, user, index) : Ship(state, user, index);
            comms::CombatEntityState& entity = ship.entity.Make();
            ship.x = static_cast<float>(time), ship.y = 0, ship.rotation = static_cast<float>(time) / 1000;
            ship.movement = time % 400 ? comms::ShipState::MovementStatus::MOVING : comms::ShipState::MovementStatus::NONE;
            entity.health = time < 2000 ? 1 - static_cast<float>(time) / 4000 : 0, entity.shieldHealth = time < 1000 ? 1 : 0;
            entity.aggroRadius = 5, entity.aggroIdle = time % 400 != 0;
            entity.phaseSyncEffect = "sync", entity.damageAllocations.Add().target = 2, entity.damageAllocations[0].amount = 1;
            entity.spawnWarmTime = 1, entity.parentSpawnEffect = "grow", entity.spawnIdle = 0.1f;
            entity.armorHealTargetX = 1, entity.armorHealTargetY = 1, entity.armorHealthGained = 1;
            if (isWhole) ship.spawnIdle = 0.3f;
        }
        if (time >= 3000) state.battleEnd = true;
    }
    void Play() {
        for (uint32_t time = 200; time <= 4000; time += 200) {
            TellAll(time);
            for (int frame = 0; frame < 10; ++frame) Frame(0.02f);
        }
    }
};

// Whoever hears of something may end the battle, or begin it anew. The next frame runs, and nothing is left behind.
TEST_F(CombatControllerTest, AnyEventMayEndIt) {
    const std::pair<const char*, Saboteur::Listen> events[] = {
#define OF_BATTLE(event) {#event, [](CombatController& battle, Saboteur& by) { battle.event.Add<&Saboteur::Act>(&by); }}
#define OF_SHIP(event) {#event, [](CombatController& battle, Saboteur& by) { for (const auto& ship : battle.Ships()) ship->event.Add<&Saboteur::Act>(&by); }}
        OF_BATTLE(OnNewObject), OF_BATTLE(OnChangeState), OF_BATTLE(OnPlayerInCountdownChanged), OF_BATTLE(OnReceivedFullState), OF_BATTLE(OnBattleEnded),
        OF_SHIP(OnUpdate), OF_SHIP(OnPositionUpdated), OF_SHIP(OnRotationUpdated), OF_SHIP(OnDirectionUpdated), OF_SHIP(OnMessageForView),
        OF_SHIP(OnAggroRadiusUpdated), OF_SHIP(OnAggroIdleUpdated), OF_SHIP(Status.OnStatusModifierAdded), OF_SHIP(Status.OnStatusModifiersUpdate),
        OF_SHIP(Vitals.OnShipDeath), OF_SHIP(Vitals.OnHealthUpdated), OF_SHIP(Vitals.OnShieldHealthUpdated), OF_SHIP(Vitals.OnArmorHealTargetReceived),
        OF_SHIP(Vitals.OnPhaseSyncEffectReceived), OF_SHIP(Vitals.OnDamageAllocationOccurred),
        OF_SHIP(Spawn.OnShipSpawned), OF_SHIP(Spawn.OnShipSpawnComplete), OF_SHIP(Spawn.OnParentShipAnimation), OF_SHIP(Spawn.OnParentShipPlaySpawnEffect),
    };
    for (const auto& [name, listen] : events)
        for (const bool endsIt : {true, false}) {
            SCOPED_TRACE(fmt::format("{} {}", name, endsIt ? "ends it" : "begins it anew"));
            Battle->Dispose();
            while (States->NextBattleState()) {}
            Battle = New<CombatController>(New<NullBattleComms>(), States, BattleStart{});
            const Ref<Saboteur> saboteur = New<Saboteur>(*Battle, listen, endsIt);
            Play();
            EXPECT_GT(saboteur->Heard, 0);
            EXPECT_EQ(Battle->IsDisposed(), endsIt);
            Battle->Dispose();
            EXPECT_FALSE(Context::Root().Exists("instances.combat"));
        }
    EXPECT_EQ(Log.Lines().find("ERROR"), std::string::npos) << Log.Lines();
}

}  // namespace qd
