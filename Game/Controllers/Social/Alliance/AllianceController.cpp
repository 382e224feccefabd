#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Queries/LeaderboardRequestManager.h"
#include "Game/Controllers/Social/Alliance/AllianceJoining.h"
#include "Game/Controllers/Social/Drafts.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/OSTime.h"

namespace qd {

static constexpr std::string_view NOBODY = "static.noAllianceInfo", NO_PLAYER = "static.noAllianceMember";

const LineTable<AllianceController> AllianceController::LINES{
    // "v,OBJECT,CODE,…": something has happened in the alliance, see `AllianceNews.cpp`
    {decltype(LINES)::On<&AllianceController::ResponseOnEvent>("v")},
    // "vp,TIME,IS_SHOWN,WORD,…,|,OBJECT,CODE,…": the same, but it stays in the list of news
    {decltype(LINES)::On<&AllianceController::ResponseOnPersistentEvent>("vp")},
    // all news from the time before the sign-in were sent
    {decltype(LINES)::On<&AllianceController::ResponseOnInitialEventsSent>("vx")},
    // all objects of the alliance were sent
    {decltype(LINES)::On<&AllianceController::ResponseOnFullDataSent>("hs")},
};

AllianceController::AllianceController() : GameController(INSTANCE_CONTEXT_PATH) {
    SetDefaultType<AllianceObjectController>();
    Register<AllianceInfoController>("AllianceInfo");
    Register<AllianceRelationsController>("AllianceRelations");
    Register<AllianceMemberController>("AllianceMember");
    Register<AllianceRequestController>("AllianceInvite");
    Register<AllianceRankController>("AllianceRank");
    Register<AlliancePlayerActivityController>("AlliancePlayerActivity");
    doors::RootView::Alliance.SetObject(this);
    if (const Ref<PelorixGatewayConnection> comms = doors::RootView::PelorixComms())
        comms->On("alli client ").Set<&AllianceController::DispatchAlliance>(this);
    if (const Ref<BaseController> base = doors::RootView::Base()) {
        base->OnNewBaseObject.Add<&AllianceController::ResponseOnNewBaseObject>(this);
        base->OnObjectRemoved.Add<&AllianceController::ResponseOnBaseObjectRemoved>(this);
    }
    OnObjectRemoved.Add<&AllianceController::ResponseOnObjectRemoved>(this);
    doors::RootView::OnActionDenied.Add<&AllianceController::ResponseOnDenied>(this);
    WriteNoAlliance();
}

void AllianceController::Init() {
    RefreshInstancesContext();
    WriteNoAlliance();
}

// Writes the values that dialogs show while the player has no alliance. Until the player joins one, the links "info"
// and "player" lead to these values.
void AllianceController::WriteNoAlliance() {
    Context& root = Context::Root();
    const Ref<Context> info = root.Get(NOBODY), player = root.Get(NO_PLAYER);
    AllianceInfoController::WriteDefaults(*info);
    for (const char* link : {"topPlayer", "leader"}) info->SetItem(link, ">/" + std::string(NO_PLAYER));
    for (const char* text : {"name", "playerId"}) player->SetItem(text, "");
    player->SetItem("rankLink", ">/static.allianceRankLink");
    player->SetItem("vote", static_cast<int>(AllianceMemberController::NONE));
    const Ref<Context> plain = root.Get(AllianceMemberController::PLAIN_RANK);
    plain->SetItem("name", "[/s.alliance_plain_member]");
    plain->SetItem("level", static_cast<int>(AllianceRankController::MEMBER));
    Context& node = *CurrentContext();
    node.SetItem("allianceId", mAllianceId);
    node.SetItem("info", ">/" + std::string(NOBODY));
    node.SetItem("player", ">/" + std::string(NO_PLAYER));
    for (const char* count : {"requests", "relations", "friends", "invitations"}) node.SetItem(count, 0);
    root.SetItem(HELP_BREADCRUMB_PATH, 0);
    root.SetItem("hud.onlinemembers", 0);
}

// ---- Changes of the player's alliance ----

void AllianceController::ResponseOnNewBaseObject(BaseObjectController& object) {
    auto* own = dynamic_cast<BaseAllianceController*>(&object);
    if (!own) {
        BaseAllianceController* asking = alliance_joining::Membership();
        if (asking && dynamic_cast<BaseAllianceInviteRequestController*>(&object)) asking->EndChange();
        return;
    }
    own->OnAllianceSet.Add<&AllianceController::OnAllianceSet>(this);
    own->OnChangeEnded.Add<&AllianceController::ForgetRequests>(this);
    own->OnRefused.Add<&AllianceController::ResponseOnRefused>(this);
}

void AllianceController::ResponseOnBaseObjectRemoved(const ObjectController& object) {
    if (dynamic_cast<const BaseAllianceInviteRequestController*>(&object)) ForgetRequests();
    if (!dynamic_cast<const BaseAllianceInviteController*>(&object)) return;
    // The server removes an invitation once the player has accepted it. So the player's order to join the alliance is
    // answered.
    if (BaseAllianceController* own = alliance_joining::Membership()) own->EndChange();
}

void AllianceController::OnAllianceSet(Text allianceId) {
    if (allianceId == mAllianceId) return;
    mAllianceId = allianceId;
    mNews->Clear();
    mInvitedPlayers.clear();
    mRequestedAlliances.clear();
    EndOrders();
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations()) relations->SetAllianceId(mAllianceId);
    CurrentContext()->SetItem("allianceId", mAllianceId);
    mFormer = FindAllObjectsOf<ObjectController>();
    if (IsInAlliance()) return ProcessCachedMessages();
    mFormer.clear();
    Clear();
    mFullData = false;
    WriteNoAlliance();
    OnAllianceUIRefresh.Raise(false, "create");
}

