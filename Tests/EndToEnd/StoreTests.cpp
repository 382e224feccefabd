// Tests the store in the running game, by taps and with the local server.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Store/BuyCoinsController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Session/LaunchParams.h"
#include "Game/UIControllers/Common/PaperDoll/HullSlotGroup.h"
#include "Game/UIControllers/Store/CoinStoreDialog.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/ScrollView.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct StoreRun : testing::Test {
    void SetUp() override { ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines(); }

    // Begins the player's next session. `bridge` is the level of the base's bridge.
    void ComeAgain(int bridge, bool hasGifts) {
        Game.Server->Change([&](server::ServerOptions& options, server::World& world) {
            options.HasNeighbours = hasGifts;
            world.Players().front()->Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_0" + std::to_string(bridge);
        });
        Game.JoinAnew();
    }

    // Gives the player coins, room in the storages and a mine that can be upgraded. Removes time tokens, since they
    // would be offered in place of coins.
    void BeginAnew() {
        Game.Server->Change([](server::ServerOptions&, server::World& world) {
            auto& base = world.Players().front()->Base;
            for (const auto& [resource, amount] : {std::pair{"Coins", 500}, {"Ore", 900}, {"Rads", 900}})
                for (auto& [key, value] : base.Find(resource)->Values)
                    if (key == "cur") value = amount;
            base.Find(Start::ORE_MINE)->Type = "OreMineA";
            std::erase_if(base.Objects, [](const auto& object) { return object.Type.starts_with("TimeToken"); });
        });
        ComeAgain(2, false);
        Game.Server->ForPlayers(
            [](server::GatewaySession& session) { session.SendLines("i,1,enable_spend_warning,1\n"); });
    }

    enum class Questions { ON, OFF };
    void ExpectToSpendOnce(Questions questions);

    void Pause() { Game.Wait(1); }  // many buttons ignore quick taps for this long

    static int Amount(const std::string& resource) {
        return Context::Root().GetValueOrElse("instances.base." + resource + ".cur", 0);
    }

    GameRun Game;
};

}  // namespace

TEST_F(StoreRun, SellsCoinsTimeTokensAndCrates) {
    ComeAgain(2, false);
    const int coins = Amount("Coins"), ore = Amount("Ore");
    Game.TapPart("MoreCoins");
    Game.TapText("Free: play money");
    EXPECT_TRUE(Game.RunUntil([&] { return Amount("Coins") == coins + 30; })) << Game.Log.Lines();
    EXPECT_TRUE(Game.RunUntil([] { return !InterfaceStage::FindText("Found in a coat"); }))
        << "the offer must close by itself after the purchase";
    Game.TapText("Not now");  // answers the question about an account, which is asked only once
    Game.Wait(1);             // the button ignores a quick second tap for a second

    Game.TapPart("MoreCoins");
    Game.TapText("Time tokens");
    Game.TapPart("Details/Pay");
    Game.TapPart("Buttons/Confirm");
    EXPECT_TRUE(Game.RunUntil([&] { return Amount("Coins") == coins; })) << Game.Log.Lines();

    Game.TapText("Pell Hadrin");
    Game.TapPart("Details/Buy");
    EXPECT_TRUE(Game.RunUntil([&] { return Amount("Ore") == ore - 1500; })) << Game.Log.Lines();
    Game.TapText("Tap to open");  // waits for the box, which appears by itself
    Game.TapPart("Claim");
    EXPECT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("Sold out. More next week."); }))
        << GameRun::Texts();
}

// Taps each button that spends coins. Each order may be sent only once, no matter how quickly the player taps.
void StoreRun::ExpectToSpendOnce(Questions questions) {
    const bool isAsked = questions == Questions::ON;
    struct Row {
        const char* What;
        std::function<void()> Open;
        const char *Button, *Order;
    };
    const Row ROWS[] = {
        {"time in the market", [&] { Game.TapPart("MoreCoins"), Game.TapText("Time tokens"); }, "Details/Pay",
            " p,0,1"},
        {"resources", [&] { Game.TapPart("MoreCoins"), Game.TapText("Resources"); }, "Card/Buy", "c 18 p,1"},
        {"an upgrade at once", [&] { Game.TapBuilding(Id::ORE_MINE), Pause(), Game.PressMenu("Upgrade"); },
            "BuyBar/Buttons/Coins", "c 34 u,1"},
    };
    for (const Row& row : ROWS) {
        BeginAnew();
        ClientSettingsManager::Inst().SetSetting("base.enablecoinspendwarning", isAsked);
        row.Open();
        const size_t before = Game.CountInSession(row.Order);
        const auto tapTwice = [&](std::string_view part) {
            Game.TapPart(part);
            Game.Tap(Pointer::Shared().Position());
        };
        tapTwice(row.Button);
        if (isAsked) {
            Game.RunFrames(30);
            EXPECT_EQ(Game.CountInSession(row.Order), before) << row.What;
            tapTwice("Confirm");
        }
        EXPECT_TRUE(Game.RunUntil([&] { return Game.CountInSession(row.Order) > before; }, 5)) << row.What;
        Game.Wait(1);
        EXPECT_EQ(Game.CountInSession(row.Order), before + 1) << row.What;
    }
}

