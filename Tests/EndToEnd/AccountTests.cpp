// Tests how a guest links an account to the base, so that it isn't lost together with the device.
#include "Game/Accounts/AvatarLoader.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Session.h"
#include "Game/UIControllers/Accounts/AccountLink.h"
#include "Game/UIControllers/Accounts/AccountLinkingDialog.h"
#include "Game/UIControllers/Accounts/AccountManagementPage.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Base/Invites.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Files.h"
#include "Platform/Device/Application.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Device/Secrets.h"
#include "Platform/Graphics/Texture.h"
#include "Platform/Images/Image.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/TextureWidget.h"
#include "Platform/Widgets/WidgetDepths.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>
#include <unistd.h>

namespace qd {

using proto::AuthPlatform;

struct AccountTest : testing::Test {
    AccountTest() { (void)PhoneSimulationOptions::Set("signin.google", "ok"); }

    ~AccountTest() override { PhoneSimulationOptions::Reset(); }
};

static AccountTypeItemController* FindRow(AuthPlatform network) {
    for (AccountTypeItemController* row :
        InterfaceRoot::All().front()->Object().GetAllInSubtree<AccountTypeItemController>())
        if (row->Network() == network) return row;
    return nullptr;  // the row isn't visible
}

static constexpr struct {
    const char* Name;
    bool HasOtherBase, KeepsOther;
} WAYS_TO_LINK[] = {{"a new account", false, false}, {"an account with a base, which is given up", true, false},
    {"an account with a base, which stays", true, true}};

TEST_F(AccountTest, GuestKeepsPlayingAfterLinkingAnAccount) {
    for (const auto& row : WAYS_TO_LINK) {
        SCOPED_TRACE(row.Name);
        int other = 0;
        GameRun game([&](server::ServerOptions&, server::World& world) {
            if (row.HasOtherBase) other = world.Add("auth_code", "local-google")->Id;
        });
        if (row.HasOtherBase)
            game.Server->Change([&](server::ServerOptions&, server::World& world) {
                server::BaseChange base(world.Find(other)->Base, game.Server->GetDefinitions());
                base.Set(*base.Base.Find("PlayerInfo"), "playerLevel", 7);
                base.Give({{"Coins", 500}});
            });
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        ASSERT_EQ(GameLoginController::Inst().PrimaryLoginType(), AuthPlatform::guest);
        const int guest = Config::Inst().USER_ID_INT;

        OpenDialog<AccountsInitData>();
        ASSERT_TRUE(game.RunUntil([] { return FindRow(AuthPlatform::gpl); })) << game.Log.Lines();
        EXPECT_FALSE(FindRow(AuthPlatform::ios));
        EXPECT_TRUE(game.RunUntil([] {
            return FindRow(AuthPlatform::gpl)->Object().LocalPosition().y
                > FindRow(AuthPlatform::stm)->Object().LocalPosition().y;
        })) << "the rows of the accounts must not overlap";
        EXPECT_NE(GameRun::Texts().find("\nLink\n"), std::string::npos) << GameRun::Texts();
        FindRow(AuthPlatform::gpl)->OnButtonClicked();
        if (row.HasOtherBase) {
            EXPECT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Level 7") != std::string::npos; }))
                << "the player must see the level of the other base: " << GameRun::Texts();
            game.Press(row.KeepsOther ? "OtherKeep" : "Keep");
            game.Press("Confirm");
            const std::string_view lost = row.KeepsOther ? "This base, Captain, level 1, will be lost"
                                                         : "Your Google base, Captain, level 7, will be lost";
            EXPECT_TRUE(game.RunUntil([&] { return GameRun::Texts().find(lost) != std::string::npos; }))
                << "the question must say which base will be lost: " << GameRun::Texts();
            game.Press("FinalConfirm");
        } else game.Press("link");
        ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "alinkc"; })) << game.Look() << game.Log.Lines();
        EXPECT_EQ(Secrets::Get("GuestToken"), "");
        game.Press("ok");
        if (!row.KeepsOther) {  // then the game asks for the code of a friend who has invited the player
            ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "SocialCodeInput"; })) << game.Log.Lines();
            game.Press("Skip");
        }
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        EXPECT_EQ(GameLoginController::Inst().PrimaryLoginType(), AuthPlatform::gpl);
        EXPECT_EQ(Config::Inst().USER_ID_INT, row.KeepsOther ? other : guest);
        const int coins = Context::Root().GetValueOrElse("instances.base.Coins.cur", 0);
        EXPECT_EQ(coins > 500, row.HasOtherBase) << "the player must have the coins of both bases, but has " << coins;
        EXPECT_FALSE(Context::Root().Exists("dialog.accountlinking.bases")) << "the dialog's data must be removed";
    }
}

