// Signs in with each provider, and tries all of its answers.
#include "Game/Accounts/AccountLinkingController.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Session.h"
#include "Game/UIControllers/Login/LoginController.h"
#include "Game/UIControllers/Login/LoginUsernamePasswordDialogController.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Components/Web/WebView.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Device/Secrets.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

using proto::AuthPlatform;

struct Listener : ZelObject {
    void OnLogin(const LoginData& data, LoginResult result) {
        Heard += ToText(result) + (result == LoginResult::Success ? " " + data.AuthType + " " + data.AuthData : "")
            + "; ";
    }

    LoginResultCallback Callback() { return LoginResultCall::Make<&Listener::OnLogin>(this); }

    std::string Take() { return std::exchange(Heard, {}); }

    std::string Heard;
};

struct ProviderTest : testing::Test {
    ProviderTest() { (void)PhoneSimulationOptions::Set("signin", "ask"); }

    ~ProviderTest() override {
        PhoneSimulationOptions::Reset();
        Secrets::Set("GuestToken", "");
        Secrets::Set("temp_username_password", "");
    }

    static LoginController& Window(GameRun& game) {
        const auto find = [] { return UIManager::Inst().GetOpenDialogOfType<LoginController>(); };
        if (!game.RunUntil(find)) throw std::runtime_error("there is no login window");
        return *find();
    }
};

void Nothing(GameRun&) {}

template <AuthPlatform PLATFORM> void ClosePage(GameRun& game) {
    game.RunUntil([] { return WebView::Inst().GetCurrentUrl() != ""; });
    game.RunFrames(5);
    WebView::Inst().Disable();
}

void PressMessage(GameRun& game) {
    EXPECT_TRUE(game.RunUntil([] { return UserFacingErrorMessage::Inst().IsActive(); }));
    EXPECT_EQ(UserFacingErrorMessage::Inst().Text(), "accountlogin_error_steam");
    UserFacingErrorMessage::Inst().PressButton();
}

void FillForm(GameRun& game) {
    EXPECT_TRUE(game.RunUntil(
        [] { return UIManager::Inst().GetOpenDialogOfType<LoginUsernamePasswordDialogController>() != nullptr; }));
    auto& form = *UIManager::Inst().GetOpenDialogOfType<LoginUsernamePasswordDialogController>();
    const auto fields = form.Object().GetAllInSubtree<InputField>();
    form.OnConfirmClicked();  // nothing was typed yet, so this has no effect
    fields.at(0)->SetValue("Jo hn");
    fields.at(1)->SetValue("SECRET-word");
    form.HandleInputTextChanged();
    game.RunFrames(2);
    form.OnConfirmClicked();
}

}  // namespace

