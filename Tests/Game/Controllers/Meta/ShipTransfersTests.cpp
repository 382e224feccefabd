#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/ShipTransfers.h"
#include "Game/Doors/RootView.h"
#include "Platform/Base/Random.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

// The player has two fleets and five ships. The server only answers when the test calls `Answer`.
struct ShipTransfersTest : BaseTest {
    ShipTransfersTest() {
        doors::RootView::Base.SetObject(Base.Get());
        Define("HullA", {{"tag", "Hull"}});
        Define("EmptyHull", {{"tag", "Hull"}});
        Define("Fleet", {{"tag", "Fleet"}});
        Define("RepairYardA", {{"tag", "RepairYard"}});
        Tell("t,31,RepairYardA");
        Tell("t,12,EmptyHull");
        for (const char* fleet : {"60", "61"}) {
            Tell(std::string("t,") + fleet + ",Fleet");
            for (int slot = 0; slot < 3; ++slot) Tell(std::string("e,") + fleet + "," + std::to_string(slot) + ",12");
        }
        for (int id = 50; id < 55; ++id) Tell("t," + std::to_string(id) + ",HullA");
        Moves->OnEnded.Add<&ShipTransfersTest::Diary::OnEnded>(Heard.Get());
        TakeOrders();
    }

    ~ShipTransfersTest() override {
        Moves->Dispose();
        doors::RootView::Base.Clear();
    }

    BaseShipController& Ship(const std::string& id) const { return *Base->FindObj<BaseShipController>(id); }

    BaseFleetController& Fleet(const std::string& id) const { return *Base->FindObj<BaseFleetController>(id); }

    // Carries out the client's next order, or refuses it. Returns false if there is none.
    bool Answer(bool isRefused = false) {
        const std::string orders = TakeOrders();
        for (const std::string_view order : Split(orders, '\n')) {
            if (order.empty()) continue;
            EXPECT_TRUE(order.starts_with("c 31 e,")) << order;
            if (isRefused) doors::RootView::OnActionDenied.Raise("31", "busy");
            else Tell(order.substr(5));
        }
        return !orders.empty();
    }

    std::string Places() const {  // returns a text such as "50:60.1", for the ship 50 in the fleet 60 and the slot 1
        std::string text;
        for (const char* fleet : {"60", "61"})
            for (const auto& [slot, ship] : Fleet(fleet).GetFleetShips())
                if (ship->IsAvailableShip()) text += ship->Id() + ":" + fleet + "." + std::to_string(slot) + " ";
        return text;
    }

    struct Diary : ZelObject {
        void OnEnded(bool isDone) { Text += isDone ? "done " : "given up "; }

        std::string Take() { return std::exchange(Text, {}); }

        std::string Text;
    };

    const Ref<Diary> Heard = New<Diary>();
    const Ref<ShipTransfers> Moves = New<ShipTransfers>();
};

}  // namespace

TEST_F(ShipTransfersTest, ShipsMoveAndSwapSlots) {
    EXPECT_TRUE(Moves->Put(Ship("50"), Fleet("60"), 0));
    EXPECT_FALSE(Moves->Put(Ship("51"), Fleet("60"), 1)) << "a second move must not begin during the first one";
    while (Answer()) {}
    EXPECT_TRUE(Moves->Put(Ship("51"), Fleet("61"), 2));
    while (Answer()) {}
    EXPECT_EQ(Places(), "50:60.0 51:61.2 ");
    EXPECT_TRUE(Moves->Put(Ship("50"), Fleet("61"), 2));
    while (Answer()) {}
    EXPECT_EQ(Places(), "51:60.0 50:61.2 ");
    EXPECT_TRUE(Moves->TakeOut(Ship("51")));
    while (Answer()) {}
    EXPECT_EQ(Places(), "50:61.2 ");
    EXPECT_EQ(Heard->Take(), "done done done done ");
}

TEST_F(ShipTransfersTest, GivesUpWhenRefusedOrUnanswered) {
    ASSERT_TRUE(Moves->Put(Ship("50"), Fleet("60"), 0));
    Answer(true);
    EXPECT_EQ(Heard->Take(), "given up ");
    Tell("e,60,0,51");
    EXPECT_EQ(TakeOrders(), "") << "a later change of the slot must not send an order";
    ASSERT_TRUE(Moves->Put(Ship("50"), Fleet("61"), 0));
    Wait(100);  // so long a frame means that the device has slept
    for (int i = 0; i < 58; ++i) Wait(1);
    EXPECT_TRUE(Moves->IsUnderWay()) << "a late answer must not end the move";
    for (int i = 0; i < 2; ++i) Wait(1);
    EXPECT_EQ(Heard->Take(), "given up ");
    ASSERT_TRUE(Moves->Put(Ship("51"), Fleet("61"), 0));
    for (int i = 0; i < 11; ++i) Wait(1);
    EXPECT_FALSE(Moves->Put(Ship("52"), Fleet("60"), -1));
    EXPECT_TRUE(Moves->IsUnderWay()) << "an impossible move must not end the one that is under way";
    EXPECT_TRUE(Moves->Put(Ship("52"), Fleet("60"), 1))
        << "after a message about the missing answer, another move must be possible";
    Moves->Dispose();  // the dialog was closed
    Answer();
    EXPECT_EQ(TakeOrders(), "");
}

