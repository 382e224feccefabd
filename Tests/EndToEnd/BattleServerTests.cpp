// Tests the local server's battles through the client's own connection.
#include "Game/Comms/Combat/BattleReplayStream.h"
#include "Game/Comms/Combat/BattleSocketConnection.h"
#include "Game/Doors/RootView.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Base/Ships.h"
#include "LocalServer/Fights/Fights.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "QDProto/BattleCommands.h"
#include "QDProto/Codec.h"
#include "Tests/LocalServer/GatewayClient.h"
#include "Tests/LocalServer/Veteran.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/HttpsServer.h"
#include <filesystem>

namespace qd {
namespace {

// A player who takes part in a battle or watches it, and keeps the server's messages.
struct Fighter : ZelObject {
    Fighter(const server::LocalServer& server, std::string_view address, bool isWatching = false)
        : Connection(New<BattleSocketConnection>(1000, "localhost", "127.0.0.1", std::vector{server.BattlePort()})) {
        Connection->OnBattleJoined.Add<&Fighter::ResponseOnJoined>(this);
        Connection->OnCombatRejected.Add<&Fighter::ResponseOnRejected>(this);
        EXPECT_TRUE(RunFramesUntil([&] { return Connection->Update(0), Connection->IsConnected(); }));
        const size_t bar = address.find('|');
        Connection->ConnectToBattle(address.substr(0, bar), address.substr(bar + 1), isWatching, "Ann", 1, 0);
        EXPECT_TRUE(RunFramesUntil([&] { return Connection->Update(0), !Answer.empty(); }));
    }

    ~Fighter() override { Connection->Dispose(); }

    void ResponseOnJoined() { Answer = "joined"; }

    void ResponseOnRejected(uint32_t reason) { Answer = "rejected " + ToText(reason); }

    bool TakeStates() {
        Connection->Update(0);
        while (const auto state = Connection->NextBattleState()) {
            if (!state->spectatorstates.empty() && !state->frameNum.Specified()) continue;
            EXPECT_EQ(state->isfullstate, Frames == 0);
            EXPECT_EQ(state->serverTime, 200u * static_cast<uint32_t>(state->frameNum));
            Skipped += state->frameNum - 1 - std::exchange(LastFrame, state->frameNum);
            ++Frames;
            Report = *state->battleLog;
            for (const comms::PlayerState& player : state->playerstates) {
                if (player.userid == 1001 && player.battleOutcome.Specified()) Outcome = player.battleOutcome;
                for (const comms::ShipState& ship : player.fleetstate->shipstates) {
                    Take(*ship.entity);
                    if (ship.x.Specified()) Places[ship.entity->serverInd] = Vector2(float{ship.x}, float{ship.y});
                }
                for (const comms::ModuleState& module : player.basestate->modulestates) Take(*module.entity);
                for (const comms::ProjectileState& shot : player.projectilestates) {
                    Shots += shot.projectiletype.Specified();
                    Hits += shot.state == comms::ProjectileState::ExplosionState::HIT;
                }
            }
        }
        return !Report.empty();
    }

    void Take(const comms::CombatEntityState& entity) {
        EXPECT_TRUE(Health.contains(entity.serverInd) || entity.typeId.Specified())
            << "the first state of an object must contain its type";
        if (entity.health.Specified()) Health[entity.serverInd] = entity.health;
    }

    Ref<BattleSocketConnection> Connection;
    std::string Answer, Report;
    std::map<uint32_t, float> Health;  // by the ship's number
    std::map<uint32_t, Vector2> Places;
    int Frames = 0, LastFrame = 0, Skipped = 0, Shots = 0, Hits = 0, Outcome = -1;
};

int AllFeatures(int) { return 1; }

struct BattleServerTest : testing::Test {
    BattleServerTest() { Open(Folder); }

    ~BattleServerTest() override {
        Gateway.reset();
        Server->Close();
        std::filesystem::remove_all(Folder);
    }

