#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Wars/WarKind.h"
#include "Game/Controllers/Queries/LeaderboardRequestManager.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Wars.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

const LineTable<WarController> WarController::EVENTS(
    {
        // the points that the battle has brought
        {decltype(EVENTS)::On<&WarController::ResponseOnPoints>("cwp")},
        // why the battle hasn't counted
        {decltype(EVENTS)::On<&WarController::ResponseOnInvalidBattle>("iwp")},
        // the places of a ranking that have prizes: KEY;KEY
        {decltype(EVENTS)::On<&WarController::ResponseOnBoardPrizes>("lp")},
        // has no effect
        {decltype(EVENTS)::On<&WarController::ResponseOnBoardTypes>("lbt")},
        // the server could not find out the final places
        {decltype(EVENTS)::On<&WarController::ResponseOnRanksFailed>("rqtf")},
        // the final places were sent
        {decltype(EVENTS)::On<&WarController::ResponseOnRanks>("frl")},
    },
    2);

const PropertyTable<WarController> WarController::PROPERTIES{
    {decltype(PROPERTIES)::On<&WarController::SetTheme>("*Theme")},
    {decltype(PROPERTIES)::On<&WarController::SetTheme>("*urrency")},
    {decltype(PROPERTIES)::On<&WarController::SetActivityTheme>("rawActTheme")},
    {decltype(PROPERTIES)::On<&WarController::ResponseOnState>("*.state")},
    // Some servers send these values later than the list of prizes. The prizes are then shown again.
    {decltype(PROPERTIES)::On<&WarController::ShowPrizesSoon>("*.claimable")},
    {decltype(PROPERTIES)::On<&WarController::ShowPrizesSoon>("*.type")},
    {decltype(PROPERTIES)::On<&WarController::ShowPrizesSoon>("*.quantity")},
    {decltype(PROPERTIES)::On<&WarController::TellOfPrizes>("hasClaimable")},
    {decltype(PROPERTIES)::On<&WarController::WriteOwnRows>("alliId")},
    {decltype(PROPERTIES)::On<&WarController::WriteOwnRows>("secId")},
};

static constexpr std::string_view NO_WAR = ">/static.civilWarEncounter";
static constexpr int MOST_PRIZES = 2;  // the dialog has no room for more

static Ref<Context> Child(const WarController& war, std::string_view board, std::string_view key) {
    return war.Node().Get(std::string(board) + "." + std::string(key));
}

// Some servers don't send the player's alliance with the war.
static std::string OwnAlliance(const WarController& war) {
    const std::string own = Context::Root().GetValueOrElse("instances.alliance.allianceId", "0");
    return war.Node().GetNonEmptyStringOrElse("alliId", own);
}

static std::string OwnSector(const WarController& war) {
    return war.Node().GetNonEmptyStringOrElse("secId", ToText(doors::Maps::HomeSector()));
}

// ---- Start and end ----

void WarController::Init() {
    NonResidentialSectorEventController::Init();
    Node().SetItem("parentEvent", ">!/" + FullContextStr());
    Write({{"points", 0}, {"fightsLeft", -1}, {"hasClaimable", -1}, {"allClaimed", 0}, {"isTaking", 0}, {"score", ""}});
    // Dialogs bind to these values, so they must exist before the server sends any.
    for (const auto& [board, prefix] : mWar.Boards) {
        const Ref<Context> node = Node().Get(board);
        node->SetItem("active", 0);
        node->SetItem("isEmpty", 0);
        node->SetItem("isQuiet", 0);
        node->SetItem("isLater", 0);
        node->SetItem("canTake", 0);
        node->SetItem("isTaking", 0);
        node->SetItem("state", static_cast<int>(CLAIMED_STATUS_LOCKED));
        node->SetItem("hasFinalRank", -1);
        node->SetItem("finalRank", -1);
        const auto empty = [&](Context& row) {
            PlayerLeaderboardItem::WriteDefaultsToContextStatic(row);
            row.SetItem("playerId", "");
        };
        for (int i = 0; i < TOP_ROWS; ++i) empty(*Child(*this, board, "lbfinal." + ToText(i)));
        empty(*Child(*this, board, "lbplayerfinal.0"));
        for (int i = 0; i < MOST_PRIZES; ++i) {
            const Ref<Context> brings = Child(*this, board, "brings." + ToText(i));
            for (const char* key : {"picture", "icon", "sprite"}) brings->SetItem(key, "");
            brings->SetItem("count", 0);
        }
        node->Get("places")->Get<ContextList>("rows");
    }
    for (const WarTheme& theme : mWar.Themes)
        if (!theme.Name.empty()) Node().SetItem(theme.Data, fmt::format(">!/{}.{}", theme.Place, theme.Default));
    SetActivityTheme(mWar.ActivityTheme);
}

