// The dialogs in which the player selects the hull of a new ship: first a faction, then one of its hulls.
#pragma once
#include "Game/Controllers/Base/Ships/PlayerHulls.h"
#include "Game/UIControllers/Common/RequirementPanel.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct HullFactionSelectorInitData : DialogInitProperties {};

// Shows a card for each faction whose hulls the player knows. The card's values are at "dialog.hullFactions.FACTION".
class ShipFactoryHullFactionSelectorDialogController : public DialogController {
    DESCRIBED(ShipFactoryHullFactionSelectorDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    DESCRIBED_END
    void InitDialog(HullFactionSelectorInitData& record);
private:
    void ShowFactions();
    void HandleOnItemSelected(const Value& item, std::string_view path);
};

struct ShipFactoryHullSelectorInitData : DialogInitProperties {
    explicit ShipFactoryHullSelectorInitData(std::string_view faction = {}) : Faction(faction) {}
    const std::string Faction;  // if empty, the hulls of all factions are listed
};

// Lists the hulls of a faction by category, and shows the stats and the needs of the selected one. A press on the
// button passes the hull to the open ship factory. The values of each hull are at
// "dialog.hullSelectorDialog.hulls.TYPE" and inherit from its definition.
class ShipFactoryHullSelectorDialogController : public DialogController {
    DESCRIBED(ShipFactoryHullSelectorDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Hulls);
    METHOD(OnSelectShipPressed);
    DESCRIBED_END
    void InitDialog(ShipFactoryHullSelectorInitData& record);
    void OnSelectShipPressed();
protected:
    void OnZelDestroy() override;
private:
    void DesignChosen();
    void GoBack();
    void ListHulls();
    void HandleOnItemSelected(const Value& item, std::string_view path);
    void HandleOnItemDoublePress(const Value& item, std::string_view path);
    void UpdateSwitchState(const std::string& type);
    std::string mFaction, mChosen;
};

}  // namespace qd
