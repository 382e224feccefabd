#include "Game/Views/Maps/MetaView.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Data/MapViewParams.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Entity/Meta/MetaBase.h"
#include "Game/Entity/Meta/MetaCelestials.h"
#include "Game/Entity/Meta/MetaFleet.h"
#include "Game/Entity/Meta/MetaOutpost.h"
#include "Game/Views/Maps/FleetDrag.h"
#include "Game/Views/Maps/FleetSpacing.h"
#include "Game/Views/Maps/MapLooks.h"
#include "Game/Views/Maps/PendingRoutes.h"
#include "Game/Views/Maps/RoutePreview.h"
#include "Game/Views/Maps/WarpEffects.h"
#include "Game/Views/ViewSwitchWorker.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/UIManagement/HudObstacle.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

// Plays the alarm of a fleet that carries away stolen cargo. If there are several, the one nearest to the middle of the
// screen is heard.
class ThiefAlarm : public Disposable {
public:
    explicit ThiefAlarm(const MetaView& view) : mView(view) {}

    void Dispose() override {
        SafeDispose(mSound);
        Disposable::Dispose();
    }

    void Update(float /*dt*/) {
        std::optional<Vector2> nearest;
        const Vector2 middle(mView.GameCamera().Object().Position());
        mView.ForAllShown([&](MetaObject& shown, const MetaObjectController& object) {
            if (!shown.MayBeMovedAside() || !object.IsMoving()) return;
            const auto* fleet = dynamic_cast<const MetaFleetController*>(&object);
            const Vector2 seen = mView.ToDisplayPos(shown.Pos());
            if (fleet && fleet->IsThief() && (!nearest || distance(seen, middle) < distance(*nearest, middle)))
                nearest = seen;
        });
        if (!nearest) return SafeDispose(mSound);
        if (!mSound) mSound = New<MapSoundLoop>("uicargothiefalarm");
        mSound->SetPlace(*nearest);
    }
private:
    const MetaView& mView;
    Ref<MapSoundLoop> mSound;
};

static constexpr std::string_view CHOICE = "MultiObjectSelect";
static constexpr std::string_view BEYOND = "OutOfBounds";  // menus of places beyond the border

static constexpr ViewLayer Effects(std::string_view name) { return {name, ViewLayer::FX}; }

static constexpr ViewLayer LAYERS[] = {
    // entities choose one of these layers by its name
    // clang-format off
    {.Name = "orbits", .CullingLayer = ViewLayer::SOLAR_SYSTEM, .SeenBy = ViewLayer::DEPTH},
    {.Name = "ground", .CullingLayer = ViewLayer::SOLAR_SYSTEM, .SeenBy = ViewLayer::DEPTH},
    Effects("bgtop"), Effects("fxsb5lerp"), Effects("fxsb5add"),
    {.Name = "solarsystem", .CullingLayer = ViewLayer::BUILDING, .Sorts = ViewLayer::BY_DEPTH, .Near = 0.3f, .Far = 100},
    Effects("fxst5lerp"), Effects("fxst5add"),
    {.Name = "fleet", .CullingLayer = ViewLayer::FLEET, .Near = -500, .Far = -400},
    Effects("fleetfx"), Effects("fxshipsadd"), Effects("fx0"), Effects("fxflareadd"), Effects("shade"), Effects("routes"),
    // clang-format on
};

// Finds objects by their distance: a tap means the nearest object that the finger touches, or else the place on the
// map.
class NearestHitLayer : public Layer {
public:
    explicit NearestHitLayer(const MetaView& view) : Layer("Objects", Draws::YES), mView(view) {}

    // `FindAt` finds the nearest object instead, whatever the shape of its picture
    void Pick(PickQuery&) override {}

    Entity* FindAt(const Vector2& screen) override { return mView.FindTouched(screen); }
private:
    const MetaView& mView;
};

