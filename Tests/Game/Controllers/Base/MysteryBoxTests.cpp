/*
 * Feeds mystery boxes and a time token with server lines and checks what they show, which orders
 * they send and when they end. Contents arrive through Tell, numbers through Set or the global
 * context, and results are read back with Shown, TakeOrders or IsDisposed. The tests share one box
 * id and global stocks, so loops dispose of a box before they make the next one. Requests for
 * unknown contents also depend on time, which moves forward through Wait.
 */
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Base/TimeTokenController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Utils/Loot/MysteryBoxUtils.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {

// Ore and Part keep their stocks in the instances 4 and 5, to which their definitions link, while
// Gun and Plan count in their own "cur". Tests that change a stock must write to the matching
// place. The type "Nothing", which some rows name, is left undefined on purpose.
struct MysteryBoxTest : BaseTest {
    MysteryBoxTest() {
        Define("Box", {{"tag", "MysteryBox"}, {"max", 10}});
        Define("Ore", {{"tag", "Resource"}, {"instance", ">!/instances.base.4"}});
        Define("Part", {{"tag", "Consumable"}, {"softCap", 5}, {"consumableInstance", ">!/instances.base.5"}});
        Define("Plan", {{"tag", "Blueprint"}, {"pieces", 5}, {"max", 1}});
        Define("Gun", {{"tag", "Weapon"}, {"cur", 0}, {"max", 2}});
        Context::Root().SetItem("instances.base.5.count", 0);
    }

    // The id is the same for each box, so a test that needs a second box must dispose of the first
    // one before.
    MysteryBoxController& MakeBox(int count) {
        auto& box = Make<MysteryBoxController>("7", "Box");
        Set("7", "count", count);
        return box;
    }
};

TEST_F(MysteryBoxTest, ShowsItsContentsUntilThePlayerTakesThem) {
    // Entries of an undefined type, empty entries and entries without a numeric quantity are
    // skipped, and the rest keeps its order. In "Part:3;;Gun:2;Gun:many" two entries remain. If
    // none remains, the box ends. The 9 in "Part:3:9" doesn't change the shown quantity.
    const struct {
        const char* Items;
        const char* Shown;
    } ROWS[] = {
        {"Part:3:9;Gun:2", "2: Part 3, Gun 2"},
        {"Nothing:1;Gun:1", "1: Gun 1"},
        {"Nothing:1", "gone"},
        {"Part:3;;Gun:2;Gun:many", "2: Part 3, Gun 2"},
        {"Part:many", "gone"},
        {"", "gone"},
    };

    for (const auto& [items, shown] : ROWS) {
        // The Ref lets the test still ask for IsDisposed after the message, which ends the box in
        // half of the rows.
        const Ref<MysteryBoxController> box = &MakeBox(2);
        Tell(std::string("v,7,mo,") + items);
        std::string text = "gone";
        if (!box->IsDisposed()) {
            text = Shown("[instances.base.7.numItems]:");
            // Joins type and quantity of each item, so that the first row becomes "2:", then "
            // Part 3", then ", Gun 2".
            for (int i = 0; i < box->NumItems(); ++i)
                text += (i ? ", " : " ")
                    + Shown(fmt::format(
                        "[instances.base.7.contents.{0}.type.type] [instances.base.7.contents.{0}.quantity]", i));
        }
        EXPECT_EQ(text, shown) << items;
        if (!box->IsDisposed()) box->Dispose();
    }
}

TEST_F(MysteryBoxTest, KnowsWhetherItsContentsFitIntoTheStorage) {
    // `Room` has three numbers: 1 if there is room for everything, how many boxes fit, and the shown amount of ore.
    const struct {
        // Ore never blocks a claim here: 900 + 500 is more than 1000, yet the first row has room.
        // Parts at their soft cap of 5 make CanClaimAllItems false, but the box still counts as
        // claimable. A hard limit also brings the count to 0, as with 1 + 2 guns where 2 are
        // allowed. Three pieces of a plan fit until its one blueprint is complete.
        const char* Items;
        int Ore, Parts, Guns;
        const char* Room;
        int Plans = 0;  // complete blueprints, which have used up their pieces
    } ROWS[] = {
        {"Ore:500;Part:1", 900, 0, 0, "1 1 500"},
        {"Ore:500;Part:1", 1000, 4, 0, "1 1 500"},
        {"Ore:500;Part:1;Gun:1", 0, 5, 1, "0 1 500"},
        {"Ore:1;Gun:2", 0, 0, 1, "0 0 1"},
        {"Ore:1;Plan:3", 0, 0, 0, "1 1 1"},
        {"Ore:1;Plan:3", 0, 0, 0, "0 0 1", 1},
    };

    for (const auto& row : ROWS) {
        // The global context outlives a row, so each row writes all of the stocks, including those
        // that are 0.
        Context::Root().SetItem("instances.base.4.cur", row.Ore);
        Context::Root().SetItem("instances.base.4.max", 1000);
        Context::Root().SetItem("instances.base.5.count", row.Parts);
        Context::Root().SetItem("objects.Gun.cur", row.Guns);
        Context::Root().SetItem("objects.Plan.cur", row.Plans);
        auto& box = MakeBox(1);
        Tell(std::string("v,7,mo,") + row.Items);
        box.UpdateItemQuantities();
        EXPECT_EQ(fmt::format("{} {} {}", box.CanClaimAllItems() ? 1 : 0, box.GetClaimableItemCount(),
                      Shown("[instances.base.7.contents.0.quantity]")),
            row.Room)
            << row.Items;
        box.Dispose();
    }
}

TEST_F(MysteryBoxTest, IsClaimedOnceAndDisappearsWithTheLastBox) {
    const Ref<MysteryBoxController> box = &MakeBox(3);
    // One controller stands for the whole pile. The HUD number follows the count from 3 to 2, so
    // it counts boxes and not kinds of boxes.
    Set("7", "count", 2);
    EXPECT_EQ(Shown("[hud.numInventoryItems] [objects.Box.count]"), "2 2");
    // Empties the list of orders, so that the next check sees nothing but what the claim sends.
    TakeOrders();
    box->RequestClaim();
    EXPECT_EQ(TakeOrders(), "") << "a closed box must not be claimed";
    // Opening sends "c 7 o". Once the contents have come, claiming sends "c 7 cla" and drops them,
    // so the next box of the pile has to be opened anew.
    box->RequestOpen();
    Tell("v,7,mo,Gun:1");
    box->RequestClaim();
    EXPECT_EQ(TakeOrders(), "c 7 o\nc 7 cla\n");
    EXPECT_FALSE(box->HaveBoxData());
    Set("7", "count", 0);
    EXPECT_TRUE(box->IsDisposed());
    EXPECT_EQ(Shown("[hud.numInventoryItems]"), "0");
}

// At the beginning of a session, the server reports every box that the player has ever received. There must only be
// notices for boxes that still exist.
TEST_F(MysteryBoxTest, HasNoNoticesForBoxesThatAreGone) {
    const auto queue = New<HUDNotificationManager>();
    MysteryBoxController& box = MakeBox(2);
    std::vector<Ref<HUDNotificationItem>> notices;
    // Three notices from the history meet a count of 2, so the oldest one is surplus and goes. The
    // fourth is reported as new and must not push out another one, although there are then three
    // notices for two boxes.
    for (const bool isHistory : {true, true, true, false}) {
        notices.push_back(queue->AddNotification({.NoteType = "Box", .AutoDismiss = false, .CanDuplicate = true}));
        box.AddNotification(*notices.back(), isHistory);
    }
    EXPECT_FALSE(notices[0]->IsQueued());
    EXPECT_TRUE(notices[1]->IsQueued() && notices[2]->IsQueued());
    EXPECT_TRUE(notices[3]->IsQueued())
        << "the notice of a box that has just arrived must stay, though the box isn't counted yet";
    queue->Dispose();
}

TEST_F(MysteryBoxTest, NoticesEachOpeningAlsoIfAsManyItemsAppear) {
    const Ref<MysteryBoxController> box = &MakeBox(3);
    // Each round brings one gun, so numItems has the same value after each opening. The pending
    // order watches that number and must be accepted in the second and third round too, which
    // needs the claim in between.
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(PendingOrder::Send("[/instances.base.7.numItems]", [&] { box->RequestOpen(); })) << i;
        Tell("v,7,mo,Gun:1");
        Tell("v,-1,gettut,1");
        box->RequestClaim();
        Tell("v,-1,gettut,1");
    }
}

