#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Common/RankingBoard.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

class LeaderboardController : public DialogController {
    DESCRIBED(LeaderboardController, DialogController)
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    REQUIRED_FIELD(WeakRef<InfiniteLeaderboardComponent>, m_Board);
    DESCRIBED_END
public:
    void InitDialog(LeaderboardInitData& record) {
        AudioEngine::PlayBank("uibuttonleaderboard");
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
        Context::Root().SetPlainText(std::string(InfiniteLeaderboardComponent::PLACE) + ".title", record.Title);
        m_Board->SetBoardType({.Is = InfiniteLeaderboardComponent::Kind::WAR,
            .WarBoard = record.Board,
            .OwnRow = record.OwnRow,
            .OwnSide = record.OwnSide,
            .MostRows = record.MostRows});
    }

    void OnTabEnabled(const Tab& tab) const {
        using Kind = InfiniteLeaderboardComponent::Kind;
        const IShownMap* shown = tab.mTabId == "Targets" ? doors::Maps::Shown() : nullptr;
        Kind kind = Kind::MAP;
        int mapId = tab.mTabId == "Sector" ? doors::Maps::HomeSector() : doors::Maps::HomePlanet();
        if (shown) mapId = shown->ShownController().MapId();  // whom one could attack there
        if (tab.mTabId == "Targets") kind = Kind::TARGETS;
        if (tab.mTabId == "Alliance") kind = Kind::ALLIANCES;
        m_Board->SetBoardType({.Is = kind, .MapId = mapId});
    }
};
DESCRIBE(LeaderboardController)

static const DialogRow LEADERBOARD_DIALOGS[] = {
    {"Leaderboard", 50, 6, "UIAssets/Leaderboards/LeaderboardDialog.template",
        &DialogList::Add<LeaderboardController, LeaderboardInitData>},
};
static const DialogList LEADERBOARDS(LEADERBOARD_DIALOGS);

}  // namespace qd
