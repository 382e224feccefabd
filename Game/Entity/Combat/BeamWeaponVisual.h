#pragma once
#include "Game/Entity/Combat/BeamRectShapeUI.h"
#include "Game/Utils/ShotVisual.h"
#include "Game/Visual/DrawnBeam.h"
#include "Lib/Engine/Audio/SoundInitParams.h"

namespace qd {

class CombatBeamWeaponController;
class CombatStrickerController;
class ControllerEntities;
class ICombatEntity;

// Draws the beam of one weapon: from the ship or building to the first target, and from each target to the next. Its
// end sweeps over the hull that it hits. Some beams need no target: they burn all that is on a strip of ground, which
// is shown while they charge.
class BeamWeaponVisual : public Disposable {
public:
    BeamWeaponVisual(CombatBeamWeaponController& beam, const ICombatEntity& owner, ShooterSide side);
    void Dispose() override;
    void Update(float dt);  // once a frame, after the owner was moved
    // `weapon` is the node of a beam or of its weapon in the data tree.
    static Ref<const BeamWeaponParams> LookOf(const Context& weapon, ShooterSide side);
private:
    bool FindPoints(float dt);  // false if the beam has no target
    std::optional<Vector3> FarEnd(const Vector3& source) const;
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
    std::vector<Vector3> mPoints;  // the position of the weapon, and then of each target
    // the ships and buildings that the beam hits now, in the order in which it reaches them; null for a squadron
    std::vector<ICombatEntity*> mHurt;
    Ref<SoundInitParams> mFireSound, mHitSound;
    std::optional<float> mUntilBurst;  // seconds until the beam becomes stronger; none while it has its usual strength
    float mTime = 0;
    const std::string_view mSide;
    Ref<BeamRectShapeUI> mStrip;
    float mStripAlpha = 0, mCharged = 0;
    bool mWasActive = false;
};

}  // namespace qd