MetaView::MetaView(Ref<MetaConnectionHandle> connection)
    : CommonView(*connection->Controller()), mConnection(std::move(connection)) {}

void MetaView::Init(Ref<Worker> viewSwitchWorker) {
    CommonView::Init(std::move(viewSwitchWorker));
    doors::Maps::Shown.SetObject(this);
    CreateLayers(LAYERS);
    mLabels = &Add<MapLabels>();
    mLabels->AddCovered = [this](std::vector<Rect>& areas) {
        // Names keep this distance from the open menu. Otherwise half of a name could seem to belong to a button.
        constexpr Vector2 AROUND_MENU(56, 30);
        AddCovered(areas, AROUND_MENU);
    };
    mLabels->AddRoutes = [this](std::vector<Rect>& areas) { AddRoutePreview(areas); };
    mPendingRoutes = &Add<PendingRoutes>(*this);
    mDrag = &Add<FleetDrag>(*this);
    Add<WarpEffects>(ShownController());
    mFleetSpacing = &Add<FleetSpacing>(*this);
    Add<ThiefAlarm>(*this);
    // Darkens the map around the menu's object. The menu of a docked fleet has no object on the map, so it darkens the
    // whole map.
    Add<MenuShade>(GameCamera(), "shade",
        [this] { return MenuTargetSpot().value_or(LitSpot{CornerOfPicture(), InterfaceUnit()}); });
    mRoutePreview = &Add<RoutePreview>(*this);  // drawn behind everything that moves
    EntityManager::Inst().Register<MetaObject>("MetaObject");
    EntityManager::Inst().Register<MetaPlanet>("MetaPlanet");
    EntityManager::Inst().Register<MetaStar>("MetaStar");
    EntityManager::Inst().Register<MetaLandmark>("MetaLandmark");
    EntityManager::Inst().Register<MetaGate>("MetaGate");
    EntityManager::Inst().Register<MetaField>("MetaField");
    EntityManager::Inst().Register<MetaRift>("MetaRift");
    EntityManager::Inst().Register<MetaMarket>("MetaMarket");
    EntityManager::Inst().Register<MetaOutpost>("MetaOutpost");
    EntityManager::Inst().Register<MetaShip>("MetaShip");
    EntityManager::Inst().Register<MetaFleet>("MetaFleet");
    EntityManager::Inst().Register<MetaBase>("MetaBase");
    mObjects = &AddEntityLayer(New<NearestHitLayer>(*this));
    for (const auto& module : AllInBase<ModuleController>()) {
        module->OnActivityBegun.Add<&MetaView::OnWorkBegun>(this);
        module->OnActivityRemoved.Add<&MetaView::OnWorkEnded>(this);
    }
    MetaController& map = ShownController();
    map.OnNewObject.Add<&MetaView::OnNewControllerObject>(this);
    map.OnFleetControllerReady.Add<&MetaView::OnFleetControllerReady>(this);
    map.OnInitialDataLoaded.Add<&MetaView::OnInitialDataLoaded>(this);
    for (const auto& object : map.FindAllObjectsOf<MetaObjectController>()) OnNewControllerObject(*object);
    // orders on a map need a selected fleet
    if (const Ref<FleetManager> fleets = doors::RootView::Fleets()) fleets->EnsureNonEmptyFleetSelected();
    if (map.InitialDataLoaded()) ControllerDataLoaded();
}

// Repairs are only heard in the base, where they can be seen.
void MetaView::OnWorkBegun(std::string_view work) {
    if (work != "repair") PlayProcessStartSound(work);
}

void MetaView::OnWorkEnded(std::string_view work, bool isCompleted) {
    if (isCompleted && work == "repairfleet") AudioEngine::PlayBank("uirepaircomplete");
}

void MetaView::Dispose() {
    if (IsDisposed()) return;
    CommonView::Dispose();
    mConnection->Dispose();
}

