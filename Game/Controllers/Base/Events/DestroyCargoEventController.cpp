#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/ClaimLimits.h"
#include "Game/Controllers/Base/TimedEncounters.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Prices/Price.h"

namespace qd {

const LineTable<DestroyCargoEventController> DestroyCargoEventController::EVENTS(
    {
        // the ids of all prizes: ID;ID
        {decltype(EVENTS)::On<&DestroyCargoEventController::ResponseOnPrizeList>("lpe")},
        // all values of the prizes were sent
        {decltype(EVENTS)::On<&DestroyCargoEventController::ResponseOnPrizesSent>("lp")},
        // the player's points were exchanged for resources
        {decltype(EVENTS)::On<&DestroyCargoEventController::ResponseOnRefund>("er")},
        // the resources for the player's points don't fit into the storage
        {decltype(EVENTS)::On<&DestroyCargoEventController::ResponseOnNoStorage>("es")},
    },
    2);

// A part of the event's look, such as its texts or its sounds. `Place` is the list of themes for this part. The server
// writes the key of one theme to the event's value `Name`. The client then links the event's value `Data` to that
// theme, or to `Default` if the theme doesn't exist.
struct EventTheme {
    std::string_view Name, Data, Place, Default;
};
static constexpr EventTheme THEMES[] = {
    {"textTheme", "textThemeData", "/themes.evt.textThemes", "EVT_TXT_TEST_EVENT_02"},
    {"soundTheme", "soundThemeData", "/themes.evt.soundThemes", "EVT_SND_THM_DEFAULT"},
    {"infoPopupTheme", "infoPopupData", "/themes.evt.infoPopups", "EVT_POP_RIOT_01"},
    {"currency", "currencyData", "/themes.evt.currencies", "CURRENCY_DATACORE"},
    {"imageTheme", "imageThemeData", "/themes.evt.imageThemes", "EVT_IMG_TEST_EVENT_01"},
};

const PropertyTable<DestroyCargoEventController> DestroyCargoEventController::PROPERTIES{
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::RefreshActiveTiers>("points")},
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::RefreshActiveTiers>("own")},
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::RefreshActiveTiers>("least")},
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::ResponseOnPoints>("points")},
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::TellOfPoints>("points")},
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::RefreshActiveTiers>("*.claimed")},
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::TellOfPoints>("hasClaimable")},
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::TellOfPoints>("canConvert")},
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::ShowRefund>("refund.*")},
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::SetFaction>("faction")},
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::SetTheme>("*Theme")},
    {decltype(PROPERTIES)::On<&DestroyCargoEventController::SetTheme>("currency")},
};

void DestroyCargoEventController::Init() {
    NonResidentialSectorEventController::Init();
    for (const char* key : {"isPrize", "canConvert", "points", "canOpenStoreEarly", "readyPrizes", "isTaking", "own",
             "least", "ownMissing", "ranking.0.rank"})
        Node().SetItem(key, 0);
    Write({{"hasClaimable", -1}, {"hasNext", -1}, {"video", ""}, {"baseEncounter", ">/static.baseEncounterEvent"},
        {"nonResidentialSectorTheme", ">/static.nonResidentialSectorTheme"}});
    GameContextUtils::SetupDefaultCostTree(*Node().Get("refund"));
    SetFaction("");
    Describe();
    // The player's storage limits how often a prize can be claimed.
    doors::RootView::OnBaseChanged.Add<&DestroyCargoEventController::RefreshActiveTiers>(this);
}

void DestroyCargoEventController::OnPropertySet(Text name, const Value& value) {
    NonResidentialSectorEventController::OnPropertySet(name, value);
    if (!IsDisposed()) PROPERTIES.Dispatch(*this, name, value);
}

void DestroyCargoEventController::TellOfPoints() { Controller()->OnTimedEncounterNotifChanged.Raise(*this, true); }

