#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Activities/ActivityThemes.h"
#include "Game/Controllers/Base/Events/Campaigns/CampaignRestrictions.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCRunthroughController.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/Popups.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

const LineTable<TLCEventController> TLCEventController::EVENTS(
    {
        // the player has completed a run
        {decltype(EVENTS)::On<&TLCEventController::ResponseOnRunthroughCompleted>("tlcrc")},
    },
    2);

const PropertyTable<TLCEventController> TLCEventController::PROPERTIES{
    {decltype(PROPERTIES)::On<&TLCEventController::ResponseOnRunthrough>("runthroughIndex")},
    {decltype(PROPERTIES)::On<&TLCEventController::ResponseOnRunthrough>("totalRunthroughs")},
    {decltype(PROPERTIES)::On<&TLCEventController::ResponseOnRun>("tlcRunthrough")},
    {decltype(PROPERTIES)::On<&TLCEventController::ResponseOnCompleted>("isCompleted")},
    {decltype(PROPERTIES)::On<&TLCEventController::ResponseOnEligibility>("eligibility")},
    {decltype(PROPERTIES)::On<&TLCEventController::SetRestrictions>("restrictionsData")},
    {decltype(PROPERTIES)::On<&TLCEventController::SetTheme>("campaignTheme")},
    {decltype(PROPERTIES)::On<&TLCEventController::SetNextRun>("nextRunTime")},
    {decltype(PROPERTIES)::On<&TLCEventController::MakeTargets>("*.targetsCount")},
    {decltype(PROPERTIES)::On<&TLCEventController::DescribeTarget>("*.targetIndex")},
    {decltype(PROPERTIES)::On<&TLCEventController::ResponseOnTarget>("*.type")},
};

// ---- Numbers of campaigns ----

// Counts the campaigns of the base. `leaving` is a campaign that is about to end, and isn't counted.
static void UpdateTLCStats(const BaseController& base, const TLCEventController* leaving = nullptr) {
    int total = 0, active = 0, available = 0, availableNew = 0, starting = 0, startingNew = 0;
    for (const Ref<TLCEventController>& campaign : base.FindAllObjectsOf<TLCEventController>()) {
        if (campaign->IsDisposed() || campaign.Get() == leaving || !campaign->IsListed()) continue;
        ++total;
        if (campaign->IsFinished()) continue;
        active += campaign->IsRunning();
        available += campaign->IsOpen();
        availableNew += campaign->IsOpen() && !campaign->IsRead();
        starting += !campaign->EventStarted();
        startingNew += !campaign->EventStarted() && !campaign->IsSeen();
    }
    const Ref<Context> stats = Context::Root().Get("static.tlcStats");
    for (const auto& [key, count] : {std::pair("total", total), {"active", active}, {"available", available},
             {"availableNew", availableNew}, {"starting", starting}, {"startingNew", startingNew}})
        stats->SetItem(key, count);
}

void TLCEventController::Init() {
    TimedEncounter::Init();
    for (const char* key : {"seen", "isCompleted", "eligibility", "isAnnouncementRead", "isGivingUp"})
        Node().SetItem(key, 0);
    mNextRun.Stop();
    ShowFirstThemes();
    Controller()->OnTimedEncounterMarkedAsRead.Add<&TLCEventController::ResponseOnRead>(this);
    UpdateTLCStats(*Controller());
}

void TLCEventController::Dispose() {
    if (IsDisposed()) return;
    if (const Ref<BaseController> base = Controller()) UpdateTLCStats(*base, this);
    TimedEncounter::Dispose();
}

void TLCEventController::ResponseOnRead(TimedEncounter& event) {
    if (&event == this) UpdateTLCStats(*Controller());
}

void TLCEventController::Tell(Event<TLCEventController&>& event) {
    event.Raise(*this);
    if (!IsDisposed()) ReportState();
}

