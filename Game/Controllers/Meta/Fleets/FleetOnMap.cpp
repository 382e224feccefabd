#include "Game/Controllers/Meta/Fleets/FleetOnMap.h"
#include "Game/Controllers/Meta/Fleets/FleetActions.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Doors/ContextButton.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/VoiceActor.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

// In the data tree, these keys of the fleet are links to the values of the fleet's object on the map.
static constexpr std::string_view REDIRECTS[] = {
    "activity", "timer", "warpcooldown", "jumpcooldown", "recallwait", "pvpwait"};

FleetOnMap::FleetOnMap(ProxyFleet& fleet, MetaFleetController& there) : mFleet(fleet), mMapFleet(&there) {
    there.OnDisposing.Add<&FleetOnMap::OnDisposing>(this);
    there.OnLineReceived.Add<&FleetOnMap::OnLineReceived>(this);
    there.OnActivityStateChanged.Add<&FleetOnMap::ShowActivity>(this);
    there.OnBattleStateChange.Add<&FleetOnMap::ShowBattle>(this);
    there.OnHealthChanged.Add<&FleetOnMap::ShowValues>(this);
    there.OnFlagShipHealthChanged.Add<&FleetOnMap::ShowValues>(this);
    there.OnCargoCapacityChanged.Add<&FleetOnMap::ShowValues>(this);
    there.OnFlagshipFleetForceRecall.Add<&FleetOnMap::ShowValues>(this);
    there.OnDockedToBlackMarket.Add<&FleetOnMap::ShowValues>(this);
    there.OnFleetStatusUpdate.Add<&FleetOnMap::ShowValues>(this);
    there.OnGuardBase.Add<&FleetOnMap::OnGuardBase>(this);
    there.OnEscortStateChange.Add<&FleetOnMap::ShowEscort>(this);
    there.OnPeaceStateChange.Add<&FleetOnMap::OnPeaceState>(this);
    there.OnModifiersRecieved.Add<&FleetOnMap::ShowModifiers>(this);
    there.WarpDest.OnChanged.Add<&FleetOnMap::ShowWarp>(this);
    there.OnPlayFleetSelect.Add<&FleetOnMap::SayReady>(this);
    there.OnPlayFleetDefeated.Add<&FleetOnMap::SayDefeated>(this);
    there.OnPlayFlagshipEscortFull.Add<&FleetOnMap::SayEscortFull>(this);
}

Context& FleetOnMap::Node() const { return mFleet.Node(); }

void FleetOnMap::Begin() {
    mMapFleet->VoiceActor = mFleet.VoiceActor();
    const std::string path = ">/" + mMapFleet->FullContextStr();
    Node().ClearData("activity");
    for (const Text key : REDIRECTS) Node().SetItem(key, path + "." + std::string(key));
    Node().SetItem("metaFleet", path);
    ShowBattle(mMapFleet->Node().GetValueOrElse(
        MetaObjectController::ACTIVITY_BATTLE_STATE, MetaObjectController::BATTLE_NONE));
    // the map may have sent the modifiers before the fleet's other data
    if (!IsDisposed()) ShowModifiers(mMapFleet->ModifierCache());
    if (!IsDisposed()) ShowWarp();
    if (!IsDisposed()) ShowValues();
    if (!IsDisposed()) ShowActivity();
}

void FleetOnMap::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    while (!mModifiers.empty()) EndModifier(mModifiers.back().Type);
}

void FleetOnMap::OnDisposing() { mFleet.SetMetaFleet(nullptr); }

// ---- Values from the map ----

void FleetOnMap::OnLineReceived() { mFleet.OrderTracker().OnMapLine(); }

void FleetOnMap::ShowValues() {
    const Context& there = mMapFleet->Node();
    mFleet.Write({{"health", mMapFleet->Health()}, {"flagshiphealth", mMapFleet->FlagShipHealth()},
        {"cargo", mMapFleet->Cargo()}, {"forcedRecall", mMapFleet->ForcedRecall() ? 1 : 0},
        {"blackMarketDock", there.GetValueOrElse("blackMarketDock", 0)},
        {"blackMarketId", there.GetValueOrElse("blackMarketId", "")},
        {"blackMarketType", there.GetValueOrElse("blackMarketType", "")},
        {"guardBase", there.GetValueOrElse("guardBase", "0")}});
    if (!IsDisposed()) mFleet.TriggerContextMenuStateChange();
}

void FleetOnMap::ShowActivity() {
    Node().SetItem("state", mMapFleet->ActivityState());
    if (!IsDisposed()) mFleet.SetFighting(mMapFleet->ActivityState() == MetaObjectController::ACTIVITY_BATTLE);
    if (!IsDisposed()) mFleet.TriggerContextMenuStateChange();
}

void FleetOnMap::ShowBattle(Text state) { Node().SetItem("battle.state", state); }

void FleetOnMap::ShowEscort() { mFleet.TriggerContextMenuStateChange(); }

void FleetOnMap::ShowWarp() { mFleet.SetWarpDest(mMapFleet->WarpDest.Get()); }

void FleetOnMap::OnGuardBase() {
    ShowValues();
    if (IsDisposed() || !mMapFleet->IsGuardingBase()) return;
    // A fleet that guards a base can't have escorts, so they are sent away.
    if (const auto order = FleetActions::OrderOf(mFleet, ContextButton::Disband_Escort)) order->GiveTo(mFleet);
}

// ---- Voice lines ----

void FleetOnMap::SayReady() const {
    AudioEngine::PlayBank("uiselectfleet", &mFleet);
    mFleet.Say("vofleetselect");
}

void FleetOnMap::SayLast(Text line) const {
    mFleet.Say(line);
    VoiceActor::Inst().LockVO(mFleet.VoiceActor());
}

void FleetOnMap::OnPeaceState(PeaceState state, float delay) { mFleet.SetPeaceState(state, delay); }

// ---- Modifiers: "_|TYPE|SECONDS;...", with -1 seconds for a permanent one ----

void FleetOnMap::ShowModifiers(Text modifiers) {
    for (const Text entry : Split(modifiers, ';')) {
        const std::vector<Text> parts = Split(entry, '|');
        int seconds = 0;
        if (parts.size() < 3 || parts[1].empty() || parts[1].find_first_of("./") != Text::npos
            || !FromText(parts[2], seconds) || seconds < -1)
            continue;
        const std::string type(parts[1]);
        EndModifier(type);
        const Ref<Context> place = New<ContextMap>();
        ProgressProcess::WriteDefaultData(*place);
        Node().SetItem("modifiers." + type, place);
        if (IsDisposed()) return;
        Ref<ProgressProcess> timer;
        // A modifier helps or harms the fleet. If it never ends, it still needs a remaining time: without one, it would
        // be shown as inactive.
        if (seconds == -1) place->SetItem("rem", 10.f);
        else {
            timer = New<ProgressProcess>();
            timer->Init(Call::Make<&FleetOnMap::OnModifierOver>(this, type), seconds, 0, place);
        }
        mModifiers.push_back({type, timer});
    }
}

void FleetOnMap::EndModifier(Text type) {
    const auto found = std::ranges::find(mModifiers, type, &Modifier::Type);
    if (found == mModifiers.end()) return;
    // a copy, as `type` may be a part of the modifier that is removed here
    const Modifier ended = std::move(*found);
    mModifiers.erase(found);
    if (mFleet.CurrentContext()) Node().ClearData("modifiers." + ended.Type);
}

}  // namespace qd
