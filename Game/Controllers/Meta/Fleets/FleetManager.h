#pragma once
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Meta/Fleets/FleetFollow.h"
#include "Game/Controllers/Meta/Fleets/FleetMaps.h"
#include "Game/Controllers/Meta/Fleets/FleetTemplateManager.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"

namespace qd {

class MetaFleetController;
class MetaMarketController;
enum class FleetStatus;

// The player's fleets, wherever they are, and which of them is selected. The door `doors::RootView::Fleets` leads here.
// Main thread.
class FleetManager : public GameController {
    using Text = std::string_view;
public:
    static constexpr Text CONTEXT_PATH = "instances.fleet";

    explicit FleetManager(BaseController& base);
    Text ControllerTypeName() const override { return "FleetManager"; }
    void Dispose() override;
    void Update() {
        mMaps->Update();
        mTemplates->Update();
    }
    Ref<BaseController> BaseControl() const { return mBase.Hold(); }

    // ---- Which there are ----

    std::vector<Ref<ProxyFleet>> ProxyFleets() const;  // by their ids
    ProxyFleet* GetFleetFromBaseId(Text id) const { return FindObj<ProxyFleet>(id); }
    ProxyFleet* GetFleetFromIndex(int index) const;  // from 1 on
    ProxyFleet* GetFleetFromMetaId(Text id) const;   // by the id of its object on a map
    ProxyFleet* GetFleetOnMap(int mapId) const;      // the selected one, if it is there

    // ---- Which one is selected ----

    ProxyFleet* CurrentSelectedFleet() const { return mCurrentSelectedFleet.Hold().Get(); }
    void SelectFleet(Text id);
    void DeselectFleet(Text id);
    void EnsureNonEmptyFleetSelected();
    // Selects a fleet to fight that enemy: the selected one stays if it can go and is a match, else the best of those
    // that can go is selected.
    void SelectFleetFor(const FleetForce& enemy);
    // The fleet to repair before that fight, if no fleet that can go is a match for the enemy. Null if repairs wouldn't
    // change that, unless no fleet can go at all.
    ProxyFleet* FleetToRepairFor(const FleetForce& enemy) const;
    // The fleet to which ships without a fleet should be added, if no fleet is a match for that enemy without them.
    ProxyFleet* FleetToFillFor(const FleetForce& enemy) const;
    // Whether a fleet would be a match once it is repaired and filled with ships that have no fleet.
    bool CouldMatch(const FleetForce& enemy) const;
    void SelectFleetLater(Text id) { mRelayFleetSelected = id; }  // selects it once the fleet tabs are seen again
    bool RelaySelectFleet();
    FleetFollow& Camera() { return *mFollow; }
    FleetTemplateManager& TemplateManager() { return *mTemplates; }

    // ---- Orders and fights ----

    // whether the selected fleet will escort the next fleet that is tapped
    bool HasPendingEscort() const { return mHasPendingEscort; }
    void SetHasPendingEscort(bool hasPendingEscort);
    void OnFleetBattleStateChanged(ProxyFleet& fleet, bool begins);  // called by the fleet
    bool FoughtWithin(float seconds) const;                          // a fleet fights, or did so at most that long ago
    bool IsCurrentCombatTarget(Text fleetType) const;  // one of the fleets fights an enemy of this type, or is about to

    Event<ProxyFleet&> OnNewProxyFleet;
    Event<ProxyFleet*> OnFleetSelected;
    Event<ProxyFleet&> OnFleetMoved;        // the fleet is on another map, or at home
    Event<ProxyFleet&> OnMetaFleetChanged;  // its object on a map has come or gone

private:
    void ResponseOnNewBaseObject(BaseObjectController& object);
    void ResponseOnObjectRemoved(ObjectController& object);
    void RemoveFleet(Text id);
    void ResponseOnBaseCombat(bool isInCombat);
    void ResponseOnMetaId(ProxyFleet& fleet);
    void CountFleets() const;
    void ResponseOnMetaFleet(ProxyFleet& fleet);
    void MarkSelected(bool isSelected) const;
    void ShowLocation() const;
    WeakRef<BaseController> mBase;
    WeakRef<ProxyFleet> mCurrentSelectedFleet;
    std::string mRelayFleetSelected, mSelectedBeforeCombat;
    const Ref<FleetMaps> mMaps = New<FleetMaps>(*this);
    const Ref<FleetFollow> mFollow = New<FleetFollow>(*this);
    const Ref<FleetTemplateManager> mTemplates;
    double mLastCombatEnd = std::numeric_limits<double>::lowest();
    bool mHasPendingEscort = false;
};

// Like `StatusOf`, but a fleet that the player has sent out counts as away at once, before the server confirms it.
FleetStatus StatusNow(const BaseFleetController* fleet);

// The selected fleet. Null if there is none, or no session.
ProxyFleet* SelectedFleet();
// The selected fleet, if it is docked there. With none selected, any of the player's fleets that is.
MetaFleetController* FleetDockedAt(const MetaMarketController& market);
ProxyFleet* OwnFleet(std::string_view id);
ProxyFleet* OwnFleetOnMap(std::string_view idThere);

}  // namespace qd