void AllianceController::AddInstance(const NewObject& line) {
    NewObject known = line;
    // A base server announces a new object first, and confirms it later. The alliance's server sends each object only
    // once, so the object counts as confirmed at once.
    known.IsPlacement = false;
    ObjectController* object = CreateInstance(known);
    if (dynamic_cast<AllianceInfoController*>(object))
        CurrentContext()->SetItem("info", ">/" + object->FullContextStr());
    if (dynamic_cast<AlliancePlayerActivityController*>(object)) object->Node().SetItem("playerName", "");
    NoteChange();
}

// ---- Lines from the server ----

const AllianceController::ReplyHandler AllianceController::REPLIES[] = {
    {"msg", &AllianceController::ResponseOnMessage},
    {"name_ok", &AllianceController::ResponseOnNameChecked},
    {"tag_ok", &AllianceController::ResponseOnTagChecked},
    {"none", &AllianceController::ResponseOnNoAlliance},
    {"basic", &AllianceController::ResponseOnBasicInfo},
    {"full", &AllianceController::ResponseOnFullInfo},
    {"results_lead", &AllianceController::ResponseOnRanking},
    {"results_name", &AllianceController::ResponseOnSearch},
    {"results_tag", &AllianceController::ResponseOnSearch},
    {"results_loc", &AllianceController::ResponseOnSearch},
};

void AllianceController::DispatchAlliance(Text reply) {
    const auto cut = [](Text text) {
        const size_t blank = std::min(text.find(' '), text.size());
        return std::pair(text.substr(0, blank), text.substr(std::min(blank + 1, text.size())));
    };
    const auto [verb, rest] = cut(reply);
    if (rest.empty()) throw BadLine("the alliance service says no more than " + std::string(verb));
    const auto [first, behind] = cut(rest);
    const auto* row = std::ranges::find(REPLIES, verb, &ReplyHandler::Verb);
    if (row != std::end(REPLIES)) (this->*row->Call)({first, behind, rest});
}

void AllianceController::ShowRelation(Text allianceId, const AllianceInfoBasic& info) const {
    const AllianceRelationsController* relation = FindAllianceRelation(allianceId);
    if (!relation) return;
    info.WriteToContext(relation->Node());
    relation->Node().SetItem("valid", 1);
}

