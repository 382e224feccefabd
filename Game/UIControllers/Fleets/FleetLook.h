#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// How a fleet looks in lists and tabs: its first ship, what it does, and how whole it is. Its place in the data tree is that of a
// `ProxyFleet`.
class FleetLook : public ContextBindComponent {
    DESCRIBED(FleetLook, ContextBindComponent)
public:
    FIELD(WeakRef<Sprite>, m_Picture);
    FIELD(WeakRef<ContextLabelComponent>, m_State);
    FIELD(WeakRef<Sprite>, m_Health);                   // a bar
    DESCRIBED_END
    FleetLook() { UpdateBeforeLayout = true; }
    const std::string& State() const { return mState; }         // `ProxyFleet::GetSimpleState`
protected:
    std::string_view GetBindString() override { return "[state][health][launch][mass][slots.0.Id][slots.1.Id][slots.2.Id][slots.3.Id][slots.4.Id][slots.5.Id][/dialog.baseInCombat]"; }
    void UpdateValue(Context& context) override;
private:
    std::string mState;
};

}  // namespace qd
