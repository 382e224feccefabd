#include "Game/Test/Scenes/FxTest.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(FxTest)
DESCRIBE_RECORD(FxTest::Test)

void FxTest::Run(float dt) {
    if (!Enabled) return Cleanup();
    mShown.resize(Tests.size());
    for (size_t i = 0; i < Tests.size(); ++i) {
        mShown[i].resize(static_cast<size_t>(std::max(Tests[i].Count, 0)));
        for (Shown& shown : mShown[i]) Keep(Tests[i], shown, dt);
    }
}

void FxTest::Keep(const Test& test, Shown& shown, float dt) const {
    Random& random = Random::Shared();
    const Vector2 from = GetPosition() + test.Offset;
    const bool isNew = !shown.Fx;
    if (isNew)
        shown.Fx = FxManager::Inst().CreateFxObject(
            test.FxObjectName, from, FxObject::DeathTypeHit | FxObject::TargetShip);
    FxObject* fx = shown.Fx.Get();
    if (!fx) return;
    if (isNew) fx->SetLiveTime(test.LifeTime + random.Range(0.f, test.LifeTimeRange));
    fx->Intensity = test.Intensity;
    shown.UntilAim -= dt;
    if (!isNew && (test.RetargetTime <= 0 || shown.UntilAim > 0)) return;
    static constexpr Vector2 WAYS[] = {{0, 0}, {-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    const float angle = random.Range(0.f, 2 * std::numbers::pi_v<float>);
    const float radius = std::max(test.TargetRadius + random.Range(0.f, test.TargetRadiusRange), 0.01f);
    const Vector2 way = test.Direction == DirectionType::Random ? Vector2(std::cos(angle), std::sin(angle))
                                                                : WAYS[static_cast<size_t>(test.Direction)];
    fx->SetTarget(from + way * radius);
    if (isNew) fx->InitPath(from + way * radius);
    shown.UntilAim = test.RetargetTime;
}

FXTestComponent::Loaded FxTest::HasLoaded() {
    const auto isSet = [](const Shown& shown) { return shown.Fx.IsSet(); };
    return std::ranges::all_of(mShown, [&](const auto& shown) { return std::ranges::all_of(shown, isSet); })
        ? Loaded::YES
        : Loaded::NEVER;
}

void FxTest::Cleanup() {
    for (std::vector<Shown>& of : mShown)
        for (Shown& shown : of) shown.Fx.End();
    mShown.clear();
}

}  // namespace qd
