#pragma once
#include "Game/Doors/ItemDialogs.h"
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Game/UIControllers/Common/Radio/RadioButtonList.h"

namespace qd {

// Lets the player recycle spare parts. They choose the resource that they get, and see how much of it is lost because
// the storage is full.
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
    int GetRefundVal(std::string_view resource) const;  // how much of the resource the player gets for one part
    void OnConfirmScrap(std::string_view button, int toldLost);
    std::string mItemId, mSelectedRestype = "Rads";
    bool isToken = false;
};

}  // namespace qd
