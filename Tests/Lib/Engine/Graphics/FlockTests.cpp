#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Platform/Base/Random.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GfxStage.h"

namespace qd {
namespace {

using EventType = FxObjectEventParams::EventType;

struct FlockTest : testing::Test {
    FlockTest() {
        Random::Shared().SetSeed(3);
        for (GangCore* core : {&Event.SwarmData.Core, &Event.BoidData.Core}) {
            core->Count = 4;
            core->SpawnRadius = 50;
            core->FxObjectName = "drone";
        }
        for (GangProjectile* projectile : {&Event.SwarmData.Projectile, &Event.BoidData.Projectile})
            projectile->FxProjectileName = "shot";
        Event.BoidData.Move = {.FxIntensity = 1,
            .MaxVelocity = 100,
            .FollowFactor = 1,
            .SeparationFactor = 0.5f,
            .SeparationRadius = 20,
            .AlignmentFactor = 0.1f,
            .AlignmentRadius = 40};
        Event.BoidData.Attack = Event.BoidData.Idle = Event.BoidData.Move;
        Event.BoidData.Idle.OrbitFormationFactor = 0.2f;
        Event.BoidData.Idle.OrbitRadius = 60;
    }

    ~FlockTest() override { FxManager::Inst().Reset(); }

    static std::vector<std::pair<std::string, std::string>> Files() {
        auto files = TestAtlasFiles();
        for (std::string_view name : {"carrier", "drone", "shot"})
            files.emplace_back("GameAssets/FX/" + std::string(name) + ".template",
                R"({"components": [{"is": "FxParams", "Params": {"EventsTime": 100000}}]})");
        return files;
    }

    FxObject& Carrier() {
        if (!mCarrier) mCarrier = FxManager::Inst().CreateFxObject("carrier", {100, 0});
        return *mCarrier.Get();
    }

    Ref<FxGang> Make(EventType type) {
        Event.Type = type;
        return FxGang::Make(Event, Carrier());
    }

    static int CountAlive(const FxGang& gang) {
        return static_cast<int>(std::ranges::count_if(gang.Members(), &FxGang::Member::IsAlive));
    }

    CapturedLog Log;
    World Scene;
    GfxStage Stage{Files()};
    FxObjectEventParams Event;
private:
    FxHandle mCarrier;
};

}  // namespace

TEST_F(FlockTest, SwarmsCircleAndLand) {
    Event.SwarmData.ParentOffsetRadius = 100;
    const Ref<FxGang> gang = Make(EventType::Swarm);
    ASSERT_EQ(CountAlive(*gang), 4) << Log.Lines();
    Carrier().Dir = {30, 0};
    gang->CurrentSimulationType = FxGang::SimulationType::Follow;
    gang->Update(0.5f);
    int beside = 0;
    for (const FxGang::Member& member : gang->Members()) {
        EXPECT_LT(distance(member.Position, Vector3(100, 0, 0)), 90);
        beside += std::abs(member.Position.z) > 1;
        EXPECT_EQ(member.Fx.Get()->Pos, Vector2(member.Position));
    }
    EXPECT_GE(beside, 2) << "the ring stands across the way";

    gang->InitPositions({0, 0, 0});
    gang->SetCurrentTargetType(FxGang::TargetType::Parent);
    gang->CurrentSimulationType = FxGang::SimulationType::StopAtTarget;
    for (int i = 0; i < 200 && CountAlive(*gang); ++i) gang->Update(0.05f);
    for (const FxGang::Member& member : gang->Members()) {
        EXPECT_FALSE(member.IsAlive());
        EXPECT_EQ(member.Position, Vector3(100, 0, 0));
        EXPECT_EQ(member.Fx.Get()->Intensity, 0);
    }
}

TEST_F(FlockTest, BoidsAppearAtTheirPositionAndFlyHome) {
    const Ref<FxGang> gang = Make(EventType::Boid);
    gang->Update(0.1f);
    EXPECT_EQ(CountAlive(*gang), 0);
    gang->InitPositions({140, 0, 0});
    for (const FxGang::Member& member : gang->Members()) EXPECT_LE(distance(member.Position, Vector3(140, 0, 0)), 50);
    EXPECT_EQ(CountAlive(*gang), 4);
    gang->Update(0.0005f);
    EXPECT_LT(distance(gang->AverageCenter().value(), Vector2(140, 0)), 50);
    gang->ForceStraightToHull = true;
    for (int i = 0; i < 100 && gang->ForceStraightToHull; ++i) gang->Update(1.0f / 30);
    EXPECT_FALSE(gang->ForceStraightToHull);
    EXPECT_LT(CountAlive(*gang), 4);
}

TEST_F(FlockTest, MembersShootByTheirParameters) {
    const struct {
        const char* Name;
        float Frequency, Speed, Way;
        int Shots;
    } ROWS[] = {{"each frame", 1000, 100, 200, 4}, {"never", 0, 100, 200, 0}, {"too far", 1000, 10, 60, 0},
        {"without a speed", 1000, 0, 60, 0}, {"without a speed, there", 1000, 0, 0, 0}};

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Event.SwarmData.Projectile.FxProjectileFrequency = row.Frequency;
        Event.SwarmData.Projectile.FxProjectileSpeed = row.Speed;
        Event.SwarmData.Projectile.TargetRadius = 0;
        const Ref<FxGang> gang = Make(EventType::Swarm);
        for (FxGang::Member& member : gang->Members()) member.Target = member.Position + Vector3(row.Way, 0, 0);
        const size_t before = FxManager::Inst().GetNumObjects();
        const FxHandle last = gang->FireProjectiles({100 + row.Way, 0}, FxObject::TargetShip, 0.1f);
        EXPECT_EQ(FxManager::Inst().GetNumObjects() - before, static_cast<size_t>(row.Shots));
        if (const FxObject* shot = last.Get()) {
            EXPECT_FLOAT_EQ(shot->TimeToLive, row.Way / row.Speed);
            EXPECT_NEAR(shot->Dir.x, row.Speed, 0.01f);
            EXPECT_TRUE(shot->Flags & FxObject::DeathTypeHit);
        }
        gang->Dispose();
    }
}

