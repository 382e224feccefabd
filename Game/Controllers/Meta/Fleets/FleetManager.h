#pragma once
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"

namespace qd {

// The player's fleets, wherever they are, and which of them is selected. The door `doors::RootView::Fleets` leads here. Main thread.
class FleetManager : public GameController {
    using Text = std::string_view;
public:
    static constexpr Text CONTEXT_PATH = "instances.fleet";

    explicit FleetManager(BaseController& base);
    Text ControllerTypeName() const override { return "FleetManager"; }
    void Dispose() override;
    Ref<BaseController> BaseControl() const { return mBase.Hold(); }

    // ---- Which there are ----

    std::vector<Ref<ProxyFleet>> ProxyFleets() const;   // by their ids
    ProxyFleet* GetFleetFromBaseId(Text id) const { return FindObj<ProxyFleet>(id); }
    ProxyFleet* GetFleetFromIndex(int index) const;     // from 1 on

    // ---- Which one is selected ----

    ProxyFleet* CurrentSelectedFleet() const { return mCurrentSelectedFleet.Hold().Get(); }
    void SelectFleet(Text id);
    void DeselectFleet(Text id);
    void EnsureNonEmptyFleetSelected();
    void SelectFleetLater(Text id) { mRelayFleetSelected = id; }        // once the fleet tabs are seen again
    bool RelaySelectFleet();

    Event<ProxyFleet&> OnNewProxyFleet;
    Event<ProxyFleet*> OnFleetSelected;
    Event<ProxyFleet&> OnSelectedFleetLayoutChange;

private:
    void ResponseOnNewBaseObject(BaseObjectController& object);
    void ResponseOnObjectRemoved(ObjectController& object);
    void ResponseOnBaseCombat(bool isInCombat);
    WeakRef<BaseController> mBase;
    WeakRef<ProxyFleet> mCurrentSelectedFleet;
    std::string mRelayFleetSelected, mSelectedBeforeCombat;
};

}  // namespace qd
