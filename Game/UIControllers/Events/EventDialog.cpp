#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/ClaimAmount.h"
#include "Game/UIControllers/Common/ItemPreview.h"
#include "Game/UIControllers/Common/NewMysteryBoxes.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Common/TableSort/EventTargetFilters.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Events/EventFaction.h"
#include "Game/UIControllers/Events/TargetList.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static Ref<DestroyCargoEventController> FindEvent(std::string_view id) {
    return FindInBase<DestroyCargoEventController>(id);
}

static void ClaimPrize(int amount, std::string_view eventId, std::string_view prizeId) {
    const Ref<DestroyCargoEventController> event = FindEvent(eventId);
    if (!event) return;
    const Context* prize = Context::Root().Exists(event->PrizePath(prizeId));
    if (prize && prize->GetValueOrElse("reward.tag", "") == MysteryBoxController::TAG)
        NewMysteryBoxes::Explain({event->Node().Process("[shown.name]")});
    event->ClaimEventPrize(prizeId, amount);
}

class EventPrizeCard : public ZelBehaviour {
    DESCRIBED(EventPrizeCard, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Prize);
    METHOD(OnClaimClick);
    METHOD(OnInfoClick);
    DESCRIBED_END
public:
    void OnClaimClick() {
        if (const Context* prize = Prize())
            ClaimAmount::Claim(m_Prize->Path(),
                CallWith<int>::Make<&ClaimPrize>(
                    nullptr, prize->GetValueOrElse("owner.Id", ""), prize->GetValueOrElse("id", "")));
    }

    void OnInfoClick() {
        if (const Context* prize = Prize()) ShowPrizePreview(prize->GetValueOrElse("reward.type", ""), m_Prize->Path());
    }
private:
    const Context* Prize() const { return Context::Root().Exists(m_Prize->Path()); }
};
DESCRIBE(EventPrizeCard)

// The dialog of an event. It shows the player's points, the prizes for them, and the fleets that bring points. At the
// end, the player can convert the remaining points into resources.
class EventDialogController : public DialogController {
    DESCRIBED(EventDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Prizes);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Targets);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Waiting);
    REQUIRED_FIELD(WeakRef<TableSortComponent>, m_TargetSort);
    REQUIRED_FIELD(WeakRef<TableSortComponent>, m_PrizeSort);
    METHOD(OnConvertClick);
    METHOD(OnSectorClick);
    METHOD(OnInfoClick);
    METHOD(OnRankingClick);
    METHOD(OnCivilWarClick);
    DESCRIBED_END
public:
    static bool CanOpen(EventInitData& record);
    void InitDialog(EventInitData& record);
    void OnConvertClick();
    void OnSectorClick();

    void OnRankingClick() {
        if (!mEvent) return;
        OpenDialog<LeaderboardInitData>(mEvent->Node().GetValueOrElse("shown.name", ""),
            mEvent->Node().GetValueOrElse("rankingBoard", ""), Config::Inst().USER_ID);
    }
    void OnCivilWarClick() {
        if (mEvent) OpenDialog<CivilWarInitData>(mEvent->Node().GetValueOrElse("civilWar.Id", ""));
    }
    void OnInfoClick() {
        if (!mEvent) return;
        doors::Popups::Add({.Tag = "EventInfo",
            .Title = "[shown.infoTitle]",
            .Message = "[shown.info]",
            .ContextPath = mEvent->Path()});
    }
private:
    using Step = DestroyCargoEventController::Step;
    void AskForSide();
    void ResponseOnCompleted(TimedEncounter& event, bool playSound);
    void FollowTargets();
    void ListTargets();
    void ShowTargets();
    void ListPrizes();
    void ShowPrizes();
    std::vector<std::string> PrizePaths() const;
    void ShowFirstToTake();
    void Ask(int points);
    void OnConfirmed();
    bool TellOfPrizes() const;

    void Convert(Step step) {
        if (mEvent && !mEvent->IsDisposed()) mEvent->TryClaimResources(step);
    }

    WeakRef<DestroyCargoEventController> mEvent;
    std::vector<std::string> mShownPrizes, mTargets;
};
DESCRIBE(EventDialogController)