void MetaView::Update(float dt) {
    if (mLabels) {
        const Vector2 middle(GameCamera().Object().Position()),
            half = Vector2(GameCamera().Aspect(), 1) * GameCamera().Size();
        mLabels->SetSeen(Rect::Between(middle - half, middle + half));
        mLabels->SetDetails(GetScrollCamera()->GetZoom() <= Look().NamesUntil);
        mLabels->SetQuiet(doors::Hud::IsContextMenuOpen());
    }
    CommonView::Update(dt);
    if (IsDisposed()) return;
    CloseMenuOutOfSight();
    MakeRoomForChosen();
    if (TimeManager::TimeFifthSecondPassed) FindPointedAt();
}

// Adds the areas of the map that the HUD and the open menu cover.
void MetaView::AddCovered(std::vector<Rect>& areas, const Vector2& aroundMenu) const {
    // The areas are made larger by this much, as names still move while they fade out, and some pictures reach beyond
    // their frames.
    constexpr Vector2 HUD_MARGIN(8, 14);
    const Camera* display = Pointer::Shared().EventCamera();
    if (!display) return;
    const size_t first = areas.size();
    HudObstacle::AddAllVisible(areas);
    for (const Rect& area : doors::Hud::ContextMenuAreas())
        areas.push_back(Rect::Between(area.Min() - aroundMenu, area.Max() + aroundMenu));
    const auto onMap = [&](const Vector2& place) {
        return Vector2(GameCamera().ScreenToWorld(display->WorldToScreen({place, 0})));
    };
    for (Rect& area : std::span(areas).subspan(first)) {
        const Vector2 from = onMap(area.Min() - HUD_MARGIN), to = onMap(area.Max() + HUD_MARGIN);
        area = Rect::Between(min(from, to), max(from, to));
    }
}

// Adds the route that is shown for the open menu, so that names make room for it.
void MetaView::AddRoutePreview(std::vector<Rect>& areas) const {
    constexpr int SPOTS = 40, AT_ENDS = 4;
    constexpr float SPOT = 6;
    for (int i = AT_ENDS; i <= SPOTS - AT_ENDS; ++i) {
        const std::optional<Vector2> place = mRoutePreview->At(static_cast<float>(i) / SPOTS);
        if (!place) return;
        areas.push_back(Rect::Between(*place - SPOT * InterfaceUnit(), *place + SPOT * InterfaceUnit()));
    }
}

// Whether this pixel lies behind the HUD, or up to `around` interface units beside it.
bool MetaView::IsBehindDisplay(const Vector2& pixel, float around) {
    const Vector2 place(WidgetHelper::WidgetScreenSpaceToWorld({pixel, 0}));
    return std::ranges::any_of(HudObstacle::VisibleAreas(),
        [&](const Rect& part) { return distance(clamp(place, part.Min(), part.Max()), place) <= around; });
}

// Marks the object at which the mouse points. Fingers don't point at objects before they touch them.
void MetaView::FindPointedAt() {
    const Vector2& mouse = Input::Shared().MousePosition();
    if (!Input::Shared().Touches().empty()) return;
    const bool isOnMap = mIsReady && mouse != Vector2(0) && !UIManager::Inst().IsFullScreenDialogOpen()
        && !doors::Views::ChangeViewPending() && !HitArea::FindAt(WidgetHelper::WidgetScreenSpaceToWorld({mouse, 0}));
    MetaObject* now = isOnMap ? FindTouched(mouse) : nullptr;
    if (mPointedAt.Get() == now) return;
    if (mPointedAt) mPointedAt->SetPointedAt(false);
    mPointedAt = now;
    if (now) now->SetPointedAt(true);
}

// ---- Arriving: the camera rises from the base, or sinks from the sector to the planet ----

