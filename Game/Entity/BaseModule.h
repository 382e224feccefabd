#pragma once
#include "Game/Entity/Footprint.h"
#include "Game/Entity/Module.h"
#include "Game/Entity/WorkEffects.h"
#include "Game/Visual/BankingAnimator.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include <optional>

namespace qd {

class BaseGridPositionableController;
class ProductionModuleController;

// A building of the player's base. They can pick it up, drag it over the grid, turn it meanwhile, and let go of it
// where it has room; the server hears only of that. While it is held, all input is its own. A mine shows its arm, and
// what it has brought.
class BaseModule : public Module {
public:
    void Init() override;
    void Dispose() override;
    void UpdateController() override;
    bool OnInputChanged(ACTION_TYPE action) override;
    void OnLockedUpdate() override;
    bool OnLockRemoved() override;
    void Render(const Vector2& position) override;
    void PassOnTo(BaseObject& next) override;  // also that the player is dragging it

    bool IsMoving() const { return mFootprint.has_value(); }
    const Footprint* GetFootprint() const { return mFootprint ? &*mFootprint : nullptr; }  // while it is held
    void ShowRange(bool isShown) { mShowsRange = isShown; }  // of its weapons, also while it isn't chosen

    Event<> OnModulePickup, OnModuleDrop;
    static inline Event<BaseModule&, int> OnBanked;   // a mine was emptied, and how much it had
    static inline Event<BaseModule&> OnModulePlaced;  // the player has put one somewhere else
protected:
    void RegisterForControllerEvents() override;
    bool IsShieldSeen() const override { return IsSelected() && !IsMoving(); }
    bool IsShieldUp() const override;  // not over a ruin
    bool IsRangeSeen() const override { return IsSelected() || mShowsRange; }
private:
    static constexpr Vector2 PICKUP_OFFSET{0, -50};  // above the finger
    BaseGridPositionableController* GridPosController() const;
    bool IsPickup(ACTION_TYPE action) const;
    bool ModulePickup();
    void GoOnMoving();
    bool ModuleDrag();
    bool ModuleRotate();
    void LetGo();
    bool ModuleDrop();
    void EndDrag();
    void ShowPlaced() const;  // light and dust around its ground
    void Turn();
    void KeepHeldModuleOnScreen() const;
    Vector2 PointerPlace() const;  // in the game
    void FollowPointer();
    void SortPicture() override;
    void HandleOnDialogTagLoaded() { ModuleDrop(); }
    void OnResourcesBanked(int amount);
    void OnIsPoweredChanged(bool isPowered);
    void OnEquipmentChange(const EquipedComponent& last, const EquipedComponent& next);
    void OnBaseProperty(std::string_view name, const Value& value);
    const ModuleStatusFxParams* StatusFx() const;  // null: its looks name none
    void ShowFinished(std::string_view activity, bool isCompleted);
    void RenderWork();
    void RenderArm();
    void ForgetArm() { SafeDispose(mMiningArm); }
    std::optional<Footprint> mFootprint;
    Vector2 mGrip{};                            // from the middle of its ground to where the finger holds it
    WeakRef<ProductionModuleController> mMine;  // its controller, if that is one
    Ref<GfxShape> mMiningArm;                   // from a mine to the deposit beside it
    WorkEffects mWork;
    bool mArmDigs = false, mShowsRange = false;
    bool mIsPassedOn = false;       // it takes the place of one that is held
    Ref<BankingAnimator> mBanking;  // of what it has brought
};

}  // namespace qd