void WarController::Dispose() {
    if (IsDisposed()) return;
    if (Context::Root().GetValueOrElse("instances.base.CurrentWar.Id", "") == Id()) {
        const Ref<BaseController> base = Controller();  // null if the base was disposed, too
        const auto goesOn = [&](const WarController& war) {
            return &war != this && !war.IsDisposed() && war.EventAnnounced();
        };
        const WarController* other = base ? base->FindObj<WarController>(goesOn) : nullptr;
        Context::Root().SetItem(SINGLE_INSTANCE_PATH, other ? ">/" + other->FullContextStr() : std::string(NO_WAR));
    }
    mTaking->Dispose();
    NonResidentialSectorEventController::Dispose();
}

void WarController::OnCompleteEventAnnounceTimer(bool playSound) {
    Context::Root().SetItem(SINGLE_INSTANCE_PATH, ">/" + FullContextStr());
    NonResidentialSectorEventController::OnCompleteEventAnnounceTimer(playSound);
}

void WarController::ResponseOnEventReady() {
    WriteOwnRows();
    CheckAllClaimed();
    NonResidentialSectorEventController::ResponseOnEventReady();
}

void WarController::OnCompleteEventStartCountdown(bool playSound) {
    NonResidentialSectorEventController::OnCompleteEventStartCountdown(playSound);
    if (!IsDisposed()) doors::Wars::OnRankingsOutdated.Raise();
}

void WarController::OnCompleteEventCountdown(bool playSound) {
    NonResidentialSectorEventController::OnCompleteEventCountdown(playSound);
    if (!IsDisposed() && IsQueryDelayComplete()) OnQueryDelayTimerComplete(playSound);
}

void WarController::OnQueryDelayTimerComplete(bool) {
    CheckAllClaimed();
    CheckForRankUpdate();
    doors::Wars::OnRankingsOutdated.Raise();
}

// ---- Values and events from the server ----

void WarController::OnPropertySet(Text name, const Value& value) {
    NonResidentialSectorEventController::OnPropertySet(name, value);
    if (!IsDisposed()) PROPERTIES.Dispatch(*this, name, value);
}

void WarController::SetTheme(Text name, const Value& value) {
    const auto* theme = std::ranges::find(mWar.Themes, name, &WarTheme::Name);
    if (theme == std::end(mWar.Themes)) return;
    GameContextUtils::CreateRedirect(ToText(value), "/" + std::string(theme->Place), Node(), theme->Data,
        fmt::format(">!/{}.{}", theme->Place, theme->Default), true);
    if (name != "textTheme") return;
    const std::string title = Node().Process("[textThemeData.name]");
    for (const char* key : {"activityName", "activityShortName"}) ActivityTheme().SetItem(key, title);
    ActivityTheme().SetItem("activityDescription", Node().Process("[textThemeData.eventCardDescription]"));
}

void WarController::SetActivityTheme(Text name) {
    static constexpr Text NODE_PATH = "/dialog.zezuRoduSectorActivityTheme";
    GameContextUtils::CreateRedirect(
        name, NODE_PATH, Node(), "actTheme", fmt::format(">!{}.{}", NODE_PATH, mWar.ActivityTheme), true);
}

void WarController::TellOfPrizes() { Controller()->OnTimedEncounterNotifChanged.Raise(*this, true); }

// Writes the ids with which `LeaderboardResponse` finds the rows of the player and of the player's alliance.
void WarController::WriteOwnRows() {
    const std::string id = ToText(SchedulerId());
    const Ref<Context> own = Context::Root().Get("leaderboard");
    own->SetItem("AW_" + id, OwnAlliance(*this));
    own->SetItem("SW_" + id, OwnSector(*this));
}

bool WarController::BeginTaking() {
    const bool hasBegun = mTaking->Begin(Id(), Call::Make<&WarController::ShowTaking>(this));
    ShowTaking();
    return hasBegun;
}

void WarController::ShowTaking() {
    if (IsDisposed()) return;
    const int isTaking = mTaking->IsWaiting() ? 1 : 0;
    Node().SetItem("isTaking", isTaking);
    for (const WarBoard& board : mWar.Boards) Node().Get(board.Name)->SetItem("isTaking", isTaking);
}

