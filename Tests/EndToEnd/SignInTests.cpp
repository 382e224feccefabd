// Tests what a server answers when the player signs in, and what it reports later.
#include "Game/Accounts/UserAccountManager.h"
#include "Game/Doors/Hud.h"
#include "Game/Session/BootTexts.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Device/Application.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Device/Secrets.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/EndToEnd/Translation.h"
#include <gtest/gtest.h>

namespace qd {

TEST(SignIn, ExplainsWhyThePlayerCannotPlay) {
    const struct {
        const char* Name;
        std::string Answer;
        const char *Seen, *Text, *Button, *Then;
    } ROWS[] = {
        {"a wrong login", "INVALID_LOGIN", "accountlink_loginfail", "That sign-in didn't work", "", "LOGIN_WINDOW"},
        {"a code that nobody knows", "what", "accountlink_loginfail", "That sign-in didn't work", "", "LOGIN_WINDOW"},
        {"suspended for a while", R"(suspended|{"timeleft":"3600","message":"Rude [s0]"})", "SUSPENDED_USER",
            "Your account is suspended for 1h 00m 00s.\n\nRude [s0]", nullptr, nullptr},
        {"suspended for good", "SUSPENDED", "SUSPENDED_USER", "Your account is permanently suspended.", nullptr,
            nullptr},
        {"not invited", "CLOSED_BETA|{}", "ErrorPopup_closedbeta_invalid_account", "This account has no access yet.",
            "ok", "LOGIN_WINDOW"},
        {"not installed", "INSTALL_FAILURE", "InstallFailed", "Your account could not be set up. Please try again.",
            "Retry", "LOGIN_WINDOW"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        GameRun game([&](server::ServerOptions& options, server::World&) { options.LoginAnswer = row.Answer; });
        EXPECT_EQ(game.Run(), row.Seen) << game.Log.Lines();
        EXPECT_TRUE(game.RunUntil([&] { return game.Texts().find(row.Text) != std::string::npos; }, 2)) << game.Texts();
        if (!row.Button) continue;
        game.Server->Change([](server::ServerOptions& options, server::World&) { options.LoginAnswer.clear(); });
        if (*row.Button) game.Press(row.Button);
        else UserFacingErrorMessage::Inst().PressButton();
        EXPECT_EQ(game.Run(), row.Then) << game.Log.Lines();
    }
}

TEST(SignIn, LockedOutPlayersCanContactSupport) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("lock-out SUSPENDED; tap Contact support; wait 1; lacks Questions and answers");
    player.Play("key 27; wait 1; reads permanently suspended; tap Contact support; wait 1; tap My account");
    player.Play("enter Email a@b.example; enter Subject Why?; enter Description I only said hm; tap Send");
    player.Play("reads Our support team has received; tap OK; still permanently suspended; key 27; wait 1");
    EXPECT_TRUE(doors::Hud::IsLoadingScreenActive()) << "the Back key must quit the game";
}

// In some places, the Back key ends the game without a question. A quick second press mustn't do that, since it was
// meant for the dialog that has just closed.
TEST(SignIn, QuickSecondBackPressDoesNotQuit) {
    const std::string logOut = "tap Avatar; wait 1; tap Account; wait 1; tap Sign out; wait 1; tap yes; wait 2;";
    const struct {
        const char* Name;
        std::string Before;
        const char* Seen;
    } ROWS[] = {
        {"a provider's page", logOut + "tap Sign in with Apple; wait 1", "How do you want to play?"},
        {"a failure that was read",
            "size 1280 800; " + logOut
                + "tap Sign in with Steam; wait 1; press 80 451; reads The sign-in failed; wait 1",
            "How do you want to play?"},
        {"a letter to the makers", "lock-out SUSPENDED; tap Contact support; wait 1", "permanently suspended"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        GameRun game;
        PlayedSteps player(game);
        player.Play(row.Before);
        MisclickGuard::SetOn(true);
        player.Play("key 27; key 27; still " + std::string(row.Seen));
        EXPECT_FALSE(doors::Hud::IsLoadingScreenActive()) << "a quick second Back key must not quit the game";
        player.Play("key 27; wait 1");
        EXPECT_TRUE(doors::Hud::IsLoadingScreenActive()) << "a later Back key must quit the game";
        MisclickGuard::SetOn(false);
    }
}

TEST(SignIn, FollowsRedirectsToAnotherNode) {
    GameRun game([](server::ServerOptions& options, server::World&) { options.RedirectNode = "node-7"; });
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    EXPECT_EQ(GatewayConnection::GetGatewayNodeId(), "node-7");
    EXPECT_NE(game.Log.Lines().find("IsNew: False"), std::string::npos)
        << "the redirected client must not sign in as a new player";
    game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,recnt,node-8"); });
    EXPECT_TRUE(game.RunUntil([] { return Game::Inst()->IsDisconnecting(); }));
    EXPECT_EQ(game.Run(), "live");
    EXPECT_EQ(GatewayConnection::GetGatewayNodeId(), "node-8");
}

// This provider's sign-ins expire. The client must get a new one by itself, but only once.
TEST(SignIn, RenewsAnExpiredTokenOnce) {
    const struct {
        const char* Answer;
        bool IsAccepted;
        const char *Seen, *Logged;
    } ROWS[] = {
        {"INVALID_LOGIN", false, "accountlink_loginfail", "Retrying with new token"},
        {"REFRESH_TOKEN_EXPIRED", true, "live", "Refresh Token Sent. Success: True"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Answer);
        ASSERT_TRUE(PhoneSimulationOptions::Set("signin", "ask") && PhoneSimulationOptions::Set("signin.google", "ok"));
        GameRun game([&](server::ServerOptions& options, server::World&) {
            options.LoginAnswer = row.Answer, options.IsLoginAccepted = row.IsAccepted;
        });
        EXPECT_EQ(game.Run(), row.Seen) << game.Log.Lines();
        const std::string log = game.Log.Lines();
        const size_t logged = log.find(row.Logged);
        EXPECT_NE(logged, log.npos) << log;
        EXPECT_EQ(log.find(row.Logged, logged + 1), log.npos);
        EXPECT_EQ(Config::Inst().SOCIAL_NETWORK, proto::AuthPlatform::gpl);
        EXPECT_EQ((log + game.Log.Reports()).find(Config::Inst().AUTH_DATA), log.npos) << "a secret is in the log";
    }
    PhoneSimulationOptions::Reset();
}

// The provider asks the player for permission. A player who refuses can choose another account.
TEST(SignIn, RefusedPermissionOffersOtherAccounts) {
    ASSERT_TRUE(PhoneSimulationOptions::Set("signin", "ask") && PhoneSimulationOptions::Set("signin.google", "ok"));
    GameRun game([](server::ServerOptions& options, server::World&) { options.LoginAnswer = "REFRESH_TOKEN_EXPIRED"; });
    EXPECT_TRUE(game.RunUntil([&] { return game.Log.Lines().find("OnLoginComplete: gpl") != std::string::npos; }));
    ASSERT_TRUE(PhoneSimulationOptions::Set("signin.google", "cancel"));
    EXPECT_EQ(game.Run(), "LOGIN_WINDOW") << game.Log.Lines();
    const std::string log = game.Log.Lines();
    EXPECT_EQ(log.find("Requesting refresh token"), log.rfind("Requesting refresh token"))
        << "the player must be asked only once";
    PhoneSimulationOptions::Reset();
}

// The player may need minutes on a provider's page, for example for a new password. The game must wait.
TEST(SignIn, WaitsForMinutesOnTheProvidersPage) {
    const std::pair<const char*, const char*> ROWS[] = {
        {"", "Login: gpl"}, {"REFRESH_TOKEN_EXPIRED", "RequestRefreshToken"}};
    for (const auto& [answer, asked] : ROWS) {
        SCOPED_TRACE(asked);
        ASSERT_TRUE(PhoneSimulationOptions::Set("signin", "ask")
            && PhoneSimulationOptions::Set("signin.google", *answer ? "ok" : "never"));
        GameRun game([answer = answer](server::ServerOptions& options, server::World&) {
            options.LoginAnswer = answer, options.IsLoginAccepted = true;
        });
        const auto reads = [&](std::string_view text) {
            return game.RunUntil([&] { return game.Log.Lines().find(text) != std::string::npos; });
        };
        EXPECT_TRUE(!*answer || reads("OnLoginComplete: gpl"));
        ASSERT_TRUE(PhoneSimulationOptions::Set("signin.google", "never"));
        EXPECT_TRUE(reads(asked));
        game.RunFrames(5);
        Application::OnPause.Raise(true);
        game.Time.Advance(120);
        Phone::Post("OnGoogleLoginComplete", "local-google");
        Application::OnPause.Raise(false);
        EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
        EXPECT_EQ(game.Log.Lines().find("The session ends"), std::string::npos);
    }
    PhoneSimulationOptions::Reset();
}

TEST(SignIn, HandlesBroadcasts) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto broadcast = [&](int type, std::string text) {
        game.Server->ForPlayers([=](server::GatewaySession& session) { session.SendBroadcast(type, text); });
        EXPECT_TRUE(game.RunUntil([&] { return game.Log.Lines().find(", Message: " + text) != std::string::npos; }));
    };
    broadcast(2, "v1.v0");
    broadcast(3, "nobody knows this kind");
    EXPECT_EQ(game.Run(), "live");
    broadcast(1, "Good evening, [s.ok]");
    EXPECT_TRUE(game.RunUntil([&] { return game.Texts().find("Good evening, [s.ok]") != std::string::npos; }))
        << game.Texts();
    Config::Inst().STORE_URL = "https://store.test/game";
    broadcast(2, "v9.v0");
    EXPECT_EQ(game.Run(), "pre_new_version_details") << game.Log.Lines();
    EXPECT_FALSE(Game::Inst()->IsLive());
}

TEST(SignIn, FirstBuildingIsReportedOnce) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto count = [&] { return game.CountInSession(R"(> {msg="fbd"})"); };
    game.Server->ForPlayers([](server::GatewaySession& session) {
        session.SendLines(
            "vp,1,0,|,7,mc,MOD_REB_POP_01\nvp,1,0,|,0,ats,played;1000;pvp;1;bld;1;ship;0\nvp,1,0,|,7,mc,MOD_REB_POP_01\nvp,1,0,|,7,cc,HullA");
    });
    EXPECT_TRUE(game.RunUntil([&] { return game.CountInSession(R"(> {msg="fshp"})") == 1; }));
    EXPECT_EQ(count(), 0u) << "a building that the account has already reported must not be reported again";
    game.Server->ForPlayers([](server::GatewaySession& session) {
        session.SendLines(
            "vp,1,0,|,0,ats,played;1000;pvp;1;bld;0;ship;0\nvp,1,0,|,7,mc,MOD_REB_POP_01\nvp,1,0,|,7,mc,MOD_REB_POP_01\nvp,1,0,|,7,cc,HullA");
    });
    EXPECT_TRUE(game.RunUntil([&] { return game.CountInSession(R"(> {msg="fshp"})") == 2; }));
    EXPECT_EQ(count(), 1u);
}