    void Open(const std::string& folder) {
        std::string problem;
        Server = server::LocalServer::Open(
            {.BattleGallery = "LocalServer/BattleGallery.json", .Folder = folder}, problem);
        ASSERT_TRUE(Server) << problem;
        Server->Change([](server::ServerOptions&, server::World& world) { BeginAsVeteran(world.Starter()); });
        Gateway.emplace(*Server);
        Gateway->SignIn("mockid", "ann");
        Gateway->SendLine("c 1000");
    }

    // Returns the address of a battle, such as "501|TOKEN". It follows after `code` in the server's messages.
    std::string Look(std::string_view code) {
        Gateway->SendLine("vb 1");
        const std::string lines = Gateway->WaitFor(code);
        const size_t at = lines.find(code) + code.size();
        return lines.substr(at, lines.find_first_of(",\n", at) - at);
    }

    std::string Begin(std::string_view order) {
        Gateway->SendLine("vb 1");
        EXPECT_FALSE(Gateway->WaitFor("hs\n").empty());
        Gateway->SendLine(order);
        const std::string lines = Gateway->WaitFor(",bj,");
        const size_t at = lines.find(",bj,") + 4;
        return lines.substr(at, lines.find(',', at) - at);
    }

    void Pass(double seconds) {
        Time.Advance(seconds);
        Network::RunDeadlines();
    }

    void FightOut(Fighter& fighter) {
        Pass(4.9);  // seconds until the fight begins
        for (int i = 0; i < 1000 && !fighter.TakeStates(); ++i) {
            Pass(0.2);
            RunFramesUntil([&] { return fighter.Connection->Update(0), fighter.Connection->NumQueuedStates() > 0; }, 1);
        }
    }

