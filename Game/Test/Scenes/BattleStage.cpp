#include "Game/Test/Scenes/BattleStage.h"
#include "Game/Controllers/Combat/BattleEnums.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Entity/Combat/Ship.h"
#include "Lib/Core/Config.h"

namespace qd {

// `FOE` is the id of the other player, `MILLISECONDS` the time between two messages of the server
static constexpr int FOE = 7, MILLISECONDS = 200;

BattleStage::BattleStage(bool isAtBase, int map) : mStates(New<FakeBattleStates>()), mIsAtBase(isAtBase), mMap(map) {
    mBattle = New<CombatController>(New<NullBattleComms>(), mStates);
    AddState();
    mBattle->Update(0.001f);
    mView = New<CombatView>(*mBattle, CombatInitParams{});
    ISceneView::Current.SetObject(mView.Get());
    mView->Init(nullptr);
}

void BattleStage::Dispose() {
    SafeDispose(mView);
    SafeDispose(mBattle);
    SceneStage::Dispose();
}

uint32_t BattleStage::AddShip() {
    mShips.emplace(mNextShip, Known{});
    return mNextShip++;
}

void BattleStage::SetShip(uint32_t ship, const ShipState& state) { mShips[ship].State = state; }

void BattleStage::RemoveShip(uint32_t ship) {
    mShips.erase(ship);
    if (CombatObjectController* controller = mBattle ? mBattle->FindByServerIndex(ship) : nullptr)
        mBattle->RemoveInstance(std::string(controller->Id()));
}

void BattleStage::AddState() {
    const Ref<comms::BattleState> state = mStates->Add();
    mTime += MILLISECONDS;
    state->time = MILLISECONDS, state->serverTime = mTime, state->frameNum = static_cast<int>(mTime / MILLISECONDS);
    if (mTime == MILLISECONDS) {
        state->isfullstate = true;
        state->isFvF = !mIsAtBase;
        state->isFvB = mIsAtBase;
        state->mapId = mMap;
        state->battleRadius = 1500;
        state->shipsWeightedAverageX = 0;
        state->shipsWeightedAverageY = 0;
    }
    for (const uint32_t side : {1u, 2u}) {
        comms::PlayerState& player = state->playerstates.Add();
        player.userid = side == 1 ? Config::Inst().USER_ID_INT : FOE;
        player.side = side;
    }
    for (auto& [number, known] : mShips) {
        comms::ShipState& ship = state->playerstates[known.State.IsOwn ? 0 : 1].fleetstate.Make().shipstates.Add();
        comms::CombatEntityState& entity = ship.entity.Make();
        entity.serverInd = number;
        entity.health = known.State.Health;
        entity.shieldHealth = known.State.Shield;
        if (!std::exchange(known.IsTold, true)) {
            entity.typeId = known.State.Type;
            for (const std::string& part : known.State.Parts) {
                comms::ComponentState& fitted = entity.components.Add();
                fitted.index = static_cast<uint32_t>(entity.components.size());
                fitted.componentid = part;
                fitted.slotid = "HI_01";
            }
        }
        known.HasScreen |= known.State.IsHidden;
        ShieldState shield = known.State.Shield > 0 ? ShieldState::Shield : ShieldState::None;
        if (known.HasScreen) shield = ShieldState::PhaseScreen;
        entity.shieldType = static_cast<uint32_t>(shield);
        comms::PhaseScreen& screen = entity.phaseScreen.Make();
        screen.active = known.State.IsHidden;
        screen.health = 1;
        screen.maxHealth = 1;
        screen.initialMaxHealth = 1;
        screen.chargeSpeed = 0;
        const Vector2 place = mView->Iso().isoToServerCoords(known.State.Place);
        const Vector2 ahead = mView->Iso().isoToServerCoords(known.State.Place + known.State.Forward) - place;
        ship.x = place.x;
        ship.y = place.y;
        ship.rotation = std::atan2(ahead.y, ahead.x);
    }
}

void BattleStage::Update(float dt) {
    constexpr float SECONDS = MILLISECONDS / 1000.f;
    mUntilNext -= dt;
    if (mUntilNext <= 0) {
        AddState();
        mUntilNext = std::max(mUntilNext + SECONDS, 0.f);
    }
    mBattle->Update(dt);
}

}  // namespace qd
