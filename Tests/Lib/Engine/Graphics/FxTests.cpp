// Tests effects from their records to the quads that are drawn.
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Platform/Base/Random.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/FxStage.h"

namespace qd {
namespace {

struct Effects : testing::Test {
    const CapturedLog Log;
};

struct TrailCorner {
    Vector3 Position;
    Vector2 Written;
    Vector4 Look;
    static constexpr VertexPart PARTS[] = {
        {VertexChannel::POSITION, 3}, {VertexChannel::UV, 2}, {VertexChannel::TANGENT, 4}};
};

}  // namespace

// For each row, the number of sprites after each frame. A frame takes a quarter of a second.
TEST_F(Effects, EventsHappenAtTheirTime) {
    const auto jump = [](float at, float to) {
        return FillPlaceholders(
            R"({"Type": "TimeAdjust", "Time": {0}, "TimeAdjustData": {"NewTimeStart": {1}, "NewTimeEnd": {1}}})", at,
            to);
    };
    const auto sprite = [](std::string_view at) { return std::string(SPRITE) + std::string(at) + "}"; };

    const struct {
        std::string Name, Events;
        std::vector<size_t> Sprites;
    } ROWS[] = {
        // clang-format off
        {"at once", sprite("0"), {1, 1, 1}},
        {"at the end of a frame: in the next", sprite("0.25"), {0, 1, 1}},
        {"in any order", sprite("0.3") + "," + sprite("0.1"), {1, 2, 2}},
        {"a jump back starts it all again", sprite("0.1") + "," + jump(0.3f, 0), {1, 1, 2, 2, 3}},
        {"a jump ahead leaves out what is between", jump(0.1f, 0.5f) + "," + sprite("0.3") + "," + sprite("0.6"), {0, 1, 1}},
        {"only where less is drawn", sprite(R"(0, "Quality": "LowOnly")"), {0, 0}},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        const FxStage stage(EffectTexts{{"a", R"({"EventsTime": 50, "Events": [)" + row.Events + "]}"}});
        const FxObject& fx = stage.Make("a");
        for (size_t expected : row.Sprites) {
            stage.Frame(0.25f);
            EXPECT_EQ(fx.Sprites.size(), expected);
        }
    }
    EXPECT_EQ(Log.Reports(), "");
}

// For each row, what is drawn for one sprite: its frame (0 to 4 in the texture), half of its width, and its opacity.
TEST_F(Effects, SpritesFollowTheirKeyframes) {
    const struct {
        std::string Name, Data;
        float Age;
        float Frame, Half;
        int Alpha;
        std::function<void(FxObject&)> Change;
    } ROWS[] = {
        {"blends", R"("Keyframes": [{"Size": [10, 10]}, {"Time": 1, "Size": [20, 20], "Color": "#FFFFFF00"}])", 0.5f, 2,
            15, 127, nullptr},
        {"stays as at the end",
            R"("LifeTime": 9, "AnimType": "OnceStay", "Keyframes": [{"Size": [10, 10]}, {"Time": 1, "Size": [20, 20]}])",
            5, 4, 20, 255, nullptr},
        {"there and back",
            R"("LifeTime": 9, "AnimType": "OnceStay", "KeyframeWrap": "PingPong", "Keyframes": [{"Size": [10, 10]}, {"Time": 1, "Size": [20, 20]}])",
            1.75f, 3, 12.5f, 255, nullptr},
        {"frames in a loop", R"("LifeTime": 9, "AnimType": "Loop", "AnimSpeed": 2, "Keyframes": [{"Size": [10, 10]}])",
            1.75f, 2, 10, 255, nullptr},
        {"as old as its owner says",
            R"("LifeTime": 9, "AnimType": "Loop", "Keyframes": [{"Size": [10, 10]}, {"Time": 4, "Size": [50, 50]}])", 7,
            3, 20, 255,
            [](FxObject& fx) {
                fx.SequencerTime = 1, fx.Flags |= FxObject::SpriteUseObjectTime | FxObject::UserSequencerTime;
            }},
        {"as at the beginning if its owner's time is wrong", R"("AnimType": "Loop", "Keyframes": [{"Size": [10, 10]}])",
            0.5f, 2, 10, 255,
            [](FxObject& fx) {
                fx.SequencerTime = std::numeric_limits<float>::quiet_NaN();
                fx.Flags |= FxObject::SpriteUseObjectTime | FxObject::UserSequencerTime;
            }},
        {"larger and clearer", R"("Keyframes": [{"Size": [10, 10], "Color": "#FFFFFFC8"}])", 0.5f, 2, 30, 255,
            [](FxObject& fx) { fx.Intensity = 3, fx.AlphaMultiplier = 2; }},
        {"faded by its owner", R"("Keyframes": [{"Size": [10, 10]}])", 0.5f, 2, 10, 40,
            [](FxObject& fx) { fx.Sprites[0].ShouldOverrideAlpha = true, fx.Sprites[0].AlphaOverride = 40; }},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        const FxStage stage(EffectTexts{{"a",
            R"({"EventsTime": 50, "Events": [{"Type": "Sprite", "Url": "fire", "SpriteData": {"ViewportName": "add", )"
                + row.Data + "}}]}"}});
        FxObject& fx = stage.Make("a");
        stage.Frame(0);
        stage.Frame(0.001f);
        if (row.Change) row.Change(fx);
        stage.Frame(row.Age - 0.001f);
        const std::vector<SpriteVertex> corners = stage.Drawn();
        ASSERT_EQ(corners.size(), 4u);
        EXPECT_NEAR(corners[0].Uv.x * 5, row.Frame, 0.001f);
        EXPECT_NEAR(corners[1].Position.x, row.Half, 0.05f);
        EXPECT_NEAR(corners[0].Tint.a, row.Alpha, 1);
    }
}

TEST_F(Effects, SpritesPointInTheDirectionOfFlight) {
    const FxStage stage(EffectTexts{{"a",
        R"({"EventsTime": 50, "Events": [{"Type": "Sprite", "Url": "glow", "Offset": [3, 20], "SpriteData": {"ViewportName": "add", "ViewportName1": "ships_add", "LifeTime": 9, "Keyframes": [{"Size": [1, 5]}]}}]})"}});
    FxObject& fx = stage.Make("a", FxObject::UseViewport1);
    fx.Dir = {10, 0};
    stage.Frame(1);
    const std::vector<SpriteVertex> corners = stage.Drawn("ships_add");
    ASSERT_EQ(corners.size(), 4u);
    const Vector3 center = (corners[0].Position + corners[3].Position) * 0.5f;
    EXPECT_NEAR(center.x, 10 + 20, 0.01f) << "ahead is where it flies";
    EXPECT_NEAR(center.y, 3, 0.01f) << "and beside it the right-hand side, y going down";
    EXPECT_NEAR(corners[0].Position.x - corners[2].Position.x, 10, 0.01f) << "the picture's top points ahead";
    EXPECT_TRUE(stage.Drawn().empty());
}

// For each set of flags, what remains after an effect has ended.
TEST_F(Effects, HitAndMissEffectsFollowAnEndedEffect) {
    const std::string plain = R"({"EventsTime": 9})", shot = R"({"EventsTime": 0.1, "Hit": "hit", "Miss": "miss"})";

    const struct {
        std::string Name;
        int Flags;
        std::string Next;
        int NextFlags;
    } ROWS[] = {{"nothing", 0, "", 0}, {"a hit", FxObject::DeathTypeHit, "hit", 0},
        {"a miss", FxObject::DeathTypeDistance, "miss", 0},
        {"on a ship with shields", FxObject::DeathTypeHit | FxObject::TargetShip | FxObject::TargetShielded, "hit",
            FxObject::UseViewport1 | FxObject::TargetShielded},
        {"an obstacle", FxObject::DeathTypeObstacle, "impact", 0}};

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        const FxStage stage(EffectTexts{{"shot", shot}, {"hit", plain}, {"miss", plain}, {"impact", plain}});
        FxObject& fx = stage.Make("shot", row.Flags);
        fx.ProjectileWeaponImpactFx = "impact";
        fx.ModAoESize = 40;
        const FxHandle handle(fx);
        FxObject* next = nullptr;
        for (int frame = 0; frame < 3; ++frame) stage.Frame(0.1f);
        EXPECT_FALSE(handle) << "it has ended";
        if (FxManager::Inst().GetNumObjects()) next = FxManager::Inst().Objects()[0].Get();
        EXPECT_EQ(next ? next->Params()->Name : "", row.Next.empty() ? "" : "GameAssets/FX/" + row.Next);
        if (!next) continue;
        EXPECT_EQ(next->Flags & (FxObject::UseViewport1 | FxObject::TargetShielded), row.NextFlags);
        EXPECT_FLOAT_EQ(next->Intensity, row.Next == "impact" ? 1 : 2);
    }
}

