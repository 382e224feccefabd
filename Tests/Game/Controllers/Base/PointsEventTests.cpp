/*
 * Drives an event in which points unlock prizes, from its start until it disappears. The fixture
 * describes three prizes and the schedule, and the tests then change points and claims through Set
 * and read the state from the event or the context. Prize data takes effect with the "lpe" line,
 * so tests that change it send that line again. Claims and exchanges are checked by the orders
 * they send.
 */
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include <gtest/gtest.h>

namespace qd {

struct PointsEventTest : BaseTest {
    PointsEventTest() {
        Define("Hunt", {{"tag", "DestroyCargoEvent"}});
        Define("Box", {{"tag", "MysteryBox"}, {"max", 10}, {"cur", 0}});
        Define("Token", {{"tag", "TimeToken"}, {"cur", 0}});
        Tell("t,7,Hunt");

        // The prizes are listed out of order, so the steps must come from "order" and not from
        // their place in the list. Sorted, they cost 100, 500 and 900.
        const struct {
            const char *Id, *Brings;
            int Order, Cost;
        } PRIZES[] = {{"c", "Token", 3, 900}, {"a", "Box", 1, 100}, {"b", "Token", 2, 500}};

        for (const auto& prize : PRIZES) {
            const std::string key = "prizeData." + std::string(prize.Id) + ".";
            Set("7", key + "order", prize.Order), Set("7", key + "cost", prize.Cost),
                Set("7", key + "instanceType", ">!/objects." + std::string(prize.Brings));
        }
        // The event starts at 10 seconds, stops running at 100 and disappears at 200, as the test
        // of its phases shows.
        EXPECT_EQ(Tell("v,7,et,10,0,100,200,0,0"), "taken");
        EXPECT_EQ(Tell("v,7,lpe,c;a;b"), "taken");
        Event = Base->FindObj<DestroyCargoEventController>("7");
        TakeOrders();
    }

    // Joins the ids of the prizes that can be claimed now, so an empty text means none.
    std::string Claimable() const {
        std::string ids;
        for (const auto& prize : Event->Prizes())
            if (Event->CanClaim(prize.Id)) ids += prize.Id;
        return ids;
    }

