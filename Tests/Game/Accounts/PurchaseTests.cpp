#include "Game/Accounts/AndroidPlatformComms.h"
#include "Platform/Device/Phone.h"
#include "Tests/Game/Comms/ScriptedGateway.h"
#include "Tests/Support/CapturedLog.h"

namespace qd {
namespace {

// A store that does nothing itself. The test raises its events.
struct SilentStore : Store {
    void Start(std::string_view) override {}

    void Query(const std::vector<std::string>&) override {}

    void Purchase(std::string_view id) override { (Asked += "buy ") += std::string(id) + "; "; }

    void Consume(std::string_view id) override { (Asked += "consume ") += std::string(id) + "; "; }

    std::string Asked;
};

struct Customer : ZelObject {
    void OnPurchased(const OfferPurchaseResponse& response) {
        ((Heard += response.responseId) += " ") += std::string(EnumName(response.Result)) + "; ";
    }

    std::string Heard;
};

StorePurchase Bought(std::string_view id) { return {"{\"token\":\"SeCrEt\"}", "SeCrEt", std::string(id), "order"}; }

}  // namespace

// Two purchases run at the same time. Each must get the answer to its own receipt, in any order. Repeated answers
// mustn't have an effect.
TEST(AndroidPlatformComms, AnswersPurchasesOnceAndConsumesOnlyAcceptedOnes) {
    ScriptedGateway gateway;
    const auto session = New<SignedIn>(gateway);
    ASSERT_TRUE(session->Enter());
    CapturedLog log;
    const auto store = New<SilentStore>();
    Phone::Store = store;
    const auto framework = New<FrameworkGatewayConnection>(*session->Provider);
    const auto comms = New<AndroidPlatformComms>();
    comms->SetFrameworkComms(framework.Get());
    comms->DynamicOffers(1);
    comms->DynamicOffers(1);  // called twice; each event must still be handled only once
    const auto customer = New<Customer>();
    auto start = [&](std::string_view id, std::string_view sku) {
        comms->StartPurchase(id, nullptr, sku, "offer", "7",
            CallWith<const OfferPurchaseResponse&>::Make<&Customer::OnPurchased>(customer.Get()));
        session->TakeSaid();  // waits until everything was sent
    };
    auto answer = [&](size_t request, bool success, std::string_view data) {
        gateway.AnswerFramework(request, success, data);
    };
    auto asked = [&](std::string_view all) { return session->RunUntil([&] { return store->Asked == all; }); };

    start("first", "a");   // the first request to the server
    start("second", "b");  // the second request
    answer(1, true, R"({"topupid":1,"responseid":1,"sku":"b"})");
    answer(0, true, R"({"topupid":2,"responseid":1,"sku":"a"})");
    ASSERT_TRUE(asked("buy b; buy a; ")) << store->Asked;
    store->OnPurchased.Raise(Bought("a"));  // the third request
    session->TakeSaid();
    store->OnPurchased.Raise(Bought("b"));  // the fourth request
    session->TakeSaid();
    answer(3, false, {});
    ASSERT_TRUE(session->RunUntil([&] { return customer->Heard == "second Fail; "; })) << customer->Heard;
    answer(2, true, R"({"productid":"a","price":"4.99"})");
    ASSERT_TRUE(session->RunUntil([&] { return customer->Heard == "second Fail; first Success; "; }))
        << customer->Heard;
    ASSERT_TRUE(asked("buy b; buy a; consume a; ")) << store->Asked;

    store->OnPurchaseFailed.Raise("late", 1);  // nobody waits for this any more
    // the player has paid, so there must be a fifth request, though nobody waits for it
    store->OnPurchased.Raise(Bought("b"));
    EXPECT_NE(session->TakeSaidText().find("post_googlepayment"), std::string::npos);
    answer(4, true, R"({"productid":"b","price":"4.99"})");
    ASSERT_TRUE(asked("buy b; buy a; consume a; consume b; ")) << store->Asked;
    EXPECT_EQ(customer->Heard, "second Fail; first Success; ");
    EXPECT_EQ((log.Lines() + log.Reports()).find("SeCrEt"), std::string::npos) << log.Lines();
    comms->Dispose();
    Phone::Clear();
}

}  // namespace qd
