#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/UIControllers/Fleets/FleetBattles.h"
#include "Tests/Game/Controllers/PlayerFleetsTest.h"

namespace qd {

struct FleetBattlesTest : PlayerFleetsTest {};

struct FleetNoticeBar : ZelObject, INoticeBar {
    void ShowNotices(const std::vector<Ref<HUDNotificationItem>>& shown) override {
        Names.clear();
        for (const auto& item : shown)
            if (item) Names += item->Notice().MessageTarget + " ";
    }

    std::string Names;
};

TEST_F(FleetBattlesTest, ANoticeIsShownWhileAFleetFights) {
    const auto notices = New<HUDNotificationManager>();
    const auto battles = New<FleetBattles>();
    const auto bar = New<FleetNoticeBar>();
    notices->SetController(bar.Get());
    notices->SetGameMode(ViewType::Base);
    Set("60", "name", "Red");
    GoTo("60", 100);
    TellMap(100, "s,1000");
    Appear(100, "1", "60");
    EXPECT_EQ(bar->Names, "");
    TellMap(100, "ba,1,b1");
    notices->UpdateHUD();
    EXPECT_EQ(bar->Names, "Red ");
    GoTo("60", 0);
    notices->UpdateHUD();
    EXPECT_EQ(bar->Names, "") << "a fleet at home must have no notice";
    notices->SetController(nullptr);
    battles->Dispose();
    notices->Dispose();
}

}  // namespace qd