TEST_F(ProviderTest, EachAnswerOfEachProviderEndsTheSignInOnce) {
    (void)PhoneSimulationOptions::Set("signin.google", "cancel");  // imitates a phone that offers this provider
    GameRun game(GameRun::NoLatency);
    ASSERT_EQ(game.Run(), "LOGIN_WINDOW") << game.Log.Lines();
    game.Speed = 0;
    const auto listener = New<Listener>();
    UserAccountManager& accounts = UserAccountManager::Inst();
    Config& config = Config::Inst();
    const std::string web = game.Server->WebAddress() + "/login/";
    const auto set = [](const char* name, const char* value) {
        return [=] { EXPECT_TRUE(PhoneSimulationOptions::Set(name, value)); };
    };
    const auto page = [&](const char* path) {
        return [&, path] {
            const std::string address = *path ? web + path : "";
            config.ZML_LOGIN_PAGE_URL = config.APPLE_LOGIN_URL = config.STEAM_LOGIN_URL = address;
            game.Server->Change(  // so that nobody is signed in any more
                [](server::ServerOptions&, server::World& world) { world.Community.SignedIn.clear(); });
        };
    };
    const auto post = [](const char* message, const char* text) { return [=] { Phone::Post(message, text); }; };

    const struct {
        const char* Name;
        AuthPlatform Platform;
        std::function<void()> Prepare;
        std::function<void(GameRun&)> Then;
        const char* Heard;
    } ROWS[] = {
        // clang-format off
        {"Google", AuthPlatform::gpl, set("signin.google", "ok"), Nothing, "Success auth_code local-google; "},
        {"Google, cancelled", AuthPlatform::gpl, set("signin.google", "cancel"), Nothing, "Failed; "},
        {"Google, the phone fails", AuthPlatform::gpl, set("signin.google", "throw"), Nothing, "Failed; "},
        {"the network", AuthPlatform::fbg, set("signin.social", "ok"), Nothing, "Success access_token local-social; "},
        {"the network, cancelled", AuthPlatform::fbg, set("signin.social", "cancel"), Nothing, "Failed; "},
        {"the network fails", AuthPlatform::fbg, set("signin.social", "error"), Nothing, "Failed; "},
        {"the maker's page", AuthPlatform::zmp, page("zml/ok"), Nothing, "Success access_token 0123456789abcdef0123456789abcdef01234567; "},
        {"the maker's page, cancelled", AuthPlatform::zmp, page("zml/cancel"), Nothing, "Failed; "},
        {"the maker's page, closed", AuthPlatform::zmp, page("zml"), ClosePage<AuthPlatform::zmp>, "Failed; "},
        {"cancelled outside the game", AuthPlatform::zmp, page("zml"), [&](GameRun& run) { run.RunFrames(5); Phone::Post("CancelWebLogin"); }, "Cancelled; "},
        {"Apple's page", AuthPlatform::aso, page("apple/ok"), Nothing, "Success id_token local; "},
        {"Apple's page, cancelled", AuthPlatform::aso, page("apple/cancel"), Nothing, "Failed; "},
        {"Steam's page", AuthPlatform::stm, page("steam/ok"), Nothing, "Success signed_request success:local; "},
        {"Steam's page, refused", AuthPlatform::stm, page("steam/no"), Nothing, "Failed; "},
        {"Steam's page fails", AuthPlatform::stm, page("steam/error"), PressMessage, "Failed; "},
        {"Steam has no page", AuthPlatform::stm, page(""), Nothing, "Failed; "},
        // clang-format on
        {"a token from outside", AuthPlatform::zmp, page("zml"),
            [&](GameRun& run) {
                run.RunFrames(5);
                post("ZMLWebLogin", "SECRET-zml")();
            },
            "Success access_token SECRET-zml; "},
        // clang-format off
        {"a new guest", AuthPlatform::guest, [] {}, Nothing, "Success guestid ; "},
        {"a guest who comes back", AuthPlatform::guest, [] { Secrets::Set("GuestToken", "SECRET-guest"); }, Nothing, "Success guestid SECRET-guest; "},
        {"a name and a password", AuthPlatform::login, [] {}, FillForm, "Success login JohnSECRET-word; "},
        {"the same, remembered", AuthPlatform::login, [] {}, Nothing, "Success login JohnSECRET-word; "},
        {"a developer", AuthPlatform::mock, [] {}, Nothing, "Success mockid 1000; "},
        {"Game Center", AuthPlatform::ios, [] {}, Nothing, "Failed; "},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        accounts.SetLoginState(row.Platform, LoginState::LoggedOut);
        if (row.Platform == AuthPlatform::fbg) accounts.LogoutOfAccountType(row.Platform);
        row.Prepare();
        accounts.Login(row.Platform, listener->Callback());
        row.Then(game);
        game.RunUntil([&] { return !listener->Heard.empty(); });
        game.RunFrames(5);
        EXPECT_EQ(listener->Take(), row.Heard);
        EXPECT_FALSE(accounts.LoginInProcess());
        EXPECT_FALSE(WebView::Inst().InUse());
    }

    // The provider doesn't answer at first. Its late answer must count for the next sign-in, not for the one that has
    // been given up.
    const auto asNew = [&] { accounts.SetGoogleLoginToForced(); };
    asNew();
    set("signin.google", "never")();
    accounts.Login(AuthPlatform::gpl, listener->Callback());
    const auto second = New<Listener>();
    accounts.Login(AuthPlatform::guest, second->Callback());
    EXPECT_EQ(second->Take(), "Busy; ");
    accounts.RequestRefreshToken(AuthPlatform::gpl, second->Callback());
    EXPECT_EQ(second->Take(), "Failed; ");
    game.RunFrames(3);
    EXPECT_EQ(listener->Heard, "") << "the first sign-in must still wait for its answer";
    for (int i = 0; i < 60; ++i) {
        game.Time.Advance(1);
        game.RunFrames(1);
    }
    EXPECT_EQ(listener->Take(), "Failed; ");
    Phone::Post("OnGoogleLoginComplete", "SECRET-late");
    game.RunFrames(3);
    EXPECT_EQ(listener->Take(), "");
    accounts.Login(AuthPlatform::gpl, listener->Callback());
    EXPECT_EQ(listener->Take(), "Success auth_code SECRET-late; ");

    // A sign-in stays valid for five minutes. A provider that the phone doesn't support is disabled.
    game.Time.Advance(299);
    accounts.Login(AuthPlatform::gpl, listener->Callback());
    EXPECT_EQ(listener->Take(), "Success auth_code SECRET-late; ");
    set("signin.google", "unsupported")();
    game.Time.Advance(1);
    accounts.Login(AuthPlatform::gpl, listener->Callback());
    game.RunFrames(3);
    accounts.Login(AuthPlatform::gpl, listener->Callback());
    EXPECT_EQ(listener->Take(), "Failed; Failed; ");
    accounts.SetLoginData(AuthPlatform::gpl, "auth_code", "late");
    EXPECT_TRUE(accounts.IsNetworkDisabled(AuthPlatform::gpl));

    const std::string said = game.Log.Lines() + game.Log.Reports();
    for (const char* secret : {"SECRET", "local-google", "local-social", "0123456789abcdef", "success:local", "John"})
        EXPECT_EQ(said.find(secret), said.npos) << secret;
}

