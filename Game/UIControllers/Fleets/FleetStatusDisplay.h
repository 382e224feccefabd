#pragma once
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

class BaseFleetController;
class ProxyFleet;

// Shows a fleet in lists and tabs: its first ship, what it is doing, and how damaged it is. The component's path must
// be the place of a `ProxyFleet` in the data tree.
class FleetStatusDisplay : public ContextBindComponent {
    DESCRIBED(FleetStatusDisplay, ContextBindComponent)
public:
    FIELD(WeakRef<Sprite>, m_Picture);
    FIELD(WeakRef<ContextLabelComponent>, m_State);
    FIELD(WeakRef<Sprite>, m_Health);
    FIELD(WeakRef<SceneObject>, m_Join);  // a button that opens the fleet's battle; shown only while it fights
    FIELD(WeakRef<SceneObject>, m_Add);   // asks the player to add ships; shown while the fleet has none
    FIELD(WeakRef<SceneObject>, m_Bar);   // the frame around `m_Health`; hidden while the fleet has no ships
    METHOD(OnJoinPressed);
    DESCRIBED_END
    FleetStatusDisplay() { UpdateBeforeLayout = true; }
    void OnJoinPressed();
protected:
    void OnFirstFrame() override;
    std::string_view GetBindString() override {
        static const std::string binding = std::string(FLEET_STATUS_BINDING)
            + "[/instances.base.RepairYard.repairfleet.cur][timer.duration][blackMarketDock][guardBase][isCalledBack][awaitsAnswer][cargo]"
              "[slots.0.picture][slots.1.picture][slots.2.picture][slots.3.picture][slots.4.picture][slots.5.picture]";
        return binding;
    }
    void UpdateValue(Context& context) override;
private:
    void ShowPicture(const BaseFleetController& fleet) const;
    WeakRef<const ProxyFleet> mFleet;
};

}  // namespace qd
