#include "Game/UIControllers/Campaigns/CampaignDialogData.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCRunthroughController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/FleetStrength.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd::CampaignDialogData {
namespace {

constexpr std::string_view NODE_PATH = "dialog.campaign";
constexpr int BASES = 3, FOES = 10;

std::string sFleet;  // id of the fleet that the player has selected for the next battle

Context& Sheet() { return *Context::Root().Get(NODE_PATH); }

std::string RunPath(const TLCEventController& campaign, int run) {
    return fmt::format("{}.runthroughs.{}", campaign.FullContextStr(), run);
}

// ---- The bases of a campaign ----

const char* LookOf(const TLCEventController& campaign, int run) {
    if (campaign.IsCompleted() || run < campaign.RunthroughIndex()) return "lit";
    return run == campaign.RunthroughIndex() ? "now" : "later";
}

// Whether the campaign ends before the player can begin another run (a timed attempt).
bool HasNoRunLeft(const TLCEventController& campaign) {
    const float next = campaign.NextRunRemaining(), left = campaign.EventRemaining();
    return campaign.EventCompleted() || (next > 0 && left > 0 && next >= left);
}

// The text below a base, which says when the player can attack it. Some servers allow one run (a timed attempt) a day,
// others any number.
const char* TextBelowBase(const TLCEventController& campaign, std::string_view look, int run) {
    constexpr int DAY = 86400;
    if (look == "lit") return "[/s.tlc_base_lit]";
    // days until this run can begin; 0 means today
    const int days = run - campaign.RunthroughIndex() + (campaign.NextRunRemaining() > 0 ? 1 : 0);
    if (days == 0) return "[/s.tlc_base_now]";
    // The last day of a campaign may be shorter: `lastDay` is its length in seconds. `needed` is how long the campaign
    // must still last so that there is time for this run.
    const int lastDay = campaign.Node().GetValueOrElse("lastDay", 0);
    const int needed = lastDay > 0 ? lastDay + (days - 1) * DAY : 0;
    if (HasNoRunLeft(campaign) || campaign.EventRemaining() < static_cast<float>(needed)) return "[/s.tlc_base_dark]";
    const bool isDaily = campaign.EventStarted() && campaign.Node().GetValueOrElse("nextRunTime", -1) >= 0;
    return isDaily && days == 1 ? "[/s.tlc_base_tomorrow]" : "[/s.tlc_base_later]";
}

// Writes the base that the player can attack now, and the bases beside it.
void WriteBases(const TLCEventController& campaign) {
    const int total = campaign.Node().GetValueOrElse("totalRunthroughs", 1);
    const int first = std::clamp(campaign.RunthroughIndex() - 1, 0, std::max(total - BASES, 0));
    for (int i = 0; i < BASES; ++i) {
        const Ref<Context> base = Sheet().Get("bases." + ToText(i));
        const int run = first + i;
        const char* look = run < total ? LookOf(campaign, run) : "";
        base->SetItem("run", ">!/" + RunPath(campaign, std::min(run, total - 1)));
        base->SetItem("look", look);
        base->SetItem("word", campaign.Node().Process(TextBelowBase(campaign, look, run)));
        base->SetItem("way", run + 1 < total && i + 1 < BASES ? look : "");
    }
}

// Writes the base that the player has won last, for the result dialog.
void WriteLastLit(const TLCEventController& campaign) {
    const int total = campaign.Node().GetValueOrElse("totalRunthroughs", 1);
    const int run = campaign.IsCompleted() ? total - 1 : std::max(campaign.RunthroughIndex() - 1, 0);
    const Ref<Context> base = Sheet().Get("lastLit");
    base->SetItem("run", ">!/" + RunPath(campaign, run));
    for (const auto& [key, value] : {std::pair("look", "lit"), {"word", ""}, {"way", ""}}) base->SetItem(key, value);
}

// ---- The enemies of a campaign ----

const char* StateOf(const TLCEventController& campaign, int target, int currentIndex) {
    if (campaign.IsCompleted() || (campaign.IsRunning() && target < currentIndex)) return "done";
    return target == currentIndex && campaign.IsRunning() ? "now" : "next";
}

// The enemy's name, or a number such as "#3" if the server gives no name.
static std::string NameOfFoe(const TLCEventController& campaign, int index) {
    return campaign.Node().GetNonEmptyStringOrElse(
        fmt::format("runthrough.targets.{}.type.name", index), fmt::format("#{}", index + 1));
}

// A campaign may have more enemies than there is room for, so this writes the next enemy and those around it.
void WriteFoes(const TLCEventController& campaign) {
    const Ref<ContextList> foes = Sheet().Get<ContextList>("foes");
    const int currentIndex = campaign.CurrentTargetIndex(),
              total = campaign.Node().GetValueOrElse("runthrough.targetsCount", 0);
    const int count = std::clamp(total, 0, FOES),
              first = std::clamp(currentIndex - count / 2, 0, std::max(total - count, 0));
    const int selected = campaign.Node().GetValueOrElse("runthrough.selectedTarget.targetIndex", currentIndex);
    const auto shareOf = [&](int target) {
        return static_cast<float>(target - first + 1) / static_cast<float>(count + 1);
    };
    foes->Clear();
    for (int i = first; i < first + count; ++i) {
        const Context* fleet = campaign.Node().Exists(fmt::format("runthrough.targets.{}.type", i));
        const Ref<ContextMap> foe = New<ContextMap>();
        foe->SetItem("index", i);
        foe->SetItem("share", shareOf(i));
        foe->SetItem("state", StateOf(campaign, i, currentIndex));
        foe->SetItem("isChosen", i == selected ? 1 : 0);
        foe->SetItem("name", NameOfFoe(campaign, i));
        foe->SetItem("level", fleet ? fleet->GetValueOrElse("rank", 0) : 0);
        foe->SetItem("picture", fleet ? PictureOfFleet(*fleet) : "");
        foes->SetItem(IContextList::ADD_TO_LIST_STR, foe);
    }
    const float reached = campaign.IsRunning() ? shareOf(currentIndex) : 0;
    Sheet().SetItem("progress", campaign.IsCompleted() ? 1.f : reached);
}

// ---- The player's fleet ----

std::string VerdictOn(const TLCEventController& campaign, const ProxyFleet& fleet) {
    FleetForce enemy;
    enemy.AddFleet(campaign.Node().Exists("runthrough.selectedTarget.type"));
    return CompareWith(fleet, enemy);
}

bool IsFighting(const TLCEventController& campaign) {
    const Ref<TLCRunthroughController> run = campaign.Run();
    return run && !run->ActiveBattleAddress().empty();
}

// The fleet that is fighting for this campaign. If there is none, the fleet that the player would send.
Ref<ProxyFleet> FleetOf(const TLCEventController& campaign) {
    const Ref<FleetManager> manager = IsFighting(campaign) ? doors::RootView::Fleets() : nullptr;
    const std::string fighting = manager ? campaign.Run()->FleetId() : "";
    const Ref<ProxyFleet> fleet = fighting.empty() ? nullptr : manager->GetFleetFromBaseId(fighting);
    return fleet ? fleet : Fleet();
}

void WriteFleet(const TLCEventController& campaign) {
    const Ref<ProxyFleet> fleet = FleetOf(campaign);
    const bool isFighting = IsFighting(campaign), isAsked = !campaign.IsCompleted() && !isFighting;
    const Ref<ContextList> ships = Sheet().Get<ContextList>("ships");
    ships->Clear();
    Sheet().SetPlainText("fleetName", fleet ? fleet->Node().GetValueOrElse("name", "") : "");
    Sheet().SetItem("verdict", fleet && isAsked ? VerdictOn(campaign, *fleet) : "");
    Sheet().SetItem("isFighting", isFighting ? 1 : 0);
    if (!fleet || !fleet->BaseFleet()) return;
    for (const auto& [slot, ship] : fleet->BaseFleet()->GetFleetShips())
        if (ship->IsAvailableShip()) ships->SetItem(IContextList::ADD_TO_LIST_STR, ">!/" + ship->FullContextStr());
}

// ---- The next step ----

struct Action {
    Step Next = Step::WAIT;
    std::string_view Text = {};
    std::string Why = {};
};

// The player can look at any enemy, but must fight them in order. Returns a text that says so if the selected enemy
// isn't next.
std::string WhoComesFirst(const TLCEventController& campaign) {
    const Context& node = campaign.Node();
    const int currentIndex = campaign.CurrentTargetIndex();
    if (node.GetValueOrElse("runthrough.selectedTarget.targetIndex", currentIndex) == currentIndex) return {};
    Sheet().SetItem("first", NameOfFoe(campaign, currentIndex));
    return "[/s.tlc_first]";
}

Action ActionOfFleet(const TLCEventController& campaign) {
    const Ref<ProxyFleet> fleet = Fleet();
    const FleetStatus status = StatusOf(fleet ? fleet->BaseFleet() : nullptr);
    const bool hasBegun = campaign.IsRunning() && campaign.CurrentTargetIndex() > 0;
    const std::string_view go = hasBegun ? "[/s.tlc_fight_on]" : "[/s.fleets_launch]";
    if (fleet && fleet->BaseFleet() && IsDefending(*fleet->BaseFleet()))
        return {Step::WAIT, go, "[/s.map_fleets_defend]"};
    // the order was sent, from here or from another device
    if (fleet && fleet->IsLeaving()) return {Step::WAIT, go, "[/s.alliance_order_sent]"};
    switch (status) {
        case FleetStatus::READY: return {Step::LAUNCH, go, WhoComesFirst(campaign)};
        case FleetStatus::DAMAGED: {
            const std::string why = MenuActionList::WhyNot(*fleet, ContextButton::Repair);
            return why.empty() ? Action{Step::REPAIR, "[/s.fleets_repair]", "[/s.fleets_why_damaged]"}
                               : Action{Step::WAIT, "[/s.fleets_repair]", why};
        }
        case FleetStatus::IN_REPAIR: return {Step::FINISH_REPAIR, "[/s.tlc_finish_repair]", "[/s.tlc_in_repair]"};
        case FleetStatus::GONE: return {Step::WAIT, go, "[/s.tlc_no_fleet]"};
        case FleetStatus::TOO_HEAVY: return {Step::WAIT, go, "[/s.tlc_overweight]"};
        case FleetStatus::AWAY:
        case FleetStatus::DOCKING:
        case FleetStatus::FIGHTING: return {Step::WAIT, go, "[/s.tlc_fleet_away]"};
        default: return {Step::WAIT, go, std::string(WhyNotLaunch(status))};
    }
}

Action ActionOf(const TLCEventController& campaign) {
    if (campaign.IsCompleted()) return {Step::WAIT, {}, "[/s.tlc_all_lit]"};
    if (!campaign.EventStarted()) return {Step::WAIT, "[/s.fleets_launch]", "[/s.tlc_begins]"};
    if (campaign.IsExpired()) return {Step::WAIT, {}, "[/s.tlc_over]"};
    if (!campaign.IsPlayable()) return {Step::SHOW_NEEDS, "[/s.tlc_needs]", "[/s.tlc_needs_why]"};
    if (IsFighting(campaign)) return {Step::JOIN_BATTLE, "[/s.tlc_join]"};
    if (!campaign.Run() && campaign.NextRunRemaining() > 0)
        return HasNoRunLeft(campaign) ? Action{Step::WAIT, {}, "[/s.tlc_over]"}
                                      : Action{Step::WAIT, "[/s.fleets_launch]", "[/s.tlc_next_run]"};
    return ActionOfFleet(campaign);
}

}  // namespace