void TLCEventController::ReportState() {
    const Ref<BaseController> base = Controller();
    // "hasClaimable" usually means that there is a prize to claim. Here it means that the campaign has ended, but the
    // player can still finish a run.
    if (CurrentContext()) Node().SetItem("hasClaimable", EventCompleted() && IsRunning() ? 1 : 0);
    UpdateTLCStats(*base);
    base->OnTLCStateChanged.Raise(*this);
}

void TLCEventController::OnCompleteEventAnnounceTimer(bool playSound) {
    TimedEncounter::OnCompleteEventAnnounceTimer(playSound);
    ReportState();
}

void TLCEventController::OnCompleteEventStartCountdown(bool playSound) {
    TimedEncounter::OnCompleteEventStartCountdown(playSound);
    if (!IsDisposed()) ReportState();
}

void TLCEventController::OnCompleteEventCountdown(bool playSound) {
    TimedEncounter::OnCompleteEventCountdown(playSound);
    if (!IsDisposed()) ReportState();
}

void TLCEventController::OnEventTimesUpdated() { ReportState(); }

// ---- Values and events from the server ----

bool TLCEventController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || TimedEncounter::DispatchEvent(line);
}

void TLCEventController::OnPropertySet(Text name, const Value& value) {
    PROPERTIES.Dispatch(*this, name, value);
    if (!IsDisposed()) TimedEncounter::OnPropertySet(name, value);
}

bool TLCEventController::RedirectTo(Text key, const std::string& runthrough) {
    const std::string path = FullContextStr() + ".runthroughs." + runthrough;
    if (!Context::Root().Exists(path)) return false;
    Node().SetItem(key, ">!/" + path);
    return true;
}

// Links "runthrough" to the current run. The server may send the index before or after the runs.
void TLCEventController::ResponseOnRunthrough() {
    const int index = Node().GetValueOrElse("runthroughIndex", -1);
    if (index < 0) return;
    if (RedirectTo("runthrough", ToText(index))) {
        RedirectTo("previousRunthrough", ToText(IsCompleted() ? index : index - 1));
        OnCurrentTargetIndex(CurrentTargetIndex());
    }
    if (const int total = Number("totalRunthroughs"); total > 0) RedirectTo("finalRunthrough", ToText(total - 1));
    ReportState();
}

void TLCEventController::ResponseOnRun() {
    Tell(IsRunning() ? Controller()->OnTLCRunStarted : Controller()->OnTLCRunEnded);
}

void TLCEventController::ResponseOnTarget() { Controller()->NoteChange(); }

void TLCEventController::ResponseOnCompleted(int isCompleted) {
    ResponseOnRunthrough();
    if (isCompleted > 0) Tell(Controller()->OnTLCCompleted);
}

void TLCEventController::ResponseOnEligibility() {
    SetRestrictions();
    Tell(Controller()->OnTLCEligibilityChanged);
}

void TLCEventController::SetRestrictions() {
    using CampaignRestrictions::Eligibility;
    CampaignRestrictions::Write(Node().GetValueOrElse("restrictionsData", ""),
        IsPlayable() ? Eligibility::MAY_PLAY : Eligibility::WAITS, *Node().Get("restrictions"));
    OnRestrictionsChanged.Raise();
}

// Uses the first theme of each kind until the server sends the campaign's own themes.
void TLCEventController::ShowFirstThemes() {
    for (const auto& [key, kind] : {std::pair("campaignTheme", "tlcCampaignTheme"),
             {"announcementTheme", "tlcAnnouncementTheme"}, {"rewardTheme", "tlcRewardTheme"}}) {
        const std::string path = std::string("themes.triggeredEncounter.") + kind;
        if (const Context* themes = Context::Root().Exists(path))
            for (const Text name : themes->Keys()) {
                Node().SetItem(key, fmt::format(">!/{}.{}", path, name));
                break;
            }
    }
    SetTheme();
}

void TLCEventController::SetTheme() {
    const Ref<Context> activity = Context::Root().Get(ActivityThemeOf(Id()));
    const std::string title = Node().Process("[campaignTheme.title]");
    for (const char* key : {"activityName", "activityShortName"}) activity->SetItem(key, title);
    activity->SetItem("activityDescription", Node().Process("[campaignTheme.briefDescription]"));
}