void MetaView::BeginArrival() {
    constexpr float NEARER = 0.4f;
    const bool isFromAbove = !ShownController().IsSectorMap()
        && Context::Root().GetValueOrElse("currentView.view", "") == EnumName(ViewType::Sector);
    mZoom = GetScrollCamera()->GetZoom();
    GetScrollCamera()->SetZoom(isFromAbove ? 1 : mZoom - NEARER);
    GetScrollCamera()->JumpTo(EntryPosition());
    OnReady.Add<&MetaView::OnViewReady>(this);
}

void MetaView::Arrive(std::optional<Vector2> place) {
    constexpr float SECONDS = 0.7f;
    ScrollCamera& scroll = *GetScrollCamera();
    scroll.SetZoom(mZoom, SECONDS, nullptr);
    if (place) scroll.ClearFollowTarget();
    else if (scroll.IsLerping() || scroll.FollowTarget()) return;
    scroll.JumpTo(EntryPosition());  // the entry position may have become known only now
    scroll.LerpTo(place.value_or(InitialCameraPosition()), SECONDS);
}

namespace {
class ArrivalWorker : public MetaViewWorker {
public:
    WorkResult DoWork() override {
        MetaView* view = MetaView::Current();
        if (!view || !view->IsReady()) return WorkResult::Running;
        view->Arrive();
        return WorkResult::Completed;
    }
};
}  // namespace

Ref<Worker> MetaView::DefaultSwitchWorker() { return New<ArrivalWorker>(); }

SceneObject& MetaView::Scene() const { return *GameCamera().Object().Parent(); }

float MetaView::InterfaceUnit() const {
    constexpr float LINES = 768;  // the screen's height in interface units, while there is no interface
    const float lines = InterfaceRoot::All().empty()
        ? LINES
        : GameCamera().TargetSize().y * InterfaceRoot::All().front()->UnitsPerPixel();
    return 2 * GameCamera().Size() / std::max(lines, 1.f);
}

Vector2 MetaView::SeenMiddle() const { return GetScrollCamera()->CurrentGamePos(); }

Vector2 MetaView::CornerOfPicture() const { return Vector2(GameCamera().ScreenToWorld({0, 0, 0})); }

void MetaView::ForAllShown(const std::function<void(MetaObject&, const MetaObjectController&)>& use) const {
    for (const Ref<Entity>& child : mObjects->Children())
        if (auto* object = dynamic_cast<MetaObject*>(child.Get()); object && object->Shown())
            use(*object, *object->Shown());
}

// Whether the player can select the object. Fleets at a market, for example, can't be selected.
static bool MayBeChosen(const MetaObject& shown) { return shown.HasEvents() && !shown.IsDisabled(); }

MetaObject* MetaView::FindTouched(const Vector2& screen) const {
    constexpr float FINGER = 20;  // half the width of a finger, in units of the interface
    const Vector2 finger(GameCamera().ScreenToWorld({screen, 0}));
    std::pair nearest(FINGER, 0.f);  // the finger's distance from the object's edge, and from its middle
    MetaObject* found = nullptr;
    ForAllShown([&](MetaObject& shown, const MetaObjectController&) {
        if (!MayBeChosen(shown)) return;
        const float far = distance(ToDisplayPos(shown.Pos()), finger) / InterfaceUnit();
        const std::pair place(std::max(far - shown.SeenSize() / 2, 0.f), far);
        if (place < nearest) {
            nearest = place;
            found = &shown;
        }
    });
    return found;
}

void MetaView::ShowRoute(MapRoute& route, const Vector2& from, const Vector2& to) const {
    const Vector2 whole = ShortestWay(from, to);
    const int segments = std::clamp(SegmentCount(whole), 1, MapRoute::MAX_PIECES);
    std::array<Vector2, MapRoute::MAX_PIECES + 1> places;
    for (int i = 0; i <= segments; ++i)
        places[static_cast<size_t>(i)] = ToGroundPlane(
            from + whole * (static_cast<float>(i) / static_cast<float>(segments)));
    route.Show({places.data(), static_cast<size_t>(segments + 1)}, InterfaceUnit());
}

