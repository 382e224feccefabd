#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCRunthroughController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Campaigns/CampaignActions.h"
#include "Game/UIControllers/Campaigns/CampaignDialogData.h"
#include "Game/UIControllers/Campaigns/CampaignPopups.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

static TLCEventController* FindCampaign(std::string_view id) { return FindInBase<TLCEventController>(id); }

static void RequestCampaignRequirements() {
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms())
        comms->TimeLimitedCampaignUpdateRestrictions();
}

// ---- The list of campaigns ----

// The order in the list of campaigns. Those in which the player is fighting come first, then the open ones, then those
// that begin later, and last those that are over. In each group, campaigns with requirements come first. The rest is
// sorted by the time that is left.
static std::tuple<int, int, float> CampaignSortKey(const TLCEventController& campaign) {
    const auto ask = [&] {
        if (!campaign.IsRestricted()) return 3;
        if (campaign.IsQualified()) return 0;
        return campaign.IsAlmostQualified() ? 1 : 2;
    };
    if (campaign.IsFinished()) return {3, ask(), campaign.ShopCloseRemaining()};
    if (!campaign.EventStarted()) return {2, ask(), campaign.EventStartRemaining()};
    if (!campaign.IsRunning()) return {1, ask(), campaign.EventRemaining()};
    return {0, ask(), campaign.RunthroughRemaining()};
}

static std::vector<Ref<TLCEventController>> ListedCampaigns() {
    std::vector<Ref<TLCEventController>> campaigns = AllInBase<TLCEventController>();
    std::erase_if(campaigns, [](const auto& campaign) { return campaign->IsDisposed() || !campaign->IsListed(); });
    std::ranges::stable_sort(campaigns, {}, [](const auto& campaign) { return CampaignSortKey(*campaign); });
    return campaigns;
}

// ---- An enemy of the campaign ----

// An enemy on the bar that shows the campaign's progress. A tap shows details.
class TLCEncounterItemController : public ZelBehaviour {
    DESCRIBED(TLCEncounterItemController, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    METHOD(Selected);
    DESCRIBED_END
public:
    void Selected() {
        const std::string id = Context::Root().GetValueOrElse("dialog.campaign.campaign.Id", "");
        const Context* foe = Context::Root().Exists(m_Path->Path());
        if (TLCEventController* campaign = foe ? FindCampaign(id) : nullptr)
            campaign->OnTargetSelected(foe->GetValueOrElse("index", -1));
        CampaignDialogData::OnFleetChosen.Raise();
    }
protected:
    void OnFrame() override {
        const Context* foe = Context::Root().Exists(m_Path->Path());
        const auto* bar = Object().Parent() ? Object().Parent()->Get<Widget>() : nullptr;
        if (!foe || !bar) return;
        const float x = (foe->GetValueOrElse("share", 0.f) - 0.5f) * static_cast<float>(bar->Width());
        const Vector3 place = Object().LocalPosition();
        if (place.x != x) Object().SetLocalPosition({x, place.y, place.z});
    }
};
DESCRIBE(TLCEncounterItemController)

// ---- The dialog ----

// Shows one campaign with its progress, or a list if there are several.
class CampaignsDialogController : public DialogController {
    DESCRIBED(CampaignsDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Campaigns);
    REQUIRED_FIELD(WeakRef<CampaignActions>, m_Actions);
    METHOD(OnActClick);
    METHOD(OnGiveUpClick);
    METHOD(OnFleetClick);
    METHOD(OnPrizesClick);
    METHOD(OnInfoClick);
    METHOD(BackButtonClose);
    DESCRIBED_END
public:
    void InitDialog(CampaignsInitData& record);
    bool GoTo(CampaignsInitData& record);

    void OnActClick() {
        if (TLCEventController* campaign = Chosen()) m_Actions->DoNextStep(*campaign);
        ShowAgain();
    }

    void OnGiveUpClick() {
        if (const TLCEventController* campaign = Chosen())
            campaign->SpawnAbandonConfirmationDialog(
                Call::Make<&CampaignsDialogController::OnGivenUp>(this, campaign->Run()));
    }

    void OnFleetClick() { OpenDialog<TLCFleetPickerInitData>(); }

    void OnPrizesClick() {
        if (TLCEventController* campaign = Chosen())
            campaign->DisplayPrizeInfoPopup(TLCEventController::Prizes::OF_ALL_RUNS);
    }

