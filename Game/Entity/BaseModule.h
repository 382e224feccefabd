#pragma once
#include "Game/Entity/BusyBuildingEffects.h"
#include "Game/Entity/Footprint.h"
#include "Game/Entity/Module.h"
#include "Game/Visual/BankingAnimator.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include <optional>

namespace qd {

class BaseGridPositionableController;
class ProductionModuleController;

// A building of the player's base. The player can pick it up, drag it over the grid, turn it, and put it down where
// there is room. Only then the server gets its new position. While the player holds the building, it gets all input.
class BaseModule : public Module {
public:
    void Init() override;
    void Dispose() override;
    void UpdateController() override;
    bool OnInputChanged(ACTION_TYPE action) override;
    void OnLockedUpdate() override;
    bool OnLockRemoved() override;
    void Render(const Vector2& position) override;
    void PassDragTo(BaseObject& next) override;

    bool IsMoving() const { return mFootprint.has_value(); }
    // null unless the player holds the building
    const Footprint* GetFootprint() const { return mFootprint ? &*mFootprint : nullptr; }
    // shows the range of the building's weapons even if the building isn't selected
    void ShowRange(bool isShown) { mShowsRange = isShown; }

    Event<> OnModulePickup, OnModuleDrop;
    static inline Event<BaseModule&, int> OnBanked;   // raised when a mine was emptied, with the amount
    static inline Event<BaseModule&> OnModulePlaced;  // the player has moved a building to another place
protected:
    void RegisterForControllerEvents() override;
    bool IsShieldSeen() const override { return IsSelected() && !IsMoving(); }
    bool IsShieldUp() const override;  // a ruin has no shield
    bool IsRangeSeen() const override { return IsSelected() || mShowsRange; }
private:
    static constexpr Vector2 PICKUP_OFFSET{0, -50};  // a held building is shown above the finger
    BaseGridPositionableController* GridPosController() const;
    bool IsPickup(ACTION_TYPE action) const;
    bool ModulePickup();
    void ContinueDrag();
    bool ModuleDrag();
    bool ModuleRotate();
    void EndHold();
    bool ModuleDrop();
    void EndDrag();
    void ShowPlaced() const;
    void Turn();
    void KeepHeldModuleOnScreen() const;
    Vector2 PointerWorldPosition() const;
    void FollowPointer();
    void SortPicture() override;
    void HandleOnDialogTagLoaded() { ModuleDrop(); }
    void OnResourcesBanked(int amount);
    void OnIsPoweredChanged(bool isPowered);
    void OnEquipmentChange(const EquipedComponent& last, const EquipedComponent& next);
    void OnBaseProperty(std::string_view name, const Value& value);
    // effects that show the building's condition; null if its look has none
    const ModuleStatusFxParams* StatusFx() const;
    void ShowFinished(std::string_view activity, bool isCompleted);
    void RenderWork();
    void RenderArm();
    void ForgetArm() { SafeDispose(mMiningArm); }
    std::optional<Footprint> mFootprint;
    Vector2 mGrip{};                            // from the middle of the building's ground to where the finger holds it
    WeakRef<ProductionModuleController> mMine;  // the building's controller, if the building is a mine
    Ref<GfxShape> mMiningArm;                   // the arm that reaches from a mine to the asteroid beside it
    BusyBuildingEffects mWork;
    bool mArmDigs = false, mShowsRange = false;
    bool mIsPassedOn = false;       // true if this entity replaces one that the player held
    Ref<BankingAnimator> mBanking;  // flies the resources of an emptied mine to their counter
};

}  // namespace qd
