#pragma once
#include "Game/Controllers/Base/Ships/DesignRequest.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Common/PaperDoll/OutfitArea.h"
#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class ShipFactoryController;

// The ship factory: a new ship is designed or an old one refitted, and built. What the player sees is the design that
// the server keeps; it is left with the dialog. Until the server has opened it, only the hull is shown. All else that
// the dialog shows stands at "dialog.ShipFactory".
class ShipFactoryDialogController : public DialogController {
    DESCRIBED(ShipFactoryDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<OutfitArea>, m_Area);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Design);   // all below it shows the design
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Factory);  // the factory's present work, in place of the buttons
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<ModifiableStatsList>, m_Stats);  // the stats, and how the player's changes affect them
    METHOD(OnAccelerateFactoryPressed);
    METHOD(OnBackPressed);
    METHOD(OnHullSelectorPressed);
    METHOD(OnUpgradeShipPressed);
    DESCRIBED_END

    // False if there is no factory with power, or while the base is attacked. The player is told what is wrong.
    static bool CanOpen(EditNewShipInitData& record);
    static bool CanOpen(RefitShipInitData& record);
    bool GoTo(RefitShipInitData& record) const { return record.ShipId == mShipId; }
    static ShipFactoryDialogController* Current();  // the open one, or null
    void InitDialog(EditNewShipInitData& record) { LoadDialogFromIdOrType(record.ShipType, false); }
    void InitDialog(RefitShipInitData& record) { LoadDialogFromIdOrType(record.ShipId, true); }
    void LoadDialogFromIdOrType(std::string_view idOrType, bool isRefit);  // replaces what was asked for before
    EditHullController* EditHull() const { return mEditHull.Get(); }

    void OnAccelerateFactoryPressed();  // finishes the factory's present work
    void OnBackPressed() { BackButtonClose(); }
    void BackButtonClose() override;  // asks first if something would be lost
    void OnHullSelectorPressed();
    void OnUpgradeShipPressed();  // asks first, like `BackButtonClose`
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
private:
    void ResponseOnCombat(bool) { Refresh(); }  // the design stays, and can be built after the battle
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
    std::string Obstacle() const;  // why the design can't be built; empty if it can

    void AskFirst(Ref<Call> goOn);  // asks the player if a refit loses something, or if the ship can't shoot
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
    std::string mShipId, mStartSkin;          // the ship that is refitted, and its skin before that
    std::vector<std::string> mConsumableIds;  // of charged parts that the ship had
};

}  // namespace qd
