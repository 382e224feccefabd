#pragma once
#include "Game/Doors/ItemDialogs.h"
#include "Game/UIControllers/Common/DetailPane.h"

namespace qd {

class ObjectController;

// Some materials are only had by taking a ship apart. Lists those that have it: whole ones at home, that no fleet
// needs.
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
    void OnHelpPressed();   // ships are taken out of fleets there, and mended
private:
    void PopulateList();
    std::string mCoreType;
};

}  // namespace qd