    const std::string Folder = testing::TempDir() + "qd-battles-" + ToText(getpid());
    Clock::Manual Time;
    CapturedLog Log;
    Ref<server::LocalServer> Server;
    std::optional<GatewayClient> Gateway;
};

}  // namespace

TEST_F(BattleServerTest, SendsAndRecordsABattleToItsEnd) {
    const std::string address = Begin("c 60 fight,FLT_01");
    auto fighter = New<Fighter>(*Server, address);
    auto watcher = New<Fighter>(*Server, address, true);
    EXPECT_EQ(New<Fighter>(*Server, "501|guess")->Answer, "rejected 1");
    EXPECT_EQ(New<Fighter>(*Server, "77|guess")->Answer, "rejected 1");
    FightOut(*fighter);
    EXPECT_EQ(fighter->Skipped, 0);
    EXPECT_EQ(fighter->Outcome, 1);
    EXPECT_EQ(fighter->Health.size(), 5u);
    EXPECT_GT(fighter->Hits, 3);
    EXPECT_GT(fighter->Shots, fighter->Hits);
    EXPECT_TRUE(RunFramesUntil([&] { return watcher->TakeStates(); }));
    EXPECT_EQ(watcher->Frames, fighter->Frames);
    Json json;
    ASSERT_TRUE(ParseJson(fighter->Report, json)) << fighter->Report;
    EXPECT_EQ(json["players"][0]["id"], 1001);
    EXPECT_EQ(json["players"][1]["ships"][0]["h"], 0);
    EXPECT_NE(Gateway->WaitFor("v,-1,sba\n").find("s,60,state,"), std::string::npos);
    auto late = New<Fighter>(*Server, address);
    EXPECT_TRUE(RunFramesUntil([&] { return late->TakeStates(); }))
        << "a client that connects late must get the report, too";

    const std::string_view pass = std::string_view(address).substr(address.find('|') + 1);
    EXPECT_EQ(Log.Lines().find(pass), std::string::npos);
    EXPECT_FALSE(Server->GetTranscript().Has(pass));

    std::string file;
    BattleRecording recording;
    ASSERT_TRUE(ReadFile(Folder + "/web/replays/" + json["r"].get<std::string>(), file));
    EXPECT_EQ(recording.Read(std::move(file)), "");
    EXPECT_EQ(recording.Count(), fighter->Frames - 1) << "the recording must contain all frames but the report";
}

TEST_F(BattleServerTest, IgnoresOrdersOfSpectators) {
    const std::string address = Begin("c 60 fight,FLT_01");
    auto fighter = New<Fighter>(*Server, address), watcher = New<Fighter>(*Server, address, true);
    RunFramesUntil([&] { return fighter->TakeStates(), fighter->Frames > 0; });
    const Vector2 begin = fighter->Places[1], goal = begin - Vector2(0, 400),
                  behind = fighter->Places[2] - Vector2(150, 150);
    using namespace BattleCommandExtentions;
    const auto send = [](Fighter& by, auto fill) {
        comms::client::Command command;
        fill(command);
        by.Connection->SendCommand(command);
    };
    send(*watcher, [&](auto& command) { AddMoveCommand(command, 2, behind.x, behind.y, ANY_DIRECTION, false); });
    send(*fighter, [&](auto& command) {
        AddMoveCommand(command, 1, goal.x, goal.y, 1.5f, false);
        AddMoveCommand(command, 4, goal.x, goal.y, ANY_DIRECTION, false);
        AddMoveCommand(command, 2, NAN, 0, ANY_DIRECTION, false);
        AddAttackCommand(command, 2, 99);
    });
    EXPECT_TRUE(RunFramesUntil([&] { return Server->GetTranscript().Has("there is no such enemy"); }));
    for (const char* refused : {"is refused: it isn't there", "is refused: that is no place"})
        EXPECT_TRUE(Server->GetTranscript().Has(refused)) << refused;
    Pass(4.9);
    for (int i = 0; i < 30; ++i) {
        Pass(0.2);
        RunFramesUntil([&] { return fighter->TakeStates(), fighter->LastFrame > i; }, 1);
    }
    EXPECT_LT(glm::length(fighter->Places[1] - goal), 60);
    EXPECT_GT(glm::length(fighter->Places[2] - behind), 60) << "a spectator must not move ships";
}

// One player controls ships on two devices, and another player comes to help.
TEST_F(BattleServerTest, PlayersControlOnlyTheirOwnShips) {
    const std::string address = Begin("c 60 fight,FLT_02");
    auto ann = New<Fighter>(*Server, address), again = New<Fighter>(*Server, address);
    GatewayClient gateway(*Server);
    gateway.SignIn("mockid", "ben");
    gateway.SendLine("c 1002\nvb 1");
    EXPECT_NE(gateway.WaitFor("hs\n"), "");
    Pass(4.9), Pass(2);
    Server->Change([&](server::ServerOptions&, server::World& world) {
        const server::Fight fight = world.Players()[0]->Base.Fights.front();
        world.Players()[1]->Base.Fights.push_back(fight);
        Server->GetBattles().Help(*world.Players()[1], fight, 60);
    });
    const std::string lines = gateway.WaitFor("v,60,bj,"), call = "v,60,bj,";
    const size_t at = lines.find(call) + call.size();
    auto ben = New<Fighter>(*Server, lines.substr(at, lines.find(',', at) - at));
    RunFramesUntil([&] { return ann->TakeStates(), ben->TakeStates(), ben->Frames > 0; });
    using namespace BattleCommandExtentions;
    const auto move = [](Fighter& by, uint32_t ship) {
        comms::client::Command command;
        AddMoveCommand(command, static_cast<int>(ship), 0, 0, ANY_DIRECTION, false);
        by.Connection->SendCommand(command);
    };
    const uint32_t bens = ben->Health.rbegin()->first;
    move(*again, 1), move(*ben, bens);
    EXPECT_TRUE(RunFramesUntil([&] { return Server->GetTranscript().Has("unit=" + ToText(bens)); }));
    EXPECT_FALSE(Server->GetTranscript().Has("is refused"));
    move(*ann, bens);
    EXPECT_TRUE(RunFramesUntil([&] { return Server->GetTranscript().Has("is refused: it isn't there"); }));
    again->Connection->Dispose();
    FightOut(*ann);
    EXPECT_EQ(ann->Health.size(), ben->Health.size()) << "both players must know the same ships";
    EXPECT_TRUE(RunFramesUntil([&] { return ben->TakeStates(); }));
    EXPECT_NE(ann->Report.find(R"("id":1002)"), std::string::npos) << ann->Report;
    Server->Change([](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players()) EXPECT_EQ(player->Base.Reports.size(), 1u);
    });
}

