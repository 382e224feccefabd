// The client asks the server for a design of a ship. Whatever the answer is, the request must end, and the next one
// must be sent.
#include "Game/Controllers/Base/Ships/OpenDesignRequest.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Doors/RootView.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

// A fixture that tests create as a local object, which the empty TestBody makes possible. So a
// table can have a fresh base for each row, and the using line opens the members that plain
// functions need.
struct DesignStage : BaseTest {
    void TestBody() override {}

    using BaseTest::Base, BaseTest::Set, BaseTest::TakeOrders, BaseTest::Wait;

    DesignStage() {
        // The base is also set globally, since the request gets none as an argument. The
        // destructor clears it again, after the request has been disposed of.
        doors::RootView::Base.SetObject(Base.Get());
        Define("EmptyHull", {{"tag", "Hull"}});
        Define("HullA", {{"tag", "Hull"}, {"maxMass", 100}});
        Define("HullB", {{"tag", "Hull"}, {"maxMass", 100}});
        Define("FactoryA", {{"tag", "ShipFactory"}});
        for (const char* line : {"t,12,EmptyHull", "t,32,FactoryA", "t,50,HullA", "t,70,HullA", "t,71,HullB"})
            Tell(line);
        // Heard and Request are initialized before this body runs, although they are declared
        // further down.
        Request->OnOpened.Add<&Diary::OnOpened>(Heard.Get());
        Request->OnFailed.Add<&Diary::OnFailed>(Heard.Get());
        // Drops any orders from the setup, so that tests compare only their own.
        TakeOrders();
    }

    ~DesignStage() override {
        Request->Dispose();
        doors::RootView::Base.Clear();
    }

    // Opens a design, as the server does. `original` is the ship 50, or one of the examples 70 and 71.
    void Open(const std::string& id, const std::string& original) const {
        // The new object is linked to its original before the last line announces the design.
        // Open("99", "50") links 99 to the ship 50 and ends with "v,99,rh" for a refit, while an
        // example such as 70 ends with "v,99,eh".
        Tell("t," + id + ",EditHullEquipment");
        Set(id, "_inherits", ">/instances.base." + original);
        Tell("v," + id + (original == "50" ? ",rh" : ",eh"));
    }

    struct Diary : ZelObject {
        void OnOpened(EditHullController& design) { Text += design.Id() + " "; }

        void OnFailed() { Text += "failed "; }

        std::string Text;
    };

    const Ref<Diary> Heard = New<Diary>();
    const Ref<OpenDesignRequest> Request = New<OpenDesignRequest>();
};

}  // namespace

TEST(OpenDesignRequest, EndsWhetherOrNotTheServerAnswers) {
    using Step = void (*)(DesignStage&);

    // Steps run in order after the request has been sent. Heard collects what the listeners were
    // told: the id of an opened design or "failed".
    struct Row {
        const char* Name;
        bool IsRefit;
        std::vector<Step> Steps;
        const char *Heard, *Orders;  // the orders that are sent after the request itself
        int Open = 0;                // how many designs remain
    };

    // Awaited is "50" for a refit. Otherwise the answer is based on 70, which has the requested
    // HullA.
    const Step opens = [](DesignStage& test) { test.Open("99", test.Request->Awaited() == "50" ? "50" : "70"); };
    // The request goes to the factory 32, so a refusal that names 32 ends it. One that names 50
    // belongs to something else and must leave it waiting, even if 50 is the ship to be refitted.
    const Step refuses = [](DesignStage&) { doors::RootView::OnActionDenied.Raise("32", "busy"); };
    const Step refusesOther = [](DesignStage&) { doors::RootView::OnActionDenied.Raise("50", "busy"); };
    // Eleven separate seconds are still within the time limit, but the 61 of `waitsLong` are
    // beyond it.
    const Step waits = [](DesignStage& test) {
        for (int i = 0; i < 11; ++i) test.Wait(1);
    };
    // A single step of 100 seconds stands for a sleeping device. It must not use up the time
    // limit, though 61 single seconds do.
    const Step sleeps = [](DesignStage& test) { test.Wait(100); };
    const Step waitsLong = [](DesignStage& test) {
        for (int i = 0; i < 61; ++i) test.Wait(1);
    };
    // Names the original itself instead of asking Awaited, because the request is already over
    // when this step runs.
    const Step comesLate = [](DesignStage& test) { test.Open("99", "70"); };
    // The ship 71 has HullB, so its design isn't the answer to a request for HullA, and the
    // listeners aren't told about it.
    const Step opensOther = [](DesignStage& test) { test.Open("98", "71"); };
    const Step leaves = [](DesignStage& test) { test.Request->Leave(); };
    const Step asksAgain = [](DesignStage& test) {
        EXPECT_FALSE(test.Request->Ask("HullB", false))
            << "a second design must not be requested while the first one is awaited";
    };
    // A design that nobody waits for any more is closed with "c 99 c", or it would stay open on
    // the server. After Leave, neither a refusal nor a late design is reported to the listeners.
    const Row rows[] = {
        {"the design opens", false, {opens}, "99 ", "", 1},
        {"a refit opens", true, {opens}, "99 ", "", 1},
        {"the device sleeps before the answer", true, {sleeps, opens}, "99 ", "", 1},
        {"the request is refused", false, {refuses}, "failed ", ""},
        {"a refit is refused", true, {refuses}, "failed ", ""},
        {"something else is refused", true, {refusesOther, opens}, "99 ", "", 1},
        {"the design opens late", false, {waits, opens}, "99 ", "", 1},
        {"the design opens much too late", false, {waitsLong, comesLate}, "failed ", "c 99 c\n"},
        {"another hull's design opens first", false, {opensOther, opens}, "99 ", "", 1},
        {"the player leaves before the design opens", false, {leaves, comesLate}, "", "c 99 c\n"},
        {"the player leaves, then the request is refused", false, {leaves, refuses}, "", ""},
        {"the player leaves, then the refit is refused", true, {leaves, refuses}, "", ""},
        {"the player asks for another hull meanwhile", false, {asksAgain, opens}, "99 ", "", 1},
    };
    for (const Row& row : rows) {
        DesignStage test;
        ASSERT_TRUE(test.Request->Ask(row.IsRefit ? "50" : "HullA", row.IsRefit)) << row.Name;
        EXPECT_EQ(test.TakeOrders(), row.IsRefit ? "c 32 f,50\n" : "c 32 e,HullA\n") << row.Name;
        for (const Step step : row.Steps) step(test);
        EXPECT_EQ(test.Heard->Text, row.Heard) << row.Name;
        EXPECT_EQ(test.TakeOrders(), row.Orders) << row.Name;
        EXPECT_EQ(static_cast<int>(test.Base->FindAllObjectsOf<EditHullController>().size()), row.Open) << row.Name;
        // The old request still exists at this point, whether it opened, failed or was left. It
        // must not keep a new one from being sent.
        const auto next = New<OpenDesignRequest>();  // the next request must work
        EXPECT_TRUE(next->Ask("50", true)) << row.Name;
        EXPECT_EQ(test.TakeOrders(), "c 32 f,50\n") << row.Name;
        next->Dispose();
    }
}

