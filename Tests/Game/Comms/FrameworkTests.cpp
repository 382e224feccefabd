/*
 * Checks requests that expect an answer: their text, the callback that each answer reaches, and
 * what can hold them back. Requests go through a signed-in session to a scripted gateway, which is
 * told to answer them by position, counted from 0 in the order of sending. RunUntil keeps the
 * session going until an answer has arrived, and an Asker notes it as text. The last test puts a
 * queue in front of the connection and replaces the session while calls are waiting. Hooks,
 * settings and the queue are shared by the tests, so hooks are cleared after use.
 */
#include "Game/Comms/Framework/CachedFrameworkCallManager.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Config.h"
#include "Tests/Game/Comms/ScriptedGateway.h"
#include "Tests/Support/CapturedLog.h"

namespace qd {
namespace {

struct Asker : ZelObject {
    // Notes one line per answer, such as "second yes two". Data without a pointer is written as
    // "(none)", which keeps an answer without data apart from an empty text.
    void OnAnswer(const FrameworkResponse& response, std::string_view name) {
        ((Heard += name) += response.Successful ? " yes " : " no ") += response.Data.data() ? response.Data : "(none)";
        Heard += '\n';
        // Thrown only after the line is noted, so Heard proves that the answer arrived although
        // its handler failed.
        if (response.Data == "throw") throw std::runtime_error("a handler's own fault");
    }

    // Binds a name to the callback, so one Asker can serve several requests and still show which
    // of them was answered.
    FrameworkCallback As(std::string_view name) {
        return CallWith<const FrameworkResponse&>::Make<&Asker::OnAnswer>(this, name);
    }

