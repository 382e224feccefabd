#pragma once
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Data/ShipParams.h"
#include "Game/Entity/Combat/BattleObject.h"
#include "Game/Entity/Combat/ShipAnimation.h"
#include "Game/Entity/Combat/ShipCourse.h"
#include "Game/Entity/Combat/ShipEffects.h"
#include "Game/Entity/Combat/ShipLastWeapon.h"
#include "Game/Entity/Combat/ShipLinks.h"
#include "Game/Entity/Combat/ShipLook.h"
#include "Game/Entity/Combat/ShipPose.h"
#include "Game/Entity/Combat/ShipReach.h"
#include "Game/Entity/Combat/ShipRing.h"
#include "Game/Entity/Combat/ShipVoice.h"
#include "Game/Entity/Combat/ShipWeapons.h"
#include "Game/Entity/Combat/StatusIcons.h"
#include "Game/Entity/Combat/TriggerEffects.h"
#include "Game/Utils/ICombatEntity.h"
#include "Game/Visual/CombatEntityUI.h"
#include "Game/Visual/PipRenderer.h"

namespace qd {

// One ship of a battle as the player sees it. It is a hub: each of its parts has a file of its own, does its share of a
// frame and knows nothing of the others. A ship that is lost or has escaped leaves all of them behind at once; the
// wreck is seen for a moment longer.
class Ship : public BattleObject, public ICombatEntity {
public:
    CombatShipController* ShipController() const { return dynamic_cast<CombatShipController*>(Controller()); }
    void Construct(Ref<const EntityParams> params) override;
    void Init() override;
    void Dispose() override;
    void Render(const Vector2& position) override;

    bool IsGone() const { return mPose.IsGone(); }  // nothing of it is left to be seen
    bool IsFlyingIn() const { return ShipController() && ShipController()->Warp.IsWrapping(); }
    Vector2 Goal() const;  // where it arrives while it flies in, else where it is
    CombatEntityType EntityType() const;
    float Length() const { return LENGTH * Scale3.x; }
    float Growth() const { return mGrowth; }
    void SetGrowth(float value);  // how much larger it is shown than from nearby
    bool OnInputChanged(ACTION_TYPE action) override;
    void SetChosen(bool value);                // by its player
    ShipCourse& Course() { return *mCourse; }  // what they have ordered it
    void ShowReach(bool value) { mIsReachShown = value; }
    void HintReach() { mReachTime = 3; }                     // shows for 3 seconds how far it shoots
    void ShowFullBars(bool value) { mHasFullBars = value; }  // else only while it is damaged
    void SetTargeted(bool value);                            // the player's chosen ships attack it
    bool IsTargeted() const { return mRing && mRing->IsTargeted(); }
    void SetHighlighted(bool value);  // its player has yet to join, or another ship has just made it

    // ---- ICombatEntity ----
    bool IsDead() const override { return mIsDying; }
    bool HasEscaped() const override { return mHasLeft; }
    Vector3 DrawnPlace() const override { return Pos3; }
    HullShape Shape() const override;
    Vector3 GetWeaponSlotPosition(std::string_view slot) const override;
    Vector2 GetServerPos() const override { return Iso().isoToServerCoords(Pos()); }
    float GetServerRadius() const override;
    std::optional<Vector3> BurnSquadron(const CombatStrickerController& craft) const override {
        return mWeapons ? mWeapons->BurnSquadron(craft) : std::nullopt;
    }
    Vector2 GetServerRotation() const override;
    void AddHit(const Vector2& place) override;

    Event<Ship&> OnLost;  // it explodes now
protected:
    void RegisterForControllerEvents() override;
    Ref<GfxDisplay3D> CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) override;
    void RenderFxInstance(FxObject& fx, const FxGroupInstance& instance, const Vector3& position) override;
    bool IsMaskHit(const Vector2&) const override { return true; }
private:
    static constexpr float LENGTH = 10;  // of all models, in their units
    void SetLength(float value);
    void WearSkin();
    void OnMessageFromController(ObjectController::MessageForView message, ObjectController& sender);
    void OnControllerShipDeath();
    void OnShipSpawned(std::string_view effect);
    void OnShipSpawnComplete();
    void OnOpening(float seconds);
    void OnParentShipPlaySpawnEffect(std::string_view effect, float seconds);
    void OnPhaseSyncEffectReceived(std::string_view effect);
    void OnMindControlUpdate(CombatEntityType type);
    void OnAggroIdleUpdated();
    void ShowMarkLevel(const CombatShipController& ship);
    float ShowCharges(const CombatShipController& ship) const;
    void ShowMarks(const Vector2& place, float dt);
    PipRenderer::PipType PipType() const;
    void Leave();
    const ControlledEntity* Target() const;
    void EndParts();

    Ref<const ShipParams> mShipParams;
    ShipPose mPose;
    std::unique_ptr<ShipAnimation> mAnimation;
    std::unique_ptr<ShipLook> mLook;
    ShipEffects mEffects;
    std::unique_ptr<ShipWeapons> mWeapons;
    const Ref<ShipCourse> mCourse = New<ShipCourse>();
    const Ref<ShipReach> mReach = New<ShipReach>();
    Ref<ShipRing> mRing;  // this and those below are null once it is lost
    Ref<CombatEntityUI> mShipUI;
    Ref<StatusIcons> mIcons;
    Ref<TriggerEffects> mTriggers;
    Ref<ShipLinks> mLinks;
    Ref<PipRenderer> mPip;  // its mark at the edge of the screen; null for friends
    const Ref<ShipLastWeapon> mLastWeapon = New<ShipLastWeapon>();
    ShipVoice mVoice;
    bool mIsDying = false, mHasLeft = false, mIsReachShown = false, mHasArrived = true, mHasFullBars = true;
    float mGrowth = 1;
    double mOpensUntil = 0;  // seconds of the game; until then it makes another ship
    float mReachTime = 0;    // seconds that an enemy still shows how far it shoots
};

}  // namespace qd
