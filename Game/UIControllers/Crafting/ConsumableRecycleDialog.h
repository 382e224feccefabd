#pragma once
#include "Game/Controllers/Base/ConsumableController.h"
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the dialog for recycling items, once the server has confirmed that the player may recycle this item.
struct ConsumableRecycleInitData : DialogInitProperties {
    explicit ConsumableRecycleInitData(std::string_view consumableId) : ConsumableId(consumableId) {}
    const std::string ConsumableId;
};

// Lets the player choose how many items of a stack to recycle. Shows which resources they get, and how much of them is
// lost because the storage is full.
class ConsumableRecycleController : public DialogController {
    DESCRIBED(ConsumableRecycleController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, RecycleInfoText);
    REQUIRED_FIELD(WeakRef<QuantityPicker>, m_Quantity);
    METHOD(OnRecycleClicked);
    DESCRIBED_END
    void InitDialog(ConsumableRecycleInitData& record);
    void OnRecycleClicked();
private:
    void Refresh();
    void CalculateCost(int quantity);
    WeakRef<ConsumableController> mController;
    bool mRefundLost = false;
};

}  // namespace qd
