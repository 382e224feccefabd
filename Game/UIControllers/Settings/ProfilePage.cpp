#include "Game/Accounts/AvatarLoader.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/BattleResults/BattleResultManager.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/WhatsNewManagerController.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Controllers/Queries/LeaderboardRequestManager.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RelocationInitData.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/Doors/SupportInitData.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Settings/BuildQueueStatus.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Anchor.h"
#include "Platform/Widgets/Label.h"

namespace qd {

static constexpr std::string_view AT_WORK = "dialog.atWork", PROFILE = "dialog.playerProfile";

// ---- The list of queues ----

// Shows what is going on in each queue of work, such as research or the building of ships. The values of the rows are
// in "dialog.atWork".
class CurrentActivitiesFeed : public ZelBehaviour {
    DESCRIBED(CurrentActivitiesFeed, ZelBehaviour)
    DESCRIBED_END
public:
    static const BuildQueueStatus* Find(std::string_view queue) {
        const auto found = std::ranges::find(sShown, queue, &BuildQueueStatus::Queue);
        return found == sShown.end() ? nullptr : &*found;
    }
protected:
    void OnCreated() override {
        Context::Root().Get(AT_WORK);
        doors::RootView::OnBaseChanged.Add<&CurrentActivitiesFeed::Refresh>(this);
        Refresh();
    }

    void OnZelDestroy() override {
        Context::Root().ClearData(AT_WORK);
        sShown.clear();
        ZelBehaviour::OnZelDestroy();
    }
private:
    void Refresh() {
        const Ref<BaseQueueAgent> agent = doors::RootView::QueueAgent();
        if (!agent || !doors::RootView::IsInitialBaseDataLoaded()) return;
        const std::vector<BuildQueueStatus> old = std::exchange(sShown, ListBuildQueueStatus(*agent));
        for (const BuildQueueStatus& status : old)
            if (!Find(status.Queue)) Context::Root().ClearData(std::string(AT_WORK) + "." + status.Queue);
        for (size_t i = 0; i < sShown.size(); ++i) Write(sShown[i], static_cast<int>(i));
    }

    static void Write(const BuildQueueStatus& status, int place) {
        const Ref<Context> row = Context::Root().Get(std::string(AT_WORK) + "." + status.Queue);
        row->SetItem("order", place);
        row->SetItem("process", ">/buildqueues." + status.Queue + ".build");
        row->SetItem("isRunning", status.IsRunning ? 1 : 0);
        row->SetItem("isThere", status.ModuleId.empty() ? 0 : 1);
        row->SetItem("type", ">/objects." + status.Type);
        row->SetPlainText("text", status.Text);
        row->SetPlainText("button", status.Button);
    }

    static inline std::vector<BuildQueueStatus> sShown;
};
DESCRIBE(CurrentActivitiesFeed)

class CurrentActivityItem : public DynamicZelTableContextOnlyItem {
    DESCRIBED(CurrentActivityItem, DynamicZelTableContextOnlyItem)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Process);
    METHOD(OnRunningChanged);
    METHOD(OnFinishClick);
    METHOD(OnRunClick);
    DESCRIBED_END
public:
    // Called when the building has begun or ended something, so that the progress bar reads its values again.
    void OnRunningChanged() { m_Process->ForceFullRebind(); }

    void OnFinishClick() {
        if (const BuildQueueStatus* status = Shown()) FinishWorkIn(status->Queue, &Object(), "profile");
    }

    void OnRunClick() {
        if (const BuildQueueStatus* shown = Shown(); shown && shown->Run) {
            const BuildQueueStatus status = *shown;  // copies the row, since `Run` may close the dialog and destroy it
            status.Run(status);
        }
    }
private:
    const BuildQueueStatus* Shown() const {
        const std::string path = Path();
        return CurrentActivitiesFeed::Find(std::string_view(path).substr(path.rfind('.') + 1));
    }
};
DESCRIBE(CurrentActivityItem)

// ---- The page ----

class PlayerProfileContent : public TabContent {
    DESCRIBED(PlayerProfileContent, TabContent)
    REQUIRED_FIELD(WeakRef<Label>, m_Name);
    REQUIRED_FIELD(WeakRef<Anchor>, m_Rename);  // the button to change the name; it is right behind the name
    METHOD(OnRenameClick);
    METHOD(OnPictureClick);
    METHOD(OnPlanetClick);
    METHOD(OnSectorClick);
    METHOD(OnVipClick);
    METHOD(OnRelocateClick);
    METHOD(OnNemesisClick);
    METHOD(OnDominationClick);
    METHOD(OnNewsClick);
    METHOD(OnInviteClick);
    METHOD(OnSupportClick);
    DESCRIBED_END
public:
    void OnPlanetClick() { OpenDialog<LeaderboardInitData>("Planet"); }

    void OnSectorClick() { OpenDialog<LeaderboardInitData>("Sector"); }

    void OnVipClick() { OpenDialog<VIPIncentivesInitData>(); }

    void OnRelocateClick() { OpenDialog<RelocationInitData>(); }

    void OnNemesisClick() { ShowPlayer("nemesis"); }

    void OnDominationClick() { ShowPlayer("domination"); }

    void OnNewsClick() {
        if (auto* notes = WhatsNewManagerController::Current())
            notes->RequestWhatsNew("0", 0, WhatsNewManagerController::AskedBy::PLAYER);
    }