// The client must ask for the contents of boxes that the definitions don't describe: one after another, and only once.
TEST_F(MysteryBoxTest, RequestsUnknownContentsOnceAndOneByOne) {
    // Reads the contents at the moment of the call, so the text is right only if they are stored
    // before the listeners are told. Place 2 holds Ore in the answers below, which sets it apart
    // from the guns around it.
    struct Diary : ZelObject {
        void OnKnown(std::string_view type) {
            Text.append(type) += Shown(" [objects." + std::string(type) + ".contents.2.type], ");
        }

        std::string Text;
    };

    // Unlike "Box", for which nothing is requested below, these types carry adminPanelBox.
    for (const char* box : {"New1", "New2", "New3"}) Define(box, {{"tag", "MysteryBox"}, {"adminPanelBox", 1}});
    const auto heard = New<Diary>();
    const auto ask = [&](const char* type) {
        Base->Requests().RequestMysteryBoxStaticContentUpdate(
            type, CallWith<std::string_view>::Make<&Diary::OnKnown>(heard.Get()));
    };
    const auto item = [](std::string type) { return MysteryBoxItemData{type, "objects." + type, 1, 1, 0}; };
    const auto answer = [&](const char* type) {
        MysteryBoxUtils::OnMysteryBoxInfo.Raise({.Name = type,
            .TopItem = "Gun",
            .AlwaysItems = {item("Gun"), item("Ore")},
            .RandomItems = {item("Part"), item("Gun")}});
    };
    TakeOrders();
    for (const char* type : {"Box", "Gun", "Nothing"}) ask(type);
    EXPECT_EQ(TakeOrders(), "") << "known contents and unknown types must not be requested";
    // New1 is asked for twice but requested once, and its answer reaches both callers. New2 and
    // New3 wait for their turn.
    for (const char* type : {"New1", "New2", "New1", "New3"}) ask(type);
    EXPECT_EQ(TakeOrders(), "my New1\n");
    answer("New1");
    EXPECT_EQ(heard->Text, "New1 Ore, New1 Ore, ");
    EXPECT_EQ(TakeOrders(), "");
    // The answer alone doesn't send the next request. It follows after a pause, which is over
    // after 1.1 seconds.
    Wait(1.1);
    EXPECT_EQ(TakeOrders(), "my New2\n");
    // A request without an answer must not block the queue. After eleven seconds New3 gets its
    // turn, and the listener for New2 is never called.
    for (int i = 0; i < 11; ++i) Wait(1);  // no answer comes in this time
    EXPECT_EQ(TakeOrders(), "my New3\n");
    answer("New3");
    EXPECT_EQ(heard->Text, "New1 Ore, New1 Ore, New3 Ore, ");
    Wait(1.1);
    ask("New1");
    EXPECT_EQ(TakeOrders(), "") << "contents that have arrived must not be requested again";
}

TEST_F(BaseTest, ATimeTokenExpires) {
    Define("Hour", {{"tag", "TimeToken"}});
    const Ref<TimeTokenController> token = &Make<TimeTokenController>("9", "Hour");

    // The rows build on each other. 60 seconds minus 10 leave 50. The 0 in the second line doesn't
    // reset the timer, so another 10 seconds leave 40. The third line sets it to 600, of which 590
    // remain.
    const struct {
        const char* Line;
        const char* Left;
    } ROWS[] = {{"v,9,ttt,a,b,60", "50"}, {"v,9,ttt,a,b,0", "40"}, {"v,9,ttt,a,b,600", "590"}};

    for (const auto& [line, left] : ROWS) {
        EXPECT_EQ(Tell(line), "taken");
        Wait(10);
        EXPECT_EQ(Shown("[instances.base.9.timer.rem]"), left) << line;
    }
    EXPECT_EQ(Tell("v,9,d"), "taken");
    EXPECT_TRUE(token->IsDisposed());
}

}  // namespace qd