TEST_F(Effects, ChildrenEndWithTheirParents) {
    const auto child = [](std::string_view name) {
        return FillPlaceholders(
            R"({"EventsTime": 50, "Events": [{"Type": "FxObject", "FxObjectData": {"FxObjectName": "{0}", "LifeTime": 50}}]})",
            name);
    };
    const FxStage stage(EffectTexts{{"parent", child("child")}, {"child", R"({"EventsTime": 50})"},
        {"lasting", R"({"EventsTime": 50, "ShowWhenParentDead": true})"}, {"parent2", child("lasting")},
        {"endless", child("endless")}});
    FxHandle parent(stage.Make("parent")), parent2(stage.Make("parent2"));
    stage.Frame(0.1f);
    parent.Get()->SetPosition({30, 40});
    stage.Frame(0.1f);
    EXPECT_EQ(std::ranges::count(
                  FxManager::Inst().Objects(), Vector2(30, 40), [](const Ref<FxObject>& fx) { return fx->Pos; }),
        2);
    parent.End();
    parent2.End();
    for (int frame = 0; frame < 3; ++frame) stage.Frame(0.1f);
    EXPECT_EQ(FxManager::Inst().GetNumObjects(), 1u) << "the one that outlives its parent";
    stage.Make("endless");
    stage.Frame(0.1f);
    EXPECT_EQ(FxManager::Inst().GetNumObjects(), 1 + 9u) << "effects that make themselves stop";
}

