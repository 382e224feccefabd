#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/UIControllers/Notices/Reminders.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct ReminderTest : BaseTest {
    struct Bar : ZelObject, INoticeBar {
        void ShowNotices(const std::vector<Ref<HUDNotificationItem>>& shown) override {
            Types.clear();
            for (const auto& item : shown) Types += item->Notice().NoteType;
        }

        std::string Types;
    };

    ReminderTest() { Queue->SetController(Shown.Get()); }

    ~ReminderTest() override { Reminds->Dispose(), Queue->Dispose(); }

    const Ref<Bar> Shown = New<Bar>();
    const Ref<HUDNotificationManager> Queue = New<HUDNotificationManager>();
    const Ref<Reminders> Reminds = New<Reminders>(*Base);
};

TEST_F(ReminderTest, AnnouncesAGoldMineWhileItCanBeUpgraded) {
    Define("Mine", {{"tag", "GoldMine"}});
    Make<ModuleController>("4", "Mine");
    for (const int canUpgrade : {1, 1, 0}) {
        Set("4", "canUpgrade", canUpgrade);
        EXPECT_EQ(Shown->Types, canUpgrade ? "GoldMineUpgrade" : "");
    }
}

}  // namespace
}  // namespace qd
