// Measures how long a player waits for the answer to an order while all other players give orders, too.
#include "Benchmarks/Support/Goals.h"
#include "Tests/LocalServer/GatewayClient.h"
#include <filesystem>

namespace qd {

static void Orders(benchmark::State& state) {
    constexpr int PLAYERS = 100, MODULES = 300, MINE = 34;
    const std::string folder =
        (std::filesystem::temp_directory_path() / ("qd-orders-" + std::to_string(getpid()))).string();
    std::string problem;
    const Ref<server::LocalServer> server = server::LocalServer::Open({.Folder = folder}, problem);
    if (!server) return state.SkipWithError(problem.c_str());
    std::vector<std::unique_ptr<GatewayClient>> clients;
    for (int i = 0; i < PLAYERS; ++i) {
        GatewayClient& client = *clients.emplace_back(std::make_unique<GatewayClient>(*server));
        client.SignIn("guestid", "");
        client.SendLine("c 1000");
        client.SendLine("vb 1");
        client.WaitFor("hs\n");
    }
    server->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players()) {
            const server::BaseObject mine = *player->Base.Find(MINE);
            for (int id = 10000; id < 10000 + MODULES; ++id) (player->Base.Objects.emplace_back(mine)).Id = id;
        }
    });
    size_t next = 0;
    double longest = 0;
    for (auto _ : state) {
        for (int i = 1; i < 10; ++i) clients[(next + static_cast<size_t>(i) * 7) % clients.size()]->SendLine("c 34 b");
        GatewayClient& client = *clients[next++ % clients.size()];
        const auto start = std::chrono::steady_clock::now();
        client.SendLine(next / PLAYERS % 2 ? "c 60 v,name,Vanguard" : "c 60 v,name,Rearguard");
        if (client.WaitFor("name,").empty()) return state.SkipWithError("there is no answer");
        const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        longest = std::max(longest, seconds);
        state.SetIterationTime(seconds);
        std::this_thread::sleep_for(1ms);
    }
    state.counters["longest, ms"] = longest * 1000;
    clients.clear();
    server->Close();
    SetRootCertificates({});
    std::filesystem::remove_all(folder);
}

BENCHMARK(Orders)->UseManualTime()->Iterations(1000)->Unit(benchmark::kMicrosecond);
GOAL_TIME("an order among 100 players with 300 modules each", "Orders/iterations:1000/manual_time", 10ms);

}  // namespace qd
