#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/PartCatalogue.h"
#include "Game/Controllers/Base/TimedMissionController.h"
#include "Game/Doors/Hud.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/GameData/ExpressionManager.h"

namespace qd {

const LineTable<MissionsController> MissionsController::EVENTS(
    {
        // clang-format off
        {decltype(EVENTS)::On<&MissionsController::InformMissionChanged>("am")},
        {decltype(EVENTS)::On<&MissionsController::InformMissionChanged>("mds")},
        {decltype(EVENTS)::On<&MissionsController::InformMissionChanged>("mcn")},
        // "v,OBJECT,mis,MISSION,…": these missions are completed
        {decltype(EVENTS)::On<&MissionsController::ResponseOnMissionsCompleted>("mis")},
        // clang-format on
    },
    2);

bool MissionsController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
}

void MissionsController::InformMissionChanged() {
    for (const Text key : Node().Keys())
        if (Context* mission = IsMission(key) ? Mission(key) : nullptr) {
            WriteAmber(key);
            // the loop below sets this again for missions that still run
            mission->SetItem("ends", "");
        }
    Ref<TimedMissionController> first;
    for (const auto& timed : Controller()->FindAllObjectsOf<TimedMissionController>()) {
        Context* mission = timed->MissionId().empty() ? nullptr : Mission(timed->MissionId());
        if (!mission) continue;
        mission->SetItem("timedMission", ">!/" + timed->FullContextStr());
        mission->SetItem("isTimedMission", 1);
        // Daily missions show no end, as new ones replace them.
        if (timed->Node().GetValueOrElse("oneOff", 0) == 1) mission->SetItem("ends", "[/s.missions_end]");
        if (!first || timed->TimeRemaining() < first->TimeRemaining()) first = timed;
    }
    Context::Root().SetItem(
        "hud.timedMission", first ? ">/" + FullContextStr() + "." + first->MissionId() : ">!/hud.timedMissionDefault");
    OnMissionsChanged.Raise();
}

void MissionsController::ResponseOnMissionsCompleted(Tokens line) {
    bool isNews = false;
    for (const Text id : line.subspan(std::min<size_t>(3, line.size()))) {
        const Context* mission = Mission(id);
        if (mission) Comms()->SeeCompletedMission(Id(), id);
        if (mission && mission->GetValueOrElse("isTimedMission", 0) == 1) Controller()->OnDailyMission.Raise("");
        if (std::ranges::find(mCompletedMissionIds, id) != mCompletedMissionIds.end()) continue;
        mCompletedMissionIds.emplace_back(id);
        const std::string state = mission ? mission->GetValueOrElse("state", "") : "";
        isNews |= !state.empty() && state != "claim" && state != "hide";
    }
    if (!isNews || doors::Hud::IsLoadingScreenActive()) return;
    if (const Ref<SoundInitParams> sound = AudioEngine::Inst().GetSoundFromBankName("uimissioncomplete")) {
        sound->DelayIncrease += 3000;  // milliseconds; the sound for the finished work should play first
        AudioEngine::Inst().Play(sound);
    }
}

// ---- The missions' nodes ----

void MissionsController::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    if (IsDisposed()) return;
    if (int completed = 0; name == "completed" && value.Read(completed))
        return Context::Root().SetItem("hud.missionstocollect", completed);
    const size_t dot = name.find('.');
    if (dot == name.npos || dot == 0 || !IsMission(name)) return;
    DescribeMission(name.substr(0, dot));
    WriteAmber(name.substr(0, dot));
    if (name.substr(dot + 1) == "progress")
        Node().SetItem(std::string(name.substr(0, dot)) + ".howFar", "[progress] / [param2]");
    if (name.substr(dot + 1) != "state") return;
    EndCollecting(name.substr(0, dot));
    const Ref<BaseController> base = Controller();
    const std::string state = Node().GetValueOrElse(name, "");
    if (base && base->InitialDataLoaded()) CountRewards();
    const bool isNews = std::exchange(mStates[std::string(name)], state) != state;
    if (isNews && base && base->InitialDataLoaded() && state == "claim") OnRewardReady.Raise(name.substr(0, dot));
    // A daily mission with the state "visible" begins anew.
    if (state == "visible") std::erase(mCompletedMissionIds, name.substr(0, dot));
    const auto timed = Controller()->FindAllObjectsOf<TimedMissionController>();
    const auto isFor = [&](const auto& one) { return one->MissionId() == name.substr(0, dot); };
    // If the server has sent the mission's time first, the time can be linked to the mission only now.
    if (std::ranges::any_of(timed, isFor)) return InformMissionChanged();
    OnMissionsChanged.Raise();
}