TEST_F(BattleServerTest, SendsDatagramsOnRequest) {
    doors::RootView::FeatureState.SetFunction<&AllFeatures>();
    auto fighter = New<Fighter>(*Server, Begin("c 60 fight,FLT_01"));
    doors::RootView::FeatureState.Clear();
    EXPECT_TRUE(RunFramesUntil(
        [&] { return Pass(0.01), fighter->TakeStates(), Server->GetTranscript().Has("it hears datagrams"); }));
    FightOut(*fighter);
    EXPECT_EQ(fighter->Outcome, 1);
    EXPECT_EQ(fighter->Health.size(), 5u);
    EXPECT_FALSE(fighter->Report.empty());
}

TEST_F(BattleServerTest, PlayerCommandsTheDefenceOfTheBase) {
    Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        base.Objects.push_back({.Id = 90000, .Type = "WEA_REB_MOD_GRP_01_01"});
        base.Find(Start::BRIDGE)->Fitted = {90000}, base.Find(Start::BRIDGE)->Slots = {"HI_01"};
        server::BaseChange change(base, Server->GetDefinitions());
        server::AnnounceRaid(change, "FLT_22");
    });
    Network::Run([&] { Server->RunDueWork(); });
    constexpr int TURRET = 90001;
    Server->Change(
        [&](server::ServerOptions&, server::World& world) {  // so that the turret is ready before the raid begins
            world.Players().front()->Base.Objects.push_back(
                {.Id = TURRET, .Type = "MOD_REB_DEF_01", .At = {16, 1}, .Values = {{"powered", 1}, {"health", 1.f}}});
        });
    auto fighter = New<Fighter>(*Server, Look("v,-1,c,"));
    EXPECT_EQ(fighter->Answer, "joined");
    Server->Change([&](server::ServerOptions&, server::World& world) {
        const server::RunningBattle& battle = *Server->GetBattles().Find("501");
        const auto& ships = battle.Fight.Ships;
        EXPECT_TRUE(std::ranges::any_of(ships, [&](const auto& ship) { return ship->Owned == TURRET; }));
        EXPECT_TRUE(battle.IsLedBy(world.Players().front()->Id))
            << "a player who comes before the raiders must command the defence";
    });
    Pass(15);  // a raid begins later than other battles
    FightOut(*fighter);
    EXPECT_GT(fighter->Health.size(), 16u) << "the battle must have buildings, fleets at home and eight raiders";
    Json json;
    ASSERT_TRUE(ParseJson(fighter->Report, json)) << fighter->Report;
    EXPECT_EQ(json["players"].size(), 2u) << "only the player and the raiders may take part";
    EXPECT_FALSE(json["players"][0]["base"].empty());
    EXPECT_FALSE(Gateway->WaitFor("v,-1,ce,").empty());
}

