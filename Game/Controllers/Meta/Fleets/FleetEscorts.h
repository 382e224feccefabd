#pragma once
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Disposable.h"
#include <set>

namespace qd {

class FleetManager;
class MetaConnections;
class ProxyFleet;

// Which fleets escort which, for fleets of the player and those that they protect. A group is the node
// "escorts.OWNER:FLEET" of the fleet that is protected, with its "escorts". The links "escortGroup" and "escort" in the
// nodes of the player's fleets lead there. The root view owns this object. Main thread.
class FleetEscorts : public Disposable {
    using Text = std::string_view;
public:
    FleetEscorts(MetaConnections& connections, FleetManager& fleets);
    void Dispose() override;
    static bool IsPlayerEscorting(Text owner, int fleetId);  // whether one of the player's fleets escorts that fleet
private:
    static constexpr Logger log = Log::GetLoggerForClass<FleetEscorts>();
    void ResponseOnMetaEscort(Tokens line, int mapId);
    void ResponseOnMetaEscortPlaces(Tokens line, int mapId);
    void ResponseOnFleetMoved(const ProxyFleet& fleet);
    Context& GroupOf(const std::string& target);  // creates the group if it is missing
    void RemoveEscorts(const std::string& target, bool othersOnly);
    bool ClearEscortIfEmpty(const std::string& target);
    void Link(ProxyFleet& fleet) const;
    void LinkAll() const;
    const WeakRef<FleetManager> mFleets;
    std::vector<int> mEscortIds{1, 2, 3, 4, 5, 6, 7, 8, 9, 10};  // free numbers of groups, the next one first
    std::set<std::string, std::less<>> mPending;  // the player's fleets that wait to be accepted as escorts
};

}  // namespace qd