Ref<ProxyFleet> Fleet() {
    const Ref<FleetManager> manager = doors::RootView::Fleets();
    if (!manager) return nullptr;
    if (const Ref<ProxyFleet> chosen = manager->GetFleetFromBaseId(sFleet)) return chosen;
    const std::vector<Ref<ProxyFleet>> fleets = manager->ProxyFleets();
    for (const FleetStatus wanted : {FleetStatus::READY, FleetStatus::DAMAGED, FleetStatus::IN_REPAIR})
        for (const Ref<ProxyFleet>& fleet : fleets)
            if (StatusNow(fleet->BaseFleet()) == wanted) return fleet;
    return fleets.empty() ? nullptr : fleets.front();
}

void ChooseFleet(std::string_view fleetId) {
    sFleet = fleetId;
    OnFleetChosen.Raise();
}

void WriteItems(std::string_view name, std::span<const Item> items) {
    const Ref<ContextList> list = Sheet().Get<ContextList>(std::string(name));
    list->Clear();
    for (const Item& item : items) {
        const bool isPoints = item.Type.empty() && !item.Name.empty();
        if (!isPoints && !Context::Root().Exists("objects." + item.Type)) continue;
        const Ref<ContextMap> row = New<ContextMap>();
        if (isPoints) row->SetItem("rootPath", "item/medal");
        else row->SetItem("_inherits", ">/objects." + item.Type);
        row->SetItem("amount", item.Count);
        if (!item.Name.empty()) row->SetPlainText("name", item.Name);
        list->SetItem(IContextList::ADD_TO_LIST_STR, row);
    }
}

