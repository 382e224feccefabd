#include "Game/Controllers/Base/SocialInviteSystemController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Lib/Engine/UIManagement/DialogQueue.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Scene/World.h"
#include "QDProto/Enumerations.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

int AllFeatures(int) { return 1; }
TutorialStateType NoTutorial() { return TutorialStateType::Inactive; }
proto::AuthPlatform sLogin;
proto::AuthPlatform Login() { return sLogin; }

// Who links an account is asked once who has invited them, also when the server's answer comes later.
TEST_F(BaseTest, WhoHasLinkedAnAccountIsAskedForTheirFriendsCode) {
    doors::RootView::FeatureState.SetFunction<&AllFeatures>();
    doors::RootView::TutorialState.SetFunction<&NoTutorial>();
    doors::Accounts::PrimaryLoginType.SetFunction<&Login>();
    const struct { const char* Name; proto::AuthPlatform As; int Redeemed; bool IsKnown, IsAsked; } ROWS[] = {
        {"invited", proto::AuthPlatform::gpl, 0, true, true}, {"known later", proto::AuthPlatform::gpl, 0, false, true},
        {"has said it", proto::AuthPlatform::gpl, 1, true, false}, {"has said it, known later", proto::AuthPlatform::gpl, 1, false, false},
        {"a guest", proto::AuthPlatform::guest, 0, true, false}};
    const auto IsAsked = [&] { return UIManager::Inst().DialogPackageWithTagExists("SocialCodeInput"); };
    World scene;
    const Ref<SceneObject> root = New<SceneObject>("Root");
    int id = 10;
    for (const auto& row : ROWS) {
        UIManager::RecreateSingleton();
        UIManager::Inst().AddQueue(New<DialogQueue>(1, *root, 0));
        UIManager::Inst().Init(root.Get(), New<DialogRegistration>());
        UIManager::Inst().OnGameReady();
        sLogin = row.As;
        const std::string name = ToText(++id);
        auto& invites = Make<SocialInviteSystemController>(name, "SocialInviteSystem", "SocialInviteSystem");
        if (row.IsKnown) Set(name, "redeemed", row.Redeemed);
        EXPECT_FALSE(IsAsked()) << row.Name;
        invites.CallbackAccountSwitchComplete();
        if (!row.IsKnown) Set(name, "redeemed", row.Redeemed);
        EXPECT_EQ(IsAsked(), row.IsAsked) << row.Name;
    }
    UIManager::RecreateSingleton();
}

}  // namespace
}  // namespace qd
