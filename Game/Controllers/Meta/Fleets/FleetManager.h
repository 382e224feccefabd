#pragma once
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Meta/Fleets/FleetFollowCamera.h"
#include "Game/Controllers/Meta/Fleets/FleetMapConnections.h"
#include "Game/Controllers/Meta/Fleets/FleetTemplateManager.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"

namespace qd {

class MetaFleetController;
class MetaMarketController;
enum class FleetStatus;

// The player's fleets in the base and on maps, and which of them is selected. `doors::RootView::Fleets` returns this
// object. Main thread.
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

    // ---- Finding fleets ----

    std::vector<Ref<ProxyFleet>> ProxyFleets() const;  // sorted by id
    ProxyFleet* GetFleetFromBaseId(Text id) const { return FindObj<ProxyFleet>(id); }
    ProxyFleet* GetFleetFromIndex(int index) const;  // the first fleet has index 1
    ProxyFleet* GetFleetFromMetaId(Text id) const;   // `id` is the id of the fleet's object on a map
    // The selected fleet if it is on this map, or else any fleet on this map.
    ProxyFleet* GetFleetOnMap(int mapId) const;

    // ---- Selection ----

    ProxyFleet* CurrentSelectedFleet() const { return mCurrentSelectedFleet.Hold().Get(); }
    void SelectFleet(Text id);
    void DeselectFleet(Text id);
    void EnsureNonEmptyFleetSelected();
    // Selects a fleet to fight this enemy. The current selection stays if that fleet can leave the base and is strong
    // enough. If not, the best fleet that can leave is selected.
    void SelectFleetFor(const FleetForce& enemy);
    // The damaged fleet that the player should repair before they fight this enemy. Null if a fleet is already strong
    // enough, or if every fleet would still be too weak after a repair. If no fleet can leave now, returns the best
    // damaged one, even if it would still be too weak.
    ProxyFleet* FleetToRepairFor(const FleetForce& enemy) const;
    // The fleet that would be the strongest if the player added ships that are in no fleet now. It may still be too
    // weak for this enemy. Null if a fleet is strong enough without such ships, or if no fleet can get any.
    ProxyFleet* FleetToReinforceFor(const FleetForce& enemy) const;
    // Whether a fleet would be strong enough for this enemy after a repair and with more ships.
    bool CouldBeStrongEnoughFor(const FleetForce& enemy) const;
    // Selects this fleet when the fleet tabs are shown again.
    void SelectFleetLater(Text id) { mRelayFleetSelected = id; }
    bool RelaySelectFleet();
    FleetFollowCamera& Camera() { return *mFollow; }
    FleetTemplateManager& TemplateManager() { return *mTemplates; }

    // ---- Orders and fights ----

    // The selected fleet will escort the next fleet that the player taps.
    bool HasPendingEscort() const { return mHasPendingEscort; }
    void SetHasPendingEscort(bool hasPendingEscort);
    void OnFleetBattleStateChanged(ProxyFleet& fleet, bool begins);
    bool FoughtWithin(float seconds) const;  // whether a fleet is fighting, or began a fight within the last `seconds`
    // Whether one of the fleets fights an enemy of this type, or will do so soon.
    bool IsCurrentCombatTarget(Text fleetType) const;

    Event<ProxyFleet&> OnNewProxyFleet;
    Event<ProxyFleet*> OnFleetSelected;
    Event<ProxyFleet&> OnFleetMoved;        // the fleet has arrived on another map or in the base
    Event<ProxyFleet&> OnMetaFleetChanged;  // the fleet's object on a map was created or removed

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
    const Ref<FleetMapConnections> mMaps = New<FleetMapConnections>(*this);
    const Ref<FleetFollowCamera> mFollow = New<FleetFollowCamera>(*this);
    const Ref<FleetTemplateManager> mTemplates;
    double mLastCombatEnd = std::numeric_limits<double>::lowest();
    bool mHasPendingEscort = false;
};

// The fleet's status. A fleet that the player has just sent out already counts as away, before the server confirms it.
FleetStatus StatusNow(const BaseFleetController* fleet);

// Null if no fleet is selected, or if there is no session.
ProxyFleet* SelectedFleet();
// The player's fleet that is docked at this market. If a fleet is selected, only the selected one counts.
MetaFleetController* FleetDockedAt(const MetaMarketController& market);
ProxyFleet* OwnFleet(std::string_view id);
ProxyFleet* OwnFleetOnMap(std::string_view idThere);

}  // namespace qd
