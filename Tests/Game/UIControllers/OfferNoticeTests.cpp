#include "Game/Comms/GameServiceProvider.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Offers/OfferNotices.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

// A new VIP rank can bring a building, which appears in the base by itself. The player must read that.
TEST_F(BaseTest, ANewVIPRankAnnouncesItsBuilding) {
    struct Bar : ZelObject, INoticeBar {
        void ShowNotices(const std::vector<Ref<HUDNotificationItem>>& shown) override {
            Said = shown.empty() ? "" : shown[0]->Notice().MessageTarget;
        }
        std::string Said;
    };
    const auto queue = New<HUDNotificationManager>();
    const auto bar = New<Bar>();
    queue->SetController(bar.Get());
    const auto notices = New<OfferNotices>(*Base);
    Define("Post", {{"tag", "GoldMine"}, {"name", "Trading post"}});
    Tell("t,2,VIP"), Tell("t,4,Post");
    doors::RootView::OnBaseChanged.Raise();
    EXPECT_EQ(bar->Said, "");
    EXPECT_EQ(Tell("v,2,vipc"), "taken");
    doors::RootView::OnBaseChanged.Raise();
    EXPECT_EQ(bar->Said, "Trading post");
    notices->Dispose(), queue->Dispose();
}

static TutorialStateType InALesson() { return TutorialStateType::Active; }

// Limited offers and gifts have a notice from their beginning to their end. They must wait for lessons.
TEST(OfferNotices, AreShownFromTheStartToTheEndOfEachOffer) {
    struct Bar : ZelObject, INoticeBar {
        void ShowNotices(const std::vector<Ref<HUDNotificationItem>>& shown) override {
            Shown.clear();
            for (const auto& notice : shown) Shown += notice->Notice().NoteType + " ";
        }
        std::string Shown;
    };
    DialogStage stage(1280, 800);
    const auto queue = New<HUDNotificationManager>();
    const auto bar = New<Bar>();
    queue->SetController(bar.Get());
    const auto provider = New<GameServiceProvider>();
    const auto base = New<BaseController>(New<BaseGatewayConnection>(*provider));
    const auto notices = New<OfferNotices>(*base);
    const auto tell = [&](std::string_view line) { base->Dispatch(Split(line, ',')); };
    const auto set = [&](const char* id, const std::string& name, const auto& value) {
        Context::Root().SetItem("instances.base." + std::string(id) + "." + name, value);
        base->SetObjectProperty(id, name, value);
        MainThread::RunPosted();
    };
    base->OnDataReady();
    tell("t,20,PurchaseManager"), tell("t,29,ItemMarket");

    doors::RootView::TutorialState.SetFunction<&InALesson>();
    for (const char* parcel : {"one", "two"}) {
        set("20", fmt::format("eng.{}.contentLen", parcel), 1);
        tell(fmt::format("v,20,edf,{},600", parcel));
    }
    EXPECT_EQ(bar->Shown, "");
    doors::RootView::TutorialState.Clear();
    doors::RootView::OnTutorialState.Raise();
    EXPECT_EQ(bar->Shown, "Engagement-one Engagement-two ");
    tell("v,20,de,one");
    EXPECT_EQ(bar->Shown, "Engagement-two ");
    tell("v,20,de,two");
    EXPECT_EQ(bar->Shown, "");

    tell("v,29,oi,o1,scrap,ACTIVITY_SECTOR_900"), tell("v,29,ot,o1,600"), tell("v,29,eoo,o1");
    EXPECT_EQ(bar->Shown, "MarketOffer-o1 ");
    tell("v,29,doi,o1");
    EXPECT_EQ(bar->Shown, "");

    set("20", "saleTimeStart", 600.f), set("20", "saleNotifType", std::string("closable"));
    EXPECT_EQ(bar->Shown, "") << "an offer must have no notice before it begins";
    base->SetObjectProperty("20", "saleNotifType", std::string("none"));
    set("20", "saleTimeStart", 0.f), base->SetObjectProperty("20", "saleNotifType", std::string("closable"));
    set("20", "saleTimeStart", 600.f);
    EXPECT_EQ(bar->Shown, "") << "an offer must have no notice before it begins, even if its start is sent last";
    set("20", "saleTimeStart", 0.f), set("20", "saleNotifType", std::string("persistent"));
    EXPECT_EQ(bar->Shown, "CoinSale ");
    set("20", "saleNotifType", std::string("none"));
    EXPECT_EQ(bar->Shown, "");
    notices->Dispose(), base->Dispose(), provider->Dispose(), queue->Dispose();
}

}  // namespace qd