static std::string_view WithoutEnd(std::string_view name, std::string_view end) {
    return name.substr(0, name.size() - end.size());
}

// Makes the targets of a run. Until the server names the run's theme, the run has the theme with the run's number.
void TLCEventController::MakeTargets(Text name, int count) {
    constexpr int MAX_TARGETS = 100;
    const Ref<ContextList> targets = Node().Get<ContextList>(std::string(WithoutEnd(name, "Count")));
    // Values of the targets may come in any order, so all targets are made at once.
    while (targets && targets->ListCount() < std::min(count, MAX_TARGETS))
        targets->SetItem("NEW", Ref<Context>(New<ContextMap>()));
    ResponseOnRunthrough();
    const Text run = WithoutEnd(name, ".targetsCount");
    const Context* themes = Context::Root().Exists("themes.triggeredEncounter.tlcTargetTheme");
    int number = 0;
    if (!themes || Node().Exists(std::string(run) + ".theme") || !FromText(run.substr(run.rfind('.') + 1), number))
        return;
    for (const Text theme : themes->Keys())
        if (number-- == 0)
            Node().SetItem(
                std::string(run) + ".theme", ">!/themes.triggeredEncounter.tlcTargetTheme." + std::string(theme));
}

// Adds what dialogs show about a target: its number, the number of targets in the run, and the run itself.
void TLCEventController::DescribeTarget(Text name, int index) {
    const size_t end = name.find(".targets");
    if (end == name.npos) return;
    const std::string run(name.substr(0, end)), target(WithoutEnd(name, "Index"));
    Node().SetItem(target + "Total", Number(run + ".targetsCount"));
    Node().SetItem(target + "Label", ToText(index + 1));
    Node().SetItem(target + "Runthrough", ">!/" + FullContextStr() + "." + run);
}

// ---- The current run ----

float TLCEventController::RunthroughRemaining() const {
    return IsRunning() ? Node().GetValueOrElse("tlcRunthrough.runthroughTimer.rem", 0.f) : 0;
}

TLCRunthroughController* TLCEventController::Run() const {
    const Ref<BaseController> base = Controller();
    const std::string id = Node().GetValueOrElse("tlcRunthrough.Id", "");
    return base && IsRunning() ? base->FindObj<TLCRunthroughController>(id) : nullptr;
}

void TLCEventController::SetNextRun(int secondsLeft) {
    mNextRun.Stop();
    if (secondsLeft > 0) mNextRun.Start(secondsLeft, 0, Call::Make<&TLCEventController::ReportState>(this));
    ReportState();
}

bool TLCEventController::OnStart() {
    if (IsFinished() || IsRunning() || !IsPlayable()) return false;
    Comms()->StartTriggeredEncounter(Id());
    return true;
}

bool TLCEventController::OnAbandon() {
    if (!IsRunning()) return false;
    Comms()->CancelTriggeredEncounter(Id());
    return true;
}

void TLCEventController::SpawnAbandonConfirmationDialog(Ref<Call> onYes) const {
    doors::Popups::Ask(
        {.Tag = "TLC_ABANDON_CONFIRMATION",
            .Title = "[/s.tlc_abandon_confirmation_title]",
            // The campaign is over, so a player who gives up this run can't begin another.
            .Message = EventCompleted() ? "[/s.tlc_abandon_last_message]" : "[/s.tlc_abandon_confirmation_message]",
            .Buttons = {{.Label = "[/s.tlc_abandon_no]", .Id = "no"},
                {.Label = "[/s.tlc_abandon_yes]", .Id = "yes", .Type = ButtonType::Red}},
            .ContextPath = Path(),
            .ForceInteractableInTutorial = true},
        std::move(onYes));
}

void TLCEventController::OnTargetSelected(int index) {
    if (index < 0 || index >= Node().GetValueOrElse("runthrough.targetsCount", 1000)) return;
    const std::string run = ToText(Number("runthroughIndex"));
    Node().SetItem(
        "runthrough.selectedTarget", fmt::format(">!/{}.runthroughs.{}.targets.{}", FullContextStr(), run, index));
}

