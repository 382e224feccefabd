#pragma once
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Data/ShipParams.h"
#include "Game/Entity/Combat/BattleObject.h"
#include "Game/Entity/Combat/ShipEffects.h"
#include "Game/Entity/Combat/ShipLastResortWeapon.h"
#include "Game/Entity/Combat/ShipLinkEffects.h"
#include "Game/Entity/Combat/ShipOrderLine.h"
#include "Game/Entity/Combat/ShipPose.h"
#include "Game/Entity/Combat/ShipRangeDisplay.h"
#include "Game/Entity/Combat/ShipRing.h"
#include "Game/Entity/Combat/ShipShading.h"
#include "Game/Entity/Combat/ShipSounds.h"
#include "Game/Entity/Combat/ShipUnfoldAnimation.h"
#include "Game/Entity/Combat/ShipWeapons.h"
#include "Game/Entity/Combat/StatusIcons.h"
#include "Game/Entity/Combat/TriggerEffects.h"
#include "Game/Utils/ICombatEntity.h"
#include "Game/Visual/CombatEntityUI.h"
#include "Game/Visual/PipRenderer.h"

namespace qd {

// One ship of a battle as the player sees it. Its parts, such as `ShipShading` and `ShipWeapons`, don't use each other.
// When the ship is lost or escapes, all parts end at once, and its hull is shown for a moment longer.
class Ship : public BattleObject, public ICombatEntity {
public:
    CombatShipController* ShipController() const { return dynamic_cast<CombatShipController*>(Controller()); }
    void Construct(Ref<const EntityParams> params) override;
    void Init() override;
    void Dispose() override;
    void Render(const Vector2& position) override;

    bool IsGone() const { return mPose.IsGone(); }  // true once nothing of the ship is left to be seen
    bool IsFlyingIn() const { return ShipController() && ShipController()->Warp.IsWrapping(); }
    Vector2 Goal() const;  // the position at which the ship arrives while it flies in, otherwise its own position
    CombatEntityType EntityType() const;
    float Length() const { return LENGTH * Scale3.x; }
    float Growth() const { return mGrowth; }
    void SetGrowth(float value);  // above 1 while the camera is far away, so that ships can still be seen
    bool OnInputChanged(ACTION_TYPE action) override;
    void SetChosen(bool value);
    // the line on the ground that shows what the player has ordered
    ShipOrderLine& OrderLine() { return *mOrderLine; }
    void ShowRange(bool value) { mIsReachShown = value; }
    void ShowRangeBriefly() { mReachTime = 3; }  // shows for 3 seconds how far the ship shoots
    // if false, the bars for health and shield are only shown while the ship is damaged
    void ShowFullBars(bool value) { mHasFullBars = value; }
    void SetTargeted(bool value);  // true while the player's selected ships attack this ship
    bool IsTargeted() const { return mRing && mRing->IsTargeted(); }
    // true while the ship's player hasn't joined the battle yet, or while another ship is still building this one
    void SetHighlighted(bool value);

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

    Event<Ship&> OnLost;
protected:
    void RegisterForControllerEvents() override;
    Ref<GfxDisplay3D> CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) override;
    void RenderFxInstance(FxObject& fx, const FxGroupInstance& instance, const Vector3& position) override;
    bool IsMaskHit(const Vector2&) const override { return true; }
private:
    static constexpr float LENGTH = 10;  // length of every ship's model, in the model's units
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
    std::unique_ptr<ShipUnfoldAnimation> mAnimation;
    std::unique_ptr<ShipShading> mShading;
    ShipEffects mEffects;
    std::unique_ptr<ShipWeapons> mWeapons;
    const Ref<ShipOrderLine> mOrderLine = New<ShipOrderLine>();
    const Ref<ShipRangeDisplay> mRangeDisplay = New<ShipRangeDisplay>();
    Ref<ShipRing> mRing;  // this and the next five members are null once the ship is lost
    Ref<CombatEntityUI> mShipUI;
    Ref<StatusIcons> mIcons;
    Ref<TriggerEffects> mTriggers;
    Ref<ShipLinkEffects> mLinks;
    Ref<PipRenderer> mPip;  // the ship's mark at the edge of the screen; null for friends
    const Ref<ShipLastResortWeapon> mLastResortWeapon = New<ShipLastResortWeapon>();
    ShipSounds mSounds;
    bool mIsDying = false, mHasLeft = false, mIsReachShown = false, mHasArrived = true, mHasFullBars = true;
    float mGrowth = 1;
    // The game time, in seconds, until which the ship's model stays open. It is open while the ship builds another
    // ship.
    double mIsOpenUntil = 0;
    float mReachTime = 0;
};

}  // namespace qd
