// Tests orders that cost something, in the whole game and with a slow server.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Store/TimedSaleController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Construct/HandheldConstructDialogController.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

// `Begin` has the steps before the last tap, and `Tap` that tap. `Line` is what the client then sends, and `Pays` what
// the player pays.
struct OrderRow {
    const char *What, *Begin, *Tap, *Line, *Pays;
};

constexpr const char* CHANCE = "what chance or time decides";

constexpr OrderRow ORDERS[] = {
    {"a time token in the market", "tap MoreCoins; tap Time tokens; tap Details/Pay", "Confirm", " p,0,1\"",
        "30 Coins"},
    {"a crate", "tap MoreCoins; tap Pell Hadrin", "Details/Buy", " p,0,1\"", "1500 Ore"},
    {"resources", "set Ore 10; tap MoreCoins; tap Resources; tap Card/Buy", "Confirm", "c 18 p,1\"",
        "25 Coins -500 Ore"},
    {"an upgrade", "building 34; button Upgrade", "BuyBar/Buttons/First", "c 34 u\"", "500 Ore 60 Rads"},
    {"a time token",
        "set-all TimeTokenUpgrade 3; building 34; button Upgrade; tap BuyBar/Buttons/First; building 34; button Instant;"
        "tap Use",
        "Use it", "c 34 t,upgrade,", ""},
    {"research", "building 33; button Research_Weapon; tap Rockets", "Start research", "c 33 b,", "640 Ore 180 Rads"},
    {"research at once", "building 33; button Research_Weapon; tap Rockets; tap Coins", "Confirm", "c 33 b,",
        "10 Coins 640 Ore 180 Rads"},
    {"stopping research",
        "close; building 33; button Research_Weapon; tap Rockets; tap Start research; wait 1; tap Cancel", "Stop it",
        "c 33 c,research\"", "-640 Ore -180 Rads"},
    {"finishing at once",
        "building 33; button Research_Weapon; tap Rockets; tap Start research; wait 0.5; close; building 33; button Instant",
        "Confirm", "c 33 a,research\"", CHANCE},
    {"a building recycled", "close; set Ore 90; building 33; button Upgrade; tap Recycle", "Buttons/Recycle",
        "c 33 r\"", "-75 Ore"},
    {"a new building", "tap Build", "First", "\"n ", "120 Ore"},
    {"a building ordered from a map", "go 101; press 55 55; tap Build", "First", "\"n Ore", "120 Ore"},
    {"a ship", "tap Ships", "Build ship", " y,0\"", "280 Ore 50 Rads"},
    {"a ship at once", "tap Ships; wait 1; tap Buttons/Coins", "Confirm", " y,1\"", "7 Coins 280 Ore 50 Rads"},
    {"a refit", "tap Fleets; tap Refit; wait 1; tap Slug gun; press 560 588", "Refit ship", " y,0\"", "50 Ore"},
    {"repairs of a fleet", "tap Fleets; tap Cinder", "Repair/First", " f,6", ""},
    {"free repairs of a fleet", "tap Fleets; tap Cinder", "Repair/Coins", " f,6", ""},
    {"a commander for a fleet", "tap Fleets; tap Lead/Commander", "Right/Assign", " af,60\"", ""},
    {"a formation", "set-all BLU_FRM_WEDGE 3; close; tap Fleets; tap Lead/Formation; tap Wedge", "Right/Equip",
        " fn,FRM_WEDGE\"", ""},
    {"a finished ship", "event-day 5; tap MoreCoins", "Buy ship", " y\"", "315 Ore 35 Rads"},
    {"a blueprint", "set-all BLU_HUL_REB 1; tap Blueprints; wait 0.5; press 960 720", "Confirm", "bp BLU_", "40 Coins"},
    {"a repair at once", "raid; reads Your base was raided", "Buttons/Confirm", "c 18 p,-1\"", "57 Coins"},
    {"missing resources", "set Ore 10; building 34; button Upgrade; tap BuyBar/Missing", "Confirm", " y,0\"",
        "25 Coins 10 Ore 60 Rads"},
    {"a prize of an event", "hunt 600; tap Thornback hunt", "Ready/Claim", " cz,1,1\"", ""},
    {"exchanged points of an event", "hunt-ended 3420; set Ore 10; tap Thornback hunt; tap Exchange points", "yes",
        " cp,1\"", "-420 Ore"},
    {"boxes", "hunt 600; tap Thornback hunt; tap Ready/Claim; wait 1; close; wait 1; close; tap Inventory",
        "Open all boxes", "\"cab ", CHANCE},
    {"a recycled material",
        "close; set Ore 9; set Rads 9; grant PAR_CHIP 5; close; tap Inventory; tap Materials; tap Control chip;"
        "tap MaterialsView/Recycle",
        "TakeApart", " r,1\"", "-40 Ore -10 Rads"},
    {"a recipe by the button on its card", "mission MIS_NAV_TEC_13; close; tap Workshop; wait 1", "Craft", " crf,",
        "180 Ore 50 Rads"},
    {"a spare gun scrapped",
        "mission MIS_NAV_TEC_13; close; set Rads 9; grant TOK_WEA_REB_HUL_GRA_01_01 3; close; tap Inventory; tap Items;"
        "tap Spare slug gun; tap Component/Scrap; wait 1; tap TakeApart; wait 1",
        "yes", " st,", "-10 Rads"},
    {"a gift", "gifts 1; tap Your second gift", "Claim", " r,", ""},
    {"a parcel", "gifts 3; tap A parcel", "Claim", " cer,", ""},
    {"a prize of a war", "war 1800 200; tap Ten per cent; tap Take for 10", "Claim", " czwm,", ""},
    {"a ranking prize of a war", "war -100 2000; tap Ten per cent", "Claim", " czwm,p,", "-10 Coins"},
    {"a prize for invited friends", "set Ore 10; invited 2; close; tap Avatar; tap Invite", "Claim", " cpz,0\"",
        "-2000 Ore"},
    {"a run of a campaign", "bridge 6; event-day 3; event campaign 600; reload; wait 2; close; tap Three dark bases",
        "Launch fleet", " tes\"", ""},
    {"coins", "close; tap MoreCoins; tap Coins", "Free: play money", "put_googlepayment", "-30 Coins"},
    {"a new name of the alliance",
        "lead-alliance; reload; wait 2; close; tap Alliance; wait 1; tap Edit; enter NameField Kettles; wait 2; tap Answers/Accept",
        "Confirm", " name Kettles", "20 Coins"},
    {"moving the base",
        "lead-alliance; event-day 2; wait 0.5; close; person 2020; tap MoveThere; wait 0.5; tap Move here", "yes",
        "\"rl ", ""},
};

