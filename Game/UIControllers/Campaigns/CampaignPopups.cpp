#include "Game/UIControllers/Campaigns/CampaignPopups.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Campaigns/CampaignDialogData.h"
#include "Game/UIControllers/Common/ItemPreview.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Lib/Engine/UIManagement/InputGracePeriod.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static TLCEventController* CampaignOf(std::string_view id) { return FindInBase<TLCEventController>(id); }

// A popup about one campaign, which closes when the campaign ends.
class CampaignPopup : public DialogController {
    DESCRIBED(CampaignPopup, DialogController)
    DESCRIBED_END
public:
    void InitDialog(TLCInfoInitData& record) { (void)Begin(record.CampaignId); }
protected:
    TLCEventController* Begin(std::string_view id) {
        TLCEventController* campaign = CampaignOf(id);
        if (!campaign) return Close(), nullptr;
        campaign->OnDisposed.Add<&CampaignPopup::Close>(this);
        Object().Get<ContextPathComponent>()->SetPath(campaign->Path());
        return campaign;
    }
};
DESCRIBE(CampaignPopup)

// ---- Requirements of a campaign ----

class TLCRestrictionsPopupDialogController : public CampaignPopup {
    DESCRIBED(TLCRestrictionsPopupDialogController, CampaignPopup)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    DESCRIBED_END
public:
    void InitDialog(TLCRestrictionsPopupInitData& record) {
        TLCEventController* campaign = Begin(record.CampaignId);
        if (!campaign) return;
        mCampaign = campaign;
        campaign->OnRestrictionsChanged.Add<&TLCRestrictionsPopupDialogController::Fill>(this);
        campaign->Controller()->OnTLCEligibilityChanged.Add<&TLCRestrictionsPopupDialogController::Fill>(this);
        Fill();
    }
private:
    void Fill() {
        const Ref<TLCEventController> campaign = mCampaign.Hold();
        if (!campaign || !campaign->IsDisplayable()) return Close();
        std::vector<std::string> paths;
        const auto number = [&](const std::string& path) { return campaign->Node().GetValueOrElse(path, 0); };
        for (const int i :
            ContextUtils::NumberedKeys(campaign->Node().Exists("restrictions"), number("restrictions.count")))
            for (int j = 0; j < number(fmt::format("restrictions.{}.conditionsCount", i)); ++j) {
                const std::string place = fmt::format("restrictions.{}.conditions.{}", i, j);
                if (!campaign->Node().Exists(place)) break;
                paths.push_back(campaign->Path() + "." + place);
            }
        m_Table->ShowItems(paths);
    }

    WeakRef<TLCEventController> mCampaign;
};
DESCRIBE(TLCRestrictionsPopupDialogController)

// ---- Rewards of a campaign ----

class TLCRewardItemListPopupDialogController : public CampaignPopup {
    DESCRIBED(TLCRewardItemListPopupDialogController, CampaignPopup)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    DESCRIBED_END
public:
    void InitDialog(TLCRewardItemListPopupInitData& record) {
        if (!Begin(record.CampaignId)) return;
        Context::Root().SetItem("dialog.campaignPrizes.title", record.Title);
        std::vector<std::string> rows;
        for (const std::string& path : record.Prizes) {
            const Context* prize = Context::Root().Exists(path);
            const bool isHeading = prize && prize->GetValueOrElse("isHeader", 0) == 1;
            if (prize) rows.push_back(isHeading ? prize->Process("[/s.tlc_prizes_of_run]") : path);
        }
        m_Table->ShowItems(rows);
        m_Table->OnItemSelected.Add<&TLCRewardItemListPopupDialogController::Select>(this);
    }
private:
    void Select(const Value&, std::string_view path) { ShowItemPreview(path); }
};
DESCRIBE(TLCRewardItemListPopupDialogController)

// ---- Choosing the fleet ----

class TLCFleetPickerController : public DialogController {
    DESCRIBED(TLCFleetPickerController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ItemTable);
    METHOD(OnHangarClick);
    DESCRIBED_END
public:
    void InitDialog(TLCFleetPickerInitData&) {
        // a fleet may have returned to the base
        doors::RootView::OnBaseChanged.Add<&TLCFleetPickerController::Fill>(this);
        m_ItemTable->OnItemSelected.Add<&TLCFleetPickerController::ResponseOnFleet>(this);
        Fill();
    }

    void OnHangarClick() {
        Close();
        OpenDialog<FleetManagerInitData>();
    }
private:
    void Fill() {
        const Ref<FleetManager> fleets = doors::RootView::Fleets();
        if (!fleets) return Close();
        std::vector<std::string> paths;
        for (const Ref<ProxyFleet>& fleet : fleets->ProxyFleets())
            if (IsHere(StatusOf(fleet->BaseFleet()))) paths.push_back(fleet->Path());
        m_ItemTable->ShowItems(paths);
    }

    static bool IsHere(FleetStatus status) {
        using enum FleetStatus;
        return status != GONE && status != AWAY && status != DOCKING && status != FIGHTING && status != EMPTY;
    }

    void ResponseOnFleet(const Value&, std::string_view path) {
        CampaignDialogData::ChooseFleet(path.substr(path.rfind('.') + 1));
        Close();
    }
};
DESCRIBE(TLCFleetPickerController)

