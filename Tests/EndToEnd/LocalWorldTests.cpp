// Tests the client's connections and services with the local server, without the interface.
#include "Game/Accounts/AndroidPlatformComms.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Lib/Core/ClientProperties.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "LocalServer/GatewaySession.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Device/Desktop.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include "QDProto/Gateway.h"
#include "Tests/Game/Comms/Messengers.h"
#include "Tests/LocalServer/Veteran.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/HttpsServer.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

// A new guest, connected to the base.
struct Guest : ZelObject {
    explicit Guest(const std::function<void(server::ServerOptions&, server::World&)>& change = [](auto&, auto&) {}) {
        std::string problem;
        Server = server::LocalServer::Open({}, problem);
        Server->Change([](server::ServerOptions&, server::World& world) { BeginAsVeteran(world.Starter()); });
        Server->Change(change);
        SetRootCertificates(Server->Certificate());
        Config::Inst().InitServerConfigData(Server->ClientConfiguration());
        Words->ListenTo(*Base);
        Provider->OnConnectionChanged.Add<&Guest::OnConnected>(this);
        Provider->OnAuthenticated.Add<&Guest::OnAuthenticated>(this);
        Provider->OnBroadcastMessage.Add<&Guest::OnBroadcast>(this);
        CommsEvents::OnCommsDisconnection.Add<&Guest::OnLoss>(this);
        const Config& config = Config::Inst();
        Provider->Connect(
            config.GATEWAY_SERVER_HOSTNAME_SSL, config.GATEWAY_SERVER_IP_SSL, config.GATEWAY_SERVER_PORTS_SSL());
    }

    ~Guest() override {
        Provider->Dispose();
        Server->Close();
        SetRootCertificates({});
    }

    void OnConnected() {
        Provider->Authenticate(ClientProperties::GetDevicePlatform(), proto::AuthPlatform::guest,
            ClientProperties::GetDistributionPlatform(), "guestid", Token, "");
    }

    void OnAuthenticated(const proto::AuthenticationResponse& response) {
        IsNew = response.isNew;
        Node = *response.redirectNodeId;
        Token = (*response.code).substr((*response.code).find('|') + 1);
        Base->ConnectToBase("1000");
    }

    void OnBroadcast(int type, std::string_view text) { (Words->Heard += "broadcast " + ToText(type) + " ") += text; }

    void OnLoss() { IsLost = true; }

    bool RunUntil(const std::function<bool()>& isDone) {
        return RunFramesUntil([&] { return Provider->Update(), isDone(); });
    }

    bool Hears(std::string_view line) {
        return RunUntil([&] { return Words->Heard.find(line) != std::string::npos; });
    }

    Ref<server::LocalServer> Server;
    Ref<GameServiceProvider> Provider = New<GameServiceProvider>();
    Ref<Messenger> Words = New<Messenger>();
    Ref<BaseGatewayConnection> Base = New<BaseGatewayConnection>(*Provider);
    Ref<FrameworkGatewayConnection> Framework = New<FrameworkGatewayConnection>(*Provider);
    std::string Token;
    std::string Node;
    bool IsNew = false, IsLost = false;
};

// Buys a product in the same way as the coin store, and records the result.
struct Buyer : ZelObject {
    void OnStatus(std::string_view) {}

    void OnPriced(const OfferPricingResponse& response) {
        (Heard += EnumName(response.Result)) += " " + response.ErrorMessage + "; ";
    }

    void OnPurchased(const OfferPurchaseResponse& response) {
        (Heard += EnumName(response.Result)) += " " + response.ErrorMessage + "; ";
    }

    void OnStore() { HasAnswered = true; }

    void OnInventory(const std::vector<StorePurchase>& owned, const std::vector<StoreProduct>&) {
        HasAnswered = true;
        Owned = owned.size();
    }

    std::string Heard;
    bool HasAnswered = false;
    size_t Owned = 0;
};

}  // namespace

TEST(LocalWorldSession, GuestSignsInAndSeesTheBase) {
    CapturedLog log;
    const auto guest = New<Guest>();
    ASSERT_TRUE(guest->Hears("base ista|0\n")) << log.Lines() << guest->Server->GetTranscript().Text();
    EXPECT_TRUE(guest->IsNew);
    guest->Base->ViewBase(true);
    ASSERT_TRUE(guest->Hears("base hs\n"));
    for (std::string_view line :
        {"base s|3|playerId|1001\n", "base i|4|cur|1500\n", "base t|60|Fleet\n", "base e|60|0|50\n"})
        EXPECT_TRUE(guest->Hears(line)) << line;
    guest->Base->ChangeClientSetting("interface.volume", "0.5");
    guest->Base->Ping();
    EXPECT_TRUE(guest->RunUntil([&] { return guest->Server->GetTranscript().Has("msg=\"ping\""); }));
    EXPECT_GT(guest->Token.size(), 30u);
    EXPECT_EQ(
        (log.Lines() + log.Reports() + guest->Server->GetTranscript().Text()).find(guest->Token), std::string::npos);
}

