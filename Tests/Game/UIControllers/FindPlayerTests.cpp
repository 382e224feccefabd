#include "Game/Comms/GameServiceProvider.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Widgets/InputField.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

// The service that knows who is online may not know a player. The search must find that player all the same.
TEST(FindPlayer, FindsPlayersOfUnknownOnlineStatus) {
    DialogStage stage(1280, 800);
    const auto provider = New<GameServiceProvider>();
    const auto comms = New<PelorixGatewayConnection>(*provider);
    const auto service = New<GameInfoRequestManager>();
    const auto find = [&](std::string_view number, std::string_view details, std::string_view presence) {
        stage.Stage.Root->GetInSubtree<InputField>()->SetValue(number);
        stage.Press("Search/FindButton");
        provider->OnPelorixMessage.Raise(details);
        provider->OnPelorixMessage.Raise(presence);
        stage.Frames(3);
    };
    stage.Show("UIAssets/People/FindPage");
    EXPECT_FALSE(stage.Find("Search/FindButton")->Get<MultiStateButton>()->ButtonEnabled())
        << "the button must be disabled while there is no name to find";
    find("7", R"(gi resp 1 true  {"7": {"playerName": "Ann", "playerLevel": 5}})", "gi resp 2 true 7 {}");
    EXPECT_TRUE(InterfaceStage::FindText("Ann"));
    EXPECT_FALSE(DialogStage::Find("NotFound"));
    find("8", "gi resp 3 true 8 {}", R"(gi resp 4 true  {"8": {"status": "false"}})");
    EXPECT_TRUE(DialogStage::Find("NotFound"));
    find("9", R"(gi resp 5 true  {"9": {"playerLevel": "1"}})", "gi resp 6 true 9 {}");
    EXPECT_TRUE(InterfaceStage::FindText("Player 9")) << "a player without a name must be shown by number";
    service->Dispose();
    provider->Dispose();
}

}  // namespace qd
