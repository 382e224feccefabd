// The code of the page `Docs/WriteAView.md`: a map that is seen from an angle. It is tested in the whole game, with the
// display and menus.
#include "Game/Controllers/GameController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Views/CommonView.h"
#include "Game/Views/ViewRequest.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Sprite.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

// A rock on the map, with a label for its name.
class Rock : public ControlledEntity {
public:
    void UpdateController() override {
        const Context& node = Controller()->Node();
        SetPos({node.GetValueOrElse("x", 0.f), node.GetValueOrElse("y", 0.f)});
        mName->SetText(node.GetValueOrElse("name", ""));
        mName->SetAlignment(GfxText::AlignCenter);
    }

    void Render(const Vector2& position) override {
        // the rock's position on the screen
        const Vector2 seen = ISceneView::Current()->ToDisplayPos(position);
        ControlledEntity::Render(seen);
        mName->SetPosition(seen + Vector2(0, Area().Max().y - Pos().y));  // below the rock
        // The name has the same size at each zoom.
        mName->SetScale(ISceneView::Current()->GetScrollCamera()->CurrentZoomSizeMultiplier());
        if (CurrentDisplay()) CurrentDisplay()->SetDepth(position.y / 10000);  // nearer rocks are drawn in front
    }

    bool OnInputChanged(ACTION_TYPE action) override {
        if (action != ACTION_TYPE::Select || InputManager::Inst().HasBeenDragged()) return false;
        doors::Hud::SelectObject(Controller());  // selects the rock and opens its menu
        return true;
    }
private:
    const Ref<GfxText> mName = Gfx::Inst().CreateText(18, "overlay");
};

// Draws lines on the ground of the map.
class Rings : public Disposable {
public:
    explicit Rings(const Vector2& middle) {
        for (const float radius : {500.f, 1000.f, 1500.f}) {
            const Ref<GfxShape> ring = GameFactory::Inst().CreateShape("planetbounds", "ground");
            ring->SetArcPosition(middle.x, middle.y);
            ring->SetArcRadiuses(radius, radius, radius + 8, radius + 8);
            ring->SetNumQuads(100);
            mRings.push_back(ring);
        }
    }
private:
    std::vector<Ref<GfxShape>> mRings;
};

class ReefView : public CommonView {
public:
    explicit ReefView(GameController& reef) : CommonView(reef) {}

    void Init(Ref<Worker> viewSwitchWorker) override {
        CommonView::Init(std::move(viewSwitchWorker));  // must come first
        GetScrollCamera()->Init({.View = *this,
            .GameCamera = *mTilted,
            .Scale = {1, -1},
            .MaxZoomSize = 2500,
            .ClientSettingsPath = "camera.reefZoom"});
        GetScrollCamera()->JumpTo(Controller().Bounds().Center());
        ShowBackground("GameAssets/Background/Params/sector_1", 0.03f);
        CreateLayers(LAYERS);
        Add<Rings>(Controller().Bounds().Center());
        mRocks = &AddEntityLayer("Rocks");
        EntityManager::Inst().Register<Rock>("Rock");
        for (const auto& rock : Controller().FindAllObjectsOf<ObjectController>())
            EntityManager::Inst().LoadParams("GameAssets/MetaObjects/Asteroid/params.template",
                EntityManager::EntityCall::Make<&ReefView::OnRockLoaded>(
                    this, rock.Get(), LoadingStage(rock->Id()).Get()),
                "Rock");
        // Reports that all objects are known. The loading screen then only waits for their pictures.
        ControllerDataLoaded();
    }
protected:
    // adds a camera with perspective, which the player moves
    Cameras MakeCameras() override {
        Cameras cameras = CommonView::MakeCameras();
        mTilted = cameras.Scrolls = cameras.Depth = &AddCamera("TiltedCamera");
        mTilted->SetOrthographic(false);
        mTilted->SetNearAndFar(10, 10000);
        return cameras;
    }

    void PlaceCameras() override {  // the farther away the camera is, the more it looks down from above
        const float zoom = GetScrollCamera()->GetZoom();
        LookDown(*mTilted, Vector2(GameCamera().Object().Position()), std::lerp(55.f, 15.f, zoom),
            std::lerp(700.f, 2200.f, zoom));
    }
private:
    static constexpr ViewLayer LAYERS[] = {
        // those at the back come first
        {.Name = "ground", .CullingLayer = ViewLayer::SOLAR_SYSTEM, .SeenBy = ViewLayer::DEPTH},
        {.Name = "solarsystem",
            .CullingLayer = ViewLayer::BUILDING,
            .Sorts = ViewLayer::BY_DEPTH,
            .Near = 0.3f,
            .Far = 100},
    };

    void OnRockLoaded(Ref<Entity> entity, ObjectController& controller, MultiStageCallback* stage) {
        if (stage) stage->Dispose();
        const Ref<Rock> rock = dynamic_cast<Rock*>(entity.Get());
        if (!rock || controller.IsDisposed()) return;
        mRocks->AddChild(rock);
        rock->InitController(controller);
        rock->Init();
    }

    WeakRef<Camera> mTilted;
    WeakRef<Layer> mRocks;
};

