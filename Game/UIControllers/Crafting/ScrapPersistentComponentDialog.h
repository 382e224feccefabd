#pragma once
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Game/UIControllers/Common/Radio/RadioButtonList.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct ScrapPersistentComponentInitData : DialogInitProperties {
    ScrapPersistentComponentInitData(std::string_view itemType, bool isToken) : ItemType(itemType), IsToken(isToken) {}
    const std::string ItemType;
    const bool IsToken;                                 // a consumable that stands for a part
};

// Takes spare parts apart. The player chooses the resource that they get for them, and sees what of it there is no room for.
class ScrapPersistentComponentDialogController : public DialogController {
    DESCRIBED(ScrapPersistentComponentDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<QuantityPicker>, m_Quantity);
    REQUIRED_FIELD(WeakRef<RadioButtonList>, m_Resources);
    METHOD(OnConfirm);
    DESCRIBED_END
    void InitDialog(ScrapPersistentComponentInitData& record);
    void OnSelectResources(std::string_view resource);
    void SetAmount(int amount);
    void OnConfirm();
private:
    int GetRefundVal(const std::string& resource) const;                // of one
    void OnConfirmScrap(std::string_view button);
    std::string mItemId, mSelectedRestype = "Rads";
    bool isToken = false;
};

}  // namespace qd
