#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/Fx/FxLighting.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// A beam as the player sees it. Its front moves along its way to the target; when the beam is switched off, its back
// follows.
class DrawnBeam : public Disposable, public IFxLightObject {
public:
    struct State {
        bool IsFiring = false;
        bool IsBurst = false;  // whether to show the parts of the beam that are only visible during a burst
        bool Hits = true;      // false if the beam ends in empty space
        // Only for a beam that hits everything in a strip: the vector from the middle of the strip to its edge.
        Vector2 HalfOfStrip{0};
    };
    explicit DrawnBeam(Ref<const BeamWeaponParams> look);
    void Dispose() override;
    // Once a frame. `way` begins at the weapon and goes from target to target. Returns how many targets the beam has
    // reached since the last call.
    size_t Update(const std::vector<Vector3>& way, const State& state, float dt);
    void End();
    bool IsSeen() const { return mIsSeen; }
    size_t NumReached() const { return mHits.size(); }

    Vector3 GetLightPosition() const override { return mWay.empty() ? Vector3() : mWay.front(); }
    Vector3 GetLightPosition2() const override { return mWay.empty() ? Vector3() : mWay.back(); }
    bool IsLightFinished() const override { return IsDisposed(); }
    bool IsLightVisible() const override { return mIsSeen; }
private:
    void Begin();
    void ShowStrokes(const State& state, float dt);
    void ShowEffects(const State& state);
    float WidthFor(const State& state) const;  // a factor; 1 is the width in the beam's definition
    const Ref<const BeamWeaponParams> mLook;
    std::vector<Vector3> mWay;
    std::vector<std::vector<Ref<GfxShape>>> mStrokes;
    std::vector<FxHandle> mHits;
    FxHandle mSource, mTrigger, mBurst;
    float mFront = 0, mBack = 0;  // how far the beam's front and back are from its start
    bool mIsSeen = false, mDoesHit = true;
};

}  // namespace qd
