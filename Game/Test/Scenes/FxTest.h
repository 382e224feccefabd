#pragma once
#include "Game/Test/Scenes/FXTestComponent.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"

namespace qd {

// Shows many effects at the same time, and replaces those that end. This shows how much time they take to draw.
class FxTest : public FXTestComponent {
public:
    enum class DirectionType { Random, Left, Right, Up, Down };
    struct Test {
        DESCRIBED_RECORD(Test)
        FIELD(std::string, FxObjectName);
        FIELD(int, Count) = 0;
        FIELD(float, LifeTime) = 5;  // in seconds; a random time of up to `LifeTimeRange` is added
        FIELD(float, LifeTimeRange) = 3;
        // seconds after which the effect gets a new target; 0: it keeps the first one
        FIELD(float, RetargetTime) = 0;
        FIELD(DirectionType, Direction) = DirectionType::Random;
        // the distance of the target; a random distance of up to `TargetRadiusRange` is added
        FIELD(float, TargetRadius) = 1000;
        FIELD(float, TargetRadiusRange) = 500;
        FIELD(Vector2, Offset) = Vector2(0);  // relative to the component's position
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
    std::vector<std::vector<Shown>> mShown;
};

}  // namespace qd