float MetaView::PictureScale() const { return std::lerp(Look().NearSize, 1.f, GetScrollCamera()->GetZoom()); }

// ---- Objects on the map ----

void MetaView::OnNewControllerObject(MetaObjectController& object) {
    const auto* fleet = dynamic_cast<MetaFleetController*>(&object);
    if (!fleet || fleet->FleetControllerReady()) Load(object);
}

void MetaView::OnFleetControllerReady(MetaFleetController& fleet) {
    if (!GetEntityFromController(fleet)) Load(fleet);
}

void MetaView::Load(MetaObjectController& object) {
    const MapLook look = MapLookOf(object);
    if (look.Record.empty()) return;
    EntityManager::Inst().LoadParams(look.Record,
        EntityManager::EntityCall::Make<&MetaView::OnMetaInstanceLoaded>(
            this, &object, LoadingStage(look.Record).Get()),
        look.Class);
}

void MetaView::OnMetaInstanceLoaded(Ref<Entity> entity, ObjectController& controller, MultiStageCallback* stage) {
    if (stage) stage->Dispose();
    const Ref<MetaObject> shown = dynamic_cast<MetaObject*>(entity.Get());
    if (!shown || IsDisposed() || controller.IsDisposed()) return;
    shown->Id = controller.Id();
    shown->SetView(*this);
    shown->SetSkin(MapLookOf(controller).Skin);
    shown->SetContextStr(controller.Path());
    mObjects->AddChild(shown);
    shown->InitController(controller);
    shown->Init();
    // the menu of the object may have opened before its picture was loaded
    if (!doors::Hud::IsCurrentContextTarget(controller)) return;
    Select(&controller);
    Follow(dynamic_cast<MetaObjectController*>(&controller));
}

// ---- Fleets ----

void MetaView::Follow(MetaObjectController* object) {
    constexpr float SECONDS = 0.8f;
    Entity* shown = object ? GetEntityFromController(*object) : nullptr;
    if (!shown) return GetScrollCamera()->ClearFollowTarget();
    GetScrollCamera()->LerpTo(object->Pos(), SECONDS);
    GetScrollCamera()->SetFollowTarget(shown);
}

void MetaView::ShowPlace(Vector2 place) {
    constexpr float SECONDS = 0.8f;
    GetScrollCamera()->ClearFollowTarget();
    GetScrollCamera()->LerpTo(place, SECONDS);
}

const MetaFleetController* MetaView::SelectedFleetOnMap() const {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const ProxyFleet* fleet = fleets ? fleets->GetFleetOnMap(ShownController().MapId()) : nullptr;
    return fleet ? fleet->MetaFleet() : nullptr;
}

Vector2 MetaView::EntryPosition() const {
    const MetaFleetController* fleet = Entrance() ? nullptr : SelectedFleetOnMap();
    return fleet ? fleet->Pos() : HomePos();
}

Vector2 MetaView::HomePos() const {
    const MetaObjectController* home = Entrance();
    return home ? home->Pos() : ShownController().Geometry().Size() / 2.f;
}

// Finds the target that the fleet can reach soonest.
MetaFleetController* MetaView::FindNearestTarget(const ProxyFleet* fleet, const FleetQuery& target) const {
    const MapAIFleets& fleets = ShownController().Fleets();
    const Ref<MetaFleetController> there = fleet ? FindFleet(*fleet) : nullptr;
    const MetaObjectController* from = there.Get();
    if (!from && fleet) from = EntranceOf(*fleet);
    if (!from) from = Entrance();
    std::vector<std::string_view> tags;
    if (!target.Tags.empty()) tags = Split(target.Tags, ';');
    // types of fleets in sectors begin with "s!"
    const std::string kind = target.Type.substr(target.Type.find('!') + 1);
    MetaFleetController* found = target.SoughtBy == FleetQuery::By::MISSION
        ? fleets.FindClosestFleetToObject(from, target.Level, kind)
        : fleets.FindClosestFleetTemplate(from, target.Level, target.Type, tags);
    // If the fleet is already flying to such a target, returns that target, though another may be nearer by now.
    auto* attacked = there ? dynamic_cast<MetaFleetController*>(there->Target()) : nullptr;
    return found && attacked && attacked->FleetTemplate() == found->FleetTemplate() ? attacked : found;
}

