#include "LocalServer/Fights/Snapshots.h"
#include "LocalServer/Battle/Outcome.h"

namespace qd::server {

using battle::Ship;
using battle::Squadron;
using battle::Weapon;
using Fire = comms::ComponentState::FireStatus;

static constexpr float SECONDS = Snapshots::STEP / 1000.f;

static float AngleOf(const Vector2& direction) { return std::atan2(direction.y, direction.x); }

static Fire StatusOf(const Weapon& weapon) {
    if (weapon.HasFired) return Fire::FS_FIRE;  // clients draw one shot each time they receive this value
    switch (weapon.Now) {
        case Weapon::Phase::IDLE: return Fire::FS_NONE;
        case Weapon::Phase::WARMING_UP: return Fire::FS_BEFORE;
        case Weapon::Phase::SHOOTING: return Fire::FS_BURST_DELAY;
        default: return Fire::FS_AFTER;
    }
}

// ---- Whole states ----

void Snapshots::WriteFrame(comms::BattleState& state) const {
    state.time = STEP;
    state.serverTime = ServerTime();
    state.frameNum = mFrame;
    if (mFrame > 1)
        state.battleTime = static_cast<uint32_t>(std::max(battle::Battle::SECONDS - mBattle.Time(), 0.0) * 1000);
}

comms::PlayerState& Snapshots::AddPlayer(comms::BattleState& state, const battle::Fleet& fleet) const {
    comms::PlayerState& player = state.playerstates.Add();
    player.userid = fleet.Player;
    player.side = static_cast<uint32_t>(fleet.Side + 1);
    // Stars show how successful all attackers together are, but clients expect the whole list for each attacker.
    if (fleet.Side == 0)
        for (const int star : mBattle.Stars()) player.starstates.Add().id = static_cast<uint32_t>(star);
    return player;
}

// Writes the values of a fleet that never change.
void Snapshots::WriteFleetDetails(comms::PlayerState& player, size_t number) const {
    const battle::Fleet& fleet = mBattle.Fleets[number];
    player.playerName = fleet.Name;
    player.fleetLevel = fleet.Level;
    player.baseLevel = fleet.Level;
    if (!fleet.Template.empty()) player.fleetTemplate = fleet.Template;
    if (fleet.Faction) player.avatarId = static_cast<uint32_t>(fleet.Faction);
    if (fleet.ComesAt > mBattle.Time())
        player.joinCountdownTime = static_cast<uint32_t>((fleet.ComesAt - mBattle.Time()) * 1000);
    float full = 0;
    for (const auto& ship : mBattle.Ships)
        if (ship->Fleet == number && !ship->Parent) full += ship->Full;
    player.maxHealth = full;
}

void Snapshots::WriteWalls(comms::PlayerState& player, size_t fleet, bool isWhole) {
    mWallsFellAt.resize(mBattle.Walls.size());
    for (size_t i = 0; i < mBattle.Walls.size(); ++i) {
        const battle::Battle::Wall& wall = mBattle.Walls[i];
        if (wall.From->Fleet != fleet) continue;
        if (!wall.IsUp() && !mWallsFellAt[i]) mWallsFellAt[i] = mFrame;
        if (!isWhole && (!mWallsFellAt[i] || !IsNews(mWallsFellAt[i]))) continue;
        comms::BarrierConnection& sent = player.basestate.Make().walls.Add();
        sent.emitterIndex1 = wall.From->Id;
        sent.emitterIndex2 = wall.To->Id;
        sent.isDisabled = !wall.IsUp();
    }
}

void Snapshots::WriteWhole(comms::BattleState& state) {
    mKnownFleets = std::min(mKnownFleets, mBattle.Fleets.size());
    mKnownShips = std::min(mKnownShips, mBattle.Ships.size());
    WriteFrame(state);
    state.isfullstate = true;
    state.mapId = mMapId;
    state.canEscape = true;
    state.battleDuration = static_cast<uint32_t>(battle::Battle::SECONDS * 1000);
    state.battleRadius = mBattle.Radius();
    state.shipsWeightedAverageX = mMiddle.x;
    state.shipsWeightedAverageY = mMiddle.y;
    if (mBattle.HasBase()) state.isFvB = true;
    else state.isFvF = true;
    const auto isStation = [&](const battle::Fleet& fleet) { return fleet.Side == 1 && !fleet.Template.empty(); };
    if (mBattle.HasBase() && std::ranges::any_of(mBattle.Fleets, isStation)) state.isBaseEncounter = true;
    for (size_t number = 0; number < mBattle.Fleets.size(); ++number) {
        comms::PlayerState& player = AddPlayer(state, mBattle.Fleets[number]);
        WriteFleetDetails(player, number);
        for (const auto& ship : mBattle.Ships) {
            // Lost ships are sent too, but lost drones aren't.
            if (ship->Fleet != number || (!ship->IsAlive && ship->Parent)) continue;
            SentState sent;
            sent.Since = mFrame - 1;  // one step ago, so that clients don't show drones as just launched
            sent.Beams.assign(ship->Weapons.size(), mFrame - LIT);  // turns off beams that the client may still show
            WriteShip(player, *ship, sent);
            if (ship->IsAlive) WriteBeams(player, *ship, sent);
        }
        for (const battle::Shot& shot : mBattle.Shots)
            if (shot.By->Fleet == number) WriteShot(player, shot, shot.Start);
        WriteWalls(player, number, true);
    }
}

void Snapshots::Describe(comms::CombatEntityState& entity, const Ship& ship) const {
    entity.typeId = ship.Type;
    entity.maxHealth = static_cast<uint32_t>(ship.Full);
    entity.shieldType = ship.ShieldFull > 0;
    entity.fireArcBaseRadius = ship.Radius;
    if (ship.Group >= 0) entity.groupIndex = static_cast<uint32_t>(ship.Group);
    for (size_t index = 0; index < ship.Parts.size(); ++index) {
        comms::ComponentState& component = entity.components.Add();
        component.index = static_cast<uint32_t>(index), component.componentid = ship.Parts[index].Type,
        component.slotid = ship.Parts[index].Slot;
        const auto weapon = std::ranges::find(ship.Weapons, index, &Weapon::Part);
        if (weapon == ship.Weapons.end()) continue;
        component.modminrange = weapon->Near;
        component.modmaxrange = weapon->Far;
        component.isWeaponActivated = mBattle.Time() <= weapon->OnlyUntil,
        component.isExplosionWeapon = weapon->Blast > 0;
    }
}

// ---- Ships and buildings ----

void Snapshots::WritePlace(comms::ShipState& state, const Ship& ship) const {
    state.x = ship.Place.x + mMiddle.x;
    state.y = ship.Place.y + mMiddle.y;
    state.rotation = AngleOf(ship.Heading);
}

void Snapshots::WriteShip(comms::PlayerState& player, const Ship& ship, SentState& sent) const {
    const bool isNew = IsNews(sent.Since);
    if (ship.IsBuilding()) {
        comms::ModuleState& state = player.basestate.Make().modulestates.Add();
        comms::CombatEntityState& entity = state.entity.Make();
        entity.serverInd = static_cast<uint32_t>(ship.Id);
        if (isNew) {
            Describe(entity, ship);
            state.gridX = ship.GridPlace.X, state.gridY = ship.GridPlace.Y, state.rotation = ship.GridPlace.IsTurned,
            state.noPower = !ship.GridPlace.HasPower;
            if (const std::string paint = battle::PaintOf(ship); !paint.empty()) state.skinComponentType = paint;
        }
        WriteVitals(entity, ship, sent);
        return;
    }
    comms::ShipState& state = player.fleetstate.Make().shipstates.Add();
    comms::CombatEntityState& entity = state.entity.Make();
    entity.serverInd = static_cast<uint32_t>(ship.Id);
    const bool isMoving = ship.IsAlive && glm::length(ship.Velocity) > 1;
    if (isNew) {
        Describe(entity, ship);
        if (ship.Bay) state.isSpawner = true;
        if (ship.Parent && sent.Since == mFrame) state.spawnIdle = ship.Parent->Bay->Warming;
        else if (ship.Parent) state.shipWasSpawned = true;
        if (ship.Parent) state.isPlayerSpawn = mBattle.Fleets[ship.Fleet].Player >= 1000;
    }
    if (ship.Bay) state.spawnMode = mBattle.Fleets[ship.Fleet].LaunchesCraft ? 1 : 0;
    if (ship.IsAlive || isNew) WritePlace(state, ship);
    if (isNew || isMoving != sent.IsMoving)
        state.movement = isMoving ? comms::ShipState::MovementStatus::MOVING : comms::ShipState::MovementStatus::NONE;
    sent.IsMoving = isMoving;
    sent.Place = ship.Place;
    WriteVitals(entity, ship, sent);
}

void Snapshots::WriteVitals(comms::CombatEntityState& entity, const Ship& ship, SentState& sent) const {
    const float health = ship.Health / ship.Full, shield = ship.ShieldFull > 0 ? ship.Shield / ship.ShieldFull : 0;
    if (health != sent.Health || shield != sent.Shield || ship.HasEscaped != sent.HasEscaped) sent.VitalsAt = mFrame;
    sent.Health = health;
    sent.Shield = shield;
    sent.HasEscaped = ship.HasEscaped;
    if (IsNews(sent.VitalsAt)) {
        entity.health = health;
        entity.shieldHealth = shield;
        if (ship.HasEscaped) entity.hasEscaped = true;
    }
    if (!ship.IsAlive) return;
    WriteWeapons(entity, ship, sent);
    WriteEffects(entity, ship, sent);
}

void Snapshots::WriteWeapons(comms::CombatEntityState& entity, const Ship& ship, SentState& sent) const {
    sent.Weapons.resize(ship.Weapons.size(), {Fire::FS_NONE, -AGAIN});
    for (size_t i = 0; i < ship.Weapons.size(); ++i) {
        const Weapon& weapon = ship.Weapons[i];
        auto& [last, at] = sent.Weapons[i];
        const Fire status = StatusOf(weapon);
        const double asleep = mBattle.Time() - weapon.OnlyUntil;
        if (status != last || status == Fire::FS_FIRE || (asleep > 0 && asleep <= SECONDS)) {
            last = status;
            at = mFrame;
        }
        if (!IsNews(at)) continue;
        comms::ComponentState& component = entity.components.Add();
        component.index = static_cast<uint32_t>(weapon.Part);
        component.fire = status;
        if (status == Fire::FS_BEFORE) component.beforeFireMaxTime = weapon.WarmUp;
        if (ship.IsBuilding() && weapon.TargetSquadron)
            component.direction = AngleOf(weapon.TargetSquadron->Place - ship.Place);
        else if (ship.IsBuilding() && weapon.Target) component.direction = AngleOf(weapon.Target->Place - ship.Place);
        if (weapon.OnlyUntil != battle::NEVER) component.isWeaponActivated = mBattle.Time() <= weapon.OnlyUntil;
    }
}

static bool CanLaunchDrone(const battle::Battle& battle, const Ship& ship) {
    const auto isOut = [&](const auto& other) { return other->IsAlive && other->Parent == &ship; };
    return battle.Fleets[ship.Fleet].LaunchesCraft && std::ranges::count_if(battle.Ships, isOut) < ship.Bay->Most;
}

void Snapshots::WriteEffects(comms::CombatEntityState& entity, const Ship& ship, SentState& sent) const {
    const double now = mBattle.Time();
    if (now < ship.SlowUntil) entity.effectIcons.Add().iconId = "DEBUFF_STASIS";
    if (now < ship.BrittleUntil) entity.effectIcons.Add().iconId = "DEBUFF_VULNERABLE";
    if (const bool isBurning = now < ship.BurnUntil; isBurning || sent.IsBurning) {
        enum : uint32_t { BEGINS, GOES_ON = 2, ENDS };

        comms::DotStack& stack = entity.dotStacks.Add();
        stack.id = "1";
        stack.interval = 1;
        stack.damageType = "pyro";
        stack.command = ENDS;
        if (isBurning) stack.command = sent.IsBurning ? GOES_ON : BEGINS;
        stack.intervalRatio = static_cast<float>(1 - std::fmod(ship.BurnUntil - now, 1));
        sent.IsBurning = isBurning;
    }
    if (ship.Foam && (ship.Foam->Charges != sent.Charges || now < ship.Foam->ReadyAt)) {
        sent.Charges = ship.Foam->Charges;
        sent.FoamAt = mFrame;
    }
    if (ship.Foam && IsNews(sent.FoamAt)) WriteFoam(entity, ship);
    if (ship.Stand && ship.Stand->IsOn(now)) {
        comms::ConditionalTrigger& trigger = entity.conditionalTriggers.Add();
        trigger.triggerId = ship.Parts[ship.Stand->Part].Trigger,
        trigger.componentId = ship.Parts[ship.Stand->Part].Type;
        trigger.duration = static_cast<float>(ship.Stand->Until - now);
        trigger.countdown = true;
    }
    for (const Weapon& weapon : ship.Weapons)
        if (weapon.OnlyUntil != battle::NEVER && now < weapon.OnlyUntil) {
            comms::ConditionalTrigger& trigger = entity.conditionalTriggers.Add();
            trigger.triggerId = ship.Parts[weapon.Part].Trigger;
            trigger.componentId = ship.Parts[weapon.Part].Type;
            trigger.duration = static_cast<float>(weapon.OnlyUntil - now);
            trigger.countdown = true;
        }
    if (ship.Bay && ship.Bay->At - now < ship.Bay->Warming + SECONDS && ship.Bay->At - now >= ship.Bay->Warming
        && CanLaunchDrone(mBattle, ship))
        entity.spawnWarmTime = ship.Bay->Warming;
}

void Snapshots::WriteFoam(comms::CombatEntityState& entity, const Ship& ship) const {
    enum : uint32_t { INACTIVE, ACTIVE = 2 };

    const battle::Ability& foam = *ship.Foam;
    const bool isActive = mBattle.Time() < foam.UntilEnd;
    comms::AbilityState& ability = entity.abilityStates.Add();
    ability.slotID = ship.Parts[foam.Part].Slot;
    ability.componentName = ship.Parts[foam.Part].Type;
    ability.status = isActive ? ACTIVE : INACTIVE;
    ability.numCharges = foam.Charges;
    ability.maxTimer = foam.Pause;
    ability.timer = static_cast<float>(std::max(foam.ReadyAt - mBattle.Time(), 0.0));
}

// ---- What flies ----

// Writes which beams are on and which are off. Clients show a beam until a message says that it is off. Messages can be
// lost, so each change is sent several times.
void Snapshots::WriteBeams(comms::PlayerState& player, const Ship& ship, SentState& sent) const {
    sent.Beams.resize(ship.Weapons.size(), -AGAIN);
    for (size_t i = 0; i < ship.Weapons.size(); ++i) {
        const Weapon& weapon = ship.Weapons[i];
        const bool burns = weapon.Now == Weapon::Phase::SHOOTING || weapon.HasFired;
        if (!weapon.IsBeam || (weapon.Hit.empty() && !weapon.TargetSquadron)) continue;
        if (burns) sent.Beams[i] = mFrame;
        if (!IsNews(sent.Beams[i])) continue;
        comms::BeamState& beam = player.beamstates.Add();
        beam.id = static_cast<uint32_t>(weapon.BeamId);
        beam.beamtype = ship.Parts[weapon.Part].Type;
        beam.ownerId = static_cast<uint32_t>(ship.Id);
        beam.slotId = static_cast<uint32_t>(weapon.Part);
        beam.targetMode = 0;
        beam.maxRange = weapon.Far + ship.Radius;
        if (mFrame - sent.Beams[i] >= LIT) continue;
        beam.active = true;
        const Vector2 end = (weapon.TargetSquadron ? weapon.TargetSquadron->Place : weapon.Hit.front()->Place)
            + mMiddle;
        beam.firePosX = end.x, beam.firePosY = end.y;
        if (weapon.TargetSquadron) beam.targetIds.Add() = static_cast<uint32_t>(weapon.TargetSquadron->Id);
        else
            for (const Ship* hit : weapon.Hit) beam.targetIds.Add() = static_cast<uint32_t>(hit->Id);
    }
}

// Writes a shot. `from` is the place of the ship one step ago, since clients show everything one step late.
void Snapshots::WriteShot(comms::PlayerState& player, const battle::Shot& shot, const Vector2& from) const {
    const double left = std::max(std::ceil((shot.Arrives - mBattle.Time()) / SECONDS - 0.01), 0.0) * SECONDS;
    comms::ProjectileState& state = player.projectilestates.Add();
    state.id = static_cast<uint32_t>(shot.Id);
    state.projectiletype = shot.By->Parts[shot.From->Part].Type;
    state.startX = from.x + mMiddle.x;
    state.startY = from.y + mMiddle.y;
    state.targetX = shot.Goal.x + mMiddle.x;
    state.targetY = shot.Goal.y + mMiddle.y;
    state.timeToTarget = static_cast<float>(left) + SECONDS;
    state.progress = static_cast<float>(
        (mBattle.Time() - shot.Begins) / (mBattle.Time() - shot.Begins + left + SECONDS));
    state.targetIsShip = shot.Target && !shot.Target->IsBuilding(),
    state.shipVsShip = state.targetIsShip && !shot.By->IsBuilding();
    if (shot.From->Blast > 0) state.modaoesize = shot.From->Blast;
    // without this value, clients wouldn't play the shot's sound
    state.state = comms::ProjectileState::ExplosionState::NONE;
}

void Snapshots::WriteSquadrons(comms::PlayerState& player, const Ship& ship) {
    for (const Weapon& weapon : ship.Weapons) {
        const Squadron& wing = weapon.Wing;
        if (!wing.Id) continue;
        const bool isOut = wing.Now != Squadron::Way::HANGAR;
        const bool isNew = isOut && !mSquadronsSeenAt.contains(wing.Id);
        if (isOut) mSquadronsSeenAt[wing.Id] = mFrame;
        else if (!mSquadronsSeenAt.contains(wing.Id) || !IsNews(mSquadronsSeenAt[wing.Id])) {
            mSquadronsSeenAt.erase(wing.Id);  // if the squadron is launched again, it is new to clients
            continue;
        }
        comms::StrikersState& state = player.strikersstates.Add();
        state.id = static_cast<uint32_t>(wing.Id);
        state.strikerstype = ship.Parts[weapon.Part].Type;
        state.ownerInd = static_cast<uint32_t>(ship.Id), state.slotInd = static_cast<uint32_t>(weapon.Part),
        state.slotName = ship.Parts[weapon.Part].Slot;
        state.isConditionalWeapon = false;
        state.x = wing.Place.x + mMiddle.x;
        state.y = wing.Place.y + mMiddle.y;
        state.health = std::max(wing.Health / weapon.Craft, 0.f);
        state.targetId = wing.Now == Squadron::Way::ATTACK ? static_cast<uint32_t>(wing.Target->Id) : 0;
        const bool isSpent = wing.Now == Squadron::Way::HOME || !isOut;
        if (isSpent) state.fuel = 0;
        else if (wing.Now == Squadron::Way::OUT) state.fuel = 1;
        else state.fuel = static_cast<float>((wing.Until - mBattle.Time()) / weapon.ShootingTime);
        if (wing.Health <= 0) state.hit = comms::StrikersState::StrikersHitState::HIT_DEAD;
        if (!isOut) state.status = mFrame - mSquadronsSeenAt[wing.Id] < AGAIN / 2 ? Fire::FS_LANDING : Fire::FS_NONE;
        else if (wing.Now == Squadron::Way::OUT) state.status = isNew ? Fire::FS_BEFORE : Fire::FS_BURST_DELAY;
        else state.status = wing.Now == Squadron::Way::HOME ? Fire::FS_RETURNING : Fire::FS_FIRE;
    }
}

// ---- Steps and the end ----

void Snapshots::WriteStep(comms::BattleState& state) {
    ++mFrame;
    WriteFrame(state);
    std::vector<Vector2> seen;  // the places of all ships one step ago, where clients show them now
    for (const SentState& sent : mSentStates) seen.push_back(sent.Place);
    while (mCame.size() < mBattle.Fleets.size()) mCame.push_back(mCame.size() < mKnownFleets ? mFrame - AGAIN : mFrame);
    for (size_t i = mSentStates.size(); i < mBattle.Ships.size(); ++i) {
        mSentStates.emplace_back().Since = i < mKnownShips ? mFrame - AGAIN : mFrame;
        seen.push_back(mBattle.Ships[i]->Place);
    }
    mKnownFleets = mKnownShips = 0;  // ships that arrive later must be announced to all clients
    for (size_t number = 0; number < mBattle.Fleets.size(); ++number) {
        const battle::Fleet& fleet = mBattle.Fleets[number];
        comms::PlayerState& player = AddPlayer(state, fleet);
        if (IsNews(mCame[number])) WriteFleetDetails(player, number);
        for (size_t i = 0; i < mBattle.Ships.size(); ++i) {
            const Ship& ship = *mBattle.Ships[i];
            if (ship.Fleet != number) continue;
            if (ship.IsAlive || IsNews(mSentStates[i].VitalsAt) || mSentStates[i].Health != ship.Health / ship.Full
                || mSentStates[i].HasEscaped != ship.HasEscaped)
                WriteShip(player, ship, mSentStates[i]);
            if (ship.IsAlive) WriteBeams(player, ship, mSentStates[i]);
            WriteSquadrons(player, ship);
        }
        WriteWalls(player, number, false);
        const auto write = [&](const battle::Shot& shot) {
            if (shot.By->Fleet != number || shot.Begins < mBattle.Time()) return;
            const auto by = std::ranges::find(mBattle.Ships, shot.By, [](const auto& ship) { return ship.get(); });
            WriteShot(player, shot, seen[static_cast<size_t>(by - mBattle.Ships.begin())]);
        };
        std::ranges::for_each(mBattle.Shots, write);
        std::ranges::for_each(mBattle.Landed, write);
        for (const battle::Shot& shot : mBattle.Landed) {
            if (shot.By->Fleet != number) continue;
            comms::ProjectileState& landed = player.projectilestates.Add();
            landed.id = static_cast<uint32_t>(shot.Id);
            landed.timeToTarget = SECONDS;
            landed.targetX = shot.Goal.x + mMiddle.x;
            landed.targetY = shot.Goal.y + mMiddle.y;
            landed.state = shot.Hit ? comms::ProjectileState::ExplosionState::HIT
                                    : comms::ProjectileState::ExplosionState::MAX_DIST;
            if (shot.Hit) landed.hitId = static_cast<uint32_t>(shot.Hit);
        }
        if (mBattle.HasEnded()) player.battleOutcome = mBattle.OutcomeFor(fleet.Side);
    }
}

void Snapshots::WriteReport(comms::BattleState& state, const std::string& replay) {
    ++mFrame;
    WriteFrame(state);
    state.mapId = mMapId;
    state.battleLog = battle::WriteReport(mBattle, replay);
}

}  // namespace qd::server