void WarController::ResponseOnState() {
    mTaking->End();
    CheckAllClaimed();
}

void WarController::CheckAllClaimed() {
    const auto canClaim = [&](const std::string& board) {
        return Node().GetValueOrElse(board + ".state", 0) == CLAIMED_STATUS_READY;
    };
    const bool isCounted = IsQueryDelayComplete();
    for (const WarBoard& board : mWar.Boards)
        Node().Get(board.Name)->SetItem("canTake", isCounted && canClaim(std::string(board.Name)) ? 1 : 0);
    Node().SetItem("allClaimed", isCounted && std::ranges::none_of(ActiveBoards(), canClaim) ? 1 : 0);
}

// If two wars run at once, the text also has the name of the war in which the battle has earned these points.
void WarController::TellOfBattle(Text battleId, Text text, int points) {
    std::string told = Node().Process(text);
    const std::string name = Node().GetValueOrElse("textThemeData.name", "");
    const bool isOnlyOne = std::ranges::none_of(Controller()->FindAllObjectsOf<WarController>(),
        [this](const auto& war) { return war.Get() != this && war->IsEventInRunningState(); });
    if (!isOnlyOne && !name.empty()) {
        told = Context::Filled("[/s.war_counted]", {told, Node().Process(name)});
    }
    doors::Wars::OnBattleCounted.Raise(battleId, told, points, PictureOfPoints());
}

void WarController::ResponseOnPoints(LineSubject, Text battleId, int points) {
    Text text = mWar.Points;
    if (Node().GetValueOrElse("type.type", "") == "CIVIL_WAR_BOUNTYHUNT") text = "[/s.civil_war_bounty_points]";
    if (points <= 0) text = "[/s.civil_war_no_points]";
    TellOfBattle(battleId, text, points);
}

// The battle hasn't counted for the war. A message tells the player why. `details` has the values that the message
// mentions, such as a limit, with ";" between them.
void WarController::ResponseOnInvalidBattle(LineSubject, Text battleId, int reason, std::optional<Text> details) {
    static constexpr Text REASONS[] = {"invalid_sector", "invalid_alliance", "invalid_sector", "invalid_sector",
        "pvp_battle_cap", "pvp_points_cap", "pvb_battle_cap", "pvb_points_cap", "pvp_battle_cap", "pvp_points_cap"};
    const Text text = REASONS[reason >= 0 && reason < std::ssize(REASONS) ? reason : 0];
    const Ref<ContextList> quoted = Node().Get<ContextList>("infoStrings");
    quoted->Clear();
    for (const Text detail : Split(details.value_or(""), ';'))
        quoted->SetItem(IContextList::ADD_TO_LIST_STR, ContextValue::Plain(detail));
    TellOfBattle(battleId, fmt::format("[/s.civil_war_{}]", text), 0);
}

void WarController::ResponseOnRanks(LineSubject) {
    mAwaitsRanks = false;
    TellOfPrizes();
    doors::Wars::OnRankingsOutdated.Raise();
}

void WarController::ResponseOnRanksFailed(LineSubject) {
    log.Remote("ERROR.CivilWarController.FinalRankRequestFailed", "Server failed to retrieve final ranks.");
    mAwaitsRanks = false;
    TellOfPrizes();
}

// ---- Boards ----

std::vector<std::string> WarController::ActiveBoards() const {
    std::vector<std::string> boards;
    for (const WarBoard& board : mWar.Boards)
        if (HasBoard(board.Name)) boards.emplace_back(board.Name);
    return boards;
}

std::string WarController::BoardId(Text board) const {
    const auto known = std::ranges::find(mWar.Boards, board, &WarBoard::Name);
    return known == mWar.Boards.end() ? "" : std::string(known->Prefix) + ToText(SchedulerId());
}

std::string WarController::OwnRowOf(Text board) const {
    if (board == "s") return OwnSector(*this);
    return board == "p" ? Config::Inst().USER_ID : OwnAlliance(*this);
}