void AllianceController::ResponseOnBasicInfo(const Reply& reply) {
    const AllianceInfoBasic info = AllianceInfoFull::Read(reply.Behind, AllianceInfoFull::Description::LEFT_OUT).Basic;
    ShowRelation(reply.First, info);
    if (reply.First == mAllianceId) {
        CurrentContext()->SetItem("info.rank", info.Rank);
        CurrentContext()->SetItem("info.medals", info.Medals);
    }
    OnBasicAllianceInfo.Raise(reply.First, info);
}

void AllianceController::ResponseOnNoAlliance(const Reply& reply) {
    if (const AllianceRelationsController* relation = FindAllianceRelation(reply.All))
        relation->Node().SetItem("name", Context::Root().Process("[/s.alliance_gone]"));
    OnAllianceDoesNotExist.Raise(reply.All);
}

void AllianceController::ResponseOnFullInfo(const Reply& reply) {
    const AllianceInfoFull info = AllianceInfoFull::Read(reply.Behind, AllianceInfoFull::Description::INCLUDED);
    ShowRelation(reply.First, info.Basic);
    OnFullAllianceInfo.Raise(reply.First, info);
}

void AllianceController::ResponseOnRanking(const Reply& reply) {
    const std::vector<Text> parts = AlliancePieces(reply.All, ':', 3);
    int total = 0;
    if (parts.size() < 3 || !FromText(parts[1], total)) throw BadLine("a ranking can't be read");
    if (const Ref<LeaderboardRequestManager> boards = doors::RootView::Leaderboards())
        boards->ResponseOnAllianceLeaderboardData(parts[0], total, parts[2]);
}

// Lines about an alliance may come before the base server says that it is the player's alliance. They are kept until
// then.
void AllianceController::ResponseOnMessage(const Reply& reply) {
    const auto& [allianceId, lines, all] = reply;
    constexpr size_t MAX_CACHED_MESSAGES = 50;
    if (allianceId == mAllianceId) return DispatchText(lines);
    mCachedMessages.emplace_back(allianceId, lines);
    if (mCachedMessages.size() > MAX_CACHED_MESSAGES) mCachedMessages.erase(mCachedMessages.begin());
}

void AllianceController::ProcessCachedMessages() {
    for (const auto& [alliance, lines] : std::exchange(mCachedMessages, {}))
        if (alliance == mAllianceId) DispatchText(lines);
}

void AllianceController::ResponseOnFullDataSent() {
    mFullData = true;
    for (const Ref<ObjectController>& object : std::exchange(mFormer, {}))
        if (!object->IsDisposed()) object->Dispose();
    // Leaders count as inactive earlier than other members. The server may have sent the members before their ranks, so
    // this is calculated again.
    for (const auto& member : FindAllObjectsOf<AllianceMemberController>()) member->UpdateInactiveProcess();
    Refresh();
    RequestSummary(mAllianceId);  // the answer has the alliance's position in the ranking
    OnAllianceUIRefresh.Raise(true, "overview");
}

// ---- Update of each frame ----

void AllianceController::Update() {
    if (mHasChanged && mFullData) Refresh();
    const int64_t minute = OSTime::GetUTCTime() / 60;
    if (std::exchange(mMinute, minute) == minute) return;
    for (const auto& member : FindAllObjectsOf<AllianceMemberController>()) member->UpdateTimes();
}

// If a member leaves, this also removes the member's requests for help.
void AllianceController::RemoveInstance(Text id) {
    const auto* member = FindObj<AllianceMemberController>(id);
    const std::string left = member ? member->PlayerId() : std::string();
    GameController::RemoveInstance(id);
    if (left.empty()) return;
    for (const auto& activity : FindAllObjectsOf<AlliancePlayerActivityController>())
        if (activity->Owner() == left) GameController::RemoveInstance(activity->Id());
}

