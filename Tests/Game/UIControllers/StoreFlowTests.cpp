#include "Game/Comms/AnalyticsService.h"
#include "Game/UIControllers/Common/StoreFlow.h"
#include "Platform/Base/Json.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct StoreOffice : Disposable, ILogGenericEventComms {
    bool CanLogGenericEvent() const override { return true; }

    void LogGenericEvent(std::string_view, std::string_view text) override {
        Json event;
        ASSERT_TRUE(ParseJson(text, event));
        if (event.value("name", "") != "store_flow") return;
        Heard += event.value("phase", "plain") + " " + event.value("step", "") + " " + event.value("reason", "") + " | "
            + (event.contains("desc") ? event["desc"].value("dialog_stack", "") : std::string()) + "\n";
    }

    std::string Take() { return std::exchange(Heard, {}); }

    std::string Heard;
};

}  // namespace

TEST(StoreFlow, ReportsEachPageThatThePlayerOpens) {
    AnalyticsService::RecreateSingleton();
    StoreFlowAnalyticsManager::RecreateSingleton();
    const auto office = New<StoreOffice>();
    AnalyticsService::Inst().Init(*office, *office);
    StoreFlowAnalyticsManager& flow = StoreFlowAnalyticsManager::Inst();
    flow.PerformPurchaseWithinDialog({"Ore"});
    EXPECT_EQ(office->Take(), "") << "a purchase outside the store must not be reported";

    flow.PerformedDialogOpen("StoreMenu");
    flow.PerformedDialogOpen("MarketItem");
    flow.PerformedDialogBackAction("MarketItem");
    flow.PerformedDialogBackAction("StoreMenu");
    EXPECT_EQ(office->Take(),
        "start new_flow_started StoreMenu::new_open | StoreMenu\n"
        "step dialog_open MarketItem::subsequent_open | MarketItem::StoreMenu\n"
        "step dialog_back MarketItem::back_button_selected | MarketItem::StoreMenu\n"
        "step dialog_open StoreMenu::subsequent_open | StoreMenu\n"
        "end ui_flow_concluded StoreMenu::dialog_closed | StoreMenu\n");

    flow.PerformedDialogOpen("Resources");
    flow.Forget("Resources");  // another page takes the place of this one
    flow.PerformedDialogOpen("MarketItem");
    flow.PerformedDialogOpen("Buy Coins");
    flow.PerformedDialogCloseAll();
    flow.PerformedDialogBackAction("MarketItem");  // has no effect, since the line above has closed it
    EXPECT_EQ(office->Take(),
        "start new_flow_started Resources::new_open | Resources\n"
        "step dialog_open MarketItem::subsequent_open | MarketItem\n"
        "step dialog_open Buy Coins::subsequent_open | Buy Coins::MarketItem\n"
        "end ui_flow_concluded Buy Coins::all_closed | Buy Coins::MarketItem\n");
    AnalyticsService::RecreateSingleton();
}

}  // namespace qd
