#include "Game/Entity/Meta/MetaCelestials.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Data/MapViewParams.h"
#include "Game/Doors/Hud.h"
#include "Game/Utils/VipPath.h"
#include "Game/Visual/GameFactory.h"
#include "Game/Visual/SceneMesh.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include <numbers>

namespace qd {

void MetaPlanet::Dispose() {
    for (Orbit& orbit : std::exchange(mOrbits, {})) orbit.Line->Dispose();
    MetaObject::Dispose();
}

void MetaPlanet::SetController(ObjectController* controller) {
    MetaObject::SetController(controller);
    mPlanet = dynamic_cast<SectorPlanetController*>(controller);
}

void MetaPlanet::RegisterForControllerEvents() {
    MetaObject::RegisterForControllerEvents();
    if (!mPlanet) return;
    mPlanet->OnOrbitSet.Add<&MetaPlanet::OnPlanetOrbitSet>(this);
    mPlanet->OnVIPRankSet.Add<&MetaPlanet::OnVIPRankSet>(this);
}

void MetaPlanet::UpdateController() {
    MetaObject::UpdateController();
    if (mPlanet && mPlanet->OrbitSet()) OnPlanetOrbitSet();
}

std::string MetaPlanet::SecondLine() const {
    if (!mPlanet) return {};
    if (mPlanet->IsPlayerPlanet()) return "[/s.map_your_home]";
    return mPlanet->PlayerName().empty() ? "[/s.map_free_world]" : "[ownerName]";
}

std::string_view MetaPlanet::Sign() const {
    if (mPlanet && mPlanet->IsPlayerPlanet()) return "map/sign_home";
    return mPlanet && mPlanet->PlayerVIPRank() > 0 && ShowsVipRanks() ? "map/sign_vip" : "";
}

Stance MetaPlanet::GetStance() const {
    if (!mPlanet) return Stance::NONE;
    return mPlanet->IsPlayerPlanet() ? Stance::OWN : StanceOf(*mPlanet, StanceUse::PLANET);
}

MapLabel::Importance MetaPlanet::Importance() const {
    return mPlanet && mPlanet->IsPlayerPlanet() ? MapLabel::OWN : MapLabel::WORLD;
}

// ---- The orbit of a planet ----

void MetaPlanet::OnPlanetOrbitSet() {
    for (Orbit& orbit : std::exchange(mOrbits, {})) orbit.Line->Dispose();
    const auto* look = dynamic_cast<const SectorViewParams*>(&View().Look());
    if (!look) return;  // other maps have no orbits
    const int index = (mPlanet->PlanetId() + 4) % 5;
    const bool isHome = mPlanet->IsPlayerPlanet();
    for (const SectorViewParams::OrbitParams& params : look->Orbits) {
        if (params.OrbitIndex != index) continue;
        const Ref<GfxShape> line = GameFactory::Inst().CreateShape(params.Shape, "orbits");
        if (!line) continue;
        line->SetArcPosition(mPlanet->OrbitPoint().x, mPlanet->OrbitPoint().y);
        line->SetColor(isHome ? params.ColorHome : params.Color);
        line->SetNumQuads(params.NumQuads);
        mOrbits.push_back({line, mPlanet->OrbitRadius() + params.OrbitOffset, isHome ? params.WidthHome : params.Width,
            params.ArcAngle * -2 * std::numbers::pi_v<float>, (isHome ? params.ColorHome : params.Color).a});
    }
}

void MetaPlanet::Render(const Vector2& place) {
    constexpr float BRIGHTNESS_NEARBY = 0.4f;
    MetaObject::Render(place);
    const float light = std::lerp(BRIGHTNESS_NEARBY, 1.f, ISceneView::Current()->GetScrollCamera()->GetZoom());
    for (const Orbit& orbit : mOrbits) {
        orbit.Line->SetAlpha(static_cast<uint8_t>(static_cast<float>(orbit.Alpha) * light));
        const float inside = orbit.Radius - orbit.Width * View().InterfaceUnit() / 2,
                    outside = orbit.Radius + orbit.Width * View().InterfaceUnit() / 2;
        orbit.Line->SetArcRadiuses(inside, inside, outside, outside);
        if (std::abs(orbit.Line->StartAngle() - glm::radians(mPlanet->OrbitAngle())) > 0.001f)
            orbit.Line->SetArcAngles(glm::radians(mPlanet->OrbitAngle()), orbit.Range);
    }
}

void MetaStar::Dispose() {
    SafeDispose(mDust);
    if (const Ref<SceneObject> light = std::exchange(mLight, nullptr)) light->Destroy();
    MetaObject::Dispose();
}

void MetaStar::Render(const Vector2& place) {
    constexpr float REACH = 5;  // the light's radius, in sizes of the star
    static constexpr ColorRing LIGHT[] = {{0, 1}, {0.12f, 0.82f}, {0.3f, 0.46f}, {0.6f, 0.15f}, {1, 0}};
    constexpr Color32 ORANGE(255, 160, 76, 76);
    MetaObject::Render(place);
    if (!mLight) {
        const auto mesh = New<Mesh>();
        AddColorRings(*mesh, {}, 1, ORANGE, LIGHT);
        mLight = &AddSceneMesh(View().Scene(), "orbits", New<Material>("VertexColor"), mesh);
    }
    const float far = SeenSize() * REACH * View().InterfaceUnit();
    mLight->SetPosition({place, 0});
    mLight->SetLocalScale({far, far, 1});

    constexpr double TURN = 3600;  // seconds in which the dust goes round once
    // Each ring of dust has an inner radius, an outer radius, and a distance between its grains, in units of the map.
    // The orbits of the planets are between the rings.
    static constexpr RingDust::Lane LANES[] = {{940, 1110, 26}, {1460, 1820, 36}};
    if (!mDust) mDust = New<RingDust>(View().Scene(), "orbits", LANES, 9.f, Color32(200, 210, 255, 130));
    mDust->Show(place, static_cast<float>(std::fmod(TimeManager::GetTimeSeconds() / TURN, 1.0) * 2 * std::numbers::pi));
}

// ---- Landmarks and markets ----

void MetaLandmark::Render(const Vector2& place) {
    MetaObject::Render(place);
    if (std::string line = SecondLine(); line != mShownLine) {
        mShownLine = std::move(line);
        RefreshLabel();
    }
}

std::string MetaLandmark::SecondLine() const { return Shown() && Shown()->RemainingTime() > 0 ? "[timer.rem:c]" : ""; }

std::string_view MetaLandmark::Loop() const {
    return Shown() && Shown()->Node().GetValueOrElse("type.tag", "") == "Comet" ? "cometmove" : "objectloop";
}

bool MetaMarket::IsScrapyard() const {
    const auto* market = dynamic_cast<const MetaMarketController*>(Shown());
    return market && market->IsGeneralStore();
}

std::string MetaMarket::SecondLine() const {
    const auto* market = dynamic_cast<const MetaMarketController*>(Shown());
    return market && market->AttachedPlayerFleet() ? "[/s.map_docked]" : MetaLandmark::SecondLine();
}

void MetaMarket::RegisterForControllerEvents() {
    MetaLandmark::RegisterForControllerEvents();
    auto* market = dynamic_cast<MetaMarketController*>(Shown());
    if (!market) return;
    market->OnBlackMarketSpawn.Add<&MetaMarket::OnCome>(this);
    market->OnRemove.Add<&MetaMarket::OnGo>(this);
}

void MetaMarket::Play(std::string_view bank) const {
    AudioEngine::PlayBank(bank, nullptr, {ISceneView::Current()->ToDisplayPos(Pos()), 0});
}

void MetaMarket::OnCome() const { Play(IsScrapyard() ? "scrapyardspawn" : "marketspawn"); }

void MetaMarket::OnGo() const { Play(IsScrapyard() ? "scrapyarddespawn" : "marketdespawn"); }

// ---- Rifts ----

void MetaRift::Dispose() {
    SafeDispose(mHum);
    MetaObject::Dispose();
}

void MetaRift::SetController(ObjectController* controller) {
    MetaObject::SetController(controller);
    mRift = dynamic_cast<SectorRiftController*>(controller);
}

void MetaRift::RegisterForControllerEvents() {
    MetaObject::RegisterForControllerEvents();
    if (!mRift) return;
    mRift->OnSpawnStart.Add<&MetaRift::OnSpawnStart>(this);
    mRift->OnSpawn.Add<&MetaRift::OnSpawn>(this);
    mRift->OnSpawnEnd.Add<&MetaRift::OnSpawnEnd>(this);
}

void MetaRift::UpdateController() {
    const bool isOpen = mRift && mRift->Node().GetValueOrElse("isSpawning", 0) != 0;
    mOpen = isOpen ? 1.f : 0.f;
    Open(isOpen);
    MetaObject::UpdateController();
}

std::string MetaRift::SecondLine() const { return mIsAwaited ? "[/s.map_rift_1]" : "[/s.map_rift_0]"; }

float MetaRift::ScreenSize() const {
    constexpr float CLOSED = 0.45f;
    return MetaObject::ScreenSize() * std::lerp(CLOSED, 1.f, mOpen);
}

// A rift through which fleets leave the map is always open.
void MetaRift::Open(bool isAwaited) {
    mIsAwaited = isAwaited;
    mIsOpen = isAwaited || (mRift && mRift->Node().GetValueOrElse("type.tag", "") == "DespawnPoint");
    if (!isAwaited) SafeDispose(mHum);
    else if (!mHum) mHum = New<MapSoundLoop>("objectloop");
    RefreshLabel();
}

void MetaRift::Show(std::string_view effect, std::string_view bank) const {
    AudioEngine::PlayBank(bank, nullptr, {mSeen, 0});
    if (FxObject* shown = FxManager::Inst().CreateFxObject(effect, mSeen).Get())
        shown->Intensity = View().InterfaceUnit();
}

void MetaRift::OnSpawnStart() {
    Open(true);
    Show("warps/in", "alienwormholespawn");
}

void MetaRift::OnSpawn() {
    constexpr double APART = 5;  // seconds; fleets that arrive at shorter intervals are one wave
    const double now = TimeManager::GetTimeSeconds();
    if (now - mLastSpawn <= APART) return;
    mLastSpawn = now;
    Show("warps/warpin_alien", "alienwavespawn");
}

void MetaRift::OnSpawnEnd() {
    Open(false);
    Show("rift_close", "alienwormholedespawn");
}

void MetaRift::Render(const Vector2& place) {
    constexpr float SECONDS = 1.2f, DIM = 110, BRIGHT = 255;
    const float goal = mIsOpen ? 1 : 0, step = TimeManager::GetDt() / SECONDS;
    mOpen = std::clamp(mOpen + std::clamp(goal - mOpen, -step, step), 0.f, 1.f);
    if (CurrentDisplay())
        CurrentDisplay()->SetColor({255, 255, 255, static_cast<uint8_t>(std::lerp(DIM, BRIGHT, mOpen))});
    MetaObject::Render(place);
    mSeen = ISceneView::Current()->ToDisplayPos(place);
    if (mHum) mHum->SetPlace(mSeen);
}

std::string MetaGate::Name() const { return "[title]"; }

}  // namespace qd