void TLCEventController::OnCurrentTargetIndex(int index) {
    if (index != Node().GetValueOrElse("runthrough.selectedTarget.targetIndex", -1)) OnTargetSelected(index);
}

void TLCEventController::MarkAsSeen() {
    if (Number("seen") != 0) return;
    Node().SetItem("seen", 1);
    Comms()->TimeLimitedCampaignHasSeen(Id());
    const Ref<BaseController> base = Controller();
    UpdateTLCStats(*base);
    base->OnTLCMarkedAsSeen.Raise(*this);
}

// ---- Conditions and prizes ----

void TLCEventController::DisplayRestrictionsPopup() const { OpenDialog<TLCRestrictionsPopupInitData>(Id()); }

void TLCEventController::DisplayPrizeInfoPopup(Prizes which) {
    const bool isThisRun = which == Prizes::OF_THIS_RUN;
    const Text title = isThisRun ? "[/s.tlc_dialog_prizeinfo_runprizeheader]"
                                 : "[/s.tlc_dialog_prizeinfo_campaignprizeheading]";
    const std::vector<std::string> prizes = PrizePaths(which);
    OpenDialog<TLCRewardItemListPopupInitData>(Id(), Node().Process(title), prizes);
}

// Describes a prize. If the prize is all pieces of a blueprint, it is shown as the whole blueprint.
static void SetupPrizeData(Context& prize) {
    if (prize.GetValueOrElse("isProcessed", 0) == 1 || !prize.Exists("prize")) return;
    if (const std::string type = prize.GetValueOrElse("prize.type", ""); !type.empty()) {
        prize.SetItem("type", ">!/objects." + type);
        prize.SetItem("finalItemType", ">!/objects." + type + ".finalItemType");
        prize.SetItem("isProcessed", 1);
        if (const std::string category = prize.GetValueOrElse("prize.invCategoryData.id", ""); !category.empty())
            prize.SetItem("invCategoryData", ">!/categories." + category);
    }
    if (prize.GetValueOrElse("quantity", 0) < 1) prize.SetItem("quantity", 1);
    const bool isWhole = prize.GetValueOrElse("prize.tag", "") == "Blueprint"
        && prize.GetValueOrElse("quantity", 0) >= prize.GetValueOrElse("prize.pieces", 0);
    if (!isWhole) return;
    prize.SetItem("quantity", 1);
    prize.SetItem("invCategoryData", ">!/categories.BlueprintFull");
}

static void AddPrizes(const Context& run, const std::string& path, std::vector<std::string>& paths) {
    const Context* prizes = run.Exists("prizes");
    if (!prizes) return;
    for (const std::string_view key : prizes->Keys()) {
        const Ref<Context> prize = prizes->Exists(key);
        if (!prize) continue;
        SetupPrizeData(*prize);
        paths.push_back(path + ".prizes." + std::string(key));
    }
}

std::vector<std::string> TLCEventController::PrizePaths(Prizes which) {
    std::vector<std::string> paths;
    const std::string own = Path();
    if (which == Prizes::OF_THIS_RUN) {
        const Ref<Context> run = Node().Exists("runthrough");
        if (!run) return paths;
        Node().SetItem("runthroughNumber", RunthroughIndex() + 1);
        AddPrizes(*run, own + ".runthrough", paths);
        return paths;
    }
    for (int i = 0;; ++i) {
        const Ref<Context> run = Node().Exists("runthroughs." + ToText(i));
        if (!run) return paths;
        const std::string heading = "prizeHeaders." + ToText(i);
        Node().SetItem(heading + ".isHeader", 1);
        Node().SetItem(heading + ".runthroughNumber", i + 1);
        Node().SetItem(heading + ".currentRunthrough", Node().GetValueOrElse("currentRunthrough", -1));
        paths.push_back(own + "." + heading);
        AddPrizes(*run, own + ".runthroughs." + ToText(i), paths);
    }
}

}  // namespace qd
