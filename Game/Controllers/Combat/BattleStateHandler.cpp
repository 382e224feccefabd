#include "Game/Controllers/Combat/BattleStateHandler.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Config.h"

namespace qd {

static constexpr Logger battleLog = Log::GetLoggerForClass<BattleStateHandler>();

static bool IsOwn(const comms::PlayerState& player) { return player.userid == Config::Inst().USER_ID_INT; }

bool BattleStateHandler::IsLegitimateBaseState(const comms::PlayerState& player) {
    return player.basestate
        && (!player.basestate->walls.empty()
            || std::ranges::any_of(player.basestate->modulestates,
                [](const comms::ModuleState& module) { return !module.isDynamicNebula; }));
}

void BattleStateHandler::ProcessState(const IncomingBattleState& state) {
    if (TakeEnd(*state)) return;
    const bool isFirst = !mBattle.HasReceivedFullState();
    if (isFirst && !state->isfullstate) return;
    const int round = mBattle.Round();
    for (const auto take :
        {&BattleStateHandler::TakeWave, &BattleStateHandler::SetUp, &BattleStateHandler::TakeParticipants,
            &BattleStateHandler::TakeSpectators, &BattleStateHandler::TakePhase}) {
        (this->*take)(*state);
        if (!mBattle.IsRound(round)) return;
    }
    mBattle.mObjectUpdater.ProcessPlayerStates(state);
    if (!isFirst || !mBattle.IsRound(round)) return;
    CheckForAIFaction();
    mBattle.SetReceivedFullState();
}

// ---- End of the battle ----

bool BattleStateHandler::TakeEnd(const comms::BattleState& state) {
    const bool hasLeft = state.battleLeave || (state.mapId.Specified() && state.battleLog.Specified());
    if (!hasLeft && !state.battleEnd) return false;
    mBattle.NoteFinalState();
    // A recorded battle stays open, so that the player can watch it again.
    if (mBattle.IsReplay() && mBattle.HasReceivedFullState()) return true;
    const Ref<IBattleComms> comms = mBattle.Comms();
    if (!hasLeft && comms && comms->IsTutorial()) {  // the tutorial goes on after its battle
        comms->DisconnectExpected();
        comms->DisposeUDPConnection();
    } else if (mBattle.CurrentState() != CombatState::End) DoBattleEnd(state);
    return true;
}

void BattleStateHandler::DoBattleEnd(const comms::BattleState& state) {
    battleLog.Info("DoBattleEnd received");
    if (mBattle.IsPlayerSpectator()) ShowWinnerToSpectator();
    mBattle.End(mBattle.IsPlayerSpectator() ? std::string() : std::string(state.battleLog));
}

// Tells a spectator who has won. Players who took part get a battle report instead.
void BattleStateHandler::ShowWinnerToSpectator() {
    const CombatBattleParticipantInfo* winner = mBattle.Participants().Find(std::exchange(mWinner, 0));
    if (!winner) return;
    HUDNotificationManager::Notify({.NoteType = "BattleWatched",
        .Message = Context::Root().Process("[/s.battle_watched_over]"),
        .MessageTarget = Context::Filled("[/s.battle_watched_won]", {PlayerNameForDisplay(winner->Name())})});
}

// ---- Start of the battle ----

void BattleStateHandler::SetUp(const comms::BattleState& state) {
    if (mBattle.HasReceivedFullState()) return;
    BattleFacts& facts = mBattle.mFacts;
    state.mapId.CopyTo(mBattle.mMapId);
    if (state.countdownTime.Specified())
        mBattle.mStartCountdown.Set(static_cast<float>(state.countdownTime), mBattle.Clock().ServerTime());
    if (state.battleDuration.Specified()) facts.BattleDuration = static_cast<float>(state.battleDuration);
    if (state.shipsWeightedAverageX.Specified() && state.shipsWeightedAverageY.Specified())
        facts.ServerWeightedAverage = {float{state.shipsWeightedAverageX}, float{state.shipsWeightedAverageY}};
    facts.ShowBattleRadius = state.battleRadius.Specified() || state.escapeRadius.Specified();
    const float told = state.battleRadius.Specified() ? state.battleRadius : state.escapeRadius;
    facts.BattleRadius = told > 0 ? told : Context::Root().GetValueOrElse("global.vars.combatRadius", 900.f);
    facts.CanEscape = state.canEscape;
    if (state.isFvB) facts.Type = CombatType::Fleet2Base;
    if (state.isFvF) facts.Type = CombatType::Fleet2Fleet;
    if (state.isBaseEncounter) facts.Type = CombatType::BaseEncounter;
    if (state.isFvB) mBattle.WriteSetup("isFvF", false);
    CountObjects(state);
    if (state.countdownTime.Specified()) mBattle.SetCurrentState(CombatState::CountDown);
}

void BattleStateHandler::CountObjects(const comms::BattleState& state) {
    BattleFacts& facts = mBattle.mFacts;
    facts.TotalShipsToLoad = facts.TotalModulesToLoad = 0;
    for (const comms::PlayerState& player : state.playerstates) {
        facts.TotalShipsToLoad += static_cast<int>(player.fleetstate->shipstates.size());
        if (!IsLegitimateBaseState(player)) continue;
        if (IsOwn(player) && facts.TotalModulesToLoad == 0) mBattle.WriteSetup("isBaseDef", true);
        facts.TotalModulesToLoad += static_cast<int>(player.basestate->modulestates.size());
    }
    battleLog.Info(
        "Initialising combat with ", facts.TotalShipsToLoad, " ships and ", facts.TotalModulesToLoad, " modules");
}

// ---- Participants and spectators ----

// Adds new participants in an order that gives each of them the right slot. The player comes first, because the slots
// of the others depend on the player's side. For a spectator, computer players come first, because they can only have
// slot 1.
void BattleStateHandler::TakeParticipants(const comms::BattleState& state) {
    const bool isFirst = !mBattle.HasReceivedFullState();
    bool areNew = isFirst;
    const auto take = [&](const comms::PlayerState& player) {
        if (!player.userid.Specified() || mBattle.Participants().Find(player.userid)) return;
        CombatBattleParticipantInfo* participant = mBattle.Participants().Add(player);
        if (!participant) return;
        areNew = true;
        if (!isFirst) mBattle.mFacts.TotalShipsToLoad += static_cast<int>(player.fleetstate->shipstates.size());
        if (state.countdownTime.Specified())
            mBattle.StartJoinTime(*participant, static_cast<float>(state.countdownTime));
    };
    for (const comms::PlayerState& player : state.playerstates)
        if (IsOwn(player)) take(player);
    for (const comms::PlayerState& player : state.playerstates)
        if (mBattle.IsPlayerSpectator() && player.userid < CombatBattleParticipantInfo::FIRST_PLAYER) take(player);
    for (const comms::PlayerState& player : state.playerstates) take(player);
    if (areNew) mBattle.WriteSetup("isInvolved", mBattle.Participants().Find(Config::Inst().USER_ID_INT) != nullptr);
    for (const comms::PlayerState& player : state.playerstates) TakeProgress(player);
}

void BattleStateHandler::TakeProgress(const comms::PlayerState& player) {
    if (!mBattle.IsPlayerSpectator() && player.side.Specified() && IsOwn(player)) mBattle.mSide = player.side;
    if (player.battleOutcome.Specified() && IsOwn(player)) mBattle.NoteFinalState();
    constexpr int WON = 1;
    if (player.battleOutcome == WON && mWinner == 0) mWinner = player.userid;
    for (const comms::Star& star : player.starstates)
        if (star.id.Specified()) mBattle.WinStar(star.id);
    CombatBattleParticipantInfo* participant = mBattle.Participants().Find(player.userid);
    if (!participant || participant->HasJoinTime || !player.joinCountdownTime.Specified()) return;
    participant->HasJoinTime = true;
    mBattle.Scene().SetParticipantShipsHighlightState(participant->ParticipantIndex(), true);
    mBattle.StartJoinTime(*participant, static_cast<float>(player.joinCountdownTime));
}

void BattleStateHandler::TakeSpectators(const comms::BattleState& state) {
    Context* node = mBattle.CurrentContext();
    if (!node || state.spectatorstates.empty()) return;
    const Ref<Context> spectators = node->Get("spectators");
    for (const comms::SpectatorState& spectator : state.spectatorstates) {
        if (!spectator.userid.Specified() || !spectator.connected.Specified()) continue;
        battleLog.Info(
            "Spectator ", *spectator.userid, spectator.connected ? " has joined combat" : " has left combat");
        const std::string id = ToText(*spectator.userid);
        if (!spectator.connected) {
            spectators->ClearData(id);
            continue;
        }
        const Ref<Context> known = spectators->Get(id);
        known->SetItem("playerId", id);
        if (const std::string& name = *spectator.playername; !name.empty() || !known->Item("name"))
            known->SetPlainText("name", name.empty() ? "?????" : PlayerNameForDisplay(name));
    }
    int count = 0;
    for ([[maybe_unused]] const std::string_view id : spectators->Keys()) ++count;
    node->SetItem("spectatorCount", count);
}

// ---- Waves and phases ----

void BattleStateHandler::TakeWave(const comms::BattleState& state) {
    if (!state.waveStartCountdownTime.Specified()) {
        if (state.battleTime.Specified()) mBattle.mWaveCountdown = {};  // the next wave has arrived
        return;
    }
    mBattle.mWaveCountdown.Set(static_cast<float>(state.waveStartCountdownTime), mBattle.Clock().ServerTime());
    for (const comms::PlayerState& player : state.playerstates)
        if (CombatBattleParticipantInfo* participant = mBattle.Participants().Find(player.userid);
            participant && player.maxHealth.Specified())
            participant->SetMaxHealth(player.maxHealth);
    mBattle.SetCurrentState(CombatState::WaveStartCountDown);
}

void BattleStateHandler::TakePhase(const comms::BattleState& state) {
    float& left = mBattle.mFacts.BattleRemainingTimer;
    const bool wasTold = left >= 0 || mBattle.mStartCountdown.Left() >= 0;
    if (state.battleTime.Specified()) left = static_cast<float>(state.battleTime);
    if (state.battleTime.Specified() || !wasTold) mBattle.SetCurrentState(CombatState::Begun);
}

// Finds out whether an enemy is an alien, as such battles look and sound different.
void BattleStateHandler::CheckForAIFaction() {
    BattleFacts& facts = mBattle.mFacts;
    const Context* factions = Context::Root().Exists("factions");
    if (factions)
        for (const std::string_view faction : factions->Keys()) {
            const int id = factions->GetValueOrElse(std::string(faction) + ".overrideId", -1);
            const std::string type = factions->GetValueOrElse(std::string(faction) + ".factionType", "");
            for (int slot = 0; slot < BattleParticipants::LIMIT; ++slot) {
                const CombatBattleParticipantInfo* foe = mBattle.Participants().At(slot);
                if (!foe || foe->Side() == mBattle.GetPlayerSide() || foe->AvatarID() != id) continue;
                if (type == "Alien") facts.EnemyIsAlien = true;
                else if (type.find("Base") != type.npos) facts.EnemyIsAlienBase = true;
            }
        }
    facts.SectorIsNonResidential = MetaUtils::IsNonResidentialSector(mBattle.MapId());
    if (facts.EnemyIsAlien) mBattle.AddModifier("jam");
}

}  // namespace qd