// A new player has no workshop yet. The contents of a pack must be shown, and each item must open its description.
TEST(NewPlayer, SeesTheContentsOfAPack) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    PlayedSteps player(game);
    player.Play(
        "wait 2; close; lacks Inventory; tap MoreCoins; wait 1; tap Hale's toolbox; wait 1;"
        "tap OfferDetails(Clone)/Buy; reads in your inventory now; still Ten minutes of ship work;"
        "wait 1; tap Inventory; still Hull frame; wait 1; tap TimeTokenTab; reads ten minutes shorter;"
        "tap Sort/Open; wait 1; tap Temporary; key 27; wait 1; lacks No item fits; close; wait 1; try cancel; still Inventory");
}

// The player has just bought something. The same thing mustn't appear as an offer by itself.
TEST_F(StoreRun, DoesNotOfferWhatWasJustBought) {
    PlayedSteps player(Game);
    player.Play(
        "bridge 3; event-day 9; set Ore 9000; tap MoreCoins; wait 1; tap Pell Hadrin; wait 1; tap Details/Buy; wait 2; close;"
        "wait 60; lacks Sold out");
}

// If an upgrade isn't possible yet, its button must lead to what is missing.
TEST(NewPlayer, IsLedFromAnUpgradeToTheRequiredBridge) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    PlayedSteps player(game);
    player.Play(
        "wait 2; close; building 34; wait 1; button Upgrade; reads Needs bridge level 2; wait 1;"
        "tap Needs bridge level 2; reads Unlocks a third ore mine");
}

TEST_F(StoreRun, ConfirmedPurchaseSpendsOnce) { ExpectToSpendOnce(Questions::ON); }
TEST_F(StoreRun, PurchaseWithoutQuestionsSpendsOnce) { ExpectToSpendOnce(Questions::OFF); }

