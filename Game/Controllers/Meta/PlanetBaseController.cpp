#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Controllers/Meta/AttackRules.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Platform/Base/Json.h"

namespace qd {

const LineTable<PlanetBaseController> PlanetBaseController::LINES{
    // values that never change
    {decltype(LINES)::On<&PlanetBaseController::ResponseOnConstAttr>("ac")},
    // values that change
    {decltype(LINES)::On<&PlanetBaseController::ResponseOnVarAttr>("av")},
    {decltype(LINES)::On<&PlanetBaseController::ResponseOnAlliance>("aa")},
    // the base's health, and how many milliseconds its repair takes
    {decltype(LINES)::On<&PlanetBaseController::ResponseOnInstanceHealth>("hl")},
    // guns and their equipment, such as 4*TurretA;DC_01:GunA, and the fleet that guards the base
    {decltype(LINES)::On<&PlanetBaseController::ResponseOnDefence>("df")},
};

void PlanetBaseController::Init() {
    MetaObjectController::Init();
    Write({{"name", ""}, {"vipRank", ">!/static.defaultVIPRank"}, {"protection", 0}, {"playerBase", 0},
        {"health.cur", Health()}, {"allianceId", "0"}, {"allianceTag", "0"}, {"resources.Amber", 0},
        {"resources.Zyn", 0}, {"resources.Rads", 0}, {"resources.Ore", 0}, {"resources.Void", 0}});
}

void PlanetBaseController::ResponseOnDefence(LineSubject, Text turrets, std::optional<Text> guards) {
    mTurrets = turrets;
    std::ranges::replace(mTurrets, ';', ',');
    mGuards = guards.value_or("");
}

int PlanetBaseController::HomeSector() const { return Scope() ? MetaUtils::GetSectorMap(MapId()) : -1; }

void PlanetBaseController::ResponseOnConstAttr(LineSubject, float x, float y, Text player) {
    SetPlayerId(player);
    if (IsOwnedByLocalPlayer()) {
        Node().SetItem("playerBase", 1);
        if (auto* planet = dynamic_cast<PlanetController*>(Scope())) planet->PlayerBaseController = this;
    }
    SetPos({x, y});
}

void PlanetBaseController::ResponseOnVarAttr(
    LineSubject, int level, int protection, Text name, Text vipRank, std::optional<int> guards) {
    mProtection = protection;
    mName = name;
    SetVIPRank(vipRank);
    WriteNameContext();
    Write({{"protection", protection}, {"baseGuardCount", guards.value_or(0)}});
    Level.Set(level);
    if (!doors::Hud::IsCurrentContextTarget(*this)) return;
    if (const Ref<ProxyFleet> selected = SelectedFleet()) {
        AttackRules::UpdateLevelDiffContextState(selected.Get(), this);
        AttackRules::UpdateValidTargetContextState(selected.Get(), this);
    }
    TriggerContextMenuStateChange();
}

void PlanetBaseController::ResponseOnAlliance(LineSubject, AllianceInfo alliance) {
    Node().SetPlainText("allianceId", alliance.Id);
    Node().SetPlainText("allianceTag", alliance.Tag);
    SetAlliance(alliance);
    WriteNameContext();
    TriggerContextMenuStateChange();
}

void PlanetBaseController::WriteNameContext() {
    Node().SetPlainText("name", AllianceInfo{AllianceId(), AllianceTag()}.Before(mName));
}

// During a repair, a countdown shows how the base's health grows.
void PlanetBaseController::ResponseOnInstanceHealth(LineSubject, float health, float repairTime) {
    constexpr int STEPS = 20;
    mRepair.End();
    Node().SetItem("health.cur", health);
    if (repairTime > 0) {
        const auto repair = New<DiscreteProgressProcess>();
        repair->Init(nullptr, repairTime / 1000, std::clamp(health, 0.f, 1.f), Node().Get("health"), STEPS);
        mRepair.Run(repair);
    }
    SetHealth(health);
}

std::string_view PlanetBaseController::GetCurrentContextMenuState() const {
    if (ActivityState() == ACTIVITY_BATTLE) return ACTIVITY_BATTLE;
    if (IsProtected()) return "protected";
    const std::string difference = Context::Root().GetValueOrElse("meta.contextMenu.levelDiffState", "");
    return !IsOwnedByLocalPlayer() && (difference == "toohigh" || difference == "toolow") ? "levelgate" : "normal";
}

void PlanetBaseController::OnScanResourceResponse(const Json& data) {
    if (!data.is_object()) return;
    for (const auto& [name, amount] : data.items())
        if (int found = 0; name.find('.') == name.npos
            && FromText(amount.is_string() ? amount.get<std::string>() : amount.dump(), found))
            Node().SetItem("resources." + name, found);
    OnScanned.Raise();
}

void PlanetBaseController::ResponseOnScan(Text json) {
    Json answer;
    if (ParseJson(json, answer) && answer.is_object() && answer.contains("data"))
        OnScanResourceResponse(answer["data"]);
}

}  // namespace qd
