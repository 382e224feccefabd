#include "Game/Entity/Meta/FleetEffects.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/SessionValue.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/VoiceActor.h"

namespace qd {

FleetEffects::FleetEffects(MetaFleetController& fleet) : mFleet(&fleet) {
    fleet.OnActivityStateChanged.Add<&FleetEffects::OnActivityStateChanged>(this);
    fleet.OnMove.Add<&FleetEffects::OnMove>(this);
    fleet.OnRemove.Add<&FleetEffects::OnRemove>(this);
    fleet.OnAggressionStateChange.Add<&FleetEffects::OnAggressionStateChange>(this);
    fleet.OnThiefStateChange.Add<&FleetEffects::OnThiefStateChange>(this);
    fleet.OnPlayShareCargo.Add<&FleetEffects::OnPlayShareCargo>(this);
    fleet.OnMetaRepairCompleted.Add<&FleetEffects::OnMetaRepairCompleted>(this);
    fleet.OnMessageForView.Add<&FleetEffects::OnMessage>(this);
    fleet.OnModifiersRecieved.Add<&FleetEffects::ShowModifiers>(this);
    ShowModifiers(fleet.ModifierCache());
    if (fleet.AggressionState() == MetaFleetController::IRSEC_STATE_AGGRESSIVE)
        OnAggressionStateChange(-1, fleet.AggressionState(), fleet.AggressionTarget());
}

void FleetEffects::Dispose() {
    SafeDispose(mPursuit);
    SafeDispose(mModifiers);
    mRepair.End();
    mProtection.End();
    Disposable::Dispose();
}

void FleetEffects::Play(std::string_view bank) const { AudioEngine::PlayBank(bank, mFleet.Get(), {mSeen, 0}); }

void FleetEffects::Show(std::string_view effect) const {
    if (FxObject* fx = FxManager::Inst().CreateFxObject(effect, mSeen).Get()) fx->Intensity = mUnit;
}

void FleetEffects::Render(const Vector2& seen, float unit) {
    // `STOP_SECONDS`: a fleet that flies on so soon after a stop has only turned, so the sound of a stop isn't played.
    // `LONG_WAY`: after a flight of more seconds than this, the crew reports the arrival.
    constexpr double STOP_SECONDS = 0.1, LONG_WAY = 60;
    mSeen = seen;
    mUnit = unit;
    // Fleets of aliens arrive with a flash, unless they were there before the map was shown.
    if (std::exchange(mIsNew, false) && mFleet && mFleet->FleetType() == FleetKind::CONTEXT_FLEET_ALIEN
        && !doors::Hud::IsLoadingScreenActive())
        Show("warps/warpin_alien");
    const double now = TimeManager::GetTimeSeconds();
    if (mStoppedAt > 0 && now - mStoppedAt > STOP_SECONDS) {
        if (now - mMovedAt > LONG_WAY)
            VoiceActor::Inst().Play(mFleet->VoiceActor, "voshipdestinationreached", mFleet.Get());
        Play("shipmovestop");
        mStoppedAt = 0;
    }
    if (mPursuit) mPursuit->SetPlace(seen);
    if (mModifiers) mModifiers->RenderFX(seen, -1, unit);
    const auto show = [&](FxHandle& shown, std::string_view name, bool isShown) {
        if (!isShown) return shown.End();
        if (!shown.Get()) shown = FxManager::Inst().CreateFxObject(name, seen);
        if (FxObject* fx = shown.Get()) {
            fx->SetPosition(seen);
            fx->Intensity = unit;
        }
    };
    show(mRepair, "meta/fleet_meta_repair", now < mRepairedUntil);
    show(mProtection, "meta/fleet_pvp_combat_cooldown", mFleet && mFleet->PvpBlockingTimeLeft() > 0);
}

// Shows each active modifier as a light that circles the fleet. `modifiers` contains the type of each modifier and the
// seconds until it ends, or -1 if it doesn't end.
void FleetEffects::ShowModifiers(std::string_view modifiers) {
    SafeDispose(mModifiers);
    std::vector<FxPlacementParams> placements;
    std::vector<std::pair<std::string_view, int>> all;
    for (const std::string_view entry : Split(modifiers, ';')) {
        const std::vector<std::string_view> parts = Split(entry, '|');
        int seconds = 0;
        const bool isRead = parts.size() >= 3 && !parts[1].empty() && FromText(parts[2], seconds);
        if (!isRead || seconds < -1 || seconds == 0) continue;
        FxPlacementParams& placement = placements.emplace_back();
        placement.State = parts[1];
        placement.Fx = "meta/fleet_modified";
        all.emplace_back(parts[1], std::max(seconds, 0));
    }
    if (all.empty()) return;
    mModifiers = New<FleetModifiers>(std::move(placements));
    for (const auto& [type, seconds] : all)
        mModifiers->EffectsStart(type, static_cast<uint32_t>(seconds), FleetModifiers::Start::NOW);
}

// ---- The fleet's engines ----

void FleetEffects::OnActivityStateChanged(std::string_view old, std::string_view next) {
    constexpr double STOP_SECONDS = 0.1;
    if (!mFleet->IsOwnedByLocalPlayer() || !mFleet->FleetControllerReady()) return;
    const double now = TimeManager::GetTimeSeconds();
    if (next == MetaFleetController::ACTIVITY_MOVE) {
        Play(mStoppedAt > 0 && now - mStoppedAt < STOP_SECONDS ? "shipmoveturn" : "shipmovestart");
        mMovedAt = now;
    }
    mStoppedAt = old == MetaFleetController::ACTIVITY_MOVE && next == MetaFleetController::ACTIVITY_IDLE ? now : 0;
}

void FleetEffects::OnMove() {
    if (mFleet->IsOwnedByLocalPlayer() && mFleet->IsSelected()) Play("uiselectdestination");
}

// ---- Chases and thieves ----

void FleetEffects::OnAggressionStateChange(int old, int next, std::string_view target) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const bool isChase = next == MetaFleetController::IRSEC_STATE_AGGRESSIVE
        && old != MetaFleetController::IRSEC_STATE_PATROL;
    if (next != MetaFleetController::IRSEC_STATE_AGGRESSIVE) SafeDispose(mPursuit);
    if (!isChase || !fleets || !fleets->GetFleetFromMetaId(target)) return;
    if (old == next)
        VoiceActor::Inst().Play(MetaFleetController::IRSEC_VOICE_ACTOR,
            mFleet->FleetType() == "AlienFleet" ? "alienpursue" : "voirsecpursue", mFleet.Get(), {mSeen, 0});
    if (!mPursuit) mPursuit = New<MapSoundLoop>("uiirsecalarm");
}