    std::string Heard;
};

// Renews an expired sign-in.
Ref<Call> sRefreshed;

// Keeps the callback instead of running it, which lets the test decide when the refresh is
// finished. Until then the request waits.
bool Refresh(Ref<Call> onRefreshed) {
    sRefreshed = std::move(onRefreshed);
    return true;
}

std::string NewCredential(proto::AuthPlatform) { return "new"; }

bool Yes() { return true; }

}  // namespace

TEST(FrameworkGatewayConnection, SendsRequestsInTheServersFormat) {
    ScriptedGateway gateway;
    auto session = New<SignedIn>(gateway);
    ASSERT_TRUE(session->Enter());
    auto channel = New<FrameworkGatewayConnection>(*session->Provider);
    FrameworkGatewayConnection& framework = *channel;
    // Fills in the requests that take no id from the caller, as in "get_friends(1000)".
    Config::Inst().AUTH_DATA = "1000";

    // Arguments stand between the brackets, split by commas; a body follows after a space, with
    // the brackets left empty. No answers are sent in this test, so the callbacks can be null.
    const struct {
        std::string_view Line;
        std::function<void()> Ask;
    } ROWS[] = {
        {"get_activelinks()", [&] { framework.GetActiveLinks(nullptr); }},
        {"get_validlinks()", [&] { framework.GetValidLinks(nullptr); }},
        {"get_accountlink(platform,auth_type,auth_data,device_platform)",
            [&] { framework.GetAccountLink("platform", "auth_type", "auth_data", "device_platform", nullptr); }},
        // clang-format off
        {"put_accountlink() jsonData", [&] { framework.PutAccountLink("jsonData", nullptr); }},
        {"get_settings()", [&] { framework.GetSettings(nullptr); }},
        {"set_settings() jsonData", [&] { framework.SetSettings("jsonData", nullptr); }},
        {"set_language() jsonData", [&] { framework.SetLanguage("jsonData", nullptr); }},
        {"post_friends() jsonData", [&] { framework.PostFriendsData("jsonData", nullptr); }},
        {"get_friends(1000)", [&] { framework.GetFriendsData(nullptr); }},
        {"get_playeravatar(1000)", [&] { framework.GetPlayerAvatar(nullptr); }},
        {"set_playeravatar() base64EncodedPng", [&] { framework.SetPlayerAvatar("base64EncodedPng", nullptr); }},
        {"set_push() pushJSON", [&] { framework.SetPush("pushJSON"); }},
        {"get_keepalive()", [&] { framework.GetKeepAlive(); }},
        {"put_authorisationcode() authorisationData", [&] { framework.PutAuthorisationCode("authorisationData", nullptr); }},
        {"get_invites()", [&] { framework.GetInviteCode(nullptr); }},
        {"put_invites() payload", [&] { framework.PutInviteCode("payload", nullptr); }},
        {"get_invitesstatus(inviteCode)", [&] { framework.CheckInviteCode("inviteCode", nullptr); }},
        {R"(post_helpshiftconfig() {"platform":"android"})", [&] { framework.GetHelpshiftConfig(nullptr); }},
        {"post_helpshiftsupportexperienceweb() configJSON", [&] { framework.PostHelpshiftSupportExperienceWeb("configJSON", nullptr); }},
        {"get_googleskus()", [&] { framework.GetGoogleSKUs(nullptr); }},
        {"put_googlepayment() paymentJSON", [&] { framework.PutGooglePayment("paymentJSON", nullptr); }},
        {"post_googlepayment() receiptJSON", [&] { framework.PostGooglePayment("receiptJSON", nullptr); }},
        {"put_iospayment() paymentJSON", [&] { framework.PutIOSPayment("paymentJSON", nullptr); }},
        {"post_iospayment() receiptJSON", [&] { framework.PostIOSPayment("receiptJSON", nullptr); }},
        {"put_steampayment() paymentJSON", [&] { framework.PutSteamPayment("paymentJSON", nullptr); }},
        {"post_steampayment() receiptJSON", [&] { framework.PostSteamPayment("receiptJSON", nullptr); }},
        {"post_steampricing() pricingJSON", [&] { framework.PostSteamPricing("pricingJSON", nullptr); }},
        {"put_facebookpayment() paymentJSON", [&] { framework.PutFacebookPayment("paymentJSON", nullptr); }},
        {"post_facebookpricing() pricingJSON", [&] { framework.PostFacebookPricing("pricingJSON", nullptr); }},
        {"put_zelmorapayment() paymentJSON", [&] { framework.PutZELMORAPayment("paymentJSON", nullptr); }},
        {"post_zelmorapricing() pricingJSON", [&] { framework.PostZELMORAPricing("pricingJSON", nullptr); }},
        {"put_mockpayment() paymentJSON", [&] { framework.PutMockPayment("paymentJSON", nullptr); }},
        {"post_mockpayment() receiptJSON", [&] { framework.PostMockPayment("receiptJSON", nullptr); }},
        {"post_mockpricing() pricingJSON", [&] { framework.PostMockPricing("pricingJSON", nullptr); }},
        {"get_playeravatarurl(playerID)", [&] { framework.GetPlayerAvatarURL("playerID", nullptr); }},
        {"endpoint(a,b)", [&] { framework.DebugCommand("endpoint", {"a", "b"}, nullptr); }},
        // clang-format on
    };

    for (const auto& row : ROWS) row.Ask();
    const std::vector<std::string> said = session->TakeSaid();
    ASSERT_EQ(said.size(), std::size(ROWS));
    for (size_t i = 0; i < said.size(); ++i) EXPECT_EQ(said[i], ROWS[i].Line);
}

// Five requests take the positions 0 to 4: first, second, the keep-alive without a callback,
// SECRET, and the cancelled one. Cancelling doesn't free a position, because that request has
// already been sent.
TEST(FrameworkGatewayConnection, PassesEachAnswerToTheCallbackOfItsRequest) {
    ScriptedGateway gateway;
    auto session = New<SignedIn>(gateway);
    ASSERT_TRUE(session->Enter());
    CapturedLog log;
    auto framework = New<FrameworkGatewayConnection>(*session->Provider);
    auto asker = New<Asker>();
    const std::string first = framework->GetSettings(asker->As("first"));
    const std::string second = framework->GetActiveLinks(asker->As("second"));
    framework->GetKeepAlive();
    // This name travels inside the callback and must not get into the log, not even when the
    // handler throws.
    framework->GetInviteCode(asker->As("SECRET"));
    EXPECT_EQ(std::stoi(second), std::stoi(first) + 1);
    framework->CancelRequest(framework->GetValidLinks(asker->As("cancelled")));
    framework->CancelRequest("unknown");
    session->TakeSaid();
    // Position 1 is answered before 0, so matching by order would fail. Only 0 is answered as
    // failed. Its second answer finds no callback left, and neither do the answers to 2 and 4.
    for (const auto& [request, data] : std::initializer_list<std::pair<size_t, std::string_view>>{
             {1, "two"}, {0, {}}, {0, "again"}, {2, "nobody asked"}, {4, "late"}, {3, "throw"}, {3, "again"}})
        gateway.AnswerFramework(request, request != 0, data);
    session->RunUntil([&] { return asker->Heard.ends_with("throw\n"); });
    EXPECT_EQ(asker->Heard, "second yes two\nfirst no (none)\nSECRET yes throw\n");
    // The handler's exception ends up in a report and doesn't escape from RunUntil.
    EXPECT_NE(log.Reports().find("CRITICAL.OnFrameworkMessage"), std::string::npos);
    EXPECT_EQ((log.Lines() + log.Reports()).find("SECRET"), std::string::npos) << log.Lines();

    framework->Dispose();
    // A disposed connection returns an empty id instead of a number.
    EXPECT_EQ(framework->GetSettings(asker->As("late")), "");
}

TEST(FrameworkGatewayConnection, RefreshesTheGoogleLoginBeforeSendingRequests) {
    ScriptedGateway gateway;
    auto session = New<SignedIn>(gateway);
    ASSERT_TRUE(session->Enter());
    auto framework = New<FrameworkGatewayConnection>(*session->Provider);
    doors::Accounts::HandleGoogleLoginRefresh.SetFunction<&Refresh>();
    doors::Accounts::AuthDataOf.SetFunction<&NewCredential>();
    // While the login is being renewed, the caller gets this fixed text in place of a request
    // number.
    EXPECT_EQ(framework->GetFriendsData(nullptr), "Google login refresh");
    EXPECT_EQ(session->TakeSaidText(), "");
    // Empties the variable before the callback runs, so a new callback stored meanwhile would not
    // be overwritten.
    std::exchange(sRefreshed, nullptr)->Process();
    // Asks for a refresh of its own: the first callback is used up, and the next line needs a new
    // one.
    framework->GetPlayerAvatarURL("8", nullptr);
    std::exchange(sRefreshed, nullptr)->Process();
    EXPECT_EQ(session->TakeSaidText(), "get_friends(new)\nget_playeravatarurl(8)\n");
    doors::Accounts::HandleGoogleLoginRefresh.Clear();
    doors::Accounts::AuthDataOf.Clear();
}

// Queues three calls before any session exists, then plays two sessions. The calls must survive
// the first and leave in the order in which they were queued.
TEST(CachedFrameworkCallManager, SendsCallsOneByOneAndRepeatsUnansweredOnes) {
    using Framework = FrameworkGatewayConnection;
    CachedFrameworkCallManager& calls = CachedFrameworkCallManager::Inst();
    doors::RootView::IsInitialBaseDataLoaded.SetFunction<&Yes>();
    auto asker = New<Asker>();
    calls.QueueCallWithResponse<&Framework::SetSettings>(asker->As("settings"), "{}");
    calls.QueueCall<&Framework::SetLanguage>("de");
    calls.QueueCallWithResponse<&Framework::CheckInviteCode>(asker->As("invite"), "abc");
    for (int run = 0; run < 2; ++run) {  // the first session ends before the answer comes
        ScriptedGateway gateway;
        auto session = New<SignedIn>(gateway);
        ASSERT_TRUE(session->Enter());
        auto framework = New<Framework>(*session->Provider);
        calls.OnGameReady(*framework);
        // Only the first call may be out, in both runs: it was not answered in the first, so the
        // second sends it again.
        EXPECT_EQ(session->TakeSaidText(), "set_settings() {}\n");
        if (run == 1) {
            gateway.AnswerFramework(0, true, "ok");
            session->RunUntil([&] { return !asker->Heard.empty(); });
            EXPECT_EQ(session->TakeSaidText(), "set_language() de\n");
            // A failed answer also counts as one: the queue moves on and doesn't repeat the call.
            gateway.AnswerFramework(1, false, {});
            // Watches the gateway, not Heard, because SetLanguage was queued without a callback
            // and leaves no note.
            session->RunUntil([&] { return gateway.Kept().back() == "get_invitesstatus(abc)"; });
            gateway.AnswerFramework(2, true, "good");
            session->RunUntil([&] { return asker->Heard.ends_with("good\n"); });
        }
        // The queue was given this connection, so it is told of the end before the connection is
        // disposed.
        calls.OnGameDisconnected();
        framework->Dispose();
    }
    // The settings were sent twice but are answered once.
    EXPECT_EQ(asker->Heard, "settings yes ok\ninvite yes good\n");
    doors::RootView::IsInitialBaseDataLoaded.Clear();
}

}  // namespace qd
