#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/FleetOrder.h"
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Lib/Core/Config.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {

// One order, wherever the fleet is.
TEST_F(BaseTest, AFleetOrderGoesToTheGateOrToTheMap) {
    Config::Inst().USER_ID = "5000";
    const auto provider = New<GameServiceProvider>();
    const auto comms = New<SectorGatewayConnection>(*provider);
    const auto maps = New<MetaConnections>();
    const auto fleets = New<FleetManager>(*Base);
    Define("Fleet", {{"tag", "Fleet"}});
    Context::Root().SetItem("instances.base.RepairYard.maxFleetMass", 5);
    Define("HullA", {{"tag", "Hull"}});
    for (const char* line : {"t,50,HullA", "t,60,Fleet", "e,60,0,50"}) Tell(line);
    Set("60", "state", "ready");
    Set("60", "launch", 1);
    Set("60", "mass", 1);
    const Ref<ProxyFleet> fleet = fleets->GetFleetFromBaseId("60");
    TakeOrders();
    EXPECT_TRUE(FleetOrder::Attack("12").GiveTo(*fleet));
    EXPECT_EQ(TakeOrders(), "ry lf,60,a,12\n");

    Set("60", "meta", 100);
    fleet->BaseFleet()->SetMetaId(100);
    EXPECT_FALSE(FleetOrder::Stop().GiveTo(*fleet)) << "nobody follows its map";
    const auto handle = maps->ConnectMeta(100, MetaConnectionType::Fleet);
    for (const char* line : {"s,1000", "t,7,Fleet", "ac,7,6000,60,x,0,p", "t,8,Fleet", "ac,8,5000,60,x,0,p"}) handle->Controller()->Dispatch(Split(line, ','));
    EXPECT_TRUE(FleetOrder::Move({12.7f, 30}, 100).GiveTo(*fleet));
    EXPECT_NE(Log.Lines().find("SendSectorMessage[100] c 8 m,12,30,100"), std::string::npos) << Log.Lines();
    fleets->Dispose();
    maps->Dispose();
    provider->Dispose();
}

}  // namespace qd