TEST(LocalWorldSession, ClientReceivesRedirectsBroadcastsAndDisconnections) {
    const auto guest = New<Guest>(
        [](server::ServerOptions& options, server::World&) { options.RedirectNode = "node-7"; });
    ASSERT_TRUE(guest->Hears("base ista|0\n"));
    EXPECT_EQ(guest->Node, "node-7");
    guest->Server->ForPlayers([](server::GatewaySession& session) {
        session.SendLines("v,0,rv");
        session.SendBroadcast(1, "Good evening");
    });
    EXPECT_TRUE(guest->Hears("base v|0|rv\n") && guest->Hears("broadcast 1 Good evening"));
    EXPECT_FALSE(guest->IsLost);
    guest->Server->ForPlayers([](server::GatewaySession& session) { session.Cut(); });
    EXPECT_TRUE(guest->RunUntil([&] { return guest->IsLost; }));
}

TEST(LocalWorldSession, EachPurchaseResultIsReportedOnce) {
    const struct {
        std::string_view Store, Server, Owned, Answer;
        size_t Left;
    } ROWS[] = {
        {"none", "ok", "", "Fail [/s.purchase_not_supported]; ", 0},
        {"queryfail", "ok", "", "Fail [/s.pricing_failed]; ", 0},
        {"ok", "ok", "", "Success ; Success ; ", 0},
        {"cancel", "ok", "", "Success ; Reload ; ", 0},
        {"ok", "nostart", "", "Success ; Fail [/s.purchase_start_fail_zelmora]; ", 0},
        {"cancel", "ok", "coins_60,pack_toolbox", "Success ; Reload ; ", 0},
        // comes last, since its receipt is sent again later
        {"ok", "noreceipt", "", "Success ; Fail [/s.purchase_payment_failed]; ", 1},
    };

    const auto guest = New<Guest>();
    ASSERT_TRUE(guest->Hears("base ista|0\n"));
    for (const auto& row : ROWS) {
        PhoneSimulationOptions::Reset();
        ASSERT_TRUE(PhoneSimulationOptions::Set("billing", row.Store)
            && PhoneSimulationOptions::Set("billing.owned", row.Owned));
        guest->Server->Change([&](server::ServerOptions& options, server::World& world) {
            options.Payment = row.Server;
            // begins a new week, in which all offers are available again
            for (const auto& player : world.Players()) player->Social.Shop = {};
        });
        const auto desktop = New<Desktop>();
        const auto buyer = New<Buyer>();
        const auto comms = New<AndroidPlatformComms>();
        comms->SetFrameworkComms(guest->Framework.Get());
        Phone::Store->OnNotSupported.Add<&Buyer::OnStore>(buyer.Get());
        Phone::Store->OnInventoryFailed.Add<&Buyer::OnStore>(buyer.Get());
        auto startStore = [&] {
            buyer->HasAnswered = false;
            comms->DynamicOffers(1);
            // added now, so that the game's own handler is called first
            Phone::Store->OnInventory.Add<&Buyer::OnInventory>(buyer.Get());
            return guest->RunUntil([&] { return buyer->HasAnswered; });
        };
        ASSERT_TRUE(startStore()) << row.Store;
        const auto askForPrices = [&] {
            comms->RequestSKUPricing(
                "1", nullptr, {}, CallWith<const OfferPricingResponse&>::Make<&Buyer::OnPriced>(buyer.Get()));
        };
        askForPrices();
        if (comms->IsStoreReady())
            comms->StartPurchase("2", CallWith<std::string_view>::Make<&Buyer::OnStatus>(buyer.Get()), "coins_30",
                "offer", "7", CallWith<const OfferPurchaseResponse&>::Make<&Buyer::OnPurchased>(buyer.Get()));
        EXPECT_TRUE(guest->RunUntil([&] { return buyer->Heard == row.Answer; }))
            << buyer->Heard << " instead of " << row.Answer;
        if (row.Store == "queryfail") {  // the next request works, so the player can buy something later
            ASSERT_TRUE(PhoneSimulationOptions::Set("billing", "ok"));
            askForPrices();
            EXPECT_TRUE(guest->RunUntil([&] { return buyer->Heard.ends_with("; Success ; "); })) << buyer->Heard;
        }
        if (row.Store == "none" || row.Store == "queryfail") continue;

        ASSERT_TRUE(startStore());  // the next session must find purchases that weren't delivered yet
        EXPECT_EQ(buyer->Owned, row.Left) << row.Store << " " << row.Server << " " << row.Owned;
        EXPECT_EQ(buyer->Heard, row.Answer) << "the purchase must be answered only once";
        comms->Dispose();
    }
    PhoneSimulationOptions::Reset();
}

}  // namespace qd
