// Tests what is drawn to show the state of ships, buildings and fleets.
#include "Game/Visual/BankingAnimator.h"
#include "Game/Visual/DamageVolume.h"
#include "Game/Visual/FleetModifiers.h"
#include "Game/Visual/PipRenderer.h"
#include "Game/Visual/ScenePass.h"
#include "Game/Visual/SimpleCameraKeyframes.h"
#include "Game/Visual/StatusEffects.h"
#include "Game/Visual/Striker.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GfxStage.h"
#include "Tests/Support/Pictures.h"

namespace qd {
namespace {

struct OverlayView : ZelObject, ISceneView {
    ScrollCamera* GetScrollCamera() const override { return Scroll.Get(); }

    void InitCameraPosition(SceneObject&) override {}

    void SetScrollPos(Vector2& position, SceneObject& camera) override { camera.SetPosition({position, 0}); }

    Vector2 ScreenToGamePos(const Vector2& screen, const Camera&) const override { return screen; }

    ISceneView* Itself() { return this; }

    WeakRef<ScrollCamera> Scroll;
};

struct OverlayTest : testing::Test {
    OverlayTest() {
        ISceneView::Current.Set<&OverlayView::Itself>(View.Get());
        Context::Init();
        Frame(0);
    }

    ~OverlayTest() override { FxManager::Inst().Reset(); }

    static std::vector<std::pair<std::string, std::string>> Files() {
        auto files = TestAtlasFiles();
        const auto add = [&](std::string_view name, std::string_view events) {
            files.emplace_back("GameAssets/FX/" + std::string(name) + ".template",
                R"({"components": [{"is": "FxParams", "Params": {"EventsTime": 100, "Events": [)" + std::string(events)
                    + "]}}]}");
        };
        for (std::string_view name :
            {"icon", "drone", "shot", "boom", "pips/enemy_alien", "pips/enemy_flagship_pip", "pips/flag_red"})
            add(name, "");
        add("squadron",
            R"({"Type": "Swarm", "SwarmData": {"Core": {"Count": 6, "FxObjectName": "drone"}, "Projectile": {"FxProjectileName": "shot", "FxProjectileFrequency": 1000, "FxProjectileSpeed": 100, "FxDeath": "boom"}}})");
        add("drones",
            R"({"Type": "Boid", "BoidData": {"Core": {"Count": 6, "FxObjectName": "drone"}, "Move": {"MaxVelocity": 500}}})");
        return files;
    }

    void Frame(double seconds) {
        Time.Advance(seconds);
        TimeManager::Update();
        FxManager::Inst().Update(static_cast<float>(seconds));
    }