bool EventDialogController::CanOpen(EventInitData& record) {
    const Ref<DestroyCargoEventController> event = FindEvent(record.EventId);
    if (!event) return false;
    const bool hasBegun = event->EventStarted() || event->Node().GetValueOrElse("canOpenStoreEarly", 0) == 1;
    std::string obstacle;
    if (doors::RootView::FeatureState(GameFeatureController::FLAG_EVENTS) == 0) obstacle = "[/s.events_disabled_click]";
    else if (!hasBegun) obstacle = "[/s.events_notif_earlyclick]";
    else if (doors::RootView::BaseInCombat()) obstacle = "[/s.event_store_base_attack]";
    if (obstacle.empty()) return true;
    doors::Popups::Add({.Tag = "eventstorenotopen",
        .Title = "[/s.dialog_mr_title]",
        .Message = obstacle,
        .ContextPath = event->Path()});
    return false;
}

void EventDialogController::InitDialog(EventInitData& record) {
    const Ref<DestroyCargoEventController> event = FindEvent(record.EventId);
    if (!event) return Close();
    mEvent = event.Get();
    event->OnPrizesLoaded.Add<&EventDialogController::ListPrizes>(this);
    event->OnPrizesChanged.Add<&EventDialogController::ShowFirstToTake>(this);
    event->OnDisposed.Add<&EventDialogController::Close>(this);
    event->OnRefundDataSent.Add<&EventDialogController::Ask>(this);
    Object().Get<ContextPathComponent>()->SetPath(event->Path());
    event->SetupAssociatedEventLink();
    event->Controller()->OnEventStarted.Add<&EventDialogController::AskForSide>(this);
    event->Controller()->OnEventCompleted.Add<&EventDialogController::ResponseOnCompleted>(this);
    doors::RootView::OnBaseChanged.Add<&EventDialogController::FollowTargets>(this);
    ListTargets();
    m_Waiting->Ask(Call::Make<&DestroyCargoEventController::RequestPrizes>(event.Get()));
    event->MarkRead();
    AskForSide();
}

void EventDialogController::AskForSide() {
    if (mEvent && !mEvent->IsDisposed() && mEvent->EventStarted() && mEvent->NeedsSelectFaction())
        OpenDialog<EventFactionInitData>(mEvent->Id());
}

// The event is over and brings no more points, so this opens the page with the prizes.
void EventDialogController::ResponseOnCompleted(TimedEncounter& event, bool) {
    if (&event == mEvent.Get()) m_Tabs->SelectTabByString("prizes");
}

// Updates the targets. The server may send them or their sectors after the dialog has opened.
void EventDialogController::FollowTargets() {
    if (!mEvent || mEvent->IsDisposed()) return;
    mEvent->SetupAssociatedEventLink();
    TargetList::SetOwner(mEvent->Node());
    if (TargetList::Of(mEvent->Node()) != mTargets) ListTargets();
}

void EventDialogController::ListTargets() {
    const std::vector<std::string>& targets = mTargets = TargetList::Of(mEvent->Node());
    m_TargetSort->ignoreDefaultFilterContextLookups = true;  // fleets have no categories that could be filters
    m_TargetSort->ClearCustomFilters();
    EventTargetFilters::AddFor(targets, *m_TargetSort, *m_TargetSort);
    m_TargetSort->ScrapeFilters(targets);
    m_TargetSort->Object().SetActive(!targets.empty());
    m_TargetSort->OnFiltersChanged.Add<&EventDialogController::ShowTargets>(this);
    ShowTargets();
}

void EventDialogController::ShowTargets() {
    const std::vector<std::string> targets = TargetList::Of(mEvent->Node());
    TargetList::SetOwner(mEvent->Node());
    m_Targets->SetTotalNonFilteredItems(static_cast<int>(targets.size()));
    m_Targets->ShowItems(m_TargetSort->SortList(targets));
}

std::vector<std::string> EventDialogController::PrizePaths() const {
    std::vector<std::string> paths;
    for (const DestroyCargoEventController::Prize& prize : mEvent->Prizes())
        paths.push_back(mEvent->PrizePath(prize.Id));
    return paths;
}

