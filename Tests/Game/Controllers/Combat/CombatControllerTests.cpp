#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Weapons/CombatBeamWeaponController.h"
#include "Platform/Base/Random.h"
#include "Tests/Game/Controllers/Combat/BattleTest.h"

namespace qd {
namespace {

// Ends the battle or begins another one during an event.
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
    void TellAll(uint32_t time) const {  // sends states of the player's ship and of an enemy
        const bool isWhole = time == 200;
        comms::BattleState& state = Tell(time, isWhole);
        if (isWhole) state.countdownTime = 100;
        else state.battleTime = 60'000;
        for (const int user : {PLAYER, FOE}) {
            const uint32_t index = user == PLAYER ? 1 : 2;
            comms::ShipState& ship = isWhole ? NewShip(state, user, index) : Ship(state, user, index);
            comms::CombatEntityState& entity = ship.entity.Make();
            ship.x = static_cast<float>(time), ship.y = 0, ship.rotation = static_cast<float>(time) / 1000;
            ship.movement = time % 400 ? comms::ShipState::MovementStatus::MOVING
                                       : comms::ShipState::MovementStatus::NONE;
            entity.health = time < 2000 ? 1 - static_cast<float>(time) / 4000 : 0,
            entity.shieldHealth = time < 1000 ? 1 : 0;
            entity.aggroRadius = 5, entity.aggroIdle = time % 400 != 0;
            entity.phaseSyncEffect = "sync", entity.damageAllocations.Add().target = 2,
            entity.damageAllocations[0].amount = 1;
            entity.spawnWarmTime = 1, entity.parentSpawnEffect = "grow", entity.spawnIdle = 0.1f;
            entity.armorHealTargetX = 1, entity.armorHealTargetY = 1, entity.armorHealthGained = 1;
            if (isWhole) ship.spawnIdle = 0.3f;
            TellGun(entity, time);
        }
        comms::ModuleState& tower = Player(state, FOE).basestate.Make().modulestates.Add();
        comms::CombatEntityState& building = tower.entity.Make();
        building.serverInd = 3, building.typeId = "Tower",
        building.health = time < 2000 ? 1 - static_cast<float>(time) / 2500 : 0;
        building.aggroRadius = 5, building.aggroIdle = time % 400 != 0, building.moduleSpawnEffect = "grow",
        building.spawnIdle = 0.1f;
        tower.gridX = 1, tower.gridY = 2, tower.skinComponentType = "red",
        tower.nebulafieldStatus = comms::ModuleState::NebulafieldStatus::NS_WARN, tower.warmUpState = 0.5f;
        TellGun(building, time);
        comms::BeamState& beam = Player(state, PLAYER).beamstates.Add();
        beam.id = 1, beam.beamtype = "Gun", beam.ownerId = 1, beam.slotId = 0, beam.active = time % 400 != 0,
        beam.exBurstState = true;
        if (time % 400) beam.targetIds.Add() = 2;
        comms::StrikersState& craft = Player(state, PLAYER).strikersstates.Add();
        craft.id = 4, craft.strikerstype = "Gun", craft.ownerInd = 1, craft.slotName = "HA_01";
        if (time >= 3000) state.battleEnd = true;
    }

    static void TellGun(comms::CombatEntityState& owner, uint32_t time) {
        comms::ComponentState& gun = owner.components.Add();
        gun.index = 0, gun.componentid = "Gun", gun.slotid = "LB_01", gun.direction = static_cast<float>(time) / 1000,
        gun.modmaxrange = static_cast<float>(time);
        gun.fire = time % 400 ? comms::ComponentState::FireStatus::FS_FIRE
                              : comms::ComponentState::FireStatus::FS_BEFORE;
    }

