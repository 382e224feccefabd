#pragma once
#include "Game/Test/Scenes/FXTestComponent.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"

namespace qd {

// Keeps many effects alive for as long as it is shown, to see how much time they take and how they look together.
class FxTest : public FXTestComponent {
public:
    enum class DirectionType { Random, Left, Right, Up, Down };
    struct Test {
        DESCRIBED_RECORD(Test)
        FIELD(std::string, FxObjectName);
        FIELD(int, Count) = 0;
        FIELD(float, LifeTime) = 5;  // seconds; up to `LifeTimeRange` more are added at random
        FIELD(float, LifeTimeRange) = 3;
        FIELD(float, RetargetTime) = 0;  // seconds until the effect gets a new target; 0: it keeps the first
        FIELD(DirectionType, Direction) = DirectionType::Random;
        FIELD(float, TargetRadius) = 1000;  // how far it aims; up to `TargetRadiusRange` more is added at random
        FIELD(float, TargetRadiusRange) = 500;
        FIELD(Vector2, Offset) = Vector2(0);  // the distance from the component's place
        FIELD(float, Intensity) = 1;
        DESCRIBED_END
    };
    DESCRIBED(FxTest, FXTestComponent)
    FIELD(bool, Enabled) = true;
    FIELD(std::vector<Test>, Tests);
    DESCRIBED_END
public:
    void Run(float dt) override;
protected:
    void BeginLoading() override { Run(0); }
    Loaded HasLoaded() override;
    void Cleanup() override;
private:
    struct Shown {
        FxHandle Fx;
        float UntilAim = 0;
    };
    void Keep(const Test& test, Shown& shown, float dt) const;
    std::vector<std::vector<Shown>> mShown;  // a list for each test
};

}  // namespace qd