// After an hour, a service wants the player to sign in again, even for another player's picture. The game must continue
// whether or not that works.
TEST_F(AccountTest, SigningInAgainForPicturesNeverEndsTheGame) {
    for (const char* outcome : {"ok", "cancel", "never"}) {
        SCOPED_TRACE(outcome);
        (void)PhoneSimulationOptions::Set("signin", "ask");
        (void)PhoneSimulationOptions::Set("signin.google", "ok");
        GameRun game;
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
        ASSERT_EQ(GameLoginController::Inst().PrimaryLoginType(), AuthPlatform::gpl);
        (void)PhoneSimulationOptions::Set("signin.google", outcome);
        game.Time.SetDate(Clock::UnixMilliseconds() + 3'600'000);
        const auto ask = [&] {
            struct Asker : Disposable {
                void Hear(const FrameworkResponse&) { HasHeard = true; }
                bool HasHeard = false;
            };
            const auto asker = New<Asker>();
            doors::Session::FrameworkComms()->GetPlayerAvatarURL(
                "1001", FrameworkCall::Make<&Asker::Hear>(asker.Get()));
            EXPECT_TRUE(game.RunUntil([&] { return asker->HasHeard; }, 6)) << game.Log.Lines();
        };
        ask();
        game.Wait(1);
        EXPECT_FALSE(doors::Hud::IsLoadingScreenActive());
        EXPECT_EQ(game.Look(), "live") << "the player must not be asked to sign in again: " << GameRun::Texts();
        ask();
    }
}

// A sign-in page reports its own failure. So the game shows no message, and returns to the list of accounts.
TEST_F(AccountTest, FailedSignInIsReportedOnce) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    PlayedSteps player(game);
    OpenDialog<AccountLinkingInitData>();
    Config::Inst().STEAM_LOGIN_URL = game.Server->WebAddress() + "/login/steam/error";
    game.Press("Steam");
    ASSERT_TRUE(game.RunUntil([] { return UserFacingErrorMessage::Inst().IsActive(); }));
    UserFacingErrorMessage::Inst().PressButton();
    game.Wait(1);
    EXPECT_FALSE(InterfaceStage::FindText("You could not be signed in. Please try again.")) << GameRun::Texts();
    EXPECT_TRUE(InterfaceStage::Find("Steam")) << GameRun::Texts();

    (void)PhoneSimulationOptions::Set("signin.social", "cancel");
    player.Play("close; tap Avatar; tap Account; wait 1; tap Facebook/State; wait 2; lacks could not be signed");
}

// A phone may never answer a sign-in. The player must be able to go back and choose another account.
TEST_F(AccountTest, UnansweredSignInDoesNotBlockOtherAccounts) {
    (void)PhoneSimulationOptions::Set("signin.social", "ok");
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "device signin.google never; tap Avatar; wait 1; tap Account; wait 1; tap Google/State; wait 2; key 27");
    player.Play("wait 1; tap Facebook/State; reads Link account; lacks could not be signed in");
    player.Play("close; tap Avatar; wait 1; tap Account; wait 1; tap Apple/State; wait 1; key 27; wait 1");
    player.Play("lacks could not be signed in; reads Give up base");
}

