#include "Game/Views/GameView.h"
#include "Game/Controllers/Base/Ships/Components.h"
#include "Game/Controllers/GameController.h"
#include "Game/Data/MapObjectParams.h"
#include "Game/Doors/Hud.h"
#include "Game/Entity/BonusNode.h"
#include "Game/Entity/Module.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Views/DeckLights.h"
#include "Game/Views/GridMarks.h"
#include "Game/Views/ScreenLight.h"
#include "Game/Visual/PowerLines.h"
#include "Game/Visual/SceneBackground.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxSprite.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

static constexpr Color32 SPACE(7, 12, 28), BRIGHT(255, 255, 255), DIMMED(204, 204, 204), DARK(150, 156, 172);

// What lies on the ground, and the tile size for which it is drawn: the platform, and on it blocks of buildings with their roads.
static constexpr std::string_view PLATFORM = "platform", BLOCKS[] = {"deck_0", "deck_1", "deck_2", "deck_3"};
static constexpr float PLATFORM_TILE_SIZE = 44, BLOCK_TILE_SIZE = 64, BLOCK_CELLS = 4;

static DeckLights::Activity ActivityOf(std::string_view state) {
    static constexpr struct { std::string_view State; DeckLights::Activity Is; } ROWS[] = {{"wreck", DeckLights::Activity::IS_DARK}, {"building", DeckLights::Activity::IS_BUILT},
        {"upgrading", DeckLights::Activity::IS_BUILT}, {"repairing", DeckLights::Activity::IS_BUILT}, {"active", DeckLights::Activity::WORKS}};
    for (const auto& row : ROWS)
        if (state.starts_with(row.State)) return row.Is;
    return DeckLights::Activity::AT_REST;
}

static bool HasPower(const BaseObject& object) {        // or, as an asteroid, something to give
    const auto* module = dynamic_cast<const IModuleController*>(object.Controller());
    return module ? module->IsPowered() : object.CurrentVisualState() != "depleted";
}

GameView::GameView(GameController& controller) : CommonView(controller), mLook(mParams.Data()) {
    if (!mLook) mLook = New<GameViewParams>();
}

