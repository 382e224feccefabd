#include "Game/Entity/Meta/MetaCelestials.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Data/MapViewParams.h"
#include "Game/Visual/GameFactory.h"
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

void MetaPlanet::ClearControllerEvents() {
    if (mPlanet) {
        mPlanet->OnOrbitSet.Remove<&MetaPlanet::OnPlanetOrbitSet>(this);
        mPlanet->OnVIPRankSet.Remove<&MetaPlanet::OnVIPRankSet>(this);
    }
    MetaObject::ClearControllerEvents();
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

Stance MetaPlanet::GetStance() const {
    if (!mPlanet) return Stance::NONE;
    return mPlanet->IsPlayerPlanet() ? Stance::OWN : StanceOf(*mPlanet, StanceFor::PLANET);
}

MapLabel::Importance MetaPlanet::Importance() const {
    return mPlanet && mPlanet->IsPlayerPlanet() ? MapLabel::OWN : MapLabel::WORLD;
}

// ---- Its orbit ----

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
            params.ArcAngle * -2 * std::numbers::pi_v<float>});
    }
}

void MetaPlanet::Render(const Vector2& place) {
    MetaObject::Render(place);
    for (const Orbit& orbit : mOrbits) {
        const float inside = orbit.Radius - orbit.Width * View().Unit() / 2,
                    outside = orbit.Radius + orbit.Width * View().Unit() / 2;
        orbit.Line->SetArcRadiuses(inside, inside, outside, outside);
        if (std::abs(orbit.Line->StartAngle() - glm::radians(mPlanet->OrbitAngle())) > 0.001f)
            orbit.Line->SetArcAngles(glm::radians(mPlanet->OrbitAngle()), orbit.Range);
    }
}

void MetaStar::Dispose() {
    SafeDispose(mLight);
    MetaObject::Dispose();
}

void MetaStar::Render(const Vector2& place) {
    constexpr float REACH = 5.5f;  // times its size
    MetaObject::Render(place);
    if (!mLight) mLight = GameFactory::Inst().CreateShape("map/sunlight", "orbits");
    if (!mLight) return;
    const float far = SeenSize() * REACH * View().Unit();
    mLight->SetArcPosition(place.x, place.y);
    mLight->SetArcRadiuses(far, far, 0, 0);  // it fades outwards
    mLight->SetNumQuads(60);
}

std::string MetaGate::Name() const {
    const std::string place = Shown() ? Shown()->Node().GetValueOrElse("mapIdDisplay", "") : "";
    return place.find_first_not_of("0123456789") == place.npos ? "[type.name]" : "[mapIdDisplay]";
}

}  // namespace qd