TEST(OpenDesignRequest, KeepsTheDesignWhenItsOrderIsRefused) {
    DesignStage test;
    test.Open("99", "70");
    const Ref<EditHullController> design = test.Base->FindObj<EditHullController>("99");
    // The first call marks the design as ordered, so the second one sends nothing. The refusal for
    // 99 removes the mark but keeps the design, and then BuildShip(true) can send "c 99 y,1".
    design->BuildShip(false);
    design->BuildShip(true);
    EXPECT_EQ(test.TakeOrders(), "c 99 y,0\n") << "the ship must be ordered only once";
    doors::RootView::OnActionDenied.Raise("99", "res");
    EXPECT_FALSE(design->IsOrdered());
    EXPECT_FALSE(design->IsDisposed());
    design->BuildShip(true);
    test.Set("32", "constructingId", 50);
    EXPECT_TRUE(design->IsDisposed()) << "the design must end when the factory begins to build it";
    EXPECT_EQ(test.TakeOrders(), "c 99 y,1\n");

    test.Open("98", "70");
    const Ref<EditHullController> other = test.Base->FindObj<EditHullController>("98");
    other->BuildShip(false);
    // Leaving while an order is open is only remembered. The refusal then ends the design and
    // sends "c 98 c", whereas the refusal above, without Leave, kept the design open.
    other->Leave();
    EXPECT_FALSE(other->IsDisposed()) << "the design must stay until its order is answered";
    doors::RootView::OnActionDenied.Raise("98", "busy");
    EXPECT_TRUE(other->IsDisposed());
    EXPECT_EQ(test.TakeOrders(), "c 98 y,0\nc 98 c\n");
}

// The player buys resources for a design and leaves. The design must stay until the server has answered.
TEST(OpenDesignRequest, KeepsTheDesignUntilThePurchaseOfResourcesIsAnswered) {
    DesignStage test;
    test.Open("99", "70");
    const Ref<EditHullController> design = test.Base->FindObj<EditHullController>("99");
    design->BuyResourcesAndBuild();
    // From here on, the design waits for a purchase, so a factory that begins to build doesn't end
    // it. The last part of this test leaves this call out, and there the same change ends the
    // design.
    design->NoteOffer();
    test.Set("32", "constructingId", 50);
    EXPECT_FALSE(design->IsDisposed()) << "a ship that was ordered on another device must not end the design";
    // Names the object whose answer counts. The refusal for 21 therefore ends the order though the
    // design is 99, and the purchase has to be awaited anew before the next attempt.
    design->AwaitBought("21");
    doors::RootView::OnActionDenied.Raise("21", "res");
    EXPECT_FALSE(design->IsOrdered());
    design->AwaitBought("21");
    design->Leave();
    EXPECT_FALSE(design->IsDisposed());
    // This time the purchase is awaited, so the start of construction counts as its success and
    // ends the design. No "c 99 c" follows, though the player has left.
    test.Set("32", "constructingId", 70);
    EXPECT_TRUE(design->IsDisposed());
    EXPECT_EQ(test.TakeOrders(), "c 99 pr\n");

    test.Open("98", "70");
    const Ref<EditHullController> other = test.Base->FindObj<EditHullController>("98");
    other->BuyResourcesAndBuild();
    test.Set("32", "constructingId", 71);
    EXPECT_TRUE(other->IsDisposed()) << "the design must end when the factory begins, if no resources had to be bought";
}

}  // namespace qd
