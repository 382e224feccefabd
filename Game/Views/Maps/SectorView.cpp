#include "Game/Views/Maps/SectorView.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/Maps/MapGuide.h"
#include "Lib/Core/Math/MathUtils.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

SectorView::SectorView(Ref<MetaConnectionHandle> connection) : MetaView(std::move(connection)), mLook(mParams.Data()) {
    if (!mLook) mLook = New<SectorViewParams>();
}

void SectorView::Init(Ref<Worker> viewSwitchWorker) {
    MetaView::Init(std::move(viewSwitchWorker));
    constexpr float FIRST_ZOOM = 1;
    GetScrollCamera()->SetZoom(FIRST_ZOOM);
    GetScrollCamera()->Init({.View = *this,
        .GameCamera = *mTilted,
        .Scale = {1, -1},
        .MaxZoomSize = mLook->GameCamera.ZoomMax,
        .ClientSettingsPath = "camera.sectorZoom"});
    const std::string sky = MapGuide::ThemeOf(ShownController().MapId(), "sectorBackground");
    ShowBackground("GameAssets/Background/Params/" + (sky.empty() ? "sector_1" : sky), 0.03f);
    BeginArrival();
}

Rect SectorView::Worlds() const {
    Vector2 least = Controller().Bounds().Center(), most = least;
    for (const auto& object : ShownController().FindAllObjectsOf<MetaSpawnerController>()) {
        const MetaSpawnerController* each = object.Get();
        if (!dynamic_cast<const SectorPlanetController*>(each) && !dynamic_cast<const SectorWarpGateController*>(each))
            continue;
        least = min(least, each->Pos());
        most = max(most, each->Pos());
    }
    return Rect::Between(least, most);
}

// At home all that stays there is in view then. Far from it the player's fleet is what counts.
Vector2 SectorView::ArrivalPlace() const {
    constexpr float SHARE = 0.4f;
    constexpr Vector2 DISPLAY(0, 130);  // takes more room below
    const int mapId = ShownController().MapId();
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const Ref<const ProxyFleet> fleet = fleets && mapId != doors::Maps::HomeSector() ? fleets->GetFleetOnMap(mapId)
                                                                                     : nullptr;
    if (fleet && fleet->MetaFleet()) return fleet->MetaFleet()->Pos();
    const auto* station = ShownController().FindObj<MetaFleetController>([](const MetaFleetController& each) {
        return each.Node().GetValueOrElse("fleetTemplate.encounterType", "") == "Base";
    });
    if (station) return mix(HomePos(), station->Pos(), SHARE);
    return PlayersPlace() ? Worlds().Center() + DISPLAY : mix(Controller().Bounds().Center(), HomePos(), SHARE);
}

MetaObjectController* SectorView::PlayersPlace() const {
    const auto* sector = dynamic_cast<const SectorController*>(&Controller());
    return sector ? sector->PlayerPlanetController.Get() : nullptr;
}

MetaObjectController* SectorView::Entrance() const {
    if (MetaObjectController* home = PlayersPlace()) return home;
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    const Ref<const EventSector> event = events ? events->Find(ShownController().MapId()) : nullptr;
    int parent = doors::Maps::HomeSector();
    if (event) (void)FromText(event->Node().GetValueOrElse("parentMapId", ""), parent);
    return MapGuide::FindGate(ShownController(), parent);
}

Cameras SectorView::MakeCameras() {
    Cameras cameras = MetaView::MakeCameras();
    mTilted = cameras.Scrolls = cameras.Depth = &AddCamera("TiltedCamera");
    mTilted->SetOrthographic(false);
    mTilted->SetFieldOfView(mLook->Camera3D.FieldOfView);
    mTilted->SetNearAndFar(100, 60000);
    return cameras;
}

Vector2 SectorView::UnitOnMap() const {
    return Vector2(1, 1 / std::max(std::cos(glm::radians(Tilt())), 0.1f)) * Unit();
}

float SectorView::Tilt() const {
    return std::lerp(mLook->Camera3D.AngleZoomIn, mLook->Camera3D.AngleZoomOut,
        MathUtils::SmoothStep(0, 1, GetScrollCamera()->GetZoom()));
}

// So far away that the ground is as large as what stands on it.
void SectorView::PlaceCameras() {
    const SectorViewParams::SectorCamera3DParam& camera = mLook->Camera3D;
    const float distance = mTilted->Size() / std::tan(glm::radians(camera.FieldOfView / 2));
    LookDown(*mTilted, Vector2(GameCamera().Object().Position()), Tilt(), distance);
}

}  // namespace qd
