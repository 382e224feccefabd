#include "Lib/Engine/Graphics/Fx/FxLighting.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Platform/Graphics/Material.h"
#include <numbers>

namespace qd {

// ---- FxLight ----

FxLight::FxLight(Ref<const FxLightParams> params, WeakRef<IFxLightObject> owner)
    : mParams(std::move(params)), mOwner(std::move(owner)) {
    for (const FxLightComponentParams& component : mParams->Components) Start(component);
    mFirstIntensity = mIntensity;
}

void FxLight::Start(const FxLightComponentParams& component) {
    switch (component.Name) {
        case FxLightComponent::basic_initializer:
            mRadius = component.radius;
            mIntensity = component.intensity;
            mRange = component.range;
            mColor = GammaToLinear(component.color);
            break;
        case FxLightComponent::position_object_initializer:
        case FxLightComponent::position_object: FollowOwner(component.use_position2); break;
        default: break;
    }
}

void FxLight::FollowOwner(bool both) {
    if (!mOwner) return;
    mPosition = mOwner->GetLightPosition();
    if (both) mPosition2 = mOwner->GetLightPosition2();
}

void FxLight::Update(float dt) {
    mLifetime += dt;
    for (const FxLightComponentParams& component : mParams->Components) Run(component, dt);
    if (!mOwner || mOwner->IsLightFinished()) mIsFinished = true;
}

void FxLight::Run(const FxLightComponentParams& component, float dt) {
    switch (component.Name) {
        case FxLightComponent::radius_expand:
            if (mLifetime >= component.start_time) mRadius += component.speed * dt;
            break;
        case FxLightComponent::intensity_cache: mIntensity = mFirstIntensity; break;
        case FxLightComponent::intensity_fadeout_end:
            if (mLifetime < component.start_time) break;
            mIsFinished |= mLifetime >= component.end_time;
            mIntensity *= mIsFinished ? 0
                                      : (component.end_time - mLifetime) / (component.end_time - component.start_time);
            break;
        case FxLightComponent::intensity_line: mIntensity *= distance(mPosition, mPosition2); break;
        case FxLightComponent::intensity_oscillate:
            mIntensity += component.amplitude
                * std::sin(mLifetime * component.frequency * 2 * std::numbers::pi_v<float> + component.start_phase);
            break;
        case FxLightComponent::position_object:
            if (!mOwner || mOwner->IsLightFinished()) break;
            mIsVisible = mOwner->IsLightVisible();
            if (mIsVisible) FollowOwner(component.use_position2);
            break;
        default: break;
    }
}

LightSource FxLight::Source() const {
    return {mParams->LightType, mParams->LightFalloffType, mPosition, mPosition2, mRadius, mRange};
}

Rect FxLight::LitArea(const Vector2& half) const {
    const Vector2 from(mPosition), to(mParams->LightType == FxLightType::LINE ? mPosition2 : mPosition);
    const Vector2 wide = half + mRange + (mParams->LightType == FxLightType::SPHERE ? mRadius : 0);
    const Vector2 low = min(from, to) - wide, high = max(from, to) + wide;
    return Rect::Between(low, high);
}

void FxLight::Add(SHCoefficients& light, const LightSource& source, const Vector3& color, const Vector3& point) {
    constexpr double ORDER_1 = 0.52541095, ORDER_2 = 0.054712996;
    constexpr SHWeights SHARES = {1, ORDER_1, ORDER_1, ORDER_1, ORDER_2, ORDER_2, ORDER_2, ORDER_2, ORDER_2};
    const SHWeights weights = ProjectLight(source, point);
    if (weights[0] == 0) return;
    for (size_t i = 0; i < weights.size(); ++i) light[i] += color * static_cast<float>(weights[i] * SHARES[i]);
}

// ---- Models ----

static SHCoefficients operator+(SHCoefficients a, const SHCoefficients& b) {
    for (size_t i = 0; i < a.size(); ++i) a[i] += b[i];
    return a;
}

static SHCoefficients operator-(SHCoefficients a, const SHCoefficients& b) {
    for (size_t i = 0; i < a.size(); ++i) a[i] -= b[i];
    return a;
}

static SHCoefficients operator*(SHCoefficients a, float factor) {
    for (Vector3& value : a) value *= factor;
    return a;
}

void FxLighting::Update(float dt) {
    std::erase_if(mLights, [dt](FxLight& light) { return light.Update(dt), light.IsFinished(); });
    if (mTargets.empty()) return;
    SortLights();
    const size_t turns = (mTargets.size() + MODELS_A_FRAME - 1) / MODELS_A_FRAME;
    for (size_t i = ++mFrame % turns; i < mTargets.size(); i += turns) Light(mTargets[i]);
    mTargets.clear();
}

void FxLighting::SortLights() {
    Vector2 half(0);  // half the size of the largest model
    for (const SHMaterialTarget& target : mTargets) half = max(half, Vector2(target.Model->GetWorldBound().Extents));
    mEverywhere.clear();
    mInReach.clear();
    mReaches.clear();
    for (const FxLight& light : mLights) {
        if (!light.IsVisible()) continue;
        (light.IsEverywhere() ? mEverywhere : mInReach).push_back(&light);
        if (!light.IsEverywhere()) mReaches.push_back(light.LitArea(half));
    }
    mTree.Init(mReaches);
}

void FxLighting::Reset() {
    mLights.clear();
    mTargets.clear();
}

// Moves a point towards a light, until `distance` is left between them, but never to the light itself.
static Vector3 MoveTowardsLight(const Vector3& point, const Vector3& light, float distance) {
    constexpr float NEAREST = 0.1f;
    const Vector3 way = light - point;
    const float whole = length(way), ahead = whole - std::max(distance, NEAREST);
    return ahead > 0 ? point + way * (ahead / whole) : point;
}

void FxLighting::Light(const SHMaterialTarget& target) {
    using LightZones = GfxDisplay3D::LightZones;
    const GfxDisplay3D::Box box = target.Model->GetWorldBox();
    std::array<SHCoefficients, 4> lights{};  // the light on each part of the model
    SHCoefficients& all = lights[0];
    if (target.Environment) all = *target.Environment;
    // Makes up for simple shaders, which show models too dark.
    if (GfxQualitySettings::Inst().MaxShaderLod < 210) all[0] += Vector3(0.8f);
    for (const FxLight* light : mEverywhere) FxLight::Add(all, light->Source(), light->LinearColor(), box.Center);

    // The middles of the model's parts, in this order: lower left, upper left, lower right, upper right.
    const Vector3 right = box.Rotation * AXIS_X * (box.Extents.x / 2), up = box.Rotation * AXIS_Y * (box.Extents.y / 2);
    const bool hasSides = target.LightZones == LightZones::SIDES || target.LightZones == LightZones::QUARTERS,
               hasEnds = target.LightZones == LightZones::ENDS || target.LightZones == LightZones::QUARTERS;
    std::array<Vector3, 4> middles;
    size_t count = 0;
    for (float x : {-1.0f, 1.0f})
        for (float y : {-1.0f, 1.0f}) {
            if ((x > 0 && !hasSides) || (y > 0 && !hasEnds)) continue;
            middles[count++] = box.Center + right * (hasSides ? x : 0) + up * (hasEnds ? y : 0);
        }
    for (size_t i = 1; i < count; ++i) lights[i] = all;

    const float size = length(Vector2(box.Extents)) + box.Extents.z;
    mTree.Query(box.Center.x, box.Center.y, mFound);
    for (int found : mFound) {
        const FxLight& light = *mInReach[static_cast<size_t>(found)];
        LightSource source = light.Source();
        const bool isLine = source.Type == FxLightType::LINE;
        const auto reach = static_cast<float>(source.Range + source.Radius);
        if (!isLine && distance(Vector2(source.Position), Vector2(box.Center)) > reach + size) continue;
        // Moves the light to the height of the model's upper side, so it lights the side that the player sees.
        source.Position.z = static_cast<double>(target.Model->GetTopZ(Vector2(source.Position)));
        if (isLine) source.Position2.z = static_cast<double>(target.Model->GetTopZ(Vector2(source.Position2)));
        const Vector3 from(source.Position), way = Vector3(source.Position2) - from;
        const bool isLong = isLine && dot(Vector2(way), Vector2(way)) > 1e-7f;
        std::array<float, 4> distances{};
        if (isLong) target.Model->GetLineDistanceZone(from, from + way, target.LightZones, distances);
        else target.Model->GetPointDistanceZone(from, target.LightZones, distances);
        if (*std::min_element(distances.begin(), distances.begin() + static_cast<ptrdiff_t>(count)) > reach) continue;
        for (size_t i = 0; i < count; ++i) {
            const Vector3 nearest = isLong ? from + way * (dot(middles[i] - from, way) / dot(way, way)) : from;
            FxLight::Add(lights[i], source, light.LinearColor(), MoveTowardsLight(middles[i], nearest, distances[i]));
        }
    }

    static const Property NAMES[] = {"_CombatSHAr", "_CombatSHAg", "_CombatSHAb", "_CombatSHBr", "_CombatSHBg",
        "_CombatSHBb", "_CombatSHC", "_CombatSHAr_1", "_CombatSHAg_1", "_CombatSHAb_1", "_CombatSHAr_2",
        "_CombatSHAg_2", "_CombatSHAb_2", "_CombatSHAr_3", "_CombatSHAg_3", "_CombatSHAb_3"};
    std::array<Vector4, 16> vectors;
    size_t used = 7;
    // writes how much the light differs between parts of the model
    const auto addChange = [&](const SHCoefficients& change) {
        SHPacking::Lower(change, std::span<Vector4, 3>(vectors.data() + used, 3));
        used += 3;
    };
    SHPacking::Lower(all, std::span<Vector4, 3>(vectors.data(), 3));
    SHCoefficients mean = all;
    if (count == 4) mean = (lights[0] + lights[1] + lights[2] + lights[3]) * 0.25f;
    else if (count == 2) mean = (lights[0] + lights[1]) * 0.5f;
    SHPacking::Higher(mean, std::span<Vector4, 4>(vectors.data() + 3, 4));
    if (count == 4) addChange(lights[2] - lights[0]);
    if (count >= 2) addChange(lights[1] - lights[0]);
    if (count == 4) addChange(lights[3] + lights[0] - lights[1] - lights[2]);
    for (const Ref<Material>& material : target.Materials)
        for (size_t i = 0; i < used && material; ++i) material->Set(NAMES[i], vectors[i]);
}

}  // namespace qd
