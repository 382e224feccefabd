#include "LocalServer/Base/BaseChange.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Random.h"
#include "Tests/LocalServer/GatewayClient.h"
#include "Tests/Support/CapturedConsole.h"
#include <csignal>
#include <filesystem>
#include <sys/resource.h>

namespace qd {
namespace {

using server::LocalServer;

class LocalServerTests : public testing::Test {
protected:
    LocalServerTests() { std::filesystem::remove_all(mFolder); }

    ~LocalServerTests() override {
        if (mServer) mServer->Close();
        SetRootCertificates({});
    }

    LocalServer& Start() {
        if (mServer) mServer->Close();
        std::string problem;
        mServer = LocalServer::Open({.Folder = mFolder}, problem);
        EXPECT_EQ(problem, "");
        return *mServer;
    }

    const std::string mFolder = testing::TempDir() + "qd-server-" + std::to_string(getpid())
        + testing::UnitTest::GetInstance()->current_test_info()->name();
    Ref<LocalServer> mServer;
};

constexpr std::string_view GUEST = "LOGIN_SUCCESS_GUEST|";

}  // namespace

TEST_F(LocalServerTests, GuestsCanSignInAndOpenTheirBase) {
    GatewayClient client(Start());
    client.Send(proto::ActionHandler::GATEWAY, static_cast<int>(proto::Actions::PING), proto::OBHelloWorld());
    EXPECT_EQ(client.WaitFor("gateway"), "gateway 6\n");
    const std::string code = client.SignIn("guestid", "");
    ASSERT_TRUE(code.starts_with(GUEST) && code.size() > GUEST.size() + 30) << code.size();

    client.SendLine("c 1000");
    EXPECT_EQ(client.WaitFor("ista"), "r\nclsj,{}\nft,15\nabt,,\nista,0\n\n");
    client.SendLine("vb 1");
    // this message comes after nearly all others about the base
    const std::string base = client.WaitFor("map_100 join");
    client.SendLine("ping");
    client.WaitFor("#");
    for (std::string_view line : {"v,0,v\n", "t,3,PlayerInfo\n", "s,3,playerId,1001\n", "l,3,xp,0\n",
             "t,30,MOD_REB_POP_01\np,30,12,4\ni,30,powered,1\nf,30,health,1\n", "i,MOD_REB_POP_01,cur,1\n",
             "s,31,repairing,None\n", "e,60,0,50\n",
             "d,2\nmid,101,1000,105,4000,210,PlanetA;8899AA;3;StarA;FFEEAA\nhs\n"})
        EXPECT_NE(base.find(line), base.npos) << line;

    const struct {
        std::string_view Line, Answer;
    } ROWS[] = {{"ping", "#"}, {"rfe", "vx"}, {"ral", "ral"}, {"gettut", "v,-1,gettut,1"}, {"vb 0", "v,0,v"}};

    for (const auto& row : ROWS) {
        client.SendLine(row.Line);
        EXPECT_EQ(client.WaitFor(row.Answer), std::string(row.Answer) + "\n\n") << row.Line;
    }
    client.Request("get_settings");
    EXPECT_EQ(client.WaitFor("yes"), "yes {\"email\":\"\",\"settings\":{\"mobilenotif_optin_prompted\":true}}\n");
    client.Request("get_nothing");
    EXPECT_EQ(client.WaitFor("no"), "no \n");
}

TEST_F(LocalServerTests, KnowsItsPlayersAfterARestart) {
    std::string token;
    {
        GatewayClient client(Start()), other(*mServer);
        token = client.SignIn("guestid", "").substr(GUEST.size());
        EXPECT_EQ(other.SignIn("mockid", "1000"), "LOGIN_SUCCESS");  // another player signs in at the same time
        client.SendLine("c 1001");
        client.SendLine("scs interface.name,a~b, c");
        client.Request("set_settings", R"({"email":"a@b.example","settings":{}})");
        client.WaitFor("yes");
    }
    GatewayClient client(Start()), other(*mServer), lost(*mServer);
    client.SignIn("guestid", token);
    client.SendLine("c 1000");
    EXPECT_NE(client.WaitFor("ista").find(R"(clsj,{"interface.name":"a\u007eb\u002c c"})"), std::string::npos);
    client.Request("get_settings");
    EXPECT_EQ(client.WaitFor("yes"), "yes {\"email\":\"a@b.example\",\"settings\":{}}\n");
    client.SendLine("vb 1");
    EXPECT_NE(client.WaitFor("hs\n").find("s,3,playerId,1001\n"), std::string::npos);
    other.SignIn("mockid", "1000");
    other.SendLine("c 1000");
    other.SendLine("vb 1");
    EXPECT_NE(other.WaitFor("hs\n").find("s,3,playerId,1002\n"), std::string::npos);
    const std::string renewed = lost.SignIn("guestid", "a token of a world that is gone");
    EXPECT_TRUE(renewed.starts_with(GUEST)) << "or the guest is locked out for ever";
    EXPECT_EQ(renewed.find("gone"), renewed.npos);
}

// An offer that opens by itself must name its contents by type. Some clients don't follow links there.
TEST_F(LocalServerTests, SpecialOffersNameTheirContentsByType) {
    GatewayClient client(Start());
    client.SignIn("mockid", "1");
    client.SendLine("c 1001");
    client.SendLine("vb 1");
    client.WaitFor("map_100 join");
    client.Leave();
    mServer->Change([&](server::ServerOptions& options, server::World& world) {
        options.HasNeighbours = true;
        mServer->GetCommunity().SetDay(5, 12);
        server::Player& player = *world.Players().front();
        player.Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_03";
        player.Social.WelcomeGifts = {.Taken = 100};
        player.Social.Shop.Shown = "crate_0";
    });
    GatewayClient again(*mServer);
    again.SignIn("mockid", "1");
    again.SendLine("c 1001");
    again.SendLine("vb 1");
    EXPECT_NE(
        again.WaitFor("featuredOffer.groupId").find(",featuredOffer.bonuses.0.type,PAR_PLATE\n"), std::string::npos);
}

TEST_F(LocalServerTests, DelaysMessagesByTheLatencyWithoutLosingAny) {
    constexpr double LATENCY = 0.04;
    GatewayClient client(Start());
    client.SignIn("mockid", "1");
    mServer->Change([](server::ServerOptions& options, server::World&) { options.Latency = LATENCY; });
    const double begun = Clock::Seconds();
    client.SendLine("c 1001\nral");
    client.SendLine("ping");
    EXPECT_NE(client.WaitFor("#").find("ral\n"), std::string::npos);
    EXPECT_GE(Clock::Seconds() - begun, LATENCY);
    GatewayClient leaving(*mServer);
    leaving.SignIn("mockid", "2");
    leaving.SendLine("c 1002\nscs interface.name,last");
    leaving.Leave();
    GatewayClient again(*mServer);
    again.SignIn("mockid", "2");
    again.SendLine("c 1002");
    EXPECT_NE(again.WaitFor("ista").find("last"), std::string::npos);
}

// If the server is killed, nothing may be lost that it has already confirmed to a player.
TEST_F(LocalServerTests, ConfirmsMessagesAndGiftsAfterSaving) {
    GatewayClient one(Start()), two(*mServer);
    one.SignIn("mockid", "1"), two.SignIn("mockid", "2");
    for (GatewayClient* client : {&one, &two}) client->SendLine("c 1000"), client->SendLine("vb 1");
    ASSERT_NE(two.WaitFor("map_100 join") + one.WaitFor("map_100 join"), "");
    const auto isKept = [&](std::string_view text) {
        std::string file;
        EXPECT_TRUE(ReadFile(mFolder + "/players.json", file, nullptr));
        return file.find(text) != file.npos;
    };
    for (int letter = 0; letter < 15; ++letter) {
        const std::string plain = fmt::format("Letter {}.", letter), text = ToBase64("en:" + plain);
        one.SendSocialLine("conv base 1001/1002 send 1002:Ben:0:_:0 " + text + " en");
        ASSERT_NE(two.WaitFor(fmt::format(" mcount {} ", letter + 1)), "");
        ASSERT_TRUE(isKept(plain)) << plain;
    }
}

// For each kind of order, saving fails at first. The answer must wait until saving works, and the player must be told
// why.
TEST_F(LocalServerTests, AnswersWaitUntilSavingWorks) {
    Clock::Manual clock;
    GatewayClient client(Start());
    client.SignIn("mockid", "1");
    client.SendLine("c 1001\nvb 1");
    ASSERT_NE(client.WaitFor("map_100 join"), "");
    const struct {
        std::string_view Request, Words, Answer, Kept;
    } ROWS[] = {{"post_googlepayment",
                    R"({"signature":"local","receipt":"{\"orderId\":\"LOCAL-1\",\"productId\":\"coins_30\"}"})", "yes",
                    "LOCAL-1"},
        {"set_settings", R"({"email":"a@b.example","settings":{}})", "yes", "a@b.example"},
        {"", "c 33 b,RES_WEA_REB_HUL_GRA_01_02", "a,33,research", "\"tag\":\"research\""},
        {"", "scs interface.volume,0.25\nping", "#", "0.25"}};
    const std::string file = mFolder + "/players.json";
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Words);
        mServer->Change([](server::ServerOptions&, server::World& world) { world.FinishSaving(); });
        std::filesystem::remove(file);
        std::filesystem::create_directory(file);  // saving now fails, since a file can't replace a folder
        if (row.Request.empty()) client.SendLine(row.Words);
        else client.Request(row.Request, row.Words);
        const std::string before = client.WaitFor("message What you do can't be saved");
        EXPECT_NE(before, "");
        EXPECT_EQ(before.find(row.Answer), before.npos) << before;
        std::filesystem::remove(file);
        clock.Advance(5);
        Network::RunDeadlines();
        EXPECT_NE(client.WaitFor(row.Answer), "");
        std::string kept;
        EXPECT_TRUE(ReadFile(file, kept));
        EXPECT_NE(kept.find(row.Kept), kept.npos) << "or a kill takes it back";
    }
}