// Some services have a web page for signing in. The player must get back to the game if that works, and also if the
// player cancels.
TEST_F(AccountTest, WebSignInPagesReturnToTheGame) {
    struct Page {
        const char *Button, *Ok, *Cancel;
        std::string Config::* Address;
    };
    const Page pages[] = {{"Steam", "/login/steam/ok", "/login/steam/cancel", &Config::STEAM_LOGIN_URL},
        {"Apple", "/login/apple/ok", "/login/apple/cancel", &Config::APPLE_LOGIN_URL},
        {"Zelmora", "/login/zml/ok", "/login/zml/cancel", &Config::ZML_LOGIN_PAGE_URL}};
    for (const Page& page : pages) {
        SCOPED_TRACE(page.Button);
        GameRun game;
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
        OpenDialog<AccountLinkingInitData>();
        Config::Inst().*page.Address = game.Server->WebAddress() + page.Cancel;
        game.Press(page.Button);
        ASSERT_TRUE(game.RunUntil([&] { return InterfaceStage::Find(page.Button); })) << GameRun::Texts();
        EXPECT_FALSE(InterfaceStage::FindText("You could not be signed in"))
            << "a cancelled sign-in must not be reported as a failure";
        EXPECT_FALSE(doors::Hud::IsLoadingScreenActive());
        Config::Inst().*page.Address = game.Server->WebAddress() + page.Ok;
        game.Press(page.Button);
        ASSERT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Link account") != std::string::npos; }))
            << game.Log.Lines();
        EXPECT_FALSE(doors::Hud::IsLoadingScreenActive()) << "the loading screen must not cover the question";
        game.Press("link");
        ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "alinkc"; })) << game.Look() << game.Log.Lines();
        game.Press("ok");
        game.Press("Skip");
        EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
        EXPECT_NE(GameLoginController::Inst().PrimaryLoginType(), AuthPlatform::guest);

        // A page that already knows the player signs in without a question.
        std::string& address = Config::Inst().*page.Address;
        address.resize(address.rfind("/ok"));
        game.Time.SetDate(Clock::UnixMilliseconds() + 1'900'000);
        doors::Session::ReloadGame("a test");
        EXPECT_TRUE(game.RunUntil([] { return !Game::Inst()->IsLive(); }));
        EXPECT_TRUE(game.RunUntil([&] { return game.Look() == "live"; })) << GameRun::Texts();
    }
}

// If the page were wider than the window, the player couldn't see the links for signing in.
TEST_F(AccountTest, SignInPageFitsAResizedWindow) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("tap Avatar; tap Account; tap Zelmora/State; wait 1; size 800 800; wait 0.2");
    const SceneObject* page = InterfaceStage::Find("WebPage(Clone)");
    ASSERT_TRUE(page);
    EXPECT_NEAR(page->Get<InterfaceElement>()->LocalRect().width, InterfaceRoot::All().front()->Size().x, 2);
}

TEST_F(AccountTest, MissingLegalTextsHaveNoLink) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("tap Avatar; tap Account; reads Privacy; lacks Licence; close");
    Config::Inst().LICENSE_AGREEMENT_URL = "https://papers.test/licence";
    player.Play("tap Avatar; tap Account; reads Licence");
    Config::Inst().LICENSE_AGREEMENT_URL.clear();
}

// Linking another account changes neither the way in which the player signs in nor the session, unless the player
// chooses the other account's base.
TEST_F(AccountTest, PlayerWithAnAccountCanLinkAnotherOne) {
    (void)PhoneSimulationOptions::Set("signin.social", "ok");
    for (const auto& row : WAYS_TO_LINK) {
        SCOPED_TRACE(row.Name);
        int other = 0;
        GameRun game([&](server::ServerOptions&, server::World& world) {
            if (row.HasOtherBase) other = world.Add("access_token", "local-social")->Id;
        });
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        PlayedSteps player(game);
        const int own = Config::Inst().USER_ID_INT;
        const auto link = [&](AuthPlatform network) {
            OpenDialog<AccountsInitData>();
            ASSERT_TRUE(game.RunUntil([&] { return FindRow(network); })) << game.Log.Lines();
            FindRow(network)->OnButtonClicked();
        };
        link(AuthPlatform::gpl);
        for (const char* button : {"link", "ok", "Skip"}) game.Press(button);
        ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "live"; })) << game.Log.Lines();

        link(AuthPlatform::fbg);
        if (row.HasOtherBase) {
            game.Press(row.KeepsOther ? "OtherKeep" : "Keep");
            game.Press("Confirm");
            game.Press("FinalConfirm");
        } else {
            // the dialog closes before the server answers, as can happen when a battle begins
            player.Play("reads Link account; latency 1; tap link; close; latency 0");
        }
        game.Press("ok");  // the player reads the result, even though the dialog was closed
        const int kept = row.KeepsOther ? other : own;
        EXPECT_TRUE(game.RunUntil([&] { return Game::Inst()->IsLive() && Config::Inst().USER_ID_INT == kept; }));
        EXPECT_EQ(GameLoginController::Inst().PrimaryLoginType(), AuthPlatform::gpl);
        OpenDialog<AccountsInitData>();
        EXPECT_TRUE(game.RunUntil([] {
            const AccountTypeItemController* linked = FindRow(AuthPlatform::fbg);
            return linked && linked->State() == AccountStatus::LINKED_NOT_PRIMARY;
        })) << "the second account must be linked, too: "
            << GameRun::Texts();
    }
}

