// The lights of effects and beams, and the models that they shine on.
#pragma once
#include "Lib/Core/Utils/SegmentTree2D.h"
#include "Lib/Engine/Graphics/Fx/SphericalHarmonics.h"
#include "Lib/Engine/Graphics/GfxDisplay3D.h"

namespace qd {

class Material;

// What a light belongs to.
class IFxLightObject {
public:
    virtual Vector3 GetLightPosition() const = 0;
    // for a line: the position of its other end
    virtual Vector3 GetLightPosition2() const { return GetLightPosition(); }
    virtual bool IsLightFinished() const = 0;  // true ends the lights of this object
    virtual bool IsLightVisible() const = 0;
protected:
    ~IFxLightObject() = default;
};

// A light that shines for a while, as its record says.
class FxLight {
public:
    FxLight(Ref<const FxLightParams> params, WeakRef<IFxLightObject> owner);
    void Update(float dt);
    bool IsFinished() const { return mIsFinished; }
    bool IsVisible() const { return mIsVisible; }
    LightSource Source() const;
    bool IsEverywhere() const { return mParams->LightType == FxLightType::DIRECTIONAL; }
    // The area in which the middle of a model must be to get light from this one. `half` is half the size of the model.
    Rect Reach(const Vector2& half) const;
    Vector3 LinearColor() const { return mColor * mIntensity; }
    float Intensity() const { return mIntensity; }
    // Adds the light that arrives at a point. The higher orders are weakened, since otherwise small models would show
    // hard edges of light.
    static void Add(SHCoefficients& light, const LightSource& source, const Vector3& color, const Vector3& point);

private:
    void Start(const FxLightComponentParams& component);
    void Run(const FxLightComponentParams& component, float dt);
    void FollowOwner(bool both);

    Ref<const FxLightParams> mParams;
    WeakRef<IFxLightObject> mOwner;
    Vector3 mPosition{0}, mPosition2{0};
    float mRadius = 0, mRange = 0, mIntensity = 0, mFirstIntensity = 0, mLifetime = 0;
    Vector3 mColor{1};  // linear
    bool mIsVisible = true, mIsFinished = false;
};

// A model that is to be lit in this frame. The objects to which this points must exist until the next `Update`.
struct SHMaterialTarget {
    const GfxDisplay3D* Model;
    std::span<const Ref<Material>> Materials;
    const SHCoefficients* Environment = nullptr;             // the light of the scene; null: the scene is dark
    GfxDisplay3D::Zones Zones = GfxDisplay3D::Zones::WHOLE;  // the parts of the model that are lit separately
};

// Adds up the light that reaches each model, and writes it into the model's materials. If there are many models, each
// frame updates only some of them. Main thread.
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
    std::vector<SHMaterialTarget> mTargets;  // the models of this frame
    size_t mFrame = 0;

    // What shines in this frame: on all models, or within a rectangle, which the tree finds.
    std::vector<const FxLight*> mEverywhere, mInReach;
    std::vector<Rect> mReaches;
    SegmentTree2D mTree;
    std::vector<int> mFound;
};

}  // namespace qd