void AllianceController::Refresh() {
    mHasChanged = false;
    Context& node = *CurrentContext();
    if (const AllianceMemberController* player = mRoster.FindUserMember())
        node.SetItem("player", ">/" + player->FullContextStr());
    mRoster.Refresh();
    int helps = 0, relations = 0, friends = 0;
    // only requests of current members count
    for (const auto& activity : FindAllObjectsOf<AlliancePlayerActivityController>()) {
        const AllianceMemberController* owner = mRoster.FindMember(activity->Owner());
        activity->Node().SetPlainText("playerName", owner ? owner->Node().GetValueOrElse("name", "") : "");
        helps += owner && activity->DataLoaded() && activity->IsHelpable();
    }
    for (const auto& relation : FindAllObjectsOf<AllianceRelationsController>())
        ++(relation->Stance() == static_cast<int>(AllianceStance::FRIENDLY) ? friends : relations);
    Context::Root().SetItem(HELP_BREADCRUMB_PATH, helps);
    const bool answersRequests = mRoster.UserHasPermission(AllianceRankController::INVITE);
    const auto isListed = [](const auto& request) { return !request->Node().GetValueOrElse("targetName", "").empty(); };
    const auto requests = std::ranges::count_if(FindAllObjectsOf<AllianceRequestController>(), isListed);
    node.SetItem("requests", answersRequests ? static_cast<int>(requests) : 0);
    node.SetItem("relations", relations);
    node.SetItem("friends", friends);
    mNews->ShowVoteNotice();
    mHasChanged = false;
    OnRefreshed.Raise();
}

// ---- Other alliances ----

AllianceRelationsController* AllianceController::FindAllianceRelation(Text allianceId) const {
    return FindObj<AllianceRelationsController>(
        [&](const AllianceRelationsController& relation) { return relation.Target() == allianceId; });
}

void AllianceController::RemoveFromInvited(Text playerId) {
    if (const auto found = mInvitedPlayers.find(playerId); found != mInvitedPlayers.end()) mInvitedPlayers.erase(found);
}

bool AllianceController::HasUserRequestedInvite(Text allianceId) const {
    return mRequestedAlliances.contains(allianceId)
        || FindInBase<BaseAllianceInviteRequestController>(
            [&](const auto& request) { return request.AllianceId() == allianceId && !request.HasExpired(); });
}

void AllianceController::SendToManager(ManagerRequest request, Text about) {
    if (const Ref<PelorixGatewayConnection> comms = doors::RootView::PelorixComms())
        comms->SendAllianceManagerCommand(request(Config::Inst().USER_ID, about));
}

void AllianceController::RequestSummary(Text allianceId) const {
    SendToManager(&AllianceMessage::AllianceClient2ManagerGetBasic, allianceId);
}

void AllianceController::RequestDetails(Text allianceId) const {
    SendToManager(&AllianceMessage::AllianceClient2ManagerGetFull, allianceId);
}

// ---- Orders ----

bool AllianceController::IsOrdered(Text object, Text property) const {
    return std::ranges::any_of(
        mOrders, [&](const OpenOrder& open) { return open.Object == object && open.Property == property; });
}

bool AllianceController::Order(Text command, Text object, Text property, Text written) {
    const bool hasGone = property != AllianceRelationsController::STANCE && !FindObj(object);
    const OpenOrder order{
        std::string(object), std::string(property), DraftId(property), std::string(written), New<PendingOrder>()};
    if (hasGone || IsOrdered(object, property)) return order.ReturnWritten(), false;
    mOrders.push_back(order);
    const auto onEnd = Call::Make<&AllianceController::ResponseOnOrderEnded>(this);
    // When a member has answered a player's request to join, some servers don't remove the request. So the
    // acknowledgement counts as the server's answer to this order.
    const bool isRequest = FindObj<AllianceRequestController>(object);
    if (!(isRequest ? order.Waiting->BeginWithAck(object, onEnd) : order.Waiting->Begin(object, onEnd))) return false;
    if (const ObjectController* changed = FindObj(object)) changed->Node().SetItem("waits", 1);
    doors::RootView::BaseComms()->SendAllianceCommand(command);
    order.Waiting->NoteSent();
    NoteChange();  // updates pages that show whether an order is waiting
    return true;
}