struct SlowServerGame {
    explicit SlowServerGame(const std::string& folder = {}) : Game({}, {.Folder = folder}), Player(Game) {}

    void Pass(double seconds) {
        Game.Speed = 5;
        Game.Wait(seconds / Game.Speed);
        Game.Speed = 1;
    }

    void Lead(std::string_view steps) {
        Game.Speed = 4;
        for (const std::string_view step : Split(steps, ';')) {
            Player.Play(step);
            Game.Wait(0.3);  // many buttons ignore quick taps for up to a second
        }
        Game.Speed = 1;
    }

    GameRun Game;
    PlayedSteps Player;
};

struct OrderRun : SlowServerGame, testing::TestWithParam<OrderRow> {
    void SetUp() override {
        Player.Play("bridge 4; close; set Ore 20000; set Rads 9000; set Coins 900");
        LeadThere();
        Before = Purse();
    }

    void LeadThere() {
        Lead(GetParam().Begin);
        ASSERT_FALSE(HasFatalFailure());
        if (Game.Look() != "SpendConfirmation") return;
        const std::string title = Context::Root().GetValueOrElse("dialog.goldSpendConfirm.title", "");
        EXPECT_NE(Trimmed(title), "") << "the question must say what the player pays for";
    }

    std::map<std::string, int> Purse() {
        std::map<std::string, int> purse;
        Game.Server->Change([&](server::ServerOptions&, server::World& world) {
            for (const char* resource : {"Ore", "Rads", "Coins"})
                purse[resource] = server::NumberIn(world.Players().front()->Base.Find(resource)->Values, "cur");
        });
        return purse;
    }