    CapturedLog Log;
    Clock::Manual Time;
    World Scene;
    GfxStage Stage{Files()};
    Ref<OverlayView> View = New<OverlayView>();
};

FxPlacementStatusParam Placement(std::string_view modifier, bool hasIntro = false) {
    FxPlacementStatusParam placement;
    placement.ActionState = modifier;
    placement.Fx = "icon";
    placement.Dimension = {20, 30};
    placement.PlayIntro = hasIntro;
    return placement;
}

}  // namespace

TEST_F(OverlayTest, StatusEffectsFormARow) {
    const auto row = New<StatusEffects>(
        std::vector{Placement("A"), Placement("B"), Placement("C", true), Placement("D"), Placement("D")});
    const size_t before = FxManager::Inst().GetNumObjects();
    for (std::string_view modifier : {"A", "B"}) row->EffectsUpdate(modifier, 1);
    row->EffectsUpdate("C", 1, 0, 0);
    row->EffectsUpdate("nobody knows it", 1);
    EXPECT_EQ(row->GetEffectsIndex("C"), 0);
    EXPECT_EQ(row->GetEffectsIndex("B"), 2);
    EXPECT_EQ(FxManager::Inst().GetNumObjects() - before, 3u);

    std::vector<Vector2> places;
    const auto look = [&] {
        places.clear();
        row->RenderFX({100, 0}, -1);
        for (const Ref<FxObject>& fx : FxManager::Inst().Objects()) places.push_back(fx->Pos);
    };
    Frame(0.5);
    look();
    EXPECT_EQ(places, (std::vector<Vector2>{{92, -30}, {114, -30}, {85, -65}}))
        << "the last icon must be on its way to the place that is free now";
    Frame(1);
    look();
    EXPECT_EQ(places, (std::vector<Vector2>{{92, -30}, {114, -30}, {70, -30}}));

    row->EffectsUpdate("D", 1);
    EXPECT_EQ(row->GetEffectsIndex("D"), 3);
    row->EffectsUpdate("D", 0);
    EXPECT_FALSE(row->IsActive("D"));
    EXPECT_TRUE(row->IsActive("B"));
    row->Dispose();
    Frame(0.1);
    EXPECT_EQ(FxManager::Inst().GetNumObjects(), before);
}

TEST_F(OverlayTest, AWeakerModifierStartsLaterInItsEffect) {
    const auto row = New<StatusEffects>(std::vector{Placement("A")});
    row->EffectsUpdate("A", 1);

    const struct {
        float Strength, Speed, Time;
    } ROWS[] = {{1, 2, 0}, {0.25f, 2, 1.5f}, {0.5f, 0, 50}, {1, 0, 0}};

    for (const auto& told : ROWS) {
        row->EffectsUpdate("A", told.Strength, told.Speed);
        EXPECT_FLOAT_EQ(FxManager::Inst().Objects().back()->SequencerTime, told.Time) << told.Strength;
    }
}

TEST_F(OverlayTest, AllGradesOfAModifierShareAnEffect) {
    const auto row = New<StatusEffects>(std::vector{Placement("BRITTLE")});
    for (std::string_view modifier : {"BRITTLE", "BRITTLE_4", "BRITTLE_MODULE"}) {
        row->EffectsUpdate(modifier, 1);
        EXPECT_TRUE(row->IsActive(modifier)) << modifier;
    }
}

TEST_F(OverlayTest, PipsPointToShipsOutsideTheScreen) {
    Stage.Seen->SetMain(true);
    Stage.Seen->SetMirrored(true);
    Stage.Seen->SetAspect(2);
    const auto pip = New<PipRenderer>(PipRenderer::PipType::ENEMY_FLAGSHIP, true, "Rebel");
    const size_t before = FxManager::Inst().GetNumObjects();

    const struct {
        Vector2 Ship, Pip;
        // to the left, the arrow lies beside the handle of the chat
    } ROWS[] = {{{1000, 0}, {750, 0}}, {{-1000, 0}, {-680, 0}},
        {{0, -1000}, {0, -210}}};  // at the top, it lies below the clock

    for (const auto& row : ROWS) {
        pip->RenderPips(row.Ship);
        EXPECT_EQ(FxManager::Inst().GetNumObjects() - before, 2u);
        for (const Ref<FxObject>& fx : FxManager::Inst().Objects())
            EXPECT_LT(distance(fx->Pos, row.Pip), 0.1f) << ToText(fx->Pos);
        const Vector2 ahead = FxManager::Inst().Objects()[before]->Ahead();
        EXPECT_LT(distance(ahead, normalize(row.Ship)), 0.01f) << "the arrow must point to the ship: " << ToText(ahead);
    }
    Stage.Seen->SetSize(400);
    pip->RenderPips({1000, -400});
    const Vector2 place = FxManager::Inst().Objects()[before]->Pos;
    EXPECT_LT(distance(place, Vector2(605, -242)), 0.1f)
        << "the arrow must lie beside the small map: " << ToText(place);
    pip->RenderPips({100, 100});
    Frame(0.1);
    EXPECT_EQ(FxManager::Inst().GetNumObjects(), before) << "a visible ship must have no arrow";
}

TEST(PipRenderer, ChoosesItsEffect) {
    using enum PipRenderer::PipType;

    const struct {
        PipRenderer::PipType Type;
        const char *Faction, *Pip, *Flag;
    } ROWS[] = {{ENEMY, "Alien", "enemy_alien", "flag_blue"}, {NONE, "", "player_pip", "flag_blue"},
        {ENEMY_FLAGSHIP, "Alien", "enemy_flagship_alien", "flag_alien"},
        {ENEMY_FLAGSHIP, "", "enemy_flagship_pip", "flag_red"},
        {INACTIVE_FLAGSHIP, "", "disabled_flagship_pip", "flag_grey"}};

    for (const auto& row : ROWS) {
        const auto pip = New<PipRenderer>(row.Type, true, row.Faction);
        EXPECT_EQ(pip->GetPipString(), "fxsystem/pips/" + std::string(row.Pip));
        EXPECT_EQ(pip->GetFlagString(), "fxsystem/pips/" + std::string(row.Flag));
    }
}

TEST_F(OverlayTest, DamageIsShownWhereTheShipWasHit) {
    const Ref<SceneObject> ship = New<SceneObject>("ship");
    ship->SetPosition({100, 0, 0});
    DamageVolume damage({{.Center = {0, 0, 0}}, {.Center = {10, 0, 0}}, {.Center = {20, 0, 0}}});
    const auto hit = [&](std::initializer_list<float> places, float health) {
        for (float x : places) damage.AddHit({x, 3});
        damage.Update(*ship, health);
        return damage.GetHealth4();
    };
    EXPECT_LT(distance(hit({99, 100, 101, 111}, 0.6f), Vector4(0.7f, 0.9f, 1, 0)), 0.001f);
    EXPECT_LT(distance(hit({99, 100, 101, 111}, 0.8f), Vector4(0.7f, 0.9f, 1, 0)), 0.001f)
        << "damage must stay visible when the ship is repaired";
    EXPECT_EQ(DamageVolume({{}, {}}).GetHealth4(), Vector4(0));
}

TEST_F(OverlayTest, FleetModifiersEndAfterTheirTime) {
    FxPlacementParams placement;
    placement.State = "shield";
    placement.Fx = "icon";
    const auto modifiers = New<FleetModifiers>(std::vector{placement});
    const auto isActiveAfter = [&](double seconds) {
        Frame(seconds);
        modifiers->RenderFX({0, 0}, -1);
        return modifiers->IsActive("shield");
    };
    modifiers->EffectsStart("shield", 2, FleetModifiers::Start::LATER);
    EXPECT_TRUE(isActiveAfter(5));
    modifiers->StartModifiers();
    EXPECT_TRUE(isActiveAfter(1.5));
    EXPECT_FALSE(isActiveAfter(1));
    modifiers->EffectsStart("shield", 0, FleetModifiers::Start::NOW);
    EXPECT_TRUE(isActiveAfter(1000));
    modifiers->Dispose();
}

TEST_F(OverlayTest, CollectedResourcesFlyOneAfterAnother) {
    const auto stream = New<BankingAnimator>("icon", 0.15f, 850.0f);
    const size_t before = FxManager::Inst().GetNumObjects();
    stream->StartNewInstances(3);
    std::string counts;
    for (int frame = 0; frame < 30; ++frame) {
        Frame(0.05);
        stream->Update({0, 300}, {0, -390});
        const size_t count = FxManager::Inst().GetNumObjects() - before;
        if (counts.empty() || counts.back() != static_cast<char>('0' + count)) counts += static_cast<char>('0' + count);
    }
    EXPECT_EQ(counts, "123210");
    stream->Dispose();
}

TEST_F(OverlayTest, ASquadronFliesDiesAndLands) {
    Context::Root().SetItem("objects.Wasp.visual", "squadron");
    const auto striker = New<Striker>("Wasp", ShooterSide::OWN, Vector2(0), nullptr);
    Frame(0.05);
    const Ref<FxGang> gang = striker->GetGang();
    ASSERT_TRUE(gang) << Log.Lines();
    const auto alive = [&] { return std::ranges::count_if(gang->Members(), &FxGang::Member::IsAlive); };
    StrikerState state;
    const auto play = [&](comms::ComponentState::FireStatus status, int frames) {
        state.Status = status;
        for (int i = 0; i < frames; ++i) {
            striker->Update(state, 0.05f, 0);
            Frame(0.05);
        }
        return alive();
    };
    using enum comms::ComponentState::FireStatus;
    EXPECT_EQ(play(FS_BEFORE, 1), 6);
    state.Attacked = {{150, 0}, true};
    const size_t before = FxManager::Inst().GetNumObjects();
    play(FS_FIRE, 1);
    EXPECT_EQ(FxManager::Inst().GetNumObjects(), before) << "there must be no shot in the first frame with a target";
    EXPECT_EQ(gang->CurrentTargetType(), FxGang::TargetType::ParentVariation);
    for (FxGang::Member& member : gang->Members()) member.Target = member.Position + Vector3(100, 0, 0);
    play(FS_FIRE, 1);
    EXPECT_GT(FxManager::Inst().GetNumObjects(), before);
    state.Health = 0.6f;
    EXPECT_EQ(play(FS_FIRE, 1), 4) << "craft that were shot down must not go on fighting";
    state.Attacked.reset();
    state.Health = 0.5f;
    EXPECT_EQ(play(FS_BURST_DELAY, 1), 3);
    const Vector3 met = striker->ExplodeLostMembers(0.3f);
    EXPECT_EQ(alive(), 2) << "craft must be lost at once when a beam hits them";
    EXPECT_EQ(met, gang->Members()[1].Position) << "the beam must end at the last craft that is left";
    state.Health = 0.01f;
    EXPECT_EQ(Striker::FirstDeadMemberIndex(*gang, state.Health), 1);
    EXPECT_EQ(Striker::FirstDeadMemberIndex(*gang, 0), 1)
        << "one craft must stay visible when the squadron has no health left";
    state.Attacked = {{150, 0}, true};
    EXPECT_EQ(play(FS_LANDING, 100), 0) << "all craft must land, even if the server still names a target";
    state.IsCarrierDead = true;
    play(FS_FIRE, 2);
    EXPECT_FALSE(striker->GetGang());
    striker->Dispose();
    const auto unknown = New<Striker>("Moth", ShooterSide::OWN, Vector2(0), nullptr);
    unknown->Update(state, 0.1f, 0);
    EXPECT_NE(Log.Lines().find("Striker type has no descriptor: Moth"), std::string::npos);
}

// A player returns to a battle while a squadron is flying. It must be visible without the craft that it has lost.
TEST_F(OverlayTest, ASquadronInFlightIsShownWithoutLostCraft) {
    using enum comms::ComponentState::FireStatus;
    Context::Root().SetItem("objects.Wasp.visual", "drones");
    const std::pair<comms::ComponentState::FireStatus, int> rows[] = {
        {FS_NONE, 0}, {FS_FIRE, 3}, {FS_BURST_DELAY, 3}, {FS_RETURNING, 3}};
    for (const auto& [status, count] : rows) {
        const auto striker = New<Striker>("Wasp", ShooterSide::OWN, Vector2(0), nullptr);
        Frame(0.05);
        striker->Update({.Status = status, .Health = 0.5f}, 0.05f, 0);
        const Ref<FxGang> gang = striker->GetGang();
        ASSERT_TRUE(gang) << Log.Lines();
        EXPECT_EQ(std::ranges::count_if(gang->Members(), &FxGang::Member::IsAlive), count) << static_cast<int>(status);
        striker->Dispose();
    }
}

// While the player uses another app, the client misses the start of a squadron, and sometimes its last return. It must
// be visible all the same.
TEST_F(OverlayTest, ASquadronIsVisibleAlsoIfItsStartWasMissed) {
    using enum comms::ComponentState::FireStatus;
    Context::Root().SetItem("objects.Wasp.visual", "drones");
    const auto striker = New<Striker>("Wasp", ShooterSide::OWN, Vector2(0), nullptr);
    Frame(0.05);
    const Ref<FxGang> gang = striker->GetGang();
    ASSERT_TRUE(gang) << Log.Lines();
    const struct {
        comms::ComponentState::FireStatus Status;
        float Health;
        int Frames, Craft;
    } ROWS[] = {{FS_BEFORE, 1, 1, 6}, {FS_NONE, 1, 100, 0}, {FS_BURST_DELAY, 0.5f, 1, 3}, {FS_FIRE, 1, 1, 6}};
    for (const auto& row : ROWS) {
        for (int i = 0; i < row.Frames; ++i) {
            striker->Update({.Status = row.Status, .Health = row.Health}, 0.05f, 0);
            Frame(0.05);
        }
        EXPECT_EQ(std::ranges::count_if(gang->Members(), &FxGang::Member::IsAlive), row.Craft)
            << static_cast<int>(row.Status);
    }
    striker->Dispose();
}

TEST_F(OverlayTest, CameraFlightsAreRecordedAndPlayed) {
    SceneObject& object = Stage.Seen->Object();
    ScrollCamera& camera = object.Add<ScrollCamera>();
    View->Scroll = &camera;
    camera.Init({.View = *View, .GameCamera = *Stage.Seen});
    SimpleCameraKeyframes flight;
    Input input;
    const auto press = [&](int key) {
        input.AddKeyEvent({.Key = key});
        input.NextFrame();
        input.AddKeyEvent({.IsDown = false, .Key = key});
        Frame(0.1);
        flight.Update(camera, *View, input);
        camera.OnUpdate(0);
    };
    press('m');
    EXPECT_EQ(flight.CurrentMode(), SimpleCameraKeyframes::Mode::Record);
    EXPECT_EQ(flight.DebugInfo().find("Pos"), std::string::npos)
        << "there must be no position before a flight is recorded";
    for (float x : {0.f, 100.f, 400.f}) {
        camera.SetPos({x, 0});
        press('i');
        press('x');
    }
    press('s');
    EXPECT_LT(distance(camera.CurrentGamePos(), Vector2(0)), 1);
    press(' ');
    for (int i = 0; i < 24; ++i) press('x');
    EXPECT_NEAR(camera.CurrentGamePos().x, 200, 20) << "half of the way must be done after half of the time";
    press(KeyCode::RIGHT);
    press('d');
    EXPECT_NE(flight.DebugInfo().find("Pos"), std::string::npos);
    camera.Dispose();
}

TEST_F(OverlayTest, RadarAndShadowsAreDrawnToTextures) {
    Camera& game = *Stage.Seen;
    const auto radar = New<RadarDisplay>(game);
    radar->SetHalf({100, 70});
    radar->Update();
    EXPECT_EQ(radar->Texture()->Width(), 255);
    EXPECT_FALSE(game.Layers().Has(11)) << "only the radar must show this layer";
    const auto shadow = New<VolumeShadow>(game, Plane::Through({0, 0, 0}, {0, 0, 1}));
    game.Object().SetPosition({70, 30, -100});
    shadow->Update();
    EXPECT_LT(distance(Vector2(shadow->GetCamera().Object().Position()), Vector2(70, 30)), 0.01f);
    EXPECT_NEAR(shadow->GetCamera().Size(), game.Size(), 0.01f);
    const Vector4 middle = shadow->GetCameraMatrix() * Vector4(70, 30, 0, 1);
    EXPECT_NEAR(middle.x, 0.5f, 0.001f);
    EXPECT_NEAR(middle.y, 0.5f, 0.001f);
    radar->Dispose();
    shadow->Dispose();
    EXPECT_EQ(Gfx::Inst().GetViewport("radarships"), nullptr);
}

TEST_F(OverlayTest, DistortionsDrawTheGameThroughATexture) {
    const Ref<Window> window = OpenTestWindow(640, 480);
    const auto inFront = New<UIEffectsPass>(*Stage.Seen);
    const auto bent = New<Postprocess>(*Stage.Seen, inFront->Pass(), 2);
    bent->GfxUpdate();
    EXPECT_FALSE(Stage.Seen->Target()) << "the game must draw to the screen while nothing distorts it";
    const auto wave = New<SceneObject>("Wave");
    wave->Add<MeshRenderer>().SetMaterial(New<Material>("TexturedMesh"));
    Gfx::Inst().GetViewport("postmask")->AddEngineMesh(*wave, GfxViewport::Whole::NO);
    bent->Pass().Render(0);
    bent->GfxUpdate();
    EXPECT_EQ(bent->Texture()->Width(), 320);
    ASSERT_TRUE(Stage.Seen->Target());
    EXPECT_EQ(Stage.Seen->Target()->Width(), 640);
    EXPECT_EQ(inFront->Pass().BlitRT, Stage.Seen->Target());
    wave->SetActive(false);
    bent->Pass().Render(0);
    bent->GfxUpdate();
    EXPECT_FALSE(Stage.Seen->Target());
    bent->Dispose();
    EXPECT_FALSE(inFront->Pass().BlitRT) << "the game must draw to the screen again";
    inFront->Dispose();
}

}  // namespace qd
