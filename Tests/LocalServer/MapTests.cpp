// Tests the local server's maps, as clients see them.
#include "LocalServer/Base/Ships.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Random.h"
#include "Tests/LocalServer/GatewayClient.h"
#include "Tests/LocalServer/Veteran.h"
#include <filesystem>

namespace qd {

TEST(LocalMaps, SendAllObjectsToPlayersWhoOpenAMap) {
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

    const struct {
        const std::string& Map;
        const char* Line;
    } ROWS[] = {
        // clang-format off
        {planet, "map 101\ns,4000,210,PlanetA;8899AA;3;StarA;FFEEAA\n"},
        {planet, "t,101:1001,PlayerBaseA\nac,101:1001,1000,105,1001\naa,101:1001,0:0\nav,101:1001,1,0,Captain,,0\n"},
        {planet, ",Ilse Varga,"}, {planet, ",BlackMarket\nbm,"}, {planet, ",OreField\np,"}, {planet, ",FLT_01\nan,"},
        {sector, "map 100\ns,5000\n"}, {sector, "t,100:1,StarA\np,100:1,2500,2500,FFEEAA\n"}, {sector, "t,100:11,PlanetA\no,100:11,"},
        {sector, "n,100:11,0,1001,Captain,1,0,0:0,\n"},
        {sector, "g,100:201,4050,3100,700,700,true,Gate to Orrin,700\n"}, {sector, "\npli,101,102,103\neof\n"},
        {far, "\npli\neof\n"},
        // clang-format on
    };

    for (const auto& row : ROWS)
        EXPECT_NE(row.Map.find(row.Line), std::string::npos) << row.Line << "\n" << row.Map.substr(0, 3000);
    EXPECT_EQ(look(101).substr(0, 2000), planet.substr(0, 2000)) << "what stands stays where it is";

    client.SendToMap(4711, "n 4711");
    client.SendToMap(100, "x");
    client.SendToMap(100, "hello");
    client.SendLine("ping");
    EXPECT_EQ(client.WaitFor("#\n"), "#\n\n") << "nobody answers for a map that isn't there";

    (void)look(100);
    std::vector<std::unique_ptr<GatewayClient>> others;
    for (int i = 0; i < 3; ++i) {
        others.push_back(std::make_unique<GatewayClient>(*server));
        others.back()->SignIn("guestid", "");
    }
    EXPECT_NE(client.WaitFor("pli,104\n").find("t,100:14,Planet"), std::string::npos) << "who looks sees a new home";
    const std::string grown = look(100);
    EXPECT_NE(grown.find("\npli,101,102,103,104\neof\n"), std::string::npos) << grown;
    server->Close();
}

// The player's flights and battles take no time. The clock only moves in `Pass`.
struct MapOrderTests : testing::Test {
    MapOrderTests() {
        std::string problem;
        Server = server::LocalServer::Open({}, problem);
        EXPECT_TRUE(Server) << problem;
        Server->Change([](server::ServerOptions& options, server::World& world) {
            options.AreFlightsInstant = options.AreBattlesShort = true;
            BeginAsVeteran(world.Starter());
        });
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

    void Pass(int milliseconds) {
        Time.Advance(milliseconds / 1000.0);
        Network::RunDeadlines();
    }

    // Sends a line, and returns everything that the server sends until it has nothing more to do.
    std::string Say(int map, const std::string& line) {
        map ? Client->SendToMap(map, line) : Client->SendLine(line);
        std::string heard;
        for (int i = 0; i < 12; ++i) {  // flights without duration still need several steps
            Client->SendLine("ping");
            heard += Client->WaitFor("#\n");
            Pass(20);
        }
        return heard;
    }

    void SetFlightsInstant(bool areInstant) {
        Server->Change([=](server::ServerOptions& options, server::World&) { options.AreFlightsInstant = areInstant; });
    }

    // Returns an enemy against whom two fleets can fight together. From now on, battles have their usual length.
    std::string FindStrongEnemy() {
        Server->Change([](server::ServerOptions& options, server::World& world) {
            options.AreBattlesShort = false;
            world.Players().front()->Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_05";
        });
        const std::string gate = Look(700);
        return gate.substr(gate.rfind("ac,", gate.find(",FLT_10\n")) + 3, 9);
    }

    template <class Use> void Inspect(Use use) {
        Server->Change([&](server::ServerOptions&, server::World& world) { use(world.Players().front()->Base); });
    }

    Clock::Manual Time;
    Ref<server::LocalServer> Server;
    std::optional<GatewayClient> Client;
};

// Each order depends on the result of the last one, so the first wrong answer ends the test.
TEST_F(MapOrderTests, OrdersAreExecutedOrRefusedWithAReason) {
    const std::string fleet = "101:100100060", there = "100:100100060";
    const std::string planet = Look(101);
    Look(100);
    const size_t scout = planet.find(",FLT_01\n");
    const std::string enemy = planet.substr(planet.rfind("ac,", scout) + 3, 9);

    const struct {
        const char* Name;
        int Map;
        std::string Line;
        std::string Answer;
    } ROWS[] = {
        {"still at home", 101, "c " + fleet + " m,1100,105,101", "v,0,ad,away\n"},
        {"out with an order", 0, "ry lf,60,m,1100,105,101", "m," + fleet + ",1000,105,1100,105,"},
        {"twice", 0, "ry lf,60", "v,60,ad,out\n"},
        {"on", 101, "c " + fleet + " m,1200,105,101", "m," + fleet + ",1100,105,1200,105,"},
        {"outside the map", 101, "c " + fleet + " m,9000,105,101", "v,60,ad,type\n"},
        {"to nowhere", 101, "c " + fleet + " wnp,4711", "v,60,ad,type\n"},
        {"nobody knows this", 101, "c " + fleet + " dance,1", "v,60,ad,unknown\n"},
        {"half an order", 101, "c " + fleet + " m,1", "v,60,ad,unknown\n"},
        {"somebody else's fleet", 101, "c 101:100200060 s", "v,0,ad,away\n"},
        {"nobody there", 101, "c " + fleet + " a,101:77,f", "v,60,ad,away\n"},
        {"its own base", 101, "c " + fleet + " a,101:1001", "v,60,ad,type\n"},
        {"not docked", 101, "c " + fleet + " lbm", "v,60,ad,over\n"},
        {"docks", 101, "c " + fleet + " a,101:201,m", "bm," + fleet + ",201,BlackMarket\n"},
        {"leaves the market", 101, "c " + fleet + " lbm", "bm," + fleet + ",0,\n"},
        {"twice", 101, "c " + fleet + " lbm", "v,60,ad,over\n"},
        {"follows itself", 101, "c " + fleet + " e," + fleet, "v,60,ad,type\n"},
        {"follows nobody", 101, "c " + fleet + " e,101:77", "v,60,ad,away\n"},
        {"helps who doesn't fight", 101, "c " + fleet + " as," + enemy, "v,60,ad,away\n"},
        {"guards a base", 101, "c " + fleet + " g,101:2001", "gb," + fleet + ",101:2001\n"},
        {"guards it again, as its player has begun anew", 101, "c " + fleet + " g,101:2001", "i," + fleet + ","},
        {"fights", 101, "c " + fleet + " a," + enemy + ",f", "k," + enemy + ",1001,"},
        {"too late", 101, "c " + fleet + " a," + enemy + ",f", "v,60,ad,away\n"},
        {"collects what it has already", 101, "c " + fleet + " a," + enemy + ",s", "v,60,ad,taken\n"},
        {"shares cargo that it has taken along", 101, "c " + enemy + " shl,1", "v,0,ad,away\n"},
        {"watches what isn't an outpost", 101, "c 101:201 m+,1001,5", "v,0,ad,away\n"},
        {"leaves the planet", 101, "c " + fleet + " ps", "i,60,meta,100\ns,60,miid," + there + "\n"},
        {"jumps", 100, "c " + there + " w,3000,3000,100", "m," + there + ","},
        {"through a gate", 100, "c " + there + " a,100:201,p", "s,60,miid,700:100100060\n"},
        {"calls it from the base", 0, "c 60 rc", "s,60,miid,0:0\n"},
        {"is home already", 0, "c 60 rc", "v,60,ad,over\n"},
        {"an order that can't be", 0, "ry lf,61,a,101:77,f", "v,61,ad,away\n"},
        {"so it is at home", 0, "ry lf,61,rc", "s,61,state,deployed\n"},
        {"digs until it is full, and brings it home", 0, "ry lf,61,mn,101:101", "i,5,cur,1200\n"},
        {"a field that is used up", 0, "ry lf,61,mn,101:101", "v,61,ad,away\n"},
        {"what isn't a field", 0, "ry lf,61,mn,101:2024", "v,61,ad,type\n"},
        {"where scouts are", 0, "ftb FLT_01", "ftf,101,FLT_01,0\n"},
        {"where somebody lives", 0, "lb 2024", "lb,101,"},
        {"a kind of fleet to find again", 0, "bm FLT_01 scout 1 1", ",obj,FLT_01\n"},
        {"one that isn't there", 0, "bm FLT_99 scout 1 1", "v,0,ad,type\n"},
        {"another name, which maps say at once", 0, "cn Red_one", "av,101:1001,1,0,Red one,,0\n"},
        {"a place to remember", 0, "bm Good_ore 101 1200 105 101_108_160 1", "clientPos,101_108_160\nv,"},
    };

    for (const auto& row : ROWS) {
        std::string heard = Say(row.Map, row.Line);
        for (int i = 0; i < 5 && heard.find(row.Answer) == heard.npos; ++i) heard += Say(0, "ping");
        ASSERT_NE(heard.find(row.Answer), heard.npos) << row.Name << ": " << row.Answer << "\n"
                                                      << heard.substr(0, 3000);
    }
    std::string heard;
    for (int i = 0; i < 100; ++i) heard = Say(0, fmt::format("bm Ore 101 {} 105 101_1_1 1", i));
    EXPECT_NE(heard.find("v,0,ad,bookmarks\n"), heard.npos) << "the player reads what to do about it";
    Inspect([&](server::Base& base) {
        EXPECT_TRUE(base.Voyages.empty());
        EXPECT_TRUE(base.Fights.empty());
        EXPECT_EQ(base.Reports.size(), 1u);
        EXPECT_EQ(server::BaseChange(base, Server->GetDefinitions()).AmountOf("FLT_01"), 1)
            << "one victory, whatever was said besides";
        EXPECT_LE(server::BaseChange(base, Server->GetDefinitions()).Available("Scrap"), 10) << "paid once";
    });
}

// What a client knows of its maps if it only receives the changes. Flights (`WAYS`) are left out, since they go on by
// themselves.
struct MapMirror {
    void Hear(std::string_view text) {
        std::string map;
        for (std::string_view line : Split(text, '\n')) {
            if (line.starts_with("map ") || line.empty()) map = line.empty() ? "" : std::string(line.substr(4)) + ":";
            const auto words = Split(line, ',');
            if (map.empty() || words.size() < 3 || !words[1].starts_with(map)
                || std::ranges::find(WAYS, words[0]) != std::end(WAYS))
                continue;
            const std::string id = std::string(words[1]) + " ";
            if (words[0] == "r" || words[0] == "t")
                std::erase_if(Values, [&](const auto& value) { return value.first.starts_with(id); });
            const bool isOver = words[0] == "br" || words[0] == "r" || words[words[0] == "ea" ? 3 : 2] == "0";
            if (isOver) Values.erase(id + (words[0] == "br" ? "bj" : std::string(words[0])));
            // leaves out the key to the battle, which is a new one each time
            else Values[id + std::string(words[0])] = words[0] == "bj" ? words[2] : line;
        }
    }