void GameView::Init(Ref<Worker> viewSwitchWorker) {
    CommonView::Init(std::move(viewSwitchWorker));
    FxManager::Inst().SetIso(&mIso);
    const float side = CELLS * TILE_SIZE;
    const Vector2 top = mIso.cartToIso({side, 0}), bottom = mIso.cartToIso({0, side}), right = mIso.cartToIso({side, side});
    Controller().SetBounds({0, top.y, right.x, bottom.y - top.y});
    GameCamera().SetBackground(SPACE);                  // until there is more to see
    const GameViewParams& look = *mLook;
    ShowBackground("GameAssets/Background/Params/base_" + ToText(SectorIndex()), look.Background.ScrollSpeed);
    GetScrollCamera()->Init({.View = *this, .GameCamera = GameCamera(), .Scale = {1, -1}, .MaxZoomSize = look.GameCamera.ZoomMax, .ClientSettingsPath = "camera.baseZoom"});
    GetScrollCamera()->SetWorldZoomSizes(look.GameCamera.ZoomMax, look.GameCamera.ZoomMinMultiplier);
    GetScrollCamera()->JumpTo(Controller().Bounds().Center());

    CreateLayers();
    mLights = New<DeckLights>(mIso, Scene());
    mMarks = New<GridMarks>(mIso, Scene());
    mPowerLines = New<PowerLines>();
    mScreenLight = New<ScreenLight>(GameCamera(), ColorOfSector(look.Foreground.TintHighlight, SectorIndex()), ColorOfSector(look.Foreground.TintShadow, SectorIndex()));
    AtlasLoader::Load(PLATFORM, GfxTextureAtlas::LoadedCall::Make<&GameView::ShowPlatform>(this));
    EntityManager::Inst().Register<Module>("Module");
    EntityManager::Inst().Register<BonusNode>("BonusNode");
    mModuleEntityLayer = New<Layer>("ModuleEntityLayer", Layer::Draws::YES);
    mModuleEntityLayer->SetCamera(&GameCamera());
    RootEntity().AddChild(mModuleEntityLayer);
    for (const auto& object : Controller().FindAllObjectsOf<ObjectController>()) OnCreateControllerObject(*object);
}
int GameView::SectorIndex() const { return MetaUtils::GetSectorIndex(Controller().MapId()); }
void GameView::SetHomePlanetContext(const Context* planetType) {
    const std::string look = planetType ? planetType->GetValueOrElse("meshBase", "") : "";
    if (look.empty() || look == std::exchange(mPlanetLook, look)) return;
    const SceneBackgroundParams& background = mLook->Background;
    Background().ShowPlanet({.Name = look, .Light = ColorOfSector(background.PlanetLight, SectorIndex()), .Speed = background.PlanetRotationSpeed});
}
// What entities show stands in layers, from the back to the front. They find theirs by its name.
void GameView::CreateLayers() {
    enum Refresh { EACH_FRAME, HIGH, LOW };
    enum CullingLayer { BUILDING = 16, SHIP = 17, FX = 18, FLEET = 21 };
    struct Depths { float Near = 0, Far = 0; };
    constexpr Depths BUILDINGS{0.3f, 100}, SHIPS{-500, -400};
    static constexpr struct { std::string_view Name; int Layer; Refresh Is; Depths Depth = {}; } LAYERS[] = {
        {"bgtop", FX, LOW}, {"fxbb5lerp", FX, EACH_FRAME}, {"fxbb5add", FX, EACH_FRAME},
        {"buildingsbot-1", BUILDING, LOW}, {"buildingsbot", BUILDING, LOW}, {"buildings-1", BUILDING, LOW},
        {"buildings", BUILDING, LOW, BUILDINGS}, {"buildingstop", BUILDING, LOW, BUILDINGS}, {"buildingstopd1", BUILDING, LOW, BUILDINGS},
        {"buildingstopd2", BUILDING, LOW, BUILDINGS}, {"buildingstopd3", BUILDING, LOW, BUILDINGS}, {"buildingstopd4", BUILDING, LOW, BUILDINGS},
        {"buildingstopd5", BUILDING, LOW, BUILDINGS},
        {"buildingstop0", BUILDING, LOW}, {"buildingstop1", BUILDING, LOW}, {"buildingstop2", BUILDING, LOW}, {"buildingstop3", BUILDING, LOW},
        {"buildingstop4", BUILDING, LOW},
        {"fxbt5lerp", FX, EACH_FRAME}, {"fxbt5add", FX, EACH_FRAME}, {"fxsb5lerp", FX, EACH_FRAME}, {"fxsb5add", FX, EACH_FRAME},
        {"shipsbot", SHIP, HIGH, SHIPS}, {"ships", SHIP, HIGH, SHIPS}, {"shipstop", SHIP, HIGH, SHIPS},
        {"fxshipsadd", FX, EACH_FRAME}, {"fxst5lerp", FX, EACH_FRAME}, {"fxst5add", FX, EACH_FRAME}, {"fxflareadd", FX, EACH_FRAME}, {"fx0", FX, EACH_FRAME},
        {"ui", FX, EACH_FRAME}, {"ui1", FX, EACH_FRAME}, {"ui2", FX, EACH_FRAME}, {"overlay", FLEET, EACH_FRAME}, {"overlay1", FLEET, EACH_FRAME},
    };
    const GfxQualitySettings& quality = GfxQualitySettings::Inst();
    const Ref<Material> modules = Gfx::Inst().GetMaterialTemplate("MaterialTemplates/TexturedColorSpriteTint")->Clone();
    for (const auto& layer : LAYERS) {
        const bool isModules = layer.Depth.Far == BUILDINGS.Far;
        GfxViewport& made = GamePass().CreateViewport({.Name = layer.Name, .CullingLayer = layer.Layer, .DepthNear = layer.Depth.Near, .DepthFar = layer.Depth.Far,
            .SpriteLook = isModules ? modules : nullptr,
            .RefreshFrequency = layer.Is == LOW ? quality.ViewportRefreshLow : layer.Is == HIGH ? quality.ViewportRefreshHigh : 1});
        made.AutoSort = isModules;
        if (layer.Name == "fxshipsadd") made.FxDepthCompare = DepthCompare::LessOrEqual;
    }
}
void GameView::Dispose() {
    if (IsDisposed()) return;
    SafeDispose(mLights);
    SafeDispose(mMarks);
    SafeDispose(mPowerLines);
    SafeDispose(mScreenLight);
    CommonView::Dispose();
}
void GameView::Update(float dt) {
    CommonView::Update(dt);
    constexpr float REACH = 30;                         // of a lamp beside the picture
    const Camera& camera = GameCamera();
    const Vector2 half = Vector2(camera.Aspect(), 1) * camera.Size() + REACH, corner = Vector2(camera.Object().Position()) - half;
    mLights->Update(dt, {corner.x, corner.y, 2 * half.x, 2 * half.y});
    mMarks->Update(dt);
    mPowerLines->Update(dt);
    mScreenLight->Update();
    if (!std::exchange(mIsGroundOld, false)) return;
    for (const Ref<Entity>& child : std::vector(mModuleEntityLayer->Children())) {
        const auto* object = dynamic_cast<Module*>(child.Get());
        const VisualParams* look = object ? object->GetVisualParams() : nullptr;
        if (look && object->Controller() && look->ResourceName != GetParamsUrl(*object->Controller())) LoadObject(*object->Controller());     // it has been built on, or turned
    }
    DrawGround();
    FindPowerLines();
}