// Lists the prizes. If there are many, the player can filter them by category, and by the faction that builds them.
void EventDialogController::ListPrizes() {
    constexpr size_t FILTERS_ABOVE = 12;
    m_Waiting->Finish();
    const std::vector<std::string> prizes = PrizePaths();
    m_PrizeSort->ignoreDefaultFilterContextLookups = true;
    m_PrizeSort->ClearCustomFilters();
    if (prizes.size() > FILTERS_ABOVE) EventTargetFilters::AddForPrizes(prizes, *m_PrizeSort);
    m_PrizeSort->ScrapeFilters(prizes);
    m_PrizeSort->Object().SetActive(prizes.size() > FILTERS_ABOVE);
    m_PrizeSort->OnFiltersChanged.Add<&EventDialogController::ShowPrizes>(this);
    ShowPrizes();
    // In some events the player must choose a side. Some servers send the sides only after the prizes.
    AskForSide();
}

void EventDialogController::ShowPrizes() {
    const std::vector<std::string> prizes = PrizePaths();
    m_Prizes->SetTotalNonFilteredItems(static_cast<int>(prizes.size()));
    mShownPrizes = m_PrizeSort->Object().IsActive() ? m_PrizeSort->SortList(prizes) : prizes;
    m_Prizes->ShowItems(mShownPrizes);
    ShowFirstToTake();
}

// Scrolls to the first prize that can be claimed, since it may be out of view on a narrow screen.
void EventDialogController::ShowFirstToTake() {
    const auto first = std::ranges::find_if(
        mShownPrizes, [&](const std::string& path) { return mEvent->CanClaim(path.substr(path.rfind('.') + 1)); });
    if (first != mShownPrizes.end()) m_Prizes->JumpToItem(static_cast<int>(first - mShownPrizes.begin()));
}

// Opens one of the event's sectors. If none is listed, opens the sector where its fights take place.
void EventDialogController::OnSectorClick() {
    if (!mEvent) return;
    std::vector<int> sectors;
    const Context* own = mEvent->Node().Exists("targetSectors");
    if (own)
        for (const std::string_view key : own->Keys())
            if (int map = 0; FromText(own->GetValueOrElse(key, ""), map)) sectors.push_back(map);
    for (const char* place : {"targetSector", "baseEncounter.targetSector"})
        if (const int map = mEvent->Node().GetValueOrElse(place, 0); sectors.empty() && map > 0) sectors.push_back(map);
    if (sectors.empty()) return;
    const int sector = sectors[static_cast<size_t>(Random::Shared().Range(0, static_cast<int>(sectors.size())))];
    CloseAll();  // the map may already be open behind the dialogs, so this shows it
    if (doors::Views::CurrentMapId() != sector) doors::Views::RequestMetaView(sector, nullptr);
}

// ---- Converting the remaining points ----

void EventDialogController::OnConvertClick() {
    if (mEvent && !mEvent->IsDisposed() && !TellOfPrizes()) Convert(Step::ASK);
}

// Whether there are prizes, which must be claimed before the player's points are converted. If so, shows a message.
// This is checked again after the player has confirmed.
bool EventDialogController::TellOfPrizes() const {
    if (!mEvent->HasUnclaimedPrizes()) return false;
    doors::Popups::Add({.Tag = "cep", .ContextPath = mEvent->Path()});
    return true;
}

void EventDialogController::Ask(int) {
    doors::Popups::Ask(
        {.Tag = "ConvertResources",
            .Title = "[/s.events_dialog_refund]",
            .Message = mEvent->Node().GetValueOrElse("refundAll", "").empty() ? "[/s.dialog_convertpoints_unknown]"
                                                                              : "[/s.dialog_convertpoints_body]",
            .Buttons = {{.Label = "[/s.contextbutton_cancel]", .Id = "no"},
                {.Label = "[/s.events_dialog_refund]", .Id = "yes", .Type = ButtonType::Blue}},
            .ContextPath = mEvent->Path()},
        Call::Make<&EventDialogController::OnConfirmed>(this));
}

void EventDialogController::OnConfirmed() {
    if (!mEvent || mEvent->IsDisposed() || TellOfPrizes()) return;
    AudioEngine::PlayBank("uicollect");
    Convert(Step::CONVERT);
}

static const RegisteredDialog EVENT_DIALOGS[] = {
    {"EventDialog", 50, 9, "UIAssets/Event/EventDialog.template",
        &RegisteredDialogs::Add<EventDialogController, EventInitData>},
};
static const RegisteredDialogs EVENTS(EVENT_DIALOGS);

}  // namespace qd