    static constexpr std::string_view WAYS[] = {"m", "mi", "i", "wo", "a", "act", "end"};
    std::map<std::string, std::string> Values;
};

TEST_F(MapOrderTests, ClientsMatchTheServerAfterRandomOrders) {
    constexpr int MAPS[] = {101, 100, 700};
    const char* ORDERS[] = {"m,1400,105,101", "ps", "wnp,700", "wnp,101", "a,101:10000,f", "a,101:10001,f",
        "a,101:2024", "a,101:2025", "g,101:100100060", "g,101:2003", "e,101:100100060", "e,100:100100061",
        "a,101:201,m", "rc", "s", "lbm", "de", "mf", "mn,101:101", "mn,101:102", "a,700:10200,f", "as,101:100100061",
        "a,100:201,p"};
    Random random(4);
    MapMirror client, fresh;
    Inspect([](server::Base& base) { base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_05"; });
    for (const int map : MAPS) client.Hear(Look(map));
    for (int i = 0; i < 120; ++i) {
        const std::string fleet = ToText(Start::FIRST_FLEET + random.Range(0, 2)),
                          order = ORDERS[random.Range(0, static_cast<int>(std::size(ORDERS)))];
        Client->SendLine("ry lf," + fleet + "," + order);
        for (const int map : MAPS) Client->SendToMap(map, "c " + ToText(map) + ":1001000" + fleet + " " + order);
        Client->SendLine("c 18 p,-1\nping");
        client.Hear(Client->WaitFor("#\n"));
        if (i % 10 == 0)
            Server->Change([&](server::ServerOptions& options, server::World& world) {
                options.AreBattlesShort = i % 20 == 0;
                server::Base& base = world.Players().front()->Base;
                for (const server::Fight& fight : std::vector(base.Fights))
                    Server->GetBattles().Find(ToText(fight.BattleId))->Finish();
                for (server::BaseObject& object : base.Objects)
                    for (auto& [key, value] : object.Values)
                        if (key == "health") value = 1.f;
            });
        Pass(20);
    }
    client.Hear(Say(0, "ping"));
    for (const int map : MAPS) fresh.Hear(Look(map));
    EXPECT_GT(fresh.Values.size(), 300u);
    for (const auto& [key, value] : client.Values) EXPECT_EQ(fresh.Values[key], value) << key;
    for (const auto& [key, value] : fresh.Values) EXPECT_EQ(client.Values[key], value) << key;
}

// Searching for an enemy must also work on a map that no client has opened.
TEST_F(MapOrderTests, SearchFindsEnemiesOnceTheBridgeIsLargeEnough) {
    const auto find = [&](const char* bridge) {
        Inspect([&](server::Base& base) { base.Find(Start::BRIDGE)->Type = bridge; });
        Pass(21'000);
        return Say(0, "ftb FLT_06").find("ftf,700,FLT_06,0\n") != std::string::npos;
    };
    EXPECT_FALSE(find("MOD_REB_POP_03"));
    EXPECT_TRUE(find("MOD_REB_POP_04"));
}

TEST_F(MapOrderTests, SearchLeadsOnlyToEnemiesThatMayBeAttacked) {
    const auto find = [&](const char* bridge) {
        Inspect([&](server::Base& base) { base.Find(Start::BRIDGE)->Type = bridge; });
        Pass(21'000);
        return Say(0, "ftb FLT_11");
    };
    Server->Change([&](server::ServerOptions&, server::World& world) {
        Server->GetMaps().Open(1200, 60);
        for (int number = 10'000; number < 11'000; ++number)  // makes all fleets in the nearer sector disappear
            world.Beaten[fmt::format("700:{}", number)] = std::numeric_limits<int64_t>::max();
    });
    EXPECT_EQ(find("MOD_REB_POP_04").find("ftf,"), std::string::npos) << "that sector wants a larger bridge";
    EXPECT_NE(find("MOD_REB_POP_05").find("ftf,1200,FLT_11,0\n"), std::string::npos);
}

// A rift announces its next fleet, such as "act,100:301,:MILLISECONDS:FLT_06:8". If that belongs to a computer player,
// it has the computer player's name when it has come.
TEST_F(MapOrderTests, RiftsBringTheAnnouncedFleet) {
    Inspect([](server::Base& base) { base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_04"; });
    const std::string sector = Look(100);
    std::string level;
    bool isCaptain = false;
    for (const std::string_view line : Split(sector, '\n'))
        if (line.starts_with("act,") && line.find(':', line.rfind(',')) != line.npos) {
            level = line.substr(line.rfind(':') + 1);
            isCaptain = line.find("FLT_CAPTAIN") != line.npos;
        }
    EXPECT_NE(level, "") << sector;
    Pass(20'000);
    const std::string heard = Say(0, "ping");
    const size_t name = heard.find("\nan,", std::min(heard.find("\nt,100:"), heard.size()));
    ASSERT_NE(name, heard.npos) << heard;
    const auto words = Split(std::string_view(heard).substr(name), ',');
    EXPECT_EQ(words[3], level) << heard;
    EXPECT_EQ(words[2] != "none", isCaptain) << heard;
}

TEST_F(MapOrderTests, FleetsKeepTheirCargoWhenTheyMineElsewhere) {
    Say(0, "ry lf,61,m,1100,105,101");
    const auto store = [&](const char* resource) {
        int amount = 0;
        Inspect([&](server::Base& base) { amount = server::NumberIn(base.Find(resource)->Values, "cur"); });
        return amount;
    };
    const int ore = store("Ore"), rads = store("Rads");
    Inspect([](server::Base& base) { base.FindVoyage(Start::SECOND_FLEET)->Cargo = {{"Ore", 50}}; });
    std::string heard = Say(101, "c 101:100100061 mn,101:101");
    for (int i = 0; i < 5 && heard.find("s,61,miid,0:0\n") == heard.npos; ++i) heard += Say(0, "ping");
    EXPECT_EQ(store("Ore"), ore + 50);
    EXPECT_GT(store("Rads"), rads);
}

// The server's program ends with the client's, so the player's night is one long step for it.
TEST_F(MapOrderTests, FleetsMineAndFlyHomeWhileThePlayerIsAway) {
    Look(101);
    SetFlightsInstant(false);
    Say(0, "ry lf,61,mn,101:101");
    Pass(8 * 3'600'000);
    const std::string heard = Say(0, "ping") + Say(0, "ping");
    EXPECT_NE(heard.find("s,61,miid,0:0\n"), heard.npos) << heard;
    EXPECT_NE(heard.find(",frc,Rads,200"), heard.npos) << heard;
}

// Another fleet has emptied the field. The menu says that fleets fly home after they have dug.
TEST_F(MapOrderTests, FleetsBringTheirCargoHomeWhenTheFieldIsEmptied) {
    Look(101);
    SetFlightsInstant(false);
    Say(0, "ry lf,61,mn,101:101");
    const auto isDigging = [&] {
        bool is = false;
        Inspect([&](server::Base& base) { is = base.FindVoyage(Start::SECOND_FLEET)->IsDigging; });
        return is;
    };
    for (int i = 0; i < 10 && !isDigging(); ++i) Pass(60'000);
    ASSERT_TRUE(isDigging());
    Server->Change([](server::ServerOptions& options, server::World& world) {
        options.AreFlightsInstant = true;
        world.Beaten["101:101"] = Clock::UnixMilliseconds() + 1'800'000;
    });
    Pass(60'000);
    const std::string heard = Say(0, "ping");
    EXPECT_NE(heard.find("s,61,miid,0:0\n"), heard.npos) << heard;
    EXPECT_EQ(heard.find(",ad,"), heard.npos) << heard;
}

// The fleet must be in the middle of the field. After a new connection, this is the only sign by which the client knows
// that the fleet is mining.
TEST_F(MapOrderTests, MiningFleetsAreInTheMiddleOfTheField) {
    const std::string planet = Look(101);
    const auto words = Split(std::string_view(planet).substr(planet.find("\np,101:101,") + 1), ',');
    const std::string x(words[2]), y(words[3].substr(0, words[3].find('\n')));
    int beside = 0;
    ASSERT_TRUE(FromText(x, beside));
    Say(0, "ry lf,61,m," + ToText(beside + 5) + "," + y + ",101");
    const std::string heard = Say(101, "c 101:100100061 mn,101:101");
    EXPECT_NE(heard.find("i,101:100100061," + x + "," + y + ","), heard.npos) << heard;
}

// The server must refuse to move the base while a fleet is away, and to mine or buy something for which there is no
// room.
TEST_F(MapOrderTests, RefusesOrdersThatWouldLoseSomething) {
    Say(0, "ry lf,61,m,1100,105,101");
    EXPECT_NE(Say(0, "rl").find("v,0,rlc,0,reloc\n"), std::string::npos) << "a fleet is out";
    Inspect([](server::Base& base) {
        base.FindVoyage(Start::SECOND_FLEET)->Cargo = {{"Ore", 1'000'000}};
        for (auto& [name, value] : base.Find("Ore")->Values)
            if (name == "cur") value = 1'000'000;
    });
    const std::string dug = Say(101, "c 101:100100061 mn,101:101") + Say(0, "ping");
    EXPECT_NE(dug.find("v,61,ad,full\n"), std::string::npos) << dug;
    const std::string bought = Say(0, "c 18 p,1");
    EXPECT_NE(bought.find("ad,nesbuy\n"), std::string::npos) << bought;
}

// When a base moves far away, its new planet must look different from the old one, and from all others in its sector.
TEST_F(MapOrderTests, MovedBasesGetAPlanetThatLooksDifferent) {
    const auto read = [&](int& planet, std::string& kind) {
        Server->Change([&](server::ServerOptions&, server::World& world) {
            const server::Player& player = *world.Players().front();
            planet = player.HomePlanet, kind = player.Base.Home.Look.substr(0, player.Base.Home.Look.find(';'));
        });
    };
    int from = 0, to = 0;
    std::string last, next;
    read(from, last);
    EXPECT_NE(Say(0, "rl").find("v,0,rlc,1\n"), std::string::npos);
    read(to, next);
    EXPECT_NE(to / 100, from / 100);
    EXPECT_NE(next, last);
    const std::string sector = Look(to / 100 * 100);
    int worlds = 0;  // how many planets have this look
    for (const std::string_view line : Split(sector, '\n'))
        worlds += line.starts_with("t,") && line.ends_with("," + next);
    EXPECT_EQ(worlds, 1);
}

// Escorts must fight beside their fleet, and all of them must be equally far from the enemy.
TEST_F(MapOrderTests, EscortsJoinTheBattle) {
    const std::string planet = Look(101), enemy = planet.substr(planet.rfind("ac,", planet.find(",FLT_01\n")) + 3, 9);
    Say(0, "ry lf,60,m,1100,105,101");
    EXPECT_NE(Say(0, "ry lf,61,e,101:100100060").find("ea,101:100100061,1001;60;61;1001,3\n"), std::string::npos);
    EXPECT_NE(Say(101, "c 101:100100060 de").find("ea,101:100100061,1001;60;61;1001,0\n"), std::string::npos);
    Say(101, "c 101:100100061 g,101:100100060");
    Server->Change([](server::ServerOptions& options, server::World&) { options.AreBattlesShort = false; });
    const std::string heard = Say(101, "c 101:100100060 a," + enemy);
    for (const std::string& who : {std::string("101:100100060"), std::string("101:100100061"), enemy})
        EXPECT_NE(heard.find("bj," + who + ",501,501|"), heard.npos) << who << "\n" << heard;
    EXPECT_NE(Say(101, "c 101:100100061 rc").find("v,61,ad,fight\n"), std::string::npos);
    EXPECT_NE(Say(0, "c 61 rc").find("v,61,ad,fight\n"), std::string::npos);
    EXPECT_NE(Look(101).find("bj,101:100100061,501,501|"), std::string::npos) << "who comes later sees it, too";
}

// A jump drive takes a fleet across a sector, or to the next sector. For a while after that, the fleet has to fly
// normally.
TEST_F(MapOrderTests, FleetsWithAJumpDriveNeedNoGate) {
    Inspect([&](server::Base& base) {
        const server::BaseObject& ship = *base.Find(base.Find(60)->Fitted.front());
        base.Find(ship.Fitted.back())->Type = "JMP_REB_HUL_01";
    });
    const std::string there = "100:100100060";
    Look(101), Look(100), Look(700);
    const struct {
        const char *Name, *Line, *Answer;
        int Rests = 0;  // seconds to wait before the order
    } ROWS[] = {{"out, and up to the sector", "ry lf,60,ps", "flg,100:100100060,,JMP_REB_HUL_01\n"},
        {"across it", "w,3000,3000,100", "wo,100:100100060,100,"},
        {"at once again", "w,100,100,100", "m,100:100100060,"},
        {"across it again", "w,3000,3000,100", "wo,100:100100060,100,", 301},
        {"too near", "w,3040,3000,100", "m,100:100100060,", 301},
        {"to the next one", "wnp,700", "wo,100:100100060,700,"}};
    for (const auto& row : ROWS) {
        Pass(row.Rests * 1000);
        const bool isFromHome = row.Line[0] == 'r';
        const std::string heard = Say(isFromHome ? 0 : 100, isFromHome ? row.Line : "c " + there + " " + row.Line);
        ASSERT_NE(heard.find(row.Answer), heard.npos) << row.Name << "\n" << heard.substr(0, 3000);
    }
}

// The fleet's card must show a single countdown for the flight to the gate and the flight after it.
TEST_F(MapOrderTests, FlightsThroughAGateHaveOneCountdown) {
    Look(100);
    Say(0, "ry lf,60,ps");
    Server->Change([](server::ServerOptions& options, server::World&) { options.AreFlightsInstant = false; });
    const std::string heard = Say(100, "c 100:100100060 a,100:201,p"), begin = "mi,100:100100060,100:201,";
    ASSERT_NE(heard.find(begin), heard.npos) << heard;
    const auto words = Split(
        std::string_view(heard).substr(heard.find(begin), heard.find('\n', heard.find(begin))), ',');
    float flight = 0, whole = 0;
    ASSERT_TRUE(FromText(words[9], flight) && FromText(words[10].substr(0, words[10].find('\n')), whole)) << heard;
    EXPECT_NEAR(whole, flight / 1000 + 5, 0.1f);
}

TEST_F(MapOrderTests, EscortedComputerPlayersReact) {
    const std::string planet = Look(101);
    std::string captain, number;
    for (const std::string_view line : Split(planet, '\n'))
        if (const auto words = Split(line, ','); words[0] == "ac" && words.back() == "p" && words[2] != "1001")
            captain = words[2], number = words[3];
    ASSERT_FALSE(captain.empty()) << planet;
    const std::string pair = "ea,101:100100060,1001;" + number + ";60;" + captain;
    EXPECT_NE(Say(0, "ry lf,60,e,101:" + number).find(pair + ",3\n"), std::string::npos);
    EXPECT_NE(Say(101, "c 101:100100060 s").find(pair + ",0\n"), std::string::npos);
}

TEST_F(MapOrderTests, EscortsAreToldThatTheirFleetHasGone) {
    Look(101);
    Say(0, "ry lf,60,m,1100,105,101");
    Say(0, "ry lf,61,e,101:100100060");
    Say(101, "c 101:100100060 rc");
    Pass(4000);
    const std::string heard = Say(0, "ping");
    EXPECT_NE(heard.find("v,61,ad,alone\n"), heard.npos) << heard;
    EXPECT_NE(heard.find("ea,101:100100061,1001;60;61;1001,0\n"), heard.npos) << "it is free again\n" << heard;
}

// Another player has beaten the enemy, or the gate has closed. The fleet must stop, and the player must read why.
TEST_F(MapOrderTests, FleetsWhoseTargetIsGoneStopAndSayWhy) {
    GatewayClient faster(*Server);
    faster.SignIn("guestid", "");
    faster.SendLine("c 1002\nvb 1");
    faster.WaitFor("hs\n");
    const std::string planet = Look(101), enemy = planet.substr(planet.rfind("ac,", planet.find(",FLT_01\n")) + 3, 9);
    const auto isIdle = [&](int fleet) {
        bool is = false;
        Inspect([&](server::Base& base) { is = base.FindVoyage(fleet) && base.FindVoyage(fleet)->Order.empty(); });
        return is;
    };
    const auto isOpen = [&] {
        bool is = false;
        Server->Change([&](server::ServerOptions&, server::World&) { is = Server->GetMaps().IsOpen(800); });
        return is;
    };
    while (isOpen()) Pass(3'600'000);
    Server->Change([](server::ServerOptions& options, server::World& world) {
        options.AreFlightsInstant = false;
        world.Players().front()->Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_05";
    });

    Say(0, "ry lf,60,a," + enemy + ",f");
    EXPECT_FALSE(isIdle(Start::FIRST_FLEET));
    Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Player& other = *world.Players().back();
        server::Voyage voyage{.Fleet = Start::FIRST_FLEET, .Map = 101, .Battle = Start::FIRST_FLEET};
        EXPECT_TRUE(FromText(enemy.substr(4), voyage.Against));
        other.Base.Voyages.push_back(voyage);
        Server->GetMaps().EndFight(other, {.Fleet = Start::FIRST_FLEET, .Enemy = "FLT_01"}, 1);
        other.Base.Voyages.clear();
    });
    std::string heard = Say(0, "ping");
    EXPECT_NE(heard.find("v,60,ad,late\n"), heard.npos) << heard;
    EXPECT_TRUE(isIdle(Start::FIRST_FLEET));

    Server->Change([&](server::ServerOptions&, server::World&) { Server->GetMaps().Open(800, 0.05); });
    Say(0, "ry lf,61,wnp,800");
    EXPECT_FALSE(isIdle(Start::SECOND_FLEET));
    Pass(6000);
    heard = Say(0, "ping");
    EXPECT_NE(heard.find("v,61,ad,closed\n"), heard.npos) << heard;
    EXPECT_TRUE(isIdle(Start::SECOND_FLEET));
}

TEST_F(MapOrderTests, FriendsOfThePlayerJoinBattles) {
    constexpr int JUN = 2003;
    Server->Change([](server::ServerOptions& options, server::World& world) {
        options.AreBattlesShort = false;
        server::Player& player = *world.Players().front();
        player.Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_05";
        player.Social.Friends = {JUN};
    });
    const std::string gate = Look(700), enemy = gate.substr(gate.rfind("ac,", gate.find(",FLT_10\n")) + 3, 9);
    EXPECT_NE(Say(0, "ry lf,60,a," + enemy + ",f").find("bj,"), std::string::npos);
    Server->Change([&](server::ServerOptions&, server::World&) {
        server::RunningBattle& battle = *Server->GetBattles().Find("501");
        battle.Fight.HoldsUntil = 16;  // he needs 15 seconds to arrive
        battle.Finish();
        ASSERT_EQ(battle.Fight.Fleets.size(), 3u);
        EXPECT_EQ(battle.Fight.Fleets.back().Player, JUN);
    });
}

// Some enemies need two fleets. The second one can belong to the same player, another player or a computer player. Each
// fleet must return from the battle and have its own report.
TEST_F(MapOrderTests, OtherFleetsJoinBattlesAndGetTheirOwnReports) {
    GatewayClient friendly(*Server);
    friendly.SignIn("guestid", "");
    friendly.SendLine("c 1002\nvb 1");
    friendly.WaitFor("hs\n");
    Server->Change([](server::ServerOptions& options, server::World& world) {
        options.AreBattlesShort = false;
        for (const auto& player : world.Players()) player->Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_05";
    });
    const std::string leader = "700:100100060", own = "700:100100061", other = "700:100200060";
    for (const bool isOwn : {true, false}) {
        const std::string gate = Look(700), enemy = gate.substr(gate.rfind("ac,", gate.find(",FLT_10\n")) + 3, 9);
        friendly.SendLine("ry lf,60,as," + leader);
        EXPECT_NE(friendly.WaitFor(",ad,").find("v,60,ad,away\n"), std::string::npos) << "there is no battle yet";
        EXPECT_NE(Say(0, "ry lf,60,a," + enemy + ",f").find("bj," + leader), std::string::npos);
        std::string said = isOwn ? Say(0, "ry lf,61,as," + leader) : std::string();
        friendly.SendLine("ry lf,60,as," + leader + "\nping");
        std::string answer = friendly.WaitFor("#\n");
        said += Say(0, "ping");  // the fleet is on its way
        friendly.SendLine("ping");
        answer += friendly.WaitFor("#\n");
        EXPECT_NE(answer.find(isOwn ? "v,60,ad,crowd\n" : "v,60,bj,"), answer.npos) << answer;
        const std::string heard = said + Say(0, "ry lf,61,as," + leader);
        EXPECT_NE(heard.find("bj," + (isOwn ? own : other) + ",50"), heard.npos) << heard;
        EXPECT_NE(heard.find(isOwn ? "v,61,ad,out\n" : "v,61,ad,crowd\n"), heard.npos) << heard;
        Server->Change([&](server::ServerOptions&, server::World& world) {
            server::RunningBattle& battle = *Server->GetBattles().Find(isOwn ? "501" : "502");
            EXPECT_EQ(battle.Fight.Fleets.size(), isOwn ? 2u : 3u);
            battle.Finish();
            for (const auto& player : world.Players()) {
                size_t battles = isOwn ? 0 : 1;     // both players take part in the second battle
                if (player->Id == 1001) ++battles;  // this player was also in the first one
                EXPECT_EQ(player->Base.Reports.size(), battles) << player->Id;
                EXPECT_TRUE(player->Base.Fights.empty());
                for (server::Voyage& voyage : player->Base.Voyages)
                    EXPECT_EQ(std::exchange(voyage.NextOrder, "rc").empty(), false) << "who has lost goes home";
                for (server::BaseObject& object : player->Base.Objects)
                    for (auto& [key, value] : object.Values)
                        if (key == "health") value = 1.f;
            }
        });
        Say(0, "c 999 c,x");
    }
    const std::string gate = Look(700), enemy = gate.substr(gate.rfind("ac,", gate.find(",FLT_10\n")) + 3, 9);
    EXPECT_NE(Say(0, "ry lf,60,a," + enemy + ",f").find("bj," + leader), std::string::npos);
    Server->Change([&](server::ServerOptions&, server::World&) {
        server::RunningBattle& battle = *Server->GetBattles().Find("503");
        for (const auto& ship : battle.Fight.Ships) ship->Health = 1e6f;  // so that the battle lasts until help comes
        battle.Finish();
        ASSERT_EQ(battle.Fight.Fleets.size(), 3u) << "a neighbour comes when nobody else does";
        EXPECT_EQ(battle.Fight.Fleets[2].Name, Server->GetPlan().NameOfCaptain(battle.Fight.Fleets[2].Player));
    });
}

TEST_F(MapOrderTests, FleetsSentAgainstOneEnemyFightTogether) {
    const std::string enemy = FindStrongEnemy();
    SetFlightsInstant(false);
    Say(0, "ry lf,61,a," + enemy + ",f");
    SetFlightsInstant(true);
    EXPECT_NE(Say(0, "ry lf,60,a," + enemy + ",f").find("bj,700:100100060,50"), std::string::npos);
    Pass(5000);  // the second fleet has left its planet
    const std::string heard = Say(0, "ping");
    EXPECT_NE(heard.find("bj,700:100100061,50"), heard.npos) << heard;
    EXPECT_EQ(heard.find(",ad,"), heard.npos) << heard;
}

// The second fleet wanted to help the first one, which has lost before it came.
TEST_F(MapOrderTests, FleetsStillAttackWhenAnotherOneHasLost) {
    const std::string enemy = FindStrongEnemy();
    SetFlightsInstant(false);
    Say(0, "ry lf,61,a," + enemy + ",f");
    for (bool comes = false; !comes; Pass(1000))
        Inspect([&](server::Base& base) { comes = base.FindVoyage(Start::SECOND_FLEET)->WarpsTo == 700; });
    SetFlightsInstant(true);
    EXPECT_NE(Say(0, "ry lf,60,a," + enemy + ",f").find("v,60,bj,501"), std::string::npos);
    SetFlightsInstant(false);
    Pass(5000);
    Server->Change([&](server::ServerOptions&, server::World&) { Server->GetBattles().Find("501")->Finish(); });
    std::string heard;
    for (int i = 0; i < 12; ++i) Pass(5000), heard += Say(0, "ping");
    EXPECT_NE(heard.find("v,61,bj,502"), heard.npos) << heard;
    EXPECT_EQ(heard.find(",ad,"), heard.npos) << heard;
}

TEST_F(MapOrderTests, FleetsThatComeTooLateToHelpSaySo) {
    Say(0, "ry lf,60,a," + FindStrongEnemy() + ",f");
    SetFlightsInstant(false);
    Say(0, "ry lf,61,as,700:100100060");
    Server->Change([&](server::ServerOptions&, server::World&) { Server->GetBattles().Find("501")->Finish(); });
    Pass(5000);
    const std::string heard = Say(0, "ping");
    EXPECT_NE(heard.find("v,61,ad,late\n"), heard.npos) << heard;
}

// A repair away from the base must cost the price that the fleet shows. It can be paid only once, and only if a ship is
// damaged.
TEST_F(MapOrderTests, RepairsAwayFromTheBaseCostTheShownCoins) {
    const std::string fleet = "101:100100060";
    Look(101);
    Say(0, "ry lf,60,m,1100,105,101");
    EXPECT_NE(Say(101, "c " + fleet + " mf").find("v,60,ad,whole\n"), std::string::npos);
    int price = 0;
    const auto coins = [&](int change) {
        int left = 0;
        Inspect([&](server::Base& own) {
            server::BaseChange base(own, Server->GetDefinitions());
            if (change) base.Pay({{"Coins", -change}});
            left = base.Available("Coins");
        });
        return left;
    };
    Inspect([&](server::Base& own) {
        server::BaseChange base(own, Server->GetDefinitions());
        base.Set(*own.Find(own.Find(Start::FIRST_FLEET)->Fitted.front()), "health", 0.25f);
        server::TellFleet(base, *own.Find(Start::FIRST_FLEET));
        price = server::NumberIn(own.Find(Start::FIRST_FLEET)->Values, "metaRepairCost");
    });
    EXPECT_GT(price, 0);
    coins(price - 1 - coins(0));
    EXPECT_NE(Say(101, "c " + fleet + " mf").find("v,60,ad,res\n"), std::string::npos);
    EXPECT_EQ(coins(1), price);
    const std::string heard = Say(101, "c " + fleet + " mf");
    EXPECT_NE(heard.find("v,60,rrc\n"), heard.npos) << heard;
    EXPECT_NE(heard.find("av," + fleet + ",1,"), heard.npos) << heard;
    EXPECT_EQ(coins(0), 0);
    EXPECT_NE(Say(101, "c " + fleet + " mf").find("v,60,ad,whole\n"), std::string::npos);
}

TEST(UnrestTests, EnoughVictoriesMakeTheLeaderAppear) {
    const server::UnrestRules rules{.Sector = 800, .First = 1, .Waves = {1, 2}, .Minutes = 1, .Leader = "Mother"};

    const struct {
        const char* Beaten;
        bool EndsPhase;
        int Phase, Victories;
    } ROWS[] = {{"Brood", true, 1, 0}, {"Mother", false, 1, 1}, {"Brood", false, 1, 2}, {"Brood", true, 2, 0},
        {"Brood", false, 2, 0}, {"Mother", true, 0, 0}};

    server::UnrestProgress now;
    for (const auto& row : ROWS) {
        EXPECT_EQ(server::CountVictory(rules, now, row.Beaten, 1000), row.EndsPhase);
        EXPECT_EQ(now.Phase, row.Phase);
        EXPECT_EQ(now.Victories, row.Victories);
    }
    EXPECT_EQ(now.End, 61'000);
}

// The server is killed at random moments. Its file must always be complete, and all fleets must return with the same
// ships.
TEST_F(MapOrderTests, NoFleetIsLostIfTheServerIsKilled) {
    const std::string folder = testing::TempDir() + "qd-maps-" + std::to_string(getpid()),
                      file = folder + "/players.json";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    Server->Close();
    std::string problem;
    Random random(67);
    const char* ORDERS[] = {"m,1400,105,101", "ps", "wnp,700", "a,101:10000,f", "a,101:10001,f", "a,101:2024",
        "g,101:100100060", "a,101:201,m", "rc", "s", "m,2000,2000,100", "mn,101:101", "mn,101:102", "a,700:10200,f",
        "as,700:100100060", "as,700:100100061"};
    std::map<int, std::vector<int>> ships;
    int away = 0;
    for (int round = 0; round < 25; ++round) {
        Server = server::LocalServer::Open({.Folder = folder}, problem);
        ASSERT_TRUE(Server) << problem;
        // Fleets that were away must be in the same place.
        Server->Change([&](server::ServerOptions& options, server::World& world) {
            options.AreFlightsInstant = random.Range(0, 3) > 0;
            options.AreBattlesShort = random.Range(0, 2) > 0;
            // A higher bridge brings stronger enemies.
            for (const auto& player : world.Players()) player->Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_05";
            for (const auto& player : world.Players())
                for (const server::BaseObject& object : player->Base.Objects) {
                    if (object.Type != "Fleet") continue;
                    const auto& fitted = ships.emplace(object.Id, object.Fitted).first->second;
                    EXPECT_EQ(object.Fitted, fitted);
                    const auto out = std::ranges::count(player->Base.Voyages, object.Id, &server::Voyage::Fleet);
                    EXPECT_EQ(out, server::TextIn(object.Values, "state") == "deployed")
                        << object.Id << " in round " << round;
                    away += static_cast<int>(out);
                }
        });
        Client.emplace(*Server);
        Client->SignIn("mockid", "1000");
        Client->SendLine("c 1001\nvb 1");
        Client->WaitFor("hs\n");
        for (int i = 0; i < 8; ++i) {
            const std::string fleet = ToText(Start::FIRST_FLEET + random.Range(0, 2));
            const std::string order = ORDERS[random.Range(0, static_cast<int>(std::size(ORDERS)))];
            Client->SendLine("ry lf," + fleet + "," + order);
            for (const int map : {100, 101, 700})
                Client->SendToMap(map, "c " + ToText(map) + ":1001000" + fleet + " " + order);
            if (random.Range(0, 4) == 0) Client->SendLine("c 31 f," + fleet + ",1");
            Pass(random.Range(0, 12));
        }
        std::string bytes;  // what is in the file if the server is killed now
        Server->Change([&](server::ServerOptions&, server::World& world) {
            while (!world.Save()) std::this_thread::yield();
            world.FinishSaving();
            ASSERT_TRUE(ReadFile(file, bytes));
        });
        Server->Close();
        ASSERT_TRUE(WriteFile(file, bytes));
    }
    EXPECT_GT(away, 5) << "or it has tried hardly anything";

    Server = server::LocalServer::Open({.Folder = folder}, problem);
    Server->Change([](server::ServerOptions& options, server::World& world) {
        options.AreFlightsInstant = options.AreBattlesShort = true;
        // Ends the flights between sectors.
        for (server::Voyage& voyage : world.Players().front()->Base.Voyages)
            voyage.Course.End = voyage.Course.Begin + 1;
    });
    Client.emplace(*Server);
    Client->SignIn("mockid", "1000");
    Client->SendLine("c 1001\nvb 1");
    for (int i = 0; i < 3; ++i) Say(0, "c 60 rc\nc 61 rc");
    Inspect([](const server::Base& base) {
        EXPECT_TRUE(base.Voyages.empty());
        EXPECT_TRUE(base.Fights.empty());
        for (const int fleet : {Start::FIRST_FLEET, Start::SECOND_FLEET})
            EXPECT_NE(server::TextIn(base.Find(fleet)->Values, "state"), "deployed") << fleet;
    });
}

// Here, flights take their full time. The test moves the clock, and the server notices that when a client sends
// something.
TEST(LocalMaps, FleetsFlyAtTheSpeedOfTheirShipsAndAreHunted) {
    Clock::Manual time;
    std::string problem;
    const Ref<server::LocalServer> server = server::LocalServer::Open({}, problem);
    ASSERT_TRUE(server) << problem;
    server->Change([](server::ServerOptions&, server::World& world) { BeginAsVeteran(world.Starter()); });
    GatewayClient client(*server);
    client.SignIn("guestid", "");
    client.SendLine("c 1001\nvb 1");
    client.WaitFor("hs\n");
    const auto wait = [&](double seconds) {
        time.Advance(seconds);
        client.SendLine("c 999 c,x\nping");
        return client.WaitFor("#\n");
    };
    const auto look = [&](int map) {
        client.SendToMap(map, "n " + ToText(map));
        return client.WaitFor("eof\n");
    };
    look(101);
    client.SendLine("ry lf,61,m,1150,105,101\nping");
    EXPECT_NE(client.WaitFor("#\n").find("m,101:100100061,1000,105,1150,105,0,10000,10\n"), std::string::npos)
        << "its map speed is 60: 15 a second";
    EXPECT_NE(wait(5).find("#"), std::string::npos);
    EXPECT_NE(look(101).find("m,101:100100061,1000,105,1150,105,0.5,10000,5\n"), std::string::npos);
    EXPECT_NE(wait(5).find("i,101:100100061,1150,105,0\n"), std::string::npos);

    server->Change(
        // from the third bridge on, enemies attack flying fleets
        [](server::ServerOptions& options, server::World& world) {
            options.AreBattlesShort = true;
            world.Players().front()->Base.Find("MOD_REB_POP_01")->Type = "MOD_REB_POP_03";
        });
    const auto meetHunter = [&](const auto& goTo, int maxRounds = 300) {
        std::string heard;
        for (int i = 0; i < maxRounds && heard.find("br,101:100100061,") == heard.npos; ++i) {
            const std::string fleets = look(101);  // the fleet flies to the enemy
            const size_t hunter = fleets.find("\nt,101:10700,");
            size_t at = fleets.find("\nm,101:10700,", std::min(hunter, fleets.size()));
            if (at == fleets.npos) at = fleets.find("\ni,101:10700,", std::min(hunter, fleets.size()));
            if (at != fleets.npos) {
                const auto words = Split(
                    std::string_view(fleets).substr(at + 1, fleets.find('\n', at + 1) - at - 1), ',');
                goTo(std::string(words[2]), std::string(words[3]));
            }
            heard += wait(5);
        }
        return heard;
    };
    const auto fly = [&](const std::string& x, const std::string& y) {
        client.SendToMap(101, "c 101:100100061 m," + x + "," + y + ",101");
    };
    const auto befriend = [&](int alliance) {  // makes all computer players allies or friends
        server->Change([&](server::ServerOptions&, server::World& world) {
            world.Players().front()->Social.Alliance = alliance;
            world.Community.Friendships.clear();
            for (int i = 0; alliance && i < server->GetPlan().CountCaptains(); ++i)
                if (const int id = server::MapPlan::FIRST_CAPTAIN + i;
                    server->GetCommunity().AllianceOf(id) != alliance)
                    world.Community.Friendships.push_back({.Asker = id, .Asked = 1001, .AskedState = 1, .Accepted = 1});
        });
    };
    befriend(11);
    EXPECT_EQ(meetHunter(fly, 60).find("br,101:100100061,"), std::string::npos) << "nobody hunts their own side";
    befriend(0);
    const std::string heard = meetHunter(fly);
    EXPECT_NE(heard.find("br,101:100100061,"), heard.npos) << heard.substr(0, 2000);

    server->Change([](server::ServerOptions&, server::World& world) {  // twenty more ships, so that the fleet wins
        server::Base& base = world.Players().front()->Base;
        for (int ship = 97001; ship < 97040; ship += 2) {
            base.Objects.push_back({.Id = ship + 1, .Type = "WEA_REB_HUL_GRA_01_01"});
            base.Objects.push_back(
                {.Id = ship, .Type = "HUL_REB_CRU_MET_01", .Fitted = {ship + 1}, .Slots = {"LB_01"}});
            base.Find(61)->Fitted.push_back(ship), base.Find(61)->Slots.push_back(ToText(ship));
        }
    });
    const auto ask = [&](const auto& use) {
        server->Change(
            [&](server::ServerOptions&, server::World& world) { use(*world.Players().front()->Base.FindVoyage(61)); });
    };
    const std::string again = meetHunter([&](const std::string& x, const std::string& y) {
        ask([&](server::Voyage& voyage) {
            const Vector2 at(std::stof(x), std::stof(y));
            const int64_t now = Clock::UnixMilliseconds();
            voyage.Course = {at, at, now, now + 60'000};
            voyage.Order = "mn,101:101", voyage.IsDigging = true, voyage.SafeUntil = 0;
        });
    });
    EXPECT_NE(again.find("br,101:100100061,"), again.npos) << again.substr(0, 2000);
    ask([](server::Voyage& voyage) {
        EXPECT_EQ(voyage.Order, "mn,101:101") << "it digs on";
        voyage.Cargo["Ore"] = 1'000'000;  // more than the fleet can carry, as after the loss of a ship
    });
    wait(61);
    ask([](const server::Voyage& voyage) { EXPECT_EQ(voyage.Order, "rc") << "it stood at the field, full"; });
    server->Close();
}

// A fleet must find the way home from a sector that is only open for some time. The player's base is in another sector
// than usual.
TEST(LocalMaps, FleetsFindTheirWayHomeFromATemporarySector) {
    Clock::Manual time;
    std::string problem;
    const Ref<server::LocalServer> server = server::LocalServer::Open({}, problem);
    ASSERT_TRUE(server) << problem;
    GatewayClient client(*server);
    client.SignIn("guestid", "");
    client.SendLine("c 1001\nvb 1");
    client.WaitFor("hs\n");
    server->Change([](server::ServerOptions& options, server::World& world) {
        options.AreFlightsInstant = true;
        world.Players().front()->HomePlanet = 203;
        // the other sector needs a larger bridge
        for (server::BaseObject& object : world.Players().front()->Base.Objects)
            if (object.Type == "MOD_REB_POP_01") object.Type = "MOD_REB_POP_04";
    });
    const auto isOpen = [&] {
        bool is = false;
        server->Change([&](server::ServerOptions&, server::World&) { is = server->GetMaps().IsOpen(800); });
        return is;
    };
    const auto go = [&](const std::string& order, std::string_view there) {
        client.SendLine(order);
        std::string heard;
        for (int i = 0; i < 40 && heard.find(there) == heard.npos; ++i) {
            time.Advance(1);
            client.SendLine("c 999 c,x\nping");
            heard += client.WaitFor("#\n");
        }
        EXPECT_NE(heard.find(there), heard.npos) << order << " " << there << "\n" << heard;
    };
    while (isOpen()) time.Advance(3600);
    while (!isOpen()) time.Advance(3600);
    go("ry lf,60,wnp,800", "miid,800:100100060\n");
    const auto order = [&](int map, const std::string& what) {
        client.SendToMap(map, "c " + ToText(map) + ":100100060 " + what);
    };
    order(800, "a,800:201,p");
    go("ping", "miid,700:100100060\n");
    client.SendToMap(700, "n 700");
    const std::string map = client.WaitFor("eof\n");
    EXPECT_NE(map.find(",200,200,true,Gate to Kessar Reach,200\n"), map.npos) << map;
    order(700, "a,700:201,p");
    go("ping", "miid,200:100100060\n");
    order(200, "wnp,800");
    go("ping", "miid,800:100100060\n");
    while (isOpen()) time.Advance(3600);
    go("ping", "v,60,ad,shut\n");
    go("ping", "miid,0:0\n");  // the sector has closed, and the fleet mustn't remain in it
    server->Close();
}

TEST(MapPlanTests, ObjectsAroundAPlanetDoNotOverlap) {
    server::MapPlan plan;
    std::string problem;
    ASSERT_TRUE(plan.Load("LocalServer/World.json", problem)) << problem;
    for (const int planet : {101, 102, 205}) {
        const server::MapExtent extent = plan.ExtentOf(planet);
        std::vector<server::MapObject> places = plan.ObjectsOn(planet);
        for (const server::MapObject& place : places)
            EXPECT_GT(std::abs(extent.Between(plan.Home(), place.At).x), 120) << place.Name;
        for (size_t i = 0; i < places.size(); ++i)
            for (size_t j = 0; j < i; ++j)
                EXPECT_GT(length(extent.Between(places[i].At, places[j].At)), 85)
                    << planet << ": " << places[i].Name << " and " << places[j].Name;
    }
}

TEST(MapPlanTests, ComputerPlayersNeverFlyStations) {
    std::string problem;
    server::MapPlan plan;
    ASSERT_TRUE(plan.Load("LocalServer/World.json", problem)) << problem;
    for (int bridge = 1; bridge <= 6; ++bridge)
        for (uint32_t choice = 0; choice < 20; ++choice) EXPECT_NE(plan.EnemyFor(bridge, choice), "FLT_14") << bridge;
}

TEST(MapPlanTests, TemporarySectorsOpenAndCloseRepeatedly) {
    using Phase = server::SectorPhase::Kind;
    server::MapPlan plan;
    std::string problem;
    ASSERT_TRUE(plan.Load("LocalServer/World.json", problem)) << problem;
    for (const int sector : {800, 900}) {
        int64_t date = 1'700'000'000'000;
        Phase before = plan.PhaseOf(sector, date).Is;
        for (int i = 0; i < 10; ++i) {
            const server::SectorPhase state = plan.PhaseOf(sector, date);
            ASSERT_LE(state.Begin, date);
            ASSERT_GT(state.End, date);
            EXPECT_EQ(plan.PhaseOf(sector, state.End - 1).Is, state.Is);
            if (i > 0) {
                const std::map<Phase, Phase> next = {
                    {Phase::GONE, Phase::SOON}, {Phase::SOON, Phase::OPEN}, {Phase::OPEN, Phase::GONE}};
                EXPECT_EQ(state.Is, next.at(before));
            }
            before = state.Is;
            date = state.End;
        }
    }

    const struct {
        int From, To, Next;
    } WAYS[] = {{100, 700, 700}, {100, 900, 700}, {700, 900, 900}, {800, 900, 700}, {900, 100, 700}, {700, 300, 300},
        {200, 300, 700}, {100, 100, 0}, {100, 5000, 0}};

    for (const auto& [from, to, next] : WAYS) EXPECT_EQ(plan.NextSector(from, to), next) << from << " to " << to;
}

}  // namespace qd
