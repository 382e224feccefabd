#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/ClaimLimits.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Controllers/Base/Events/Wars/WarKind.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Wars.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

static constexpr WarBoard ALLIANCE_WAR_BOARDS[] = {{"p", "PA_"}, {"a", "AA_"}, {"i", "IA_"}, {"s", ""}};
static constexpr WarKind ALLIANCE_WAR{
    .Boards = ALLIANCE_WAR_BOARDS,
    .ActivityTheme = "ACTIVITY_THEME_ALLIANCE_WAR_DEFAULT",
    .Points = "[/s.alliance_war_points]",
    .PrizeTheme = "dialog.allianceWarPrizeTheme.AW_PRIZE_THEME_DEFAULT",
    .Themes = {{"textTheme", "textThemeData", "themes.allianceWarTextTheme", "AW_TXT_THEME_DEFAULT"},
        {"imageTheme", "imageThemeData", "themes.allianceWarImageTheme", "AW_IMG_THEME_DEFAULT"},
        {"eventCurrency", "currencyData", "themes.evt.currencies", "CURRENCY_CW_DEFAULT"},
        {"allianceCurrency", "allianceCurrencyData", "themes.evt.currencies", "CURRENCY_CW_DEFAULT"},
        {"infoPopupTheme", "infoPopupData", "themes.evt.infoPopups", "EVT_POP_RIOT_01"}},
};

const LineTable<AllianceWarController> AllianceWarController::EVENTS(
    {
        // all tiers and their prizes were sent
        {decltype(EVENTS)::On<&AllianceWarController::ResponseOnTiers>("tds")},
        // an outpost is attacked
        {decltype(EVENTS)::On<&AllianceWarController::ResponseOnOutpost>("oua")},
    },
    2);

AllianceWarController::AllianceWarController() : WarController(ALLIANCE_WAR) {}

void AllianceWarController::Init() {
    WarController::Init();
    // this name is shown until the server sends a theme with another name
    ActivityTheme().SetItem("activityName", Node().Process("[textThemeData.name]"));
    Write({{"isReady", 0}, {"enemyShards", 0}, {"enemyName", ""}});
    Node().Get<ContextList>("ladder");
    ShowSides();
    // the player may now have room for a prize that didn't fit before
    doors::RootView::OnBaseChanged.Add<&AllianceWarController::ShowTiers>(this);
}

void AllianceWarController::OnPropertySet(Text name, const Value& value) {
    WarController::OnPropertySet(name, value);
    if (IsDisposed()) return;
    if (name == "alliLeaderboardPoints") RequestAlliancePointsUpdate();
    if (name == "alliLeaderboardPoints" || name.starts_with("alliance") || name.starts_with("enemy")) {
        ShowSides();
        doors::Wars::OnRankingsOutdated.Raise();
    }
    const bool isOfPrize = name.ends_with(".claimed") || name.ends_with(".claimable") || name.ends_with(".locked");
    if (isOfPrize) mTaking->End();
    if (isOfPrize || name == "points" || name == "p.state") ShowTiers();
}

// Shows the scores of both alliances, which are "intel" in some wars and "shards" in others.
void AllianceWarController::ShowSides() {
    const char* counted = IsAllianceLeaderboardCumulative() ? "allianceIntel" : "allianceShards";
    const int ours = Node().GetValueOrElse(counted, 0), theirs = Node().GetValueOrElse("enemyShards", 0);
    const bool hasName = !Node().GetValueOrElse("allianceName", "").empty();
    const bool hasEnemy = !Node().GetValueOrElse("enemyName", "").empty();
    Write({{"ours", ours}, {"all", std::max(ours + theirs, 1)}, {"lead", std::abs(ours - theirs)},
        {"ourName", hasName ? "[allianceName:N]" : "[/instances.alliance.info.name:N]"}});
    Node().SetItem("score", Node().Process(hasEnemy ? "[/s.war_score]" : "[/s.war_score_alone]"));
    ShowTiers();
}

void AllianceWarController::OnCompleteEventCountdown(bool playSound) {
    WarController::OnCompleteEventCountdown(playSound);
    if (IsDisposed()) return;
    ShowTiers();
    OnTierDataSent.Raise();
}

// ---- The war's sector ----

void AllianceWarController::ResponseOnEventReady() {
    WarController::ResponseOnEventReady();
    if (IsDisposed()) return;
    LinkToEncounter();
    MarkTargetSector();
    if (const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors())
        sectors->OnAddEventSector.Add<&AllianceWarController::MarkTargetSector>(this);
}

// Writes to a sector whether alliances fight over it. Such a sector is of no use to players without an alliance.
static void MarkAllianceOnlySector(const BaseController* base, int mapId) {
    const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
    EventSector* sector = sectors && mapId > 0 ? sectors->Find(mapId) : nullptr;
    if (!sector) return;
    const auto isFought = [mapId](const AllianceWarController& war) { return !war.IsOver() && war.IsTarget(mapId); };
    sector->Node().SetItem("requiresAlliance", base && base->FindObj<AllianceWarController>(isFought) ? 1 : 0);
}

