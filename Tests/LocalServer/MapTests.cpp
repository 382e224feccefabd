// The world around a base, as clients see it.
#include "Tests/LocalServer/GatewayClient.h"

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
        {planet, "map 101\ns,4000,2500,PlanetA;8899AA;3;StarA;FFEEAA\n"}, {planet, "t,101:1001,PlayerBaseA\nac,101:1001,1000,900,1001\nav,101:1001,1,0,Captain,,0\n"},
        {planet, ",Ilse Varga,"}, {planet, ",BlackMarketA\nbm,"}, {planet, ",OreField\np,"}, {planet, ",FLT_01\nan,"},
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

}  // namespace qd
