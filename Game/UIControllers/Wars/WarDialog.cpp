#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/Wars.h"
#include "Game/UIControllers/Common/BaseAttack.h"
#include "Game/UIControllers/Common/ClaimAmount.h"
#include "Game/UIControllers/Common/ItemPreview.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Wars/OutpostLegend.h"
#include "Game/UIControllers/Wars/WarDialogs.h"
#include "Lib/Core/Math/ColorUtils.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

static Ref<AllianceWarController> FindWar(std::string_view id) { return FindInBase<AllianceWarController>(id); }

// ---- A prize in a step ----

static void ClaimTierPrize(int amount, std::string warId, std::string prizePath) {
    if (const Ref<AllianceWarController> war = FindWar(warId)) war->ClaimWarPrize(prizePath, amount);
}

class WarPrize : public ZelBehaviour {
    DESCRIBED(WarPrize, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Prize);
    METHOD(OnTakeClick);
    METHOD(OnInfoClick);
    DESCRIBED_END
public:
    void OnTakeClick() {
        const Context* prize = Prize();
        if (!prize) return;
        const auto text = [&](const char* key) { return prize->GetValueOrElse(key, ""); };
        ClaimAmount::Claim(
            m_Prize->FullContextPath(), CallWith<int>::Make<&ClaimTierPrize>(nullptr, text("owner.Id"), text("path")));
    }
    void OnInfoClick() {
        if (const Context* prize = Prize())
            ShowPrizePreview(prize->GetValueOrElse("reward.type", ""), prize->GetValueOrElse("path", ""));
    }
private:
    const Context* Prize() const { return Context::Root().Exists(m_Prize->FullContextPath()); }
};
DESCRIBE(WarPrize)

// ---- The prizes for each place in a ranking ----

class WarRankPrizesDialog : public DialogController {
    DESCRIBED(WarRankPrizesDialog, DialogController)
    DESCRIBED_END
public:
    void InitDialog(WarRankPrizesInitData& record) {
        const Ref<AllianceWarController> war = FindWar(record.WarId);
        if (!war) return Close();
        war->OnDisposed.Add<&WarRankPrizesDialog::Close>(this);
        Object().Get<ContextPathComponent>()->SetPath(fmt::format("/{}.{}", war->FullContextStr(), record.Board));
    }
};
DESCRIBE(WarRankPrizesDialog)

class WarRankPrizeRow : public DynamicZelTableContextOnlyItem {
    DESCRIBED(WarRankPrizeRow, DynamicZelTableContextOnlyItem)
    METHOD(OnInfoClick);
    DESCRIBED_END
public:
    void OnInfoClick() { ShowItemPreview(Path() + ".prize"); }
};
DESCRIBE(WarRankPrizeRow)

// Sets the colour of a place in the ranking. The theme has a colour for each of the first places.
class WarPlaceColor : public ContextBindComponent {
    DESCRIBED(WarPlaceColor, ContextBindComponent)
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return "[theme.backgroundColour]"; }
    void UpdateValue(Context& context) override {
        Color color;
        if (ColorUtils::TryHexToColor(context.GetValueOrElse("theme.backgroundColour", ""), color))
            Object().Get<Widget>()->SetColor(color);
    }
};
DESCRIBE(WarPlaceColor)

// Opens the whole ranking. The first rows in the dialog behind it are requested again, so that both dialogs show the
// same.
void OpenWarRanking(WarController& war, std::string_view board) {
    OpenDialog<LeaderboardInitData>(war.Node().Process("[textThemeData.name]"), war.BoardId(board), war.OwnRowOf(board),
        war.OwnSideOf(board), war.Node().GetValueOrElse(std::string(board) + ".maxRows", -1));
    war.RequestBoard(board);
}

void ShowWar(DialogController& dialog, WarController& war) {
    dialog.Object().Get<ContextPathComponent>()->SetPath(war.Path());
    war.RequestSectorPointsUpdate();
    war.RequestAlliancePointsUpdate();
    war.CheckForRankUpdate();
    war.MarkRead();
}

void ShowWarInfo(const WarController& war) {
    const bool hasTheme = !war.Node().GetValueOrElse("infoPopupTheme", "").empty();
    doors::Popups::Add({.Tag = "WarInfo",
        .Title = war.Node().Process(hasTheme ? "[infoPopupData.infoPopupTitle]" : "[textThemeData.name]"),
        .Message = hasTheme ? "[infoPopupData.infoPopupDescription]" : "[textThemeData.mainInstructions]",
        .ContextPath = war.Path()});
}