    std::string Paid() {
        if (GetParam().Pays == CHANCE) return CHANCE;
        std::string paid;
        for (auto& [resource, now] : Purse())
            if (const int less = Before[resource] - now)
                paid += fmt::format("{}{} {}", paid.empty() ? "" : " ", less, resource);
        return paid;
    }

    std::map<std::string, int> Before;
};

// Orders that can be given again in the same game. Others need a new session, or are still being carried out.
struct DroppedOrderRun : OrderRun {};

std::vector<OrderRow> OrdersToRepeat() {
    std::vector<OrderRow> orders;
    for (const OrderRow& row : ORDERS)
        if (const std::string_view begin = row.Begin; begin.starts_with("tap ") || begin.starts_with("give ")
            || (begin.starts_with("building ") && begin.find("Instant") == begin.npos))
            orders.push_back(row);
    return orders;
}

std::string OrderName(const testing::TestParamInfo<OrderRow>& info) {
    std::string name = info.param.What;
    std::ranges::replace(name, ' ', '_');
    return name;
}

// The first fleet is away from its base.
struct SlowServerFleet : SlowServerGame, testing::Test {
    void SetUp() override { Player.Play("close; go 101; tap 000000060; button Launch; reads In space"); }

    void Order(std::string_view button) { Player.Play(fmt::format("tap 000000060; button {}", button)); }
};

struct FullServerDisk : SlowServerGame, testing::Test {
    FullServerDisk() : SlowServerGame(testing::TempDir() + "full-disk") {}
};

struct SlowServerPurchase : SlowServerGame, testing::Test {
    SlowServerPurchase() { Player.Play("bridge 4; close; set Ore 20000; set Rads 9000"); }

    static void RaiseAllPrices(std::string_view resource = "Ore") {
        Context& objects = *Context::Root().Exists("objects");
        std::vector<std::string> prices;
        for (const std::string_view type : objects.Keys()) prices.push_back(fmt::format("{}.cost.{}", type, resource));
        for (const std::string& price : prices)
            if (const int before = objects.GetValueOrElse(price, 0); before > 0) objects.SetItem(price, before + 100);
    }
};

}  // namespace

// The price rises while the dialog is open, so the order must be refused. If the player opens the dialog again, it must
// show the new price and work.
TEST_F(SlowServerPurchase, RisenPriceIsRefusedAndThenShown) {
    const struct {
        const char *Begin, *NewPrice, *Tap, *Line;
    } ROWS[] = {{"building 33; button Research_Weapon; tap Rockets", "740", "Start research", "c 33 b,"},
        {"building 34; button Upgrade", "700", "BuyBar/Buttons/First", "c 34 u\""},
        {"finish; wait 1; tap Build", "420", "First", "\"n "}};
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Begin);
        Lead(fmt::format("close; {}; wait 1", row.Begin));
        RaiseAllPrices();
        Player.Play(fmt::format("reads {}", row.NewPrice));
        Player.Play(fmt::format("tap {}", row.Tap));
        Player.Play("reads Nothing was bought, and you paid nothing; tap OK; wait 1");
        EXPECT_EQ(Game.CountInSession(row.Line), 0);
        Lead(fmt::format("{}; wait 1; tap {}", row.Begin, row.Tap));
        EXPECT_EQ(Game.CountInSession(row.Line), 1);
    }
}

// The server stores only one offer of missing resources, and the answer "yes" doesn't say for which one it is.
TEST_F(SlowServerPurchase, ConfirmedOfferOfMissingResourcesIsTheShownOne) {
    Lead("set Coins 900; set Ore 10; building 34; button Upgrade");
    Player.Play("latency 5; tap BuyBar/Missing; wait 0.5; key 27; wait 0.5; tap Build; wait 1; tap Buy the rest");
    Player.Play("reads One moment; tap OK; reads You still need 490; wait 1; tap Confirm");
    Pass(8);
    EXPECT_EQ(Game.CountInSession("c 21 y,0\""), 1);
    EXPECT_EQ(Game.CountInSession("\"nr "), 0);
    Player.Play("lacks You still need");
}

