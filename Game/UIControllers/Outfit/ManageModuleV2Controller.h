#pragma once
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Common/Outfitting/DoubleiController.h"
#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class EditModuleController;
struct ManageModuleInitData;

// Lets the player choose weapons, armour and other parts for a building. The server stores this choice as a design,
// which is discarded when the dialog closes. If the server opens another design meanwhile, the dialog shows that one.
class ManageModuleV2Controller : public DialogController {
    DESCRIBED(ManageModuleV2Controller, DialogController)
public:
    REQUIRED_FIELD(WeakRef<OutfitArea>, m_Area);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_BuildPathComponent);
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<ModifiableStatsList>, m_Stats);
    METHOD(OnBackPressed);
    METHOD(OnExistingProcessInstantPressed);
    METHOD(OnExistingProcessCancelPressed);
    DESCRIBED_END

    void InitDialog(ManageModuleInitData& record);
    void OnBackPressed() { BackButtonClose(); }
    void BackButtonClose() override;  // asks the player first if changes would be lost
    // Only one building can be refitted at a time. These functions finish or cancel the refit of another one.
    void OnExistingProcessInstantPressed();
    void OnExistingProcessCancelPressed();
    EditModuleController* Design() const;  // null if the server has closed the design
protected:
    void OnZelDestroy() override;
private:
    void ReloadDialogFromController(EditModuleController& design);
    // a building can't be refitted during a battle in the base
    void ResponseOnCombat(bool) { Refresh(); }
    void Refit(Order::Way way, Ref<EditModuleController> design);
    void Refresh();
    void SuggestWeapon();
    void ResponseOnChange();
    WeakRef<EditModuleController> mEditModuleController;
    std::string mModuleId;
    bool mMaySuggest = true;
};

}  // namespace qd
