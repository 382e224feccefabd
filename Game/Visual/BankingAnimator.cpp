/*
 * Flies effects along curved paths, one after another. StartNewInstances only raises the number
 * still to start. Update, called with the current ends of the way, starts at most one effect a
 * frame, moves those in flight and drops those that have arrived.
 */
#include "Game/Visual/BankingAnimator.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

void BankingAnimator::Dispose() {
    for (Instance& instance : mInstances) instance.Fx.End();
    mInstances.clear();
    Disposable::Dispose();
}

void BankingAnimator::StartNewInstances(int count) {
    // Adds to effects still waiting. The next one starts without the rest of the pause.
    mInstancesToCreate += count;
    mTimeToNextInstance = 0;
}

void BankingAnimator::AddInstance(const Vector2& from, const Vector2& to) {
    constexpr float ASIDE = 0.3f, TANGENT = 100;
    Instance& instance = mInstances.emplace_back(FxManager::Inst().CreateFxObject(mEffect, from));
    instance.Path.SetStartTangent(0, -TANGENT);
    instance.Path.SetEndTangent(0, -TANGENT);
    // The path bends sideways by 0.3 of the horizontal distance: from x 0 to 100, its middle point
    // is at 80, not 50.
    for (const Vector2& point : {from, (from + to) * 0.5f + Vector2((to.x - from.x) * ASIDE, 0), to})
        instance.Path.AddPoint(point);
    // The lower bound avoids a division by zero if both ends coincide.
    instance.Speed = mSpeed / std::max(instance.Path.GetLength(), 1.0f);
}

void BankingAnimator::Update(const Vector2& from, const Vector2& to) {
    const float dt = TimeManager::GetDtScaled();
    if (mInstancesToCreate > 0 && (mTimeToNextInstance -= dt) < 0) {
        --mInstancesToCreate;
        mTimeToNextInstance = mTimeSpace;
        AddInstance(from, to);
    }
    for (Instance& instance : mInstances) {
        if (FxObject* fx = instance.Fx.Get())
            fx->SetPosition(instance.Path.Evaluate(std::min(instance.Progress, 1.0f)));
        instance.Progress += dt * instance.Speed;
        if (instance.Progress > 1) instance.Fx.End();
    }
    std::erase_if(mInstances, [](const Instance& instance) { return instance.Progress > 1; });
}

}  // namespace qd