// While the player looks at an offer, its price rises, it is replaced, it is sold out or it ends. The player must then
// pay the price on the button for the thing in the picture, or read that nothing was bought.
TEST_F(StoreRun, ChangedOfferCostsTheShownPriceOrNothing) {
    BeginAnew();
    const auto tell = [&](std::string_view lines) {
        Game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
        Game.RunFrames(3);
    };
    const auto sellOut = [&](const std::string& key) {
        Game.Server->Change([&](server::ServerOptions&, server::World& world) {
            for (int period = 0; period < 9; ++period)
                world.Players().front()->Social.Shop.Had[key + " " + std::to_string(period)] = 99;
        });
    };
    const auto openStore = [&](const char* tab) { Game.TapPart("MoreCoins"), Game.TapText(tab); };
    const auto ask = [&](const char* button) { Game.TapPart(button), Game.RunFrames(30); };
    constexpr std::string_view BLUEPRINT = "BLU_HUL_REB_DES_MET_01";
    const auto have = [&](int ore) {
        Game.Server->Change([&](server::ServerOptions&, server::World& world) {
            server::BaseChange base(world.Players().front()->Base, Game.Server->GetDefinitions());
            base.Set(*base.Base.Find("Ore"), "cur", ore);
        });
        Game.JoinAnew();
    };
    const char *const OFF = "This offer is no longer valid. Nothing was bought, and you paid nothing.",
                      *const OVER = "This has ended already.";
    const struct {
        const char* What;
        std::function<void()> Open, Change;
        const char *Button, *Reads;
    } ROWS[] = {
        {"market", [&] { openStore("Pell Hadrin"), Game.TapText("Control chip"), Pause(); },
            [&] { sellOut("scrap.chips"); }, "Details/Buy", OFF},
        {"crate", [&] { have(20000), openStore("Pell Hadrin"), Pause(); },
            [&] { Game.Server->Change([&](auto&, auto&) { Game.Server->GetCommunity().SetDay(9, 13); }); },
            "Details/Buy", OFF},
        {"offer that shows itself",
            [&] {
                openStore("Pell Hadrin"), Pause();
                UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
                tell(
                    "i,29,iam.item.index,0\ns,29,iam.item.categoryId,scrap\ns,29,iam.id,a\ns,29,saleNotifType,closable\n");
                ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("See other offers"); }));
                Pause();
            },
            [&] { Game.Server->Change([&](auto&, auto&) { Game.Server->GetCommunity().SetDay(23, 13); }); },
            "Buttons/Buy", OFF},
        {"time", [&] { openStore("Time tokens"), Pause(), ask("Details/Pay"); }, [&] { sellOut("time.upgrade"); },
            "Confirm", OFF},
        {"resources", [&] { have(900), openStore("Resources"), Pause(), ask("Card/Buy"); },
            [&] { tell("i,18,obj.STO_Ore_500.cost,-26\n"); }, "Confirm", OFF},
        {"fewer resources", [&] { openStore("Resources"), Pause(), ask("Card/Buy"); },
            [&] { tell("i,18,obj.STO_Ore_500.amount,499\n"); }, "Confirm", OFF},
        {"coins", [&] { openStore("Coins"), Pause(); }, [&] { sellOut("coins_30"); }, "Card/Buy",
            "The purchase could not be started."},
        {"blueprint",
            [&] {
                Game.Server->Change([&](server::ServerOptions&, server::World& world) {
                    server::BaseChange base(world.Players().front()->Base, Game.Server->GetDefinitions());
                    base.Grant(BLUEPRINT, 1);
                });
                Game.JoinAnew();
                UIManager::Inst().QueueDialog(New<ItemPopupInitData>("/objects." + std::string(BLUEPRINT)));
                ask("Buy/Content/Buy");
            },
            [&] {
                int id = 0;
                Game.Server->Change([&](server::ServerOptions&, server::World& world) {
                    id = world.Players().front()->Base.Find(BLUEPRINT)->Id;
                });
                tell(fmt::format("i,{},completeCost.Coins.cost,400\n", id));
            },
            "Confirm", OFF},
        {"gift",
            [&] {
                ComeAgain(1, true);
                ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("Claim"); }));
                Pause();
            },
            [&] {
                Game.Server->Change([](server::ServerOptions&, server::World& world) {
                    world.Players().front()->Social.WelcomeGifts.Taken = 1;
                });
            },
            "Take", OVER},
    };
    for (const auto& row : ROWS) {
        row.Open();
        const auto purse = [] { return std::tuple(Amount("Coins"), Amount("Ore"), Amount("Rads")); };
        const auto before = purse();
        row.Change();
        Game.TapPart(row.Button);
        EXPECT_TRUE(Game.RunUntil([&] { return InterfaceStage::FindText(row.Reads); }, 5)) << row.What << "\n"
                                                                                           << GameRun::Texts();
        EXPECT_EQ(purse(), before) << row.What;
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        Pause();
    }
}

// While the store is open, a new week begins and another crate takes the place of the last one. It must show the new
// crate's contents.
TEST_F(StoreRun, OpenStoreShowsTheContentsOfTheNextCrate) {
    BeginAnew();
    Game.Server->Change([&](server::ServerOptions&, server::World& world) {
        Game.Server->GetCommunity().SetDay(2, 13);
        server::BaseChange base(world.Players().front()->Base, Game.Server->GetDefinitions());
        base.Set(*base.Base.Find("Ore"), "cur", 20000);
    });
    Game.JoinAnew();
    Game.TapPart("MoreCoins"), Game.TapText("Pell Hadrin");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("40"); }))
        << "the first crate must contain 40 scrap";
    Pause();
    Game.Server->Change([&](server::ServerOptions&, server::World&) { Game.Server->GetCommunity().SetDay(9, 13); });
    Game.TapPart("Details/Buy");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("Blueprint and chips"); })) << GameRun::Texts();
    EXPECT_TRUE(Game.RunUntil([] { return !InterfaceStage::FindText("40"); })) << GameRun::Texts();
}

TEST_F(StoreRun, LinksOpenOffersButSpendNoCoins) {
    BeginAnew();
    const int coins = Amount("Coins");
    LaunchParams::Inst().PushManualLaunchCommand("launch=itemmarket&offer=dock");
    LaunchParams::Inst().Process(LaunchParams::When::IN_GAME);
    Game.TapPart("Buttons/yes");
    EXPECT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("Makes building a ship ten minutes shorter."); }))
        << GameRun::Texts();
    EXPECT_EQ(Amount("Coins"), coins);
    Game.TapPart("Details/Pay");
    Game.TapPart("Buttons/Confirm");
    EXPECT_TRUE(Game.RunUntil([&] { return Amount("Coins") == coins - 30; })) << Game.Log.Lines();
}