// ---- Announcing new campaigns ----

class TLCAnnouncementDialogController : public DialogController {
    DESCRIBED(TLCAnnouncementDialogController, DialogController)
    METHOD(NextBtn);
    METHOD(PrevBtn);
    METHOD(PlayBtn);
    DESCRIBED_END
public:
    static bool CanOpen(CampaignAnnouncementInitData&) { return !Announced().empty(); }

    void InitDialog(CampaignAnnouncementInitData&) {
        mCampaigns = Announced();
        const Ref<BaseController> base = doors::RootView::Base();
        base->OnTimedEncounterDisposed.Add<&TLCAnnouncementDialogController::ShowAgain>(this);
        base->OnTLCStateChanged.Add<&TLCAnnouncementDialogController::ShowAgain>(this);
        Object().GetOrAdd<InputGracePeriod>().OnSeen.Add<&TLCAnnouncementDialogController::NoteRead>(this);
        Select<0>();
    }

    void NextBtn() { Select<1>(); }

    void PrevBtn() { Select<-1>(); }

    void PlayBtn() {
        const TLCEventController* campaign = CampaignOf(mShown);
        Close();
        if (campaign) OpenDialog<CampaignsInitData>(campaign->Id());
    }
protected:
    void OnFrame() override {
        if (!std::exchange(mHasChanged, false)) return;
        // adds campaigns that the server has announced since this dialog opened
        for (const WeakRef<TLCEventController>& one : Announced())
            if (std::ranges::find(mCampaigns, one.Get(), &WeakRef<TLCEventController>::Get) == mCampaigns.end())
                mCampaigns.push_back(one);
        Select<0>();
    }
private:
    // `OnTimedEncounterDisposed` is raised while the campaign still exists, so the list is only updated in the next
    // frame.
    void ShowAgain() { mHasChanged = true; }
    // Campaigns that the player hasn't seen in this dialog yet.
    static std::vector<WeakRef<TLCEventController>> Announced() {
        std::vector<Ref<TLCEventController>> campaigns = AllInBase<TLCEventController>();
        std::erase_if(campaigns, [](const auto& campaign) {
            return !campaign->IsListed() || campaign->IsFinished() || campaign->IsAnnouncementRead()
                || campaign->StartTime() < 1;
        });
        std::ranges::stable_sort(campaigns, {}, [](const auto& campaign) { return campaign->StartTime(); });
        return {campaigns.begin(), campaigns.end()};
    }

    template <int STEP> void Select() {
        std::erase_if(mCampaigns, [](const auto& one) {
            const Ref<TLCEventController> campaign = one.Hold();
            return !campaign || campaign->IsDisposed() || !campaign->IsDisplayable();
        });
        if (mCampaigns.empty()) return Close();
        const int last = static_cast<int>(mCampaigns.size()) - 1;
        const auto shown = std::ranges::find(mCampaigns, mShown, [](const auto& one) { return one->Id(); });
        const auto before = shown == mCampaigns.end() ? 0 : static_cast<int>(shown - mCampaigns.begin());
        const int index = std::clamp(before + STEP, 0, last);
        const Ref<TLCEventController> campaign = mCampaigns[static_cast<size_t>(index)].Hold();
        mShown = campaign->Id();
        Context::Root().SetItem("dialog.campaignNews.hasPrevious", index > 0 ? 1 : 0);
        Context::Root().SetItem("dialog.campaignNews.hasNext", index < last ? 1 : 0);
        Object().Get<ContextPathComponent>()->SetPath(campaign->Path());
        if (mIsSeen) NoteRead();
    }

    void NoteRead() {
        mIsSeen = true;
        if (const TLCEventController* campaign = CampaignOf(mShown))
            campaign->Comms()->TimeLimitedCampaignReadAnnouncement(mShown);
    }

    std::vector<WeakRef<TLCEventController>> mCampaigns;
    std::string mShown;
    bool mIsSeen = false, mHasChanged = false;
};
DESCRIBE(TLCAnnouncementDialogController)

static const RegisteredDialog CAMPAIGN_POPUPS[] = {
    {"TLCInfo", 35, 0, "UIAssets/Campaigns/InfoPopup.template",
        &RegisteredDialogs::Add<CampaignPopup, TLCInfoInitData>},
    {"TLCRestrictions", 35, 0, "UIAssets/Campaigns/RestrictionsPopup.template",
        &RegisteredDialogs::Add<TLCRestrictionsPopupDialogController, TLCRestrictionsPopupInitData>},
    {"TLCRewards", 35, 0, "UIAssets/Campaigns/PrizesPopup.template",
        &RegisteredDialogs::Add<TLCRewardItemListPopupDialogController, TLCRewardItemListPopupInitData>},
    {"TLC Repair Yard", 45, 0, "UIAssets/Campaigns/FleetPicker.template",
        &RegisteredDialogs::Add<TLCFleetPickerController, TLCFleetPickerInitData>},
    {"TLCAnnouncement", 50, 10, "UIAssets/Campaigns/AnnouncementDialog.template",
        &RegisteredDialogs::Add<TLCAnnouncementDialogController, CampaignAnnouncementInitData>},
};
static const RegisteredDialogs CAMPAIGN_POPUP_LIST(CAMPAIGN_POPUPS);

}  // namespace qd