TEST_F(ProviderTest, BackKeyDoesNothingDuringASignIn) {
    GameRun game;
    ASSERT_EQ(game.Run(), "LOGIN_WINDOW");
    Window(game);
    game.RunFrames(3);
    Window(game).SetLoadingState(true);
    game.RunFrames(1);
    EXPECT_TRUE(UIManager::Inst().ProcessInput(ACTION_TYPE::GoBackDialog))
        << "the Back key must do nothing during a sign-in";
    Window(game).SetLoadingState(false);
    Window(game).OnGuestPressed();
    EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
}

// A guest links an account and logs out, which deletes the guest's key. The account must lead to the same base.
TEST_F(ProviderTest, LinkedAccountLeadsToTheGuestsBase) {
    (void)PhoneSimulationOptions::Set("signin", "guest");
    (void)PhoneSimulationOptions::Set("signin.social", "ok");
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const std::string player = Config::Inst().USER_ID, token = Secrets::Get("GuestToken");
    EXPECT_EQ(doors::Accounts::PrimaryLoginType(), AuthPlatform::guest);

    struct Linker : ZelObject {
        void OnCompared(const std::vector<AccountBaseData>& bases) { Bases = bases; }

        void OnLinked(const FrameworkResponse& response) { IsLinked = response.Successful; }

        std::vector<AccountBaseData> Bases;
        bool IsLinked = false;
    };

    const auto linker = New<Linker>();
    const auto linking = New<AccountLinkingController>(*doors::Session::FrameworkComms());
    linking->OnBaseComparisonReceived.Add<&Linker::OnCompared>(linker.Get());
    linking->OnAccountLinkComplete.Add<&Linker::OnLinked>(linker.Get());
    linking->GetBaseComparison("fbg", "access_token", "local-social");
    ASSERT_TRUE(game.RunUntil([&] { return linker->Bases.size() == 2; })) << game.Log.Lines();
    EXPECT_TRUE(linker->Bases[0].IsLocalAccount && !linker->Bases[0].FreshAccount);
    EXPECT_TRUE(linker->Bases[1].FreshAccount);
    linking->StartAccountLinking(player, "fbg", "access_token", "local-social");
    ASSERT_TRUE(game.RunUntil([&] { return linker->IsLinked; })) << game.Log.Lines();
    UserAccountManager::Inst().ClearGuestToken();

    doors::Session::Logout();
    ASSERT_EQ(game.Run(), "LOGIN_WINDOW") << game.Log.Lines();
    Config::Inst().SetPlayerId("1000");
    Window(game).OnFBLoginPressed();
    EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
    EXPECT_EQ(Config::Inst().USER_ID, player);
    EXPECT_EQ(doors::Accounts::PrimaryLoginType(), AuthPlatform::fbg);
    const std::string said = game.Log.Lines() + game.Log.Reports();
    for (const std::string& secret : {token, std::string("local-social")}) EXPECT_EQ(said.find(secret), said.npos);
}

// If another player signs in on the same device, that player's notifications must come there.
TEST_F(ProviderTest, NotificationsFollowThePlayerOnASharedDevice) {
    (void)PhoneSimulationOptions::Set("signin", "guest");
    (void)PhoneSimulationOptions::Set("signin.google", "ok");
    (void)PhoneSimulationOptions::Set("push", "device-1");
    GameRun game;
    const auto count = [&] {
        constexpr std::string_view LINE = "The player's messages come to this device";
        const std::string log = game.Log.Lines();
        int found = 0;
        for (size_t at = log.find(LINE); at != log.npos; at = log.find(LINE, at + 1)) ++found;
        return found;
    };
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const std::string guest = Config::Inst().USER_ID;
    EXPECT_EQ(count(), 1) << game.Log.Lines();
    doors::Session::ReloadGame("once more");
    game.RunFrames(10);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    EXPECT_EQ(count(), 1) << "the device must not be registered again for the same player";
    doors::Session::Logout();
    ASSERT_EQ(game.Run(), "LOGIN_WINDOW") << game.Log.Lines();
    Window(game).OnGoogleLoginPressed();
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    EXPECT_NE(Config::Inst().USER_ID, guest);
    EXPECT_EQ(count(), 2) << game.Log.Lines();
}

}  // namespace qd