TEST_F(LocalServerTests, ReportsAFullDiskWhenItStarts) {
    const CapturedConsole console;
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const auto usual = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit full{10, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    std::string problem;
    EXPECT_FALSE(LocalServer::Open({.Folder = mFolder}, problem));
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, usual);
    EXPECT_NE(problem.find("players.json: File too large"), problem.npos) << problem;
    Start();
}

TEST_F(LocalServerTests, FindsTheGuestAccountOfADeviceThatLostItsToken) {
    const auto start = [&] {
        if (mServer) mServer->Close();
        std::string problem;
        mServer = LocalServer::Open({.Folder = mFolder, .IsGuestLost = true}, problem);
        return mServer->GuestToken();
    };
    EXPECT_EQ(start(), "") << "nobody has played here";
    GatewayClient(*mServer).SignIn("guestid", "");
    const std::string token = start();
    EXPECT_EQ(GatewayClient(*mServer).SignIn("guestid", token), std::string(GUEST) + token);
    mServer->Change([](server::ServerOptions&, server::World& world) { EXPECT_EQ(world.PlayerCount(), 1); });
    {
        GatewayClient client(*mServer);
        client.SignIn("guestid", token);
        client.SendLine("c 1001");
        client.SendLine("delacc " + ToBase64(R"({"userID":"1001"})"));
        client.SendLine("ping");
        ASSERT_NE(client.WaitFor("#"), "");
    }
    EXPECT_EQ(start(), "") << "who has deleted the account doesn't want it back";
    GatewayClient(*mServer).SignIn("guestid", "");
    EXPECT_EQ(start(), "") << "it could be either of the two";
}

