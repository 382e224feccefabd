#include "Game/Visual/Projectiles.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "QDProto/BattleState.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GfxStage.h"

namespace qd {

using comms::ProjectileState;

struct ProjectileTest : testing::Test {
    static std::pair<std::string, std::string> Effect(const std::string& name, std::string_view params) {
        return {"GameAssets/FX/" + name + ".template",
            R"({"components": [{"is": "FxParams", "Params": )" + std::string(params) + "}]}"};
    }

    ProjectileTest()
        : Stage({Effect("bolt", R"({"EventsTime": 9, "Hit": "hit", "Miss": "miss"})"),
              Effect("rocket", R"({"EventsTime": 9, "Curvature": 1, "Hit": "hit", "Miss": "miss"})"),
              Effect("hit", R"({"EventsTime": 9})"), Effect("miss", R"({"EventsTime": 9})"),
              Effect("pyro", R"({"EventsTime": 9})"), Effect("wall", R"({"EventsTime": 9})"),
              {"GameAssets/FX/Params/ObstacleImpactFXData.template",
                  R"({"components": [{"is": "ObstacleImpactParams", "DamageTypeImpactEffects": [{"DamageType": "pyro", "Fx": "pyro"}], "ObstacleImpactEffects": [{"Fx": "wall"}]}]})"}}) {
        Context::Init();
        for (const auto& [type, visual] :
            {std::pair("Gun", "bolt"), {"Launcher", "rocket"}, {"Chain", "rocket, bolt"}, {"Blank", ""}}) {
            Context::Root().SetItem("objects." + std::string(type) + ".visual", visual);
            Context::Root().SetItem("objects." + std::string(type) + ".category", "pyro");
        }
        FxManager::Inst().SetIso(&Iso);
    }

    ~ProjectileTest() override { FxManager::RecreateSingleton(); }

    static ProjectileState Fired(std::string_view type, float time = 1) {
        ProjectileState state;
        state.id = 7u;
        state.projectiletype = type;
        state.startX = 100.0f, state.startY = 100.0f, state.targetX = 900.0f, state.targetY = 500.0f;
        state.timeToTarget = time;
        return state;
    }

    static ProjectileState News(
        float x, float time, ProjectileState::ExplosionState how = ProjectileState::ExplosionState::NONE) {
        ProjectileState state;
        state.id = 7u;
        state.targetX = x, state.targetY = 500.0f;
        state.timeToTarget = time;
        state.state = how;
        return state;
    }

    // Runs all effects to their end. Returns those that remain. All positions must stay finite.
    std::string PlayToTheEnd() {
        std::string names;
        for (int frame = 0; frame < 40; ++frame) {
            FxManager::Inst().Update(0.05f);
            for (const Ref<FxObject>& fx : FxManager::Inst().Objects())
                EXPECT_TRUE(std::isfinite(fx->Pos.x) && std::isfinite(fx->Pos.y)) << frame;
        }
        for (const Ref<FxObject>& fx : FxManager::Inst().Objects()) names += fx->Params()->Name.substr(14) + " ";
        return names;
    }

    World Scene;
    GfxStage Stage;
    const IsoCartXForms Iso{96, 45};
    const Ref<Projectiles> Shots = New<Projectiles>();
    const CapturedLog Log;
};

TEST_F(ProjectileTest, EndsAsTheServerReports) {
    using State = ProjectileState::ExplosionState;
    const auto with = [](ProjectileState state, auto change) { return change(state), state; };

    const struct {
        std::string Name;
        std::vector<ProjectileState> States;
        std::string Left;
    } ROWS[] = {
        {"flies out of range", {Fired("Gun")}, "miss "},
        {"hits", {Fired("Gun"), News(900, 0.5f, State::HIT)}, "hit "},
        {"hits at once", {with(Fired("Gun", 0), [](auto& state) { state.state = State::HIT; })}, "hit "},
        {"arrives at once, on a curved way", {Fired("Launcher", 0)}, "miss "},
        {"turns", {Fired("Launcher"), with(News(-900, 1), [](auto& state) { state.newDirection = true; })}, "miss "},
        {"has its target behind it", {Fired("Launcher", 8), News(-900, 9)}, "miss "},
        {"hits an obstacle",
            {with(Fired("Gun"),
                [](auto& state) {
                    state.state = State::HIT_OBSTACLE, state.collisionNormalX = 0.0f, state.collisionNormalY = 1.0f;
                })},
            "pyro wall "},
        {"hits an obstacle without a normal",
            {with(Fired("Gun"), [](auto& state) { state.state = State::HIT_OBSTACLE; })}, "pyro "},
        {"goes through its target", {Fired("Gun"), News(900, 0.5f, State::PIERCING_HIT)}, "miss "},
        {"has no effects", {Fired("Blank")}, ""},
        {"has an unknown type", {Fired("Lost")}, ""},
        {"was never fired", {News(1, 1)}, ""},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        const auto shots = New<Projectiles>();
        for (const ProjectileState& state : row.States) {
            shots->processProjectileState(state, ShooterSide::ENEMY);
            FxManager::Inst().Update(0.1f);
        }
        EXPECT_EQ(PlayToTheEnd(), row.Left);
        EXPECT_FALSE(shots->Find(7));
        for (const Ref<FxObject>& fx : FxManager::Inst().Objects()) fx->Flags |= FxObject::Dead;
        FxManager::Inst().Update(0);
    }
    EXPECT_EQ(Log.Reports(), "");
}

TEST_F(ProjectileTest, AppearsAtItsCurrentPosition) {
    ProjectileState state = Fired("Chain");
    state.progress = 0.5f;
    state.startZ = 100.0f;
    state.chain = 5u;  // larger than the number of targets, so the last one is used
    Shots->processProjectileState(state, ShooterSide::OWN);
    const FxObject* shot = Shots->Find(7).Get();
    ASSERT_TRUE(shot);
    EXPECT_EQ(shot->Params()->Name, "GameAssets/FX/bolt");
    const Vector2 middle = Iso.serverToIsoCoords({500, 300}) - Vector2(0, 50 * Iso.ViewAngleSin());
    EXPECT_NEAR(distance(shot->Pos, middle), 0, 0.01f);
    state.id = 0u;
    Shots->processProjectileState(state, ShooterSide::OWN);
    EXPECT_EQ(FxManager::Inst().GetNumObjects(), 1u) << "a state with the id 0 must not create a projectile";
}

}  // namespace qd