// If there are many effects, their sprites become smaller, and their light isn't added to the picture. Important
// effects stay as they are.
TEST_F(Effects, UnimportantOnesAreReducedWhenThereAreMany) {
    const std::string sprite =
        R"({"EventsTime": 50, "Events": [{"Type": "Sprite", "Url": "glow", "SpriteData": {"ViewportName": "add", "LifeTime": 9, "SizeInCrowd": 0.5, "Keyframes": [{"Size": [20, 20]}]}}]})";
    const FxStage stage(EffectTexts{{"shot", sprite}, {"crowd", HeavyEffect()},
        {"blast", R"({"EventsTime": 0.1, "Matters": true, "Hit": "shot"})"}});
    const auto widths = [&](std::string_view batch) {
        std::vector<float> found;
        for (const SpriteVertex& corner : stage.Shown(batch))
            // The other effects are drawn elsewhere.
            if (corner.Position.x > 90) found.push_back(std::round(corner.Position.x - 150));
        return found;
    };
    const auto show = [&](std::string_view name, int flags) {
        stage.Make(name, flags).SetPosition({150, 0});
        for (int frame = 0; frame < 3; ++frame) stage.Frame(0.1f);
    };
    show("shot", 0);
    EXPECT_EQ(widths("add # FxSprite atlases/fxsystem.asset"), (std::vector<float>{-20, 20, -20, 20}))
        << "there is room";
    FxManager::Inst().DestroyShortLiveObjects();
    for (int i = 0; i < 150; ++i) stage.Make("crowd");
    for (int frame = 0; frame < 30; ++frame) stage.Frame(0.1f);
    EXPECT_NEAR(FxManager::Inst().CrowdScale(), 0.1f, 0.001f);
    show("shot", 0);
    EXPECT_EQ(widths("add # FxSprite atlases/fxsystem.asset compared"), (std::vector<float>{-11, 11, -11, 11}));
    show("blast", FxObject::DeathTypeHit);
    EXPECT_EQ(widths("add # FxSprite atlases/fxsystem.asset"), (std::vector<float>{-20, 20, -20, 20}))
        << "what follows a blast matters as much";
}

