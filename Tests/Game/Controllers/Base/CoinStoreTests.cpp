#include "Game/Controllers/Base/Store/BuyCoinsController.h"
#include "Game/Doors/Accounts.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct DeviceStore : PlatformComms {
    void RequestSKUPricing(
        Text responseId, SetStatusTextDelegate, const RequestSKUOffersList&, PricingCallback callback) override {
        Asked = responseId;
        OnPriced = std::move(callback);
    }

    void StartPurchase(
        Text, SetStatusTextDelegate, Text sku, Text, Text transaction, PurchaseCallback callback) override {
        Sold += std::string(sku) + "/" + std::string(transaction) + " ";
        OnPaid = std::move(callback);
    }

    std::string Asked, Sold;
    PricingCallback OnPriced;
    PurchaseCallback OnPaid;
};

struct CoinStoreTest : BaseTest {
    CoinStoreTest() {
        doors::Accounts::PlatformComms.SetObject(Device.Get());
        Define("BuyCoins", {{"tag", "BuyCoins"}});
        Define("Coins", {{"tag", "Coins"}});
        Define("Box", {{"tag", "MysteryBox"}, {"cur", 8}, {"max", 10}});
        Open();
    }

    void Open() {
        Store = &Make<BuyCoinsController>("19", "BuyCoins");
        Store->OnOffersReceived.Add<&CoinStoreTest::Customer::OnOffers>(Heard.Get());
        Store->OnPurchaseAnswered.Add<&CoinStoreTest::Customer::OnAnswer>(Heard.Get());
    }

    struct Customer : ZelObject {
        void OnOffers(std::string_view, bool isGood, std::string_view) { Text += isGood ? "offers " : "none "; }

        void OnAnswer(OfferResult result, std::string_view) {
            Text += result == OfferResult::Success ? "paid " : "not_paid ";
        }

        std::string Text;
    };

    void Do(std::string_view step) {
        const auto pay = [&](OfferResult result) {
            if (Device->OnPaid) Device->OnPaid->Process({"", result, ""});
        };
        if (step == "ask") Request = Store->RequestOffers();
        else if (step == "offers") {
            Set("19", "trans_id", ++Transaction);
            Tell("v,19,off," + Request + R"(,0,{"groupid":"g","offers":{"a":{"sku":"coins_30","coins":30}}})");
        } else if (step == "prices") {
            OfferPricingResponse prices;
            prices.responseId = Device->Asked;
            prices.offers.push_back({"", "coins_30", "Free"});
            // prices are only sent once
            if (const auto answer = std::exchange(Device->OnPriced, nullptr)) answer->Process(prices);
        } else if (step == "buy") Store->RequestPurchase("a");
        else if (step == "pays") pay(OfferResult::Success);
        else if (step == "fails") pay(OfferResult::Fail);
        else if (step == "coins") Store->CompletedTransaction();
        else if (step == "leave") Store->CancelCurrentTransation();
        else if (step == "reload") {
            Store->Dispose();
            Open();
        } else if (step == "wait" || step == "forever")
            for (int i = step == "wait" ? 31 : 601; i > 0; --i) Wait(1);
        else if (step == "sleep") Wait(3600);
        else ADD_FAILURE() << "unknown step: " << step;
    }

    const Ref<DeviceStore> Device = New<DeviceStore>();
    const Ref<Customer> Heard = New<Customer>();
    Ref<BuyCoinsController> Store;
    std::string Request;
    int Transaction = 0;
};

}  // namespace

// Tests each step of a purchase, and what can happen in place of the next one. When a payment has begun, the purchase
// may only be cancelled if the payment fails. Nothing may be paid twice, and the player mustn't wait forever.
TEST_F(CoinStoreTest, NeverCancelsAPurchaseThatMayHaveBeenPaid) {
    const struct {
        const char *Steps, *Heard, *Sold;
        bool IsCancelled;
    } ROWS[] = {
        {"ask offers prices buy pays coins leave", "offers paid ", "coins_30/1 ", false},
        {"ask wait offers", "none ", "", false}, {"ask offers wait prices buy", "none ", "", false},
        {"ask sleep offers sleep prices buy sleep pays sleep coins", "offers paid ", "coins_30/1 ", false},
        {"ask leave", "", "", false}, {"ask offers prices leave", "offers ", "", true},
        {"ask offers prices buy leave pays", "offers paid ", "coins_30/1 ", false},
        {"ask offers prices buy pays leave coins", "offers paid ", "coins_30/1 ", false},
        {"ask offers prices buy fails leave", "offers not_paid ", "coins_30/1 ", true},
        {"ask offers prices buy buy", "offers ", "coins_30/1 ", false},
        {"ask offers prices buy ask offers prices buy", "offers offers ", "coins_30/1 ", false},
        {"ask offers prices buy reload pays leave", "offers ", "coins_30/1 ", false},
        {"ask offers prices buy forever ask offers prices buy", "offers not_paid offers ", "coins_30/1 coins_30/2 ",
            false},
        {"ask ask offers prices buy", "offers ", "coins_30/1 ", false},
        {"ask offers prices buy offers prices pays", "offers paid ", "coins_30/1 ",
            false},  // the server sends the same message twice
    };

    for (const auto& row : ROWS) {
        TakeOrders();
        Heard->Text.clear(), Device->Sold.clear();
        Device->OnPriced = nullptr, Device->OnPaid = nullptr;
        Transaction = 0;
        for (const std::string_view step : Split(row.Steps, ' ')) Do(step);
        EXPECT_EQ(Heard->Text, row.Heard) << row.Steps;
        EXPECT_EQ(Device->Sold, row.Sold) << row.Steps;
        EXPECT_EQ(TakeOrders().find("ct ") != std::string::npos, row.IsCancelled) << row.Steps;
        Store->Dispose();
        Open();
    }
}

TEST_F(CoinStoreTest, ShowsTheCoinsAndBonusesOfAnOffer) {
    const struct {
        const char *Offer, *Shown;
    } ROWS[] = {
        {R"({"coins":1000,"bonuses":[{"item":"Coins","quantity":500}]})", "1500 500 0"},
        {R"({"coins":"20","bonuses":[{"item":"Box","quantity":5},{"item":"Gone","quantity":1}]})", "20 0 1 2"},
        {R"({"coins":0,"bonuses":[{"item":"Gone","quantity":5}]})", "none"},
        {R"(7)", "none"},
    };

    for (const auto& [offer, shown] : ROWS) {
        Do("ask");
        EXPECT_EQ(Tell("v,19,off," + Request + R"(,60,{"offers":{"a":)" + offer + "}}"), "taken") << offer;
        std::string text = "none";
        if (Store->FindOffer("a"))
            text = Shown(
                "[instances.base.19.offers.a.grossCoins] [instances.base.19.offers.a.grossBonusCoins] "
                "[instances.base.19.offers.a.numBonuses]");
        if (Shown("[instances.base.19.offers.a.numBonuses]") == "1")
            text += Shown(" [instances.base.19.offers.a.bonuses.0.quantity]");
        EXPECT_EQ(text, shown) << offer;
    }
    Do("ask");
    EXPECT_EQ(Tell("v,19,off," + Request + ",0,{\"offers\""), "bad");
    EXPECT_EQ(Tell("v,19,off,other,0,{}"), "taken") << "the answer to an older request must not count as a bad line";
}

}  // namespace qd