TEST_F(LocalServerTests, WorkEndsThoughTheClockWasAMonthAhead) {
    constexpr int64_t NOW = 1'700'000'000'000, DAY = 24 * 3'600'000;
    Clock::Manual clock(NOW + 30 * DAY);
    const auto join = [](GatewayClient& client) {
        client.SignIn("mockid", "1");
        client.SendLine("c 1001\nvb 1");
        ASSERT_NE(client.WaitFor("map_100 join"), "");
    };
    const auto look = [&](auto use) {
        mServer->Change([&](server::ServerOptions&, server::World& world) { use(*world.Players().front()); });
    };
    {
        GatewayClient client(Start());
        join(client);
        client.SendLine("c 33 b,RES_WEA_REB_HUL_GRA_01_02\nc 34 b");
        ASSERT_NE(client.WaitFor("a,33,research"), "");
    }
    mServer->Close();
    clock.SetDate(NOW);
    GatewayClient client(Start());
    join(client);
    look([](server::Player& player) { EXPECT_EQ(player.Base.Find(Start::LAB)->Work.Tag, "research"); });
    clock.Advance(3600);
    Network::RunDeadlines();
    look([&](server::Player& player) {
        EXPECT_EQ(player.Base.Find(Start::LAB)->Work.Tag, "");
        EXPECT_GT(
            server::BaseChange(player.Base, mServer->GetDefinitions()).MineContent(*player.Base.Find(Start::ORE_MINE)),
            0);
        EXPECT_LT(player.Base.Today.Day, Clock::UnixMilliseconds() / DAY + 1);
    });
}

