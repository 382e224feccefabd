#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

// What both the base and a map say of a fleet, and what holds until one of them does.
static const std::pair<std::string_view, ContextValue> SHARED_PROPERTIES[] = {
    {"health", 1.f}, {"flagshiphealth", 0.f}, {"blackMarketDock", 0}, {"blackMarketId", ""}, {"blackMarketType", ""}, {"cargo", 0}, {"activity.type", "idle"},
    {"activity.rem", 0.f}, {"timer", ">/static.emptyProcess"}, {"state", "ready"}, {"battle.state", "none"}, {"warpcooldown", ">/static.emptyProcess"},
    {"jumpcooldown", ">/static.emptyProcess"}, {"recallwait", ">/static.emptyProcess"}, {"pvpwait", ">/static.emptyProcess"}, {"guardBase", "0"},
    {"activeProcess", ">/instances.base.RepairYard.repairfleet"}, {"forcedRecall", 0}, {"metaFleet", ">/static.emptyMetaFleet"}, {"warpDest", 0},
};

FleetManager* ProxyFleet::Manager() const { return dynamic_cast<FleetManager*>(Scope()); }

void ProxyFleet::Init() {
    ObjectController::Init();
    const Ref<BaseFleetController> fleet = Manager()->BaseControl()->FindObj<BaseFleetController>(Id());
    if (!fleet) return Dispose();
    mBaseFleet = fleet.Get();
    for (const auto& [key, value] : SHARED_PROPERTIES) Node().SetItem(key, value);
    const std::string path = ">/" + fleet->FullContextStr();
    Write({{"_inherits", path}, {"product", path}, {"mapId", 0}, {"mapType", "sector"}});
    Node().Get<ContextMapWithDefault>("modifiers")->SetItem("_default", ">!/static.emptyModifier");
    ChooseVoiceActor(fleet->Node().GetValueOrElse("hasAllianceFlagship", 0) == 1);
    fleet->OnMetaId.Add<&ProxyFleet::ResponseOnMetaId>(this);
    fleet->OnBaseProperty.Add<&ProxyFleet::ResponseOnBaseProperty>(this);
    fleet->OnEquip.Add<&ProxyFleet::ResponseOnEquip>(this);
    NOT_BUILT("MetaFleetController: its activity, health and cargo, orders that wait for it, and its escort");
}
void ProxyFleet::ChooseVoiceActor(bool hasAllianceFlagship) {
    static int sNext = 0;                               // they take turns
    mVoiceActorIndex = hasAllianceFlagship ? FLAGSHIP_VOICE_ACTOR_INDEX : sNext++ % VOICE_ACTORS + 1;
}

// ---- What the base says ----

void ProxyFleet::ResponseOnMetaId(int mapId) {
    Write({{"mapId", mapId}, {"mapType", MetaUtils::IsSectorMap(mapId) ? "sector" : "planet"}});
    if (!IsDisposed()) OnMetaId.Raise(*this);
}
void ProxyFleet::ResponseOnBaseProperty(Text name, const Value& /*value*/) {
    if (!CurrentContext() || !mBaseFleet) return;
    if (name == "flagshipType") {
        const std::string type = mBaseFleet->Node().GetValueOrElse("flagshipType", "");
        if (type.empty()) ChooseVoiceActor(false);
        else if (Context::Root().GetValueOrElse("objects." + type + ".isAllianceFlagship", 0) == 1) ChooseVoiceActor(true);
    }
    if (std::ranges::find(SHARED_PROPERTIES, name, [](const auto& row) { return row.first; }) == std::end(SHARED_PROPERTIES)) return;
    Node().SetItem(name, mBaseFleet->Node().Item(name));
    if (name != "state" || IsDisposed()) return;
    const bool isInCustomCombat = mBaseFleet->IsInCustomCombat();
    if (isInCustomCombat) Write({{"state", "battle"}, {"activity.type", "battle"}, {"battle.state", "started"}});
    else if (mInCustomCombat) Write({{"activity.type", "idle"}, {"battle.state", "none"}});
    mInCustomCombat = isInCustomCombat;
    if (!IsDisposed()) TriggerContextMenuStateChange();
}
void ProxyFleet::ResponseOnEquip() {
    if (FleetManager* manager = Manager(); manager && manager->CurrentSelectedFleet() == this) manager->OnSelectedFleetLayoutChange.Raise(*this);
    if (!IsDisposed()) OnFleetLayoutChange.Raise();
}

// ---- What it is, in a word ----

std::string ProxyFleet::GetSimpleState() const {
    if (!CurrentContext()) return "unavailable";
    const bool isWhole = Node().GetValueOrElse("health", 0.f) >= 1;
    const std::string state = Node().GetValueOrElse("state", "");
    if (state == BaseFleetController::STATE_DEPLOYED) return isWhole ? "normal" : "destroyed";         // as long as no map tells more
    if (doors::RootView::BaseInCombat()) return "unavailable";
    if (StatusOf(BaseFleet()) == FleetStatus::EMPTY) return "empty";
    for (const char* word : {"repairing", "battle_sp", "battle"}) if (state == word) return state;
    return isWhole ? "docked" : "dockedanddestroyed";
}
std::string_view ProxyFleet::GetCurrentContextMenuState() const {
    if (!CurrentContext()) return "docked";
    const std::string state = Node().GetValueOrElse("state", "");
    if (state == BaseFleetController::STATE_DEPLOYED) return "warping";    // nobody can reach it before its map is known
    if (StatusOf(BaseFleet()) == FleetStatus::EMPTY) return "empty";
    for (const Text word : {"repairing", "battle"}) if (state == word) return word;
    return Node().GetValueOrElse("health", 0.f) < 1 ? "dockedanddamaged" : "docked";
}
bool ProxyFleet::ProxyFleetDocked() const {
    const Ref<BaseFleetController> fleet = mBaseFleet.Hold();
    return fleet && fleet->IsDocked() && (fleet->MetaInstanceId().empty() || fleet->MetaInstanceId() == "0:0");
}
bool ProxyFleet::IsAvailableForInteraction() const { return StatusOf(BaseFleet()) == FleetStatus::READY; }

std::string_view ProxyFleet::GetSizeCategory() const {
    if (mBaseFleet && mBaseFleet->Node().GetValueOrElse("hasAllianceFlagship", 0) == 1) return "flagship";
    return FleetKind::SizeOf(Level());
}
bool ProxyFleet::HasAudioProperty(Text key, Text value) const {
    if (key == "voiceactor") return ToText(mVoiceActorIndex) == value;
    return key == "sizeCategory" ? GetSizeCategory() == value : ObjectController::HasAudioProperty(key, value);
}

}  // namespace qd
