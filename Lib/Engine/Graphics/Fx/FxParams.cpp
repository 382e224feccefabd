/*
 * Prepares effect parameters after loading and looks up effects for impacts. `FxParams::OnInit`
 * takes over the resource name and lets `Init` turn the separate switches into flags and order the
 * events by time. For flocks, one action can be blended from two others, and its orbit radius
 * changes while it is active. The impact functions share one search, which compares a name with
 * the names of enum values.
 */
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/Fx/FxObject.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(FxObjectKeyframeParams)
DESCRIBE_RECORD(FxObjectEventSpriteParams)
DESCRIBE_RECORD(FxObjectEventFxObjectParams)
DESCRIBE_RECORD(FxObjectEventTrailParams)
DESCRIBE_RECORD(FxObjectEventCameraShakeParams)
DESCRIBE_RECORD(FxObjectEventTimeAdjustParams)
DESCRIBE_RECORD(FxEngineParticleSystemParams)
DESCRIBE_RECORD(GangCore)
DESCRIBE_RECORD(GangProjectile)
DESCRIBE_RECORD(FxObjectEventSwarmParams)
DESCRIBE_RECORD(FxObjectEventBoidActionParams)
DESCRIBE_RECORD(FxObjectEventBoidParams)
DESCRIBE_RECORD(FxObjectEventParams)
DESCRIBE_RECORD(FxObjectDescrParams)
DESCRIBE(FxParams)
DESCRIBE(FxListParams)
DESCRIBE_RECORD(FxPlacementStatusParam)
DESCRIBE_RECORD(ObstacleImpactParams::FxPlacementDamgeTypeParam)
DESCRIBE_RECORD(ObstacleImpactParams::FxPlacementImpactParam)
DESCRIBE(ObstacleImpactParams)

// ---- Flocks ----

void FxObjectEventBoidActionParams::Update(float dt) {
    ActiveTime += dt;
    // Computed from the start value each time, not summed up. With `OrbitRadius` 10, a velocity of
    // -2 and a minimum of 4, the radius is 6 after 2 seconds and stays at 4 from 3 seconds on.
    OrbitRadiusAnimated = std::max(OrbitRadiusMin, OrbitRadius + ActiveTime * OrbitRadiusVelocity);
}

void FxObjectEventBoidActionParams::Lerp(
    const FxObjectEventBoidActionParams& a, const FxObjectEventBoidActionParams& b, float part) {
    using Self = FxObjectEventBoidActionParams;
    // Only the values in this list are blended. `ActiveTime` and `OrbitRadiusAnimated` keep their
    // state, so a blend doesn't restart the orbit's animation.
    static constexpr float Self::* VALUES[] = {&Self::FxIntensity, &Self::MaxVelocity, &Self::FollowFactor,
        &Self::SeparationFactor, &Self::SeparationRadius, &Self::AlignmentFactor, &Self::AlignmentRadius,
        &Self::OrbitFormationFactor, &Self::OrbitRadius, &Self::OrbitSpread, &Self::OrbitRadiusVelocity,
        &Self::OrbitRadiusMin};
    part = std::clamp(part, 0.0f, 1.0f);
    const auto hasOrbit = [](const Self& action) { return action.OrbitFormationFactor > 0.0001f ? 1.0f : 0.0f; };
    // Comes first, since `this` may be the same object as `a` or `b`.
    OrbitFormationLerpFactor = std::lerp(hasOrbit(a), hasOrbit(b), part);
    for (float Self::* value : VALUES) this->*value = a.*value + part * (b.*value - a.*value);
    // Squared after the blend, as blending the squares gives something else: halfway between 2 and
    // 4, the square is 9, not 10.
    SeparationRadiusSquared = SeparationRadius * SeparationRadius;
    AlignmentRadiusSquared = AlignmentRadius * AlignmentRadius;
}

// ---- An effect ----

void FxObjectDescrParams::Init() {
    if (LensFlare) Flags |= FxObject::LensFlare;
    if (Matters) Flags |= FxObject::Matters;
    // Unlike the two flags above, which are only added, this one is also cleared, so the switch
    // overrides what `Flags` contained.
    Flags = ShowWhenParentDead ? Flags | FxObject::ShowWhenParentDead : Flags & ~FxObject::ShowWhenParentDead;
    // Events with equal times keep their order from the data.
    std::ranges::stable_sort(Events, {}, &FxObjectEventParams::Time);
}

void FxParams::OnInit() {
    Params.Name = ResourceName;
    Params.Init();
}

// ---- Impacts ----

template <class E> static std::string_view FindImpact(
    const auto& entries, E std::remove_cvref_t<decltype(entries[0])>::* kind, std::string_view name) {
    // An empty name matches nothing. If several entries match, the first one counts. The result
    // points into the entry's own string, so it is valid only while the list stays unchanged.
    const auto found = std::ranges::find_if(
        entries, [&](const auto& entry) { return !name.empty() && EnumName(entry.*kind) == name; });
    return found == entries.end() ? std::string_view() : std::string_view(found->Fx);
}

std::string_view ObstacleImpactParams::GetImpactFXFromDamageTypeName(std::string_view name) const {
    const std::string_view effect = FindImpact(DamageTypeImpactEffects, &FxPlacementDamgeTypeParam::DamageType, name);
    if (effect.empty())
        log.Remote("ERROR.ObstacleImpactParams.GetImpactFXFromDamageTypeName",
            "Unable to find impact effect for supplied damage type ", name);
    return effect;
}

// An item without a category leads to an empty name, and so to the logged error and an empty
// result.
std::string_view ObstacleImpactParams::GetImpactFXFromItemContext(const Context& item) const {
    return GetImpactFXFromDamageTypeName(item.GetValueOrElse("category", ""));
}

std::string_view ObstacleImpactParams::GetImpactFXFromObstacleType(std::string_view name) const {
    const std::string_view effect = FindImpact(ObstacleImpactEffects, &FxPlacementImpactParam::ImpactTarget, name);
    if (effect.empty())
        log.Remote("ERROR.ObstacleImpactParams.GetImpactFXFromObstacleType",
            "Unable to find impact effect for supplied obstacle type ", name);
    return effect;
}

}  // namespace qd