void GoToWar(DialogController& dialog, const WarController& war) {
    const int sector = war.SectorToGoTo(), map = sector > 0 ? sector : doors::Maps::HomePlanet();
    dialog.CloseAll();  // the map may already be open behind the dialogs, so this shows it
    if (doors::Views::CurrentMapId() != map) doors::Views::RequestMetaView(map, nullptr);
}

// ---- The dialog of the war ----

// A step of a war's prizes. An alliance reaches the steps one after the other. Only the selected step shows all its
// prizes.
class WarPrizeStep : public ZelBehaviour {
    DESCRIBED(WarPrizeStep, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Tier);
    METHOD(OnClick);
    DESCRIBED_END
public:
    void OnClick();
};
DESCRIBE(WarPrizeStep)

// Sets the width of a step of prizes that isn't selected. The selected step is wider, and the others share the
// remaining room.
class WarPrizeStepWidth : public Component, protected Follower {
    DESCRIBED(WarPrizeStepWidth, Component)
    DESCRIBED_END
protected:
    void OnEnabled() override { Join(); }
    void OnDisabled() override { Leave(); }
    bool HasTargetChanged() override { return Wanted() != Object().Get<Widget>()->Width(); }
    void Follow() override { Object().Get<Widget>()->SetWidth(Wanted()); }
private:
    int Wanted() const {
        constexpr float MIN_WIDTH = 172, MAX_WIDTH = 300;
        const auto* own = Object().Get<Widget>();
        // `ladder` contains all steps. The object around it is as wide as the available room.
        const SceneObject* ladder = Object().Parent()->Parent();
        const auto* room = ladder && ladder->Parent() ? ladder->Parent()->Get<Widget>() : nullptr;
        if (!room) return own->Width();
        const std::vector<WarPrizeStepWidth*> sharing = ladder->GetAllInSubtree<WarPrizeStepWidth>();
        float left = static_cast<float>(room->Width()) - ChildrenBounds(*ladder).value_or(Rect()).width;
        for (const WarPrizeStepWidth* other : sharing)
            left += static_cast<float>(other->Object().Get<Widget>()->Width());
        return static_cast<int>(
            std::clamp(left / static_cast<float>(std::max<size_t>(sharing.size(), 1)), MIN_WIDTH, MAX_WIDTH));
    }
};
DESCRIBE(WarPrizeStepWidth)

// Shows an alliance war: both sides with their points, the first rows of the rankings, and the prizes.
class WarDialogController : public DialogController {
    DESCRIBED(WarDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Waiting);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Alliances);
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    METHOD(OnToWarClick);
    METHOD(OnJoinClick);
    METHOD(OnInfoClick);
    METHOD(OnLegendClick);
    METHOD(OnPlayerRankingClick);
    METHOD(OnAllianceRankingClick);
    METHOD(OnPlayerPlacesClick);
    METHOD(OnAlliancePlacesClick);
    METHOD(OnSectorRankingClick);
    METHOD(OnSectorPlacesClick);
    METHOD(OnSectorTakeClick);
    METHOD(OnPlayerTakeClick);
    METHOD(OnAllianceTakeClick);
    DESCRIBED_END
