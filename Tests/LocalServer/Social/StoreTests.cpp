#include "LocalServer/Store/Shop.h"
#include "Tests/LocalServer/Social/SocialTest.h"
#include <fmt/format.h>

namespace qd {
namespace {

class StoreTests : public SocialTest {
protected:
    // Gives an order to an object of the base.
    void Order(server::Player& player, std::string_view type, std::string_view order) {
        Network::Run([&] {
            const server::BaseObject* object = player.Base.Find(type);
            ASSERT_TRUE(object) << type;
            EXPECT_TRUE(GetCommunity().HandleOrder(player, fmt::format("c {} {}", object->Id, order))) << order;
            // stored at once, since the server soon cancels raids on a base without guns
            mNextRaid = player.Base.NextRaid;
        });
    }
    template <class Work> void Change(server::Player& player, Work&& work) {
        Network::Run([&] {
            server::BaseChange base(player.Base, mServer->GetDefinitions());
            work(base);
        });
    }
    void GiveCoins(server::Player& player, int count) {
        Change(player, [&](server::BaseChange& base) { base.Set(*base.Base.Find("Coins"), "cur", count); });
    }
    int Coins(server::Player& player) {
        int count = 0;
        Change(player, [&](server::BaseChange& base) { count = base.Available("Coins"); });
        return count;
    }
    int Tokens(server::Player& player) {
        int count = 0;
        Change(player, [&](server::BaseChange& base) { count = base.AmountOf("TimeTokenUpgrade"); });
        return count;
    }

