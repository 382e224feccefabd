#pragma once
#include "Game/Entity/Combat/BeamRectShapeUI.h"
#include "Game/Utils/FireLook.h"
#include "Game/Visual/DrawnBeam.h"
#include "Lib/Engine/Audio/SoundInitParams.h"

namespace qd {

class CombatBeamWeaponController;
class CombatStrickerController;
class ControllerEntities;
class ICombatEntity;

// A beam as its ship or building shows it: from its weapon to the first target, and from each to the next. Where it
// hits it cuts to and fro. Some need no target: they burn all that is on a strip, which is seen while they charge.
class BeamWeaponVisual : public Disposable {
public:
    BeamWeaponVisual(CombatBeamWeaponController& beam, const ICombatEntity& owner, FireSide side);
    void Dispose() override;
    void Update(float dt);  // once a frame, when its owner has its place
    // `weapon`: the node of a weapon or of its beam.
    static Ref<const BeamWeaponParams> LookOf(const Context& weapon, FireSide side);
private:
    bool FindPoints(float dt);                                   // false when the beam leads nowhere
    std::optional<Vector3> FarEnd(const Vector3& source) const;  // of a beam that needs no target
    static std::optional<Vector3> MeetSquadron(
        const CombatStrickerController& craft, const ControllerEntities& entities);
    Vector3 PointOn(const ICombatEntity& target, const Vector3& from) const;
    Vector3 Source() const;
    Vector2 HalfOfStrip(const Vector3& from, const Vector3& to) const;
    void ShowStrip(float dt);
    void OnBurst();
    bool IsBurst(bool isActive, float dt);
    Ref<SoundInitParams> Play(std::string_view bank, const Vector3& place) const;
    void EndSounds();
    const WeakRef<CombatBeamWeaponController> mBeam;
    const ICombatEntity& mOwner;
    const Ref<const BeamWeaponParams> mDesc;  // null: the beam isn't drawn
    Ref<DrawnBeam> mDrawn;
    std::vector<Vector3> mPoints;       // the weapon, then what it hits
    std::vector<ICombatEntity*> mHurt;  // what it hits in this frame, in the order of `mPoints`; null: a squadron
    Ref<SoundInitParams> mFireSound, mHitSound;
    std::optional<float> mUntilBurst;  // seconds; none while it burns as usual
    float mTime = 0;
    const std::string_view mSide;
    Ref<BeamRectShapeUI> mStrip;
    float mStripAlpha = 0, mCharged = 0;
    bool mWasActive = false;  // in the last frame
};

}  // namespace qd
