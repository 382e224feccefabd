#pragma once
#include "Game/Entity/Footprint.h"
#include "Game/Entity/BaseObject.h"
#include "Game/Entity/ModuleRange.h"
#include "Game/Entity/ModuleShield.h"
#include "Game/Visual/BankingAnimator.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include <optional>

namespace qd {

class BaseGridPositionableController;
class ModuleComponent;
struct EquipedComponent;

// A building of a base. In their own, players can pick it up, drag it over the grid, turn it meanwhile, and let go of it where it has
// room; the server hears only of that. While it is held, all input is its own.
class Module : public BaseObject {
public:
    void Init() override;
    void Dispose() override;
    void UpdateController() override;
    bool OnInputChanged(ACTION_TYPE action) override;
    void OnLockedUpdate() override;
    bool OnLockRemoved() override;
    void Render(const Vector2& position) override;

    bool IsMoving() const { return mFootprint.has_value(); }
    void PassHoldTo(Module& next);                      // it takes this one's place in the player's hand; once it is in the scene, it goes on
    void GoOnMoving();
    void ShowRange(bool isShown) { mShowsRange = isShown; }         // of its weapons, also while it isn't chosen
    const Footprint* GetFootprint() const { return mFootprint ? &*mFootprint : nullptr; }     // while it is held

    Event<> OnModulePickup, OnModuleDrop;
    static inline Event<Module&, int> OnBanked;        // a mine was emptied of so much
protected:
    void RegisterForControllerEvents() override;
    void ClearControllerEvents() override;
private:
    void ShowFinished(std::string_view activity, bool isCompleted);
    static constexpr Vector2 PICKUP_OFFSET{0, -50};     // above the finger
    BaseGridPositionableController* GridPosController() const; // null in a battle
    bool IsPickup(ACTION_TYPE action) const;
    bool ModulePickup();
    bool ModuleDrag();
    bool ModuleRotate();
    bool ModuleDrop();
    void EndDrag();
    void ShowPlaced() const;                            // light and dust around its ground
    void Turn();
    void KeepHeldModuleOnScreen() const;
    Vector2 PointerPlace() const;                       // in the game
    void FollowPointer();
    void SortPicture() override;
    void HandleOnDialogTagLoaded() { ModuleDrop(); }
    void OnResourcesBanked(int amount);
    void OnIsPoweredChanged(bool isPowered);
    void OnEquipmentChange(const EquipedComponent& last, const EquipedComponent& next);
    void OnEquipComponent(const EquipedComponent& entry);
    void OnEquipLoaded(Ref<Entity> entity, std::string_view slot, ObjectController& component);
    void RenderUpdateShield();
    void RenderRange();
    void RenderArm();
    void ForgetArm() { SafeDispose(mMiningArm); }
    std::optional<Footprint> mFootprint;
    Vector2 mGrip{};                                    // from the middle of its ground to where the finger holds it
    std::map<std::string, Ref<ModuleComponent>, std::less<>> mSlotComponents;       // those that can be seen
    ModuleShield mShield;
    Ref<GfxShape> mMiningArm;                           // from a mine to the deposit beside it
    bool mArmDigs = false, mShowsRange = false;
    Ref<ModuleRange> mRange;                            // once it was chosen with weapons
    Ref<BankingAnimator> mBanking;                      // of what it has brought
};

}  // namespace qd