// Requests the first rows of a ranking, and the player's own row. Some servers don't allow that before the war's final
// results are counted.
void WarController::RequestBoard(Text board) {
    const bool isLater = EventStarted() && !IsQueryDelayComplete() && Node().GetValueOrElse("lbEarlyView", 0) != 1;
    Node().SetItem(std::string(board) + ".isLater", isLater ? 1 : 0);
    if (!EventStarted() || isLater) return;
    WriteOwnRows();  // the player may have another alliance now
    const Ref<LeaderboardRequestManager> boards = doors::RootView::Leaderboards();
    const std::string id = BoardId(board), name(board);
    if (!boards || id.empty()) return;
    using Callback = LeaderboardRequest::Callback;
    boards->RequestCWLeaderboardRange(id, 1, TOP_ROWS, Callback::Make<&WarController::ShowRows>(this, name));
    boards->RequestCWLeaderboardId(id, OwnRowOf(board), Callback::Make<&WarController::ShowOwnRow>(this, name));
}

std::string WarController::OwnSideOf(Text board) const {
    return board != "p" || Node().GetValueOrElse("enemyName", "").empty() ? "" : OwnAlliance(*this);
}

void WarController::ShowSide(Context& row, Text ownSide) {
    row.SetItem("side", row.GetValueOrElse("allianceId", "") == ownSide ? 1 : 2);
}

// Writes "playerId" to a row of a ranking. The list needs this value to highlight the player's own row and to choose
// portraits. Also writes which side of the war the row belongs to.
void WarController::MarkRow(Context& row, Text board) const {
    const bool isOwn = row.GetValueOrElse("isPlayer", 0) == 1, isOfPlayers = board == "p";
    const std::string other = isOfPlayers ? row.GetValueOrElse("id", "") : std::string();
    row.SetItem("playerId", isOwn ? Config::Inst().USER_ID : other);
    if (const std::string side = OwnSideOf(board); !side.empty()) ShowSide(row, side);
}

void WarController::ShowRows(const LeaderboardResponse* response, std::string board) {
    if (!response || IsDisposed()) return;
    Node().SetItem(board + ".isEmpty", response->NumRows() == 0 ? 1 : 0);
    ShowWhetherQuiet();
    for (int i = 0; i < TOP_ROWS; ++i) {
        Context& row = *Child(*this, board, "lbfinal." + ToText(i));
        row.SetItem("valid", 0);
        if (i >= response->NumRows()) continue;
        response->WriteToContext(i, row);
        MarkRow(row, board);
    }
    // The player's own row comes in a separate answer, which may have arrived already.
    if (response->FindUser(OwnRowOf(board)) < 0) ShowBelowOthers(board);
}

// Writes "isQuiet", which is 1 while all rankings of the war are empty. The dialog then shows the prizes instead.
void WarController::ShowWhetherQuiet() {
    const std::vector<std::string> active = ActiveBoards();
    const bool isQuiet = std::ranges::all_of(
        active, [&](const std::string& board) { return Node().GetValueOrElse(board + ".isEmpty", 0) == 1; });
    for (const std::string& board : active) Node().SetItem(board + ".isQuiet", isQuiet ? 1 : 0);
}

void WarController::ShowOwnRow(const LeaderboardResponse* response, std::string board) {
    if (!response || IsDisposed() || response->NumRows() == 0) return;
    mOwnRows[board] = response->Rows[0];
    Context& row = *Child(*this, board, "lbplayerfinal.0");
    response->WriteToContext(0, row);
    MarkRow(row, board);
    ShowBelowOthers(board);
}

// Adds the player's own row at the end of the list if the player isn't among the first.
void WarController::ShowBelowOthers(const std::string& board) {
    const Ref<ILeaderboardRow> own = mOwnRows[board];
    if (!own || own->Rank <= TOP_ROWS || own->Id != OwnRowOf(board)) return;
    Context& row = *Child(*this, board, "lbfinal." + ToText(TOP_ROWS - 1));
    own->WriteToContext(row);
    MarkRow(row, board);
}

// ---- Prizes of boards ----

void WarController::RequestPrizes() const {
    for (const std::string& board : ActiveBoards()) Comms()->ListPrizes(Id(), board);
}
void WarController::RequestSectorPointsUpdate() const { Comms()->RequestCivilWarSectorPointsUpdate(Id()); }
void WarController::RequestAlliancePointsUpdate() const { Comms()->RequestCivilWarAlliancePointsUpdate(Id()); }

void WarController::ResponseOnBoardPrizes(LineSubject, Text board, std::optional<Text> prizes) {
    if (BoardId(board).empty()) return;
    Node().SetItem(std::string(board) + ".prizekeylist", std::string(prizes.value_or("")));
    ShowPlaces(std::string(board));
}

