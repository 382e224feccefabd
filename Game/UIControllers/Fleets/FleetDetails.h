// The parts of the hangar that show one fleet.
#pragma once
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/ShipTransfers.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Fleets/FleetRules.h"
#include "Game/UIControllers/Fleets/StackingBonusesController.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

class FleetDetails;
class FleetOrder;
class ProxyFleet;

// One of the six places for ships in a fleet.
class FleetSlotV2 : public ZelBehaviour {
    DESCRIBED(FleetSlotV2, ZelBehaviour)
public:
    FIELD(int, m_SlotId) = 0;
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Button);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Ship);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Empty);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Away);    // says that the fleet is away, so the player can't add a ship
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Target);  // shown while the player can put a ship here
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Work);    // shows the work on the ship, and how long it takes
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_WorkTime);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Number);   // the number of the place; hidden for the flagship
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Waiting);  // shown until the server has confirmed which ship is here
    METHOD(OnSlotClick);
    METHOD(OnDoubleClick);
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    METHOD(OnEndDrag);
    DESCRIBED_END
    void Show(const BaseShipController* ship, bool isReachable);
    void OnSlotClick();
    void OnDoubleClick();
    void OnStartDrag();
    void OnDrag();
    void OnEndDrag();
private:
    FleetDetails* Details() const;
};

class FleetDetailsPanelV2 : public ZelBehaviour {
    DESCRIBED(FleetDetailsPanelV2, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Repair);
    METHOD(OnLaunchClick);
    METHOD(OnRecallClick);
    METHOD(OnInstantCompleteRepairClick);
    METHOD(OnCancelRepairClick);
    DESCRIBED_END
    void UpdatePanel(const BaseFleetController& fleet, const BaseShipController* chosen);
    void OnLaunchClick();
    void OnRecallClick();
    void OnInstantCompleteRepairClick();
    void OnCancelRepairClick();
protected:
    void OnCreated() override { Show(FleetOrders()); }
private:
    static void Show(const FleetOrders& orders) {
        Context::Root().Get("dialog.fleetOrders")->WriteTypeReflected(&orders);
    }
    Ref<BaseFleetController> Fleet() const;
    bool Give(const FleetOrder& order) const;
    std::string mFleetId;
};

// The buttons for what the player can do with the selected ship, and a page that shows the ship's parts.
class ShipDetailsPanel : public ZelBehaviour {
    DESCRIBED(ShipDetailsPanel, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Ship);
    // a button that opens the better versions of the hull, if there are any
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Marks);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_FleetPage);  // either `m_FleetPage` or `m_ShipPage` is visible
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ShipPage);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Doll);  // shows the ship and its parts on `m_ShipPage`
    METHOD(OnRefitClick);
    METHOD(OnMoveClick);
    METHOD(OnTakeOutClick);
    METHOD(OnScrapClick);
    METHOD(OnDetailsClick);
    METHOD(OnUpgradeClick);
    METHOD(OnRefitAccelClick);
    METHOD(OnCancelRefitClick);
    DESCRIBED_END
    void SetShip(const BaseShipController* ship);  // null if no ship is selected
    void UpdatePanel();
    Ref<BaseShipController> Ship() const;
    bool IsShipPageOpen() const { return m_ShipPage->IsActive(); }
    void OnRefitClick();
    void OnMoveClick();
    void OnTakeOutClick();
    void OnScrapClick();
    void OnDetailsClick() { ShowPage(!IsShipPageOpen()); }
    void OnUpgradeClick();
    void OnRefitAccelClick();
    void OnCancelRefitClick();
    void ShowPage(bool isShip);
protected:
    void OnCreated() override;
private:
    static void Show(const ShipOrders& orders) {
        Context::Root().Get("dialog.shipOrders")->WriteTypeReflected(&orders);
    }
    std::string mShipId;
};

// Shows the ships of a fleet, the sums of their values, and the fleet's name. To move a ship, the player drags it, or
// presses "move" and then taps a new place, also in another fleet.
class FleetDetails : public ZelBehaviour {
    DESCRIBED(FleetDetails, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    REQUIRED_FIELD(std::vector<WeakRef<FleetSlotV2>>, m_Slots);
    REQUIRED_FIELD(WeakRef<FleetDetailsPanelV2>, m_FleetStatus);
    REQUIRED_FIELD(WeakRef<ShipDetailsPanel>, m_ShipStatus);
    REQUIRED_FIELD(WeakRef<InputField>, m_Name);
    METHOD(ChangeFleetName);
    METHOD(OpenFleetBonusesDialog);
    METHOD(OnFormationClick);
    METHOD(OnFleetCommanderClick);
    DESCRIBED_END

    void SetFleet(std::string_view id);
    Ref<BaseFleetController> Fleet() const;
    void ChangeFleetName();
    void OpenFleetBonusesDialog();
    void OnFormationClick();
    void OnFleetCommanderClick();

    void AddShip(std::string_view ship);  // opens the list of ships for the first free place, with `ship` selected
    void OnSlotClicked(int slot);
    void OnSlotDoubleClicked(int slot);
    void TakeOut(int slot);
    bool IsMoving() const { return mTransfers->IsUnderWay(); }
    bool AwaitsMove() const { return mTransfers->IsAwaited(); }  // whether the server hasn't answered the last move yet
    void BeginMove();  // lets the player tap a new place for the selected ship; a second call cancels this
    // Cancels a move, or closes the page of a ship. Returns false if there was nothing to do.
    bool GoBack();
    void PickUp(int slot);
    void Drag();
    void Drop();
protected:
    void OnCreated() override;
    void OnEnabled() override { mHasChanged = true; }
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    Ref<BaseShipController> ShipIn(int slot) const;
    int FirstShip() const;  // the place of the first ship, or `MAX_SHIPS` if there is none
    void ResponseOnChange() { mHasChanged = true; }
    bool IsInFront() const;
    void ResponseOnNameSelected(bool isSelected);
    void ShowUpgraded();
    void ResponseOnShipUpgraded(BaseShipController& ship, std::string_view oldId);
    void PlayOverweightSound();
    void Choose(int slot);
    void OpenShipsFor(int slot, std::string_view ship = {});
    void MoveTo(int slot, const Ref<BaseShipController>& ship);
    void Refresh();
    // Writes the values that the fleet's page shows: sums, bonuses and XP.
    void SetupXP(const BaseFleetController& fleet) const;
    FleetSlotV2* SlotAtPointer() const;
    WeakRef<ProxyFleet> mProxy;  // the shown fleet, with the values that come from the map where it is
    // `mNameBefore` is the name that Escape restores.
    std::string mFleetId, mShownName, mNameBefore;
    // The number of the last order for a new name. Until the server has confirmed this order, the fleet still has its
    // old name.
    int mNameOrder = 0;
    int mChosen = -1;
    // `mIsWaiting`: the server hasn't yet answered an order to change the fleet's commander or formation.
    // `mIsNameHalfTyped`: another dialog has opened while the player was typing the name.
    bool mHasChanged = true, mIsWaiting = false, mIsNameHalfTyped = false;
    int mUpgradedSlot = -1;               // the place of a ship that was just upgraded, or -1
    double mMoveTime = -1;                // when a tap last put a ship into a place
    WeakRef<BaseShipController> mMoving;  // the ship for which the player is choosing a new place
    Ref<SceneObject> mCarried;            // the picture of the ship that the player is dragging
    const Ref<ShipTransfers> mTransfers = New<ShipTransfers>();
    StackingBonusesController mBonuses;
};

}  // namespace qd