// A client may not read anything for a minute while it loads. It must still be connected afterwards, even in the
// largest battle.
TEST_F(BattleServerTest, KeepsClientsThatStopReadingForAMinute) {
    struct Sleeper : StreamHandler {
        explicit Sleeper(std::atomic<int>& heard, std::atomic<bool>& isCut) : Heard(heard), IsCut(isCut) {}

        void OnBytes(Stream&, std::string_view bytes) override { Heard += static_cast<int>(bytes.size()); }

        void OnEnd(Stream&, const StreamOutcome&) override { IsCut = true; }

        std::atomic<int>& Heard;
        std::atomic<bool>& IsCut;
    };

    const std::string address = Begin("c 60 fight,FLT_01");
    Server->Change([&](server::ServerOptions&, server::World&) {
        for (const size_t fleet : {0, 1})
            Server->GetBattles().Find("501")->Fight.Reinforce(fleet,
                battle::ReadShips("98*HUL_REB_BAT_MET_01,LB_01:WEA_REB_HUL_GRA_02_01,LB_02:WEA_REB_HUL_GRA_02_01"));
    });
    std::atomic<int> heard = 0;
    std::atomic<bool> isCut = false;
    const Ref<Stream> stream = Stream::Connect(
        {.Address = "127.0.0.1", .Port = Server->BattlePort(), .IsEncrypted = false},
        std::make_unique<Sleeper>(heard, isCut));
    comms::client::Command command;
    const size_t bar = address.find('|');
    comms::client::Connect& connect = command.connect.Make();
    connect.battleId = address.substr(0, bar), connect.battleUId = address.substr(bar + 1);
    std::string bytes;
    ASSERT_TRUE(EncodeDelimited(command, bytes));
    stream->Send(bytes);
    ASSERT_TRUE(RunFramesUntil([&] { return heard > 1000; }));
    stream->SetReading(false);
    Pass(4.9);
    for (int i = 0; i < 800; ++i) Pass(0.2);
    const int before = heard;
    stream->SetReading(true);
    EXPECT_TRUE(RunFramesUntil([&] { return heard - before > 2'000'000 || isCut; }));
    RunFramesUntil([&] { return false; }, 1);
    EXPECT_FALSE(isCut) << heard;
    stream->Cut();
}

TEST_F(BattleServerTest, StreamsAndRecordsTheBattleGallery) {
    auto visitor = New<Fighter>(*Server, "gallery|");
    for (int i = 0; i < 100; ++i) {
        Pass(0.2);
        RunFramesUntil([&] { return visitor->TakeStates(), visitor->Frames > i; }, 1);
    }
    EXPECT_GT(visitor->Health.size(), 15u);
    std::string file;
    BattleRecording recording;
    ASSERT_TRUE(ReadFile(Folder + "/web/replays/gallery", file));
    EXPECT_EQ(recording.Read(std::move(file)), "");
    EXPECT_GT(recording.Count(), 500);
}

// If the server is killed during a battle, no ship may be lost or doubled, and each fleet must return, no matter what
// was saved last.
TEST_F(BattleServerTest, KillDuringABattleLosesNoShips) {
    const std::string address = Begin("c 60 fight,FLT_01"), copy = Folder + "-copy";
    Pass(0.6);
    std::vector<std::string> saved;
    for (int i = 0; i < 40; ++i) {
        Pass(1.3);
        Network::Run([&] { Server->GetWorld().FinishSaving(); });
        std::string file;
        if (ReadFile(Folder + "/players.json", file) && (saved.empty() || saved.back() != file)) saved.push_back(file);
    }
    ASSERT_GE(saved.size(), 2u) << "the server must save during the battle and after it";
    for (const std::string& file : saved) {
        Gateway.reset();
        Server->Close();
        ASSERT_TRUE(WriteFile(copy + "/players.json", file));
        Open(copy);
        for (int i = 0; i < 1000; ++i) Pass(0.2);
        Server->Change([](server::ServerOptions&, server::World& world) {
            server::Base& base = world.Players().front()->Base;
            EXPECT_TRUE(base.Fights.empty());
            EXPECT_TRUE(server::IsAtHome(*base.Find(Start::FIRST_FLEET)));
            for (const int ship : {50, 52, 53}) {
                EXPECT_EQ(std::ranges::count(base.Objects, ship, &server::BaseObject::Id), 1);
                EXPECT_EQ(std::ranges::count(base.Find(Start::FIRST_FLEET)->Fitted, ship), 1);
            }
            EXPECT_EQ(base.Reports.size(), 1u) << "the player must have one report";
        });
    }
}

}  // namespace qd