Ref<GfxDisplay> GameView::LayOnGround(const Ref<GfxTextureAtlas>& atlas, std::string_view name, float tileSize, const Vector2& cell) const {
    const GfxTextureAtlasInfo* picture = atlas->GetInfo(name);
    if (!picture || picture->Frames.empty()) return nullptr;
    const SpriteInfoParams& frame = picture->Frames[0];
    const float scale = TILE_SIZE / tileSize;
    DisplayParams params;
    params.Url = name;
    params.BitmapParams.HotSpot = Vector2(frame.HotspotX, frame.HotspotY) * scale;
    params.BitmapParams.Area = {0, 0, frame.Width * scale, frame.Height * scale};
    const Ref<GfxDisplay> shown = New<GfxSprite>("bgtop", atlas, params);
    shown->SetPosition(mIso.cartGridToIsoCellCenter(cell));
    return shown;
}
void GameView::ShowPlatform(Ref<GfxTextureAtlas> atlas) {
    mGround.push_back(LayOnGround(atlas, PLATFORM, PLATFORM_TILE_SIZE, {0, 0}));
    AtlasLoader::Load(BLOCKS[0], GfxTextureAtlas::LoadedCall::Make<&GameView::ShowBlocks>(this));
}
void GameView::ShowBlocks(Ref<GfxTextureAtlas> atlas) {
    static constexpr std::string_view PLAN[] = {"00120", "01000", "20001", "01000", "20013"};       // from the left to the upper corner, then on to the lower right
    for (size_t y = 0; y < std::size(PLAN); ++y)
        for (size_t x = 0; x < PLAN[y].size(); ++x)
            mGround.push_back(LayOnGround(atlas, BLOCKS[PLAN[y][x] - '0'], BLOCK_TILE_SIZE, Vector2(x, y) * BLOCK_CELLS));
    RequestGround();
}

// ---- What stands on it ----

