#include "Game/Controllers/Combat/BattleObjectUpdater.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatBeamWeaponController.h"
#include "Game/Controllers/Combat/Weapons/CombatStrickerController.h"
#include "Game/Data/BaseNames.h"
#include "Lib/Core/Config.h"

namespace qd {

static constexpr Logger objectLog = Log::GetLoggerForClass<BattleObjectUpdater>();

// ---- Common code of all kinds ----

void BattleObjectUpdater::Report(std::string_view problem) {
    constexpr size_t MAX_REPORTS = 100;
    if (mReported.size() < MAX_REPORTS && mReported.emplace(problem).second)
        objectLog.Error("A state can't be taken in: ", problem);
}

template <class List, class Take> void BattleObjectUpdater::ForEach(const List& list, Take take) {
    for (const auto& item : list) {
        if (!mBattle.IsRound(mRound)) return;
        try {
            take(item);
        } catch (const std::exception& error) {
            if (mBattle.IsRound(mRound)) Report(error.what());
        }
    }
}

CombatObjectController* BattleObjectUpdater::CreateCombatEntity(const NewObject& object) {
    DebugUtils::Assert(Context::Root().Exists("objects." + std::string(object.Type)),
        "Unable to find type context: objects.", object.Type);
    return dynamic_cast<CombatObjectController*>(mBattle.CreateInstance(object));
}

// Some servers only send a player's side in their first message.
uint32_t BattleObjectUpdater::SideOf(const comms::PlayerState& player) const {
    const auto* known = player.side.Specified() ? nullptr : mBattle.Participants().Find(player.userid);
    return known ? known->Side() : player.side;
}

void BattleObjectUpdater::ProcessPlayerStates(const IncomingBattleState& state) {
    // An event handler may restart the battle, which calls this function again, inside the first call. The inner call
    // restores `mRound` at its end, so the first call sees that its round is over, and stops.
    const int outer = std::exchange(mRound, mBattle.Round());
    ForEach(state->playerstates, [&](const comms::PlayerState& player) {
        if (player.fleetstate) ProcessFleetStates(state, player);
        if (player.basestate) {
            ForEach(player.basestate->modulestates, [&](const auto& module) { ProcessModuleState(player, module); });
            ForEach(player.basestate->walls, [&](const auto& wall) { ProcessWall(wall); });
        }
        ForEach(player.projectilestates, [&](const auto& shot) { ProcessProjectileState(player, shot); });
        ForEach(player.strikersstates, [&](const auto& striker) { ProcessStrikerState(state, player, striker); });
    });
    // Beams come last, as the ships and buildings that fire them must exist.
    ForEach(state->playerstates, [&](const comms::PlayerState& player) {
        ForEach(player.beamstates, [&](const auto& beam) { ProcessBeamState(state, player, beam); });
    });
    mRound = outer;
}

// ---- Ships ----

void BattleObjectUpdater::ProcessFleetStates(const IncomingBattleState& state, const comms::PlayerState& player) {
    ForEach(player.fleetstate->shipstates, [&](const auto& ship) { ProcessShipState(state, player, ship); });
    if (player.userid != Config::Inst().USER_ID_INT || player.fleetstate->shipstates.empty()
        || !mBattle.IsRound(mRound))
        return;
    const bool canSpawn = std::ranges::any_of(
        mBattle.Ships(), [](const auto& ship) { return ship->Owner.IsPlayerOwnShip && ship->IsSpawnerShip(); });
    mBattle.CurrentContext()->SetItem("showSpawnShipUI", canSpawn ? 1 : 0);
}

void BattleObjectUpdater::ProcessShipState(
    const IncomingBattleState& arrived, const comms::PlayerState& player, const comms::ShipState& state) {
    const comms::PhaseScreen* fleetScreen = player.fleetstate->phaseScreen ? &*player.fleetstate->phaseScreen : nullptr;
    auto* ship = mBattle.FindByServerIndex<CombatShipController>(state.entity->serverInd);
    if (ship) return ship->ProcessState(arrived, state, fleetScreen);
    // The message that described the ship was lost. The ship is created when the server sends its description again.
    if (!state.entity->typeId.Specified()) return;
    ship = CreateShip(player, state);
    if (!ship) return;
    ship->ProcessState(arrived, state, fleetScreen);
    if (!ship->IsDisposed()) mBattle.OnNewObject.Raise(*ship);
    if (!ship->IsDisposed() && mBattle.Scene().InitShipWarped() && !ship->Warp.HasWarped()) ship->Warp.InitWorldWarp();
}

CombatShipController* BattleObjectUpdater::CreateShip(const comms::PlayerState& player, const comms::ShipState& state) {
    const comms::CombatEntityState& entity = *state.entity;
    const std::string id = ToText(*entity.serverInd);
    auto* ship = dynamic_cast<CombatShipController*>(
        CreateCombatEntity({.Id = id, .Type = entity.typeId, .Kind = CombatShipController::KIND}));
    if (!ship) return nullptr;
    const bool isOwn = player.userid == Config::Inst().USER_ID_INT;
    ship->SetServerIndex(entity.serverInd);
    ship->SetSide(SideOf(player));
    ship->Owner = {.Participant = mBattle.Participants().IndexOf(player.userid),
        .IsPlayerOwnShip = isOwn,
        .VoiceActor = isOwn ? NextVoiceActor(*ship) : 1,
        .Modifiers = {player.modifiers.begin(), player.modifiers.end()}};
    mBattle.mShips.push_back(ship);
    if (isOwn && !player.modifiers.empty()) mBattle.mFacts.OwnModifiers = ship->Owner.Modifiers;
    if (mBattle.CurrentState() == CombatState::Begun)
        ship->Status.ApplyCombatModifier(std::exchange(ship->Owner.Modifiers, {}));
    objectLog.Info("Ship serverInd ", id, " created, server position ", *state.x, " ", *state.y);
    ship->InitWorldPositionable(state, player.fleetstate->phaseScreen ? &*player.fleetstate->phaseScreen : nullptr);
    return ship;
}

int BattleObjectUpdater::NextVoiceActor(const CombatShipController& ship) {
    constexpr int FLAGSHIP_VOICE_ACTOR_INDEX = 14, CREWS = 6;
    if (ship.Node().GetValueOrElse("type.isAllianceFlagship", 0) == 1) return FLAGSHIP_VOICE_ACTOR_INDEX;
    return std::exchange(mVoiceActorCounter, mVoiceActorCounter % CREWS + 1);
}

// ---- Buildings ----

void BattleObjectUpdater::ProcessModuleState(const comms::PlayerState& player, const comms::ModuleState& state) {
    const comms::CombatEntityState& entity = *state.entity;
    Ref<CombatObjectController> object = mBattle.FindByServerIndex(entity.serverInd);
    const bool isNew = !object;
    if (isNew) {
        if (!entity.typeId.Specified()) return;
        const bool isCloud = state.nebulafieldStatus.Specified()
            && state.nebulafieldStatus == comms::ModuleState::NebulafieldStatus::NS_SPAWNED;
        if (!state.isDynamicNebula) mBattle.mFacts.BaseOwner = player.userid;
        std::optional<int> rotation;
        if (state.rotation.Specified()) rotation = state.rotation ? 1 : 0;
        object = CreateCombatEntity({.Id = ToText(*entity.serverInd),
            .Type = entity.typeId,
            .Kind = isCloud ? BaseNames::TAG_MODULE : "",
            .GridRotation = rotation});
        if (!object) return;
        object->SetServerIndex(entity.serverInd);
        object->SetSide(SideOf(player));
        if (auto* module = dynamic_cast<CombatModuleController*>(object.Get())) mBattle.mModules.emplace_back(module);
        if (auto* node = dynamic_cast<CombatBonusNodeController*>(object.Get())) node->ProcessState(state);
    }
    auto* onGrid = dynamic_cast<CombatGridPositionalController*>(object.Get());
    if (auto* module = dynamic_cast<CombatModuleController*>(object.Get())) module->ProcessState(state);
    else if (onGrid && state.gridX.Specified() && state.gridY.Specified())
        onGrid->SetGridPos({static_cast<float>(state.gridX), static_cast<float>(state.gridY)});
    if (isNew && !object->IsDisposed()) mBattle.OnNewObject.Raise(*object);
}

void BattleObjectUpdater::ProcessWall(const comms::BarrierConnection& wall) {
    auto& walls = mBattle.mFacts.Walls;
    const auto known = std::ranges::find_if(walls, [&](const auto& other) {
        return other.emitterIndex1 == wall.emitterIndex1 && other.emitterIndex2 == wall.emitterIndex2;
    });
    if (known == walls.end()) walls.push_back(wall);
    else *known = wall;
    mBattle.Scene().ProcessWallState(wall);
}

// ---- Squadrons and beams ----

void BattleObjectUpdater::ProcessStrikerState(
    const IncomingBattleState& arrived, const comms::PlayerState& player, const comms::StrikersState& state) {
    if (auto* known = mBattle.FindByServerIndex<CombatStrickerController>(state.id))
        return known->ProcessState(state, arrived.ShowAt);
    if (!state.strikerstype.Specified()) return;
    const Ref<CombatStrickerController> striker = dynamic_cast<CombatStrickerController*>(CreateCombatEntity(
        {.Id = ToText(*state.id), .Type = state.strikerstype, .Kind = CombatStrickerController::KIND}));
    if (!striker) return;
    striker->SetServerIndex(state.id);
    striker->SetSide(SideOf(player));
    striker->InitStriker(state, mBattle.FindByServerIndex(state.ownerInd));
    striker->ProcessState(state, arrived.ShowAt);
    if (!striker->IsDisposed()) mBattle.OnNewObject.Raise(*striker);
}

void BattleObjectUpdater::ProcessBeamState(
    const IncomingBattleState& arrived, const comms::PlayerState& player, const comms::BeamState& state) {
    if (!state.id.Specified()) return;
    const uint32_t id = state.id + CombatBeamWeaponController::FIRST_ID;
    if (auto* known = mBattle.FindByServerIndex<CombatBeamWeaponController>(id))
        return known->ProcessState(state, arrived.ShowAt);
    if (!state.beamtype.Specified()) return;
    const Ref<CombatBeamWeaponController> beam = dynamic_cast<CombatBeamWeaponController*>(
        CreateCombatEntity({.Id = ToText(id), .Type = state.beamtype, .Kind = CombatBeamWeaponController::KIND}));
    if (!beam) return;
    mBattle.mBeamWeapons.push_back(beam);
    beam->SetServerIndex(id);
    beam->SetSide(SideOf(player));
    beam->InitBattleState(state, mBattle.FindByServerIndex(state.ownerId));
    if (!beam->IsDisposed()) beam->ProcessState(state, arrived.ShowAt);
    if (!beam->IsDisposed()) mBattle.OnNewObject.Raise(*beam);
}

// ---- Shots ----

void BattleObjectUpdater::ProcessProjectileState(
    const comms::PlayerState& player, const comms::ProjectileState& state) {
    const bool isKnown = state.projectiletype.Specified() && state.timeToTarget.Specified();
    const uint32_t lands = mBattle.Clock().ServerTime()
        + static_cast<uint32_t>(std::max(state.timeToTarget * 1000, 0.f));
    if (isKnown && lands <= mSkipProjectilesTime) return;
    const ShooterSide ofFriend = player.userid == Config::Inst().USER_ID_INT ? ShooterSide::OWN : ShooterSide::ALLY;
    mBattle.Scene().ProcessProjectileState(
        state, mBattle.IsFriendlySide(SideOf(player)) ? ofFriend : ShooterSide::ENEMY);
}

}  // namespace qd