    Ref<DestroyCargoEventController> Event;
};

TEST_F(PointsEventTest, PrizesBecomeClaimableOneAfterAnother) {
    // The rows build on each other and must stay in this order. With 600 points, a and b are paid
    // for, but "least" demands 10 points of the player's own, and b has to wait until a is
    // claimed. Next looks at points alone: 900 - 600 = 300 are missing for c, whatever has been
    // claimed.
    const struct {
        const char* Name;
        std::function<void()> Happens;
        const char *Claimable, *Next;
    } ROWS[] = {
        {"the player has no points", [] {}, "", "100"},
        {"one point is missing", [&] { Set("7", "points", 99); }, "", "1"},
        {"there are points for two prizes, but none from the player",
            [&] { Set("7", "least", 10), Set("7", "points", 600); }, "", "300"},
        {"the player has brought points, too", [&] { Set("7", "own", 10); }, "a", "300"},
        {"the first prize is claimed", [&] { Set("7", "prizes.a.claimed", 1); }, "b", "300"},
        {"both prizes are claimed", [&] { Set("7", "prizes.b.claimed", 1); }, "", "300"},
    };

    for (const auto& row : ROWS) {
        row.Happens();
        EXPECT_EQ(Claimable(), row.Claimable) << row.Name;
        EXPECT_EQ(Shown("[instances.base.7.next.missing]"), row.Next) << row.Name;
    }
    Event->ClaimEventPrize("b");
    EXPECT_EQ(TakeOrders(), "") << "a prize must not be claimed twice";
}

TEST_F(PointsEventTest, ShowsTheServersRemarksOnPrizes) {
    Context::Root().SetItem("themes.evt.prizeSubheadings.RARE.name", "One of three");
    Context::Root().SetItem("themes.evt.prizeGroupDescriptions.FIRST.description", "For everybody");
    Set("7", "prizeData.b.subHeading", "RARE");
    // The descriptions belong to steps: 1 is that of prize a and 2 that of b. Prize b also has a
    // subheading of its own, which takes precedence.
    Set("7", "groupDesc.1.str", "FIRST"), Set("7", "groupDesc.2.str", "FIRST");
    Tell("v,7,lpe,c;a;b");
    const char* remarks = "[instances.base.7.prizes.a.remark], [instances.base.7.prizes.b.remark]";
    EXPECT_EQ(Shown(remarks), "For everybody, One of three");
}

TEST_F(PointsEventTest, ShowsItsPointsWithTheIconOfItsCurrency) {
    // Without a currency, the event falls back to the star. With one, folder and icon are joined
    // by a slash.
    EXPECT_EQ(Event->PictureOfPoints(), "icon.star");
    const Ref<Context> medals = Context::Root().Get("themes.evt.currencies.MEDALS");
    medals->SetItem("pointsIcon", "icon.png"), medals->SetItem("pointsIconRootPath", "item/medal");
    Set("7", "currency", "MEDALS");
    EXPECT_EQ(Event->PictureOfPoints(), "item/medal/icon.png");
    EXPECT_EQ(Shown("[instances.base.7.shown.iconFolder], [instances.base.7.shown.icon]"), "item/medal, icon.png");
}

TEST_F(PointsEventTest, ACompleteBlueprintStaysCompleteWhenPrizesAreSentAgain) {
    Define("Plan", {{"tag", "Blueprint"}, {"pieces", 3}});
    // Three pieces per claim are as many as the plan needs, so the prize counts as a whole
    // blueprint. With 2 of 3, further down, it must lose that category again.
    Set("7", "prizeData.b.instanceType", ">!/objects.Plan"), Set("7", "prizeData.b.numPerClaim", 3);
    Context::Root().SetItem("categories.BlueprintFull.id", "whole");
    // The second round sends the same line again, to data that the first round has already worked
    // on.
    for (const char* when : {"told", "told again"}) {
        Tell("v,7,lpe,c;a;b");
        EXPECT_EQ(Shown("[instances.base.7.prizeData.b.invCategoryData.id]"), "whole") << when;
    }
    Set("7", "prizeData.b.numPerClaim", 2);
    Tell("v,7,lpe,c;a;b");
    EXPECT_NE(Shown("[instances.base.7.prizeData.b.invCategoryData.id?]"), "whole");
}

TEST_F(PointsEventTest, AsksAboutUnclaimedPrizesBeforeExchangingPoints) {
    using Step = DestroyCargoEventController::Step;
    Set("7", "prizeData.d.order", 2), Set("7", "prizeData.d.cost", 500);
    Set("7", "prizeData.d.instanceType", ">!/objects.Token");
    Tell("v,7,lpe,c;a;b;d");  // b and d belong to the same step, and the player can only take one of them
    Set("7", "points", 600);
    // Prize a is paid for with 600 points and still doesn't count, because it is a box. Once it is
    // claimed, b and d come into reach, and they are tokens.
    EXPECT_FALSE(Event->HasUnclaimedPrizes()) << "a mystery box must not count, since it stays claimable";
    Set("7", "prizes.a.claimed", 1);
    EXPECT_TRUE(Event->HasUnclaimedPrizes());
    // ASK sends nothing while a prize is unclaimed. After b is claimed, d no longer matters as it
    // shares its step, and CONVERT_ANYWAY sends the exchange.
    Event->TryClaimResources(Step::ASK);
    EXPECT_EQ(TakeOrders(), "");
    Event->ClaimEventPrize("b");
    Set("7", "prizes.b.claimed", 1);
    Event->TryClaimResources(Step::CONVERT_ANYWAY);
    EXPECT_EQ(TakeOrders(), "c 7 cz,b,1\nc 7 cp,2\n");
    // The drop from 600 to 100 points shows that the exchange has happened.
    Set("7", "points", 100);
    EXPECT_EQ(TakeOrders(), "c 7 lp\n") << "the prizes must be requested again after the exchange";
}

TEST_F(PointsEventTest, StartsEndsAndDisappearsInTime) {
    // Prints started, running, closing and disposed as four words in a row. The waits add up to
    // 11, 101 and 201 seconds, each just past a limit of the schedule.
    const auto phases = [&] {
        return fmt::format("{}{}{}{}", Event->EventStarted(), Event->IsEventInRunningState(),
            Event->IsEventInClosingState(), Event->IsDisposed());
    };
    Set("7", "points", 600);
    EXPECT_EQ(phases(), "falsefalsefalsefalse");
    Wait(11);
    EXPECT_EQ(phases(), "truetruefalsefalse");
    Wait(90);
    EXPECT_EQ(phases(), "truefalsetruefalse");
    EXPECT_EQ(Claimable(), "a") << "prizes must be claimable until the shop closes";
    // With a and b claimed, c is next but lacks 300 points, which can't be earned after the
    // running time.
    for (const char* prize : {"a", "b"}) Set("7", "prizes." + std::string(prize) + ".claimed", 1);
    EXPECT_EQ(Shown("[instances.base.7.prizes.c.state]"), "locked")
        << "a prize that can't be reached any more must be locked";
    Wait(100);
    EXPECT_TRUE(Event->IsDisposed());
    EXPECT_FALSE(Base->FindObj("7"));
}

}  // namespace qd
