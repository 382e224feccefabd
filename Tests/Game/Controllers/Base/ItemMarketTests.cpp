/*
 * Plays server lines into a market controller and compares the orders it sends, the events it
 * raises and the texts it shows with tables of expected results. List() writes offers to the node
 * "cat.<category>.itms.<index>", Want() takes a price quote from such a node, and
 * RequestPurchase() first asks the server for a new list. The purchase goes out once that list is
 * complete, with the place that the thing has by then. Further tests compare the reasons, limits
 * and pictures that are worked out from the same nodes.
 */
#include "Game/Controllers/Base/Events/ClaimLimits.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Controllers/Base/Store/MarketOffer.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

// The amounts matter to the tables below: the player has 100 ore, with room for 1000, and 5 coins.
struct ItemMarketTest : BaseTest {
    ItemMarketTest() {
        Define("ItemMarket", {{"tag", "ItemMarket"}});
        Define("Ore", {{"tag", "Resource"}, {"instance.cur", 100}, {"instance.max", 1000}});
        Define("Coins", {{"tag", "Coins"}, {"instance.cur", 5}});
        Define("Box", {{"tag", "MysteryBox"}, {"count", 0}, {"cur", 8}, {"max", 10}});
        Define("Bridge3", {{"tag", "Outpost"}, {"level", 3}});
        Define("Bridge4", {{"tag", "Outpost"}, {"level", 4}});
        Market = &Make<ItemMarketController>("29", "ItemMarket");
        // Heard is declared further down but exists already, since members are initialised before
        // the constructor's body runs. Market is null until the line above.
        Market->OnPurchaseCompleted.Add<&ItemMarketTest::Customer::OnBought>(Heard.Get());
        Tell("v,29,catl,scrap;time");
    }

    struct Customer : ZelObject {
        // Adds to the text instead of replacing it, so a result that is reported twice shows up in
        // the comparison. Tests clear the text before they listen for the next result.
        void OnBought(bool isBought, std::string_view place, std::string_view) {
            (Text += isBought ? "has " : "no ") += place;
        }
        std::string Text;
    };

    // Sends the list of things for sale, such as "plates=Box:1=Coins:2;Ore:50". A thing has a name, its contents and
    // its price.
    void List(const std::string& category, std::string_view items) {
        // Without this, a shorter list would leave offers of the longer one before it: after two
        // things, "itms.1" would still exist. It removes the other categories, too.
        Context::Root().ClearData("instances.base.29.cat");
        int index = 0;
        for (const std::string_view item : Split(items, ' ')) {
            // The place comes from the order in the list. In "box=... plates=..." the plates are
            // "itms.1", and without the box they become "itms.0".
            const std::string place = "cat." + category + ".itms." + std::to_string(index++);
            const std::vector<std::string_view> parts = Split(item, '=');
            Set("29", place + ".key", std::string(parts[0]));
            Tell("v,29,ict," + place + "," + std::string(parts[1]));
            Tell("v,29,iac," + place + "," + std::string(parts[2]));
        }
        // Must come last, as it closes the list with the number of its things.
        Tell("v,29,eil," + category + "," + std::to_string(index));
    }
    // Returns an order at the price that the player sees now.
    ItemMarketController::WantedOffer Want(const std::string& place, int quantity = 1) {
        // Gives null if the place is empty. The order then gets an empty quote. The category is
        // fixed, so the place must be in "scrap".
        const Context* offer = Market->Node().Exists(place);
        return {"scrap", offer ? QuoteOf(*offer) : PriceQuote(), quantity, "Plates"};
    }

    const Ref<Customer> Heard = New<Customer>();
    Ref<ItemMarketController> Market;
};

}  // namespace

