#pragma once
#include "Game/Controllers/Base/Ships/OpenDesignRequest.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Common/PaperDoll/OutfitArea.h"
#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class ShipFactoryController;

// The ship factory, in which the player designs a new ship or refits an old one. The server stores the design, and
// closes it when this dialog closes. Until it has arrived, only the hull is shown. All other values of the dialog are
// in "dialog.ShipFactory".
class ShipFactoryDialogController : public DialogController {
    DESCRIBED(ShipFactoryDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<OutfitArea>, m_Area);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Design);
    // shows the factory's present work in place of the buttons
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Factory);
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    // shows the ship's stats, and how the player's changes affect them
    REQUIRED_FIELD(WeakRef<ModifiableStatsList>, m_Stats);
    METHOD(OnAccelerateFactoryPressed);
    METHOD(OnBackPressed);
    METHOD(OnHullSelectorPressed);
    METHOD(OnUpgradeShipPressed);
    DESCRIBED_END

    // Returns false if the factory is missing or has no power, or while the base is attacked. The player sees the
    // reason.
    static bool CanOpen(EditNewShipInitData& record);
    static bool CanOpen(RefitShipInitData& record);
    bool GoTo(RefitShipInitData& record) const { return record.ShipId == mShipId; }
    static ShipFactoryDialogController* Current();
    void InitDialog(EditNewShipInitData& record) { LoadDialogFromIdOrType(record.ShipType, false); }
    void InitDialog(RefitShipInitData& record) { LoadDialogFromIdOrType(record.ShipId, true); }
    // Opens the design for a ship with this id, or for a new ship of this type. It replaces the present design.
    void LoadDialogFromIdOrType(std::string_view idOrType, bool isRefit);
    EditHullController* EditHull() const { return mEditHull.Get(); }

    void OnAccelerateFactoryPressed();  // finishes the factory's present work for coins
    void OnBackPressed() { BackButtonClose(); }
    void BackButtonClose() override;  // asks the player first if changes would be lost
    void OnHullSelectorPressed();
    void OnUpgradeShipPressed();  // asks the player first if changes would be lost
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
private:
    void ResponseOnCombat(bool) { Refresh(); }  // during a battle the ship can't be ordered
    void PrepareRequest();
    void OnNewEditHull(EditHullController& design);
    void OnRequestFailed();
    void LeaveForUpgrade();
    void OnBulkPurchaseAccepted(bool isAccepted);
    void OnEditHullDisposed();
    void GoOnWithoutDesign();
    void SetEditHull(EditHullController* design);
    void ShowHull(const Context& hull);
    void Refresh();
    std::string Obstacle() const;

    // If the refit would destroy parts, or if the ship would have no weapons, asks the player before `goOn` is called.
    void AskFirst(Ref<Call> goOn);
    void OnWarningResult(std::string_view button, Ref<Call> goOn);
    void Build(Order::Way way, Ref<EditHullController> design);
    std::string GetEditSkin() const;
    std::vector<std::string> FindConsumableComponentIds() const;
    bool HasReplacedConsumableComponent() const;

    static inline WeakRef<ShipFactoryDialogController> sCurrent;
    Ref<OpenDesignRequest> mRequest;
    WeakRef<EditHullController> mEditHull;
    std::string mDesignId;
    bool mIsRefit = false, mHasOrdered = false;
    std::string mShipId, mStartSkin;  // the ship that is refitted, and the skin that it had at the beginning
    // ids of the parts with a limited number of uses that the ship had at the beginning
    std::vector<std::string> mConsumableIds;
};

}  // namespace qd
