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
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Factory);  // what it is busy with, in place of the buttons
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<ModifiableStatsList>, m_Stats);  // and what the player's changes did to them
    METHOD(OnAccelerateFactoryPressed);
    METHOD(OnBackPressed);
    METHOD(OnHullSelectorPressed);
    METHOD(OnUpgradeShipPressed);
    DESCRIBED_END

    // There is a factory with power, and nobody attacks the base; else the player is told what is wrong.
    static bool CanOpen(EditNewShipInitData& record);
    static bool CanOpen(RefitShipInitData& record);
    bool GoTo(RefitShipInitData& record) const { return record.ShipId == mShipId; }
    static ShipFactoryDialogController* Current();  // the open one, or null
    void InitDialog(EditNewShipInitData& record) { LoadDialogFromIdOrType(record.ShipType, false); }
    void InitDialog(RefitShipInitData& record) { LoadDialogFromIdOrType(record.ShipId, true); }
    void LoadDialogFromIdOrType(std::string_view idOrType, bool isRefit);  // replaces what was asked for before
    EditHullController* EditHull() const { return mEditHull.Get(); }

    void OnAccelerateFactoryPressed();  // ends what the factory is busy with
    void OnBackPressed() { BackButtonClose(); }
    void BackButtonClose() override;  // asks first if something would be lost
    void OnHullSelectorPressed();
    void OnUpgradeShipPressed();  // asks first, too
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
private:
    void ResponseOnCombat(bool) { Refresh(); }  // the design stays; it can be built once that is over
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
    std::string Obstacle() const;  // why it can't be built; empty: it can

    void AskFirst(Ref<Call> goOn);  // where a refit loses something, or the ship can't shoot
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
    std::string mShipId, mStartSkin;          // of a refit
    std::vector<std::string> mConsumableIds;  // of charged parts that the ship had
};

}  // namespace qd
