#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Activities/FleetTemplates.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Wars.h"
#include "Game/UIControllers/Common/BaseAttack.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Wars/WarDialogs.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static CivilWarController* FindCivilWar(std::string_view id) { return FindInBase<CivilWarController>(id); }

// Shows the rankings of a civil war: the best places, the player's own place, and the prizes for it.
class CivilWarDialogController : public DialogController {
    DESCRIBED(CivilWarDialogController, DialogController)
    // a tab for alliances and one for sectors, if there are both rankings
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    METHOD(OnToWarClick);
    METHOD(OnFleetClick);
    METHOD(OnInfoClick);
    METHOD(OnPlayerRankingClick);
    METHOD(OnAllianceRankingClick);
    METHOD(OnSectorRankingClick);
    METHOD(OnPlayerTakeClick);
    METHOD(OnAllianceTakeClick);
    METHOD(OnSectorTakeClick);
    DESCRIBED_END
public:
    static bool CanOpen(CivilWarInitData& record) { return FindCivilWar(record.WarId) && BaseAttack::AllowsDialog(); }

    void InitDialog(CivilWarInitData& record) {
        const Ref<CivilWarController> war = FindCivilWar(record.WarId);
        if (!war) return Close();
        mWar = war.Get();
        // selected even if the tabs are hidden, since the tab also sets the heading
        m_Tabs->SelectTabByString(war->Node().GetValueOrElse("a.active", 0) == 1 ? "a" : "s");
        war->OnDisposed.Add<&CivilWarDialogController::Close>(this);
        doors::Wars::OnRankingsOutdated.Add<&CivilWarDialogController::RequestBoards>(this);
        doors::RootView::OnBaseChanged.Add<&CivilWarDialogController::FollowFleets>(this);
        doors::RootView::OnBaseChanged.Add<&CivilWarDialogController::FollowBoards>(this);
        FollowFleets();
        war->RequestPrizes();
        ShowWar(*this, *war);
        RequestBoards();
    }

    void OnToWarClick() { GoToWar(*this, *mWar); }

    void OnFleetClick() {
        const std::vector<std::string> fleets = FleetsToFight();
        if (fleets.empty()) return;
        const int chosen = Random::Shared().Range(0, static_cast<int>(fleets.size()));
        const int sector = mWar->Node().GetValueOrElse("targetSector", 0);
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        doors::Maps::LocateFleet(FleetQuery::OfType(fleets[static_cast<size_t>(chosen)]), sector);
    }

    void OnInfoClick() {
        if (mWar) ShowWarInfo(*mWar);
    }
    void OnPlayerRankingClick() { OpenWarRanking(*mWar, "p"); }
    void OnAllianceRankingClick() { OpenWarRanking(*mWar, "a"); }
    void OnSectorRankingClick() { OpenWarRanking(*mWar, "s"); }
    void OnPlayerTakeClick() { mWar->ClaimWarPrize("p"); }
    void OnAllianceTakeClick() { mWar->ClaimWarPrize("a"); }
    void OnSectorTakeClick() { mWar->ClaimWarPrize("s"); }
private:
    // The fleets that count in this war, and those that count in its events.
    std::string NamedFleets() const {
        std::string fleets;
        const auto add = [&](const Context& event) {
            for (const char* key : {"staticTargets", "dynamicTargets"}) fleets += event.GetValueOrElse(key, "") + ";";
        };
        add(mWar->Node());
        for (const auto& event : mWar->Controller()->FindAllObjectsOf<DestroyCargoEventController>())
            if (event->Node().GetValueOrElse("linkCivilWar", "") == mWar->CategoryId()) add(event->Node());
        return fleets;
    }

    std::vector<std::string> FleetsToFight() const { return FleetTemplates::ReadTargets(NamedFleets()); }

    void FollowFleets() {
        if (!mWar || mWar->IsDisposed()) return;
        const std::string named = NamedFleets();
        if (std::exchange(mNamed, named) != named)
            FleetTemplates::RequestUnknown(
                named, CallWith<std::string_view>::Make<&CivilWarDialogController::ShowWhetherThereAreFleets>(this));
        ShowWhetherThereAreFleets("");
    }

    // If there is only one of the two rankings, selects its tab.
    void FollowBoards() {
        if (!mWar || mWar->IsDisposed() || mWar->HasBoard("a") == mWar->HasBoard("s")) return;
        const char* only = mWar->HasBoard("a") ? "a" : "s";
        // the tab isn't selected a second time, since this would stop the scrolling
        const Tab* shown = m_Tabs->GetSelectedTab();
        if (!shown || shown->mTabId != only) m_Tabs->SelectTabByString(only);
    }

    void ShowWhetherThereAreFleets(std::string_view /*defined*/) {
        if (mWar && !mWar->IsDisposed()) mWar->Node().SetItem("hasFleets", FleetsToFight().empty() ? 0 : 1);
    }

    void RequestBoards() {
        if (!mWar || mWar->IsDisposed()) return;
        for (const std::string& board : mWar->ActiveBoards()) mWar->RequestBoard(board);
    }

    WeakRef<CivilWarController> mWar;
    std::string mNamed;
};
DESCRIBE(CivilWarDialogController)

static const RegisteredDialog CIVIL_WAR_DIALOGS[] = {
    {"ZezuRodu-Event", 50, 8, "UIAssets/Wars/CivilWarDialog.template",
        &RegisteredDialogs::Add<CivilWarDialogController, CivilWarInitData>},
};
static const RegisteredDialogs CIVIL_WARS(CIVIL_WAR_DIALOGS);

}  // namespace qd
