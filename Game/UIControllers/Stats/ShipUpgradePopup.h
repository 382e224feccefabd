#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// The marks of a hull, each compared with the ship or hull that is asked about.
//     UIManager::Inst().QueueDialog(New<ShipUpgradePopupInitData>("/instances.base.50"));
struct ShipUpgradePopupInitData : DialogInitProperties {
    explicit ShipUpgradePopupInitData(std::string_view shipOrHull) : Path(shipOrHull) {}
    std::string Path;                                   // a ship, which can be upgraded here, or "/objects.HullA"
    bool CanLoadDialog() override;                      // it has other marks
};

}  // namespace qd
