#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/SocialInviteSystemController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "QDProto/Enumerations.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include "Tests/Support/DialogRequests.h"

namespace qd {
namespace {

int AllFeatures(int) { return 1; }

TutorialStateType NoTutorial() { return TutorialStateType::Inactive; }

proto::AuthPlatform sLogin;

proto::AuthPlatform Login() { return sLogin; }

void OpenAtOnce(ScheduledDialog dialog) { dialog.Open->Process(); }

// A player who links an account is asked once for the code of a friend. The server's answer may come late.
TEST_F(BaseTest, LinkingAnAccountAsksOnceForAFriendsCode) {
    doors::RootView::FeatureState.SetFunction<&AllFeatures>();
    doors::RootView::TutorialState.SetFunction<&NoTutorial>();
    doors::Accounts::PrimaryLoginType.SetFunction<&Login>();
    doors::DialogScheduler::Schedule.SetFunction<&OpenAtOnce>();

    const struct {
        const char* Name;
        proto::AuthPlatform As;
        int Redeemed;
        bool IsKnown, IsAsked;
    } ROWS[] = {{"the player was invited", proto::AuthPlatform::gpl, 0, true, true},
        {"the server's answer comes late", proto::AuthPlatform::gpl, 0, false, true},
        {"the player has entered a code", proto::AuthPlatform::gpl, 1, true, false},
        {"the player has entered a code, the server's answer comes late", proto::AuthPlatform::gpl, 1, false, false},
        {"the player is a guest", proto::AuthPlatform::guest, 0, true, false}};

    int id = 10;
    for (const auto& row : ROWS) {
        const DialogRequests<SocialCodeInitData> dialogs;
        sLogin = row.As;
        const std::string name = ToText(++id);
        auto& invites = Make<SocialInviteSystemController>(name, "SocialInviteSystem", "SocialInviteSystem");
        if (row.IsKnown) Set(name, "redeemed", row.Redeemed);
        EXPECT_TRUE(dialogs.Asked().empty()) << row.Name;
        invites.CallbackAccountSwitchComplete();
        if (!row.IsKnown) Set(name, "redeemed", row.Redeemed);
        EXPECT_EQ(!dialogs.Asked().empty(), row.IsAsked) << row.Name;
    }
}

struct Reader : Disposable {
    void Read() { ++Times; }
    int Times = 0;
};

TEST_F(BaseTest, InvitationPrizesAreRequestedAnewWhileTheyAreShown) {
    auto& invites = Make<SocialInviteSystemController>("7", "SocialInviteSystem", "SocialInviteSystem");
    (void)TakeOrders();
    Set("7", "points", 1);
    EXPECT_EQ(TakeOrders(), "") << "prizes must not be requested while nobody looks at them";
    const auto reader = New<Reader>();
    invites.OnPrizesReceived.Add<&Reader::Read>(reader.Get());
    Set("7", "points", 2);
    EXPECT_EQ(TakeOrders(), "c 7 lp\n");
    Set("7", "points", 2);  // the answer has the same points
    EXPECT_EQ(TakeOrders(), "");
}

}  // namespace
}  // namespace qd
