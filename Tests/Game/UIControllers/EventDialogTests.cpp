#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ClaimAmount.h"
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Game/UIControllers/Events/EventInfoPopup.h"
#include "Tests/Support/DialogStage.h"
#include <random>

namespace qd {
namespace {

int EveryEvent(int) { return 1; }

// The player's base with one event. The test takes the place of the server.
struct EventStage {
    explicit EventStage(DialogStage& stage, std::string_view event = "EVT_THORNBACK") : Stage(stage) {
        Base->OnDataReady();
        Tell("t,14,ZezuRodu"), Tell("t,7," + std::string(event));
        int place = 0;
        for (const char* prize : {"BOX_MISS_01", "TimeTokenHour"}) {
            const std::string key = "prizeData." + ToText(++place) + ".";
            Set(key + "order", place), Set(key + "cost", 100 * place);
            Set(key + "instanceType", std::string(">!/objects.") + prize);
        }
        Set("hideInSad", 0), Set("hideNotification", 0);
        doors::RootView::FeatureState.SetFunction<&EveryEvent>();
    }
    ~EventStage() {
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        Stage.Frames(1);
        Base->Dispose();
        Provider->Dispose();
        doors::RootView::FeatureState.Clear();
    }

    void Tell(std::string_view line) const { Base->Dispatch(Split(line, ',')); }
    template <class T> void Set(const std::string& name, const T& value) const {
        Context::Root().SetItem("instances.base.7." + name, value);
        Base->SetObjectProperty("7", name, value);
    }
    // Returns the player's orders since the last call.
    std::string TakeOrders() {
        constexpr std::string_view BEGINNING = "BaseGatewayConnection: ";
        const std::string lines = Stage.Log.Lines();
        std::string orders;
        for (const std::string_view line : Split(lines, '\n'))
            if (const size_t at = line.find(BEGINNING); at != line.npos)
                (orders += line.substr(at + BEGINNING.size())) += '\n';
        Stage.Log.Clear();
        return orders;
    }