TEST_F(SlowServerPurchase, RisenPriceInCoinsMustBeConfirmedAgain) {
    Lead("set Coins 900; building 33; button Research_Weapon; tap Rockets; tap Coins; reads Cancel\n10");
    RaiseAllPrices("Coins");
    Lead("tap Confirm; reads Cancel\n110");
    EXPECT_EQ(Game.CountInSession("c 33 b,"), 0);
    Lead("tap Confirm");
    EXPECT_EQ(Game.CountInSession("c 33 b,"), 1);
}

// While a building is busy, the button leads to the time tokens that can shorten the work.
TEST_F(SlowServerPurchase, BusyBuildingOffersTimeTokens) {
    Lead("set-all TimeTokenUpgrade 3; building 34; wait 1; button Upgrade; tap BuyBar/Buttons/First; wait 1; close");
    for (const char* look : {"tap Avatar", "building 30; wait 1; button Upgrade"}) {
        SCOPED_TRACE(look);
        Player.Play(fmt::format("{}; tap Speed up; reads Never expires; close; close", look));
    }
}

// The server sends the price and the parts of a ship. Until then, the button must be disabled, since a tap would do
// nothing.
TEST_F(SlowServerPurchase, ShipCannotBeOrderedBeforeItsPriceIsKnown) {
    const auto isOpen = [] {
        const SceneObject* button = InterfaceStage::Find("Buttons/First");
        return button && button->Get<MultiStateButton>()->ButtonEnabled();
    };
    Player.Play("latency 4; tap Ships; reads Build ship");
    EXPECT_FALSE(isOpen());
    Pass(4.5);
    EXPECT_TRUE(isOpen());
    Player.Play("tap Change hull; tap Free captains; tap Lance; tap Design this ship; reads Build ship");
    EXPECT_FALSE(isOpen());
    Player.Play("lacks Buy the rest");
}

// The server answers everything twice. With the second answer the design is sent again, and the player must be able to
// go on.
TEST_F(SlowServerPurchase, DoubledAnswersDoNotStopTheOrder) {
    Player.Play("echo on; latency 1");
    Player.Play("tap Ships; wait 3; tap Build ship; wait 3; lacks Nothing was bought; lacks Build ship");
    Player.Play("building 30; button Manage; wait 2; tap Base plates; wait 3; tap Fit out; wait 3");
    Player.Play("lacks Nothing was bought; lacks Fit out");
}

// The sale ends before the answer comes, but the server has received the order in time.
TEST_F(SlowServerPurchase, SaleThatEndsDuringTheOrderStillSells) {
    Player.Play("event-day 5; tap MoreCoins; wait 1; latency 4; tap Buy ship");
    const auto sale = TimedSaleController::Find();
    ASSERT_TRUE(sale);
    Game.Server->ForPlayers([line = fmt::format("i,{},remaining,1\n", sale->Id())](
                                server::GatewaySession& session) { session.SendLines(line); });
    Pass(3.5);
    EXPECT_EQ(sale->Node().GetValueOrElse("remaining", 0), 1);
    EXPECT_FALSE(sale->IsDisposed()) << "the sale must stay until the order is answered";
    Pass(12);
    EXPECT_TRUE(sale->IsDisposed());
    Player.Play("lacks The server does not answer");
}

TEST(FreeOrders, AreReportedIfUnanswered) {
    SlowServerGame far;
    far.Player.Play("bridge 4; close");
    for (const char* order : {"building 34; button Bank", "tap Fleets; tap Remove"}) {
        SCOPED_TRACE(order);
        far.Player.Play("latency 26");
        far.Lead(order);
        far.Player.Play("latency 0");
        far.Pass(10);
        far.Player.Play("reads The server does not answer; tap OK; close");
        far.Pass(8);
        far.Player.Play("lacks The server does not answer");
    }
}