bool MetaView::FindTarget(const FleetQuery& target) {
    const Ref<FleetManager> own = doors::RootView::Fleets();
    MetaFleetController* found = FindNearestTarget(own ? own->CurrentSelectedFleet() : nullptr, target);
    if (!found) return false;
    const ProxyFleet* selected = own ? own->CurrentSelectedFleet() : nullptr;
    if (own && !(selected && selected->IsOnItsWayTo(*found))) {
        FleetForce enemy;
        enemy.AddFleet(found->Node().Exists("fleetTemplate"));
        own->SelectFleetFor(enemy);
        if (MetaFleetController* nearer = FindNearestTarget(own->CurrentSelectedFleet(), target)) found = nearer;
    }
    Follow(found);
    // If the player was just choosing whom to escort, `SelectObject` would order an escort for `found`.
    if (own) own->SetHasPendingEscort(false);
    if (!doors::Hud::IsCurrentContextTarget(*found)) doors::Hud::SelectObject(found);
    return true;
}

// ---- Orders ----

void MetaView::ShowOrder(const ProxyFleet& fleet, Vector2 to) {
    const auto* chosen = dynamic_cast<const MetaObject*>(SelectedEntity());
    const bool isMeant = chosen && chosen->Shown() && chosen->Shown()->Pos() == to;
    mPendingRoutes->Show(fleet, isMeant ? chosen->Pos() : to);
}

MetaFleetController* MetaView::FindFleet(const ProxyFleet& fleet) const {
    MetaFleetController* there = fleet.MetaFleet();
    return there && there->MapId() == ShownController().MapId() ? there : nullptr;
}

std::optional<Vector2> MetaView::PlaceOf(const ProxyFleet& fleet) const {
    const Ref<MetaFleetController> there = FindFleet(fleet);
    if (const Entity* shown = there ? GetEntityFromController(*there) : nullptr) return shown->Pos();
    const MetaObjectController* entrance = EntranceOf(fleet);
    return entrance ? std::optional(entrance->Pos()) : std::nullopt;
}

std::optional<Vector2> MetaView::PointOfPreview(float part) const { return mRoutePreview->At(part); }

void MetaView::RouteAroundOthers(const MetaObject& shown, std::span<Vector2> places, const Vector2& end) const {
    mFleetSpacing->RouteAroundOthers(shown, places, end);
}

std::optional<LitSpot> MetaView::PlaceOfMenu() const {
    // Radiuses of the lit circle: `PART` is a share of the object's size, and `AROUND_PLACE` is for an empty place, in
    // interface units.
    constexpr float PART = 0.62f, AROUND_PLACE = 40;
    if (!doors::Hud::IsContextMenuOpen()) return {};
    if (const auto* chosen = dynamic_cast<const MetaObject*>(SelectedEntity()))
        return LitSpot{ToDisplayPos(chosen->Pos()), chosen->SeenSize() * PART * InterfaceUnit()};
    const std::string tag = Context::Root().GetValueOrElse("contextMenu.tag", "");
    if (tag != PLACE_MENU && tag != KEPT_MENU && !tag.starts_with(BEYOND)) return {};
    return LitSpot{ToDisplayPos(doors::Hud::GetContextMenuTargetPoint()), AROUND_PLACE * InterfaceUnit()};
}

std::optional<LitSpot> MetaView::MenuTargetSpot() const {
    const std::optional<LitSpot> spot = PlaceOfMenu();
    if (!spot) return {};
    const Vector2 half = Vector2(GameCamera().Aspect(), 1) * GameCamera().Size() + spot->Radius,
                  away = abs(spot->Middle - Vector2(GameCamera().Object().Position()));
    return away.x < half.x && away.y < half.y ? spot : std::nullopt;
}

