#pragma once
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/Fx/FxLighting.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

class CombatBeamWeaponController;
class ICombatEntity;

// A beam as its ship or building shows it: from its weapon to the first target, and from each to the next. Its front runs out from the weapon, its back
// follows when it is switched off, and where it hits it cuts to and fro. Some need no target: they burn all that is on their way.
class BeamWeaponVisual : public Disposable, public IFxLightObject {
public:
    enum class Side { FRIEND, ENEMY };
    BeamWeaponVisual(CombatBeamWeaponController& beam, const ICombatEntity& owner, Side side);
    void Dispose() override;
    void Update(float dt);                              // once a frame, when its owner has its place

    Vector3 GetLightPosition() const override { return mPoints.empty() ? Vector3() : mPoints.front(); }
    Vector3 GetLightPosition2() const override { return mPoints.empty() ? Vector3() : mPoints.back(); }
    bool IsLightFinished() const override { return IsDisposed(); }
    bool IsLightVisible() const override { return mIsSeen; }
private:
    bool FindPoints();                                  // whether it goes anywhere
    std::optional<Vector3> FarEnd(const Vector3& source) const;         // of one that needs no target
    Vector3 PointOn(const ICombatEntity& target, const Vector3& from) const;
    void Begin();
    void End();
    void ShowStrokes(float dt);
    void ShowEffects();
    const WeakRef<CombatBeamWeaponController> mBeam;
    const ICombatEntity& mOwner;
    const Ref<const BeamWeaponParams> mDesc;            // null: nobody sees it
    std::vector<Vector3> mPoints;                       // the weapon, then what it hits
    std::vector<std::vector<Ref<GfxShape>>> mStrokes;   // of each piece of the way
    std::vector<FxHandle> mHits;
    std::vector<ICombatEntity*> mHurt;                  // whom it meets in this frame, in the order of the way
    FxHandle mSource;
    Ref<SoundInitParams> mFireSound, mHitSound;
    float mFront = 0, mBack = 0, mTime = 0;             // how far both have come
    bool mIsSeen = false;
};

}  // namespace qd
