// Lights of visual effects and beams, which shine on models.
#pragma once
#include "Lib/Core/Utils/SegmentTree2D.h"
#include "Lib/Engine/Graphics/Fx/SphericalHarmonics.h"
#include "Lib/Engine/Graphics/GfxDisplay3D.h"

namespace qd {

class Material;

// The owner of a light.
class IFxLightObject {
public:
    virtual Vector3 GetLightPosition() const = 0;
    // The other end of a light that has the form of a line.
    virtual Vector3 GetLightPosition2() const { return GetLightPosition(); }
    virtual bool IsLightFinished() const = 0;  // if true, the lights of this object end
    virtual bool IsLightVisible() const = 0;
protected:
    ~IFxLightObject() = default;
};

// A light that is on for a limited time.
class FxLight {
public:
    FxLight(Ref<const FxLightParams> params, WeakRef<IFxLightObject> owner);
    void Update(float dt);
    bool IsFinished() const { return mIsFinished; }
    bool IsVisible() const { return mIsVisible; }
    LightSource Source() const;
    bool IsEverywhere() const { return mParams->LightType == FxLightType::DIRECTIONAL; }
    // A light shines on a model if the middle of the model is in this rectangle. `half` is half the size of the largest
    // model.
    Rect LitArea(const Vector2& half) const;
    Vector3 LinearColor() const { return mColor * mIntensity; }
    float Intensity() const { return mIntensity; }
    // Adds the light that arrives at a point to `light`. Reduces the contrast between the bright and the dark side, as
    // it would look too hard on small models.
    static void Add(SHCoefficients& light, const LightSource& source, const Vector3& color, const Vector3& point);

private:
    void Start(const FxLightComponentParams& component);
    void Run(const FxLightComponentParams& component, float dt);
    void FollowOwner(bool both);

    Ref<const FxLightParams> mParams;
    WeakRef<IFxLightObject> mOwner;
    Vector3 mPosition{0}, mPosition2{0};
    float mRadius = 0, mRange = 0, mIntensity = 0, mFirstIntensity = 0, mLifetime = 0;
    Vector3 mColor{1};  // in linear colour space
    bool mIsVisible = true, mIsFinished = false;
};

// A model that should be lit in this frame. Don't destroy the model or its materials before the next
// `FxLighting::Update`.
struct SHMaterialTarget {
    const GfxDisplay3D* Model;
    std::span<const Ref<Material>> Materials;
    const SHCoefficients* Environment = nullptr;  // the light of the scene; null if there is none
    GfxDisplay3D::LightZones LightZones =
        GfxDisplay3D::LightZones::WHOLE;  // the parts of the model that are lit separately
};

// Computes the light on each model and writes it into the model's materials. If there are many models, only some of
// them are updated in each frame. Main thread.
class FxLighting {
public:
    void AddLight(Ref<const FxLightParams> params, WeakRef<IFxLightObject> owner) {
        mLights.emplace_back(std::move(params), std::move(owner));
    }
    void AddSHMaterialTarget(const SHMaterialTarget& target) { mTargets.push_back(target); }
    void Update(float dt);
    void Reset();
    size_t LightCount() const { return mLights.size(); }

    static constexpr size_t MODELS_A_FRAME = 70;

private:
    void SortLights();
    void Light(const SHMaterialTarget& target);

    std::vector<FxLight> mLights;
    std::vector<SHMaterialTarget> mTargets;
    size_t mFrame = 0;

    // `mEverywhere` contains the lights that reach all models, and `mInReach` those that only reach the models in a
    // rectangle. `mReaches` contains these rectangles, in the same order.
    std::vector<const FxLight*> mEverywhere, mInReach;
    std::vector<Rect> mReaches;
    SegmentTree2D mTree;
    std::vector<int> mFound;
};

}  // namespace qd