// Counts the missions whose reward the player can take. The tab of the missions dialog and the heads-up display show
// this number.
void MissionsController::CountRewards() const {
    int count = 0;
    for (const Text key : Node().Keys())
        if (IsMission(key)) count += Mission(key)->GetValueOrElse("state", "") == "complete";
    Context::Root().SetItem("hud.missionstocollect", count);
}

std::string MissionsController::GetMissionContextString(const BaseController& base, Text missionId) {
    const std::string path = "missions." + std::string(missionId);
    const int released = base.FeatureState(GameFeatureController::FLAG_MISSIONS);
    int newest = 0;
    if (const Context* versions = Context::Root().Exists(path))
        for (const Text key : versions->Keys())
            if (int version = 0; FromText(key, version) && version <= released) newest = std::max(newest, version);
    return path + "." + ToText(newest);
}

std::string_view MissionsController::GiverOf(int characterIdx) {
    static constexpr Text GIVERS[] = {
        "", "sybil", "sybil", "sybil", "sybil", "sybil", "burr", "burr", "", "larus", "algol", "rhea"};
    return characterIdx >= 0 && characterIdx < static_cast<int>(std::size(GIVERS)) ? GIVERS[characterIdx] : "";
}

void MissionsController::DescribeMission(Text missionId) {
    const Ref<Context> mission = Node().Get(missionId);
    if (!mission || mission->Item("hasShip")) return;
    mission->SetItem("isTimedMission", 0);
    for (const char* text : {"howFar", "ends"}) mission->SetItem(text, "");
    WriteDefinition(*mission, missionId);
    UpdateTargets(missionId);
}

void MissionsController::WriteDefinition(Context& mission, Text missionId) const {
    mission.SetItem("type", ">!/" + GetMissionContextString(*Controller(), missionId));
    mission.SetItem("person", GiverOf(mission.GetValueOrElse("type.characterIdx", -1)));
    const std::string key = mission.GetValueOrElse("type.stringIdOverride", missionId),
                      ship = mission.GetValueOrElse("type.ship", "");
    constexpr std::pair<Text, Text> TEXTS[] = {{"name", "name"}, {"description", "description"},
        {"completedDescription", "completed_description"}, {"shortDescription", "short_description"},
        {"requirementDescriptions", "requirement_descriptions"}, {"tooltip", "tooltip"}};
    for (const auto& [name, ending] : TEXTS)
        mission.SetItem(name, "[/s.missions_" + key + "_" + std::string(ending) + "]");
    const size_t comma = ship.find(',');
    const bool hasShip = comma != ship.npos && comma > 0;
    mission.SetItem("hasShip", hasShip ? 1 : 0);
    if (hasShip) mission.SetItem("ship", ">!/objects." + ship.substr(0, comma));
    for (int n = 1;; ++n) {
        const std::string parameter = "param" + ToText(n), said = mission.GetValueOrElse("type." + parameter, "");
        if (said.empty()) break;
        mission.SetItem(parameter, said);
    }
    // The mission's picture shows the item that the mission asks for. If the mission asks for research or a kit, the
    // picture shows what the player gets from that.
    const std::string wanted = mission.GetValueOrElse("param1", "");
    const Context* item = Context::Root().Exists("objects." + wanted);
    // "FleetTemplate" without an id means any fleet
    const bool isFleet = wanted == "FleetTemplate" || (item && item->GetValueOrElse("tag", "") == "FleetTemplate");
    if (wanted == "Recipe") mission.SetItem("iconSprite", "icon.craft");
    if (item || isFleet) {
        std::string icon = isFleet ? "icon.aim" : "ui_common_emptysprite";
        if (item)
            for (const Text path : {"finalItemType.iconSprite", "iconSprite", "researchItem.iconSprite"})
                icon = item->GetNonEmptyStringOrElse(path, icon);
        mission.SetItem("iconSprite", icon);
    }
}

// Updates the texts of all missions, since the server may send the version of the missions later than the missions.
void MissionsController::DescribeAnew() {
    for (const Text key : Node().Keys())
        if (Context* mission = IsMission(key) ? Mission(key) : nullptr) {
            WriteDefinition(*mission, key);
            WriteAmber(key);
            UpdateTargets(key);
        }
    InformMissionChanged();
}

