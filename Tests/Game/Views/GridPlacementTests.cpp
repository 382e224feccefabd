#include "Game/Controllers/Base/BonusNodeController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Views/Base/GridPlacementManager.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {

struct GridPlacementTest : BaseTest {
    ModuleController& Stand(const std::string& id, const Vector2& size, const Vector2& at, bool isPowered = true,
        const std::string& kind = "Module") {
        const std::string type = kind + ToText(size.x) + "x" + ToText(size.y);
        Define(type, {{"tag", kind}, {"gridSize", ToText(size.x) + "x" + ToText(size.y)}});
        auto& module = Make<ModuleController>(id, type, kind);
        module.SetGridPos(at);
        Set(id, "powered", isPowered ? 1 : 0);
        return module;
    }
};

// The server refuses a place if a part of the building doesn't fit.
TEST_F(GridPlacementTest, FindsACompletelyFreePlaceForABuilding) {
    ModuleController& factory = Stand("1", {3, 3}, {0, 0});
    ModuleController& added = Stand("2", {2, 2}, {0, 0});
    EXPECT_EQ(GridPlacementManager(added).TryFindPositionNear({}), std::nullopt);
    EXPECT_EQ(GridPlacementManager(added).TryFindPositionNear({&factory}), Vector2(0, 3));
    Stand("3", {20, 1}, {0, 4});
    EXPECT_EQ(GridPlacementManager(added).TryFindPositionNear({&factory}), Vector2(3, 0));
    Stand("4", {1, 3}, {4, 0});
    EXPECT_EQ(GridPlacementManager(added).TryFindPositionNear({&factory}), std::nullopt);

    const struct {
        Vector2 At;
        bool IsValid;
    } ROWS[] = {{{18, 18}, true}, {{19, 18}, false}, {{-1, 6}, false}, {{0, 5}, true}, {{0, 3}, false}};

    for (const auto& row : ROWS)
        EXPECT_EQ(GridPlacementManager(added).IsValidEmptyPosition(row.At), row.IsValid) << row.At.x << " " << row.At.y;
    EXPECT_NE(GridPlacementManager(added).RandomallyDetermineCell(), std::nullopt);
    Stand("5", {20, 20}, {0, 0});
    EXPECT_EQ(GridPlacementManager(added).RandomallyDetermineCell(), std::nullopt)
        << "a full base must have no free cell";
}

TEST_F(GridPlacementTest, PrefersPlacesWithPowerThenConnectionsThenAsteroids) {
    ModuleController& house = Stand("1", {1, 1}, {19, 19});
    Stand("2", {1, 1}, {0, 0}, false);
    EXPECT_EQ(GridPlacementManager(house).RandomallyDetermineCell(), Vector2(0, 1))
        << "without power, the first free cell must be chosen";
    Set("2", "powered", 1);
    Stand("3", {1, 1}, {4, 0}, false);
    EXPECT_EQ(GridPlacementManager(house).RandomallyDetermineCell(), Vector2(2, 0))
        << "the cell between both buildings must be chosen";

    Make<BonusNodeController>("4", "Rock", "BonusNode").SetGridPos({0, 3});
    EXPECT_EQ(GridPlacementManager(house).RandomallyDetermineCell(), Vector2(2, 0));
    ModuleController& mine = Stand("5", {1, 1}, {19, 0}, false, "Production");
    house.SetGridPos({19, 19});
    Set("1", "powered", 0);
    EXPECT_EQ(GridPlacementManager(mine).RandomallyDetermineCell(), Vector2(0, 2))
        << "a mine must be placed beside the asteroid";
}

// The lesson about power first places a building without power, and then beside a place with power.
TEST_F(GridPlacementTest, FindsAPlaceWithoutPowerForTheLesson) {
    Stand("1", {2, 2}, {9, 9});
    for (const float size : {1.f, 2.f, 3.f}) {
        ModuleController& added = Stand("2", {size, size}, {0, 0});
        const GridPlacementManager places(added);
        const GridPlacementManager::Unpowered found = places.SelectTutorialUnpoweredLocation(Vector2(14, 9));
        EXPECT_FALSE(places.HasPowerAt(found.Cell)) << size;
        EXPECT_TRUE(places.HasPowerAt(found.Powered)) << size;
        EXPECT_TRUE(places.IsValidEmptyPosition(found.Cell) && places.IsValidEmptyPosition(found.Powered)) << size;
    }
    ModuleController& added = Stand("2", {1, 1}, {0, 0}, false);
    EXPECT_TRUE(GridPlacementManager(added).HasPowerAt({12, 9}));
    added.Controller()->SetPowerDistance(1);  // the distance that the server has sent
    EXPECT_FALSE(GridPlacementManager(added).HasPowerAt({12, 9}));
    added.Controller()->SetPowerDistance(std::numeric_limits<int>::max());
    EXPECT_TRUE(GridPlacementManager(added).HasPowerAt({19, 19}))
        << "the longest distance must reach every cell, without a long calculation";
}

}  // namespace qd