// "module/bridge_1/descriptor.txt" looks as "GameAssets/Modules/bridge_1/params.template" says. A skin has a look of its own.
std::string GameView::GetParamsUrl(const ObjectController& object) {
    constexpr std::string_view DESCRIPTOR = "descriptor.txt";
    static constexpr struct { std::string_view Kind, Folder; } FOLDERS[] = {{"module/", "GameAssets/Modules/"}, {"bonusnode/", "GameAssets/BonusNodes/"}};
    const auto* onGrid = dynamic_cast<const IGridPositionableController*>(&object);
    const bool isTurned = onGrid && onGrid->GridRot() == 1;
    const Context& node = object.Node();
    std::string look = isTurned ? node.GetValueOrElse("type.rotateddescriptor", "") : std::string();
    if (look.empty()) look = node.GetValueOrElse("type.descriptor", "");
    if (const std::string skin = node.GetValueOrElse("skin", ""); !skin.empty()) {
        const Context* worn = Context::Root().Exists("objects." + node.GetValueOrElse("type.type", "") + ".skins." + skin);
        const std::string own = worn ? worn->GetValueOrElse(isTurned ? "rotateddescriptor" : "descriptor", "") : "";
        if (!own.empty()) look = own + "/" + std::string(DESCRIPTOR);
    }
    if (!look.ends_with(DESCRIPTOR)) return "";
    for (const auto& folder : FOLDERS)
        if (look.starts_with(folder.Kind)) return std::string(folder.Folder) + look.substr(folder.Kind.size(), look.size() - folder.Kind.size() - DESCRIPTOR.size()) + "params.template";
    return "";
}
void GameView::OnCreateControllerObject(ObjectController& object) {
    const auto* component = dynamic_cast<const IComponentController*>(&object);
    if (component && component->IsEditPreview()) return;            // designs stand nowhere
    if (IsDisposed() || object.IsDisposed() || !dynamic_cast<IGridPositionableController*>(&object)) return;
    LoadObject(object);
}
void GameView::LoadObject(ObjectController& object) {
    const std::string url = GetParamsUrl(object);
    if (url.empty()) return OnGridObjectLoaded(nullptr, url, object, nullptr);
    EntityManager::Inst().LoadParams(url, EntityManager::EntityCall::Make<&GameView::OnGridObjectLoaded>(this, url, &object, LoadingStage(url)));
}
void GameView::OnGridObjectLoaded(Ref<Entity> entity, std::string_view url, ObjectController& object, MultiStageCallback* stage) {
    if (stage) stage->Dispose();
    if (object.IsDisposed()) return;
    if (url != GetParamsUrl(object)) return LoadObject(object);         // it was built on meanwhile
    const Ref<ControlledEntity> old = GetEntityFromController(object);
    const bool isChosen = old && old->IsSelected();
    Ref<BaseObject> footprint = dynamic_cast<BaseObject*>(entity.Get());
    if (!footprint) footprint = dynamic_cast<IModuleController*>(&object) ? Ref<BaseObject>(New<Module>()) : New<BaseObject>();      // without a picture the player still finds its place
    auto* module = dynamic_cast<Module*>(footprint.Get());
    auto* held = dynamic_cast<Module*>(old.Get());
    if (!module || !held || !held->IsMoving()) held = nullptr;
    if (held) held->PassHoldTo(*module);
    if (old) old->Dispose();
    if (module) {
        module->OnModulePickup.Add<&GameView::OnModulePickup>(this);
        module->OnModuleDrop.Add<&GameView::RequestGround>(this);
    }
    footprint->Id = object.Id();
    footprint->SetIso(mIso);
    footprint->SetContextStr("/" + object.FullContextStr());
    for (Event<>* event : {&footprint->OnPlaced, &footprint->OnSelect, &footprint->OnDeselect, &footprint->OnDisposed}) event->Add<&GameView::RequestGround>(this);
    footprint->OnVisualStateChanged.Add<&GameView::RequestGround>(this);
    footprint->OnTapped.Add<&GameView::OnFootprintTapped>(this);
    mModuleEntityLayer->AddChild(footprint);
    footprint->InitController(object);
    footprint->Init();
    if (isChosen) SetSelectedEntity(footprint.Get());   // its new look
    if (held) module->GoOnMoving();
    if (module && object.IsPlacement() && !old) OnPlacementModuleLoaded(*module);
}
void GameView::ScrollToBaseObject(const Entity& target, float time) {
    const Vector2 place = target.Area().Center();
    if (time > 0) GetScrollCamera()->LerpTo(place, time);
    else GetScrollCamera()->JumpTo(place);
}
void GameView::OnModulePickup() {
    doors::Hud::Choose(nullptr);
}
void GameView::OnFootprintTapped(BaseObject& footprint) { OnModuleTapped(footprint); }

