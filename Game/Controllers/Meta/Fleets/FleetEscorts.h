#pragma once
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Disposable.h"
#include <set>

namespace qd {

class FleetManager;
class MetaConnections;
class ProxyFleet;

// Knows which fleets escort the player's fleets, and which fleets the player's fleets escort. Writes this to the data
// tree, where the interface reads it: below "escorts" there is a group for each escorted fleet. The root view owns this
// object. Main thread.
class FleetEscorts : public Disposable {
    using Text = std::string_view;
public:
    FleetEscorts(MetaConnections& connections, FleetManager& fleets);
    void Dispose() override;
    static bool IsPlayerEscorting(Text owner, int fleetId);  // whether a fleet of the player escorts this fleet
private:
    static constexpr Logger log = Log::GetLoggerForClass<FleetEscorts>();
    void ResponseOnMetaEscort(Tokens line, int mapId);
    void ResponseOnMetaEscortPlaces(Tokens line, int mapId);
    void ResponseOnFleetMoved(const ProxyFleet& fleet);
    Context& GroupOf(const std::string& target);  // creates the node for an escorted fleet if it doesn't exist
    void RemoveEscorts(const std::string& target, bool othersOnly);
    bool ClearEscortIfEmpty(const std::string& target);
    void Link(ProxyFleet& fleet) const;
    void LinkAll() const;
    const WeakRef<FleetManager> mFleets;
    // The numbers that aren't given to escorted fleets yet. The next fleet gets the first one.
    std::vector<int> mEscortIds{1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
    std::set<std::string, std::less<>> mPending;  // the player's fleets whose request to escort has no answer yet
};

}  // namespace qd
