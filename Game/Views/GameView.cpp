#include "Game/Views/GameView.h"
#include "Game/Controllers/GameController.h"
#include "Game/Entity/GridFootprint.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/Renderer.h"

namespace qd {

static constexpr Color32 SPACE(7, 12, 28), FLOOR(22, 36, 58), GRID_LINE(44, 74, 108), GRID_BORDER(86, 206, 240), PLACE(50, 66, 92), PLACE_SELECTED(38, 98, 140),
    EDGE(96, 130, 166);

GameView::GameView(GameController& controller) : CommonView(controller) {}

void GameView::Init(Ref<Worker> viewSwitchWorker) {
    CommonView::Init(std::move(viewSwitchWorker));
    const float side = CELLS * TILE_SIZE;
    const Vector2 top = mIso.cartToIso({side, 0}), bottom = mIso.cartToIso({0, side}), right = mIso.cartToIso({side, side});
    Controller().SetBounds({0, top.y, right.x, bottom.y - top.y});
    GameCamera().SetBackground(SPACE);                  // until there is more to see
    ShowBackground("GameAssets/Background/Params/base_1");
    GetScrollCamera()->Init({.View = *this, .GameCamera = GameCamera(), .Scale = {1, -1}, .MaxZoomSize = ZOOM_MAX});
    GetScrollCamera()->JumpTo(Controller().Bounds().Center());

    CreateLayers();
    const Ref<SceneObject> groundObject = New<SceneObject>("Ground", &Scene());
    auto& ground = groundObject->Add<MeshRenderer>();
    ground.SetMaterial(New<Material>("TexturedColorSprite"));
    ground.SetMesh(mGround = New<Mesh>());
    Gfx::Inst().GetViewport("bgtop")->AddEngineMesh(*groundObject, GfxViewport::Whole::NO);
    mModuleEntityLayer = New<Layer>("ModuleEntityLayer", Layer::Draws::YES);
    mModuleEntityLayer->SetCamera(&GameCamera());
    RootEntity().AddChild(mModuleEntityLayer);
    for (const auto& object : Controller().FindAllObjectsOf<ObjectController>()) OnCreateControllerObject(*object);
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
        if (layer.Name == "fxshipsadd") made.FxDepthCompare = DepthCompare::LessOrEqual;
    }
}
void GameView::Update(float dt) {
    CommonView::Update(dt);
    if (std::exchange(mIsGroundOld, false)) DrawGround();
}

void GameView::OnCreateControllerObject(ObjectController& object) {
    if (IsDisposed() || object.IsDisposed() || !dynamic_cast<IGridPositionableController*>(&object)) return;
    NOT_BUILT("GameView.GetParamsUrl, EntityManager.LoadParams: the picture of a module");
    const Ref<GridFootprint> footprint = New<GridFootprint>(mIso);
    footprint->Id = object.Id();
    footprint->SetContextStr("/" + object.FullContextStr());
    for (Event<>* event : {&footprint->OnPlaced, &footprint->OnSelect, &footprint->OnDeselect, &footprint->OnDisposed}) event->Add<&GameView::RequestGround>(this);
    footprint->OnTapped.Add<&GameView::OnFootprintTapped>(this);
    mModuleEntityLayer->AddChild(footprint);
    footprint->InitController(object);
}
void GameView::ScrollToBaseObject(const Entity& target, float time) {
    const Vector2 place = target.Area().Center();
    if (time > 0) GetScrollCamera()->LerpTo(place, time);
    else GetScrollCamera()->JumpTo(place);
}
void GameView::OnFootprintTapped(GridFootprint& footprint) { OnModuleTapped(footprint); }

// ---- The ground ----

static void AddQuad(SpriteWriter& writer, const std::array<Vector2, 4>& corners, Color32 color) {
    SpriteVertex* corner = writer.Add();
    for (size_t i = 0; i < corners.size(); ++i) corner[i] = {{corners[i], 0}, {0, 0}, color};
}
static void AddLine(SpriteWriter& writer, const Vector2& from, const Vector2& to, float width, Color32 color) {
    const Vector2 along = normalize(to - from), side = Vector2(-along.y, along.x) * (width / 2);
    AddQuad(writer, {from - side, to - side, from + side, to + side}, color);
}
static void AddEdge(SpriteWriter& writer, const std::array<Vector2, 4>& corners, float width, Color32 color) {
    for (const auto& [from, to] : {std::pair{0, 1}, {1, 3}, {3, 2}, {2, 0}}) AddLine(writer, corners[static_cast<size_t>(from)], corners[static_cast<size_t>(to)], width, color);
}

void GameView::DrawGround() {
    SpriteWriter writer(*mGround);
    const float side = CELLS * TILE_SIZE;
    const std::array<Vector2, 4> floor{mIso.cartToIso({0, 0}), mIso.cartToIso({side, 0}), mIso.cartToIso({0, side}), mIso.cartToIso({side, side})};
    AddQuad(writer, floor, FLOOR);
    for (float place = TILE_SIZE; place < side; place += TILE_SIZE) {
        AddLine(writer, mIso.cartToIso({place, 0}), mIso.cartToIso({place, side}), 2, GRID_LINE);
        AddLine(writer, mIso.cartToIso({0, place}), mIso.cartToIso({side, place}), 2, GRID_LINE);
    }
    for (const Ref<Entity>& child : mModuleEntityLayer->Children()) {
        const auto* footprint = dynamic_cast<const GridFootprint*>(child.Get());
        if (!footprint || footprint->IsDisposed()) continue;
        const std::array<Vector2, 4> corners = footprint->Corners();
        AddQuad(writer, corners, footprint->IsSelected() ? PLACE_SELECTED : PLACE);
        AddEdge(writer, corners, 5, footprint->IsSelected() ? GRID_BORDER : EDGE);
    }
    AddEdge(writer, floor, 8, GRID_BORDER);
}

}  // namespace qd