// Some orders have no other visible effect, so a spinner must be shown until the answer comes.
TEST(FreeOrders, ShowASpinnerUntilTheAnswerComes) {
    SlowServerGame far;
    far.Player.Play("bridge 4; close; tap Fleets; wait 1; latency 3");
    const auto isTurning = [] { return InterfaceStage::Find("OrderSpinner(Clone)/Spinner") != nullptr; };
    far.Player.Play("tap Buttons/Recycle; wait 0.3");
    EXPECT_FALSE(isTurning()) << "the spinner must not appear at once, since most answers come quickly";
    far.Game.Wait(1);
    EXPECT_TRUE(isTurning());
    far.Player.Play("reads Recycle Lance?");
    far.Game.Wait(0.1f);
    EXPECT_FALSE(isTurning());
    far.Player.Play("key 27; wait 1; tap Buttons/Recycle; wait 1; tap Long Night; wait 0.5");
    EXPECT_FALSE(isTurning()) << "the spinner must not be shown for another ship";
    far.Player.Play("wait 4; close; tap Fleets; wait 1; tap Buttons/Recycle; wait 1");
    EXPECT_TRUE(isTurning());
    far.Player.Play("key 27; wait 0.2");
    EXPECT_FALSE(isTurning()) << "the spinner must disappear with the dialog";

    far.Player.Play(
        "latency 0; close; fast-fleets; go 101; object Scout; tap Tag; wait 1; go 100; unanswered fttag;"
        "latency 8; tap KeptPanel/Go; wait 1");
    EXPECT_TRUE(isTurning()) << "the spinner must be shown while the server searches";
    far.Game.Wait(9.5f);
    EXPECT_EQ(InterfaceStage::FindText("does not answer"), nullptr)
        << "a long search must not be reported as no answer";
    far.Player.Play("reads No trace of Scout");
    far.Game.Wait(0.1f);
    EXPECT_FALSE(isTurning());

    far.Player.Play("tap OK; latency 0; go -1; tap Fleets; wait 1; silence; tap Buttons/Recycle; wait 1");
    EXPECT_TRUE(isTurning());
    far.Player.Play("wait 15; reads Connection lost");
    EXPECT_FALSE(isTurning()) << "the spinner must disappear when the connection is lost";
}

// Swapping two ships takes several orders, and in between one ship is in no fleet. The fleet can only launch after
// that.
TEST(FreeOrders, FleetCannotLaunchWhileShipsAreSwapped) {
    SlowServerGame far;
    far.Player.Play("bridge 4; close; tap Fleets; wait 1; latency 3; drag Slot1 Slot2; wait 1");
    const auto canLaunch = [] {
        return InterfaceStage::Find("Orders/Launch")->Get<MultiStateButton>()->ButtonEnabled();
    };
    EXPECT_FALSE(canLaunch());
    far.Pass(12);
    EXPECT_TRUE(canLaunch());
}

TEST_F(SlowServerPurchase, UnansweredBuildingStaysWhereItsPlaceWasSent) {
    Lead("unanswered c; tap Build; tap First");
    Player.Play("go 101; go -1; lacks One moment; lacks The server does not answer");
    const auto* mine = doors::RootView::Base()->FindObj<ModuleController>(
        [](const ModuleController& module) { return module.IsPlacement(); });
    ASSERT_TRUE(mine);
    const std::string told = fmt::format("c {} m,{},{},", mine->Id(), mine->GridPos().x, mine->GridPos().y);
    EXPECT_EQ(Game.CountInSession(told), 1) << told;
}

// The server's disk is full, so it answers only when there is room again. The player must read that something is
// delayed, and nothing once the order is done.
TEST_F(FullServerDisk, DelayedOrdersAreExplained) {
    Player.Play("bridge 4; close; set Ore 900; set Rads 900; disk full");
    for (const char* order : {"building 34; button Upgrade; tap BuyBar/Buttons/First", "tap MoreCoins"}) {
        Lead(order);
        Pass(4);
        Player.Play("reads What you do can't be saved; tap OK");
        Pass(75);
        Player.Play("lacks The server does not answer; lacks What you do can't be saved");
    }
    // Opening a dialog gives no order, so no message may appear.
    Lead("close; building 34; button Upgrade; wait 4");
    Player.Play("tap BuyBar/Buttons/First; reads One moment; tap OK; disk free");
    Pass(5);
    Player.Play("lacks What you do can't be saved");
    EXPECT_EQ(Game.CountInSession("c 34 u\""), 1);
}