void DestroyCargoEventController::SetTheme(Text name, const Value& value) {
    const auto* theme = std::ranges::find(THEMES, name, &EventTheme::Name);
    if (theme == std::end(THEMES)) return;
    GameContextUtils::CreateRedirect(
        ToText(value), theme->Place, Node(), theme->Data, fmt::format(">!{}.{}", theme->Place, theme->Default), true);
    Describe();
}

// Writes the event's names and pictures. Themes have priority over the definition, which several events may share.
void DestroyCargoEventController::Describe() const {
    static constexpr std::array<const char*, 3> TEXTS[] = {{"name", "textThemeData.name", "type.name"},
        {"about", "textThemeData.mainInstructions", "type.mainInstructions"},
        {"banner", "textThemeData.cardBannerText", "shown.about"},
        {"points", "currencyData.pointsName", "type.pointsName"},
        {"icon", "currencyData.pointsIcon", "type.pointsIcon"},
        {"infoTitle", "infoPopupData.infoPopupTitle", "shown.name"},
        {"info", "infoPopupData.infoPopupDescription", "shown.about"}};
    for (const auto& [key, theme, definition] : TEXTS) {
        const std::string text = Node().GetNonEmptyStringOrElse(theme, Node().GetValueOrElse(definition, ""));
        Node().SetItem("shown." + std::string(key), Node().Process(text));
    }
    const char* owner = Node().GetValueOrElse("currencyData.pointsIcon", "").empty() ? "type" : "currencyData";
    const std::string folder = Node().GetValueOrElse(fmt::format("{}.pointsIconRootPath", owner), "");
    // if there is no folder, dialogs look for the icon among the sprites
    Node().SetItem("shown.iconFolder", Node().Process(folder));
    for (const char* key : {"activityName", "activityShortName"})
        ActivityTheme().SetItem(key, Node().GetValueOrElse("shown.name", ""));
    ActivityTheme().SetItem("activityDescription", Node().GetValueOrElse("shown.banner", ""));
    if (Node().Exists("imageThemeData"))
        ActivityTheme().SetItem("dialogItemBackgroundPath", Node().Process("[imageThemeData.imagePath]"));
}

// ---- The player's faction, and linked events ----

void DestroyCargoEventController::SetFaction(Text faction) {
    const std::string name = faction.empty() ? Node().GetValueOrElse("factions.default", "") : std::string(faction);
    const bool isKnown = !name.empty() && Context::Root().Exists("eventfactions." + name);
    Node().SetItem("factionData", isKnown ? ">!/eventfactions." + name : ">!/static.eventfactiondefault");
    if (!faction.empty()) OnFactionSelected.Raise(faction);
}

bool DestroyCargoEventController::NeedsSelectFaction() const {
    return Node().GetValueOrElse("faction", "").empty() && Node().GetValueOrElse("hasFactions", 0) == 1;
}

void DestroyCargoEventController::SelectFactionID(Text factionId) const { Comms()->SetFaction(Id(), factionId); }

void DestroyCargoEventController::SetupAssociatedEventLink() {
    LinkToEncounter();
    const std::string category = Node().GetValueOrElse("linkCivilWar", "");
    const TimedEncounter* war = category.empty()
        ? nullptr
        : TimedEncounters::FindAnnounced<TimedEncounter>(
              *Controller(), [&](TimedEncounter& event) { return event.CategoryId() == category; });
    Node().SetItem("civilWarLinked", war ? 1 : 0);
    if (war) Node().SetItem("civilWar", ">/" + war->FullContextStr());
}

// ---- Prizes ----

void DestroyCargoEventController::RequestPrizes() const { Comms()->ListPrizes(Id()); }

void DestroyCargoEventController::ResponseOnPrizeList(LineSubject, Text ids) {
    mPrizes.clear();
    for (const Text id : Split(ids, ';')) {
        if (id.empty() || id.find('.') != id.npos) continue;
        const Ref<Context> type = Node().Exists("prizeData." + std::string(id));
        if (!type) continue;
        DescribePrize(id, *Node().Get("prizes." + std::string(id)), *type);
        const int order = type->GetValueOrElse("order", -1);
        if (order >= 0) mPrizes.push_back({std::string(id), order, type->GetValueOrElse("sortOrder", 0)});
    }
    std::ranges::stable_sort(mPrizes, {}, [](const Prize& prize) { return std::pair(prize.Order, prize.SortOrder); });
    RefreshActiveTiers();
}