    DialogStage& Stage;
    const Ref<GameServiceProvider> Provider = New<GameServiceProvider>();
    const Ref<BaseController> Base = New<BaseController>(New<BaseGatewayConnection>(*Provider));
};

bool IsOpen(std::string_view tag) { return UIManager::Inst().DialogPackageWithTagExists(tag); }

}  // namespace

// Opens the dialog of each kind of event in each phase, with different answers of the server about the prizes. When the
// event ends in any way, the dialog must close.
TEST(EventDialogs, FollowTheirEventAndCloseWhenItEnds) {
    using Answers = std::vector<std::vector<const char*>>;  // the server's messages, for each attempt
    const Answers ROAD{{}, {"v,7,lp"}, {"v,7,lpe,1;2", "v,7,lp"}, {"v,7,lpe,1;2", "v,7,lp", "v,7,lpe,2;1;3", "v,7,lp"}},
        TIERS{{}, {"v,7,tds"}, {"v,7,tds", "v,7,tds"}}, BOARDS{{}, {"v,7,lp,p,0;1", "v,7,frl"}, {"v,7,frl", "v,7,frl"}},
        NONE{{}};
    constexpr const char *NOT_YET = "GenericPopup_eventstorenotopen", *EVENT = "EventDialog", *CAMPAIGNS = "Campaigns";
    const struct {
        // the dialog that a tap opens before the event begins, and the one after that
        const char *Event, *Early, *Opens;
        void (*Open)(std::string_view id);
        const Answers& Prizes;
    } DIALOGS[] = {
        {"EVT_THORNBACK", NOT_YET, EVENT, [](std::string_view id) { OpenDialog<EventInitData>(id); }, ROAD},
        {"EVT_SIEGE", NOT_YET, EVENT, [](std::string_view id) { OpenDialog<EventInitData>(id); }, ROAD},
        {"ALLIANCE_WAR_DEFAULT", "AWTier", "AWTier", [](std::string_view id) { OpenDialog<WarInitData>(id); }, TIERS},
        {"CIVIL_WAR_DEFAULT", "ZezuRodu-Event", "ZezuRodu-Event",
            [](std::string_view id) { OpenDialog<CivilWarInitData>(id); }, BOARDS},
        {"EVT_THORNBACK", "EventInfoPopup", "EventInfoPopup",
            [](std::string_view id) { OpenDialog<EventInfoInitData>(id); }, ROAD},
        {"TLCEvent", CAMPAIGNS, CAMPAIGNS, [](std::string_view id) { OpenDialog<CampaignsInitData>(id); }, NONE},
    };
    constexpr const char* PHASES[] = {"100,0,1000,2000,0,0", "0,0,1000,2000,0,0", "0,0,0,2000,0,0"};
    constexpr std::pair<const char*, void (*)(EventStage&)> ENDS[] = {
        {"the event is removed", [](EventStage& stage) { stage.Tell("v,7,d"); }},
        {"the base is attacked", [](EventStage&) { doors::RootView::OnBaseCombatStateChanged.Raise(true); }},
        {"the base is reloaded", [](EventStage& stage) { stage.Base->Clear(); }},
        {"all phases are over", [](EventStage& stage) { stage.Tell("v,7,et,0,0,0,0,0,0"); }}};

    DialogStage screen(1280, 800);
    for (const auto& dialog : DIALOGS)
        // combines each phase with each way to end
        for (size_t row = 0; row < std::size(PHASES) * std::size(ENDS); ++row) {
            const char* times = PHASES[row / std::size(ENDS)];
            const auto& [how, end] = ENDS[row % std::size(ENDS)];
            EventStage stage(screen, dialog.Event);
            stage.Tell(std::string("v,7,et,") + times);
            stage.Tell("v,7,end");
            dialog.Open("7");
            screen.Frames(3);
            EXPECT_TRUE(IsOpen(times == PHASES[0] ? dialog.Early : dialog.Opens)) << dialog.Event << " " << times;
            if (times != PHASES[0]) {  // the dialog must return when a window in front of it has closed
                doors::Popups::Add({.Tag = "over", .Message = "!", .Buttons = {popups::OK}, .Dismissable = true});
                screen.Frames(1);
                EXPECT_TRUE(IsOpen("GenericPopup_over"));
                UIManager::Inst().CloseCurrentVisibleFullscreenDialog();
                screen.Frames(1);
                const auto* package = UIManager::Inst().GetDialogPackageWithTag(dialog.Opens);
                EXPECT_TRUE(package && package->Dialog() && package->Dialog()->Object().IsActiveInHierarchy())
                    << dialog.Event;
            }
            for (const char* line : dialog.Prizes[(row + row / std::size(ENDS)) % dialog.Prizes.size()])
                stage.Tell(line), screen.Frames(1);
            stage.Set("points", 150);
            screen.Frames(1);
            end(stage);
            screen.Frames(2);
            // the list stays open, since there may be other campaigns
            const bool showsList = dialog.Opens == CAMPAIGNS && &end != &ENDS[1].second;
            EXPECT_EQ(IsOpen(dialog.Opens), showsList) << dialog.Event << " " << times << ": " << how;
            EXPECT_FALSE(screen.Find("Quantity"));
        }
}

// If a campaign has ended while its notice was waiting, the notice mustn't appear.
TEST(EventDialogs, AnEndedCampaignIsNotAnnounced) {
    DialogStage screen(1280, 800);
    EventStage stage(screen, "TLCEvent");
    stage.Set("startTimestamp", 5), stage.Set("eligibility", 2);
    stage.Tell("v,7,et,0,0,1000,2000,0,0"), stage.Tell("v,7,end");
    OpenDialog<CampaignAnnouncementInitData>();
    screen.Frames();
    ASSERT_TRUE(IsOpen("TLCAnnouncement"));
    screen.Stage.Time.Advance(1), TimeManager::Update(), screen.Frames();
    EXPECT_EQ(stage.TakeOrders(), "c 7 tlcar\n") << "the announcement must be reported as read";
    stage.Tell("v,7,d");
    screen.Frames(2);
    EXPECT_FALSE(IsOpen("TLCAnnouncement"));
    EXPECT_EQ(stage.TakeOrders(), "");
}

TEST(EventDialogs, OpenTheWholeRanking) {
    DialogStage screen(1280, 800);
    EventStage stage(screen);
    stage.Tell("v,7,et,0,0,1000,2000,0,0"), stage.Tell("v,7,end");
    stage.Set("rankingBoard", std::string("PC_HUNT")), stage.Set("ranking.0.rank", 1);
    screen.Open(New<EventInitData>("7"));
    stage.Tell("v,7,lp");
    screen.Frames(3);
    screen.Press("Whole");
    screen.Frames(3);
    EXPECT_TRUE(IsOpen("Leaderboard"));
}

TEST(EventDialogs, ExplainThatEventsAreUnavailable) {
    DialogStage screen(1280, 800);
    const EventStage stage(screen);
    stage.Tell("v,7,et,0,0,1000,2000,0,0"), stage.Tell("v,7,end");
    doors::RootView::FeatureState.Clear();
    EXPECT_FALSE(UIManager::Inst().QueueDialog(New<EventInitData>("7")));
    screen.Frames();
    EXPECT_TRUE(InterfaceStage::FindText("Events are closed at the moment. Please try again later."));
}

// The player must join the side whose button was tapped, even if an earlier side is unknown. Then the event's page
// opens. Joining can't be undone, so a tap on the picture must have no effect.
TEST(EventDialogs, JoinTheSideThatThePlayerChose) {
    DialogStage screen(1280, 800);
    screen.Fill(R"({"eventfactions": {"lamp": {"name": "The lamps"}, "toll": {"name": "The tolls"}}})");
    EventStage stage(screen);
    stage.Set("factions.data", std::string("nobody;lamp;toll")), stage.Set("hasFactions", 1);
    stage.Tell("v,7,et,0,0,1000,2000,0,0"), stage.Tell("v,7,end");
    screen.Open(New<EventInitData>("7"));
    ASSERT_TRUE(IsOpen("EventSelectFaction"));
    stage.TakeOrders();
    screen.Press("The lamps");
    EXPECT_EQ(stage.TakeOrders(), "");
    screen.Press("Join");
    EXPECT_NE(stage.TakeOrders().find("c 7 fa,lamp\n"), std::string::npos);
    EXPECT_FALSE(InterfaceStage::FindText("The tolls")) << "the sides must be hidden until the server has answered";
    stage.Set("faction", std::string("lamp"));
    screen.Frames(2);
    EXPECT_FALSE(IsOpen("EventSelectFaction"));
    EXPECT_TRUE(IsOpen("EventDialog"));
}

TEST(EventDialogs, AskForASideAlsoIfTheSidesArriveLate) {
    DialogStage screen(1280, 800);
    screen.Fill(R"({"eventfactions": {"lamp": {"name": "The lamps"}}})");
    EventStage stage(screen);
    stage.Tell("v,7,et,0,0,1000,2000,0,0"), stage.Tell("v,7,end");
    screen.Open(New<BookmarksInitData>());
    screen.Open(New<EventInitData>("7"));
    EXPECT_FALSE(IsOpen("EventSelectFaction"));
    stage.Set("factions.data", std::string("lamp")), stage.Set("hasFactions", 1);
    for (int i = 0; i < 2; ++i) stage.Tell("v,7,lpe,1;2"), stage.Tell("v,7,lp"), screen.Frames(2);
    ASSERT_TRUE(IsOpen("EventSelectFaction"));
    UIManager::Inst().CloseCurrentVisibleFullscreenDialog();
    screen.Frames(2);
    EXPECT_FALSE(IsOpen("EventSelectFaction") || IsOpen("EventDialog"))
        << "the event must not be shown before the player has chosen a side";
    EXPECT_TRUE(IsOpen("Bookmarks")) << "the previous dialog must be shown again";
}

TEST(EventDialogs, ADoubleTapClaimsAPrizeOnce) {
    DialogStage screen(1280, 800);
    EventStage stage(screen);
    stage.Tell("v,7,et,0,0,1000,2000,0,0"), stage.Tell("v,7,end");
    stage.Set("points", 150);
    stage.Stage.Open(New<EventInitData>("7"));
    stage.Tell("v,7,lpe,1;2"), stage.Tell("v,7,lp");
    stage.Stage.Frames();
    stage.TakeOrders();
    stage.Stage.Press("Ready/Claim");
    stage.Stage.Press("Ready/Claim");
    EXPECT_EQ(stage.TakeOrders(), "c 7 cz,1,1\n");
}

// ---- The number of prizes to claim ----

static int sClaimed = 0;
static void Take(int amount) { sClaimed += amount; }

// The order must contain the amount that the dialog shows, and never 0.
TEST(ClaimAmount, ClaimsTheAmountThatTheDialogShows) {
    DialogStage stage;
    std::mt19937 chance(5);
    for (int round = 0; round < 40; ++round) {
        int most = static_cast<int>(chance() % 5);
        const int price = 10 * static_cast<int>(1 + chance() % 9);
        const Ref<Context> prize = Context::Root().Get("test.prize");
        prize->SetItem("mostToClaim", most);
        prize->SetItem("type.cost", price);
        prize->SetItem("reward", ">!/objects.BOX_MISS_01");
        sClaimed = 0;
        ClaimAmount::Claim("/test.prize", CallWith<int>::Make<&Take>(nullptr));
        stage.Frames();
        EXPECT_EQ(stage.Find("Quantity") != nullptr, most > 1) << most;
        if (most < 2) {
            EXPECT_EQ(sClaimed, most);
            continue;
        }
        int wanted = 1;
        for (int step = 0; step < 6; ++step) {
            if (chance() % 4 == 0) {  // the player's points or the prizes have changed
                most = static_cast<int>(2 + chance() % 4);
                prize->SetItem("mostToClaim", most);
                stage.Frames(1);
                wanted = std::min(wanted, most);
            }
            const bool isMore = chance() % 3 != 0;
            stage.Press(isMore ? "Quantity/More" : "Quantity/Less");
            wanted = std::clamp(wanted + (isMore ? 1 : -1), 1, most);
            EXPECT_EQ(Context::Root().GetValueOrElse("dialog.claimAmount.cost", 0), wanted * price);
        }
        stage.Press("Take");
        stage.Frames();
        EXPECT_EQ(sClaimed, wanted);
        EXPECT_FALSE(stage.Find("Quantity"));
    }
}

}  // namespace qd