    void Play() {
        for (uint32_t time = 200; time <= 4000; time += 200) {
            TellAll(time);
            for (int frame = 0; frame < 10; ++frame) Frame(0.02f);
        }
    }
};

// Some battles have no visible border. The camera, the radar and a retreat still need to know their size.
TEST_F(CombatControllerTest, ABattleWithoutABorderHasASize) {
    Context::Root().SetItem("global.vars.combatRadius", 700.f);
    Tell(200, true);
    Frame(0.2f);
    EXPECT_FALSE(Battle->Facts().ShowBattleRadius);
    EXPECT_EQ(Battle->Facts().BattleRadius, 700);
}

TEST_F(CombatControllerTest, AFleetWithoutANameGetsTheNameOfItsDefinition) {
    Context::Root().SetItem("objects.FLT_02.name", "Patrol");
    comms::BattleState& state = Tell(200, true);
    Player(state, PLAYER), Player(state, FOE).fleetTemplate = "FLT_02";
    Frame(0.2f);
    EXPECT_EQ(Shown("[instances.combat.participants.1.name]"), "Patrol");
}

TEST_F(CombatControllerTest, LaterShipsAreOnTheSideOfTheirPlayer) {
    NewShip(Tell(200, true), PLAYER, 1);
    Frame(0.2f);
    comms::BattleState& state = Tell(400);
    state.playerstates.Add().userid = PLAYER;
    NewShip(state, PLAYER, 2);
    Frame(0.2f);
    ASSERT_TRUE(Find(2));
    EXPECT_TRUE(Find(2)->IsFriendlySide());
}

// Players get stars in a battle. If the server repeats a star in each state, it must count once.
TEST_F(CombatControllerTest, EachStarCountsOnce) {
    struct Listener : Disposable {
        int Heard = 0;

        void OnStar() { ++Heard; }
    };

    const auto listener = New<Listener>();
    Battle->OnStarWon.Add<&Listener::OnStar>(listener.Get());
    uint32_t time = 200;
    for (const uint32_t star : {2u, 2u, 0u, 4u, 3u}) {
        comms::BattleState& state = Tell(time, time == 200);
        Player(state, PLAYER).starstates.Add().id = star;
        Frame(0.2f);
        time += 200;
    }
    EXPECT_EQ(Shown("[instances.combat.stars.num]"), "2");
    EXPECT_EQ(listener->Heard, 2);
    Battle->Clear();
    EXPECT_EQ(Shown("[instances.combat.stars.num]"), "0");
}

// The server may report twice that a spectator comes or leaves, or that somebody leaves who wasn't there.
TEST_F(CombatControllerTest, EachSpectatorCountsOnce) {
    const struct {
        int User;
        bool Comes;
        const char* Count;
    } ROWS[] = {{5, true, "1"}, {5, true, "1"}, {6, true, "2"}, {7, false, "2"}, {5, false, "1"}, {5, false, "1"}};
    uint32_t time = 200;
    for (const auto& row : ROWS) {
        comms::SpectatorState& spectator = Tell(time, time == 200).spectatorstates.Add();
        spectator.userid = row.User, spectator.connected = row.Comes, spectator.playername = "Ilse_Varga";
        Frame(0.2f);
        EXPECT_EQ(Shown("[instances.combat.spectatorCount]"), row.Count) << time;
        time += 200;
    }
    EXPECT_EQ(Shown("[instances.combat.spectators.6.name]"), "Ilse Varga");
    EXPECT_FALSE(Context::Root().Exists("instances.combat.spectators.5"));
}

// The server may leave out names of players and spectators, and the total health. The client mustn't invent them.
TEST_F(CombatControllerTest, DoesNotInventMissingNamesAndHealth) {
    Context::Root().SetItem("instances.base.PlayerInfo.name", "Ann_Low");
    comms::BattleState& state = Tell(200, true);
    for (const uint32_t ship : {3u, 4u}) NewShip(state, FOE, ship).entity.Make().health = 0.5f;
    NewShip(state, PLAYER, 5);
    comms::SpectatorState& spectator = state.spectatorstates.Add();
    spectator.userid = 5, spectator.connected = true;
    Frame(0.2f);
    Frame(0.4f);
    EXPECT_EQ(Shown("[instances.combat.participants.1.health:p]"), "50");
    EXPECT_EQ(Shown("[instances.combat.spectators.5.name]"), "?????");
    EXPECT_EQ(Shown("[instances.combat.participants.0.name]"), "Ann Low");
}

// The server sends the total health only once. Ships that join later must be added to it.
TEST_F(CombatControllerTest, AddsLaterShipsToTheTotalHealth) {
    comms::BattleState& state = Tell(200, true);
    NewShip(state, PLAYER, 3);
    Player(state, PLAYER).maxHealth = 100;
    Frame(0.2f);
    comms::BattleState& later = Tell(400);
    Ship(later, PLAYER, 3).entity.Make().health = 0.5f;
    NewShip(later, PLAYER, 4);
    for (const uint32_t time : {600u, 800u}) Frame(0.2f), Tell(time);
    Frame(0.4f);
    EXPECT_EQ(Shown("[instances.combat.participants.0.health:p]"), "75");
}

// If the server's total already contains all ships, they mustn't be added again, or the health bar would never be full.
TEST_F(CombatControllerTest, DoesNotAddShipsTwiceToTheTotalHealth) {
    Player(Tell(200, true), PLAYER).maxHealth = 200;
    Frame(0.2f);
    for (const uint32_t ship : {3u, 4u}) {
        NewShip(Tell(200 + ship * 200), PLAYER, ship);
        Frame(0.6f);
    }
    Frame(0.4f);
    ASSERT_TRUE(Find(4));
    EXPECT_EQ(Shown("[instances.combat.participants.0.health:p]"), "100");
}

struct WatchedBattle : BattleTest {
    WatchedBattle() : BattleTest({.IsSpectator = true}) {}
};

// A computer player is always shown in the second place, even if several players come before it in the state.
TEST_F(WatchedBattle, ShowsAComputerPlayerInTheSecondPlace) {
    comms::BattleState& state = Tell(200, true);
    for (const int user : {PLAYER, PLAYER + 1, FOE}) NewShip(state, user, static_cast<uint32_t>(user));
    Frame(0.2f);
    EXPECT_EQ(Battle->Participants().IndexOf(PLAYER), 0);
    EXPECT_EQ(Battle->Participants().IndexOf(FOE), 1);
    EXPECT_EQ(Battle->Participants().IndexOf(PLAYER + 1), 2);
}

// In a recording the attacker comes first. The viewer must still be on the side of the own fleet.
TEST_F(WatchedBattle, ARecordingShowsTheViewersFleetAsFriendly) {
    comms::BattleState& state = Tell(200, true);
    for (const int user : {PLAYER + 1, PLAYER}) NewShip(state, user, static_cast<uint32_t>(user));
    Frame(0.2f);
    EXPECT_TRUE(Find(PLAYER)->IsFriendlySide());
    EXPECT_FALSE(Find(PLAYER + 1)->IsFriendlySide());
}

// Handlers of any event may end the battle or begin another one. The next frame must work, and nothing may remain.
TEST_F(CombatControllerTest, SurvivesListenersThatEndTheBattle) {
    Context::Root().SetItem("objects.Gun.tag", "Weapon");
    Context::Root().SetItem("objects.Tower.tag", "Module");
    const std::pair<const char*, Saboteur::Listen> events[] = {
#define OF_BATTLE(event) {#event, [](CombatController& battle, Saboteur& by) { battle.event.Add<&Saboteur::Act>(&by); }}
#define OF_SHIP(event)                                                                 \
    {#event, [](CombatController& battle, Saboteur& by) {                              \
         for (const auto& ship : battle.Ships()) ship->event.Add<&Saboteur::Act>(&by); \
     }}
#define OF_ALL(type, event)                                                                                 \
    {#type "." #event, [](CombatController& battle, Saboteur& by) {                                         \
         for (const auto& object : battle.FindAllObjectsOf<type>()) object->event.Add<&Saboteur::Act>(&by); \
     }}
        OF_ALL(CombatShipController, Fitted()->OnEquip), OF_ALL(CombatComponentController, OnMessageForView),
        OF_ALL(CombatComponentController, OnFireStatusChanged),
        // clang-format off
        OF_ALL(CombatComponentController, OnDirectionChanged), OF_ALL(CombatModuleController, OnMessageForView),
        OF_ALL(CombatModuleController, OnPositionUpdated), OF_ALL(CombatModuleController, OnAggroRadiusUpdated), OF_ALL(CombatModuleController, OnAggroIdleUpdated),
        OF_ALL(CombatModuleController, OnShipSpawnedFromModule), OF_ALL(CombatModuleController, Vitals.OnDeath),
        OF_ALL(CombatModuleController, Status.OnStatusModifiersUpdate), OF_ALL(CombatBeamWeaponController, OnTargetAdded),
        // clang-format on
        OF_ALL(CombatBeamWeaponController, OnTargetRemoved), OF_ALL(CombatBeamWeaponController, OnActiveStateChanged),
        OF_ALL(CombatBeamWeaponController, OnBeamWeaponBurst),
        // clang-format off
        OF_BATTLE(OnNewObject), OF_BATTLE(OnReceivedFullState), OF_BATTLE(OnBattleEnded),
        OF_SHIP(OnPositionUpdated), OF_SHIP(OnMessageForView),
        OF_SHIP(OnAggroRadiusUpdated), OF_SHIP(OnAggroIdleUpdated), OF_SHIP(Status.OnStatusModifiersUpdate),
        OF_SHIP(Vitals.OnShipDeath), OF_SHIP(Vitals.OnHealthUpdated), OF_SHIP(Vitals.OnArmorHealTargetReceived),
        OF_SHIP(Vitals.OnPhaseSyncEffectReceived), OF_SHIP(Vitals.OnDamageAllocationOccurred),
        OF_SHIP(Spawn.OnShipSpawned), OF_SHIP(Spawn.OnShipSpawnComplete), OF_SHIP(Spawn.OnParentShipPlaySpawnEffect), OF_SHIP(Spawn.OnOpening),
        // clang-format on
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

// Sends random states. The battle must go on, no number may become invalid, and a second run of the same states must
// give the same result.
TEST_F(CombatControllerTest, SurvivesRandomStates) {
    for (uint64_t seed = 1; seed <= 50; ++seed) {
        SCOPED_TRACE(seed);
        const auto play = [&] {
            Random random(seed);
            const auto maybe = [&](float chance) { return random.Unit() < chance; };
            for (uint32_t time = 200; time <= 8000; time += 200) {
                comms::BattleState& state = Tell(time, time == 200 || maybe(0.05f));
                if (maybe(0.1f)) state.serverTime = time - 400;
                if (maybe(0.1f)) state.serverTime.SetSpecified(false);
                if (time > 1000) state.battleTime = 90'000;
                for (int count = random.Range(0, 6); count > 0; --count) {
                    int user = random.Range(5, 12);
                    if (maybe(0.8f)) user = maybe(0.5f) ? PLAYER : FOE;
                    comms::ShipState& ship = Ship(state, user, static_cast<uint32_t>(random.Range(1, 9)));
                    comms::CombatEntityState& entity = ship.entity.Make();
                    if (maybe(0.5f)) entity.typeId = "HullA";
                    if (maybe(0.1f)) entity.typeId = maybe(0.5f) ? "Unknown" : "no.name";
                    if (maybe(0.5f)) entity.health = maybe(0.2f) ? 0 : random.Unit();
                    if (maybe(0.5f)) entity.shieldHealth = maybe(0.2f) ? 0 : 1;
                    if (maybe(0.8f)) ship.x = random.Range(-500.f, 500.f), ship.y = random.Range(-500.f, 500.f);
                    if (maybe(0.5f)) ship.rotation = random.Range(-10.f, 10.f);
                    if (maybe(0.5f)) ship.movement = static_cast<comms::ShipState::MovementStatus>(random.Range(0, 6));
                    if (maybe(0.3f)) ship.warpTime = static_cast<uint32_t>(random.Range(0, 900));
                    if (maybe(0.2f)) ship.spawnIdle = random.Unit();
                    if (maybe(0.3f)) entity.shieldType = static_cast<uint32_t>(random.Range(0, 6));
                    if (maybe(0.3f))
                        entity.abilityStates.Add().slotID = maybe(0.5f) ? "" : "HI_01",
                        entity.abilityStates[0].timer = 2;
                    if (maybe(0.3f))
                        entity.conditionalTriggers.Add().componentId = "HullA",
                        entity.conditionalTriggers[0].triggerId = "none";
                    if (maybe(0.3f)) entity.primeShift.Make().triggerThreshold = 5;
                    if (maybe(0.3f)) {
                        comms::PhaseScreen& screen = entity.phaseScreen.Make();
                        screen.active = maybe(0.5f), screen.chargeSpeed = random.Range(-5.f, 5.f), screen.health = 5,
                        screen.maxHealth = 9, screen.initialMaxHealth = random.Range(0, 9);
                    }
                }
                for (int frame = 0; frame < 12; ++frame) {
                    Frame(1 / 60.f);
                    for (const auto& ship : Battle->Ships())
                        EXPECT_TRUE(std::isfinite(ship->Position().x + ship->Position().y + ship->CurrRot())
                            && std::abs(length(ship->Rotation()) - 1) < 0.01f);
                }
            }
            std::string shown;
            for (const auto& ship : Battle->Ships())
                shown += fmt::format("{} {:.3f} {:.3f} {} {}\n", ship->Id(), ship->Vitals.Health(),
                    ship->Vitals.ShieldHealth(), ship->Owner.Participant,
                    Shown("[instances.combat." + ship->Id() + ".health] [instances.combat." + ship->Id()
                        + ".phaseScreen.enabled]"));
            return shown;
        };
        Battle->Dispose();
        Battle = New<CombatController>(New<NullBattleComms>(), States, BattleStart{});
        const std::string first = play();
        EXPECT_FALSE(first.empty());
        Battle->Clear();
        EXPECT_TRUE(Battle->Ships().empty());
        EXPECT_EQ(play(), first);
    }
    const std::vector<Ref<CombatShipController>> ships = Battle->Ships();
    Battle->Dispose();
    for (const auto& ship : ships) EXPECT_TRUE(ship->IsDisposed());
    EXPECT_FALSE(Context::Root().Exists("instances.combat"));
}

}  // namespace qd
