#include "Game/Views/Base/BaseView.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/Session.h"
#include "Game/Entity/BaseModule.h"
#include "Game/Entity/BonusNode.h"
#include "Game/Views/Base/BaseGround.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Game/Views/Base/GridPlacementManager.h"
#include "Game/Views/ViewSwitchWorker.h"
#include "Game/Visual/SceneBackground.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

BaseView::BaseView(BaseController& base) : GameView(base), mBase(&base) {}

void BaseView::Init(Ref<Worker> viewSwitchWorker) {
    EntityManager::Inst().Register<BaseModule>("Module");
    EntityManager::Inst().Register<BonusNode>("BonusNode");
    GameView::Init(std::move(viewSwitchWorker));
    mBaseGround = &Add<BaseGround>(*this);
    Add<MenuShade>(GameCamera(), "fx0", [this] { return MenuTargetSpot(); });
    ShowHomePlanet();
    for (const auto& module : mBase->FindAllObjectsOf<ModuleController>()) HearModule(*module);
    mBase->OnNewBaseObject.Add<&BaseView::HearModule>(this);
    mBase->OnNewBaseObject.Add<&BaseView::OnCreateBaseObjectController>(this);
    mBase->OnPowerDistanceChanged.Add<&BaseGround::SetPoweredDistance>(mBaseGround.Get());
    mBaseGround->SetPoweredDistance(mBase->PowerDistance());
    mBase->OnObjectRemoved.Add<&BaseView::OnObjectRemoved>(this);
    BaseModule::OnModulePlaced.Add<&BaseView::OnModulePlaced>(this);
    // raised again whenever the server has sent all data of the base anew
    mBase->OnInitialDataLoaded.Add<&BaseView::ResponseOnInitialDataLoaded>(this);
    if (mBase->InitialDataLoaded()) ControllerDataLoaded();
}

void BaseView::Update(float dt) {
    GameView::Update(dt);
    ShowBuildingsOfOtherDevice();
    // The marks over asteroids would lie among the menu's buttons.
    if (GfxViewport* marks = Gfx::Inst().GetViewport("ui")) marks->SetFxVisibility(!doors::Hud::IsContextMenuOpen());
}

GameView::Surroundings BaseView::GetSurroundings() const {
    return {
        .Bounds = BaseGround::Extent(Iso()), .Sky = "base_" + ToText(SectorIndex()), .ZoomSetting = "camera.baseZoom"};
}

// The part of the picture that isn't darkened while a building's menu is open. It contains the building and the marks
// at its corners.
LitSpot BaseView::MenuTargetSpot() const {
    constexpr float ENLARGED_BY = 1.15f;
    const Entity* chosen = SelectedEntity();
    const std::optional<Rect> seen = chosen ? OnScreen(*chosen) : std::nullopt;
    if (!seen || seen->width <= 0) return {};
    const Camera& camera = GameCamera();
    const Vector2 middle(camera.ScreenToWorld({seen->Center(), 0})), corner(camera.ScreenToWorld({seen->Max(), 0}));
    const Vector2 half = abs(corner - middle) * ENLARGED_BY;
    return {.Middle = middle, .Radius = half.x, .Height = half.y / half.x};
}

// Keeps the middle of the screen near the platform, so that the player always finds the base.
void BaseView::SetScrollPos(Vector2& position, SceneObject& camera) {
    constexpr float BESIDE = 4;  // cells: the menus of buildings at the edge need room
    const float tile = Iso().TileSize();
    position = Iso().cartToIso(
        clamp(Iso().isoToCart(position), Vector2(-BESIDE * tile), Vector2((Footprint::GRID_SIZE + BESIDE) * tile)));
    GameView::SetScrollPos(position, camera);
}

bool BaseView::LeaveView() {
    if (!MisclickGuard::HasJustClosed()) doors::Session::SpawnQuitGamePopup();
    return true;
}

bool BaseView::DispatchBase(Tokens line) {
    if (line[0] == "mid") ShowHomePlanet();  // the base has moved to another map
    return GameView::DispatchBase(line);
}

void BaseView::ShowHomePlanet() { ShowPlanet(doors::Maps::HomePlanetType()); }

void BaseView::ShowPlanet(const Context* planet) {
    const std::string look = planet ? planet->GetValueOrElse("meshBase", "") : "";
    if (look.empty() || look == std::exchange(mPlanetLook, look)) return;
    const SceneBackgroundParams& background = Look().Background;
    Background().ShowPlanet({.Name = look,
        .Light = ColorOfSector(background.PlanetLight, SectorIndex()),
        .Speed = background.PlanetRotationSpeed});
}

bool BaseView::HasRoads() const { return mBaseGround && mBaseGround->HasRoads(); }

Ref<Worker> BaseView::DefaultSwitchWorker() { return New<DefaultBaseViewSwitchWorker>(); }

