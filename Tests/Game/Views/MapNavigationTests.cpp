#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Doors/Maps.h"
#include "Game/Views/Maps/MapNavigation.h"
#include "Tests/Game/Controllers/MapTest.h"

namespace qd {

struct GateTest : MapTest {
    static bool IsAny(int) { return true; }
};

// If several sectors have bases, each has gates to all others.
TEST_F(GateTest, FindsTheGateToASectorOrToAnyHomeSector) {
    doors::Maps::IsAllowedWarpLocation.SetFunction<&GateTest::IsAny>();
    const MetaController& sector = Follow(200);
    Define("Gate01", {{"tag", "WarpGate"}});
    for (const std::string_view leads : {"700", "300", "100"}) {
        Tell("t," + std::string(leads) + ",Gate01", 200);
        EXPECT_EQ(Tell(fmt::format("g,{0},5,6,{0},{0},true,gate,{0}", leads), 200), "taken");
    }
    for (const auto& [wanted, found] : {std::pair(100, 100), {300, 300}, {700, 700}, {400, 300}, {800, 0}}) {
        const SectorWarpGateController* gate = MapNavigation::FindGate(sector, wanted);
        EXPECT_EQ(gate ? gate->DestId() : 0, found) << wanted;
    }
}

}  // namespace qd