void DestroyCargoEventController::DescribePrize(Text id, Context& prize, Context& type) const {
    const std::string definition = ">!/" + FullContextStr() + ".prizeData." + std::string(id);
    for (const auto& [key, text] : {std::pair("id", std::string(id)), {"type", definition},
             {"reward", definition + ".instanceType"}, {"owner", ">/" + FullContextStr()}})
        prize.SetItem(key, text);
    prize.SetItem("isPrize", 1);
    prize.SetItem("isTaking", prize.GetValueOrElse("isTaking", 0));
    // A prize that brings all pieces of a blueprint is shown as one whole blueprint, so "numPerClaim" becomes 1.
    // "isWhole" tells later calls that this 1 stands for all pieces.
    const int pieces = type.GetValueOrElse("instanceType.pieces", 0), told = type.GetValueOrElse("numPerClaim", 1);
    const bool isWhole = type.GetValueOrElse("instanceType.tag", "") == "Blueprint"
        && (told >= pieces || (told == 1 && type.GetValueOrElse("isWhole", 0) == 1));
    GameContextUtils::WriteLook(prize, type.GetValueOrElse("instanceType.type", ""), isWhole ? pieces : told);
    type.SetItem("isWhole", isWhole ? 1 : 0);
    if (isWhole) type.SetItem("numPerClaim", 1);
    type.SetItem("invCategoryData",
        isWhole ? ">!/categories.BlueprintFull"
                : ">!/objects." + type.GetValueOrElse("instanceType.type", "") + ".invCategoryData");
    const std::string description = Node().GetValueOrElse(
        "groupDesc." + ToText(type.GetValueOrElse("order", -1)) + ".str", "NO_DESCRIPTION");
    prize.SetItem("description", ">!/themes.evt.prizeGroupDescriptions." + description);
    ClaimLimits::WriteRemark(prize, type.GetValueOrElse("subHeading", ""),
        Context::Root().GetValueOrElse("themes.evt.prizeGroupDescriptions." + description + ".description", ""));
}

void DestroyCargoEventController::ResponseOnPrizesSent(LineSubject) {
    RefreshActiveTiers();
    OnPrizesLoaded.Raise();
}

// Whether the player can claim this prize already. Prizes with the same `Order` form a step of the event. The player
// must first claim one prize of the previous step, or already have the items of all prizes of that step.
bool DestroyCargoEventController::IsOpen(size_t prize) const {
    bool hasAll = true, hasBelow = false;
    for (const Prize& below : mPrizes) {
        if (below.Order != mPrizes[prize].Order - 1) continue;
        const Context& node = Node().At("prizes." + below.Id);
        if (node.GetValueOrElse("claimed", 0) > 0) return true;
        hasBelow = true;
        hasAll &= node.GetValueOrElse("reward.cur", 0) > 0;
    }
    return !hasBelow || hasAll;
}

static const char* StateOf(const Context& prize, bool isOpen, int mostToClaim) {
    const Context* terms = prize.Exists("type");
    if (terms && ClaimLimits::ClaimsLeft(prize.Exists("reward"), *terms, prize.GetValueOrElse("claimed", 0)) == 0)
        return "claimed";
    if (mostToClaim > 0) return "ready";
    return isOpen ? "open" : "locked";
}