// Checks that the device's games service gets the player's points and achievements, and can show them.
TEST_F(AccountTest, GamesServiceReceivesAndShowsAchievements) {
    GameRun game;
    PlayedSteps player(game);
    std::string asked;
    for (const char* name : {"EngineShowLeaderboard", "EngineShowAchievementsWindow"})
        Phone::Add(PhoneClass::INTERFACE, name, [&asked, name](auto) { return (asked += name) += ' ', Value(); });
    Config::Inst().ALLOW_ACCOUNT_LINKING = false;
    player.Play(
        "tap Avatar; wait 1; tap Medals; wait 1; lacks On Google; tap Achievements; wait 1;"
        "service get_activelinks refused; tap Sign in with Google; wait 1; tap OK; wait 1;"
        "service get_activelinks usual; tap Sign in with Google;"
        "reads Accounts can't be linked; wait 1; tap OK; wait 1; close");
    Config::Inst().ALLOW_ACCOUNT_LINKING = true;
    const auto restored = std::exchange(Config::Inst().GPL_LEADERBOARD_ID, "board");
    player.Play(
        "tap Avatar; wait 1; tap Medals; reads On Google; wait 1; tap On Google; wait 1;"
        "tap Sign in with Google");
    for (const char* button : {"link", "ok", "Skip"}) game.Press(button);
    EXPECT_EQ(asked, "") << "rankings must not be shown before the player has signed in with Google";
    player.Play(
        "live; wait 2; close; tap Avatar; wait 1; tap Medals; wait 1; tap On Google; wait 1; tap Achievements; wait 1");
    EXPECT_EQ(asked, "EngineShowLeaderboard EngineShowAchievementsWindow ");

    // A player who is signed in with another account must first switch to the account of the games service. If this
    // fails, the game goes on.
    UserAccountManager::Inst().SetLoginData(AuthPlatform::stm, "ticket", "local-steam");
    GameLoginController::Inst().SetPrimaryLoginType(AuthPlatform::stm);
    UserAccountManager::Inst().LogoutOfAccountType(AuthPlatform::gpl);
    asked.clear();
    (void)PhoneSimulationOptions::Set("signin.google", "cancel");
    player.Play("tap On Google; wait 1; tap Sign in with Google; reads could not be signed in; wait 1; tap OK; wait 1");
    (void)PhoneSimulationOptions::Set("signin.google", "ok");
    player.Play("tap Sign in with Google; wait 2; live; wait 3");
    EXPECT_EQ(asked, "EngineShowLeaderboard ");
    Config::Inst().GPL_LEADERBOARD_ID = restored;
}

// Checks that a player with an account has a code for friends, and gets a prize for each friend who uses it.
TEST_F(AccountTest, InvitedFriendsBringPrizes) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    OpenDialog<AccountLinkingInitData>();
    for (const char* button : {"Google", "link", "ok", "Skip"}) game.Press(button);
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "live"; })) << game.Log.Lines();
    std::string lines;
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::BaseChange base(world.Players().front()->Base, game.Server->GetDefinitions());
        server::ThankInviter(base);
        server::WelcomeInvited(base);
        lines = base.Lines;
    });
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    ASSERT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Prize received") != std::string::npos; }));
    for (int i = 0; i < 20 && !UIManager::Inst().DialogPackageWithTagExists("SocialCodeAcceptedPopup"); ++i) {
        game.RunFrames(20);  // a notice that has just appeared can't be tapped yet
        game.TapText("Prize received");
    }
    game.Press("Share");  // this button leads from the prize to the player's own code
    ASSERT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Friends: 1 of 1") != std::string::npos; }))
        << GameRun::Texts();
    std::string code;
    EXPECT_TRUE(game.RunUntil([&] {  // waits for both, since the prizes and the code come from different servers
        code = Context::Root().GetValueOrElse("instances.base.SocialInviteSystem.code", "");
        return GameRun::Texts().find("\n" + code + "\n") != std::string::npos;
    })) << GameRun::Texts();
    game.Picture("invite");
    game.TapText("Copy");
    EXPECT_NE(Application::Clipboard().find(code), std::string::npos) << Application::Clipboard();
    const int before = Context::Root().GetValueOrElse("instances.base.Ore.cur", 0);
    game.TapText("Collect");
    EXPECT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Received") != std::string::npos; }))
        << GameRun::Texts();
    EXPECT_GT(Context::Root().GetValueOrElse("instances.base.Ore.cur", 0), before);
}