TEST_F(LocalServerTests, PlayersCanQueryEachOther) {
    GatewayClient one(Start()), two(*mServer);
    one.SignIn("mockid", "1");
    two.SignIn("mockid", "2");
    one.SendLine("iq 1002 player");
    EXPECT_NE(one.WaitFor("bproxy").find(
                  R"(bproxy client 1002 rsp player {"playerName":"Captain","playerVIPRank":"","playerLevel":1)"),
        std::string::npos);
    one.SendLine("iq 1002 resources");
    EXPECT_NE(one.WaitFor("bproxy").find(R"(rsp resources {"data":{"Ore":350,)"), std::string::npos);
    one.SendLine("iq 7 resources");
    EXPECT_EQ(one.WaitFor("bproxy"), "bproxy client 7 rsp resources {\"data\":{}}\n") << "nobody waits for ever";

    one.SendLine("c 1001\nvb 1");
    EXPECT_NE(one.WaitFor("hs\n"), "");
    one.Request("get_invites");
    const std::string answer = one.WaitFor("code"),
                      code = answer.substr(answer.rfind(':') + 2, answer.rfind('"') - answer.rfind(':') - 2);
    std::string typed = code;
    for (char& letter : typed) letter = static_cast<char>(std::tolower(letter));
    for (const auto& [client, endpoint, data, reply] :
        {std::tuple(
             &two, "get_invitesstatus", "{\"parameters\":[\"" + typed + "\"]}", "yes {\"referringUserid\":\"1001\"}\n"),
            {&one, "put_invites", "{\"code\":\"" + code + "\"}", "no \n"},
            {&two, "put_invites", "{\"code\":\"" + code + "\"}", "yes \n"},
            {&two, "put_invites", "{\"code\":\"" + code + "\"}", "no \n"},
            {&two, "get_invitesstatus", "{\"parameters\":[]}", "no \n"}}) {
        client->Request(endpoint, data);
        const std::string said = client->WaitFor(reply);
        EXPECT_TRUE(said.ends_with(reply)) << endpoint << data << said;
        EXPECT_EQ(said.find("i,25,redeemed,1\n") != said.npos, client == &two && std::string_view(reply) == "yes \n")
            << said;
    }
    EXPECT_NE(one.WaitFor("i,25,points,1\n").find("i,25,points,1\n"), std::string::npos) << "a friend has come";
}