// Updates all prizes. "mostToClaim" is how often the player can claim a prize now, and "barStartValue" is the number of
// points where its progress bar begins. "next" links to the first prize for which the player has too few points.
void DestroyCargoEventController::RefreshActiveTiers() {
    const int points = Node().GetValueOrElse("points", 0);
    const char* lockReason = ShopClosed() ? "closed" : "prevGrpLocked";
    int below = 0, ready = 0;
    std::string next;
    Node().SetItem("ownMissing", std::max(Node().GetValueOrElse("least", 0) - Node().GetValueOrElse("own", 0), 0));
    for (size_t i = 0; i < mPrizes.size(); ++i) {
        Context& prize = *Node().Get("prizes." + mPrizes[i].Id);
        const int cost = prize.GetValueOrElse("type.cost", 0);
        const bool isOpen = !ShopClosed() && IsOpen(i);
        prize.SetItem("tierUnlocked", isOpen ? 1 : 0);
        prize.SetItem("lockReason", isOpen ? "" : lockReason);
        prize.SetItem("barStartValue", below);
        prize.SetItem("missing", std::max(cost - points, 0));
        const int most = MostToClaim(prize);
        prize.SetItem("mostToClaim", most);
        // the event is over, so the player can't get the missing points any more
        const bool isMissed = cost > points && EventCompleted();
        prize.SetItem("state", StateOf(prize, isOpen && !isMissed, most));
        ready += most > 0;
        if (next.empty() && cost > points) next = mPrizes[i].Id;
        if (i + 1 < mPrizes.size() && mPrizes[i + 1].Order != mPrizes[i].Order) below = cost;
    }
    const bool hasChanged = Node().GetValueOrElse("readyPrizes", 0) != ready;
    Node().SetItem("readyPrizes", ready);
    const int hasNext = next.empty() ? 0 : 1;
    Node().SetItem("hasNext", mPrizes.empty() ? -1 : hasNext);  // -1: the prizes haven't come yet
    if (!next.empty()) Node().SetItem("next", ">" + PrizePath(next));
    if (hasChanged) OnPrizesChanged.Raise();
}

int DestroyCargoEventController::MostToClaim(const Context& prize) const {
    const int points = Node().GetValueOrElse("points", 0), cost = prize.GetValueOrElse("type.cost", points + 1);
    if (ShopClosed() || points <= 0 || cost > points || prize.GetValueOrElse("tierUnlocked", 0) == 0
        || Node().GetValueOrElse("ownMissing", 0) > 0)
        return 0;
    return ClaimLimits::MostToClaim(
        prize.Exists("reward"), prize.At("type"), prize.GetValueOrElse("claimed", 0), points);
}

int DestroyCargoEventController::MostToClaim(Text prizeId) const {
    const Context* prize = Node().Exists("prizes." + std::string(prizeId));
    return prize ? MostToClaim(*prize) : 0;
}

bool DestroyCargoEventController::HasUnclaimedPrizes() const {
    static constexpr Text KEPT[] = {"Resource", "MysteryBox", "PersistentComponent", "PersistentWeapon"};
    const auto isTaken = [&](const Prize& prize) {
        const Context& node = Node().At("prizes." + prize.Id);
        return node.GetValueOrElse("claimed", 0) >= node.GetValueOrElse("type.maxClaim", 1);
    };
    return std::ranges::any_of(mPrizes, [&](const Prize& prize) {
        const Context& node = Node().At("prizes." + prize.Id);
        // The player can choose between prizes with the same `Order`. Once one of them is taken, the others don't
        // count.
        const bool hasChosen = std::ranges::any_of(
            mPrizes, [&](const Prize& other) { return other.Order == prize.Order && isTaken(other); });
        return !hasChosen && MostToClaim(node) > 0
            && std::ranges::find(KEPT, node.GetValueOrElse("reward.tag", "")) == std::end(KEPT);
    });
}

void DestroyCargoEventController::ClaimEventPrize(Text prizeId, int amount) {
    if (!CanClaim(prizeId, amount)) return log.Error("Unable to claim prize ", prizeId, " ", amount, " times");
    const auto send = [&] {
        ShowTaking(prizeId, 1);
        Controller()->OnEventPrizeClaim.Raise(*this);
        Comms()->ClaimEventPrize(Id(), prizeId, amount);
    };
    PendingOrder::Send(fmt::format("[{}.claimed]", PrizePath(prizeId)), send,
        Call::Make<&DestroyCargoEventController::ShowTaking>(this, prizeId, 0));
}

