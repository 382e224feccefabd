#pragma once
#include "Game/Doors/ItemDialogs.h"
#include "Game/UIControllers/Common/DetailPane.h"

namespace qd {

class ObjectController;

// Some materials are only had by taking a ship apart. Lists the ships that contain one: those at home that are whole
// and in no fleet.
class CoreExtractionDialogController : public DialogController {
    DESCRIBED(CoreExtractionDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_RightPanel);
    METHOD(OnScrapPressed);
    METHOD(OnHelpPressed);
    DESCRIBED_END
    void InitDialog(CoreExtractionInitData& record);
    void OnScrapPressed();  // asks first
    void OnHelpPressed();   // opens the fleets, where ships are taken out and repaired
private:
    void PopulateList();
    std::string mCoreType;
};

}  // namespace qd