TEST_P(OrderRun, DoubleTapOrdersOnce) {
    Player.Play("latency 1");
    // taps twice, and then presses the Back key before the answer comes
    Player.Play(fmt::format("twice {}; key 27", GetParam().Tap));
    Pass(4);
    EXPECT_EQ(Game.CountInSession(GetParam().Line), 1);
    EXPECT_EQ(Paid(), GetParam().Pays);
    Pass(12);
    Player.Play("lacks The server does not answer; lacks One moment");
}

// The connection is silent for thirteen seconds, and then everything arrives, as after a tunnel. The order must be
// carried out only once, even if the player has already read that there is no answer.
TEST_P(OrderRun, SilenceDoesNotRepeatTheOrder) {
    if (std::string_view(GetParam().Line) == "\"rl ")
        GTEST_SKIP() << "moving the base may take minutes, as its dialog says";
    if (std::string_view(GetParam().Begin).starts_with("go "))
        GTEST_SKIP() << "the order is given only once the base is shown";
    Player.Play(fmt::format("latency 26; tap {}; wait 0.2; latency 0", GetParam().Tap));
    Pass(10);
    const bool isSaidThere = std::string_view(GetParam().What) == "coins";
    Player.Play(isSaidThere ? "reads Starting the purchase" : "reads The server does not answer; tap OK");
    Player.Play(fmt::format("try {}", GetParam().Tap));
    Pass(5);
    EXPECT_EQ(Game.CountInSession(GetParam().Line), 1);
    EXPECT_EQ(Paid(), GetParam().Pays);
    Pass(12);
    Player.Play("lacks The server does not answer");
}

// The connection breaks after the server has carried out the order, but before its answer arrives. The client mustn't
// say that the order was lost, or the player would pay twice.
TEST_P(OrderRun, PaidOrderIsNotReportedAsLost) {
    Player.Play(fmt::format("latency 3; tap {}; wait 2; cut; latency 0; tap Connect again; live", GetParam().Tap));
    Pass(3);
    if (Purse() != Before) Player.Play("lacks Order lost");
}

// The connection breaks before the server has received the order. The client must say that it was lost. Orders that
// cost nothing are left out: the player sees that nothing has happened.
TEST_P(OrderRun, UnpaidOrderIsReportedAsLost) {
    const std::string_view pays = GetParam().Pays, begin = GetParam().Begin, what = GetParam().What;
    if (pays.empty() || pays.starts_with('-') || what == "boxes") GTEST_SKIP() << "the order costs nothing";
    if (begin.starts_with("go ")) GTEST_SKIP() << "the order is given only once the base is shown";
    if (begin.starts_with("raid")) GTEST_SKIP() << "the game asks the same question again";
    Player.Play(fmt::format("latency 3; tap {}; wait 0.2; cut; latency 0; tap Connect again; live", GetParam().Tap));
    Pass(3);
    Player.Play("reads Order lost");
    EXPECT_EQ(Purse(), Before);
}

// The player closes the dialog and opens it again. It mustn't say that an order is waiting if the answer has come
// meanwhile.
TEST_F(SlowServerPurchase, AnsweredOrderIsNoLongerShownAsWaiting) {
    Lead("building 34; button Upgrade");
    Player.Play("latency 26; tap BuyBar/Buttons/First; wait 0.2; latency 0");
    Pass(10);
    Player.Play("reads The server does not answer");
    Pass(5);
    Player.Play("lacks The server does not answer");
    EXPECT_EQ(Game.CountInSession("c 34 u\""), 1);
}

// The server ignores an order. When the client has noticed that, the player must be able to give the same order again.
TEST_P(DroppedOrderRun, IgnoredOrderCanBeGivenAgain) {
    const std::string_view line = GetParam().Line;
    const std::string command(line[0] == '"' ? line.substr(1, line.find(' ') - 1) : line.substr(0, line.find(' ')));
    Player.Play(fmt::format("unanswered {}; tap {}", command.empty() ? "c" : command, GetParam().Tap));
    Pass(10.5);
    Player.Play("reads The server does not answer; tap OK; close; unanswered nothing");
    LeadThere();
    Player.Play(fmt::format("tap {}", GetParam().Tap));
    Pass(2);
    // only compares whether something was paid, since prices may have fallen
    EXPECT_EQ(Paid().empty(), std::string_view(GetParam().Pays).empty()) << Paid();
    Player.Play("lacks One moment");
}