    int64_t mNextRaid = 0;
};

}  // namespace

TEST_F(StoreTests, SellsALimitedAmountAWeekForThePrice) {
    Start();
    server::Player& ada = Come("Ada");
    Change(ada, [](server::BaseChange& base) { base.Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_02"; });
    const int has = Tokens(ada);
    const struct {
        const char *What, *Order;
        int Coins, Bought, Left;  // coins before the order, bought protection, and coins after it
    } ROWS[] = {
        {"nothing is listed", "p,0,1", 40, 0, 40},
        {"the list", "l,time", 40, 0, 40},
        {"one", "p,0,1", 40, 1, 10},
        {"too dear", "p,0,4", 119, 0, 119},
        {"several", "p,0,3", 119, 3, 29},
        {"fewer than one", "p,0,-3", 40, 0, 40},
        {"more than a number holds", "p,0,2000000000", 40, 0, 40},
        {"a place that isn't there", "p,99,1", 40, 0, 40},
        {"more than are left", "p,0,17", 900, 0, 900},
        {"all that are left", "p,0,16", 900, 16, 420},
        {"one more", "p,0,1", 420, 0, 420},
        {"of a greater bridge", "p,3,1", 420, 0, 420},
    };
    int bought = 0;
    for (const auto& row : ROWS) {
        GiveCoins(ada, row.Coins);
        Order(ada, "ItemMarket", row.Order);
        bought += row.Bought;
        EXPECT_EQ(Tokens(ada) - has, bought) << row.What;
        EXPECT_EQ(Coins(ada), row.Left) << row.What;
    }
    mClock.Advance(7 * 24 * 3600);
    Order(ada, "ItemMarket", "p,0,1");
    EXPECT_EQ(Coins(ada), 420) << "the list is last week's";
    Order(ada, "ItemMarket", "l,time");
    Order(ada, "ItemMarket", "p,0,1");
    EXPECT_EQ(Coins(ada), 390) << "the next week";
}

TEST_F(StoreTests, SellsProtectionOnlyIfRaidsComeAndNoWarIsOn) {
    Start();
    server::Player& ada = Come("Ada");
    const auto buy = [&](int64_t nextRaid) {
        GiveCoins(ada, 10);
        Network::Run([&] {  // together, since the server would cancel the raid in between: the base has no guns
            ada.Base.NextRaid = nextRaid;
            Order(ada, "Store", "p,6");
        });
        return 10 - Coins(ada);
    };
    const int64_t now = Clock::UnixMilliseconds();
    EXPECT_EQ(buy(0), 0) << "there are no raids yet";
    EXPECT_EQ(buy(now + 1000), 8);
    EXPECT_EQ(mNextRaid, now + 8 * server::Calendar::HOUR);
    EXPECT_EQ(buy(mNextRaid), 0) << "they are quiet already";
    Network::Run([&] { GetCommunity().Get<server::Shop>().EndRaidPause(ada); });
    EXPECT_LT(ada.Base.NextRaid, now + server::Calendar::HOUR) << "who attacks a captain is attacked again";
    Network::Run([&] { GetCommunity().GetCalendar().Force("war", now, 30); });
    EXPECT_EQ(buy(now + 1000), 0) << "a war";
}

// To fit better guns, the player removes those of two buildings, so that the base has no guns for a moment. The
// protection that the player has bought must stay.
TEST_F(StoreTests, ProtectionLastsThoughTheGunsAreReplaced) {
    Start();
    server::Player& ada = Come("Ada");
    const auto arm = [&](int guns) {
        Network::Run([&] {
            const int buildings[] = {Start::BRIDGE, Start::SHIP_FACTORY};
            for (int i = 0; i < 2; ++i) {
                const int gun = 900 + i;
                if (!ada.Base.Find(gun)) ada.Base.Objects.push_back({.Id = gun, .Type = "WEA_REB_MOD_GRP_01_01"});
                ada.Base.Find(buildings[i])->Fitted = i < guns ? std::vector{gun} : std::vector<int>();
                ada.Base.Find(buildings[i])->Slots = i < guns ? std::vector<std::string>{"DC_01"}
                                                              : std::vector<std::string>();
            }
            ada.NextEnd = 0;
            mServer->RunDueWork();
        });
        return ada.Base.NextRaid;
    };
    const int64_t quiet = Clock::UnixMilliseconds() + 8 * server::Calendar::HOUR;
    EXPECT_LT(arm(2), quiet);
    GiveCoins(ada, 10);
    Order(ada, "Store", "p,6");
    EXPECT_EQ(mNextRaid, quiet);
    EXPECT_EQ(arm(1), 0);
    EXPECT_EQ(arm(2), quiet);
}

TEST_F(StoreTests, SellsAShipBelowItsUsualCost) {
    Start(true);
    server::Player& ada = Come("Ada");
    Network::Run([&] {
        GetCommunity().SetDay(5, 13);
        GetCommunity().RunDueWork();
    });
    const server::BaseObject* sale = ada.Base.Find("SALE_PIKE");
    ASSERT_TRUE(sale) << "she knows no better hull yet";
    const int price = server::NumberIn(sale->Values, "cost.Ore");
    EXPECT_EQ(price, (120 + 50 + 50 + 50 + 180) * 7 / 10);
    const auto take = [&](int ore) {
        int ships = 0;
        Change(ada, [&](server::BaseChange& base) { base.Set(*base.Base.Find("Ore"), "cur", ore); });
        const std::string order = fmt::format("c {} y", sale->Id);
        Network::Run([&] { GetCommunity().HandleOrder(ada, order), GetCommunity().HandleOrder(ada, order); });
        Change(ada, [&](server::BaseChange& base) { ships = base.AmountOf("HUL_REB_LBR_MET_01"); });
        return ships;
    };
    const int had = take(price - 1);
    EXPECT_EQ(take(2 * price), had + 1) << "once";
    Change(ada, [&](server::BaseChange& base) { EXPECT_EQ(base.Available("Ore"), price); });
    Pass(24 * 3600);
    EXPECT_FALSE(ada.Base.Find("SALE_PIKE"));
}

TEST_F(StoreTests, SellsEachPackOfCoinsOnceAWeek) {
    Start();
    server::Player& ada = Come("Ada");
    const int before = Coins(ada);
    auto& shop = GetCommunity().Get<server::Shop>();
    const auto take = [&](std::string_view sku) {
        bool isForSale = false;
        Network::Run([&] {
            isForSale = shop.IsForSale(ada, sku);
            if (isForSale) shop.GivePack(ada, sku);
        });
        return isForSale;
    };
    EXPECT_TRUE(take("coins_30"));
    EXPECT_FALSE(take("coins_30"));
    EXPECT_FALSE(take("coins_60")) << "from the second week on";
    EXPECT_FALSE(take("nothing"));
    EXPECT_EQ(Coins(ada), before + 30);
    mClock.Advance(7 * 24 * 3600);
    EXPECT_TRUE(take("coins_30"));
    EXPECT_TRUE(take("coins_60"));
    ASSERT_FALSE(ada.News.empty());
    EXPECT_TRUE(ada.News.back().ends_with("vri,REGULAR")) << "of the third time: " << ada.News.back();
}

TEST_F(StoreTests, GivesAGiftADayFromTheSecondVisitOn) {
    Start(true);
    server::Player& ada = Come("Ada");
    EXPECT_FALSE(ada.Base.Find("FirstWeekRetention")) << "the first visit";
    Go(ada);
    mClock.Advance(3600);
    Come("Ada");
    const auto take = [&](std::string_view order) {
        const int before = ada.Social.WelcomeGifts.Taken;
        Order(ada, "FirstWeekRetention", order);
        return ada.Social.WelcomeGifts.Taken - before;
    };
    EXPECT_EQ(take("r,1"), 0) << "one after the other";
    EXPECT_EQ(take("r,0"), 1);
    EXPECT_EQ(take("r,0"), 0) << "twice";
    EXPECT_EQ(take("r,1"), 0) << "too early";
    for (int day = 1; ada.Base.Find("FirstWeekRetention"); ++day) {
        ASSERT_LT(day, 10);
        mClock.Advance(3 * 24 * 3600);
        EXPECT_EQ(take(fmt::format("r,{}", day)), 1) << day;
    }
    Go(ada);
    Come("Ada");
    EXPECT_FALSE(ada.Base.Find("FirstWeekRetention")) << "they are over";
}

}  // namespace qd
