#include "Game/Accounts/PlatformComms.h"
#include "Game/Accounts/UserAccountManager.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/LinkToGoogleInitData.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Common/RankingBoard.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// ---- Achievements and rankings of the device's own service ----

static void ShowServicesRanking() { doors::Accounts::PlatformComms()->ShowLeaderboardWindow(); }

static void ShowServicesAchievements() { doors::Accounts::PlatformComms()->ShowAchievementWindow(); }

// Calls `show` if the player has signed in with Google, which achievements and rankings require.
static void ShowWithGoogle(Ref<Call> show) {
    if (doors::Accounts::PrimaryLoginType() == proto::AuthPlatform::gpl) return show->Process();
    UIManager::Inst().QueueDialog(New<LinkToGoogleInitData>(std::move(show)));
}

// ---- The dialog ----

class LeaderboardController : public DialogController {
    DESCRIBED(LeaderboardController, DialogController)
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    REQUIRED_FIELD(WeakRef<InfiniteLeaderboardComponent>, m_Board);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_GamesService);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ServicesRanking);
    METHOD(OnServicesRankingClick);
    METHOD(OnServicesAchievementsClick);
    DESCRIBED_END
public:
    void OnServicesRankingClick() { ShowWithGoogle(Call::Make<&ShowServicesRanking>(nullptr)); }

    void OnServicesAchievementsClick() { ShowWithGoogle(Call::Make<&ShowServicesAchievements>(nullptr)); }

    void InitDialog(LeaderboardInitData& record) {
        AudioEngine::PlayBank("uibuttonleaderboard");
        m_GamesService->SetActive(
            record.Board.empty() && !UserAccountManager::Inst().IsNetworkDisabled(proto::AuthPlatform::gpl));
        m_ServicesRanking->SetActive(!Config::Inst().GPL_LEADERBOARD_ID.empty());
        if (!record.Board.empty()) return ShowEvent(record);
        m_Tabs->OnTabSelectedEvent.Add<&LeaderboardController::OnTabEnabled>(this);
        m_Tabs->SetStartTab(record.StartTab);
    }

    bool GoTo(LeaderboardInitData& record) {
        return record.Board.empty() && m_Tabs->Object().IsActive()
            && (m_Tabs->SelectTabByString(record.StartTab), true);
    }
private:
    void ShowEvent(const LeaderboardInitData& record) const {
        m_Tabs->Object().SetActive(false);
        Context::Root().SetPlainText(std::string(InfiniteLeaderboardComponent::NODE_PATH) + ".title", record.Title);
        m_Board->SetBoardType({.Is = InfiniteLeaderboardComponent::Kind::WAR,
            .WarBoard = record.Board,
            .OwnRow = record.OwnRow,
            .OwnSide = record.OwnSide,
            .MostRows = record.MostRows});
    }

    void OnTabEnabled(const Tab& tab) const {
        using Kind = InfiniteLeaderboardComponent::Kind;
        // the page "Targets" is about the map that is open behind this dialog
        const IShownMap* shown = tab.mTabId == "Targets" ? doors::Maps::Shown() : nullptr;
        Kind kind = Kind::MAP;
        int mapId = tab.mTabId == "Sector" ? doors::Maps::HomeSector() : doors::Maps::HomePlanet();
        if (shown) mapId = shown->ShownController().MapId();
        if (tab.mTabId == "Targets") kind = Kind::TARGETS;
        if (tab.mTabId == "Alliance") kind = Kind::ALLIANCES;
        m_Board->SetBoardType({.Is = kind, .MapId = mapId});
    }
};
DESCRIBE(LeaderboardController)

static const RegisteredDialog LEADERBOARD_DIALOGS[] = {
    {"Leaderboard", 50, 6, "UIAssets/Leaderboards/LeaderboardDialog.template",
        &RegisteredDialogs::Add<LeaderboardController, LeaderboardInitData>},
};
static const RegisteredDialogs LEADERBOARDS(LEADERBOARD_DIALOGS);

}  // namespace qd
