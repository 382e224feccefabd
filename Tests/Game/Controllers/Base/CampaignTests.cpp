#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCRunthroughController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include <gtest/gtest.h>

namespace qd {

struct CampaignTest : BaseTest {
    CampaignTest() {
        Define("Campaign", {{"tag", "TLCEvent"}});
        Define("Run", {{"tag", "TLCRunthrough"}});
        Define("Bridge", {{"tag", "Outpost"}, {"maxMax", 1}});
        Define("Plan", {{"tag", "Blueprint"}, {"pieces", 3}});
        Event = &Make<TLCEventController>("7", "Campaign");
        Set("7", "read", 0);
        for (const int run : {0, 1, 2}) {
            const std::string key = fmt::format("runthroughs.{}.", run);
            Set("7", key + "index", run), Set("7", key + "targetsCount", 2);
            for (const int target : {0, 1}) Set("7", fmt::format("{}targets.{}.targetIndex", key, target), target);
        }
        Set("7", "totalRunthroughs", 3), Set("7", "runthroughIndex", 0);
        EXPECT_EQ(Tell("v,7,et,0,0,100,200,0,0"), "taken");
        TakeOrders();
    }
    // Sends the state of the campaign's run, whose id is 8.
    void Run(int isRunning) const {
        Set("8", "isRunning", isRunning);
        Set("7", "tlcRunthrough", std::string(">!/instances.base.8"));
    }
    std::string Counts() const {
        std::string counts;
        for (const char* key : {"total", "active", "available", "availableNew", "starting", "startingNew"})
            counts += ToText(Context::Root().GetValueOrElse(std::string("static.tlcStats.") + key, -1));
        return counts;
    }
    Ref<TLCEventController> Event;
};

TEST_F(CampaignTest, CountsActiveAvailableAndNewCampaigns) {
    Make<TLCRunthroughController>("8", "Run");
    const struct {
        const char* Name;
        std::function<void()> Happens;
        const char* Counts;
    } ROWS[] = {
        {"the player isn't allowed to see it", [] {}, "000000"},
        {"it appears", [&] { Set("7", "eligibility", 1); }, "101100"},
        {"it is read", [&] { Event->MarkRead(); }, "101000"},
        {"a run begins", [&] { Run(1); }, "111000"},
        {"the run ends", [&] { Run(0); }, "101000"},
        {"the campaign is announced again", [&] { Tell("v,7,et,50,0,100,200,0,0"); }, "100011"},
        {"the announcement is seen", [&] { Event->MarkAsSeen(), Event->MarkAsSeen(); }, "100010"},
        {"the announced campaign begins", [&] { Wait(51); }, "101000"},
        {"the campaign is over, but its run goes on", [&] { Run(1), Wait(50); }, "111000"},
        {"the run ends, too", [&] { Run(0); }, "100000"},
        {"the campaign is removed", [&] { Wait(101); }, "000000"},
    };
    for (const auto& row : ROWS) {
        row.Happens();
        EXPECT_EQ(Counts(), row.Counts) << row.Name;
    }
    EXPECT_EQ(TakeOrders(), "c 8 tlcpr\nc 7 re\nc 7 tlcs\n");
}

TEST_F(CampaignTest, ShowsTheCurrentAndPreviousRunAndTarget) {
    Make<TLCRunthroughController>("8", "Run");
    const auto shown = [&] {
        return Shown(
            "[instances.base.7.runthrough.index] [instances.base.7.finalRunthrough.index] "
            "[instances.base.7.runthrough.selectedTarget.targetLabel]");
    };
    EXPECT_EQ(shown(), "0 2 1");
    EXPECT_FALSE(Event->Node().Exists("previousRunthrough"));
    Set("8", "targetIndex", 1);
    EXPECT_EQ(shown(), "0 2 1") << "the target must not change before the run's campaign is known";
    Set("8", "tlcEvent", std::string(">!/instances.base.7"));
    EXPECT_EQ(shown(), "0 2 2");
    Event->OnTargetSelected(2), Event->OnTargetSelected(-1);
    EXPECT_EQ(shown(), "0 2 2");
    Run(1), Run(0);
    EXPECT_EQ(shown(), "0 2 1") << "the next run must begin with the first target";
    Event->OnTargetSelected(1);
    Set("7", "tlcRunthrough", std::string(">!/instances.base.8"));  // begins the run on another device
    EXPECT_EQ(shown(), "0 2 2") << "the target that the player looks at must stay selected";
    Set("7", "runthroughIndex", 1);
    EXPECT_EQ(Shown("[instances.base.7.previousRunthrough.index]"), "0");
    EXPECT_EQ(shown(), "1 2 1");
    Set("7", "isCompleted", 1), Set("7", "runthroughIndex", 2);
    EXPECT_EQ(Shown("[instances.base.7.previousRunthrough.index]"), "2");
    EXPECT_FALSE(Event->OnStart());
}

TEST_F(CampaignTest, ExplainsItsEntryConditions) {
    const struct {
        // `Shown` has the comparison, the value, the form of the amount, and the key of the text
        const char *Condition, *Shown;
    } ROWS[] = {
        {"M:Bridge:0:GT:0:0", "GE 1 1 [/s.tlc_restrictions_module_at_least_one]"},
        {"A:PA:3:LE:0:1", "LE 0 0 [/s.tlc_restrictions_attribute_PA_none]"},
        {"B:Plan:0:EQ:0:0", "EQ 0 -1 [/s.tlc_restrictions_blueprint_none]"},
        {"A:level:5:GE:10:0", "GE 10 2 [/s.tlc_restrictions_attribute_level_at_least]"},
        {"A:level:5:EQ:1:0", "EQ 1 0 [/s.tlc_restrictions_attribute_level_exactly]"},
        {"I:Plan:5:LT:3:0", "LE 2 0 [/s.tlc_restrictions_item_at_most]"},
        {"I:Plan:5:NE:0:1", "GE 1 1 [/s.tlc_restrictions_item_at_least_one]"},
    };
    for (const auto& row : ROWS) {
        Set("7", "restrictionsData", std::string(row.Condition) + "=0");
        const Context& condition = *Event->Node().Exists("restrictions.0.conditions.0");
        const auto text = [&](const char* key) { return ToText(condition.GetRawValue(key)); };
        EXPECT_EQ(text("op") + " " + text("value") + " " + text("has") + " " + text("label"), row.Shown)
            << row.Condition;
    }
    const auto counts = [&] {
        return Shown(
            "[instances.base.7.restrictions.count] [instances.base.7.restrictions.fulfilled] "
            "[instances.base.7.restrictions.remaining]");
    };
    Set("7", "eligibility", 1), Set("7", "restrictionsData", "I:Plan:0:GE:1:0=0&nothing&I:Plan:0:GE:1:1=1");
    EXPECT_EQ(counts(), "3 1 2");
    EXPECT_TRUE(Event->IsAlmostQualified());
    Set("7", "eligibility", 2), Set("7", "restrictionsData", "I:Plan:0:GE:1:0=0");
    EXPECT_EQ(counts(), "1 1 0");
    EXPECT_FALSE(Event->Node().Exists("restrictions.1"));
}

TEST_F(CampaignTest, StartsAndAbandonsRuns) {
    const Ref<TLCRunthroughController> run = &Make<TLCRunthroughController>("8", "Run");
    TakeOrders();
    EXPECT_FALSE(Event->OnStart()) << "a player who isn't eligible must not start a run";
    Set("7", "eligibility", 2);
    EXPECT_FALSE(Event->OnAbandon());
    EXPECT_TRUE(Event->OnStart());
    Run(1);
    EXPECT_FALSE(Event->OnStart());
    EXPECT_TRUE(Event->OnAbandon());
    EXPECT_EQ(TakeOrders(), "c 7 tes\nc 7 tec\n");
    Set("8", "remainingTime", 30), Set("8", "remainingTime", 10);
    EXPECT_EQ(Event->RunthroughRemaining(), 10);
    Wait(11);
    EXPECT_EQ(Event->RunthroughRemaining(), 0);
    EXPECT_EQ(run->ActiveBattleAddress(), "");
    Set("8", "battleAddress", "501|TOKEN");
    EXPECT_EQ(run->ActiveBattleAddress(), "501|TOKEN");
}

static ViewType sShown = ViewType::Combat;
static ViewType ShownNow() { return sShown; }

TEST_F(CampaignTest, ReportsABattlesResultOnceThePlayerIsInTheBase) {
    struct Listener : ZelObject {
        void OnResult() { ++Count; }

        int Count = 0;
    };

    const auto heard = New<Listener>();
    auto& run = Make<TLCRunthroughController>("8", "Run");
    run.Controller()->OnTLCResult.Add<&Listener::OnResult>(heard.Get());
    doors::RootView::CurrentViewType.SetFunction<&ShownNow>();
    Tell("v,8,tlcdr");
    EXPECT_EQ(heard->Count, 0) << "the result must not be shown during another battle";
    EXPECT_TRUE(run.AwaitsResultOf("")) << "the result must be kept until it can be shown";
    sShown = ViewType::Base;
    Tell("v,8,tlcdr");
    EXPECT_EQ(heard->Count, 1);
    run.ShowResult();
    EXPECT_FALSE(run.AwaitsResultOf(""));
}

// Most servers only report the end of the run, and don't stop its time.
TEST_F(CampaignTest, KeepsTheResultOfItsLastBattleUntilItIsRead) {
    const auto& run = Make<TLCRunthroughController>("8", "Run");
    Set("8", "remainingTime", 30), Run(1), Run(0);
    Tell("v,8,tlcdr");
    Wait(31);
    EXPECT_TRUE(run.AwaitsResultOf("5"));
}

TEST_F(CampaignTest, ListsItsPrizes) {
    Set("7", "runthroughs.0.prizes.a.prize", std::string(">!/objects.Plan"));
    Set("7", "runthroughs.0.prizes.a.quantity", 3);
    Set("7", "runthroughs.1.prizes.b.prize", std::string(">!/objects.Plan"));
    Set("7", "runthroughs.1.prizes.b.quantity", 2);
    using Prizes = TLCEventController::Prizes;
    EXPECT_EQ(Event->PrizePaths(Prizes::OF_ALL_RUNS).size(), 5u) << "each run's prizes must have a heading";
    const std::vector<std::string> own = Event->PrizePaths(Prizes::OF_THIS_RUN);
    ASSERT_EQ(own.size(), 1u);
    EXPECT_EQ(Context::Root().GetValueOrElse(own[0] + ".quantity", 0), 1)
        << "all pieces of a blueprint must count as one blueprint";
    EXPECT_EQ(Shown("[instances.base.7.runthroughs.1.prizes.b.quantity]"), "2");
}

}  // namespace qd
