#include "Game/Views/Maps/PlanetView.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Visual/GameFactory.h"
#include "Game/Visual/SceneBackground.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

PlanetView::PlanetView(Ref<MetaConnectionHandle> planet, Ref<MetaConnectionHandle> sector)
    : MetaView(std::move(planet)), mLook(mParams.Data()), mSector(std::move(sector)) {
    if (!mLook) mLook = New<PlanetViewParams>();
}

void PlanetView::Init(Ref<Worker> viewSwitchWorker) {
    MetaView::Init(std::move(viewSwitchWorker));
    constexpr float FIRST_ZOOM = 1;
    GetScrollCamera()->SetZoom(FIRST_ZOOM);
    GetScrollCamera()->Init({.View = *this,
        .GameCamera = GameCamera(),
        .Scale = {1, -1},
        .MaxZoomSize = mLook->GameCamera.ZoomMax,
        .ClientSettingsPath = "camera.planetZoom"});
    ShowBackground("GameAssets/Background/Params/planet_1", 0.03f);
    for (const PlanetViewParams::BandParams& band : mLook->Bands) {
        const Ref<GfxShape> line = GameFactory::Inst().CreateShape(band.Shape, "bgtop");
        if (!line) continue;
        // uses the picture up to its ends, so that there is no gap where the ring closes
        line->SetTextureBleedOffset(0);
        mBands.push_back({line, &band});
    }
    BeginArrival();
}

void PlanetView::Dispose() {
    if (IsDisposed()) return;
    for (Band& band : mBands) SafeDispose(band.Line);
    SafeDispose(mDust);
    MetaView::Dispose();
    if (mSector) mSector->Dispose();
}

void PlanetView::Update(float dt) {
    ShowPlanet();
    PlaceBands();
    MetaView::Update(dt);
}

MetaObjectController* PlanetView::PlayersHomeOnMap() const { return Planet().PlayerBaseController.Get(); }

// A fleet from another map needs no entrance, as it warps directly to its goal.
MetaObjectController* PlanetView::EntranceOf(const ProxyFleet& fleet) const {
    return fleet.MapID() > 0 && fleet.MapID() != Planet().MapId() ? nullptr : Entrance();
}

// ---- The ring ----

RingProjection PlanetView::Ring() const {
    const Vector2 size = Planet().Geometry().Size();
    return {max(size, Vector2(1)), mLook->PlanetRadius, mBelow};  // the server may not have sent the size yet
}

void PlanetView::InitCameraPosition(SceneObject& camera) {
    Vector2 middle = Planet().Geometry().Size() / 2.f;
    SetScrollPos(middle, camera);
}

// Scrolling sideways turns the planet. The camera itself only moves up and down.
void PlanetView::SetScrollPos(Vector2& position, SceneObject& camera) {
    // The camera stays at least `EDGE` of the map's height away from the map's edges. The map covers at least `BELOW`
    // of the lower half of the screen.
    constexpr float EDGE = 0.15f, BELOW = 0.35f;
    const float height = Planet().Geometry().Size().y,
                lowest = std::max(height * EDGE, BELOW * GameCamera().Size() / Ring().Scale());
    position.y = std::clamp(position.y, std::min(lowest, height / 2), height * (1 - EDGE));
    mBelow = position.x;
    camera.SetPosition({0, Ring().DistanceAt(position.y), camera.Position().z});
    PlaceCameras();
}

Vector2 PlanetView::ScreenToGamePos(const Vector2& screen, const Camera& camera) const {
    return Ring().PlaceAt(Vector2(camera.ScreenToWorld({screen, 0})));
}

float PlanetView::Heading(const Vector2& place, float degrees) const {
    return degrees + glm::degrees(Ring().AngleAt(place.x));
}

int PlanetView::SegmentCount(const Vector2& way) const {
    constexpr float PIECES_A_TURN = 90;
    return static_cast<int>(std::ceil(std::abs(way.x) / Ring().Size.x * PIECES_A_TURN));
}

