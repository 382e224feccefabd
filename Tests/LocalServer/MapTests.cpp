// The world around a base, as clients see it.
#include "Tests/LocalServer/GatewayClient.h"
#include <thread>

namespace qd {

TEST(LocalMaps, TellAllThatIsThereToWhoLooks) {
    std::string problem;
    const Ref<server::LocalServer> server = server::LocalServer::Open({}, problem);
    ASSERT_TRUE(server) << problem;
    GatewayClient client(*server);
    client.SignIn("guestid", "");
    const auto look = [&](int map) {
        client.SendToMap(map, "n " + ToText(map));
        return client.WaitFor("eof\n");
    };
    const std::string planet = look(101), sector = look(100), far = look(700);
    const struct { const std::string& Map; const char* Line; } ROWS[] = {
        {planet, "map 101\ns,4000,2500,PlanetA;8899AA;3;StarA;FFEEAA\n"}, {planet, "t,101:1001,PlayerBaseA\nac,101:1001,1000,900,1001\naa,101:1001,0:0\nav,101:1001,1,0,Captain,,0\n"},
        {planet, ",Ilse Varga,"}, {planet, ",BlackMarket\nbm,"}, {planet, ",OreField\np,"}, {planet, ",FLT_01\nan,"},
        {sector, "map 100\ns,5000\n"}, {sector, "t,100:1,StarA\np,100:1,2500,2500,FFEEAA\n"}, {sector, "t,100:11,PlanetA\no,100:11,"}, {sector, "n,100:11,0,1001,Captain,1,0,0:0,\n"},
        {sector, "g,100:201,4300,3100,700,700,true,Gate to Orrin,700\n"}, {sector, "\npli,101,102,103\neof\n"},
        {far, "\npli\neof\n"},
    };
    for (const auto& row : ROWS) EXPECT_NE(row.Map.find(row.Line), std::string::npos) << row.Line << "\n" << row.Map.substr(0, 3000);
    EXPECT_EQ(look(101).substr(0, 2000), planet.substr(0, 2000)) << "what stands stays where it is";

    client.SendToMap(4711, "n 4711");
    client.SendToMap(100, "x");
    client.SendToMap(100, "hello");
    client.SendLine("ping");
    EXPECT_EQ(client.WaitFor("#\n"), "#\n\n") << "nobody answers for a map that isn't there";
    server->Close();
}

// A player with a fleet out there, where nobody waits.
struct MapOrderTests : testing::Test {
    MapOrderTests() {
        std::string problem;
        Server = server::LocalServer::Open({}, problem);
        EXPECT_TRUE(Server) << problem;
        Server->Change([](server::Rules& rules, server::World&) { rules.AreWaysShort = rules.AreBattlesShort = true; });
        Client.emplace(*Server);
        Client->SignIn("guestid", "");
        Client->SendLine("c 1001\nvb 1");
        EXPECT_NE(Client->WaitFor("hs\n"), "");
    }
    ~MapOrderTests() override { Server->Close(); }
    std::string Look(int map) {
        Client->SendToMap(map, "n " + ToText(map));
        return Client->WaitFor("eof\n");
    }
    // All that is told until the server has nothing more to do.
    std::string Say(int map, const std::string& line) {
        map ? Client->SendToMap(map, line) : Client->SendLine(line);
        std::string heard;
        for (int i = 0; i < 12; ++i) {                  // what takes no time still takes its steps
            Client->SendLine("ping");
            heard += Client->WaitFor("#\n");
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return heard;
    }
    template <class Use> void Inspect(Use use) { Server->Change([&](server::Rules&, server::World& world) { use(world.Players().front()->Base); }); }
    Ref<server::LocalServer> Server;
    std::optional<GatewayClient> Client;
};

TEST_F(MapOrderTests, AreObeyedOrRefusedWithAReason) {
    const std::string fleet = "101:100100060", there = "100:100100060";
    const std::string planet = Look(101);
    Look(100);
    const size_t scout = planet.find(",FLT_01\n");
    const std::string enemy = planet.substr(planet.rfind("ac,", scout) + 3, 9);
    const struct { const char* Name; int Map; std::string Line; std::string Answer; } ROWS[] = {
        {"still at home", 101, "c " + fleet + " m,1100,900,101", "v,0,ad,away\n"},
        {"out with an order", 0, "ry lf,60,m,1100,900,101", "m," + fleet + ",1000,900,1100,900,"},
        {"twice", 0, "ry lf,60", "v,60,ad,out\n"},
        {"on", 101, "c " + fleet + " m,1200,900,101", "m," + fleet + ",1100,900,1200,900,"},
        {"outside the map", 101, "c " + fleet + " m,9000,900,101", "v,60,ad,type\n"},
        {"to nowhere", 101, "c " + fleet + " wnp,4711", "v,60,ad,type\n"},
        {"nobody knows this", 101, "c " + fleet + " dance,1", "v,60,ad,unknown\n"},
        {"half an order", 101, "c " + fleet + " m,1", "v,60,ad,unknown\n"},
        {"somebody else's fleet", 101, "c 101:100200060 s", "v,0,ad,away\n"},
        {"nobody there", 101, "c " + fleet + " a,101:77,f", "v,60,ad,away\n"},
        {"its own base", 101, "c " + fleet + " a,101:1001", "v,60,ad,type\n"},
        {"not docked", 101, "c " + fleet + " lbm", "v,60,ad,over\n"},
        {"docks", 101, "c " + fleet + " a,101:201,m", "bm," + fleet + ",201,BlackMarket\n"},
        {"leaves the market", 101, "c " + fleet + " lbm", "bm," + fleet + ",0,\n"},
        {"guards a base", 101, "c " + fleet + " g,101:2001", "gb," + fleet + ",101:2001\n"},
        {"fights", 101, "c " + fleet + " a," + enemy + ",f", "k," + enemy + ",1001,"},
        {"too late", 101, "c " + fleet + " a," + enemy + ",f", "v,60,ad,away\n"},
        {"leaves the planet", 101, "c " + fleet + " ps", "i,60,meta,100\ns,60,miid," + there + "\n"},
        {"through a gate", 100, "c " + there + " a,100:201,p", "s,60,miid,700:100100060\n"},
        {"calls it from the base", 0, "c 60 rc", "s,60,miid,0:0\n"},
        {"is home already", 0, "c 60 rc", "v,60,ad,over\n"},
        {"an order that can't be", 0, "ry lf,61,a,101:77,f", "v,61,ad,away\n"},
        {"so it is at home", 0, "ry lf,61,rc", "s,61,state,deployed\n"},
        {"a place to remember", 0, "bm Good_ore 101 1200 900 101_108_160 1", "clientPos,101_108_160\nv,"},
    };
    for (const auto& row : ROWS) {
        const std::string heard = Say(row.Map, row.Line);
        EXPECT_NE(heard.find(row.Answer), heard.npos) << row.Name << ": " << row.Answer << "\n" << heard.substr(0, 3000);
    }
    Inspect([](const server::Base& base) {
        EXPECT_TRUE(base.Voyages.empty());
        EXPECT_TRUE(base.Fights.empty());
    });
}

}  // namespace qd
