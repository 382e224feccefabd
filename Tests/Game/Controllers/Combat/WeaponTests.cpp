/*
 * Checks how weapons on ships and buildings, clouds, beams and squadrons follow the server's
 * states. A test describes its objects in a full first state, runs a frame, and attaches
 * ToldWeapons to the events it wants to record. Later states name an object or part by its index
 * and carry just the changes, so owner, type and slot must be remembered from the first. Take
 * returns the recorded events in order and clears them.
 */
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Weapons/CombatBeamWeaponController.h"
#include "Game/Controllers/Combat/Weapons/CombatStrickerController.h"
#include "Tests/Game/Controllers/Combat/BattleTest.h"

namespace qd {

using FireStatus = comms::ComponentState::FireStatus;

// Records a battle's events about weapons.
class ToldWeapons : public ZelObject {
public:
    void OnMessage(ObjectController::MessageForView message, ObjectController& sender) {
        Text += std::string(EnumName(message)) + " " + sender.Id() + "; ";
    }

    void OnAdded(CombatObjectController& target) { Text += "+" + target.Id() + " "; }

    void OnRemoved(CombatObjectController& target) { Text += "-" + target.Id() + " "; }

    void OnActive(bool isActive) { Text += isActive ? "on " : "off "; }

    void OnBurst() { Text += "burst "; }

    std::string Take() { return std::exchange(Text, {}); }

    std::string Text;
};

// Sets up the types that the tests share. HullA maps the slot HB to LB, and Tower has one grid
// size for each of its two rotations.
struct WeaponTest : BattleTest {
    WeaponTest() {
        Context& root = Context::Root();
        root.SetItem("objects.Gun.tag", "Weapon");
        root.SetItem("objects.Gun.delayAfterFire", 1.8f);
        root.SetItem("objects.Drones.tag", "Weapon");
        root.SetItem("objects.Drones.weaponType", "drones");
        root.SetItem("objects.LB.tag", "TurretInfo");
        root.SetItem("objects.HB.tag", "TurretInfo");
        root.SetItem("objects.HullA.weaponSlotOverrides", "HB:LB,XX");
        root.SetItem("objects.Tower.tag", "Module");
        root.SetItem("objects.Tower.gridSize", "2x3,3x2");
    }

    // Without a type, only the index is set. This is how later states refer to a part that is
    // already fitted.
    static comms::ComponentState& Part(
        comms::CombatEntityState& entity, uint32_t index, const char* type = nullptr, const char* slot = "LB_01") {
        comms::ComponentState& part = entity.components.Add();
        part.index = index;
        if (type) part.componentid = type, part.slotid = slot;
        return part;
    }

    // Adds a building to the base of FOE. Leave out the type for a building that an earlier state
    // has already described.
    static comms::ModuleState& Module(comms::BattleState& state, uint32_t index, const char* type = nullptr) {
        comms::ModuleState& module = Player(state, FOE).basestate.Make().modulestates.Add();
        module.entity.Make().serverInd = index;
        if (type) module.entity.Make().typeId = type;
        return module;
    }

