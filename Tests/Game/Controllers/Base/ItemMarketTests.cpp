#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Controllers/Base/Store/MarketOffer.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct ItemMarketTest : BaseTest {
    ItemMarketTest() {
        Define("ItemMarket", {{"tag", "ItemMarket"}});
        Define("Ore", {{"tag", "Resource"}, {"instance.cur", 100}, {"instance.max", 1000}});
        Define("Coins", {{"tag", "Coins"}, {"instance.cur", 5}});
        Define("Box", {{"tag", "MysteryBox"}, {"count", 0}, {"cur", 8}, {"max", 10}});
        Define("Bridge3", {{"tag", "Outpost"}, {"level", 3}});
        Define("Bridge4", {{"tag", "Outpost"}, {"level", 4}});
        Market = &Make<ItemMarketController>("29", "ItemMarket");
        Market->OnPurchaseCompleted.Add<&ItemMarketTest::Customer::OnBought>(Heard.Get());
        Tell("v,29,catl,scrap;time");
    }

    struct Customer : ZelObject {
        void OnBought(bool isBought, std::string_view key, std::string_view) {
            (Text += isBought ? "has " : "no ") += key;
        }
        std::string Text;
    };

    // The server's answer to "l": "plates:4 chips:0", keys with their prices in coins.
    void List(const std::string& category, std::string_view items) {
        int index = 0;
        for (const std::string_view item : Split(items, ' ')) {
            const std::string place = "cat." + category + ".itms." + std::to_string(index++);
            const size_t colon = item.find(':');
            Set("29", place + ".key", std::string(item.substr(0, colon)));
            Set("29", place + ".coins", std::stoi(std::string(item.substr(colon + 1))));
        }
        Tell("v,29,eil," + category + "," + std::to_string(index));
    }

    const Ref<Customer> Heard = New<Customer>();
    Ref<ItemMarketController> Market;
};

}  // namespace

// A question about a price is open while the market's list may change.
TEST_F(ItemMarketTest, BuysWhatWasAskedAboutForThatPriceAtMostOrNothing) {
    const struct {
        const char *What, *Category, *Then, *Orders, *Heard;
    } ROWS[] = {
        {"as it was", "scrap", "box:4 plates:2", "c 29 p,1,3\n", ""},
        {"it has another place", "scrap", "plates:2 box:4", "c 29 p,0,3\n", ""},
        {"it is cheaper", "scrap", "plates:1", "c 29 p,0,3\n", ""},
        {"it is dearer", "scrap", "plates:3", "", "no plates"},
        {"it is gone", "scrap", "box:4 chips:1", "", "no plates"},
        {"others are listed", "time", "plates:2", "c 29 l,scrap\n", ""},
    };
    for (const auto& row : ROWS) {
        Context::Root().ClearData("instances.base.29.cat");
        List(row.Category, row.Then);
        TakeOrders(), Heard->Text.clear();
        Market->RequestPurchase({"scrap", "plates", 3, 6});
        EXPECT_EQ(TakeOrders(), row.Orders) << row.What;
        EXPECT_EQ(Heard->Text, row.Heard) << row.What;
        Wait(11);  // without an answer it can be bought again
        Heard->Text.clear();
    }
}

TEST_F(ItemMarketTest, OrdersOnceHoweverOftenItIsAskedAndWaitsForNothingForEver) {
    List("scrap", "plates:2");
    TakeOrders();
    Market->RequestPurchase({"scrap", "plates", 1, 2});
    Market->RequestPurchase({"scrap", "plates", 1, 2});
    EXPECT_EQ(TakeOrders(), "c 29 p,0,1\n");
    Tell("v,29,pps,0,scrap,1");
    Wait(3);
    Heard->Text.clear();
    List("time", "hour:2");
    EXPECT_TRUE(Market->RequestPurchase({"scrap", "plates", 1, 2}));
    EXPECT_FALSE(Market->RequestPurchase({"scrap", "plates", 1, 2}));
    Wait(11);
    EXPECT_EQ(Heard->Text, "no plates") << "the list hasn't come";
    EXPECT_TRUE(Market->RequestPurchase({"scrap", "plates", 1, 2}));
}

TEST_F(ItemMarketTest, SaysWhyAThingCantBeHad) {
    Context::Root().SetItem("instances.base.Outpost.type", ">!/objects.Bridge3");
    const struct {
        const char *What, *Holds, *Costs, *Depends;
        int Left, Quantity;
        const char* Why;
    } ROWS[] = {
        {"nothing is in the way", "Box:1", "Ore:50", "Bridge3", 5, 2, ""},
        {"no limit", "Box:1", "Ore:50", "", -1, 2, ""},
        {"a greater bridge", "Box:1", "Ore:50", "Bridge4", 5, 1, "[/s.market_needs_bridge]"},
        {"sold out", "Box:1", "Ore:50", "", 0, 1, "[/s.market_sold_out]"},
        {"too dear", "Box:1", "Ore:51", "", 5, 2, "[/s.market_short]"},
        {"coins are to be had", "Box:1", "Coins:500", "", 5, 1, ""},
        {"no room", "Ore:901", "Ore:50", "", 5, 1, ""},
    };
    const std::string place = "instances.base.29.cat.scrap.itms.0";
    for (const auto& row : ROWS) {
        Context::Root().ClearData("instances.base.29.cat");
        Set("29", "cat.scrap.itms.0.available", row.Left);
        Set("29", "cat.scrap.itms.0.inv", std::string("static"));
        Tell(std::string("v,29,idp,cat.scrap.itms.0,") + row.Depends);
        Tell(std::string("v,29,ict,cat.scrap.itms.0,") + row.Holds);
        Tell(std::string("v,29,iac,cat.scrap.itms.0,") + row.Costs);
        EXPECT_EQ(WhyNotBuy(*Context::Root().Exists(place), row.Quantity), row.Why) << row.What;
    }
}

}  // namespace qd
