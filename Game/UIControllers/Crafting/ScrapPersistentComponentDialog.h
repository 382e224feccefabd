#pragma once
#include "Game/Doors/ItemDialogs.h"
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Game/UIControllers/Common/Radio/RadioButtonList.h"

namespace qd {

// Takes spare parts apart. The player chooses the resource that they get for them, and sees what of it there is no room
// for.
class ScrapPersistentComponentDialogController : public DialogController {
    DESCRIBED(ScrapPersistentComponentDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<QuantityPicker>, m_Quantity);
    REQUIRED_FIELD(WeakRef<RadioButtonList>, m_Resources);
    METHOD(OnConfirm);
    DESCRIBED_END
    void InitDialog(ScrapPersistentComponentInitData& record);
    void OnSelectResources(std::string_view resource);
    void Refresh();
    void SetAmount(int amount);
    void OnConfirm();
private:
    int GetRefundVal(std::string_view resource) const;  // for one part
    void OnConfirmScrap(std::string_view button, int toldLost);
    std::string mItemId, mSelectedRestype = "Rads";
    bool isToken = false;
};

}  // namespace qd
