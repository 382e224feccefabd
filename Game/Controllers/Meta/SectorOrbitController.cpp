#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Maps.h"
#include "Lib/Core/Utils/TimeManager.h"
#include <glm/trigonometric.hpp>

namespace qd {

const LineTable<SectorOrbitController> SectorOrbitController::LINES{
    {decltype(LINES)::On<&SectorOrbitController::ResponseOnInstanceOrbit>("o")},
    {decltype(LINES)::On<&SectorOrbitController::ResponseOnInstanceAngle>("a")}};
const LineTable<SectorPlanetController> SectorPlanetController::LINES{
    {decltype(LINES)::On<&SectorPlanetController::ResponseOnInstanceName>("n")},  // the planet's owner
    {decltype(LINES)::On<&SectorPlanetController::ResponseOnSpawnTime>("vs")}};   // has no effect

// ---- Orbits ----

void SectorOrbitController::ResponseOnInstanceOrbit(
    LineSubject, int x, int y, int radius, float degreesPerHour, std::optional<int>, std::optional<Text>) {
    mOrbitPoint = {x, y};
    mOrbitRadius = static_cast<float>(radius);
    mAngle.SetSpeed(degreesPerHour / 3600.0, TimeManager::GetTimeSeconds());
    mOrbitSet = true;
    if (mHasAngle) RegisterForUpdate();
    OnOrbitSet.Raise();
}

void SectorOrbitController::ResponseOnInstanceAngle(LineSubject, float degrees) {
    mAngle.Set(degrees, TimeManager::GetTimeSeconds());
    mHasAngle = true;
    SetConstVarsLoaded();
    RegisterForUpdate();
}

float SectorOrbitController::OrbitAngle() const {
    return static_cast<float>(std::fmod(mAngle.At(TimeManager::GetTimeSeconds()), 360));
}

Vector2 SectorOrbitController::Pos() const {
    if (!mHasAngle) return MetaSpawnerController::Pos();
    const float angle = glm::radians(OrbitAngle());
    return mOrbitPoint + Vector2(std::cos(angle), std::sin(angle)) * mOrbitRadius;
}

// ---- Planets ----

void SectorPlanetController::Init() {
    SectorOrbitController::Init();
    Write({{"timer.rem", -1.f}, {"mapId", 0}, {"playerPlanet", 0}, {"name", ""}, {"ownerName", ""}, {"ownerVIP", ""},
        {"ownerLevel", 0}, {"ownerScore", 0}, {"ownerAlliance", ""}, {"ownerId", 0}});
}

void SectorPlanetController::ResponseOnInstanceOrbit(LineSubject subject, int x, int y, int radius,
    float degreesPerHour, std::optional<int> planet, std::optional<Text> look) {
    mPlanetId = planet.value_or(-1);
    mPlanetVisual = look.value_or(Text());
    mIsPlayerPlanet = mPlanetId > 0 && mPlanetId == doors::Maps::HomePlanet();
    Write({{"mapId", mPlanetId}, {"playerPlanet", mIsPlayerPlanet ? 1 : 0}});
    if (mPlanetId > 0) {
        MapNames::SetPlanet(mPlanetId, Node().GetValueOrElse("type.name", ""));
        Context::Root().SetItem("meta.planetLooks." + ToText(mPlanetId), Node().GetValueOrElse("type.meshPlanet", ""));
    }
    if (auto* sector = dynamic_cast<SectorController*>(Scope()); sector && mIsPlayerPlanet)
        sector->PlayerPlanetController = this;
    SectorOrbitController::ResponseOnInstanceOrbit(subject, x, y, radius, degreesPerHour, planet, look);
}

void SectorPlanetController::ResponseOnInstanceName(
    LineSubject, SkippedToken, Text owner, Text name, int level, int score, AllianceInfo alliance, Text vipRank) {
    int ownerId = 0;
    if (!FromText(owner, ownerId)) ownerId = 0;
    const std::string shown = alliance.Before(name);
    for (const auto& [key, value] : {std::pair<Text, Text>{"name", shown}, {"ownerName", shown}, {"ownerVIP", vipRank},
             {"ownerAlliance", alliance.Tag}})
        Node().SetPlainText(key, value);
    Write({{"ownerLevel", level}, {"ownerScore", score}, {"ownerId", ownerId}});
    SetVIPRank(vipRank);
    SetPlayerId(ownerId > 0 ? owner : OWNER_NONE_STR);
    SetAlliance(alliance);
    OnVIPRankSet.Raise();
    TriggerContextMenuStateChange();
}

std::string_view SectorPlanetController::GetCurrentContextMenuState() const {
    return PlayerName().empty() ? "normal_noowner" : "normal";
}

}  // namespace qd
