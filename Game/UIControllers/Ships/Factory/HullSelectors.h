// The dialogs in which the player selects the hull of a new ship: first a faction, then one of its hulls.
#pragma once
#include "Game/Controllers/Base/Ships/PlayerHulls.h"
#include "Game/UIControllers/Common/RequirementPanel.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct HullFactionSelectorInitData : DialogInitProperties {};

// Shows a card for each faction whose hulls the player knows. The values of a card are in
// "dialog.hullFactions.FACTION".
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

// Lists the hulls of a faction by category, so that the player can choose one for the design in the ship factory. The
// values of each hull are in "dialog.hullSelectorDialog.hulls.TYPE". They inherit from the hull's definition.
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
