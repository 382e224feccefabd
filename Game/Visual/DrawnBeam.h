#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/Fx/FxLighting.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// A beam as it is seen, whoever fires it: its front runs out along its way, its back follows when it is switched off.
class DrawnBeam : public Disposable, public IFxLightObject {
public:
    struct State {
        bool IsFiring = false;
        bool IsBurst = false;  // shows the strokes that its look has for bursts only
        bool Hits = true;      // false: it ends in empty space
        Vector2 Half{0};       // from the middle of the burnt strip to its edge; 0: the beam is as wide as its look
    };
    explicit DrawnBeam(Ref<const BeamWeaponParams> look);
    void Dispose() override;
    // Once a frame. The way begins at the weapon, and goes from each thing that it hits to the next. Answers how many
    // of them it has newly reached.
    size_t Update(const std::vector<Vector3>& way, const State& state, float dt);
    void End();  // removes the beam at once
    bool IsSeen() const { return mIsSeen; }
    size_t NumReached() const { return mHits.size(); }  // how many of the things on its way the beam has reached

    Vector3 GetLightPosition() const override { return mWay.empty() ? Vector3() : mWay.front(); }
    Vector3 GetLightPosition2() const override { return mWay.empty() ? Vector3() : mWay.back(); }
    bool IsLightFinished() const override { return IsDisposed(); }
    bool IsLightVisible() const override { return mIsSeen; }
private:
    void Begin();
    void ShowStrokes(const State& state, float dt);
    void ShowEffects(const State& state);
    float WidthFor(const State& state) const;  // relative to the width of its look
    const Ref<const BeamWeaponParams> mLook;
    std::vector<Vector3> mWay;
    std::vector<std::vector<Ref<GfxShape>>> mStrokes;  // the strokes of each piece of the way
    std::vector<FxHandle> mHits;
    FxHandle mSource, mTrigger, mBurst;
    float mFront = 0, mBack = 0;  // how far the beam's front and back have come
    bool mIsSeen = false, mDoesHit = true;
};

}  // namespace qd