TEST_F(Effects, MissingEffectsAreReportedOnce) {
    const FxStage stage(EffectTexts{});
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(FxManager::Inst().CreateFxObject("fxsystem/lost", {}));
    EXPECT_EQ(std::ranges::count(Log.Reports(), '\n'), 2) << Log.Reports();
}

static constexpr const char* TRAIL =
    R"({"EventsTime": 500, "Events": [{"Type": "Trail", "Url": "glow", "TrailData": {"ViewportName": "add", "Width": 2}}]})";

static const Mesh* Trails() {
    for (const MeshRenderer* renderer : Gfx::Inst().RenderActionsObject().GetAllInSubtree<MeshRenderer>())
        if (renderer->Object().Name() == "add # FxTrail atlases/fxsystem.asset") return renderer->GetMesh().Get();
    return nullptr;
}

TEST_F(Effects, TrailsReuseTheirQuads) {
    const FxStage stage(EffectTexts{{"a", TRAIL}});
    std::vector<FxObject*> flying;
    for (int i = 0; i < 20; ++i) (flying.emplace_back(&stage.Make("a")))->Dir = {static_cast<float>(i), 5};
    const auto quads = [] { return Trails() ? Trails()->VertexCount() / 4 : 0; };
    for (int frame = 0; frame < 200; ++frame) stage.Frame(1 / 30.0f);
    const size_t needed = quads();
    EXPECT_GE(needed, 20u * 7);
    EXPECT_LE(needed, 20u * 14) << "they fly straight";
    for (int frame = 0; frame < 2000; ++frame) stage.Frame(1 / 30.0f);
    EXPECT_EQ(quads(), needed);
    for (FxObject* object : flying) object->Dir = {};
    for (int frame = 0; frame < 200; ++frame) stage.Frame(1 / 30.0f);
    EXPECT_EQ(quads(), needed) << "they stand";
    for (int frame = 0; frame < 20'000; ++frame) {
        for (FxObject* object : flying) object->Dir = {std::sin(static_cast<float>(frame)), 5};
        stage.Frame(0.0001f);
    }
    EXPECT_LE(quads(), 20u * 512) << "they turn in each of ten thousand frames a second";
}

// A squadron starts at its carrier again, so there must be no trail from its last position.
TEST_F(Effects, SquadronsStartWithoutATrail) {
    for (const char* type : {"Boid", "Swarm"}) {
        const std::string gang = FillPlaceholders(
            R"({"EventsTime": 500, "Events": [{"Type": "{0}", "{0}Data": {"Core": {"Count": 3, "FxObjectName": "craft"}}}]})",
            type);
        const FxStage stage(EffectTexts{{"carrier", gang}, {"craft", TRAIL}});
        FxObject& carrier = stage.Make("carrier");
        stage.Frame(0.1f);
        carrier.SetPosition({1000, 0});
        carrier.Gang->InitPositions({1000, 0, 0});
        stage.Frame(0.1f);
        ASSERT_TRUE(Trails());
        const std::span<const TrailCorner> corners = Trails()->Vertices<TrailCorner>();
        ASSERT_FALSE(corners.empty());
        for (size_t quad = 0; quad < corners.size(); quad += 4)
            EXPECT_LT(std::abs(corners[quad].Position.x - corners[quad + 2].Position.x), 100) << type;
    }
}

TEST_F(Effects, SteadyFramesAllocateNothing) {
    const FxStage stage(EffectTexts{{"heavy", HeavyEffect()}});
    for (int i = 0; i < 500; ++i) stage.Make("heavy").Dir = {1, static_cast<float>(i)};
    for (int frame = 0; frame < 5; ++frame) stage.Frame(1 / 30.0f);
    ASSERT_EQ(stage.Drawn().size(), 500u * 40 * 4);
    const size_t before = CountAllocations();
    for (int frame = 0; frame < 20; ++frame) stage.Frame(1 / 30.0f);
    EXPECT_EQ(CountAllocations() - before, 0u);
}