TEST_F(LocalServerTests, SpendingOnOneDeviceIsSentToThePlayersOtherDevice) {
    GatewayClient desk(Start()), sofa(*mServer);
    for (GatewayClient* device : {&desk, &sofa}) {
        device->SignIn("mockid", "1");
        device->SendLine("c 1001\nvb 1");
        EXPECT_NE(device->WaitFor("hs\n"), "");
    }
    mServer->Change([](server::ServerOptions&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        for (const std::string_view type : {"Ore", "Rads"})
            for (auto& [key, value] : base.Find(type)->Values)
                if (key == "cur") value = 900;
    });
    const std::string order = "c 33 b,RES_WEA_REB_HUL_GRA_01_02";  // an order to the weapon lab
    desk.SendLine(order);
    for (GatewayClient* device : {&desk, &sofa}) EXPECT_NE(device->WaitFor("a,33,research"), "");
    desk.SendLine(order);
    EXPECT_NE(desk.WaitFor("v,33,ad,"), "");
    sofa.SendLine("iq 1001 player");
    EXPECT_EQ(sofa.WaitFor("bproxy").find(",ad,"), std::string::npos) << "a refusal is for who has asked";
    // Two devices play together. Only the one that has given the order may be asked to confirm it, or be led to the
    // store.
    for (const auto& [ask, question] :
        {std::pair("c 34 rd", "v,34,mrd"), std::pair("cs", ",bc"), std::pair("c 30 e", ",end\n"),
            std::pair("c 29 l,scrap\nc 29 p,0,99", ",ppf,"), std::pair("c 29 pd,gone", ",dpff,")}) {
        desk.SendLine(ask);
        EXPECT_NE(desk.WaitFor(question), "");
        sofa.SendLine("iq 1001 player");
        EXPECT_EQ(sofa.WaitFor("bproxy").find(question), std::string::npos) << question;
    }
    desk.Request("set_language", R"({"language":"de_DE"})");
    for (GatewayClient* device : {&desk, &sofa}) EXPECT_NE(device->WaitFor("v,0,lang,de_DE"), "");
    for (const std::string recycled : {"50", "35"}) {
        desk.SendLine("c " + recycled + " r");
        EXPECT_NE(sofa.WaitFor("v," + recycled + ",d\n"), "") << "what is recycled would stay there";
    }
}

TEST_F(LocalServerTests, NamesOfPlayersAreUnique) {
    LocalServer& server = Start();
    GatewayClient ada(server), ben(server);
    ada.SignIn("mockid", "1");
    ben.SignIn("mockid", "2");
    for (GatewayClient* client : {&ada, &ben}) client->SendLine("c 1000"), client->WaitFor("ista");
    ada.SendLine("cn Red_One");
    EXPECT_NE(ada.WaitFor(",name,Red One\n"), "");
    for (const std::string name : {"red_one", "Oona_Brack"}) {
        ben.SendLine("qn " + name);
        EXPECT_NE(ben.WaitFor("v,-1,qn," + name + ",0\n"), "");
        ben.SendLine("cn " + name);
        EXPECT_NE(ben.WaitFor("v,0,ad,name\n"), "") << name;
    }
    ada.SendLine("qn Red_One");
    EXPECT_NE(ada.WaitFor("v,-1,qn,Red_One,1\n"), "") << "it is their own";
}

TEST_F(LocalServerTests, PurchasesGiveTheirCoinsOnce) {
    GatewayClient client(Start());
    client.SignIn("mockid", "1");
    client.SendLine("c 1001");
    client.SendLine("vb 1");
    client.WaitFor("hs\n");
    const std::string receipt =
        R"({"signature":"local","receipt":"{\"orderId\":\"LOCAL-1\",\"productId\":\"coins_30\"}"})";
    client.Request("post_googlepayment", receipt);
    EXPECT_NE(client.WaitFor("yes").find("i,9,cur,70\n"), std::string::npos);
    client.Request("post_googlepayment", receipt);
    EXPECT_EQ(client.WaitFor("yes").find("i,9,cur"), std::string::npos);
    client.Request("post_googlepayment",
        R"({"signature":"local","receipt":"{\"orderId\":\"LOCAL-2\",\"productId\":\"coins_31\"}"})");
    EXPECT_TRUE(client.WaitFor("no").ends_with("no \n")) << "there is no such pack";
}