    void OnInviteClick() { OpenDialog<InviteFriendsInitData>(); }

    void OnSupportClick() { OpenDialog<SupportInitData>(); }

    void OnRenameClick() { OpenDialog<RenameInitData>(); }

    void OnPictureClick() { AvatarLoader::Inst().GetNativeDeviceAccountImage(AvatarLoader::AskedBy::PLAYER); }
protected:
    void OnCreated() override {
        m_Name->OnProcessed.Add<&PlayerProfileContent::PlaceRename>(this);
        Context::Root().ClearData(PROFILE);
        const Ref<Context> profile = Context::Root().Get(PROFILE);
        // shown until the server has sent the rank
        for (const char* key : {"planetRank", "sectorRank"}) profile->SetItem(key, "–");
        profile->SetPlainText("planetName", MapNames::Of(doors::Maps::HomePlanet()));
        profile->SetPlainText("sectorName", MapNames::Of(doors::Maps::HomeSector()));
        for (const std::string_view key : {"nemesis", "domination"}) {
            const Ref<Context> person = profile->Get(key);
            person->SetItem("count", 0);
            for (const char* value : {"playerId", "name", "online"}) person->SetItem(value, "");
        }
        doors::RootView::OnBaseChanged.Add<&PlayerProfileContent::Refresh>(this);
        Refresh();
    }
private:
    // The rank and the medals may change while the page is open.
    void Refresh() {
        ShowRank();
        TotalBattleResults(*Context::Root().Get(PROFILE));
        const int medals = Context::Root().GetValueOrElse("instances.base.PlayerInfo.lbScore", 0);
        if (std::exchange(mMedals, medals) == medals) return;
        RequestRank(doors::Maps::HomePlanet(), "planetRank");
        RequestRank(doors::Maps::HomeSector(), "sectorRank");
    }

    // Some servers send the player's rank only with the list of all ranks.
    void ShowRank() const {
        const std::string rank = Context::Root().GetValueOrElse("instances.base.PlayerInfo.vipRank", "");
        const bool isListed = Context::Root().GetValueOrElse("instances.base.VIP.current.rank", 0) > 0;
        const char* listed = isListed ? "[/instances.base.VIP.current.name]" : "[/s.profile_no_rank]";
        Context::Root().SetItem(
            std::string(PROFILE) + ".vipName", rank.empty() ? listed : "[/instances.base.VIP.table." + rank + ".name]");
    }

    void PlaceRename() {
        constexpr float GAP = 28;  // distance between the end of the name and the middle of the button
        const float end = m_Name->WidthOf(m_Name->ProcessedText());
        m_Rename->SetOffset({end + GAP, 0});
        m_Rename->UpdateNow();
    }

    void RequestRank(int mapId, std::string_view key) {
        const Ref<LeaderboardRequestManager> boards = doors::RootView::Leaderboards();
        if (boards && mapId > 0)
            boards->RequestLeaderboardByPlayer(mapId, Config::Inst().USER_ID, 1,
                LeaderboardRequest::Callback::Make<&PlayerProfileContent::ResponseOnRank>(this, key));
    }

    void ResponseOnRank(const LeaderboardResponse* response, std::string_view key) {
        if (response && response->NumRows() > 0)
            Context::Root().SetItem(std::string(PROFILE) + "." + std::string(key), "#" + ToText(response->GetRank(0)));
    }

    // Writes who has beaten the player most often, and whom the player has beaten most often.
    static void TotalBattleResults(Context& profile) {
        const Ref<BaseController> base = doors::RootView::Base();
        if (!base) return;
        const BattleResultManager log(*base);
        if (const std::string id = log.GetNemisis(); !id.empty())
            WriteOpponent(profile, "nemesis", id, log.GetNumOfSucessfullAttacksByOpponentAgainstPlayer(id),
                log.GetAllSummariesOfAttacksByOpponentAgainstPlayer(id));
        if (const std::string id = log.GetDominating(); !id.empty())
            WriteOpponent(profile, "domination", id, log.GetNumOfSuccessfulAttacksByPlayerAgainst(id),
                log.GetAllSummariesOfAttacksByPlayerAgainst(id));
    }

    static void WriteOpponent(Context& profile, const std::string& key, const std::string& id, int count,
        const std::vector<Ref<BattleResultController>>& battles) {
        if (battles.empty()) return;
        const Ref<Context> person = profile.Get(key);
        person->SetPlainText("name", PlayerNameForDisplay(battles.front()->OpponentName()));
        person->SetPlainText("playerId", battles.front()->OpponentId());
        person->SetPlainText("who", id);
        const bool isPlayer = id == battles.front()->OpponentId();
        person->SetItem("hasFace", isPlayer || Context::Root().Exists("people." + id) ? 1 : 0);
        person->SetItem("count", count);
    }

    static void ShowPlayer(std::string_view who) {
        OpenDialog<PlayerInfoInitData>(
            Context::Root().GetValueOrElse(std::string(PROFILE) + "." + std::string(who) + ".playerId", ""));
    }

    // The number of medals when the player's ranks were last requested. If it changes, the ranks are requested again.
    std::optional<int> mMedals;
};
DESCRIBE(PlayerProfileContent)

}  // namespace qd