// Starts and ends effects at random, also inside of each other's events.
TEST_F(Effects, RandomEffectsLeakNothing) {
    Random random(11);
    const auto pick = [&](std::initializer_list<std::string_view> list) {
        return std::string(list.begin()[random.Range(0, static_cast<int>(list.size()))]);
    };
    std::map<std::string, std::string> effects;
    for (int i = 0; i < 30; ++i) {
        std::string events;
        for (int n = random.Range(1, 6); n > 0; --n) {
            const std::string time = ToText(random.Range(0.0f, 1.0f));
            events += (events.empty() ? "" : ",")
                + pick({std::string(SPRITE) + time + "}",
                    R"({"Type": "Trail", "Url": "glow", "TrailData": {"ViewportName": "add"}, "Time": )" + time + "}",
                    R"({"Type": "EngineParticleSystem", "Url": "sparks", "EngineParticleSystemData": {"ViewportName": "add"}, "Time": )"
                        + time + "}",
                    R"({"Type": "TimeAdjust", "TimeAdjustData": {"NewTimeStart": 0, "NewTimeEnd": 0.5}, "Time": )"
                        + time + "}",
                    R"({"Type": "CameraShake", "Time": )" + time + "}",
                    R"({"Type": "Light", "LightData": {"Components": [{"Name": "position_object"}]}, "Time": )" + time
                        + "}",
                    R"({"Type": "FxObject", "FxObjectData": {"Count": 2, "Target": ")"
                        + pick({"TargetFollow", "TargetRandom", "TargetParent"}) + R"(", "FxObjectName": "e)"
                        + ToText(random.Range(0, 30)) + R"("}, "Time": )" + time + "}"});
        }
        effects["e" + ToText(i)] = R"({"EventsTime": )" + ToText(random.Range(0.05f, 1.5f))
            + R"(, "Curvature": 1, "Hit": "e0", "Miss": "e1", "Events": [)" + events + "]}";
    }

    struct Meddler : ZelObject {
        void OnShake(float, float) {
            const int what = Chance.Range(0, 40);
            if (what == 0) return FxManager::Inst().Reset();
            if (what < 20 && !Known.empty())
                Known[static_cast<size_t>(Chance.Range(0, static_cast<int>(Known.size())))].End();
            if (what > 30) FxManager::Inst().DestroyShortLiveObjects();
        }

        Random Chance{5};
        std::vector<FxHandle> Known;
    };

    const auto meddler = New<Meddler>();
    {
        FxStage stage(effects);
        const size_t objectsBefore = stage.Action->DebuggingSceneObject().Children().size();
        for (int frame = 0; frame < 1500; ++frame) {
            FxManager::Inst().CameraShakeCallbackFunction.Set<&Meddler::OnShake>(meddler.Get());
            if (FxManager::Inst().GetNumObjects() < 300) {
                const FxHandle made = FxManager::Inst().CreateFxObject("e" + ToText(random.Range(0, 30)),
                    {random.Range(-99.0f, 99.0f), 0},
                    random.Range(0, 2) ? FxObject::DeathTypeHit : FxObject::DeathTypeDistance);
                made.Get()->SetTarget({random.Range(-99.0f, 99.0f), 50});
                made.Get()->InitPath({0, 0});
                meddler->Known.push_back(made);
            }
            stage.Scene.RunFrame();
            stage.Frame(random.Range(0.0f, 0.2f));
            if (frame % 100 == 0) stage.Content.Load();
            for (const Ref<FxObject>& fx : FxManager::Inst().Objects())
                EXPECT_TRUE(std::isfinite(fx->Pos.x + fx->Pos.y + fx->Dir.x));
        }
        FxManager::Inst().Reset();
        stage.Scene.RunFrame();
        EndFrame();
        EXPECT_EQ(FxManager::Inst().GetNumObjects(), 0u);
        EXPECT_EQ(FxManager::Inst().Lighting.LightCount(), 0u);
        EXPECT_LE(stage.Action->DebuggingSceneObject().Children().size(), objectsBefore + 4) << "but for the batches";
        EXPECT_TRUE(std::ranges::none_of(meddler->Known, [](const FxHandle& known) { return bool(known); }));
    }
}

}  // namespace qd