TEST_F(LocalServerTests, CoinsOfAnAbandonedBaseAreTransferredOnce) {
    GatewayClient client(Start()), kept(*mServer);
    client.SignIn("mockid", "1"), kept.SignIn("mockid", "2");
    for (GatewayClient* one : {&client, &kept}) {
        one->SendLine("c 1000"), one->SendLine("vb 1");
        one->WaitFor("hs\n");
    }
    for (int i = 0; i < 3; ++i) {
        client.Request("put_accountlink", R"({"auth_type":"mockid","auth_data":"2","keepingUserid":"1002"})");
        EXPECT_NE(client.WaitFor("yes"), "");
    }
    std::vector<int> coins;
    mServer->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            coins.push_back(server::BaseChange(player->Base, mServer->GetDefinitions()).Available("Coins"));
    });
    EXPECT_EQ(coins, std::vector({0, 80}));
}

TEST_F(LocalServerTests, AbandonedBasesCanNotBePlayed) {
    GatewayClient asking(Start()), lost(*mServer), kept(*mServer);
    asking.SignIn("mockid", "1"), lost.SignIn("mockid", "2"), kept.SignIn("mockid", "1");
    asking.Request("put_accountlink", R"({"auth_type":"mockid","auth_data":"2","keepingUserid":"1001"})");
    EXPECT_NE(asking.WaitFor("yes"), "");
    EXPECT_NE(lost.WaitFor("end\n"), "") << "what they do there would be lost";
    asking.SendLine("delacc " + ToBase64(R"({"userID":"1001"})"));
    EXPECT_NE(kept.WaitFor("end\n"), "");
}

TEST_F(LocalServerTests, AnswersSignInsByItsOptions) {
    Start();
    for (std::string_view code :
        {"REFRESH_TOKEN_EXPIRED", "CLOSED_BETA", "SUSPENDED|{\"timeleft\":5,\"message\":\"x\"}"}) {
        mServer->Change([&](server::ServerOptions& options, server::World&) { options.LoginAnswer = code; });
        EXPECT_EQ(GatewayClient(*mServer).SignIn("guestid", ""), code);
    }
    mServer->Change([](server::ServerOptions& options, server::World& world) {
        options.LoginAnswer.clear();
        while (world.Add("mockid", ToText(world.PlayerCount()))) {}
    });
    EXPECT_EQ(GatewayClient(*mServer).SignIn("access_token", ""), "INVALID_LOGIN");
    EXPECT_EQ(GatewayClient(*mServer).SignIn("guestid", ""), "INVALID_LOGIN") << "there is no room for more players";
}

TEST_F(LocalServerTests, KeepsSecretsOutOfLogsAndOtherClients) {
    const std::string secret = "SeCrEt", picture = "{\"signature\":\"SeCrEt\",\"receipt\":\"SeCrEt\"}";
    std::string told, token;
    {
        CapturedConsole console;
        GatewayClient client(Start());
        EXPECT_EQ(client.SignIn("access_token", secret), "LOGIN_SUCCESS");
        GatewayClient guest(*mServer);
        token = guest.SignIn("guestid", secret).substr(GUEST.size());
        client.SendLine("c 1000");
        client.SendLine("delacc " + secret);
        for (std::string_view endpoint :
            {"put_accountlink", "put_authorisationcode", "set_push", "post_googlepayment", "get_friends"})
            client.Request(endpoint, picture);
        client.SendLine("ping");
        client.WaitFor("#");
        told = console.Lines() + mServer->GetTranscript().Text();
        mServer->Close();
    }
    std::string world;
    ASSERT_TRUE(ReadFile(mFolder + "/players.json", world));
    told += world;
    EXPECT_NE(told.find("delacc"), told.npos);
    EXPECT_EQ(told.find(token), told.npos);
    EXPECT_EQ(told.find(secret), told.npos) << told.substr(std::min(told.size(), told.find(secret)), 100);
}

