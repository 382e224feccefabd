#pragma once
#include "Game/Controllers/Base/Ships/DesignRequest.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Common/PaperDoll/OutfitArea.h"
#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class ShipFactoryController;

// The ship factory, in which the player designs a new ship or refits an old one. The dialog shows the design that the
// server stores, and the design is closed with the dialog. Until the server has opened it, only the hull is shown. All
// other values of the dialog are at "dialog.ShipFactory".
class ShipFactoryDialogController : public DialogController {
    DESCRIBED(ShipFactoryDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<OutfitArea>, m_Area);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Design);  // the parent of all widgets that show the design
    // the factory's present work; shown instead of the buttons
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Factory);
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<ModifiableStatsList>, m_Stats);  // the stats, and how the player's changes affect them
    METHOD(OnAccelerateFactoryPressed);
    METHOD(OnBackPressed);
    METHOD(OnHullSelectorPressed);
    METHOD(OnUpgradeShipPressed);
    DESCRIBED_END

    // Returns false if there is no factory with power, or while the base is attacked. The player then sees the reason.
    static bool CanOpen(EditNewShipInitData& record);
    static bool CanOpen(RefitShipInitData& record);
    bool GoTo(RefitShipInitData& record) const { return record.ShipId == mShipId; }
    static ShipFactoryDialogController* Current();  // the open dialog, or null
    void InitDialog(EditNewShipInitData& record) { LoadDialogFromIdOrType(record.ShipType, false); }
    void InitDialog(RefitShipInitData& record) { LoadDialogFromIdOrType(record.ShipId, true); }
    // opens a ship by its id or a new one by its type, instead of the previous one
    void LoadDialogFromIdOrType(std::string_view idOrType, bool isRefit);
    EditHullController* EditHull() const { return mEditHull.Get(); }

    void OnAccelerateFactoryPressed();  // finishes the factory's present work at once
    void OnBackPressed() { BackButtonClose(); }
    void BackButtonClose() override;  // asks the player first if changes would be lost
    void OnHullSelectorPressed();
    void OnUpgradeShipPressed();  // asks the player first if changes would be lost
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
private:
    void ResponseOnCombat(bool) { Refresh(); }  // the design stays open, and can be built after the battle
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
    std::string Obstacle() const;  // why the design can't be built, or empty if it can

    // asks the player first if the refit destroys parts, or if the ship would have no weapons
    void AskFirst(Ref<Call> goOn);
    void OnWarningResult(std::string_view button, Ref<Call> goOn);
    void Build(Order::Way way, Ref<EditHullController> design);
    std::string GetEditSkin() const;
    std::vector<std::string> FindConsumableComponentIds() const;
    bool HasReplacedConsumableComponent() const;

    static inline WeakRef<ShipFactoryDialogController> sCurrent;
    Ref<DesignRequest> mRequest;
    WeakRef<EditHullController> mEditHull;
    std::string mDesignId;
    bool mIsRefit = false, mHasOrdered = false;
    std::string mShipId, mStartSkin;          // the ship that is being refitted, and the skin that it had before
    std::vector<std::string> mConsumableIds;  // ids of the parts with charges that the ship had
};

}  // namespace qd