public:
    static bool CanOpen(WarInitData& record) { return FindWar(record.WarId) && BaseAttack::AllowsDialog(); }

    void InitDialog(WarInitData& record) {
        const Ref<AllianceWarController> war = FindWar(record.WarId);
        if (!war) return Close();
        mWar = war.Get();
        const std::vector<std::string> boards = war->ActiveBoards();
        // "p" is the ranking of players, for which this dialog has no tab
        if (!boards.empty() && boards.front() != "p")
            m_Tabs->SelectTabByString(boards.front() == "s" ? "sectors" : "alliances");
        war->OnDisposed.Add<&WarDialogController::Close>(this);
        war->OnTierDataSent.Add<&WarDialogController::ShowTiers>(this);
        doors::Wars::OnRankingsOutdated.Add<&WarDialogController::RequestBoards>(this);
        ShowWar(*this, *war);
        RequestBoards();
        // removes the notice that a new step of the prizes was reached, since the player sees it here
        HUDNotificationManager::EndNotices("Event Tier Unlocked");
    }

    void OnToWarClick() { GoToWar(*this, *mWar); }
    void OnJoinClick() {
        Close();
        OpenDialog<AllianceInitData>("join");
    }

    void OnInfoClick() {
        if (mWar) ShowWarInfo(*mWar);
    }

    void OnLegendClick() { OpenDialog<MiningOutpostLegendInitData>(); }
    void Choose(const Context* chosen) {
        if (!mWar) return;
        for (const std::string& path : mWar->Tiers()) {
            Context& tier = Context::Root().At(path);
            tier.SetItem("isChosen", &tier == chosen ? 1 : 0);
        }
    }

    void OnPlayerRankingClick() { OpenWarRanking(*mWar, "p"); }
    void OnAllianceRankingClick() { OpenWarRanking(*mWar, AllianceBoard()); }
    void OnPlayerPlacesClick() { ShowPlaces("p"); }
    void OnAlliancePlacesClick() { ShowPlaces(AllianceBoard()); }
    void OnPlayerTakeClick() { mWar->ClaimWarPrize("p"); }
    void OnAllianceTakeClick() { mWar->ClaimWarPrize(AllianceBoard()); }
    void OnSectorRankingClick() { OpenWarRanking(*mWar, "s"); }
    void OnSectorPlacesClick() { ShowPlaces("s"); }
    void OnSectorTakeClick() { mWar->ClaimWarPrize("s"); }
private:
    std::string_view AllianceBoard() const { return mWar && mWar->IsAllianceLeaderboardCumulative() ? "i" : "a"; }

    // Requests the rankings. Also requests the prizes the first time, and when the server has changed how it ranks
    // alliances.
    void RequestBoards() {
        if (!mWar) return;
        if (std::exchange(mAllianceBoard, AllianceBoard()) != AllianceBoard()) {
            m_Alliances->SetPath(AllianceBoard());
            m_Waiting->Ask(Call::Make<&AllianceWarController::RequestPrizes>(mWar.Get()));
            // Some servers send the prizes only once, so those that the client already has are shown.
            if (mWar->Node().GetValueOrElse("isReady", 0) == 1) ShowTiers();
        }
        mWar->RequestBoard("p");
        mWar->RequestBoard(AllianceBoard());
        if (mWar->HasBoard("s")) mWar->RequestBoard("s");
    }

    void ShowTiers() {
        m_Waiting->Finish();
        const bool isOver = mWar && mWar->EventCompleted();  // after the war the alliance can reach no further prizes
        const bool hasEnded = std::exchange(mWasOver, isOver) != isOver;
        if (!std::exchange(mHasChosen, true) || hasEnded) Choose(FindFirst());
    }

    // The first step with a prize that the player can claim, or else the next step that the alliance can reach.
    const Context* FindFirst() const {
        const std::vector<std::string> tiers = mWar ? mWar->Tiers() : std::vector<std::string>();
        for (const char* wanted : {"hasReady", "isNext", "level"})
            for (const std::string& path : tiers)
                if (const Context* tier = Context::Root().Exists(path); tier->GetValueOrElse(wanted, 0) != 0)
                    return tier;
        return nullptr;
    }

    void ShowPlaces(std::string_view board) {
        if (mWar) OpenDialog<WarRankPrizesInitData>(mWar->Id(), board);
    }

    WeakRef<AllianceWarController> mWar;
    std::string_view mAllianceBoard;
    bool mHasChosen = false, mWasOver = false;
};
DESCRIBE(WarDialogController)

void WarPrizeStep::OnClick() {
    Object().GetInAncestors<WarDialogController>()->Choose(Context::Root().Exists(m_Tier->FullContextPath()));
}

static const RegisteredDialog WAR_DIALOGS[] = {
    {"AWTier", 50, 8, "GameAssets/UI/Desktop/AllianceWar/AW_TierSelectionDialog.template",
        &RegisteredDialogs::Add<WarDialogController, WarInitData>},
    {"AllianceWarPrize", 45, 5, "GameAssets/UI/Desktop/AllianceWar/AW_LeaderboardPrizeDialog.template",
        &RegisteredDialogs::Add<WarRankPrizesDialog, WarRankPrizesInitData>},
};
static const RegisteredDialogs WARS(WAR_DIALOGS);

}  // namespace qd