    void OnInfoClick() {
        if (const TLCEventController* campaign = Chosen()) OpenDialog<TLCInfoInitData>(campaign->Id());
    }
protected:
    void BackButtonClose() override;
    void OnFrame() override;
private:
    // The data tree keeps the id of the campaign that was shown last. 0 means the list of campaigns.
    static constexpr std::string_view CHOSEN = "dialog.missionHub.tlc.campaign";
    TLCEventController* Chosen() const { return FindCampaign(mChosen); }
    void SelectTLCCampaign(std::string_view id);
    void ShowList();
    void ShowChosen();
    void ShowSybilIfWide() const;
    void ShowAgain() { mHasChanged = true; }
    void ResponseOnSelected(const Value&, std::string_view path) {
        SelectTLCCampaign(path.substr(path.rfind('.') + 1));
    }
    // Gives up a run, which is one attempt at the campaign. `asked` is the run that the player was asked about. It may
    // have ended meanwhile.
    void OnGivenUp(Ref<TLCRunthroughController> asked) {
        TLCEventController* campaign = Chosen();
        if (!campaign || !campaign->IsRunning() || campaign->Run() != asked.Get())
            return doors::Popups::ShowTargetGone();
        const std::string run = campaign->Path() + ".tlcRunthrough";
        if (PendingOrder::Send(
                fmt::format("[{0}.Id][{0}.isRunning]", run), [&] { (void)campaign->OnAbandon(); },
                Call::Make<&TLCEventController::ShowGivingUp>(campaign, 0)))
            campaign->ShowGivingUp(1);
    }
    std::string mChosen;
    bool mHasChanged = false;
};
DESCRIBE(CampaignsDialogController)

void CampaignsDialogController::InitDialog(CampaignsInitData& record) {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return Close();
    base->OnTLCStateChanged.Add<&CampaignsDialogController::ShowAgain>(this);
    base->OnTimedEncounterDisposed.Add<&CampaignsDialogController::ShowAgain>(this);
    doors::RootView::OnBaseChanged.Add<&CampaignsDialogController::ShowAgain>(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&CampaignsDialogController::ShowAgain>(this);
    CampaignDialogData::OnFleetChosen.Add<&CampaignsDialogController::ShowAgain>(this);
    m_Campaigns->OnItemSelected.Add<&CampaignsDialogController::ResponseOnSelected>(this);
    CampaignActions::OnLaunched.Add<&CampaignsDialogController::Close>(this);
    RequestCampaignRequirements();
    (void)GoTo(record);
}

bool CampaignsDialogController::GoTo(CampaignsInitData& record) {
    const std::vector<Ref<TLCEventController>> campaigns = ListedCampaigns();
    const std::string last = ToText(Context::Root().GetValueOrElse(CHOSEN, 0));
    const auto canOpen = [](const TLCEventController* campaign) { return campaign && !campaign->IsFinished(); };
    if (!record.CampaignId.empty()) SelectTLCCampaign(record.CampaignId);
    else if (campaigns.size() == 1) SelectTLCCampaign(campaigns.front()->Id());
    else SelectTLCCampaign(canOpen(FindCampaign(last)) ? last : "0");
    return true;
}

void CampaignsDialogController::SelectTLCCampaign(std::string_view id) {
    mChosen = id;
    int number = 0;
    (void)FromText(id, number);
    Context::Root().SetItem(CHOSEN, number);
    if (TLCEventController* campaign = Chosen()) campaign->MarkRead();
    ShowChosen();
}

void CampaignsDialogController::ShowChosen() {
    mHasChanged = false;
    TLCEventController* campaign = Chosen();
    if (!campaign || !campaign->IsListed()) return ShowList();
    campaign->MarkAsSeen();
    Object().Get<ContextPathComponent>()->SetPath(campaign->Path());
    ShowSybilIfWide();
    CampaignDialogData::Write(*campaign, CampaignActions::IsWaiting(*campaign));
}

// Sybil is the character who leads the campaign.
void CampaignsDialogController::ShowSybilIfWide() const {
    constexpr int ROOM_FOR_SYBIL = 1150;
    const auto* screen = Object().Get<Widget>();
    Context::Root().SetItem("dialog.campaign.isWide", screen && screen->Width() >= ROOM_FOR_SYBIL ? 1 : 0);
}

void CampaignsDialogController::ShowList() {
    mChosen = "0";
    Context::Root().SetItem(CHOSEN, 0);
    // the campaign that was shown may no longer exist
    Object().Get<ContextPathComponent>()->SetPath({});
    std::vector<std::string> paths;
    for (const Ref<TLCEventController>& campaign : ListedCampaigns()) {
        campaign->MarkAsSeen();
        paths.push_back(campaign->Path());
    }
    m_Campaigns->ShowItems(paths);
}

void CampaignsDialogController::OnFrame() {
    if (mHasChanged) return ShowChosen();
    if (!TimeManager::TimeFifthSecondPassed) return;
    ShowSybilIfWide();
    if (const TLCEventController* campaign = Chosen())
        CampaignDialogData::WriteClock(*campaign, CampaignActions::IsWaiting(*campaign));
}

void CampaignsDialogController::BackButtonClose() {
    if (mChosen == "0" || ListedCampaigns().size() < 2) return DialogController::BackButtonClose();
    RequestCampaignRequirements();
    ShowList();
}

static const RegisteredDialog CAMPAIGN_DIALOGS[] = {
    {CampaignsInitData::TAG, 50, 10, "UIAssets/Campaigns/CampaignsDialog.template",
        &RegisteredDialogs::Add<CampaignsDialogController, CampaignsInitData>},
};
static const RegisteredDialogs CAMPAIGNS(CAMPAIGN_DIALOGS);

}  // namespace qd