// The camera's usual position lies a little above the player's base, so that the planet is seen, too. The map is turned
// a little if objects would lie behind the buttons at the sides.
Vector2 PlanetView::InitialCameraPosition() const {
    // `CAMERA_HEIGHT` is the camera's position as a share of the map's height. The others are lengths in units of the
    // interface.
    constexpr float CAMERA_HEIGHT = 0.72f, STEP = 20, INSIDE = 105, OUTSIDE = 45;
    constexpr int MAX_STEPS = 13;
    const float height = GetScrollCamera()->HeightAt(InitialCameraZoom()),
                pixel = height / InterfaceRoot::Main().Size().y, half = height * GameCamera().Aspect() / 2,
                y = Planet().Geometry().Size().y * CAMERA_HEIGHT;
    const auto objects = ShownController().FindAllObjectsOf<MetaObjectController>();
    RingProjection ring = Ring();
    const auto countAtSides = [&](int steps) {
        // an object at the upper right counts three times, since most buttons are there
        constexpr int BEHIND_BUTTONS = 3;
        ring.Below = EntryPosition().x + static_cast<float>(steps) * STEP * pixel / ring.Scale();
        int count = 0;
        for (const auto& object : objects) {
            const Vector2 seen = ring.Shown(object->Pos()) - Vector2(0, ring.DistanceAt(y));
            const float beyond = std::abs(seen.x) - half;
            if (std::abs(seen.y) < height / 2 && beyond > -INSIDE * pixel && beyond < OUTSIDE * pixel)
                count += seen.x > 0 && seen.y < 0 ? BEHIND_BUTTONS : 1;
        }
        return count;
    };
    int best = 0;
    int fewest = countAtSides(0);
    for (int i = 2; i < 2 * MAX_STEPS + 2 && fewest > 0; ++i) {
        const int steps = i % 2 ? -i / 2 : i / 2;
        if (const int count = countAtSides(steps); count < fewest) fewest = count, best = steps;
    }
    (void)countAtSides(best);
    return {ring.Below, y};
}

// ---- The ground: a plane that is seen at a slant, so that rings on it are flat ----

Vector2 PlanetView::ToGroundPlane(const Vector2& place) const {
    return ToDisplayPos(place) / Vector2(1, std::cos(glm::radians(mLook->Tilt)));
}

Cameras PlanetView::MakeCameras() {
    Cameras cameras = MetaView::MakeCameras();
    mGround = cameras.Depth = &AddCamera("GroundCamera");
    mGround->SetNearAndFar(10, 60000);
    return cameras;
}

void PlanetView::PlaceCameras() {
    constexpr float DISTANCE = 30000;
    mGround->SetSize(GameCamera().Size());
    LookDown(*mGround, Vector2(GameCamera().Object().Position()) / Vector2(1, std::cos(glm::radians(mLook->Tilt))),
        mLook->Tilt, DISTANCE);
}

// ---- The background ----

// The look that the planet's own server has sent, or else the one from the server of the sector.
std::string PlanetView::LookOfPlanet() const {
    const std::optional<PlanetBackgroundHelper>& told = Planet().PlanetBackground();
    std::string look = told ? Context::Root().GetValueOrElse("objects." + told->PlanetType + ".meshPlanet", "") : "";
    return look.empty() ? Context::Root().GetValueOrElse("meta.planetLooks." + ToText(Planet().MapId()), "") : look;
}

void PlanetView::ShowPlanet() {
    constexpr int RINGS = 96;
    const std::string look = LookOfPlanet();
    if (!look.empty() && look != mPlanetLook) {
        mPlanetLook = look;
        const SceneBackgroundParams& background = mLook->Background;
        const std::string picture = std::ranges::count(mLook->FineLooks, look) ? "near/" + look : look;
        Background().ShowPlanet(
            {.Name = picture,
                .Light = ColorOfSector(background.PlanetLight, MetaUtils::GetSectorIndex(Planet().MapId())),
                .Speed = background.PlanetRotationSpeed,
                .ToStar = mLook->ToStar,
                .Rings = RINGS,
                .Axis = {-90, 0, 0}},
            SceneBackground::Corner::NONE);
    }
    const RingProjection ring = Ring();
    Background().PlacePlanet(Vector2(GameCamera().WorldToViewport({0, 0, 0})),
        ring.Radius * mLook->PlanetSize / (2 * GameCamera().Size()),
        glm::degrees(mBelow / ring.Size.x * RingProjection::TURN));
}

void PlanetView::PlaceBands() {
    constexpr float QUADS = 400, QUADS_A_PICTURE = 16;
    const RingProjection ring = Ring();
    if (!mDust && ring.Size.x > 1) {
        const RingDust::Lane all{ring.Radius, ring.Radius + ring.Depth(), 58};
        mDust = New<RingDust>(Scene(), "bgtop", std::span(&all, 1), 9.f, Color32(190, 200, 255, 130));
    }
    if (mDust) mDust->Show({}, mBelow / ring.Size.x * RingProjection::TURN);
    for (const auto& [line, look] : mBands) {
        const float middle = ring.Radius + look->At * ring.Depth(),
                    half = (look->Width < 0 ? -look->Width * ring.Depth() : look->Width * InterfaceUnit()) / 2;
        line->SetArcRadiuses(middle - half, middle - half, middle + half, middle + half);
        line->SetNumQuads(static_cast<int>(std::max(QUADS, look->Repeat * QUADS_A_PICTURE)));
        line->SetTexCoordRepeat({look->Repeat, 1});
        line->SetColor(look->Color);
        line->SetArcAngles(look->Repeat > 1 ? -ring.AngleAt(0) : 0, RingProjection::TURN);
    }
}

}  // namespace qd
