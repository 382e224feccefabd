#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Views.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Core/Worker/Worker.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct BaseOrdersTest : BaseTest {};

Ref<Worker> sWorker;

void RequestBase(Ref<Worker> worker) { sWorker = worker; }

}  // namespace

TEST_F(BaseOrdersTest, CancelOnlyTheConfirmedWork) {
    Define("Lab1", {{"techType", "TAL"}});
    auto& lab = Make<ModuleController>("12", "Lab1", "Module");
    auto& workshop = Make<ModuleController>("15", "Lab1", "Module");

    const struct {
        ModuleController& Of;
        const char* Process;
        const char* Orders;
    } ROWS[] = {
        {lab, "conship", "c 12 cr\n"},
        {lab, "conship", ""},  // the same order isn't sent twice
        {workshop, "concomp", "c 15 cr\n"},
        {lab, "repairfleet", "c 12 c,repairfleet\n"},
        {lab, "upgrade", ""},
        {lab, "unheard", ""},
    };

    for (const auto& row : ROWS) {
        BaseOrders::OnCancelProcess(row.Of, row.Process);
        EXPECT_EQ(TakeOrders(), row.Orders) << row.Process;
    }
    BaseOrders::OnCancelProcess(lab, "repairfleet");
    EXPECT_EQ(TakeOrders(), "") << "a second tap must not cancel the work again";
    (void)Make<ModuleController>("14", "Lab1", "Module");  // there is no order for this building yet
    Tell("a,14,upgrade,0,60,0");
    BaseOrders::OnCancelConfirmation("cancel", "14", "upgrade");
    BaseOrders::OnCancelConfirmation("yes", "14", "research");
    BaseOrders::OnCancelConfirmation("yes", "13", "upgrade");
    EXPECT_EQ(TakeOrders(), "")
        << "work must not be cancelled without a confirmation, or if other work has begun meanwhile";
    BaseOrders::OnCancelConfirmation("yes", "14", "upgrade");
    BaseOrders::OnCancelConfirmation("yes", "14", "upgrade");
    EXPECT_EQ(TakeOrders(), "c 14 c,upgrade\n") << "a second confirmation must not cancel the work again";
}

TEST_F(BaseOrdersTest, BuildOnlyOnceTheBaseIsVisible) {
    doors::Views::RequestBaseView.SetFunction<&RequestBase>();
    BaseOrders::ConstructModuleOnBaseLoad("Hut1", BaseOrders::Missing::IS_REFUSED, BaseOrders::BuildSpeed::INSTANT);
    EXPECT_TRUE(sWorker);
    EXPECT_EQ(sWorker->DoWork(), WorkResult::Running) << "the order must wait until the base is visible";
    EXPECT_EQ(TakeOrders(), "");
    sWorker = nullptr;
    doors::Views::RequestBaseView.Clear();
    BaseOrders::ConstructModule("Hut1", BaseOrders::Missing::IS_REFUSED, BaseOrders::BuildSpeed::INSTANT);
    BaseOrders::ConstructModule("Hut1", BaseOrders::Missing::IS_BOUGHT, BaseOrders::BuildSpeed::USUAL);
    EXPECT_EQ(TakeOrders(), "n Hut1 1\nnr Hut1\n");
}

TEST_F(BaseOrdersTest, RequestTheAttackReportOnceTheBaseIsRepaired) {
    Tell("v,-1,r");
    EXPECT_EQ(TakeOrders(), "rs\n");
    BaseOrders::OnDeclineInstantRepair();
    EXPECT_EQ(TakeOrders(), "ra\nrbr\n");
    BaseOrders::OnRepairBaseStarted();
    EXPECT_EQ(TakeOrders(), "") << "no report must be requested again for a base without damage";
}

TEST_F(BaseOrdersTest, ADoubleTapRepairsAllOnce) {
    Define("Lab1", {{"techType", "TAL"}});
    (void)Make<ModuleController>("12", "Lab1", "Module");
    Tell("f,12,health,0.5");
    BaseOrders::OnDeclineInstantRepair();
    EXPECT_EQ(TakeOrders(), "ra\n");
    BaseOrders::OnDeclineInstantRepair();
    EXPECT_EQ(TakeOrders(), "") << "a second tap must not order the repair again";
}

}  // namespace qd
