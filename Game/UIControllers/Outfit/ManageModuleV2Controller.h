#pragma once
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Common/Outfitting/DoubleiController.h"
#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class EditModuleController;
struct ManageModuleInitData;

// Fits out a building with weapons, armour and other parts. What the player sees is the design that the server keeps,
// which ends with the dialog. If the server opens another design meanwhile, the dialog shows that.
class ManageModuleV2Controller : public DialogController {
    DESCRIBED(ManageModuleV2Controller, DialogController)
public:
    REQUIRED_FIELD(WeakRef<OutfitArea>, m_Area);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_BuildPathComponent);  // all below it shows the design
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<ModifiableStatsList>, m_Stats);
    METHOD(OnBackPressed);
    METHOD(OnExistingProcessInstantPressed);
    METHOD(OnExistingProcessCancelPressed);
    DESCRIBED_END

    void InitDialog(ManageModuleInitData& record);
    void OnBackPressed() { BackButtonClose(); }
    void BackButtonClose() override;         // asks first if something would be lost
    void OnExistingProcessInstantPressed();  // finishes the refit of another building, which blocks this one
    void OnExistingProcessCancelPressed();
    EditModuleController* Design() const;  // null once the server has closed the design
protected:
    void OnZelDestroy() override;
private:
    void ReloadDialogFromController(EditModuleController& design);
    void ResponseOnCombat(bool) { Refresh(); }  // the design stays, and can be built after the battle
    void Refit(Order::Way way, Ref<EditModuleController> design);
    void Refresh();
    void SuggestWeapon();
    void ResponseOnChange();
    WeakRef<EditModuleController> mEditModuleController;
    std::string mModuleId;  // the building that is fitted out
    bool mMaySuggest = true;
};

}  // namespace qd
