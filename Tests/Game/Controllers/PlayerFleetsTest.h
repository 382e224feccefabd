#pragma once
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/Fleets/FleetEscorts.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Maps.h"
#include "Lib/Core/Config.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {

// For tests of the player's fleets, which have the ids 60 to 62. The test takes the place of the servers for the base
// and the maps.
class PlayerFleetsTest : public BaseTest {
protected:
    PlayerFleetsTest() {
        Config::Inst().USER_ID = "5000";
        Define("Fleet", {{"tag", "Fleet"}});
        Define("HullA", {{"tag", "Hull"}});
        Context::Root().SetItem("instances.base.RepairYard.maxFleetMass", 5);
        for (const auto& [status, state, isTarget] :
            {std::tuple{"emptyEscortStatus", 0, 0}, {"escortTargetStatus", 3, 1}, {"escortPendingStatus", 1, 0}}) {
            Context::Root().SetItem("static." + std::string(status) + ".state", state);
            Context::Root().SetItem("static." + std::string(status) + ".isTarget", isTarget);
        }
        for (const char* id : {"60", "61", "62"}) {
            const std::string ship = "1" + std::string(id);
            for (const std::string& line :
                {"t," + ship + ",HullA", "t," + std::string(id) + ",Fleet", "e," + std::string(id) + ",0," + ship})
                Tell(line);
            Set(id, "state", "ready");
            Set(id, "health", 1.f);
            Set(id, "launch", 1);
            Set(id, "mass", 1);
        }
        doors::Maps::OnFleetBattle.Add<&Counter::Count>(Fights.Get());
        TakeSent();
    }
    ~PlayerFleetsTest() override {
        mEscorts->Dispose();
        Fleets->Dispose();
        Maps->Dispose();
        mProvider->Dispose();
    }
    ProxyFleet& Fleet(std::string_view id = "60") const { return *Fleets->GetFleetFromBaseId(id); }
    void Frame() { Fleets->Update(); }
    void GoTo(const std::string& id, int mapId) {
        Set(id, "state", mapId == 0 ? "ready" : "deployed");
        Set(id, "meta", mapId);
        Frame();
    }
    void TellMap(int mapId, const std::string& line) const {
        const Ref<MetaController> map = Maps->Find(mapId);
        if (map) map->Dispatch(Split(line, ','));
    }
    void Appear(int mapId, const std::string& id, const std::string& fleet, const std::string& owner = "5000") {
        const std::string attributes = "ac," + id + "," + owner + "," + fleet + ",x,0,p";
        for (const std::string& line : {"t," + id + ",Fleet", attributes, "av," + id + ",1,0,5,0,0", "end," + id})
            TellMap(mapId, line);
        Frame();
    }
    // Returns what was sent to the servers of the base and the maps, such as "ry lf,60|100 c 8 rc|".
    std::string TakeSent() const {
        const std::string lines = Log.Lines();
        std::string sent;
        for (const std::string_view line : Split(lines, '\n'))
            for (const std::string_view beginning : {"BaseGatewayConnection: ", "SendSectorMessage"})
                if (const size_t at = line.find(beginning); at != line.npos)
                    (sent += line.substr(at + beginning.size())) += '|';
        Log.Clear();
        return sent;
    }
    struct Counter : Disposable {
        void Count(const ProxyFleet&, bool begins) { Running += begins ? 1 : -1; }
        int Running = 0;
    };
    const Ref<Counter> Fights = New<Counter>();
private:
    const Ref<GameServiceProvider> mProvider = New<GameServiceProvider>();
    const Ref<SectorGatewayConnection> mComms = New<SectorGatewayConnection>(*mProvider);
protected:
    const Ref<MetaConnections> Maps = New<MetaConnections>();
    const Ref<FleetManager> Fleets = New<FleetManager>(*Base);
private:
    const Ref<FleetEscorts> mEscorts = New<FleetEscorts>(*Maps, *Fleets);
};

}  // namespace qd
