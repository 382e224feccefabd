#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct PendingOrderTest : BaseTest {
    PendingOrderTest() {
        Define("Ore", {{"tag", "Resource"}});
        Define("Coins", {{"tag", "Coins"}});
        Define("Hut", {{"tag", "Hut"}});
        for (const char* id : {"1", "2"}) Make(id, "Hut");
        Make("4", "Ore");
        Make("9", "Coins");
    }

    ~PendingOrderTest() override { doors::RootView::OnFullBaseDataLoaded.Raise(); }  // ends orders that still wait

    // Orders an upgrade. The value that the order changes is used to recognise its answer.
    bool Order(const std::string& what) {
        return PendingOrder::Send(
            "[/instances.base." + what + ".stateTag]", [&] { Base->BaseComms()->Upgrade(what, false); },
            Call::Make<&Buttons::OnEnd>(Ended.Get(), what));
    }

    // Waits second by second, since a long frame would mean that the device has slept.
    void Wait(double seconds) {
        for (; seconds > 0; --seconds) BaseTest::Wait(1);
    }

    // Sends messages from the server. ACK and REFUSAL stand for real ones.
    void Hear(std::string_view lines) {
        for (const std::string_view line : Split(lines, ' ')) {
            if (line == "REFUSAL") doors::RootView::OnActionDenied.Raise("33", "busy");
            else if (line == "ACK") Tell("v,-1,gettut,1");
            else if (!line.empty()) Tell(line);
            Base->Update(0);
        }
    }

    struct Buttons : ZelObject {
        void OnEnd(std::string_view what) { Text += what; }
        std::string Text;
    };
    const Ref<Buttons> Ended = New<Buttons>();
};

}  // namespace

// Several orders are sent before the first answer. The answer to an order comes after the acknowledgement of the order
// before it, and before its own.
TEST_F(PendingOrderTest, EndsOnlyWithItsOwnAnswer) {
    const struct {
        const char *What, *Told, *Ended;
    } ROWS[] = {
        {"the first order is acknowledged later", "i,4,cur,1", ""},
        {"the first order is done", "i,4,cur,2 ACK", "1"},
        {"nothing has come of the second order yet", "i,4,cur,3 ACK ACK", "1"},
        {"both orders are answered", "i,4,cur,4 ACK i,9,cur,4 ACK", "12"},
        {"the changes come late", "ACK ACK i,4,cur,5", "12"},
        {"the second order is refused", "i,4,cur,6 ACK REFUSAL ACK", "12"},
        {"the first order is refused", "REFUSAL ACK ACK", "1"},
        {"a new object appears", "t,50,Hut ACK ACK", "1"},
        {"the named value changes", "ACK s,2,stateTag,upgrade ACK", "2"},
        {"the server sends all data again", "ANEW", "12"},
    };
    for (const auto& row : ROWS) {
        Ended->Text.clear();
        EXPECT_TRUE(Order("1") && Order("2")) << row.What;
        if (std::string_view(row.Told) == "ANEW") doors::RootView::OnFullBaseDataLoaded.Raise();
        else Hear(row.Told);
        EXPECT_EQ(Ended->Text, row.Ended) << row.What;
        doors::RootView::OnFullBaseDataLoaded.Raise();
        for (auto left = Split(row.Told, 'P').size(); left < 3; ++left) Hear("ACK");
    }
}

TEST_F(PendingOrderTest, CannotBeSentAgainWhileAnAnswerMayArrive) {
    const Ref<PendingOrder> taking = New<PendingOrder>();
    const auto begin = [&] { return taking->Begin("7", Call::Make<&Buttons::OnEnd>(Ended.Get(), "taking ")); };
    EXPECT_TRUE(Order("1") && begin());
    TakeOrders();
    Wait(PendingOrder::TIMEOUT + 1);
    EXPECT_FALSE(Order("1") || begin()) << "no order may be sent again while the first ones may still arrive";
    EXPECT_EQ(TakeOrders(), "");
    Hear("ACK");
    EXPECT_EQ(Ended->Text, "1") << "the second order must wait for its own acknowledgement";
    Hear("ACK");
    EXPECT_EQ(Ended->Text, "1taking ");
    EXPECT_TRUE(Order("1") && begin());
    for (int i = 0; i < 2; ++i) Wait(PendingOrder::MAX_WAIT);
    EXPECT_FALSE(Order("1") || begin()) << "no order may be sent again without an answer, however long it takes";
    doors::RootView::OnFullBaseDataLoaded.Raise();
    EXPECT_TRUE(Order("1") && begin()) << "both orders must be possible in a new session";
}

TEST_F(PendingOrderTest, ReportsItsResultOnlyAfterABattle) {
    struct Screen : ZelObject {
        ViewType Shown() const { return View; }
        ViewType View = ViewType::Combat;
    };
    const auto screen = New<Screen>();
    doors::RootView::CurrentViewType.Set<&Screen::Shown>(screen.Get());
    EXPECT_TRUE(Order("1"));
    Hear("ACK");
    for (int i = 0; i < 3; ++i) Wait(PendingOrder::TIMEOUT);
    EXPECT_EQ(Ended->Text, "") << "the result must not be reported during a battle";
    screen->View = ViewType::Base;
    Wait(2);
    EXPECT_EQ(Ended->Text, "1");
}

TEST_F(PendingOrderTest, DoesNotWaitIfNothingWasSent) {
    const auto drop = [&] { return PendingOrder::Send("[/instances.base.1.stateTag]", [] {}); };
    EXPECT_FALSE(drop());
    EXPECT_TRUE(Order("1"));
}

}  // namespace qd