TEST_F(AccountTest, LinkingCanBeCancelledAtEachStep) {
    GameRun game([&](server::ServerOptions&, server::World& world) { world.Add("auth_code", "local-google"); });
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const std::string token = Secrets::Get("GuestToken");
    OpenDialog<AccountLinkingInitData>();
    const auto isSeen = [](std::string_view text) {
        return [text] { return GameRun::Texts().find(text) != std::string::npos; };
    };

    const struct {
        std::vector<const char*> Presses;
        const char* Seen;
        int StepsBack;
    } ROWS[] = {{{"Google"}, "Both accounts", 1}, {{"Google", "Keep"}, "Both accounts", 2},
        {{"Google", "OtherKeep", "Confirm"}, "cannot be undone", 2}};

    for (const auto& row : ROWS) {
        ASSERT_TRUE(game.RunUntil(isSeen("Add another way to sign in"))) << GameRun::Texts();
        for (const char* button : row.Presses) game.Press(button);
        ASSERT_TRUE(game.RunUntil(isSeen(row.Seen))) << GameRun::Texts();
        for (int i = 0; i < row.StepsBack; ++i) {
            UIManager::Inst().CloseCurrentVisibleFullscreenDialog();
            game.RunFrames(3);
        }
    }
    ASSERT_TRUE(game.RunUntil(isSeen("Add another way to sign in"))) << GameRun::Texts();
    UIManager::Inst().CloseCurrentVisibleFullscreenDialog();
    EXPECT_EQ(game.Run(), "live");
    EXPECT_EQ(Secrets::Get("GuestToken"), token);
    EXPECT_EQ(GameLoginController::Inst().PrimaryLoginType(), AuthPlatform::guest);
}

// A guest's base is lost without its key. If the key can't be saved, because the keyring is locked or the disk is full,
// the player must be warned in time.
TEST_F(AccountTest, GuestIsWarnedIfTheSignInCannotBeSaved) {
    Secrets::Open(Secrets::Storage::FILE, "/proc/none/secrets.json");
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    EXPECT_TRUE(game.RunUntil(
        [] { return GameRun::Texts().find("This device can't save your sign-in") != std::string::npos; }, 20))
        << GameRun::Texts();
    game.Press("ok");
    EXPECT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Add another way to sign in") != std::string::npos; }))
        << GameRun::Texts();
    Secrets::Close();
}