TEST_F(StoreRun, CancelledPurchaseShowsNoNotice) {
    ComeAgain(2, false);
    Game.TapPart("MoreCoins");
    EXPECT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("Free: play money"); })) << GameRun::Texts();
    const Ref<BuyCoinsController> store = doors::RootView::Base()->FindFirstObj<BuyCoinsController>();
    ASSERT_TRUE(store && store->RequestPurchase("coins_30"));
    ResponseOnCoinStoreEvent(store->Id(), "cct");
    Game.Wait(1);
    EXPECT_FALSE(InterfaceStage::FindText("New in your inventory")) << GameRun::Texts();
}

// The store must open at once, even if the server answers late. If the player has left it, a late answer mustn't open
// it again.
TEST_F(StoreRun, OpensAtOnceOnASlowServer) {
    PlayedSteps player(Game);
    player.Play("wait 1; close; wait 1; latency 4; tap MoreCoins; wait 0.5; reads Contacting; close; wait 6");
    player.Play("lacks Found in a coat; tap MoreCoins; wait 5; reads Free: play money");
}

// Some ships are sold together with their guns, which must be shown.
TEST_F(StoreRun, ShowsTheGunsOfAShip) {
    BeginAnew();
    Game.TapPart("MoreCoins"), Game.TapText("Pell Hadrin"), Pause();
    Game.Server->ForPlayers([](server::GatewaySession& session) {
        session.SendLines(
            "v,29,ict,cat.scrap.itms.1,HUL_REB_LBR_MET_01:1:LB_01:WEA_REB_HUL_SPE_01_01\n"
            "v,29,eil,scrap,8\n");
    });
    Game.TapText("Pike"), Pause();
    Game.TapPart("Details/Info");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("ItemPopup(Clone)/Doll") != nullptr; }))
        << GameRun::Texts();
    const HullSlot* gun = InterfaceStage::Find("ItemPopup(Clone)/Doll")->Get<HullSlotGroup>()->FindSlot("LB_01");
    ASSERT_TRUE(gun);
    EXPECT_EQ(gun->Slot().Item, "WEA_REB_HUL_SPE_01_01");
}

TEST_F(StoreRun, SellsNothingWithoutAPrice) {
    const struct {
        const char *What, *Tab, *Button, *Order, *Lines;
    } ROWS[] = {
        {"resources for nothing", "Resources", "Card/Buy", "c 18 p,1", "i,18,obj.STO_Ore_500.cost,0\n"},
    };
    BeginAnew();
    ClientSettingsManager::Inst().SetSetting("base.enablecoinspendwarning", false);
    for (const auto& row : ROWS) {
        Game.TapPart("MoreCoins");
        Game.TapText(row.Tab);
        ASSERT_TRUE(Game.RunUntil([&] { return InterfaceStage::Find(row.Button) != nullptr; })) << row.What;
        Pause();
        const Vector2 button = GameRun::PixelOf(*InterfaceStage::Find(row.Button));
        Game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(row.Lines); });
        Pause();
        Game.Tap(button);
        Pause();
        EXPECT_EQ(Game.CountInSession(row.Order), 0) << row.What;
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        Pause();
    }
}

TEST_F(StoreRun, SellsFinishedShips) {
    Game.Server->Change([](server::ServerOptions&, server::World& world) {
        world.Players().front()->Social.WelcomeGifts.Taken = 100;
        world.Players().front()->Social.Shop.Shown = "crate_0";
    });
    Game.Server->Change([&](server::ServerOptions&, server::World&) { Game.Server->GetCommunity().SetDay(5, 13); });
    ComeAgain(2, true);
    const int ore = Amount("Ore");
    Game.TapPart("MoreCoins");
    Game.TapText("Buy ship");
    Game.Tap(Pointer::Shared().Position());
    EXPECT_TRUE(Game.RunUntil([] { return !InterfaceStage::FindText("Buy ship"); })) << GameRun::Texts();
    EXPECT_EQ(Amount("Ore"), ore - 315) << "the ship must be paid for only once";
}

