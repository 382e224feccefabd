#pragma once
#include "Game/Controllers/Meta/MetaFleetController.h"

namespace qd {

class ProxyFleet;

// One of the player's fleets while it is on a map. The fleet's node in the data tree then has the values that the map's
// server sends, in place of those from the base. This object is disposed with the fleet, or with the fleet's object on
// the map. Main thread; any event handler may dispose it.
class FleetOnMap : public Disposable {
    using Text = std::string_view;
public:
    FleetOnMap(ProxyFleet& fleet, MetaFleetController& there);
    void Begin();  // call it once `ProxyFleet` has stored this object
    void Dispose() override;
    MetaFleetController& MapFleet() const { return *mMapFleet; }
private:
    struct Modifier {
        std::string Type;
        RunningTimer Timer;
    };
    Context& Node() const;
    void OnDisposing();
    void OnLineReceived();
    void ShowValues();
    void ShowActivity();
    void ShowBattle(Text state);
    void ShowEscort();
    void ShowWarp();
    void ShowModifiers(Text modifiers);
    void EndModifier(Text type);
    void OnModifierOver(const std::string& type) { EndModifier(type); }
    void OnGuardBase();
    void OnPeaceState(PeaceState state, float delay);
    void SayReady() const;
    void SayDefeated() const { SayLast("vofleetdefeated"); }
    void SayEscortFull() const { SayLast("vofleetescortfull"); }
    void SayLast(Text line) const;  // no other voice line can interrupt this one
    ProxyFleet& mFleet;
    const Ref<MetaFleetController> mMapFleet;
    std::vector<Modifier> mModifiers;
};

}  // namespace qd