// Tests all answers of the account services, and none. The player mustn't lose a base without having chosen that, and
// mustn't wait forever.
TEST_F(AccountTest, LinkingNeverLosesABaseUnasked) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const std::string own = Config::Inst().USER_ID, ownBase = "\"" + own + R"(":{"planetId":101})";
    const auto with = [&](std::string_view other) { return "{" + ownBase + std::string(other) + "}"; };
    const std::string used = with(R"(,"7":{"planetId":" 102 "})");

    enum class Closes { NEVER, UNDER_WAY };
    const struct {
        const char* Name;
        std::optional<std::string> Bases;  // empty if the service refuses the request
        std::optional<std::string> Link = std::nullopt;
        const char* Silent = "";
        std::string Ends = "failed ";
        Closes Dialog = Closes::NEVER;
    } ROWS[] = {
        {"no comparison", std::nullopt},
        {"a broken comparison", "{"},
        {"a planet without a valid number", with(R"(,"7":{"planetId":"?"})")},
        {"another player without a planet, who may still have a base", with(R"(,"7":{"level":3})"), std::nullopt, "",
            "known failed "},
        {"another player without a valid number", with(R"(,"x":{"planetId":102})")},
        {"three bases", with(R"(,"7":{"planetId":102},"8":{"planetId":103})")},
        {"only bases of others", R"({"7":{"planetId":102},"8":{"planetId":103}})"},
        {"an unanswered comparison", used, "", "get_accountlink"},
        {"a refused link", used, std::nullopt, "", "known failed "},
        {"a refused link after its dialog was closed", used, std::nullopt, "", "known ", Closes::UNDER_WAY},
    };
    struct Reader : ZelObject {
        void OnKnown(AccountLink::Bases bases) { Read += bases == AccountLink::Bases::BOTH_USED ? "known " : "new "; }
        void OnFailed(std::string_view) { Read += "failed "; }
        void OnLinked() { Read += "linked "; }
        std::string Read;
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        game.Server->Change([&](server::ServerOptions& options, server::World&) {
            options.Requests = {{"get_accountlink", row.Bases}, {"put_accountlink", row.Link}};
            options.Unanswered = row.Silent;
        });
        const auto reader = New<Reader>();
        Ref<AccountLink> link = New<AccountLink>(*doors::Session::FrameworkComms());
        link->OnBasesKnown.Add<&Reader::OnKnown>(reader.Get());
        link->OnFailed.Add<&Reader::OnFailed>(reader.Get());
        link->OnLinked.Add<&Reader::OnLinked>(reader.Get());
        link->SignIn(AuthPlatform::gpl);
        if (*row.Silent) game.Wait(31);
        EXPECT_TRUE(game.RunUntil([&] { return !reader->Read.empty(); }, 5)) << game.Log.Lines();
        if (reader->Read == "known ") {
            link->Choose(AccountLink::Base::OWN);
            for (int i = 0; i < 2; ++i) link->LinkChosen();  // two presses count as one
            if (row.Dialog == Closes::UNDER_WAY) link->Dispose();
            EXPECT_TRUE(game.RunUntil([] { return !AccountLink::IsUnderWay(); }, 5));
        }
        EXPECT_EQ(reader->Read, row.Ends);
        // the player must read the result even though the dialog was closed
        if (row.Dialog == Closes::UNDER_WAY) game.Press("ok");
        SafeDispose(link);
        EXPECT_EQ(game.Look(), "live");
        EXPECT_EQ(Config::Inst().USER_ID, own);
        EXPECT_EQ(GameLoginController::Inst().PrimaryLoginType(), AuthPlatform::guest);
    }
    EXPECT_EQ(game.CountInSession("put_accountlink"), 3u) << "a second press must not send a second link";

    // The link gets no answer, and its dialog is closed. The next session begins with the base that the player has now.
    game.Server->Change([&](server::ServerOptions& options, server::World&) {
        options.Requests = {{"get_accountlink", used}}, options.Unanswered = "put_accountlink";
    });
    const auto reader = New<Reader>();
    Ref<AccountLink> link = New<AccountLink>(*doors::Session::FrameworkComms());
    link->OnBasesKnown.Add<&Reader::OnKnown>(reader.Get());
    link->SignIn(AuthPlatform::gpl);
    ASSERT_TRUE(game.RunUntil([&] { return !reader->Read.empty(); }, 5));
    link->Choose(AccountLink::Base::OWN);
    link->LinkChosen();
    SafeDispose(link);
    game.RunFrames(10);
    game.Time.Advance(100);
    game.RunFrames(10);
    EXPECT_TRUE(AccountLink::IsUnderWay()) << "a short visit to another app must not cancel the link";
    EXPECT_TRUE(game.RunUntil([] { return !Game::Inst()->IsLive(); }, 35)) << "an unanswered link must end the session";
    EXPECT_EQ(game.Run(), "live");
    EXPECT_TRUE(game.RunUntil([&] { return game.Look() == "ACCOUNT_LINKING_SIMPLE_MESSAGE"; }, 10))
        << "the next session must tell the player about the link";
    EXPECT_FALSE(AccountLink::IsUnderWay());
}

