#include "Game/Views/Maps/SectorView.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Views/Maps/MapNavigation.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Math/MathUtils.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Widgets/InterfaceRoot.h"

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
        .MaxZoomSize = MaxVisibleHeight(),
        .ClientSettingsPath = "camera.sectorZoom"});
    const std::string skies = "GameAssets/Background/Params/",
                      sky = skies + MapNavigation::ThemeOf(ShownController().MapId(), "sectorBackground");
    ShowBackground(DataManager::Inst().FileExists(sky + ".moldex") ? sky : skies + "sector_1", 0.03f);
    BeginArrival();
}

// The height of the visible part of the sector when the camera is farthest away. In tall windows, `ScrollCamera`
// makes it larger.
float SectorView::MaxVisibleHeight() const {
    constexpr float BREADTH = 4600,  // the width that the camera shows, with the part that the HUD covers
        TALL = static_cast<float>(InterfaceRoot::WIDTH) / InterfaceRoot::HEIGHT;
    return std::max(mLook->GameCamera.ZoomMax, BREADTH / std::max(GameCamera().Aspect(), TALL));
}

void SectorView::Update(float dt) {
    if (std::exchange(mAspect, GameCamera().Aspect()) != GameCamera().Aspect()) {
        GetScrollCamera()->SetWorldZoomSizes(MaxVisibleHeight(), 1);
        GetScrollCamera()->SetZoom(GetScrollCamera()->GetZoom(), ScrollCamera::Ease::GO_ON);
    }
    MetaView::Update(dt);
}

// The area of all planets, gates and enemies, and of the player's own fleets.
Rect SectorView::KeyObjectBounds() const {
    const auto isKeyObject = [](const MetaObjectController& object) {
        const auto* fleet = dynamic_cast<const MetaFleetController*>(&object);
        return fleet ? fleet->IsOwnerNotAPlayer() || fleet->IsOwnedByLocalPlayer()
                     : dynamic_cast<const SectorPlanetController*>(&object)
                || dynamic_cast<const SectorWarpGateController*>(&object);
    };
    Vector2 least = HomePos(), most = least;
    for (const auto& object : ShownController().FindAllObjectsOf<MetaObjectController>()) {
        if (!isKeyObject(*object)) continue;
        least = min(least, object->Pos());
        most = max(most, object->Pos());
    }
    return Rect::Between(least, most);
}

// The camera begins at the middle of all planets, gates, enemies and own fleets, but always shows the selected fleet.
// If no fleet is selected, it shows the place where fleets enter the sector.
Vector2 SectorView::InitialCameraPosition() const {
    // shows everything further up and to the left, as most of the HUD is on the right and at the bottom
    constexpr Vector2 DISPLAY(80, 240);
    // how far the fleet may be from the middle of the picture, as a share of the picture's size
    constexpr float MOST_ASIDE = 0.4f;
    const MetaFleetController* fleet = SelectedFleetOnMap();
    const Vector2 first = fleet ? fleet->Pos() : HomePos();
    const float height = GetScrollCamera()->HeightAt(InitialCameraZoom());
    const Vector2 reach = Vector2(GameCamera().Aspect(), 1 / std::cos(glm::radians(Tilt()))) * (height * MOST_ASIDE);
    return clamp(KeyObjectBounds().Center() + DISPLAY, first - reach, first + reach);
}

MetaObjectController* SectorView::PlayersHomeOnMap() const {
    const auto* sector = dynamic_cast<const SectorController*>(&Controller());
    return sector ? sector->PlayerPlanetController.Get() : nullptr;
}

static int NextSectorToHome(int sector) {
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    const Ref<const EventSector> event = events ? events->Find(sector) : nullptr;
    int parent = -1;
    const bool isTold = event && FromText(event->Node().GetValueOrElse("parentMapId", ""), parent) && parent > 0;
    return isTold ? parent : doors::Maps::HomeSector();
}

MetaObjectController* SectorView::Entrance() const {
    MetaObjectController* home = PlayersHomeOnMap();
    return home ? home : MapNavigation::FindGate(ShownController(), NextSectorToHome(ShownController().MapId()));
}

// Where the fleet enters this sector: at the planet from which it comes, or at the gate on the way from that planet.
MetaObjectController* SectorView::EntranceOf(const ProxyFleet& fleet) const {
    constexpr int MOST_GATES = 8;
    const int from = fleet.MapID() > 0 ? fleet.MapID() : doors::Maps::HomePlanet();
    const auto isFrom = [&](const SectorPlanetController& planet) { return planet.PlanetId() == from; };
    if (auto* planet = ShownController().FindObj<SectorPlanetController>(isFrom)) return planet;
    int sector = MetaUtils::GetSectorMap(from);
    for (int i = 0; i < MOST_GATES && sector != doors::Maps::HomeSector(); ++i, sector = NextSectorToHome(sector))
        if (auto* gate = MapNavigation::FindGate(ShownController(), sector)) return gate;
    return Entrance();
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
    return Vector2(1, 1 / std::max(std::cos(glm::radians(Tilt())), 0.1f)) * InterfaceUnit();
}

float SectorView::Tilt() const {
    return std::lerp(mLook->Camera3D.AngleZoomIn, mLook->Camera3D.AngleZoomOut,
        MathUtils::SmoothStep(0, 1, GetScrollCamera()->GetZoom()));
}

// The tilted camera draws the ground, and the flat camera draws the objects on it. The tilted camera's distance makes
// both draw in the same scale.
void SectorView::PlaceCameras() {
    const SectorViewParams::SectorCamera3DParam& camera = mLook->Camera3D;
    const float distance = mTilted->Size() / std::tan(glm::radians(camera.FieldOfView / 2));
    LookDown(*mTilted, Vector2(GameCamera().Object().Position()), Tilt(), distance);
}

}  // namespace qd
