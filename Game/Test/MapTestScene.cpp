#include "Game/Test/MapTestScene.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxRenderActionDebug.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Input/Input.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(MapTestScene)

static constexpr Color32 BACKGROUND(12, 16, 28), LINE(40, 52, 80), BORDER(200, 120, 40), MARK(255, 220, 90);
static constexpr Color32 SHIP(90, 150, 220), SHIP_UNDER_POINTER(170, 215, 255), SHIP_SELECTED(120, 230, 120);
static SpriteWriter* sWriter;  // null unless the ships are being drawn

class TestShip : public Entity {
public:
    static constexpr float SIZE = 48;

    void Fly() {
        mFrom = Pos();
        mTo = {Random::Shared().Range(0.f, MapTestScene::BOUNDS.width),
            Random::Shared().Range(0.f, MapTestScene::BOUNDS.height)};
        const auto flight = New<Process>();
        flight->Init(Call::Make<&TestShip::Fly>(this), distance(mFrom, mTo) / 150, 0);
        Scheduler::Inst().Register(flight);
        mFlight = flight;
    }

    bool OnEnter() override { return SetOption(Focus), Entity::OnEnter(); }

    bool OnLeave() override { return ClearOption(Focus), Entity::OnLeave(); }

    bool OnInputChanged(ACTION_TYPE action) override {
        if (action != ACTION_TYPE::Select || InputManager::Inst().HasBeenDragged()) return false;
        if (IsSelected()) Deselect();
        else Select();
        return true;
    }

    void Render(const Vector2&) override {
        if (mFlight) SetPos(mix(mFrom, mTo, mFlight->Progress()));
        const Rect area = AbsArea();
        Color32 color = HasFocus() ? SHIP_UNDER_POINTER : SHIP;
        if (IsSelected()) color = SHIP_SELECTED;
        sWriter->Add(area, {0, 0, 1, 1}, color);
        // a mark at the upper left corner, to see which way is up
        sWriter->Add({area.x + 6, area.y + 6, 12, 12}, {0, 0, 1, 1}, BACKGROUND);
    }
private:
    WeakRef<Process> mFlight;
    Vector2 mFrom{}, mTo{};
};

class TestMark : public Entity {
    void Render(const Vector2& position) override {
        sWriter->Add({position.x - 14, position.y - 2, 28, 4}, {0, 0, 1, 1}, MARK);
        sWriter->Add({position.x - 2, position.y - 14, 4, 28}, {0, 0, 1, 1}, MARK);
    }
};

void MapTestScene::OnCreated() {
    ISceneView::Current.Set<&MapTestScene::CurrentView>(this);
    ScrollCamera::OnBackgroundRelease.Set<&MapTestScene::OnBackgroundRelease>(this);
    GameInputMap::Init(Pointing::FINGERS);
    InputManager::Inst().Init();
    EntityManager::Inst().Init();

    const Ref<SceneObject> object = New<SceneObject>("Camera", &Object());
    mCamera = &object->Add<Camera>();
    mCamera->SetBackground(BACKGROUND);
    mCamera->SetNearAndFar(-1000, 1000);
    object->Add<InvertCamera>();  // y grows downwards, as in all of the game's views
    GfxRenderAction& pass = object->Add<GfxRenderAction>();
    pass.Name = "Game";
    pass.SetCamera(mCamera.Get());
    Gfx::Inst().RegisterRenderAction(pass);
    mScroll = &object->Add<ScrollCamera>();
    mScroll->Init({.View = *this, .GameCamera = *mCamera, .Scale = {1, -1}, .MaxZoomSize = 2500});
    mScroll->JumpTo(BOUNDS.Center());

    mLayer = New<Layer>("ships", Layer::Draws::YES);
    mLayer->SetCamera(mCamera.Get());
    EntityManager::Inst().EntityRoot()->AddChild(mLayer);
    DrawGround();
    mShips = AddMesh(1);
    AddShips();
}

void MapTestScene::OnZelDestroy() {
    if (mScroll) mScroll->Dispose();
    EntityManager::Inst().DeInit();
    ZelBehaviour::OnZelDestroy();
}

void MapTestScene::OnFrame() {
    TimeManager::Update();
    Scheduler::Inst().Update();
    InputManager::Inst().Update();
    mScroll->OnUpdate(TimeManager::GetDt());
    mFlight.Update(*mScroll, *this, Input::Shared());
    if (!mFlight.DebugInfo().empty())
        Gfx::Inst().GetRenderAction("Game")->Debug().AddText(
            mFlight.DebugInfo(), {12, 12}, GfxRenderActionDebug::In::PIXELS);
    SpriteWriter writer(*mShips);
    sWriter = &writer;
    EntityManager::Inst().GfxUpdate();
    sWriter = nullptr;
}

// ---- The map ----

Ref<Mesh> MapTestScene::AddMesh(int queue) {
    auto& renderer = New<SceneObject>("Mesh", &Object())->Add<MeshRenderer>();
    auto look = New<Material>("TexturedColorSprite");
    look->SetQueue(queue);
    renderer.SetMaterial(look);
    renderer.SetMesh(New<Mesh>());
    return renderer.GetMesh();
}

void MapTestScene::DrawGround() {
    SpriteWriter writer(*AddMesh(0));
    for (int i = 0; i <= 20; ++i) {
        const float place = static_cast<float>(i) * BOUNDS.width / 20, width = i % 5 ? 2 : 8;
        const Color32 color = i % 20 ? LINE : BORDER;
        writer.Add({place - width / 2, 0, width, BOUNDS.height}, {0, 0, 1, 1}, color);
        writer.Add({0, place - width / 2, BOUNDS.width, width}, {0, 0, 1, 1}, color);
    }
}

void MapTestScene::AddShips() {
    Random random(5);  // a fixed seed, so that the ships are always at the same places
    for (int i = 0; i < 300; ++i) {
        auto ship = New<TestShip>();
        ship->Id = "ship" + ToText(i);
        ship->SetArea(
            {random.Range(0.f, BOUNDS.width), random.Range(0.f, BOUNDS.height), TestShip::SIZE, TestShip::SIZE});
        mLayer->AddChild(ship);
        if (i % 20 == 0) ship->Fly();
    }
}

void MapTestScene::OnBackgroundRelease() {
    auto mark = New<TestMark>();
    mark->SetPos(ScreenToGamePos(InputManager::Inst().AbsoluteCurrentPosition(), *mCamera));
    mLayer->AddChild(mark);
}

// ---- The view ----

void MapTestScene::InitCameraPosition(SceneObject& camera) { camera.SetPosition({BOUNDS.Center(), 0}); }

void MapTestScene::SetScrollPos(Vector2& position, SceneObject& camera) {
    position = clamp(position, BOUNDS.Min(), BOUNDS.Max());
    camera.SetPosition({position, 0});
}

Vector2 MapTestScene::ScreenToGamePos(const Vector2& screen, const Camera& camera) const {
    return Vector2(camera.ScreenToWorld({screen, 0}));
}

}  // namespace qd
