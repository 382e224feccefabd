#pragma once
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Base/Clock.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

// Maps to which the test is the server: the fixture for everything that stands or flies on one.
//
//     struct FleetTest : MapTest {};
//     MetaController& sector = Follow(100);
//     EXPECT_EQ(Tell("t,7,Fleet1"), "taken");
//     EXPECT_EQ(Shown("[instances.meta.100.7.activity.type]"), "idle");
class MapTest : public testing::Test {
protected:
    MapTest() { Config::Inst().USER_ID = "5000"; }
    ~MapTest() override {
        Connections->Dispose();
        mProvider->Dispose();
    }
    // With the size of the map, unless it is followed already.
    MetaController& Follow(int mapId, MetaConnectionType type = MetaConnectionType::Spectator) {
        mHandles.push_back(Connections->ConnectMeta(mapId, type));
        if (!mHandles.back()->Controller()->IsConnected()) Tell(mapId % 100 == 0 ? "s,1000" : "s,1000,500", mapId);
        return *mHandles.back()->Controller();
    }
    void StopFollowing() { SafeDispose(mHandles); }
    static void Define(const std::string& type, std::initializer_list<std::pair<std::string_view, ContextValue>> values) {
        const Ref<Context> definition = Context::Root().Get("objects." + type);
        if (!definition->Item("type")) definition->SetItem("type", type);
        for (const auto& [key, value] : values) definition->SetItem(key, value);
    }
    // A line as the map's server sends it. "taken", "left", or "bad": it costs itself alone.
    std::string Tell(std::string_view line, int mapId = 100) const {
        const Ref<MetaController> map = Connections->Find(mapId);
        try {
            return map && map->Dispatch(Split(line, ',')) ? "taken" : "left";
        } catch (const BadLine&) { return "bad"; }
    }
    template <class T = MetaObjectController> T& Object(std::string_view id, int mapId = 100) const {
        return dynamic_cast<T&>(*Ref(Connections->Find(mapId)->FindObj(id)));
    }
    void Wait(double seconds) {                         // and a frame
        Time.Advance(seconds);
        MainThread::RunPosted();
        TimeManager::Update();
        Scheduler::Inst().Update();
    }
    static std::string Shown(std::string_view text) { return Context::Root().Process(text); }       // as on a label
    // What the maps' servers were told since the last time: "[100] n 100", a line each.
    std::string TakeOrders() const {
        constexpr std::string_view BEGINNING = "SendSectorMessage";
        const std::string lines = Log.Lines();
        std::string orders;
        for (const std::string_view line : Split(lines, '\n'))
            if (const size_t at = line.find(BEGINNING); at != line.npos) (orders += line.substr(at + BEGINNING.size())) += '\n';
        Log.Clear();
        return orders;
    }

    Clock::Manual Time;
    mutable CapturedLog Log;
private:
    // Before the maps.
    struct Beginning { Beginning() { Context::Init(); Scheduler::RecreateSingleton(); TimeManager::Update(); } } mBeginning;
    const Ref<GameServiceProvider> mProvider = New<GameServiceProvider>();
protected:
    const Ref<SectorGatewayConnection> Comms = New<SectorGatewayConnection>(*mProvider);
    const Ref<PlayerRelations> Relations = New<PlayerRelations>();
    const Ref<MetaConnections> Connections = New<MetaConnections>();
private:
    std::vector<Ref<MetaConnectionHandle>> mHandles;
};

}  // namespace qd
