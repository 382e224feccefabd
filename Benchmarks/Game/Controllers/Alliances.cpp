// Measures messages from the server and frames with the largest alliance that a server may send, and with a long list
// of other alliances.
#include "Benchmarks/Support/Goals.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Lib/Core/Config.h"

namespace qd {
namespace {

constexpr int MEMBERS = 250;

std::string AllOfIt() {
    std::string lines = "t,1,AllianceInfo\ns,1,name,Wardens\ni,1,public,1\n";
    for (int level = 0; level < 3; ++level)
        lines += fmt::format("t,{0},AllianceRank\ni,{0},level,{1}\ni,{0},permissions.public,63\n", 2 + level, level);
    for (int i = 0; i < MEMBERS; ++i)
        lines += fmt::format(
            "t,{0},AllianceMember\ns,{0},name,Captain_{0}\ni,{0},level,{1}\ni,{0},medals,{2}\ns,{0},joined,1700000000\ns,{0},seen,1700000000\ni,{0},vote,-1\ni,{0},captain,0\ni,{0},online,1\ns,{0},rank,{3}\ni,{0},active,1\ns,{0},playerId,{0}\n",
            1000 + i, 1 + i % 50, 10 * i, i ? 4 : 2);
    return lines + "vx\nhs\n";
}

struct LargeAlliance {
    LargeAlliance() {
        Context::Init();
        Config::Inst().SetPlayerId("1000");
        for (const char* kind : {"AllianceInfo", "AllianceRank", "AllianceMember", "BaseAlliance"})
            Context::Root().SetItem("objects." + std::string(kind) + ".tag", kind);
        Base->OnDataReady();
        Alliance->Init();
        Base->AddInstance({.Id = "16", .Type = "BaseAlliance"});
        Base->SetObjectProperty("16", "allianceId", std::string("7"));
        Say("msg 7 " + AllOfIt());
    }
    ~LargeAlliance() {
        Alliance->Dispose();
        Base->Dispose();
        Provider->Dispose();
    }
    void Say(const std::string& line) const { Provider->OnPelorixMessage.Raise("alli client " + line); }

    const Ref<GameServiceProvider> Provider = New<GameServiceProvider>();
    const Ref<BaseController> Base = New<BaseController>(New<BaseGatewayConnection>(*Provider));
    const Ref<PelorixGatewayConnection> Comms = New<PelorixGatewayConnection>(*Provider);
    const Ref<AllianceController> Alliance = New<AllianceController>();
};

}  // namespace

static void LineOfALargeAlliance(benchmark::State& state) {
    const LargeAlliance large;
    int medals = 0;
    for (auto _ : state) {
        ++medals;
        large.Say(fmt::format("msg 7 i,{},medals,{}\n", 1000 + medals % MEMBERS, medals));
    }
    if (large.Alliance->AllObjects().size() < MEMBERS) state.SkipWithError("some are missing");
}
BENCHMARK(LineOfALargeAlliance)->Unit(benchmark::kMicrosecond);
GOAL_TIME("a line about a member of 250", "LineOfALargeAlliance", 2us);

// The totals over all members are computed once a frame, however many messages have changed the members.
static void FrameOfALargeAlliance(benchmark::State& state) {
    const LargeAlliance large;
    for (auto _ : state) {
        large.Alliance->NoteChange();
        large.Alliance->Update();
    }
}
BENCHMARK(FrameOfALargeAlliance)->Unit(benchmark::kMicrosecond);
GOAL_TIME("a frame in which one of 250 members has changed", "FrameOfALargeAlliance", 800us);

static void WholeLargeAlliance(benchmark::State& state) {
    const LargeAlliance large;
    const std::string all = "msg 7 " + AllOfIt();
    for (auto _ : state) large.Say(all);
}
BENCHMARK(WholeLargeAlliance)->Unit(benchmark::kMillisecond);
GOAL_TIME("all of an alliance with 250 members, in one frame", "WholeLargeAlliance", 8ms);

static void ThousandAlliances(benchmark::State& state) {
    std::string rows;
    for (int i = 0; i < 1000; ++i)
        rows += fmt::format("{}{}|Alliance {}|A{}|1|40|{}|{}|en_US", i ? ":" : "", i + 1, i, i % 1000, 9000 - i, i + 1);
    for (auto _ : state) benchmark::DoNotOptimize(AllianceSearchResult::GenerateSearchResults("[" + rows + "]"));
}
BENCHMARK(ThousandAlliances)->Unit(benchmark::kMillisecond);
GOAL_TIME("a list of 1,000 alliances, in one frame", "ThousandAlliances", 800us);

}  // namespace qd