// Many clients send nonsense while a normal player goes on playing.
TEST_F(LocalServerTests, SurvivesHostileClients) {
    GatewayClient honest(Start());
    honest.SignIn("guestid", "");
    honest.SendLine("c 1000");
    honest.WaitFor("ista");
    auto isWell = [&] {
        honest.SendLine("vb 1");
        return !honest.WaitFor("hs\n").empty();
    };
    for (const char* odd : {R"({"parameters":[1,2,3]})", R"({"parameters":{"a":1}})", R"({"parameters":"abc"})"}) {
        honest.Request("get_accountlink", odd);
        EXPECT_NE(honest.WaitFor("no "), "") << "the client waits for an answer to " << odd;
    }

    Random random(7);
    std::vector<std::unique_ptr<GatewayClient>> clients;
    std::vector<Ref<Stream>> silent;  // these connections never begin to exchange keys

    struct Nobody : StreamHandler {
        void OnBytes(Stream&, std::string_view) override {}
    };

    for (int i = 0; i < 200; ++i) {
        const bool isForTheWeb = i % 6 == 5;
        GatewayClient& client = *clients.emplace_back(
            std::make_unique<GatewayClient>(*mServer, isForTheWeb ? mServer->WebPort() : 0));
        std::string bytes;
        switch (i % 6) {
            case 0:  // random bytes
                for (int j = random.Range(1, 3000); j > 0; --j) bytes += static_cast<char>(random.Next());
                client.SendBytes(bytes);
                break;
            case 1: client.SendBytes("\xff\xff\xff\xff\x07"); break;  // announces a message of 2 GB
            case 2: client.SendBytes("\x50"); break;                  // announces a message that never comes
            case 3:                                                   // sends correct messages in the wrong order
                client.SendLine("vb 1");
                client.Request("get_settings");
                client.SendLine("c 1000");
                break;
            case 4:  // signs in correctly, then sends random bytes
                client.SignIn("guestid", "");
                for (std::string_view line :
                    {"vb", "c", "c 1 2 3", "scs", "scs x", "scs ,", " ", ",,,", "vb 99999999999999999999"})
                    client.SendLine(line);
                client.SendLine(std::string(200'000, 'x'));
                break;
            case 5:  // sends the web server random bytes, and requests that never end
                for (int j = random.Range(1, 3000); j > 0; --j) bytes += static_cast<char>(random.Next());
                client.SendBytes(
                    i % 12 == 5 ? bytes : "POST / HTTP/1.1\r\nContent-Length: 99999999999999999999\r\n\r\n");
                for (const int port : {mServer->GatewayPort(), mServer->BattlePort()})
                    silent.push_back(Stream::Connect(
                        {.Address = "127.0.0.1", .Port = port, .IsEncrypted = false}, std::make_unique<Nobody>()));
                silent.back()->Send(bytes);  // the server for battles also gets random bytes
                break;
        }
        if (i % 40 == 0) {
            EXPECT_TRUE(isWell()) << i;
        }
    }
    EXPECT_TRUE(isWell());
    EXPECT_FALSE(clients[1]->WaitFor("end").empty()) << "who breaks the stream is cut";

    // This client sends requests, but never reads the answers.
    GatewayClient& greedy = *clients.emplace_back(std::make_unique<GatewayClient>(*mServer));
    greedy.SignIn("guestid", "");
    greedy.StopReading();
    greedy.SendLine("c 1000");
    for (int i = 0; i < 5000; ++i) greedy.SendLine("vb 1");
    EXPECT_TRUE(isWell());
    greedy.StartReading();
    EXPECT_FALSE(greedy.WaitFor("end").empty());
    const std::string transcript = mServer->GetTranscript().Text();
    int answered = 0;
    for (size_t at = 0; (at = transcript.find("> {msg: \"vb 1\"}", at)) != transcript.npos; ++at) ++answered;
    EXPECT_LT(answered, 200) << "others wait while it is answered";

    // Opens more connections than the server allows.
    for (int i = 0; i < 150; ++i) clients.push_back(std::make_unique<GatewayClient>(*mServer));
    EXPECT_TRUE(isWell());
    for (const auto& stream : silent) stream->Cut();
    GatewayClient late(*mServer);
    EXPECT_TRUE(late.SignIn("guestid", "").starts_with(GUEST));
}

}  // namespace qd
