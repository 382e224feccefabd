// The maps of the local world, as the client knows them.
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Maps.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {

TEST(Maps, AreKnownToTheClient) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return doors::Maps::IsValidPlanet(101) && doors::Maps::IsAllowedWarpLocation(700); })) << game.Log.Lines();
    const struct { int Map; size_t Least; } ROWS[] = {{101, 100}, {100, 20}};
    for (const auto& [id, least] : ROWS) {
        const Ref<MetaConnectionHandle> handle = doors::Maps::Connect(id, MetaConnectionType::Spectator);
        ASSERT_TRUE(game.RunUntil([&] { return handle->Controller()->InitialDataLoaded(); })) << id << "\n" << game.Log.Lines();
        EXPECT_GE(handle->Controller()->FindAllObjectsOf<MetaObjectController>().size(), least) << id;
        handle->Dispose();
    }
    for (const char* bad : {"Failed processing", "Missing type"}) EXPECT_EQ(game.Log.Lines().find(bad), std::string::npos) << game.Log.Lines();
}

}  // namespace qd