void AllianceController::ResponseOnChange(Text object, Text property) {
    // The orders end after the loop, as event handlers may send new orders.
    std::vector<Ref<PendingOrder>> answered;
    for (OpenOrder& order : mOrders) {
        if (order.Object != object || (!property.empty() && order.Property != property)) continue;
        if (property == "notices") mLastNotices = order.Written;
        if (!property.empty()) order.Written.clear();
        order.IsAnswered = true;
        answered.push_back(order.Waiting);
    }
    for (const auto& waiting : answered) waiting->End();
}

void AllianceController::OpenOrder::ReturnWritten() const {
    if (!Written.empty()) Drafts::Of(DraftId) = Written;
}

// Says that another member has changed the notices. This is a popup, as the player may have left the page.
static void ShowNoticesChanged() {
    constexpr std::string_view TAG = "ALLI_NOTICE_FAIL";
    doors::Popups::ShowOutcome({.Tag = std::string(TAG),
        .Title = "[/s.dialog_atkv_title]",
        .Message = "[/s.alliance_notices_changed]",
        .IsError = true});
}

// Puts the player's text back into the draft. The client may have emptied the draft too early, because another member's
// change looked like the answer to the player's own change.
void AllianceController::ResponseOnNoticesRefused() {
    std::string& draft = Drafts::Of(DraftId("notices"));
    if (draft.empty()) draft = mLastNotices;
    for (const OpenOrder& order : std::vector(mOrders))
        if (order.Property == "notices") order.Waiting->End();
    ShowNoticesChanged();
}

// The server refuses an order if the player's rank has changed meanwhile, or if another member's order came first.
void AllianceController::ResponseOnDenied(Text target, Text reason) {
    const BaseAllianceController* own = alliance_joining::Membership();
    if (reason == "adipf" || (own && own->Id() == target)) ResponseOnRefused();
}

void AllianceController::ResponseOnRefused() {
    // All invited players are removed, as the refusal doesn't say which one it is about. It does no harm to invite a
    // player twice.
    mInvitedPlayers.clear();
    EndOrders();
}

void AllianceController::EndOrders() {
    for (OpenOrder& order : mOrders) order.IsAnswered = true;
    for (const OpenOrder& order : std::vector(mOrders)) order.Waiting->End();
}

void AllianceController::ResponseOnOrderEnded() {
    std::vector<std::string> changed, taken;
    std::erase_if(mOrders, [&](const OpenOrder& order) {
        if (order.Waiting->IsWaiting()) return false;
        changed.push_back(order.Object);
        if (!order.IsAnswered) taken.push_back(order.Object);
        order.ReturnWritten();
        return true;
    });
    NoteChange();
    for (const std::string& id : changed)
        if (const ObjectController* object = FindObj(id); object && object->CurrentContext())
            object->Node().SetItem("waits", std::ranges::count(mOrders, id, &OpenOrder::Object) > 0 ? 1 : 0);
    for (const std::string& id : taken)
        if (FindObj<AllianceRequestController>(id)) RemoveInstance(id);
}

void AllianceController::ResponseOnObjectRemoved(ObjectController& object) {
    ResponseOnChange(object.Id());
    NoteChange();
}

// ---- Help ----

void AllianceController::HelpActivity(Text id) {
    const Ref<AlliancePlayerActivityController> activity = FindObj<AlliancePlayerActivityController>(id);
    if (!activity || !activity->IsHelpable()) return;
    doors::RootView::BaseComms()->SendAllianceCommand(
        AllianceMessage::AllianceClient2BaseHelp(activity->Owner(), activity->Id()));
    activity->Dispose();
}

void AllianceController::HelpAllActivities() {
    doors::RootView::BaseComms()->SendAllianceCommand(AllianceMessage::AllianceClient2BaseHelp("0", "0"));
    for (const auto& activity : FindAllObjectsOf<AlliancePlayerActivityController>())
        if (activity->IsHelpable()) activity->Dispose();
}

void AllianceController::Dispose() {
    for (const OpenOrder& order : std::exchange(mOrders, {})) {
        order.ReturnWritten();
        order.Waiting->Dispose();
    }
    SafeDispose(mSearch);
    SafeDispose(mNews);
    GameController::Dispose();
}

}  // namespace qd