TEST_F(StoreRun, ClosesWhenTheBaseIsAttacked) {
    Game.Wait(2);  // until the display has stopped moving
    Game.TapPart("MoreCoins");
    Game.TapText("Resources");
    Game.Raid(GameRun::Lasts::AS_USUAL);
    EXPECT_TRUE(Game.RunUntil([] { return !InterfaceStage::FindText("Time tokens"); })) << GameRun::Texts();
}

// A player who lacks coins in the workshop is taken to the store. All of its pages must still work.
TEST_F(StoreRun, PagesCanBeChosenWhereverThePlayerCameFrom) {
    PlayedSteps player(Game);
    player.Play(
        "mission MIS_NAV_TEC_13; set Coins 0; reload; wait 2; close; tap Workshop; wait 1; tap Refit kit; wait 1;"
        "tap Buttons/Coins; wait 1; tap Get coins; wait 1; tap Time tokens; reads finish your work sooner;"
        "lacks Refit kit; wait 1; key 27; reads Refit kit; wait 1");
    player.Play(
        "tap Buttons/Coins; wait 1; tap Get coins; wait 1; tap Resources; wait 1; tap Get more storage;"
        "reads Room for 2,000; lacks Refit kit; wait 1; close");
    player.Play(
        "tap Ships; wait 1; tap Start and speed up; wait 2; tap Buttons/Now; wait 1; tap Get coins; wait 1;"
        "tap Time tokens; reads finish your work sooner; lacks Speed up; wait 1; key 27; lacks finish your work; wait 1; close");
    player.Play(
        "set Ore 0; tap MoreCoins; wait 1; tap Resources; wait 1; tap Card/Buy; wait 1; tap Get coins; wait 1;"
        "tap Resources; reads Get more storage; wait 1; tap Card/Buy; wait 1; tap Get coins; wait 1;"
        "tap Time tokens; reads finish your work sooner; wait 1; key 27; lacks finish your work; lacks Get more storage");
    player.Play(
        "finish; set Ore 20000; wait 2; close; tap Ships; wait 1; tap Start and speed up; wait 2;"
        "tap Buttons/Now; wait 1; tap Get coins; wait 1; tap Hale's toolbox; wait 1; tap OfferDetails(Clone)/Buy; wait 2;"
        "choose PackReceived/Buttons/Inventory: Inventory; reads Materials; lacks Speed up");
}

// The player wants to repair the whole base for coins, but has too few and buys some. Then the same question must come
// again, with one price for all buildings.
TEST_F(StoreRun, ReturnsToTheOfferAfterBuyingCoins) {
    PlayedSteps steps(Game);
    steps.Play(
        "set Coins 5; raid; reads Your base was raided; wait 1; tap Get coins; wait 2; lacks Your base was raided");
    steps.Play("set Coins 100; close; reads the repair now?; wait 1; tap Buttons/Confirm; wait 2");
    for (const auto& module : doors::RootView::Base()->FindAllObjectsOf<ModuleController>())
        EXPECT_EQ(module->Health(), 1) << module->Id();
    EXPECT_EQ(Game.CountInSession("p,-1"), 1u);
}

// If there are more VIP ranks than fit, the list must begin with the player's next one.
TEST_F(StoreRun, ListOfRanksBeginsWithTheNextOne) {
    PlayedSteps player(Game);
    player.Play("bridge 3; wait 1; close; tell i,2,table.REGULAR.hasItems,1");
    for (char item = 'a'; item < 'q'; ++item) player.Play(fmt::format("tell i,2,table.REGULAR.itemDrops.{}.x,1", item));
    player.Play(
        "tell s,2,current,>/instances.base.VIP.table.REGULAR; tell s,2,next,>/instances.base.VIP.table.FURNITURE;"
        "tap Avatar; wait 1; tap Vip; wait 1");
    const SceneObject* list = InterfaceStage::Find("VIPIncentives(Clone)/Ranks/View");
    ASSERT_TRUE(list);
    EXPECT_GT(list->Get<ScrollView>()->ScrollOffset().y, 100)
        << "the list must hide the ranks that the player already has";
}

TEST_F(StoreRun, GivesAGiftOnTheNextVisit) {
    ComeAgain(1, true);
    Game.TapText("Claim");
    EXPECT_TRUE(Game.RunUntil([&] {
        int taken = 0;
        Game.Server->Change([&](server::ServerOptions&, server::World& world) {
            taken = world.Players().front()->Social.WelcomeGifts.Taken;
        });
        return taken == 1;
    })) << Game.Log.Lines();
}

}  // namespace qd