// ---- The ground ----

void GameView::DrawGround() {
    std::vector<GridMarks::Mark> marks;
    std::vector<DeckLights::Building> buildings;
    const bool isAnySelected = SelectedEntity() != nullptr;
    bool isAnyHeld = false;
    for (const Ref<Entity>& child : mModuleEntityLayer->Children()) {
        const auto* object = dynamic_cast<const BaseObject*>(child.Get());
        if (!object || object->IsDisposed() || !object->OnGrid()) continue;
        const auto* module = dynamic_cast<const Module*>(object);
        if (object->CurrentDisplay()) object->CurrentDisplay()->SetColor(!HasPower(*object) ? DARK : !isAnySelected || object->IsSelected() ? BRIGHT : DIMMED);
        if (const Footprint* target = module ? module->GetFootprint() : nullptr) {
            marks.push_back({target->Corners(), target->Legal() ? GridMarks::FREE : GridMarks::TAKEN});
            isAnyHeld = true;
            continue;
        }
        if (object->IsSelected()) marks.push_back({object->Corners(), GridMarks::CHOSEN});
        else if (!object->GetVisualParams()) marks.push_back({object->Corners(), GridMarks::PLACE});
        if (const auto* look = module ? dynamic_cast<const ModuleParams*>(module->GetVisualParams()) : nullptr)
            buildings.push_back({.Cell = object->OnGrid()->GridPos(), .Size = object->OnGrid()->GridSize(), .Lamps = look->Lamps, .Does = HasPower(*object) ? ActivityOf(object->CurrentVisualState()) : DeckLights::Activity::IS_DARK});
    }
    if (isAnyHeld != std::exchange(mIsAnyHeld, isAnyHeld))          // whoever finds a place for it sees what the guns cover
        for (const Ref<Entity>& child : mModuleEntityLayer->Children())
            if (auto* module = dynamic_cast<Module*>(child.Get())) module->ShowRange(isAnyHeld);
    mMarks->Show(std::move(marks));
    mLights->SetBuildings(std::move(buildings));
}

// As the server hands on power: from the bridge to all that has some.
void GameView::FindPowerLines() {
    std::vector<PowerGrid::Module> modules;
    std::vector<Vector2> obstacles;
    for (const Ref<Entity>& child : mModuleEntityLayer->Children()) {
        const auto* object = dynamic_cast<const BaseObject*>(child.Get());
        const IGridPositionableController* place = object && !object->IsDisposed() ? object->OnGrid() : nullptr;
        if (!place) continue;
        const auto* module = dynamic_cast<const Module*>(object);
        const auto* controller = dynamic_cast<const IModuleController*>(object->Controller());
        const std::string category = object->Controller()->Node().GetValueOrElse("type.category", "");
        if (!controller || category == "minefield") obstacles.push_back(place->GridPos() + 0.5f);
        if (!controller || category == "minefield" || !controller->IsPowered() || (module && module->IsMoving())) continue;
        if (object->Controller()->Node().GetValueOrElse("type.moduleConnectionMode", "").find("player") == std::string::npos) continue;
        const std::string tag = object->Controller()->Node().GetValueOrElse("type.tag", "");
        const Vector2 from = place->GridPos(), size = place->GridSize();
        modules.push_back({.Area = {from.x, from.y, size.x, size.y}, .Is = tag == "Outpost" ? PowerGrid::Role::CENTRE : tag == "SecondaryOutpost" ? PowerGrid::Role::SOURCE : PowerGrid::Role::CONSUMER});
    }
    mPowerLines->SetLines(PowerGrid::FindLines(modules, obstacles, mPoweredDistance, mIso));
}
void GameView::SetPoweredDistance(int cells) {
    mPoweredDistance = cells;
    RequestGround();
}

}  // namespace qd