// Closes the menu when its object has left the picture. At the edge of the picture, the menu would cover the HUD.
void MetaView::CloseMenuOutOfSight() {
    const bool wasInSight = std::exchange(mIsMenuInSight, MenuTargetSpot().has_value());
    // false while the camera is still on its way to a newly selected object
    const bool isSame = mLastChosen.Get() == SelectedEntity();
    if (wasInSight && !mIsMenuInSight && isSame && PlaceOfMenu()) doors::Hud::SelectObject(nullptr);
}

// Scrolls to a newly selected object that is out of view or behind the HUD.
void MetaView::MakeRoomForChosen() {
    constexpr float SECONDS = 0.35f;
    constexpr Vector2 EDGE(0.12f, 0.08f),  // room for the buttons along the sides
        FOR_MENU(0, 50);                   // room below the object, where most of the menu's text is
    const Entity* chosen = SelectedEntity();
    if (mLastChosen.Get() == chosen) return;
    mLastChosen = SelectedEntity();
    // closes the list of objects under the player's finger, since the player has selected one
    if (chosen) UIManager::Inst().CloseDialogWithTag(CHOICE);
    if (!chosen || GetScrollCamera()->FollowTarget() == chosen) return;
    const Vector3 place(ToDisplayPos(chosen->Pos()), 0);
    const Vector2 seen(GameCamera().WorldToViewport(place));
    if (seen != clamp(seen, EDGE, 1.f - EDGE) || IsBehindDisplay(Vector2(GameCamera().WorldToScreen(place)), 0))
        GetScrollCamera()->LerpTo(chosen->Pos() + FOR_MENU * UnitOnMap(), SECONDS);
}

bool MetaView::ConsumeUsedPress() {
    const auto used = std::exchange(mUsedPress, std::nullopt);
    return used && *used == InputManager::Inst().AbsoluteDownPosition();
}

bool MetaView::MultiObjectSelect() {
    constexpr float FINGER = 0.035f;  // a share of the screen's height
    constexpr size_t MAX_CHOICES = 6;
    const Vector2 finger = InputManager::Inst().AbsoluteDownPosition(), around(GameCamera().TargetSize().y * FINGER);
    const Rect touched = Rect::Between(finger - around, finger + around);
    const auto choice = New<MultiObjectSelectInitData>();
    size_t outposts = 0;  // the number of outposts, which come first in the list
    ForAllShown([&](MetaObject& shown, const MetaObjectController&) {
        const auto area = MayBeChosen(shown) ? OnScreen(shown) : std::nullopt;
        if (!area || !area->Overlaps(touched)) return;
        const bool isOutpost = dynamic_cast<const MetaOutpost*>(&shown);
        const auto place = isOutpost ? choice->Objects.begin() + static_cast<std::ptrdiff_t>(outposts++)
                                     : choice->Objects.end();
        choice->Objects.insert(place, {shown.Shown(), shown.ListName()});
    });
    choice->Objects.resize(std::min(choice->Objects.size(), MAX_CHOICES));
    if (choice->Objects.size() < 2 || UIManager::Inst().IsFullScreenDialogOpen()) return false;
    choice->Place = ScreenToGamePos(finger, GameCamera());
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    choice->IsForEscort = fleets && fleets->HasPendingEscort();
    doors::Hud::SelectObject(nullptr);
    UIManager::Inst().CloseDialogWithTag(CHOICE);
    UIManager::Inst().QueueDialog(choice);
    mUsedPress = finger;
    return true;
}

void MetaView::BeginOrder(MetaFleet& fleet) { mDrag->Begin(fleet); }

bool MetaView::OnLockRemoved() {
    if (mDrag) mDrag->End();
    return true;
}