void AllianceWarController::MarkTargetSector() {
    const Ref<BaseController> base = Controller();
    const int target = Node().GetValueOrElse("targetSector", 0);
    MarkAllianceOnlySector(base.Get(), target);
    if (const int last = std::exchange(mMarkedSector, target); last != target) MarkAllianceOnlySector(base.Get(), last);
}

bool AllianceWarController::DispatchEvent(Tokens line) {
    const bool isTaken = EVENTS.Dispatch(*this, line) || WarController::DispatchEvent(line);
    if (!IsDisposed() && IsReady()) MarkTargetSector();  // the server may send the target sector after the event
    return isTaken;
}

void AllianceWarController::Dispose() {
    if (IsDisposed()) return;
    mIsOver = true;
    if (CurrentContext()) MarkTargetSector();
    WarController::Dispose();
}

void AllianceWarController::ResponseOnOutpost(
    LineSubject, Text outpostId, int mapId, float x, float y, Text type, int level, Text definition) {
    Controller()->OnAllianceWarOutpostUnderAttack.Raise({.Controller = *this,
        .OutpostId = std::string(outpostId),
        .OutpostType = std::string(type),
        .OutpostTemplate = std::string(definition),
        .OutpostLevel = level,
        .MapId = mapId,
        .Pos = {x, y}});
}

bool AllianceWarController::IsAllianceLeaderboardCumulative() const {
    return Node().GetValueOrElse("alliLeaderboardPoints", "shards") != "shards";
}

void AllianceWarController::RequestPrizes() const {
    Comms()->ListPrizes(Id());
    Comms()->ListAWLeaderboardPrizes(Id(), "p");
    Comms()->ListAWLeaderboardPrizes(Id(), IsAllianceLeaderboardCumulative() ? "i" : "a");
    if (HasBoard("s")) Comms()->ListAWLeaderboardPrizes(Id(), "s");
}

void AllianceWarController::RequestAlliancePointsUpdate() const {
    if (IsAllianceLeaderboardCumulative()) Comms()->RequestAllianceWarAllianceIntelPointsUpdate(Id());
    else Comms()->RequestAllianceWarAllianceShardPointsUpdate(Id());
}

void AllianceWarController::SendClaim(Text board, Text prizeId) const {
    Comms()->ClaimAllianceWarPrize(Id(), board, prizeId, 1);
}

// ---- Tiers ----

void AllianceWarController::ResponseOnTiers(LineSubject) {
    Node().SetItem("isReady", 1);
    ShowTiers();
    OnTierDataSent.Raise();
}

std::vector<std::string> AllianceWarController::Tiers() const {
    const Context* tiers = Node().Exists("tiers");
    std::vector<std::tuple<int, int, std::string>> found;
    if (tiers)
        for (const std::string_view key : tiers->Keys())
            if (const Context* tier = tiers->Exists(key))
                found.emplace_back(tier->GetValueOrElse("cost", 0), tier->GetValueOrElse("level", 0), std::string(key));
    std::ranges::sort(found);
    std::vector<std::string> paths;
    for (const auto& [cost, level, key] : found) paths.push_back(fmt::format("/{}.tiers.{}", FullContextStr(), key));
    return paths;
}

void AllianceWarController::ShowTiers() {
    if (Node().GetValueOrElse("isReady", 0) == 0) return;
    int previous = 0;
    const std::vector<std::string> tiers = Tiers();
    const Ref<ContextList> ladder = Node().Get<ContextList>("ladder");
    if (ladder->ListCount() != std::ssize(tiers)) {
        ladder->Clear();
        for (const std::string& path : tiers) ladder->SetItem(IContextList::ADD_TO_LIST_STR, ">" + path);
    }
    for (const std::string& path : tiers) {
        ShowTier(path, previous);
        previous = Context::Root().GetValueOrElse(path + ".cost", 0);
    }
}

// For players without an alliance, all tiers are locked.
static bool IsLocked(const Context& tier) {
    return tier.GetValueOrElse("locked", 1) == 1
        || Context::Root().GetValueOrElse("instances.alliance.allianceId", "") == "0";
}