void FleetEffects::OnThiefStateChange(bool isThief) {
    if (isThief) Play("uicargothiefalarmonce");
}

static SessionValue<double> sDepletedAt{-1.0};  // when a player last took all cargo from a cargo fleet, on any map

// Only the game's own fleets explode or warp out. Fleets of players disappear without an effect.
void FleetEffects::OnRemove(std::string_view reason) {
    if (!mFleet->IsOwnerNotAPlayer()) return;
    const bool isStation = mFleet->Node().GetValueOrElse("fleetTemplate.encounterType", "") == "Base";
    if (reason == "damaged") return Show("warps/out");
    if (reason == "resource taken") *sDepletedAt = TimeManager::GetTimeSeconds();
    if (reason != "resource taken" && reason != "drift finished") return;
    Play("shipexplosion");
    Show(isStation ? "explosions/large" : "explosions/small");
}

// ---- Cargo and repairs ----

void FleetEffects::OnMessage(ObjectController::MessageForView message, ObjectController&) const {
    using enum ObjectController::MessageForView;
    constexpr double AT_ONCE = 0.1;
    const auto say = [&](std::string_view line) {
        VoiceActor::Inst().Play(mFleet->VoiceActor, line, mFleet.Get(), {mSeen, 0});
    };
    if (message == CollectCargo && TimeManager::GetTimeSeconds() - *sDepletedAt < AT_ONCE) say("vofleetcargodepleted");
    if (message == CargoFull) say("vofleetcargofull");
}

void FleetEffects::OnPlayShareCargo() const { Play("uicargoshare"); }

void FleetEffects::OnMetaRepairCompleted() { mRepairedUntil = TimeManager::GetTimeSeconds() + 2.8; }

}  // namespace qd