TEST(SignIn, BeginsInTheDevicesLanguageIfThereAreTexts) {
    setenv("LC_ALL", "de_DE.UTF-8", 1);
    for (const bool hasTexts : {false, true}) {
        GameRun game;
        const ContentToTranslate content;
        if (hasTexts) content.AddGerman("{}");
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        EXPECT_EQ(Config::Inst().DEFAULT_LANGUAGE, hasTexts ? "de_DE" : "en_US");
    }
    unsetenv("LC_ALL");
}

TEST(SignIn, FollowsTheLanguageOfTheAccount) {
    GameRun game;
    const ContentToTranslate content;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto say = [&](std::string code) {
        game.Server->ForPlayers([=](server::GatewaySession& session) { session.SendLines("v,0,lang," + code + "\n"); });
        EXPECT_TRUE(game.RunUntil(
            [&] { return game.Log.Lines().find("ResponseOnSetLanguage: " + code) != std::string::npos; }));
    };
    say("de_DE");
    EXPECT_FALSE(Game::Inst()->IsDisconnecting()) << "the language must not change to one without texts";
    content.AddGerman(R"({"ok": "Gut"})");
    say("unset");
    EXPECT_TRUE(game.RunUntil([&] { return game.Server->GetTranscript().Has("set_language"); }));
    say("Klingon");
    EXPECT_FALSE(Game::Inst()->IsDisconnecting());
    game.Log.Clear();
    say("de_DE");
    EXPECT_TRUE(Game::Inst()->IsDisconnecting());
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    EXPECT_EQ(Config::Inst().DEFAULT_LANGUAGE + " " + std::string(Config::Inst().CURRENT_CULTURE->Name), "de_DE de-DE");
    EXPECT_EQ(Context::Root().Process("[/s.ok]"), "Gut") << "the client must load the texts of the new language";
    EXPECT_EQ(Preferences::GetText("game.locale"), "de_DE") << "the language must be saved for the next start";
}

}  // namespace qd