void AllianceWarController::ShowTier(const std::string& path, int previousCost) const {
    Context& tier = Context::Root().At(path);
    const int reached = Node().GetValueOrElse("ours", 0), cost = tier.GetValueOrElse("cost", 0);
    const std::string theme = "/themes.allianceWarTierTheme." + tier.GetValueOrElse("name", "");
    tier.SetItem("isLocked", IsLocked(tier) ? 1 : 0);
    tier.SetItem("tierNamePath",
        Context::Root().Exists(theme) ? ">!" + theme : ">!/themes.allianceWarTierTheme.ALLIANCE_WAR_TIER_BASIC");
    tier.SetItem("previousTierCost", previousCost);
    tier.SetItem("reached", std::clamp(reached, previousCost, std::max(cost, previousCost)) - previousCost);
    tier.SetItem("way", std::max(cost - previousCost, 1));
    tier.SetItem("missing", std::max(cost - reached, 0));
    tier.SetItem("isNext", reached >= previousCost && reached < cost && !EventCompleted() ? 1 : 0);
    tier.SetItem("isMissed", reached < cost && EventCompleted() ? 1 : 0);

    std::vector<std::pair<int, std::string>> prizes;
    const Context* all = tier.Exists("prizes");
    if (all)
        for (const std::string_view key : all->Keys())
            if (const Context* prize = all->Exists(key)) prizes.emplace_back(prize->GetValueOrElse("order", 0), key);
    std::ranges::stable_sort(prizes, {}, &std::pair<int, std::string>::first);
    int place = 0;
    for (const auto& [order, key] : prizes) ShowPrize(tier, path + ".prizes." + key, place++);
    // "isBest" marks the tier's first prize that the player can claim now. While the player can still claim the prize
    // for their rank in the war, "isBest" marks no prize.
    bool hasBest = Node().GetValueOrElse("p.state", 0) == CLAIMED_STATUS_READY;
    bool hasReady = false, isTaken = place > 0;
    for (int i = 0; i < place; ++i) {
        Context& card = *tier.Get(fmt::format("cards.{}", i));
        const bool isReady = card.GetValueOrElse("state", "") == "ready";
        card.SetItem("isBest", isReady && !hasBest ? 1 : 0);
        hasBest |= isReady;
        hasReady |= isReady;
        isTaken &= card.GetValueOrElse("state", "") == "claimed";
    }
    tier.SetItem("isTaken", isTaken ? 1 : 0);
    tier.SetItem("hasReady", hasReady ? 1 : 0);
    tier.SetItem("have", Node().GetValueOrElse("points", 0));
}

static const Context* RewardOf(const Context& prize) { return DefinitionOf(prize.GetValueOrElse("type", "")); }

void AllianceWarController::ShowPrize(Context& tier, const std::string& path, int place) const {
    const Context& prize = Context::Root().At(path);
    const Ref<Context> card = tier.Get("cards." + ToText(place));
    card->SetPlainText("path", path);
    ClaimLimits::WriteRemark(*card, prize.GetValueOrElse("subHeading", ""));
    const std::string type = prize.GetValueOrElse("type", "");
    card->SetItem("reward", ">!/objects." + type);
    GameContextUtils::WriteLook(*card, type, prize.GetValueOrElse("numPerClaim", 1));
    card->SetItem("owner", ">/" + FullContextStr());
    card->SetItem("type.cost", prize.GetValueOrElse("cost", 0));
    card->SetItem("type.numPerClaim", card->GetValueOrElse("count", 1));
    const int left = ClaimLimits::ClaimsLeft(RewardOf(prize), prize, prize.GetValueOrElse("claimed", 0)),
              most = MostToClaim(tier, prize);
    card->SetItem("left", left);
    card->SetItem("mostToClaim", most);
    const char* state = IsLocked(tier) ? "locked" : "open";
    if (left < 1) state = "claimed";
    else if (most > 0) state = "ready";
    else if (const Context* reward = RewardOf(prize); reward && ClaimLimits::ClaimsThatFit(*reward, 1, 0) == 0)
        state = "full";
    card->SetItem("state", state);
}

int AllianceWarController::MostToClaim(const Context& tier, const Context& prize) const {
    if (IsLocked(tier) || ShopClosed() || prize.GetValueOrElse("claimable", 0) != 1) return 0;
    return ClaimLimits::MostToClaim(
        RewardOf(prize), prize, prize.GetValueOrElse("claimed", 0), Node().GetValueOrElse("points", 0), 0);
}

// Claims a prize. The server needs the tier's "level" and the prize's "id", which can differ from their keys in the
// data tree.
bool AllianceWarController::ClaimWarPrize(const std::string& prizePath, int amount) {
    const Context* tier = Context::Root().Exists(prizePath.substr(0, prizePath.find(".prizes.")));
    const Context* prize = Context::Root().Exists(prizePath);
    const std::string id = prize ? prize->GetValueOrElse("id", "") : "";
    if (!tier || id.empty() || amount < 1 || amount > MostToClaim(*tier, *prize)) return false;
    if (!BeginTaking()) return false;
    Controller()->OnEventPrizeClaim.Raise(*this);
    Comms()->ClaimAllianceWarPrize(Id(), ToText(tier->GetValueOrElse("level", 0)), id, amount);
    return true;
}

}  // namespace qd
