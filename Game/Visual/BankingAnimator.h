#pragma once
#include "Lib/Core/Math/Hermite2d.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// Effects that fly one after another from a building to the counter of its resources. Positions are in the coordinates
// of `UIEffectsPass`.
class BankingAnimator : public Disposable {
public:
    BankingAnimator(std::string_view effect, float timeSpace, float speed)
        : mEffect(effect), mTimeSpace(timeSpace), mSpeed(speed) {}
    void Dispose() override;
    void StartNewInstances(int count);
    void Update(const Vector2& from, const Vector2& to);
private:
    struct Instance {
        FxHandle Fx;
        Hermite2d Path;
        // how far the effect is along the path, and how far it flies in a second; both as shares of the path
        float Progress = 0, Speed = 1;
    };
    void AddInstance(const Vector2& from, const Vector2& to);
    const std::string mEffect;
    // `mTimeSpace` is the time between two effects in seconds. `mSpeed` is in units a second.
    const float mTimeSpace, mSpeed;
    std::vector<Instance> mInstances;
    int mInstancesToCreate = 0;
    float mTimeToNextInstance = 0;
};

}  // namespace qd
