#pragma once
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Text.h"
#include "Tests/LocalServer/GatewayClient.h"
#include <filesystem>

namespace qd {

// For tests of the local server's social part. Players have no connection: the `Community` gets their messages
// directly, and its answers are recorded. Time only moves in `Pass`. The server only works while the test waits for it,
// so the test can look at its data at any time.
class SocialTest : public testing::Test {
protected:
    SocialTest() {
        Network::SetPaused(true);
        std::filesystem::remove_all(mFolder);
    }
    ~SocialTest() override {
        if (mServer) mServer->Close();
        std::filesystem::remove_all(mFolder);
        SetRootCertificates({});
        Network::SetPaused(false);
    }

    // Starts the server with the saved data. Without `hasNeighbours`, the computer players stay silent.
    void Start(bool hasNeighbours = false) {
        if (mServer) mServer->Close();
        std::string problem;
        mServer = server::LocalServer::Open({.Folder = mFolder}, problem);
        ASSERT_EQ(problem, "");
        mServer->Change([&](server::ServerOptions& options, server::World&) { options.HasNeighbours = hasNeighbours; });
        GetCommunity().OnLineSent = [this](const server::Player& player, std::string_view line) {
            (mTold[player.Id] += line) += '\n';
        };
    }

    // Ends the server as if it were killed: it doesn't save anything more.
    void Kill() {
        const std::string file = mFolder + "/players.json", copy = mFolder + "/copy.json";
        Network::Run([&] {
            server::World& world = mServer->GetWorld();
            while (!world.Save()) world.FinishSaving();
            world.FinishSaving();
        });
        std::filesystem::copy_file(file, copy, std::filesystem::copy_options::overwrite_existing);
        mServer->Close();
        mServer = nullptr;
        std::filesystem::rename(copy, file);
    }

    server::Community& GetCommunity() { return mServer->GetCommunity(); }
    // Signs in the player of this name, or a new one.
    server::Player& Come(const std::string& name) {
        server::Player* player = nullptr;
        Network::Run([&] {
            server::World& world = mServer->GetWorld();
            player = world.Find("test", name);
            if (!player) {
                player = world.Add("test", name);
                server::BaseChange(player->Base, mServer->GetDefinitions())
                    .Set(*player->Base.Find("PlayerInfo"), "name", name);
            }
            GetCommunity().OnConnected(*player);
        });
        return *player;
    }
    void Go(server::Player& player) {
        Network::Run([&] { GetCommunity().OnDisconnected(player); });
    }
    // Sends a line, and returns everything that the player was sent since the last call.
    std::string Say(server::Player& player, std::string_view line) {
        Network::Run([&] { EXPECT_TRUE(GetCommunity().HandleLine(player, line)) << line; });
        return Told(player);
    }
    std::string Told(const server::Player& player) {
        std::string told;
        Network::Run([&] { told = std::exchange(mTold[player.Id], {}); });
        return told;
    }
    void Pass(double seconds) {
        mClock.Advance(seconds);
        Network::Run([&] { GetCommunity().RunDueWork(); });
    }

    void PassUntil(int day, double hour) {  // both refer to the server's calendar
        const double seconds =
            static_cast<double>(GetCommunity().GetCalendar().Date(day, hour) - Clock::UnixMilliseconds()) / 1000;
        if (seconds > 0) Pass(seconds);
    }
    // Reports a battle of the player, with the medals that it brings.
    void Do(server::Player& player, server::PlayerAction action) {
        constexpr int MEDALS[] = {2, 4, -2, 0};  // in the order of `PlayerAction::Kind`
        action.Medals = std::max(MEDALS[static_cast<size_t>(action.Is)], -player.Social.Medals);
        Network::Run([&] { GetCommunity().OnPlayerAction(player, action); });
    }
    void SetBridge(server::Player& player, int level) {
        Network::Run([&] {
            for (server::BaseObject& object : player.Base.Objects)
                if (object.Type.starts_with("MOD_REB_POP_0")) object.Type = "MOD_REB_POP_0" + ToText(level);
        });
    }

    const std::string mFolder = testing::TempDir() + "qd-social-" + std::to_string(getpid())
        + testing::UnitTest::GetInstance()->current_test_info()->name();
    Clock::Manual mClock;
    Ref<server::LocalServer> mServer;
private:
    std::map<int, std::string> mTold;
};

}  // namespace qd
