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

// One of a fleet's six places, with the ship in it.
class FleetSlotV2 : public ZelBehaviour {
    DESCRIBED(FleetSlotV2, ZelBehaviour)
public:
    FIELD(int, m_SlotId) = 0;
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Button);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Ship);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Empty);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Away);    // says why no ship can be added
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Target);  // shown while a ship can be put here
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Work);    // shows the work on the ship, and how long it takes
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_WorkTime);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Number);   // the place's number, hidden for a flagship
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Waiting);  // shown until the server has answered which ship is here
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

// The buttons for orders to a fleet: repairs, launch and return.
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

// The buttons for orders to the chosen ship, and a page that shows its parts.
class ShipDetailsPanel : public ZelBehaviour {
    DESCRIBED(ShipDetailsPanel, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Ship);  // leads to the ship, for everything below it
    // a button that leads to the better hulls of the ship's kind, if there are any
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Marks);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_FleetPage);  // either this page or the next one is shown
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ShipPage);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Doll);  // the ship with its parts, on its page
    METHOD(OnRefitClick);
    METHOD(OnMoveClick);
    METHOD(OnTakeOutClick);
    METHOD(OnScrapClick);
    METHOD(OnDetailsClick);
    METHOD(OnUpgradeClick);
    METHOD(OnRefitAccelClick);
    METHOD(OnCancelRefitClick);
    DESCRIBED_END
    void SetShip(const BaseShipController* ship);  // null: none is chosen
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

// Shows the places of a fleet with their ships, the values that the ships have together, and the fleet's name. The
// player moves a ship by dragging it, or by choosing "move" and then a place, which may be in another fleet.
class FleetDetails : public ZelBehaviour {
    DESCRIBED(FleetDetails, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);  // everything below it shows the fleet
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

    void AddShip(std::string_view ship);  // opens the list of ships for the first free place, and chooses `ship` there
    void OnSlotClicked(int slot);
    void OnSlotDoubleClicked(int slot);
    void TakeOut(int slot);
    bool IsMoving() const { return mTransfers->IsUnderWay(); }   // whether a ship is being moved
    bool AwaitsMove() const { return mTransfers->IsAwaited(); }  // whether the server hasn't answered the last move yet
    void BeginMove();  // lets the player choose a new place for the chosen ship; a second call cancels that
    // Ends a move, or leaves the page of a ship. False if there was neither.
    bool GoBack();
    void PickUp(int slot);
    void Drag();
    void Drop();
protected:
    void OnCreated() override;
    void OnEnabled() override { mHasChanged = true; }  // something may have been ordered while the page was hidden
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    Ref<BaseShipController> ShipIn(int slot) const;  // null if the place is empty
    int FirstShip() const;                           // the place of the first ship; `MAX_SHIPS` if there is none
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
    // Writes all values of the fleet that its page shows: sums, bonuses and experience.
    void SetupXP(const BaseFleetController& fleet) const;
    FleetSlotV2* SlotAtPointer() const;
    WeakRef<ProxyFleet> mProxy;  // the same fleet on its map
    // `mNameBefore` is the name when the player begins to type.
    std::string mFleetId, mShownName, mNameBefore;
    // the number of the acknowledgement for a new name; until it comes, the fleet has the old name
    int mNameOrder = 0;
    int mChosen = -1;
    // `mIsWaiting`: the server hasn't answered yet an order about the fleet's commander or formation.
    // `mIsNameHalfTyped`: another dialog has interrupted the player while they typed.
    bool mHasChanged = true, mIsWaiting = false, mIsNameHalfTyped = false;
    int mUpgradedSlot = -1;               // the place of a ship that has just been upgraded
    double mMoveTime = -1;                // the time at which a tap last put a ship into a place
    WeakRef<BaseShipController> mMoving;  // the ship for which the player chooses a place
    Ref<SceneObject> mCarried;            // the picture of a dragged ship, under the finger
    const Ref<ShipTransfers> mTransfers = New<ShipTransfers>();
    StackingBonusesController mBonuses;
};

}  // namespace qd