// The places in a ranking that have prizes, from the first to the last, each with its key in the data tree.
std::vector<std::pair<std::string, Context*>> WarController::PlacesOf(const std::string& board) const {
    std::vector<std::pair<std::string, Context*>> places;
    const std::string keys = Node().GetValueOrElse(board + ".prizekeylist", "");
    for (const Text key : Split(keys, ';'))
        if (Context* place = key.empty() ? nullptr : Node().Exists(fmt::format("{}.{}", board, key)))
            places.emplace_back(key, place);
    std::ranges::stable_sort(places, {}, [](const auto& place) { return place.second->GetValueOrElse("order", -1); });
    return places;
}

// Updates the prizes once, after the current frame, since the server may send hundreds of their values at once.
void WarController::ShowPrizesSoon() {
    if (std::exchange(mArePrizesOld, true)) return;
    MainThread::Post([self = WeakRef<WarController>(this)] {
        const Ref<WarController> war = self.Hold();
        if (!war || war->IsDisposed()) return;
        war->mArePrizesOld = false;
        for (const WarBoard& board : war->mWar.Boards) war->ShowPlaces(std::string(board.Name));
    });
}

void WarController::ShowPlaces(const std::string& board) {
    std::vector<Ref<Context>> rows;
    int shown = 0;
    for (const auto& [key, place] : PlacesOf(board)) {
        GameContextUtils::CreateRedirect(place->GetValueOrElse("text", "CIV_PRIZE_TEXT_THEME_DEFAULT"),
            "/dialog.civilWarPrizeTextTheme", *place, "textTheme",
            ">!/dialog.civilWarPrizeTextTheme.CIV_PRIZE_TEXT_THEME_DEFAULT", true);
        const std::string theme = "dialog.civilWarPrizeTheme." + place->GetNonEmptyStringOrElse("theme", "none");
        place->SetItem("prizeTheme", ">!/" + (Context::Root().Exists(theme) ? theme : std::string(mWar.PrizeTheme)));
        const bool isOwn = place->GetValueOrElse("claimable", 0) == 1;
        std::vector<std::pair<int, std::string>> prizes;
        for (int i = 0; const Context* prize = place->Exists(fmt::format("prize.{}", i)); ++i)
            prizes.emplace_back(prize->GetValueOrElse("order", 0), fmt::format("{}.{}.prize.{}", board, key, i));
        std::ranges::stable_sort(prizes, {}, &std::pair<int, std::string>::first);
        // All prizes for one place. The dialog shows up to `IN_A_LINE` of them side by side in one row.
        std::vector<Ref<Context>> together;
        for (const auto& [order, path] : prizes) {
            const Context& prize = Node().At(path);
            const auto writeLook = [&](Context& to) {
                GameContextUtils::WriteLook(
                    to, prize.GetValueOrElse("type.type", ""), prize.GetValueOrElse("quantity", 1));
            };
            const auto row = New<ContextMap>();
            row->SetItem("order", static_cast<int>(rows.size()));
            row->SetItem("place", place->Process("[textTheme.title]"));
            row->SetItem("isOwn", isOwn ? 1 : 0);
            row->SetItem("theme", fmt::format(">/{}.{}.{}.prizeTheme", FullContextStr(), board, key));
            writeLook(*row);
            row->SetItem("prize", fmt::format(">/{}.{}", FullContextStr(), path));
            rows.push_back(row);
            together.emplace_back(New<ContextMap>());
            writeLook(*together.back());
            together.back()->SetItem("prize", fmt::format(">/{}.{}", FullContextStr(), path));
            if (!isOwn || shown == MOST_PRIZES) continue;
            writeLook(*Child(*this, board, "brings." + ToText(shown++)));
        }
        constexpr size_t IN_A_LINE = 2;  // more wouldn't be readable
        const std::span<const Ref<Context>> all(together);
        for (size_t first = 0; first < all.size(); first += IN_A_LINE) {
            Context& row = *rows[rows.size() - all.size() + first];
            row.SetItem("isFirstLine", first == 0 ? 1 : 0);
            const auto line = all.subspan(first, std::min(IN_A_LINE, all.size() - first));
            row.Get<ContextList>("prizes")->Replace({line.begin(), line.end()});
        }
    }
    Child(*this, board, "places")->Get<ContextList>("rows")->Replace(rows);
    for (; shown < MOST_PRIZES; ++shown) Child(*this, board, "brings." + ToText(shown))->SetItem("count", 0);
}