// The list of the market changes while the player is asked to confirm a price. The order must buy that thing for at
// most that price, or nothing.
TEST_F(ItemMarketTest, BuysOnlyTheConfirmedItemAndNeverForMore) {
    // Then is the list that arrives after the player has ordered three plates from "itms.1".
    // Orders is what must be sent after it, so "p,0,3" means three pieces of the first thing.
    // Heard names the place that the player ordered from, even if the list has changed.
    const struct {
        const char *What, *Then, *Orders, *Heard;
    } ROWS[] = {
        {"nothing has changed", "box=Box:1=Ore:9 plates=Box:1=Coins:2;Ore:50", "c 29 p,1,3\n", ""},
        {"the item has another place in the list", "plates=Box:1=Coins:2;Ore:50 box=Box:1=Ore:9", "c 29 p,0,3\n", ""},
        {"the item is cheaper", "plates=Box:1=Ore:49", "c 29 p,0,3\n", ""},
        {"the item costs more coins", "plates=Box:1=Coins:3;Ore:50", "", "no cat.scrap.itms.1"},
        {"the item costs more ore", "plates=Box:1=Coins:2;Ore:51", "", "no cat.scrap.itms.1"},
        {"the item costs another resource, too", "plates=Box:1=Coins:2;Ore:50;Box:1", "", "no cat.scrap.itms.1"},
        {"another item has its name", "plates=Ore:1=Coins:2;Ore:50", "", "no cat.scrap.itms.1"},
        {"the offer contains fewer items", "plates=Box:0=Coins:2;Ore:50", "", "no cat.scrap.itms.1"},
        {"the offer is gone", "box=Box:1=Ore:9", "", "no cat.scrap.itms.1"},
    };
    for (const auto& row : ROWS) {
        List("scrap", "box=Box:1=Ore:9 plates=Box:1=Coins:2;Ore:50");
        EXPECT_TRUE(Market->RequestPurchase(Want("cat.scrap.itms.1", 3))) << row.What;
        // The order alone must send no purchase, just the request for a new list.
        EXPECT_EQ(TakeOrders(), "c 29 l,scrap\n") << row.What;
        Heard->Text.clear();
        // A list of another category must not start the purchase, even though it offers the same
        // thing at the same price.
        List("time", "plates=Box:1=Coins:2;Ore:50");
        List("scrap", row.Then);
        EXPECT_EQ(TakeOrders(), row.Orders) << row.What;
        EXPECT_EQ(Heard->Text, row.Heard) << row.What;
        // The order ends without an answer after this time. Then another purchase is possible.
        for (int i = 0; i < 11; ++i) Wait(1);
        // Waiting isn't enough to end an order: the next test shows that the failure is reported
        // when another server line arrives after that time.
        Tell("v,-1,gettut,1");
    }
}

TEST_F(ItemMarketTest, SendsOnePurchaseAtATimeAndGivesUpWithoutAnswer) {
    const std::string_view list = "plates=Box:1=Coins:2";
    List("scrap", list);
    const ItemMarketController::WantedOffer wanted = Want("cat.scrap.itms.0");
    TakeOrders();
    // The second, equal order must be refused while the first is pending.
    for (const bool isFirst : {true, false}) EXPECT_EQ(Market->RequestPurchase(wanted), isFirst);
    // The offer's own node carries the mark before the server has answered.
    EXPECT_EQ(Shown("[instances.base.29.cat.scrap.itms.0.pendingPurchase]"), "1");
    List("scrap", list);
    // A second list must not send the purchase again, so "p,0,1" appears once below.
    List("scrap", list);
    EXPECT_EQ(TakeOrders(), "c 29 l,scrap\nc 29 p,0,1\n");
    // The answer names the place by its index and category, from which the event's
    // "cat.scrap.itms.0" is built.
    Tell("v,29,pps,0,scrap,1");
    EXPECT_EQ(Heard->Text, "has cat.scrap.itms.0");
    EXPECT_TRUE(Market->RequestPurchase(wanted)) << "the next purchase must be possible at once";
    Heard->Text.clear();
    for (int i = 0; i < 11; ++i) Wait(1);
    EXPECT_EQ(Heard->Text, "") << "a purchase must not fail while its answer may still come";
    Tell("v,-1,gettut,1");
    EXPECT_EQ(Heard->Text, "no cat.scrap.itms.0") << "a purchase must fail if the list that it waits for never comes";
    List("scrap", list);
    // This request belongs to the order that has just failed. A line with "p,0,1" after it would
    // mean that the late list had revived the order.
    EXPECT_EQ(TakeOrders(), "c 29 l,scrap\n") << "a list that comes too late must not start the purchase";
    EXPECT_TRUE(Market->RequestPurchase(wanted));
}

