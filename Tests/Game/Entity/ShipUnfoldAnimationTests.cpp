/*
 * Tests when a ship's model unfolds and folds: near enemies, under thrust, for a set time after
 * `OpenFor`, and after a delay. `Pass` advances the animation in steps of 0.1 s and returns the
 * names that `Model` recorded, so an empty result means that nothing changed.
 */
#include "Game/Entity/Combat/ShipUnfoldAnimation.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/GfxDisplay3D.h"
#include "Tests/Game/Controllers/Combat/BattleTest.h"

namespace qd {
namespace {

struct Model : GfxDisplay3D {
    void SetTransform(const Vector3&, const Vector3&, const Quaternion&) override {}

    bool HasAnimationTriggers() const override { return true; }

    bool Visible() const override { return IsSeen; }

    void TriggerAnimation(std::string_view name) override { Played += std::string(name) + " "; }

    void SetAnimationSpeed(float value) override { Speed = value; }

    bool IsSeen = true;
    std::string Played;
    float Speed = 1;
};

class ShipUnfoldAnimationTest : public BattleTest {
protected:
    ShipUnfoldAnimationTest() {
        Context::Root().SetItem("objects.HullA.collisionRadius", 50.f);
        comms::BattleState& state = Tell(200, true);
        NewShip(state, PLAYER, 1);
        NewShip(state, PLAYER, 2, {10, 0});
        NewShip(state, FOE, 3, {500, 0});
        Frame(0.01f);
    }

    // The flag is static, and `Pass` leaves it set.
    ~ShipUnfoldAnimationTest() override { TimeManager::TimeFifthSecondPassed = false; }

    std::string Pass(float seconds, float thrust = 0) {  // returns which animations were played
        Shown->Played.clear();
        std::string effects;
        for (float time = 0; time < seconds; time += 0.1f) {
            TimeManager::TimeFifthSecondPassed = true;
            if (const auto begun = Animation.Update(*Shown, *Find(1), thrust, 0.1f); !begun.empty())
                effects += std::string(begun) + " ";
        }
        EXPECT_EQ(effects, Shown->Played);
        return Shown->Played;
    }

    ShipParams::AnimParams Look;
    // The tests change `Look` later and expect an effect, so the animation must keep referring to
    // it, and `Look` has to be declared first.
    ShipUnfoldAnimation Animation{Look};
    const Ref<Model> Shown = New<Model>();
};

}  // namespace

TEST_F(ShipUnfoldAnimationTest, AModelOpensNearEnemiesAndInMotion) {
    EXPECT_EQ(Pass(1), "") << "the model must not open for a friend";
    // The limit lies at 100, twice the collision radius of 50: the model opens at 99 and closes at
    // 101.
    Find(3)->SetPosition({99, 0});
    EXPECT_EQ(Pass(1), "activate ");
    Find(3)->SetPosition({101, 0});
    EXPECT_EQ(Pass(1), "deactivate ");
    EXPECT_EQ(Pass(1, 0.6f), "activate ");
    EXPECT_EQ(Pass(1, 0.4f), "deactivate ");

    Look.SpawnActiveAnimationDuration = 3;
    // An animation of 3 s has to fit into 2 s, hence the speed 3 / 2 = 1.5.
    Animation.OpenFor(2);
    EXPECT_EQ(Pass(1), "activate ");
    EXPECT_EQ(Shown->Speed, 1.5f);
    EXPECT_EQ(Pass(2), "deactivate ");
    EXPECT_EQ(Shown->Speed, 0.5f);

    Look.TriggerByMovement = false;
    EXPECT_EQ(Pass(1, 1), "");
}

TEST_F(ShipUnfoldAnimationTest, AModelOpensOnlyAfterItsDelay) {
    Look.TriggerAnimationActivateDelay = 1;
    EXPECT_EQ(Pass(0.5f, 1), "");
    EXPECT_EQ(Pass(2), "") << "the model must not open if the engines stopped before the delay was over";
    // The 0.5 s from before must be forgotten: added to these 0.8 s they would exceed the delay of
    // 1 s. Only the next pass does so, with 0.8 + 0.5 = 1.3.
    EXPECT_EQ(Pass(0.8f, 1), "");
    EXPECT_EQ(Pass(0.5f, 1), "activate ");
    Shown->IsSeen = false;
    EXPECT_EQ(Pass(1, 1), "");
    Shown->IsSeen = true;
    EXPECT_EQ(Pass(2, 1), "activate ") << "the model must open again once it is visible again";
}

}  // namespace qd