bool MetaView::OnSystemAction(ACTION_TYPE action) {
    UIManager& dialogs = UIManager::Inst();
    if (action != ACTION_TYPE::GoBackDialog) return CommonView::OnSystemAction(action);
    if (mDrag->IsRunning()) return mDrag->End(), true;
    if (dialogs.DialogPackageWithTagExistsAndVisible(CHOICE) && !dialogs.IsFullScreenDialogOpen())
        return dialogs.CloseDialogWithTag(CHOICE), true;
    return CommonView::OnSystemAction(action);
}

// Opens the menu of an empty place. Beyond the border of a planet's map, this menu has a button that shows the sector
// around the planet. Beyond the border of a sector, it says that the map ends there.
void MetaView::OpenMenuOf(const Vector2& place) const {
    const MapGeometry& geometry = ShownController().Geometry();
    const Vector2 coord = geometry.ToUserCoord(geometry.Wrapped(place));
    Context::Root().SetPlainText(
        "contextMenu.place", ToText(static_cast<int>(coord.x)) + ", " + ToText(static_cast<int>(coord.y)));
    std::string_view kind = PLACE_MENU;
    if (!geometry.Contains(place)) kind = ShownController().IsSectorMap() ? "OutOfBounds_Sector" : "OutOfBounds_Planet";
    doors::Hud::SpawnCustomContextMenu(kind, "normal", "", place);
}

void MetaView::Send(MetaObject* target, const Vector2& place) {
    if (doors::Hud::SendFleet(target ? target->Controller() : nullptr, place) || target) return;
    doors::Hud::SelectObject(nullptr);
    OpenMenuOf(place);  // the menu says why the fleet can't go there
}

// Sends the selected fleet to where the pointer is, without a menu.
bool MetaView::SendSelected() {
    const Ref<const ProxyFleet> fleet = SelectedFleet();
    const bool isOnMap = !UIManager::Inst().IsFullScreenDialogOpen()
        && !HitArea::FindAt({Pointer::Shared().WorldPosition(), 0});
    if (!fleet || !isOnMap) return false;
    const Vector2 finger = InputManager::Inst().AbsoluteCurrentPosition();
    MetaObject* target = FindTouched(finger);
    if (target && fleet->MetaFleet() == target->Shown()) return false;
    if (!target) doors::Hud::SelectObject(nullptr);
    Send(target, ScreenToGamePos(finger, GameCamera()));
    return true;
}

bool MetaView::OnEmptySpaceAction(ACTION_TYPE action) {
    if (mDrag->IsRunning()) {
        if (InputManager::Inst().IsReleaseAction()) mDrag->Finish();
        return true;
    }
    // Only the right mouse button sends a fleet. A double tap brings the same action, but may be a mistake.
    if (action == ACTION_TYPE::DefaultActionSelect && Input::Shared().WasButtonReleased(MouseButton::RIGHT)
        && !InputManager::Inst().HasBeenDragged())
        return SendSelected();
    if (action != ACTION_TYPE::Select || InputManager::Inst().HasBeenDragged()
        || UIManager::Inst().IsFullScreenDialogOpen())
        return CommonView::OnEmptySpaceAction(action);
    if (ConsumeUsedPress()) return true;
    constexpr float BESIDE = 22;  // in interface units: a tap this close to the HUD was probably meant for a button
    UIManager::Inst().CloseDialogWithTag(CHOICE);
    const Vector2 finger = InputManager::Inst().AbsoluteCurrentPosition();
    const bool hasMissedButton = IsBehindDisplay(finger, BESIDE), wasChosen = SelectedEntity();
    if (!hasMissedButton || doors::Hud::IsContextMenuOpen()) AudioEngine::PlayBank("uiselectobject");
    doors::Hud::SelectObject(nullptr);
    if (!wasChosen && !hasMissedButton) OpenMenuOf(ScreenToGamePos(finger, GameCamera()));
    return true;
}

}  // namespace qd