// The player buys something before the first list has arrived completely, and the next list differs.
TEST_F(ItemMarketTest, PurchasesWaitForTheLatestList) {
    List("scrap", "plates=Box:1=Coins:2");
    const ItemMarketController::WantedOffer wanted = Want("cat.scrap.itms.0");
    // Puts one list request on its way before the order sends its own, so two lists will arrive.
    Market->RequestInventoryContents("scrap");
    EXPECT_TRUE(Market->RequestPurchase(wanted));
    EXPECT_EQ(TakeOrders(), "c 29 l,scrap\nc 29 l,scrap\n");
    List("scrap", "plates=Box:1=Coins:2");
    // The first list answers the older request, so the purchase must go on waiting. Sent now, it
    // would name place 0, where the second list has the box. The plates are at place 1 by then.
    EXPECT_EQ(TakeOrders(), "");
    List("scrap", "box=Box:1=Ore:9 plates=Box:1=Coins:2");
    EXPECT_EQ(TakeOrders(), "c 29 p,1,1\n");
}

TEST_F(ItemMarketTest, ExplainsWhyAnItemCannotBeBought) {
    // The player's own bridge has level 3, so "Bridge3" is fulfilled below and "Bridge4" isn't.
    Context::Root().SetItem("instances.base.Outpost.type", ">!/objects.Bridge3");
    // Left is the remaining stock, where -1 means no limit. Two pieces at 51 ore cost 102, and
    // with 100 ore the player is 2 short. Missing coins give no reason, as they can be bought. Nor
    // does a full storage, although 100 + 901 ore exceeds the 1000 that fit.
    const struct {
        const char *What, *Holds, *Costs, *Depends;
        int Left, Quantity;
        const char* Why;
    } ROWS[] = {
        {"the item can be bought", "Box:1", "Ore:50", "Bridge3", 5, 2, ""},
        {"no limit", "Box:1", "Ore:50", "", -1, 2, ""},
        {"a larger bridge is needed", "Box:1", "Ore:50", "Bridge4", 5, 1, "[/s.market_needs_bridge]"},
        {"a larger bridge is needed, and other things", "Box:1", "Ore:50", "Box;Bridge4", 5, 1,
            "[/s.market_needs_bridge]"},
        {"the item is sold out", "Box:1", "Ore:50", "", 0, 1, "[/s.market_sold_out]"},
        {"the player has too little ore", "Box:1", "Ore:51", "", 5, 2, "[/s.market_short] 2 [/objects.Ore.name:X]"},
        {"the player has too few coins, but can buy some", "Box:1", "Coins:500", "", 5, 1, ""},
        {"the storage has no room", "Ore:901", "Ore:50", "", 5, 1, ""},
    };
    const std::string place = "instances.base.29.cat.scrap.itms.0";
    for (const auto& row : ROWS) {
        // Removes what the row before has left, such as its needed bridge.
        Context::Root().ClearData("instances.base.29.cat");
        Set("29", "cat.scrap.itms.0.available", row.Left);
        Set("29", "cat.scrap.itms.0.inv", std::string("static"));
        Tell(std::string("v,29,idp,cat.scrap.itms.0,") + row.Depends);
        Tell(std::string("v,29,ict,cat.scrap.itms.0,") + row.Holds);
        Tell(std::string("v,29,iac,cat.scrap.itms.0,") + row.Costs);
        EXPECT_EQ(WhyNotBuy(*Context::Root().Exists(place), row.Quantity), row.Why) << row.What;
    }
}

