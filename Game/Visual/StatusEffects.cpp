#include "Game/Visual/StatusEffects.h"
#include "Game/Visual/DotStatusEffect.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

// ---- One effect ----

StatusEffects::FxInstance::FxInstance(
    std::string_view modifier, const Vector2& size, const Vector2& offset, bool hasIntro)
    : mModifier(modifier), mSize(size), mOffset(offset), mHasIntro(hasIntro),
      mStartTime(TimeManager::GetTimeSeconds()) {}

void StatusEffects::FxInstance::SetVisible(bool value) {
    if (std::exchange(mIsVisible, value) != value) OnVisibleChanged();
}

// A new picture moves from the middle of the ship or building to its place in the row, which takes a second. It is
// brighter at first.
void StatusEffects::FxInstance::Update(const Vector2& owner, float depth, int count, int index, float intensityScale) {
    constexpr float GAP = 2, RISE = 70, BRIGHTNESS = 1.6f;
    const float way = mHasIntro ? std::clamp(static_cast<float>(TimeManager::GetTimeSeconds() - mStartTime), 0.0f, 1.0f)
                                : 1;
    const float place = static_cast<float>(index) * (mSize.x + GAP) - mSize.x * static_cast<float>(count) / 2;
    const Vector2 fromOwner(intensityScale * way * place, -mSize.y - RISE * (1 - way));
    Show(owner + fromOwner - mOffset, depth, std::lerp(BRIGHTNESS, 1.0f, way) * intensityScale);
}

namespace {

// The picture of a modifier that the game's settings define. Its animation can show the modifier's strength: the
// stronger the modifier is, the nearer the animation is to its beginning.
class StatusFx : public StatusEffects::FxInstance {
public:
    StatusFx(std::string_view modifier, const FxPlacementStatusParam& placement, const FxHandle& fx)
        : FxInstance(modifier, placement.Dimension, Vector2(placement.Offset), placement.PlayIntro), mFx(fx),
          mHasOwnTime(placement.IsUserSequencerTime) {
        FxObject& object = *mFx.Get();
        mStartIntensity = object.Intensity;
        if (mHasOwnTime) object.Flags |= FxObject::SpriteUseObjectTime | FxObject::UserSequencerTime;
    }

    void UpdateTime(float strength, float animationSeconds) override {
        constexpr float FULL = 0.999f;
        FxObject* object = mHasOwnTime ? mFx.Get() : nullptr;
        if (!object) return;
        const bool isFirst = std::exchange(mIsFirstTime, false);
        if (strength > FULL) object->SequencerTime = 0;
        else if (!isFirst || object->SequencerTime > 0 || object->IsSpritesCreated())
            object->SequencerTime = (1 - strength) * (animationSeconds > 0 ? animationSeconds : object->TotalLiveTime);
    }

    void Clear() override { mFx.End(); }
private:
    void Show(const Vector2& position, float depth, float intensity) override {
        FxObject* object = mFx.Get();
        if (!object) return;
        object->Intensity = mStartIntensity * intensity;
        object->SetPosition(position);
        if (depth != -1) object->PosZ = depth;
        object->SetVisible(IsVisible());
    }

    FxHandle mFx;
    const bool mHasOwnTime;
    bool mIsFirstTime = true;
    float mStartIntensity = 1;
};

}  // namespace

// ---- The row ----

void StatusEffects::Dispose() {
    EffectsDispose();
    mEffects.clear();
    mStatusFxPlacements.clear();
    Disposable::Dispose();
}

void StatusEffects::EffectsDispose() {
    for (const Ref<FxInstance>& effect : mEffects) effect->Clear();
}

void StatusEffects::EffectsUpdate(
    std::string_view modifier, float strength, float animationSeconds, int replacementIndex) {
    if (mStatusFxPlacements.empty()) return;
    if (strength <= 0) {
        std::erase_if(mEffects,
            [&](const Ref<FxInstance>& effect) { return effect->Modifier() == modifier && (effect->Clear(), true); });
        return;
    }
    if (IsActive(modifier)) {
        for (const Ref<FxInstance>& effect : mEffects)
            if (effect->Modifier() == modifier) effect->UpdateTime(strength, animationSeconds);
        return;
    }
    if (modifier.starts_with("DEBUFF_DOT")) return Add(New<DotStatusEffect>(modifier), replacementIndex);
    const bool isKnown = std::ranges::find(mStatusFxPlacements, modifier, &FxPlacementStatusParam::ActionState)
        != mStatusFxPlacements.end();
    // A number or "_MODULE" at the end of a modifier's name stands for its strength. All strengths share one effect,
    // whose name has no such ending.
    constexpr std::string_view MODULE_ENDING = "_MODULE";
    std::string_view kind = modifier;
    if (!isKnown && kind.ends_with(MODULE_ENDING)) kind.remove_suffix(MODULE_ENDING.size());
    else if (!isKnown) kind = kind.substr(0, kind.find_last_not_of("_0123456789") + 1);
    for (const FxPlacementStatusParam& placement : mStatusFxPlacements) {
        if (placement.ActionState != kind) continue;
        const FxHandle fx = FxManager::Inst().CreateFxObject(placement.Fx, Vector2(placement.Offset));
        if (fx) Add(New<StatusFx>(modifier, placement, fx), replacementIndex);
    }
}

void StatusEffects::Add(Ref<FxInstance> effect, int index) {
    effect->SetVisible(mIsVisible);
    const size_t place = index < 0 ? mEffects.size() : std::min(static_cast<size_t>(index), mEffects.size());
    mEffects.insert(mEffects.begin() + static_cast<ptrdiff_t>(place), std::move(effect));
}

int StatusEffects::Count() const {
    return static_cast<int>(
        std::ranges::count_if(mEffects, [](const Ref<FxInstance>& effect) { return effect->IsActive(); }));
}

void StatusEffects::RenderFX(const Vector2& position, float depth, float intensityScale) {
    const int count = Count();
    int index = 0;
    for (const Ref<FxInstance>& effect : mEffects) {
        effect->Update(position, depth, count, index, intensityScale);
        index += effect->IsActive();
    }
}

void StatusEffects::SetVisible(bool value) {
    if (std::exchange(mIsVisible, value) == value) return;
    for (const Ref<FxInstance>& effect : mEffects) effect->SetVisible(value);
}

int StatusEffects::GetEffectsIndex(std::string_view modifier) const {
    const auto found = std::ranges::find_if(
        mEffects, [&](const Ref<FxInstance>& effect) { return effect->Modifier() == modifier; });
    return found == mEffects.end() ? -1 : static_cast<int>(found - mEffects.begin());
}

void StatusEffects::ProcessCommand(std::string_view modifier, const std::vector<std::string>& command) {
    if (const int index = GetEffectsIndex(modifier); index >= 0)
        mEffects[static_cast<size_t>(index)]->ProcessCommand(command);
}

}  // namespace qd