void DestroyCargoEventController::ShowTaking(Text prizeId, int isTaking) {
    Write({{"isTaking", isTaking}, {"prizes." + std::string(prizeId) + ".isTaking", isTaking}});
}

void DestroyCargoEventController::TryClaimResources(Step step) {
    if (ShopClosed() || HasUnclaimedPrizes())
        return log.Error(
            "Unable to claim resources: ", ShopClosed() ? "the shop has closed" : "there are unclaimed prizes");
    if (!mConverting->Begin(
            Id(), Call::Make<&DestroyCargoEventController::EndConverting>(this, static_cast<int>(step))))
        return;
    Node().SetItem("isConverting", 1);
    Comms()->ConvertEventPoints(Id(), static_cast<int>(step));
}

void DestroyCargoEventController::EndConverting(int step) {
    Node().SetItem("isConverting", 0);
    // The player has fewer points now, and perhaps another rank. The server sends the rank together with the prizes.
    if (static_cast<Step>(step) != Step::ASK) RequestPrizes();
}

// Writes what the player gets for the remaining points: "450 Ore, 20 Radium". Empty until the server has sent it.
void DestroyCargoEventController::ShowRefund() {
    const Context* refund = Node().Exists("refund");
    Node().SetItem("refundAll", refund ? PriceInWords(*refund) : std::string());
}

void DestroyCargoEventController::ResponseOnRefund(LineSubject, int points) {
    mConverting->End();
    OnRefundDataSent.Raise(points);
}

void DestroyCargoEventController::ResponseOnNoStorage(LineSubject) {
    mConverting->End();
    // The player's storage is too small, so the server hasn't converted the points. `ShowOutcome` asks the player what
    // to do, even if they have closed the dialog.
    doors::Popups::ShowOutcome({.Tag = "ConvertResourcesLostStorage",
        .Callback = PopupCall::Make<&DestroyCargoEventController::OnLossAnswered>(nullptr, Id()),
        .ContextPath = Path(),
        .ContextString = "/dialog.messagebox.nesevt"});
}

// Handles the player's answer. The answer may come in a later session, so the event is searched by its id.
void DestroyCargoEventController::OnLossAnswered(Text button, Text eventId) {
    auto* event = button == "yes" ? FindInBase<DestroyCargoEventController>(eventId) : nullptr;
    if (event) event->TryClaimResources(Step::CONVERT_ANYWAY);
}

// ---- Attacks on the base ----

void NPCAttackPlayerBaseEventController::Init() {
    DestroyCargoEventController::Init();
    Write({{"attackStarted", 0}, {"rage", 0}, {"reqRage", 0}});
    mAttackTimer.Stop();
}

bool NPCAttackPlayerBaseEventController::CanStartAttack() const {
    return IsEventInRunningState() && Node().GetValueOrElse("attackStarted", 0) != 1;
}

void NPCAttackPlayerBaseEventController::StartAttack() {
    constexpr float TRIGGER_TIMEOUT = 5;  // seconds; if no attack has begun by then, the player may ask again
    if (IsDisposed() || !CanStartAttack()) return;
    Show(TRIGGER_TIMEOUT);
    Comms()->TriggerAttack(Id());
}

void NPCAttackPlayerBaseEventController::Show(float seconds) {
    Node().SetItem("attackStarted", 1);
    mAttackTimer.Start(seconds, 0, Call::Make<&NPCAttackPlayerBaseEventController::ResponseOnAttackOver>(this));
}

void NPCAttackPlayerBaseEventController::OnPropertySet(std::string_view name, const Value& value) {
    DestroyCargoEventController::OnPropertySet(name, value);
    int seconds = 0;
    if (IsDisposed() || name != "rageTimer" || !value.Read(seconds)) return;
    if (seconds >= 1) return Show(static_cast<float>(seconds));
    mAttackTimer.Stop();
    ResponseOnAttackOver();
}

}  // namespace qd