struct Reef : GameController {
    Reef() : GameController("instances.reef") { SetDefaultType<ObjectController>(); }

    std::string_view ControllerTypeName() const override { return "Reef"; }
};

// A widget that marks a place on the map.
class Pin : public ZelBehaviour {
public:
    void OnLateFrame() override { WidgetHelper::AttachToWorldPosition(&Object(), Place); }

    Vector2 Place{};
};

struct ReefRun : testing::Test {
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        Context::Root().SetItem("objects.Rock1.tag", "Asteroid");
        Map->SetBounds({0, 0, 3400, 3400});
        for (int i = 0; i < 50; ++i) {
            const float turn = 2.4f * static_cast<float>(i), radius = 230 * std::sqrt(static_cast<float>(i + 1));
            const Vector2 place = 1700.f + radius * Vector2(std::cos(turn), std::sin(turn));
            Map->DispatchText(
                fmt::format("t,{0},Rock1\nf,{0},x,{1}\nf,{0},y,{2}\ns,{0},name,Rock {0}", i, place.x, place.y));
        }
        doors::Views::RequestView(
            {.Kind = ViewType::Sector, .MapId = 300, .Make = [this] { return New<ReefView>(*Map); }});
        ASSERT_TRUE(Game.RunUntil([&] {
            return Shown() && Shown()->IsLoaded() && !doors::Hud::IsLoadingScreenActive();
        })) << Game.Log.Lines();
        Screen::SetSize(1280, 800);  // so that the menu has room on both sides
        Game.RunFrames(20);
    }

    static ReefView* Shown() { return dynamic_cast<ReefView*>(ISceneView::Current()); }

    GameRun Game;
    Ref<Reef> Map = New<Reef>();
};

}  // namespace

TEST_F(ReefRun, MenuAndMarkerStayAtTheTappedObject) {
    auto& pin = New<SceneObject>("Pin", UIManager::Inst().UIRoot()->FindChild("Scene"))->Add<Pin>();
    auto& sprite = pin.Object().Add<Sprite>();
    sprite.SetName("icon.alert");
    sprite.Resize({36, 36});
    const auto* menu = InterfaceRoot::All().front()->Object().GetInSubtree<ContextMenuController>(Inactive::INCLUDE);
    ScrollCamera& scroll = *Shown()->GetScrollCamera();
    for (const float zoom : {0.f, 0.5f, 1.f})
        for (const char* id : {"0", "7", "20"}) {
            const auto* rock = Map->FindObj(id);
            const ControlledEntity* entity = Shown()->GetEntityFromController(*rock);
            SCOPED_TRACE(fmt::format("rock {} at zoom {}", id, zoom));
            scroll.StopLerp();  // the camera may still be moving, to make room for the last menu
            scroll.SetZoom(zoom);
            scroll.JumpTo(entity->Pos() + Vector2(70, -50));
            pin.Place = entity->Pos();
            Game.RunFrames(3);
            Game.Tap(Shown()->OnScreen(*entity)->Center());
            ASSERT_TRUE(Game.RunUntil([&] { return menu->CurrentContextTarget() == rock && entity->IsSelected(); }, 3));
            const auto expectThere = [&](const char* when) {
                Game.RunFrames(40);
                const Vector2 place = *Shown()->OnScreen(entity->Pos());
                EXPECT_LT(distance(place, GameRun::PixelOf(pin.Object())), 2) << when;
                EXPECT_NEAR(WidgetHelper::WidgetScreenSpaceToWorld({Shown()->OnScreen(*entity)->Center(), 0}).x,
                    menu->m_Heading->Position().x, 2)
                    << when;
            };
            expectThere("tapped");
            if (id == std::string_view("7")) Game.Picture(fmt::format("reef-{}", zoom));
            scroll.LerpToOffset({60, 40}, 0.1f);
            expectThere("scrolled");
            scroll.SetZoom(0.3f);
            expectThere("zoomed");
            doors::Hud::SelectObject(nullptr);
        }
}

TEST_F(ReefRun, GroundStaysUnderTheDraggingFinger) {
    for (const float zoom : {0.f, 0.5f, 1.f}) {
        Shown()->GetScrollCamera()->SetZoom(zoom);
        Shown()->GetScrollCamera()->JumpTo({1700, 1700});
        Game.RunFrames(5);
        const Vector2 from(500, 420), to(620, 300);
        const auto drag = [&](int first, int last) {
            for (int i = first; i <= last; ++i)
                Input::Shared().MoveFinger(1, mix(from, to, static_cast<float>(i) / 20)), Game.RunFrames(1);
        };
        Input::Shared().PressFinger(1, from);
        Game.RunFrames(2);
        drag(1, 10);  // a short movement still counts as a tap
        const Vector2 held = Shown()->ScreenToGamePos(mix(from, to, 0.5f), Shown()->GameCamera());
        drag(11, 20);
        EXPECT_LT(distance(*Shown()->OnScreen(held), to), 2) << "at zoom " << zoom;
        Input::Shared().ReleaseFinger(1, to);
        Game.RunFrames(60);
    }
}

}  // namespace qd
