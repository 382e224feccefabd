#pragma once
#include "Game/Controllers/Meta/MetaFleetController.h"

namespace qd {

class ProxyFleet;

// One of the player's fleets while a map tells of it: writes what the map says into the fleet's node, in place of what
// the base says. Ends with the fleet, or with its object on the map. Main thread; any event may dispose it.
class FleetOnMap : public Disposable {
    using Text = std::string_view;
public:
    FleetOnMap(ProxyFleet& fleet, MetaFleetController& there);
    void Begin();  // called once the fleet holds this object
    void Dispose() override;
    MetaFleetController& There() const { return *mThere; }
private:
    struct Modifier {
        std::string Type;
        RunningTimer Timer;  // none for a permanent modifier
    };
    Context& Node() const;
    void OnDisposing();
    void OnTold();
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
    void SayLast(Text line) const;  // no other line interrupts this one
    ProxyFleet& mFleet;             // the owner of this object
    const Ref<MetaFleetController> mThere;
    std::vector<Modifier> mModifiers;
};

}  // namespace qd