void BaseView::HearModule(BaseObjectController& object) {
    auto* module = dynamic_cast<ModuleController*>(&object);
    if (!module) return;
    module->OnActivityBegun.Add<&BaseView::PlayProcessStartSound>(this);
    module->OnActivityRemoved.Add<&BaseView::OnActivityRemoved>(this);
    module->OnUpgraded.Add<&BaseView::RequestRefresh>(this);
}

// A new building that was ordered on the player's other device is shown once that device has placed it. If both devices
// chose a place, they would move the building to and fro.
void BaseView::OnCreateBaseObjectController(BaseObjectController& object) {
    constexpr double SECONDS = 10;
    auto* module = dynamic_cast<ModuleController*>(&object);
    if (module && module->IsPlacement() && mBase->InitialDataLoaded() && !BaseOrders::ConsumeBuildingOrder())
        mOtherDeviceBuildings.push_back({module, TimeManager::GetTimeSeconds() + SECONDS});
    else OnCreateControllerObject(object);
}

void BaseView::ShowBuildingsOfOtherDevice() {
    std::erase_if(mOtherDeviceBuildings, [&](const OtherDeviceBuilding& ordered) {
        const Ref<ModuleController> module = ordered.Module.Get();
        if (!module || module->IsDisposed()) return true;
        if (module->IsPlacement() && TimeManager::GetTimeSeconds() < ordered.Until) return false;
        OnCreateControllerObject(*module);
        return true;
    });
}

void BaseView::OnObjectShown(BaseObject& object, bool isNew) {
    auto* module = dynamic_cast<BaseModule*>(&object);
    if (!module) return;
    module->OnModulePickup.Add<&BaseView::OnModulePickup>(this);
    module->OnModuleDrop.Add<&BaseView::RequestRefresh>(this);
    if (isNew && module->Controller() && module->Controller()->IsPlacement()) FindPlaceFor(*module);
}

void BaseView::OnModulePickup() { doors::Hud::SelectObject(nullptr); }

// Chooses a place for a new building. The server begins to build it once it knows the place.
void BaseView::FindPlaceFor(BaseModule& module) {
    const Ref<ModuleController> controller = dynamic_cast<ModuleController*>(module.Controller());
    if (!controller || PendingOrder::IsAnyUnderWay(controller->Id()))
        return;  // the building's place was already sent, before the player left the base and came back
    const GridPlacementManager places(*controller);
    const std::optional<Vector2> wanted = OverridePlacement(*controller, places);
    const std::optional<Vector2> near = wanted
        ? wanted
        : places.TryFindPositionNear(controller->GetPreferredAdjacentPlacementTargets());
    const std::optional<Vector2> cell = near ? near : places.RandomallyDetermineCell();
    if (!cell) {  // no room: the building stays unplaced until the player makes room
        if (std::ranges::find(mToldNoRoom, controller->Id()) != mToldNoRoom.end()) return module.Dispose();
        mToldNoRoom.push_back(controller->Id());
        const auto text = [&](std::string_view key) { return controller->Node().Process(key); };
        doors::Popups::AddError({.Tag = "NOROOM",
            .Title = text("[/s.dialog_noroom_title]"),
            .Message = text("[/s.dialog_noroom_message]"),
            .Buttons = {{"[/s.ok:U]", "ok", ButtonType::Red}}});
        return module.Dispose();
    }
    const auto send = [&] {
        controller->SetGridPos(*cell);
        controller->Comms()->Move(controller->Id(), static_cast<int>(cell->x), static_cast<int>(cell->y), 0);
    };
    if (!PendingOrder::Send(
            "[/" + controller->FullContextStr() + ".stateTag]", send, nullptr, PendingOrder::IfLost::IS_REPEATED))
        return;
    controller->AwaitPlace();
    if (doors::Hud::IsContextMenuOpen()) return;
    GetScrollCamera()->LerpTo(Iso().cartGridToIsoCellCenter(*cell), 1);
    module.Choose();
}

void BaseView::PlaceUnplacedBuildings(const ObjectController* gone) {
    const auto isOrderedElsewhere = [&](const ModuleController* module) {
        return std::ranges::any_of(
            mOtherDeviceBuildings, [&](const OtherDeviceBuilding& ordered) { return ordered.Module.Get() == module; });
    };
    for (const auto& module : mBase->FindAllObjectsOf<ModuleController>())
        if (module.Get() != gone && module->IsPlacement() && !GetEntityFromController(*module)
            && !isOrderedElsewhere(module.Get()))
            OnCreateControllerObject(*module);
}

// ---- Sounds ----

void BaseView::OnActivityRemoved(std::string_view tag, bool isCompleted) {
    if (isCompleted && (tag == "repair" || tag == "repairfleet")) AudioEngine::PlayBank("uirepaircomplete");
}

void BaseView::ResponseOnInitialDataLoaded(bool isFullData) {
    if (isFullData) ControllerDataLoaded();
}

}  // namespace qd
