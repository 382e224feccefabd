#pragma once
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Lib/Core/Config.h"
#include "Tests/Game/Controllers/ScopeTest.h"

namespace qd {

// For tests of objects on a map. The test takes the place of the server.
//
//     struct FleetTest : MapTest {};
//     MetaController& sector = Follow(100);
//     EXPECT_EQ(Tell("t,7,Fleet1"), "taken");
//     EXPECT_EQ(Shown("[instances.meta.100.7.activity.type]"), "idle");
class MapTest : public ScopeTest {
protected:
    MapTest() { Config::Inst().USER_ID = "5000"; }
    ~MapTest() override { Connections->Dispose(); }
    // Begins to follow a map, and sends its size if it isn't known yet.
    MetaController& Follow(int mapId, MetaConnectionType type = MetaConnectionType::Spectator) {
        mHandles.push_back(Connections->ConnectMeta(mapId, type));
        if (!mHandles.back()->Controller()->IsConnected()) Tell(mapId % 100 == 0 ? "s,1000" : "s,1000,500", mapId);
        return *mHandles.back()->Controller();
    }
    void StopFollowing() { SafeDispose(mHandles); }
    // Sends a message to a map. The result is the same as in `BaseTest::Tell`.
    std::string Tell(std::string_view line, int mapId = 100) const {
        const Ref<MetaController> map = Connections->Find(mapId);
        try {
            return map && map->Dispatch(Split(line, ',')) ? "taken" : "left";
        } catch (const BadLine&) {
            return "bad";
        }
    }
    template <class T = MetaObjectController> T& Object(std::string_view id, int mapId = 100) const {
        return dynamic_cast<T&>(*Ref(Connections->Find(mapId)->FindObj(id)));
    }
    // Returns the messages to the maps' servers since the last call, such as "[100] n 100". There is one on each line.
    std::string TakeOrders() const { return ScopeTest::TakeOrders("SendSectorMessage"); }

    const Ref<SectorGatewayConnection> Comms = New<SectorGatewayConnection>(*Provider);
    const Ref<PlayerRelations> Relations = New<PlayerRelations>();
    const Ref<MetaConnections> Connections = New<MetaConnections>();
private:
    std::vector<Ref<MetaConnectionHandle>> mHandles;
};

}  // namespace qd