TEST_F(FlockTest, SteadyFramesAllocateNothing) {
    for (EventType type : {EventType::Swarm, EventType::Boid}) {
        const Ref<FxGang> gang = Make(type);
        gang->InitPositions({100, 0, 0});
        size_t before = 0;
        for (int frame = 0; frame < 40; ++frame) {
            if (frame == 20) before = CountAllocations();
            gang->Update(0.03f);
        }
        EXPECT_EQ(CountAllocations(), before);
        gang->Dispose();
    }
}

// Gives a flock random orders at any frame rate. All positions must stay finite, and nothing may remain in the end.
TEST_F(FlockTest, PositionsStayFiniteAndNothingLeaks) {
    const size_t before = FxManager::Inst().GetNumObjects() + 1;
    Random random(8);
    for (int round = 0; round < 20; ++round) {
        const Ref<FxGang> gang = Make(round % 2 ? EventType::Swarm : EventType::Boid);
        for (int frame = 0; frame < 100; ++frame) {
            const Vector2 place = random.InsideUnitCircle<Vector2>() * 900.0f;
            if (random.Range(0, 9) == 0) gang->InitPositions({place, 5});
            if (random.Range(0, 9) == 0)
                gang->SetCurrentTargetType(static_cast<FxGang::TargetType>(random.Range(0, 3)));
            if (random.Range(0, 9) == 0)
                gang->SetCurrentActionType(static_cast<FxGang::ActionType>(random.Range(0, 3)));
            if (random.Range(0, 9) == 0)
                gang->CurrentSimulationType = static_cast<FxGang::SimulationType>(random.Range(0, 3));
            if (random.Range(0, 20) == 0) gang->ForceStraightToHull = true;
            if (random.Range(0, 5) == 0) Carrier().Pos = Carrier().Dir = frame % 3 ? place : Vector2(0);
            gang->Update(random.Range(0.f, 0.3f));
            for (const FxGang::Member& member : gang->Members())
                ASSERT_LT(length(member.Position), 1e5f) << "in frame " << frame;
        }
        gang->Dispose();
        FxManager::Inst().Update(0.01f);
        EXPECT_EQ(FxManager::Inst().GetNumObjects(), before);
    }
}

}  // namespace qd