TEST_F(SlowServerFleet, OnlyUnansweredOrdersAreReportedAndOnlyOnce) {
    Player.Play("unanswered c");
    for (const char* button : {"Recall", "Leave_Planet"}) {
        Order(button);
        Pass(10.5);
        Player.Play("reads The server does not answer; tap OK");
        Pass(12);
        Player.Play("lacks The server does not answer");
    }
    Player.Play("unanswered nothing; latency 1");
    for (const char* button : {"Leave_Planet", "Recall"}) {
        Order(button);
        Pass(13);
        Player.Play("lacks The server does not answer");
    }
}

// The fleet's card mustn't show the remaining time of the last flight for a new one.
TEST_F(SlowServerFleet, CardShowsTheOrderUntilTheNewFlightTimeIsKnown) {
    const Vector2 away(300, 0);
    const Ref<ProxyFleet> fleet = doors::RootView::Fleets()->GetFleetFromBaseId("60");
    ASSERT_TRUE(FleetOrder::Move(MetaView::Current()->HomePos() + away, 101).GiveTo(*fleet));
    Player.Play("reads to go; wait 9; latency 2");
    Order("Recall");
    Player.Play("reads Coming home; lacks Coming home; reads Back: ");
}

// With a slow server, the player looks for the next building before the last one has begun. The cards mustn't change
// their places then.
TEST(Buildings, CardsKeepTheirPlacesWhenAnotherBuildingBeginsLate) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "bridge 3; set Ore 9000; close; tap Build; wait 1; latency 3; tap Buttons/First; wait 0.5;"
        "tap Build; wait 1; lacks Still building");
    const auto place = [] { return InterfaceStage::FindText("Antenna")->Object().Position(); };
    const Vector3 before = place();
    player.Play("wait 2; reads Still building; wait 1");
    EXPECT_LT(distance(place(), before), 1);

    // The player chooses a card in the same frame in which the server reports other work. The card must open all the
    // same.
    doors::RootView::Base()->HandleOnConstructionStateChange.Raise();
    UIManager::Inst().GetOpenDialogOfType<HandheldConstructDialogController>()->Choose("/objects.RadsMineA");
    player.Play("wait 1");
    const auto* chosen = InterfaceStage::Find("ChosenCard(Clone)");
    ASSERT_TRUE(chosen);
    EXPECT_EQ(chosen->Get<HandheldConstructItemCard>()->Type(), "RadsMineA");
}

TEST(Buildings, LateStartOfABuildingDoesNotChangeTheOpenMenu) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "bridge 3; set Ore 9000; close; building 30; wait 1; tap Build; wait 1; tap Buttons/First; reads Being built");
    player.Play("finish; wait 1; tap Build; wait 1; latency 3; tap Buttons/First; wait 1; building 30; wait 5");
    player.Play("reads Upgrade; lacks Being built");
}

TEST(Buildings, ShowTheirOwnRequirementsWhileAnotherIsBuilt) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("close; tap Build; wait 1; tap Buttons/First; wait 1; close; tap Build; wait 1; reads Still building");
    UIManager::Inst().GetOpenDialogOfType<HandheldConstructDialogController>()->Choose("/objects.MOD_REB_DEF_01");
    player.Play("wait 1");
    const auto* chosen = InterfaceStage::Find("ChosenCard(Clone)");
    ASSERT_TRUE(chosen);
    EXPECT_EQ(chosen->Get<HandheldConstructItemCard>()->Type(), "MOD_REB_DEF_01");
    EXPECT_EQ(GameRun::Texts().find("Still building"), std::string::npos) << GameRun::Texts();
}

INSTANTIATE_TEST_SUITE_P(Orders, OrderRun, testing::ValuesIn(ORDERS), OrderName);
INSTANTIATE_TEST_SUITE_P(Orders, DroppedOrderRun, testing::ValuesIn(OrdersToRepeat()), OrderName);

}  // namespace qd