// The player has agreed to link an account that has no base. Meanwhile, another guest links a base to it. That base
// mustn't be lost.
TEST_F(AccountTest, AccountLinkedByAnotherGuestMeanwhileKeepsItsBase) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("live");
    Config::Inst().ZML_LOGIN_PAGE_URL = game.Server->WebAddress()
        + "/login/zml/ok";  // the page that also signs in the other client
    for (const char* who : {"", "other "})
        for (const char* step :
            {"tap Avatar", "wait 1", "tap Account", "wait 1", "tap Zelmora/State", "reads Link account"})
            player.Play(std::string(who) + step);
    player.Play("other tap Buttons/link; other reads Account linked; tap Buttons/link");
    player.Play("reads This account is already linked to another base");
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        for (const auto& each : world.Players())
            EXPECT_FALSE(each->Credentials.empty()) << "no account leads to the base of player " << each->Id;
    });
}

TEST_F(AccountTest, DeletingAnAccountNeedsTwoConfirmations) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    OpenDialog<AccountLinkingInitData>();
    for (const char* button : {"Google", "link", "ok", "Skip"}) game.Press(button);
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "live"; })) << game.Log.Lines();
    const auto ways = [&] {
        size_t count = 0;
        game.Server->Change(
            [&](server::ServerOptions&, server::World& world) { count = world.Players().front()->Credentials.size(); });
        return count;
    };
    OpenDialog<AccountsInitData>();
    for (const char* button : {"Delete", "no", "Delete", "yes"}) game.Press(button);
    ASSERT_TRUE(game.RunUntil([] { return GameRun::Texts().find("This is the last question") != std::string::npos; }));
    for (const char* button : {"no", "Delete", "yes"}) game.Press(button);
    EXPECT_GT(ways(), 0u);
    game.Press("Ok");
    EXPECT_TRUE(game.RunUntil([&] { return ways() == 0; })) << game.Log.Lines();
}

TEST_F(AccountTest, AccountStaysIfTheConnectionBreaksBeforeItsDeletion) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    OpenDialog<AccountLinkingInitData>();
    for (const char* button : {"Google", "link", "ok", "Skip"}) game.Press(button);
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "live"; })) << game.Log.Lines();
    OpenDialog<AccountsInitData>();
    for (const char* button : {"Delete", "yes"}) game.Press(button);
    ASSERT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Farewell") != std::string::npos; }));
    game.Server->ForPlayers([](server::GatewaySession& session) { session.Cut(); });
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "dc"; })) << game.Log.Lines();
    EXPECT_TRUE(Preferences::Has("AuthType")) << "the player would have to sign in again";
}

// Checks that a photograph is cut to a small square, sent to the account service, and then shown in lists.
TEST_F(AccountTest, PlayerCanUploadTheirPicture) {
    const std::string folder = testing::TempDir() + "avatar-" + ToText(getpid()), file = folder + "/photograph.png";
    Image photograph(600, 400);
    std::ranges::fill(photograph.Pixels, 200);
    ASSERT_TRUE(WriteFile(file, WritePng(photograph)) && WriteFile(folder + "/letter.txt", "no picture"));
    GameRun game({}, {.Folder = folder});
    PlayedSteps player(game);
    const auto choose = [&](const std::string& chosen) {
        ASSERT_TRUE(PhoneSimulationOptions::Set("image", chosen));
        game.TapAtRest([]() -> std::optional<Vector2> {
            const SceneObject* picture = InterfaceStage::Find("Who/Picture");
            return picture ? std::optional(GameRun::PixelOf(*picture)) : std::nullopt;
        });
    };
    player.Play("unanswered set_playeravatar; close; tap Avatar; wait 1");
    choose(folder + "/letter.txt");
    player.Play("reads This file can't be read; wait 1; tap OK; wait 1");
    choose(file);  // a player who has chosen the wrong picture can choose another one at once
    // Some services use the same address for the new picture as for the old one.
    player.Play(fmt::format("service get_playeravatarurl {{\"avatarURL\":\"{}/avatars/{}.txt\"}}",
        game.Server->WebAddress(), Config::Inst().USER_ID));
    // The connection can break while the player is choosing a picture.
    player.Play("wait 1; unanswered nothing; reload; close; tap Avatar; wait 1");
    const std::string kept = fmt::format("{}/web/avatars/{}.png", folder, Config::Inst().USER_ID);
    Image avatar;
    std::string bytes;
    ASSERT_TRUE(game.RunUntil([&] { return ReadFile(kept, bytes); })) << game.Log.Lines();
    EXPECT_TRUE(ReadImage(bytes, avatar));
    EXPECT_EQ(std::pair(avatar.Width, avatar.Height), std::pair(100, 100));
    const auto isSeenAt = [](std::string_view place) {
        return [place] {
            const SceneObject* face = InterfaceStage::Find(place);
            auto* picture = face ? face->Get<TextureWidget>() : nullptr;
            return picture && picture->IsEnabled() && picture->GetTexture() && picture->GetTexture()->Width() == 100;
        };
    };
    const auto isInProfile = isSeenAt("Who/Picture/Face"), isInCorner = isSeenAt("Avatar/Face");
    EXPECT_TRUE(game.RunUntil(isInProfile)) << game.Log.Lines();
    const auto face = [] { return InterfaceStage::Find("Who/Picture/Face")->Get<TextureWidget>()->GetTexture(); };
    const Ref<Texture> first = face();
    choose(file);
    player.Play("reads only just changed; wait 1; tap OK; wait 10");
    std::ranges::fill(photograph.Pixels, 90);
    ASSERT_TRUE(WriteFile(file, WritePng(photograph)));
    choose(file);
    EXPECT_TRUE(game.RunUntil([&] { return isInProfile() && face() != first; })) << game.Log.Lines();

    // If the service can't be reached for a moment, the player's picture must come back in the same session.
    player.Play("service get_playeravatarurl refused");
    AvatarLoader::Inst().OnAvatarUploaded.Raise();
    player.Play("wait 1; service get_playeravatarurl usual; close; tap Avatar");
    EXPECT_TRUE(game.RunUntil(isInProfile));
    player.Play("service get_playeravatarurl refused");
    AvatarLoader::Inst().OnAvatarUploaded.Raise();
    player.Play("reload; close; service get_playeravatarurl usual; wait 1");
    EXPECT_FALSE(isInCorner());
    EXPECT_TRUE(game.RunUntil(isInCorner, 70)) << "the picture in the corner must appear by itself";
}

