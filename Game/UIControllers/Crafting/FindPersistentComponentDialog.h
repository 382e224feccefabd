#pragma once
#include "Game/Doors/ItemDialogs.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"

namespace qd {

class BaseController;

// Lists the ships and buildings that have a certain part. The player can refit them from here.
class FindPersistentComponentDialogController : public DialogController {
    DESCRIBED(FindPersistentComponentDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_RightPanel);
    METHOD(OnRefitPressed);
    METHOD(OnFleetPressed);
    METHOD(OnInfoPressed);
    METHOD(OnHelpPressed);
    DESCRIBED_END
    void InitDialog(FindPersistentComponentInitData& record);
    void OnRefitPressed();
    void OnFleetPressed();  // opens the fleet of a ship that can't be refitted now
    void OnHelpPressed();   // opens the design of a new ship, on which the player can use the part
    void OnInfoPressed();
    static void SortItemsList(std::vector<std::string>& paths);
private:
    void PopulateList();
    static void ShowWhoCanBeRefitted(const BaseController& base);
    std::string mComponentType;
    bool isToken = false;
};

}  // namespace qd