TEST_F(ShipTransfersTest, AShipReturnsToItsSlotIfItsMoveIsRefused) {
    Tell("e,60,1,50");
    Tell("e,61,2,51");
    ASSERT_TRUE(Moves->Put(Ship("50"), Fleet("61"), 2));
    Answer();
    EXPECT_EQ(Places(), "51:61.2 ");
    Answer(true);
    while (Answer()) {}
    EXPECT_EQ(Places(), "50:60.1 51:61.2 ");
    EXPECT_EQ(Heard->Take(), "given up ");
    ASSERT_TRUE(Moves->Put(Ship("50"), Fleet("61"), 0));
    Answer();
    Tell("e,60,1,52");  // changed on the player's other device
    Answer(true);
    while (Answer()) {}
    EXPECT_EQ(Places(), "52:60.1 51:61.2 ");
    ASSERT_TRUE(Moves->Put(Ship("52"), Fleet("61"), 2));
    for (const bool isRefused : {false, false, true}) Answer(isRefused);  // the order for the other ship is refused
    while (Answer()) {}
    EXPECT_EQ(Places(), "52:60.1 51:61.2 ");
}

TEST_F(ShipTransfersTest, AMoveContinuesAfterItsDialogHasClosed) {
    Tell("e,60,0,50");
    Tell("e,61,2,51");
    Ref<ShipTransfers> moves = New<ShipTransfers>();
    ASSERT_TRUE(moves->Put(Ship("50"), Fleet("61"), 2));
    moves->FinishInBackground();
    moves = nullptr;
    while (Answer()) {}
    EXPECT_EQ(Places(), "51:60.0 50:61.2 ");
}

TEST_F(ShipTransfersTest, DoesNotMoveShipsOfFleetsThatAreAway) {
    Tell("e,60,0,50");

    const struct {
        const char* State;
        bool CanMove;
    } ROWS[] = {
        {"deployed", false}, {"docking", false}, {"customcombat", false}, {"repairing", false}, {"damaged", true}};

    for (const auto& row : ROWS) {
        Set("60", "state", row.State);
        EXPECT_EQ(ShipTransfers::CanMove(&Ship("50")), row.CanMove) << row.State;
        EXPECT_TRUE(ShipTransfers::CanMove(&Ship("51")));
        EXPECT_EQ(Moves->TakeOut(Ship("50")), row.CanMove) << row.State;
    }
    EXPECT_FALSE(ShipTransfers::CanMove(&Ship("12"))) << "a placeholder must not be moved, since it is no ship";
}

// Whatever is ordered, refused or answered late: each ship must be in at most one slot, and ships without an order
// mustn't move.
TEST_F(ShipTransfersTest, EachShipIsInAtMostOneSlotAfterRandomMoves) {
    Random random(7);
    for (int round = 0; round < 400; ++round) {
        const std::string ship = std::to_string(50 + random.Range(0, 5)), fleet = random.Range(0, 2) ? "60" : "61",
                          before = Places();
        const int slot = random.Range(0, 3);
        const auto ships = Fleet(fleet).GetFleetShips();
        const std::string other = ships.at(slot)->Id();
        const bool isTaken = random.Range(0, 4) ? Moves->Put(Ship(ship), Fleet(fleet), slot)
                                                : Moves->TakeOut(Ship(ship));
        for (int answers = random.Range(0, 5); answers > 0 && Answer(random.Range(0, 10) == 0); --answers) {}
        if (random.Range(0, 4) == 0)
            for (int i = 0; i < 61; ++i) Wait(1);
        while (Answer()) {}
        EXPECT_FALSE(Moves->IsUnderWay());
        const std::string after = Places();
        for (int id = 50; id < 55; ++id) {
            const std::string name = std::to_string(id) + ":";
            const size_t at = after.find(name), had = before.find(name);
            EXPECT_TRUE(at == after.npos || after.find(name, at + 1) == after.npos) << after;
            EXPECT_EQ(at != after.npos, Ship(std::to_string(id)).IsInFleet()) << after;
            const std::string now = at == after.npos ? "" : after.substr(at, 8),
                              then = had == before.npos ? "" : before.substr(had, 8);
            EXPECT_TRUE(now == then || (isTaken && (name == ship + ":" || name == other + ":")))
                << name << " was moved";
        }
    }
}

}  // namespace qd
