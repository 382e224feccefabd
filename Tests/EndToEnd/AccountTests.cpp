// A guest makes sure of their base by another way to sign in.
#include "Game/Accounts/GameLoginController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Accounts/AccountLinkingDialog.h"
#include "Game/UIControllers/Accounts/AccountManagementPage.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Social/Invites.h"
#include "Platform/Device/Application.h"
#include "Platform/Device/Scenario.h"
#include "Platform/Device/Secrets.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {

using proto::AuthPlatform;

struct AccountTest : testing::Test {
    AccountTest() { (void)Scenario::Set("signin.google", "ok"); }

    ~AccountTest() override { Scenario::Reset(); }
};

static AccountTypeItemController* FindRow(AuthPlatform network) {
    for (AccountTypeItemController* row :
        InterfaceRoot::All().front()->Object().GetAllBelow<AccountTypeItemController>())
        if (row->Network() == network) return row;
    return nullptr;  // or it isn't seen
}

TEST_F(AccountTest, AGuestLinksAnAccountAndPlaysOnWithIt) {
    const struct {
        const char* Name;
        bool HasOtherBase, KeepsOther;
    } ROWS[] = {{"a new account", false, false}, {"an account with a base, which is given up", true, false},
        {"an account with a base, which stays", true, true}};

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        int other = 0;
        GameRun game([&](server::Rules&, server::World& world) {
            if (row.HasOtherBase) other = world.Add("auth_code", "local-google")->Id;
        });
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        ASSERT_EQ(GameLoginController::Inst().PrimaryLoginType(), AuthPlatform::guest);
        const int guest = Config::Inst().USER_ID_INT;

        OpenDialog<AccountsInitData>();
        ASSERT_TRUE(game.RunUntil([] { return FindRow(AuthPlatform::gpl); })) << game.Log.Lines();
        EXPECT_FALSE(FindRow(AuthPlatform::ios));
        EXPECT_TRUE(game.RunUntil([] {
            return FindRow(AuthPlatform::gpl)->Object().LocalPosition().y
                > FindRow(AuthPlatform::fbg)->Object().LocalPosition().y;
        })) << "the rows lie upon each other";
        EXPECT_NE(GameRun::Texts().find("Not linked"), std::string::npos) << GameRun::Texts();
        FindRow(AuthPlatform::gpl)->OnButtonClicked();
        if (row.HasOtherBase) {
            game.Press(row.KeepsOther ? "OtherKeep" : "Keep");
            game.Press("Confirm");
            game.Press("FinalConfirm");
        } else game.Press("link");
        ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "alinkc"; })) << game.Look() << game.Log.Lines();
        EXPECT_EQ(Secrets::Get("GuestToken"), "");
        game.Press("ok");
        if (!row.KeepsOther) {  // now they may say who has invited them
            ASSERT_EQ(game.Run(), "SocialCodeInput") << game.Log.Lines();
            game.Press("Skip");
        }
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        EXPECT_EQ(GameLoginController::Inst().PrimaryLoginType(), AuthPlatform::gpl);
        EXPECT_EQ(Config::Inst().USER_ID_INT, row.KeepsOther ? other : guest);
        EXPECT_FALSE(Context::Root().Exists("dialog.accountlinking.bases")) << "what the dialog showed is gone";
    }
}

// With an account the player has a code for friends, and gets something for each who comes.
TEST_F(AccountTest, FriendsBringPrizes) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    OpenDialog<AccountLinkingInitData>();
    for (const char* button : {"Google", "link", "ok", "Skip"}) game.Press(button);
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "live"; })) << game.Log.Lines();
    std::string lines;
    game.Server->Change([&](server::Rules&, server::World& world) {
        server::BaseChange base(world.Players().front()->Base, game.Server->GetDefinitions());
        server::ThankInviter(base);
        server::WelcomeInvited(base);
        lines = base.Lines;
    });
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    ASSERT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Prize received") != std::string::npos; }));
    for (int i = 0; i < 20 && !UIManager::Inst().DialogPackageWithTagExists("SocialCodeAcceptedPopup"); ++i) {
        game.RunFrames(20);  // a notice that has just come can't be pressed by mistake
        game.TapText("Prize received");
    }
    game.Press("Share");  // from what a friend's code has brought to the player's own
    ASSERT_TRUE(game.RunUntil([] { return GameRun::Texts().find("1 of 1 friends") != std::string::npos; }))
        << GameRun::Texts();
    const std::string code = Context::Root().GetValueOrElse("instances.base.SocialInviteSystem.code", "");
    EXPECT_NE(GameRun::Texts().find("\n" + code + "\n"), std::string::npos) << GameRun::Texts();
    game.Picture("invite");
    game.TapText("Copy");
    EXPECT_NE(Application::Clipboard().find(code), std::string::npos) << Application::Clipboard();
    const int before = Context::Root().GetValueOrElse("instances.base.Ore.cur", 0);
    game.TapText("Collect");
    EXPECT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Received") != std::string::npos; }))
        << GameRun::Texts();
    EXPECT_GT(Context::Root().GetValueOrElse("instances.base.Ore.cur", 0), before);
}

TEST_F(AccountTest, ALinkCanBeLeftAtEachStep) {
    GameRun game([&](server::Rules&, server::World& world) { world.Add("auth_code", "local-google"); });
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
        ASSERT_TRUE(game.RunUntil(isSeen("Link one more way"))) << GameRun::Texts();
        for (const char* button : row.Presses) game.Press(button);
        ASSERT_TRUE(game.RunUntil(isSeen(row.Seen))) << GameRun::Texts();
        for (int i = 0; i < row.StepsBack; ++i) {
            UIManager::Inst().CloseCurrentVisibleFullscreenDialog();
            game.RunFrames(3);
        }
    }
    ASSERT_TRUE(game.RunUntil(isSeen("Link one more way"))) << GameRun::Texts();
    UIManager::Inst().CloseCurrentVisibleFullscreenDialog();
    EXPECT_EQ(game.Run(), "live");
    EXPECT_EQ(Secrets::Get("GuestToken"), token);
    EXPECT_EQ(GameLoginController::Inst().PrimaryLoginType(), AuthPlatform::guest);
}

}  // namespace qd