void WarController::CheckForRankUpdate() {
    if (!IsQueryDelayComplete() || ShopClosed() || std::exchange(mHasRequestedRanks, true)) return;
    mAwaitsRanks = true;
    Comms()->RequestWarRankUpdate(Id());
    RequestPrizes();  // `ClaimWarPrize` needs the ids of the prizes
}

bool WarController::ClaimWarPrize(Text board) {
    const int state = Node().GetValueOrElse(std::string(board) + ".state", 0);
    if (!mHasRequestedRanks || !IsQueryDelayComplete() || ShopClosed() || state != CLAIMED_STATUS_READY) return false;
    const auto places = PlacesOf(std::string(board));
    const auto isOwn = [](const auto& place) { return place.second->GetValueOrElse("claimable", 0) == 1; };
    const auto own = std::ranges::find_if(places, isOwn);
    if (places.empty() || !BeginTaking()) return false;
    Controller()->OnEventPrizeClaim.Raise(*this);
    SendClaim(board, own == places.end() ? places.front().first : own->first);
    return true;
}

// ---- Wars between sectors ----

static constexpr WarBoard CIVIL_WAR_BOARDS[] = {{"p", "PC_"}, {"s", "SC_"}, {"a", "AC_"}};
static constexpr WarKind CIVIL_WAR{
    .Boards = CIVIL_WAR_BOARDS,
    .ActivityTheme = "ACTIVITY_THEME_CIVIL_WAR_DEFAULT",
    .Points = "[/s.civil_war_points]",
    .PrizeTheme = "dialog.civilWarPrizeTheme.CIV_PRIZE_THEME_DEFAULT",
    .Themes = {{"textTheme", "textThemeData", "themes.civilWarTextTheme", "CW_TXT_THEME_DEFAULT"},
        {"imageTheme", "imageThemeData", "themes.civilWarImageTheme", "CW_IMG_THEME_DEFAULT"},
        {"currency", "currencyData", "themes.evt.currencies", "CURRENCY_CW_DEFAULT"},
        {"infoPopupTheme", "infoPopupData", "themes.evt.infoPopups", "EVT_POP_RIOT_01"}},
};

CivilWarController::CivilWarController() : WarController(CIVIL_WAR) {}

void CivilWarController::SendClaim(std::string_view board, std::string_view prizeId) const {
    Comms()->ClaimCivilWarPrize(Id(), board, prizeId);
}

// A war may end early. Maps must then check again who is an enemy.
void CivilWarController::Dispose() {
    if (IsDisposed()) return;
    WarController::Dispose();
    TellMaps();
}

void CivilWarController::OnPropertySet(std::string_view name, const Value& value) {
    WarController::OnPropertySet(name, value);
    if (name == "pvpMode") {
        mPvpMode = ToText(value);
        TellMaps();
    }
    if (name != "points") return;
    Node().SetItem("score", Node().Process("[/s.feud_score]"));
    doors::Wars::OnRankingsOutdated.Raise();
}

bool CivilWarController::IsCivilWarEnemy(int playerSector, int otherSector) const {
    if (mPvpMode == "same_sector") return playerSector == otherSector;
    if (mPvpMode == "other_sector") return playerSector != otherSector;
    return mPvpMode == "all";
}

void CivilWarController::OnCompleteEventAnnounceTimer(bool playSound) {
    WarController::OnCompleteEventAnnounceTimer(playSound);
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations())
        relations->OnCivilWarAsked.Add<&CivilWarController::TellWarWith>(this);
    TellMaps();
}

void CivilWarController::TellMaps() {
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations()) relations->OnAllianceChanged.Raise("");
}

void CivilWarController::OnCompleteEventStartCountdown(bool playSound) {
    WarController::OnCompleteEventStartCountdown(playSound);
    TellMaps();
}

void CivilWarController::OnCompleteEventCountdown(bool playSound) {
    WarController::OnCompleteEventCountdown(playSound);
    TellMaps();
}

void CivilWarController::TellWarWith(int homeSector, PlayerRelations::CivilWar& known) {
    using CivilWar = PlayerRelations::CivilWar;
    if (EventCompleted() || !IsCivilWarEnemy(doors::Maps::HomeSector(), homeSector)) return;
    known = std::max(known, EventStarted() ? CivilWar::STARTED : CivilWar::ANNOUNCED);
}

}  // namespace qd