// Lists use their rows again for other players while they scroll. Each row must show the right player's picture.
TEST_F(AccountTest, ReusedListRowsShowTheRightPicture) {
    const std::string folder = testing::TempDir() + "faces-" + ToText(getpid());
    Image photograph(100, 100);
    for (const char* player : {"7001", "7003"}) {
        std::ranges::fill(photograph.Pixels, player[3]);
        ASSERT_TRUE(WriteFile(fmt::format("{}/web/avatars/{}.txt", folder, player), ToBase64(WritePng(photograph))));
    }
    GameRun game({}, {.Folder = folder});
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    Context::Root().SetItem("people.7004.icon", "characters/captain/face.png");
    for (const char* player : {"7001", "7002", "7003", "7004"})
        Context::Root().SetItem(fmt::format("dialog.faces.{}.playerId", player), player);
    SceneObject& row = AddChild(InterfaceRoot::All().front()->Object(), *Template::Find("Parts/Portrait"));
    auto& shown = row.Add<ContextPathComponent>();
    auto* face = row.FindChild("Face")->Get<TextureWidget>();
    const auto isSeen = [&] { return face->IsEnabled() && face->GetTexture() && face->GetTexture()->Width() == 100; };
    shown.SetPath("/dialog.faces.7001");
    EXPECT_TRUE(game.RunUntil(isSeen)) << game.Log.Lines();
    shown.SetPath("/dialog.faces.7002");
    game.Wait(1);
    EXPECT_FALSE(isSeen()) << "a player without a picture must not get that of another player";
    shown.SetPath("/dialog.faces.7001");
    EXPECT_TRUE(game.RunUntil(isSeen)) << "the first player's picture must appear again";
    shown.SetPath("/dialog.faces.7003");
    game.Wait(1);
    EXPECT_TRUE(isSeen());
    shown.SetPath("/dialog.faces.7001");  // this picture is still being loaded
    shown.SetPath("/dialog.faces.7002");
    EXPECT_FALSE(game.RunUntil(isSeen, 2)) << "a late picture must not be shown for another player";
    shown.SetPath("/dialog.faces.7004");
    game.Wait(1);
    EXPECT_TRUE(face->IsEnabled() && face->GetTexture() && !isSeen())
        << "the row must show the game's own picture of the player";
    shown.SetPath("/dialog.faces.7001");
    game.Wait(1);
    EXPECT_TRUE(isSeen()) << "a player's photograph must replace the game's own picture";
}

}  // namespace qd