// Writes how much amber, a currency, the mission brings. The server can change this amount for daily missions.
void MissionsController::WriteAmber(Text missionId) const {
    Context* mission = Mission(missionId);
    if (!mission) return;
    int64_t amber = mission->GetValueOrElse("type.Amber", 0);
    if (mission->GetValueOrElse("type.timedMissions", "") == "DailyMission")
        amber = amber * Context::Root().GetValueOrElse("instances.base.GameFeatures.mission_amber_modifier", 100) / 100;
    mission->SetItem("amber", static_cast<int>(amber));
}

bool MissionsController::IsShown(const Context& mission) {
    const std::string state = mission.GetValueOrElse("state", "");
    return !state.empty() && state != "claim" && state != "hide";
}

bool MissionsController::IsMissionUnclaimed(const Context& mission) {
    return IsShown(mission) && mission.GetValueOrElse("state", "") != "complete";
}

// ---- Targets of missions ----

// Whether `part` fulfils a mission that asks for `wanted`. A gun may be replaced by another gun with at least the same
// level or damage.
static bool CanReplacePart(const std::string& part, const std::string& wanted) {
    const Context* has = Context::Root().Exists("objects." + part);
    const Context* asked = Context::Root().Exists("objects." + wanted);
    if (!has || !asked || asked->GetValueOrElse("tag", "") != "Weapon" || has->GetValueOrElse("tag", "") != "Weapon")
        return PartCatalogue::CategoryOf(part) == PartCatalogue::CategoryOf(wanted);
    const auto reaches = [&](const char* stat) {
        return has->GetValueOrElse(stat, 0) >= asked->GetValueOrElse(stat, 0);
    };
    return reaches("level") || reaches("dps");
}

ModuleController* MissionsController::FindShowModuleTargetController(Text missionId) const {
    const Context* mission = Mission(missionId);
    const Ref<BaseController> base = Controller();
    if (!mission || !base) return nullptr;
    const std::string types = mission->GetValueOrElse("type.moduleShowTarget", ""),
                      tags = types.empty() ? mission->GetValueOrElse("type.moduleShowTag", "") : "";
    if (types.empty() && tags.empty()) return nullptr;
    const std::string condition = mission->GetValueOrElse("type.moduleContextCondition", "");
    const auto isAmong = [](const std::string& list, const std::string& name) {
        const auto names = Split(list, ',');
        return !name.empty() && std::ranges::find(names, name) != names.end();
    };
    const std::string wanted = mission->GetValueOrElse("param1", "");
    // a building that already has the wanted equipment; only used if there is no other
    ModuleController* fitted = nullptr;
    for (const auto& module : base->FindAllObjectsOf<ModuleController>()) {
        const Context& node = module->Node();
        if ((!isAmong(types, node.GetValueOrElse("type.type", ""))
                && !isAmong(tags, node.GetValueOrElse("type.tag", "")))
            || (!condition.empty() && !ExpressionManager::Inst().Lookup(condition).Holds(node)))
            continue;
        if (std::ranges::none_of(module->EquipedComponents(),
                [&](const EquipedComponent& entry) { return CanReplacePart(TypeNameOf(entry), wanted); }))
            return module.Get();
        if (!fitted) fitted = module.Get();
    }
    return fitted;
}

std::string MissionsController::DialogTarget(Text missionId) const {
    const Context* mission = Mission(missionId);
    return mission ? mission->GetValueOrElse("type.showDialog", "") : "";
}

void MissionsController::UpdateTargets(Text missionId) const {
    Context* mission = Mission(missionId);
    if (!mission) return;
    mission->SetItem("hasModuleTarget", FindShowModuleTargetController(missionId) ? 1 : 0);
    mission->SetItem("hasDialogTarget", DialogTarget(missionId).empty() ? 0 : 1);
}

// ---- Orders ----

void MissionsController::TriggerMissionScript(Text missionId) const { Comms()->Trigger(Id(), missionId); }

void MissionsController::CancelMissionScript(Text missionId) const { Comms()->Command(Id(), "c", missionId); }

void MissionsController::CollectMission(Text missionId, IfFull ifFull) {
    Ref<PendingOrder>& order = mCollecting[std::string(missionId)];
    if (!order) order = New<PendingOrder>();
    if (order->Begin(Id())) Comms()->ClaimMission(Id(), missionId, ifFull == IfFull::COLLECT_ANYWAY);
}

void MissionsController::EndCollecting(Text missionId) {
    if (const auto order = mCollecting.find(missionId); order != mCollecting.end()) order->second->End();
}

void MissionsController::MarkAsRead(Text missionId) const {
    const Context* mission = Mission(missionId);
    if (mission && mission->GetValueOrElse("state", "read") == "visible") Comms()->ReadMission(Id(), missionId);
}

}  // namespace qd
