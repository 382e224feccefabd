#pragma once
#include "Game/Doors/ItemDialogs.h"
#include "Game/UIControllers/Common/DetailPane.h"

namespace qd {

class ObjectController;

// Lists the ships from which a material can be extracted. Extracting it destroys the ship. Only undamaged ships at the
// base that belong to no fleet can be used.
class CoreExtractionDialogController : public DialogController {
    DESCRIBED(CoreExtractionDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_RightPanel);
    METHOD(OnScrapPressed);
    METHOD(OnHelpPressed);
    DESCRIBED_END
    void InitDialog(CoreExtractionInitData& record);
    void OnScrapPressed();  // asks the player before the ship is taken apart
    void OnHelpPressed();   // opens the fleet dialog, where the player can repair ships and remove them from a fleet
private:
    void PopulateList();
    std::string mCoreType;
};

}  // namespace qd