    const Ref<ToldWeapons> Told = New<ToldWeapons>();
};

TEST_F(WeaponTest, ShipsFireTheirFittedWeapons) {
    comms::BattleState& first = Tell(200, true);
    comms::CombatEntityState& ship = NewShip(first, PLAYER, 3).entity.Make();
    Part(ship, 0, "Gun", "HB_01").modmaxrange = 400;
    Part(ship, 1, "Drones");
    Part(ship, 2, "Gun", "L");  // there is no slot of this name
    Part(ship, 3);              // the server hasn't sent what this part is
    Frame(0.016f);
    ASSERT_TRUE(Find(3));
    const Ref<CombatComponentController> gun = Find(3)->Fitted()->Find(0);
    ASSERT_TRUE(gun);
    // The id combines the ship's index with that of the part: part 0 of ship 3 is 30000 and part 1
    // is 30001.
    EXPECT_EQ(gun->Id(), "30000");
    EXPECT_FALSE(Find(3)->Fitted()->Find(3));
    EXPECT_EQ(
        Shown(
            "[instances.combat.30000.fullSlotId] [instances.combat.30000.finalSlotId] [instances.combat.30000.slotType.tag] [instances.combat.30000.fireArcGroup]"),
        "HB_01 LB TurretInfo 0");
    EXPECT_EQ(Shown("[instances.combat.30001.fireArcGroup] [instances.combat.3.hasWeapon]"), "1 1");

    Find(3)->OnMessageForView.Add<&ToldWeapons::OnMessage>(Told.Get());
    uint32_t time = 200;
    // The repeated FS_BEFORE gives one WeaponWarmup, but each FS_FIRE gives a WeaponFire of its
    // own. FS_NONE gives no message.
    for (const FireStatus status : {FireStatus::FS_BEFORE, FireStatus::FS_BEFORE, FireStatus::FS_FIRE,
             FireStatus::FS_FIRE, FireStatus::FS_AFTER, FireStatus::FS_NONE}) {
        comms::CombatEntityState& told = Ship(Tell(time += 200), PLAYER, 3).entity.Make();
        comms::ComponentState& state = Part(told, 0);
        state.fire = status, state.beforeFireMaxTime = 2, state.direction = -1.5707964f;
        // The drones go through the same statuses, yet no message from 30001 may appear.
        Part(told, 1).fire = status;
        Frame(0.2f);
        // The warm-up takes 2 s, so 0.2 s make 0.1 and 0.4 s make 0.2. From 800 on the gun fires
        // and the progress is back at 0.
        const std::map<uint32_t, float> progress = {{400, 0.1f}, {600, 0.2f}};
        EXPECT_NEAR(gun->GetBeforeFireProgress(), progress.contains(time) ? progress.at(time) : 0, 0.06f);
    }
    EXPECT_EQ(Told->Take(), "WeaponWarmup 30000; WeaponFire 30000; WeaponFire 30000; WeaponAfter 30000; ");
    // The server sends radians: -1.5707964 is -90 degrees, which is reported as 270.
    EXPECT_NEAR(gun->Direction(), 270, 0.01f);
    EXPECT_EQ(gun->GetBeforeFireProgress(), 0);
}

TEST_F(WeaponTest, BuildingsReportDamageAndDestructionOnce) {
    comms::ModuleState& first = Module(Tell(200, true), 41, "Tower");
    first.rotation = true, first.gridX = 4, first.gridY = 5, first.noPower = true;
    first.entity.Make().maxHealth = 100;
    Part(first.entity.Make(), 0, "Gun", "DC_01");
    Frame(0.016f);
    auto* tower = Battle->FindByServerIndex<CombatModuleController>(41);
    ASSERT_TRUE(tower);
    // The building is rotated, so the second size of 2x3,3x2 applies.
    EXPECT_EQ(tower->GridSize(), Vector2(3, 2));
    EXPECT_FALSE(tower->IsPowered());
    EXPECT_TRUE(tower->GetComponentInSlot("DC_01"));
    tower->OnMessageForView.Add<&ToldWeapons::OnMessage>(Told.Get());
    uint32_t time = 200;
    // Health falls three times before it reaches 0, but the damage may be reported only once. The
    // rise to 0.2 after the destruction must not lead to another message.
    for (const float health : {0.6f, 0.5f, 0.4f, 0.f, 0.2f}) {
        Module(Tell(time += 200), 41).entity.Make().health = health;
        Frame(0.2f);
    }
    EXPECT_EQ(Told->Take(), "OnDamaged 41; OnDeath 41; ");

    std::string charging;
    // The value depends on the status before as well as on the current one. FS_BEFORE gives 2 at
    // first but 4 after a shot, and FS_FIRE gives 0 without a warm-up but 5 after one.
    for (const FireStatus status : {FireStatus::FS_FIRE, FireStatus::FS_BEFORE, FireStatus::FS_FIRE,
             FireStatus::FS_AFTER, FireStatus::FS_BEFORE, FireStatus::FS_NONE}) {
        Part(Module(Tell(time += 200), 41).entity.Make(), 0).fire = status;
        Frame(0.2f);
        charging += Shown("[instances.combat.41.charging]");
    }
    EXPECT_EQ(charging, "025343");  // begins with 0, since the gun warms up first
    EXPECT_EQ(Shown("[instances.combat.41.framespeed]"), "0.02");
}

TEST_F(WeaponTest, CloudsHaveThePlaceAndSizeFromTheServer) {
    comms::ModuleState& cloud = Module(Tell(200, true), 45, "Gun");
    cloud.nebulafieldStatus = comms::ModuleState::NebulafieldStatus::NS_SPAWNED;
    cloud.warmUpState = 0.5f, cloud.isDynamicNebula = true, cloud.aoeSize = 300, cloud.spawnX = 500, cloud.spawnY = 700,
    cloud.dynamicDescriptor = "../../secret";
    Frame(0.016f);
    const auto* seen = Battle->FindByServerIndex<CombatModuleController>(45);
    ASSERT_TRUE(seen);
    // The server sends the centre, while the grid position is a corner. With 100 units to a cell,
    // the size is 300 / 100 = 3, and the corner is 5 - 1.5 = 3.5 and 7 - 1.5 = 5.5.
    EXPECT_EQ(seen->GridPos(), Vector2(3.5f, 5.5f));
    EXPECT_EQ(seen->GridSize(), Vector2(3, 3));
    EXPECT_EQ(seen->Field.DynamicDescriptor(), "");
    EXPECT_EQ(seen->Field.WarmUp(), 0.5f) << "players who join late must see the cloud, too";
    // The cloud came in the base state of FOE, but it must not make that player the owner of a
    // base.
    EXPECT_EQ(Battle->Facts().BaseOwner, 0);
}

TEST_F(WeaponTest, BeamsFollowTheirTargetsAndWarmUp) {
    comms::BattleState& first = Tell(200, true);
    for (uint32_t ship = 3; ship < 7; ++ship)
        Part(NewShip(first, ship == 3 ? PLAYER : FOE, ship).entity.Make(), 0, "Gun");
    Frame(0.016f);
    uint32_t time = 200;
    // Sends one state of beam 7, fired by part 0 of ship 3, and runs a frame. An empty optional
    // leaves its field unset, which differs from sending false or 0.
    const auto tell = [&](std::vector<uint32_t> targets, std::optional<bool> isActive, std::optional<float> warmUp,
                          bool hasBurst = false) {
        comms::BeamState& beam = Player(Tell(time += 200), PLAYER).beamstates.Add();
        beam.id = 7, beam.beamtype = "Gun", beam.ownerId = 3, beam.slotId = 0, beam.exBurstState = hasBurst;
        for (const uint32_t target : targets) beam.targetIds.Add() = target;
        if (isActive) beam.active = *isActive;
        if (warmUp) beam.beforeFireTime = *warmUp, beam.beforeFireMaxTime = 2;
        Frame(0.2f);
    };
    tell({}, {}, 0.5f);
    // Beams are found at 5000 plus their id, here 7.
    auto* beam = Battle->FindByServerIndex<CombatBeamWeaponController>(5007);
    ASSERT_TRUE(beam);
    EXPECT_EQ(beam->GetComponentController(), Find(3)->Fitted()->Find(0));
    EXPECT_EQ(Find(3)->Fitted()->Find(0)->Beam.Get(), beam);
    // The state gives 0.5 of 2 s, which is 0.25, and the frame of 0.2 s adds to it.
    EXPECT_GT(beam->GetBeforeFireProgress(), 0.25f);  // the first state has already begun the warm-up
    // These 5 s are longer than the whole warm-up, so they show that the progress doesn't exceed
    // 1.
    for (int i = 0; i < 100; ++i) Frame(0.05f);
    EXPECT_GT(beam->GetBeforeFireProgress(), 0.3f);
    EXPECT_LE(beam->GetBeforeFireProgress(), 1);
    beam->OnTargetAdded.Add<&ToldWeapons::OnAdded>(Told.Get());
    beam->OnTargetRemoved.Add<&ToldWeapons::OnRemoved>(Told.Get());
    beam->OnActiveStateChanged.Add<&ToldWeapons::OnActive>(Told.Get());
    beam->OnBeamWeaponBurst.Add<&ToldWeapons::OnBurst>(Told.Get());
    tell({4, 5, 99}, true, -1.f, true);
    tell({5, 6}, true, {});
    tell({}, {}, {}, true);
    // There is no ship 99, so it isn't reported. When the targets change from 4 and 5 to 6 and 5,
    // the lost one is reported before the new one, and 5 not at all. The last state asks for a
    // burst too, but the beam switches off without one.
    EXPECT_EQ(Told->Take(), "+4 +5 on burst -4 +6 -5 -6 off ");
    EXPECT_TRUE(beam->Finishing());
    // The -1 came two states earlier, and the states since then left the time unset, so it must
    // have been kept.
    EXPECT_EQ(beam->GetBeforeFireProgress(), -1);
}

TEST_F(WeaponTest, SquadronsStayOnTheirCarrierUntilTheyStart) {
    Context::Root().SetItem("objects.Drones.aoeSize", 4.f);
    comms::BattleState& first = Tell(200, true);
    Part(NewShip(first, PLAYER, 3, {50, 60}).entity.Make(), 0, "Drones");
    comms::StrikersState& begin = Player(first, PLAYER).strikersstates.Add();
    begin.id = 61, begin.strikerstype = "Drones", begin.ownerInd = 3, begin.slotInd = 0, begin.x = 1, begin.y = 2;
    Frame(0.016f);
    const auto* craft = Battle->FindByServerIndex<CombatStrickerController>(61);
    ASSERT_TRUE(craft);
    // The squadron's own state says 1 and 2, but until it starts, the place of its carrier counts.
    EXPECT_EQ(craft->Position(), Vector2(50, 60));
    EXPECT_EQ(craft->SlotName(), "LB_01");
    EXPECT_EQ(craft->Radius(), 10);
    comms::BattleState& next = Tell(400);
    Part(Ship(next, PLAYER, 3).entity.Make(), 0).fire = FireStatus::FS_FIRE;
    comms::StrikersState& flies = Player(next, PLAYER).strikersstates.Add();
    // Neither type nor owner is sent again, so the squadron must still know its hangar, part 0 of
    // ship 3, to take over its status.
    flies.id = 61, flies.x = 7, flies.y = 8, flies.hit = comms::StrikersState::StrikersHitState::HIT_DEAD;
    Frame(0.2f);
    // a squadron has the status of the hangar from which it was launched
    EXPECT_EQ(craft->Status(), FireStatus::FS_FIRE);
    EXPECT_EQ(craft->Position(), Vector2(7, 8));
    EXPECT_TRUE(craft->ParentDeath());
}

}  // namespace qd