// A limit for how many plates the player can own must count for the market, prizes, the workshop and boxes alike.
TEST_F(ItemMarketTest, AnItemsLimitIsTheSameForAllSources) {
    constexpr int ANY = std::numeric_limits<int>::max(), WANTED = 3;
    // A cap of 0 means no limit. Room is the smaller of SoftCap - Held and LifeTimeCap - Had: in
    // the last row 6 - 5 = 1 and 9 - 7 = 2 give 1. Lost follows another rule: while the soft cap
    // leaves any room, all wanted plates are given up to the limit for all time. So the last row
    // gives 2 of 3 and loses 1, and the third row loses none with room for 2.
    const struct {
        const char* What;
        int SoftCap, LifeTimeCap, Held, Had, Room, Lost;
    } ROWS[] = {
        {"there is no limit", 0, 0, 3, 3, ANY, 0},
        {"there is room for more than the player wants", 9, 0, 3, 3, 6, 0},
        {"there is room for fewer, but all are given", 5, 0, 3, 3, 2, 0},
        {"there is no room", 5, 0, 5, 5, 0, 3},
        {"the limit for all time leaves some", 99, 9, 5, 5, 4, 0},
        {"the limit for all time leaves one", 99, 9, 0, 8, 1, 2},
        {"the limit for all time is reached", 99, 9, 0, 9, 0, 3},
        {"there is room for one, but the limit for all time leaves more", 6, 9, 5, 7, 1, 1},
    };
    for (const auto& row : ROWS) {
        Define("Plate",
            {{"tag", "Consumable"}, {"softCap", row.SoftCap}, {"lifeTimeCap", row.LifeTimeCap},
                {"consumableInstance.count", row.Held}, {"consumableInstance.displayCount", row.Held},
                {"consumableInstance.lifeTimeCount", row.Had}});
        const Context& plate = *Context::Root().Exists("objects.Plate");
        EXPECT_EQ(ClaimLimits::ClaimsThatFit(plate, 1), row.Room) << row.What;

        Define("Recipe", {{"tag", "Recipe"}, {"productType", ">!/objects.Plate"}});
        // Recipes, boxes and the market answer just yes or no here, so they are compared with
        // whether there is any room.
        EXPECT_EQ(RecipeCheck(*Context::Root().Exists("objects.Recipe")).HasRoom, row.Room > 0) << row.What;

        auto& box = Make<MysteryBoxController>("7", "Box");
        Tell("v,7,mo,Plate:3");
        EXPECT_EQ(box.CanClaimAllItems(), row.Room > 0) << row.What;
        // The next row makes its box with the same id.
        box.Dispose();

        List("scrap", "plates=Plate:3=Ore:50");
        const auto check = Market->CheckCanPurchase(*Market->Node().Exists("cat.scrap.itms.0"), 1);
        EXPECT_EQ(check.IsAnythingClaimable, row.Room > 0) << row.What;
        // No entry means that nothing is lost. Otherwise the loss is the wanted 3 minus what the
        // player will get.
        EXPECT_EQ(check.AtMaxErrors.empty() ? 0 : WANTED - check.AtMaxErrors[0].WillGet, row.Lost) << row.What;
    }
}

TEST_F(ItemMarketTest, ShowsAShipWithTheSkinThatItIsSoldWith) {
    Define("Ship", {{"tag", "Hull"}, {"rootPath", "ship"}, {"iconSprite", "ship_icon"}, {"skins.Red.skin", "red"}});
    Define("Red", {{"tag", "Component"}, {"category", "skin"}});
    // Without a skin the ship is shown by its root path, with an empty sprite. With one, the root
    // path is empty, hence the leading space, and the sprite joins "ship_icon" and "red" to
    // "ship_red_icon". Both rows write to the same offer, so the second also checks that the old
    // root path is removed.
    const struct {
        const char *Holds, *Picture;
    } ROWS[] = {{"Ship:1:LB:Gun", "ship ui_common_emptysprite"}, {"Ship:1:LB:Gun:SK:Red", " ship_red_icon"}};
    for (const auto& row : ROWS) {
        Tell(std::string("v,29,ict,cat.scrap.itms.0,") + row.Holds);
        Context& offer = *Market->Node().Exists("cat.scrap.itms.0");
        WriteLook(offer);
        EXPECT_EQ(offer.Process("[rootPath] [sprite]"), row.Picture) << row.Holds;
    }
}

}  // namespace qd