Step NextStep(const TLCEventController& campaign) { return ActionOf(campaign).Next; }

void Write(TLCEventController& campaign, bool isWaiting) {
    Sheet().SetItem("campaign", ">!/" + campaign.FullContextStr());
    WriteBases(campaign);
    WriteLastLit(campaign);
    WriteFoes(campaign);
    WriteFleet(campaign);
    WriteClock(campaign, isWaiting);
    std::vector<Item> prizes;
    for (const std::string& path : campaign.PrizePaths(TLCEventController::Prizes::OF_THIS_RUN))
        if (const Context* prize = Context::Root().Exists(path))
            prizes.push_back({prize->GetValueOrElse("type.type", ""), prize->GetValueOrElse("quantity", 1)});
    WriteItems("prizes", prizes);
    Sheet().SetItem("isRunning", campaign.IsRunning() ? 1 : 0);
    Sheet().SetItem("isCompleted", campaign.IsCompleted() ? 1 : 0);
}

void WriteClock(const TLCEventController& campaign, bool isWaiting) {
    const Action action = ActionOf(campaign);
    Sheet().SetItem("action", campaign.Node().Process(action.Text));
    Sheet().SetItem("why", campaign.Node().Process(isWaiting ? "[/s.alliance_order_sent]" : action.Why));
    Sheet().SetItem("canAct", action.Next == Step::WAIT || isWaiting ? 0 : 1);
    Sheet().SetItem("clock", StringUtil::FormatCombatTimer(static_cast<int>(campaign.RunthroughRemaining())));
}

}  // namespace qd::CampaignDialogData
