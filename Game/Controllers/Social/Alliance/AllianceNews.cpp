#include "Game/Controllers/Social/Alliance/AllianceNews.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

using Text = std::string_view;

AllianceNews::AllianceNews(AllianceController& alliance) : mAlliance(alliance) {
    BaseAllianceInviteController::OnNewAllianceInvite.Add<&AllianceNews::ResponseOnInvitation>(this);
    doors::RootView::OnBaseChanged.Add<&AllianceNews::CountInvitations>(this);
    // the server may have sent the invitations before the base was loaded
    doors::RootView::OnFullBaseDataLoaded.Add<&AllianceNews::ShowInvitationNotice>(this);
}

// ---- Words and notices ----

// Returns an empty node for the words of an event. The event's text can use the words as "[0]", for example.
static Context& ResetTextArguments() {
    constexpr Text NODE_PATH = "dialog.allianceController.feedBuilder";
    Context::Root().ClearData(NODE_PATH);
    return *Context::Root().Get(NODE_PATH);
}

static void OpenPage(Text tab, Text wanted) { OpenDialog<AllianceInitData>(tab, wanted); }

// Returns what happens when the player taps a notice: a page of the alliance opens, with `who` selected.
static Ref<Call> To(Text tab, const ObjectController* who = nullptr) {
    if (tab.empty()) return nullptr;
    return Call::Make<&OpenPage>(nullptr, tab, who ? who->Path() : "");
}

static Text At(Tokens words, size_t place) {
    if (place >= words.size()) throw BadLine(fmt::format("the word {} of an alliance's event is missing", place));
    return words[place];
}

static std::optional<float> ToTimeStamp(Text milliseconds) {
    int64_t time = 0;
    if (!FromText(milliseconds, time)) return {};
    return HUDNotificationManager::ToTimeStamp(time);
}

void AllianceNews::AddToFeed(Text type, Text message, Text time, const AllianceMemberController* person) const {
    FeedEntry entry{.FeedType = std::string(type),
        .Message = std::string(message),
        .Person = person ? person->PlayerId() : std::string()};
    if (FromText(time, entry.TimeStamp)) mFeed->AddFeedData(std::move(entry));
}

// ---- Events from the server ----

struct AllianceNews::EventTexts {
    Text Code, Feed;
    // Names for the fourth, fifth and sixth word of the server's line. The event's texts contain these names as
    // placeholders.
    Text Words[3] = {};
    Text ScriptId = {}, Upper = {}, Lower = {}, Tab = {};
    int Priority = 20;
    bool IsShownAfterAbsence = false;  // there is also a notice if the event has happened while the player was away
};

static constexpr Text OTHER = "[/s.notification_alliance_OtherPlayerName_lower]";
const AllianceNews::EventTexts AllianceNews::EVENT_TEXTS[] = {
    {"alf", "[/s.feed_alliance_OtherLeft]", {"name"}, "allimemberleft", "[/s.notification_alliance_MemberLeft_upper]",
        OTHER},
    {"aki", "[/s.feed_alliance_OtherKicked]", {"name"}, "allimemberkick",
        "[/s.notification_alliance_MemberKicked_upper]", OTHER},
    {"aj", "[/s.feed_alliance_OtherJoined]", {"name"}, "allinewmember", "[/s.notification_alliance_NewMember_upper]",
        OTHER, "roster"},
    {"ant", "[/s.feed_alliance_AllianceNameChange]", {"tag", "name"}, "allinamechange",
        "[/s.notification_alliance_NameChange_upper]", "[/s.notification_alliance_NameChange_lower]", "overview", 10,
        true},
    {"ap", "[/s.feed_alliance_Privacy]", {"privacy"}, "alliprivchange",
        "[/s.notification_alliance_PrivacyChange_upper]", "[/s.notification_alliance_PrivacyChange_lower]", "overview",
        10, true},
    {"acp", "[/s.notification_alliance_captain_received]", {"name"}},
    {"avs", "[/s.feed_alliance_InactiveVote]", {"name", "rank"}},
    {"acr", "[/s.feed_alliance_AllianceCreated]", {"name", "allianceTag", "allianceName"}},
    {"ar", "[/s.feed_alliance_Promotion]", {"rank", "name"}, "allirankother",
        "[/s.notification_alliance_OtherPlayerRanked_upper]", OTHER, "roster", 10, true},
};

// Removes notices about the player's own rank. Only the latest is shown, and none after the player has left the
// alliance.
static constexpr Text PROMOTED = "allipro", DEMOTED = "allidmo";
static void EndRankNotices() {
    for (const Text id : {PROMOTED, DEMOTED}) HUDNotificationManager::EndNotices(id);
}

// The feed's entry and the notice for each relation that another alliance can choose.
static constexpr struct {
    Text FeedType, Feed, NoteType, Upper;
} STANCES[] = {
    {"AllianceNeutral", "[/s.feed_allianceneutral]", "AllNeutral", "[/s.notification_allianceneutral_upper]"},
    {"AllianceWar", "[/s.feed_alliancewar]", "AllWar", "[/s.notification_alliancewar_upper]"},
    {"AllianceAlert", "[/s.feed_alliancealert]", "AllAlert", "[/s.notification_alliancealert_upper]"},
    {"AllianceFriendly", "[/s.feed_alliancefriendly]", "AllFriendly", "[/s.notification_alliancefriendly_upper]"}};

void AllianceNews::Clear() {
    mFeed->ClearFeed();
    mKnownEvents.clear();
    mEarliestReceivedEvent = std::numeric_limits<int64_t>::max();
    mOlderThan = 0;
    mInitialFeedEventsReceived = mHasToldOfVote = false;
    mInvitationNotice.Close();
    mVoteNotice.Close();
    EndRankNotices();
    for (const EventTexts& texts : EVENT_TEXTS)
        if (!texts.ScriptId.empty()) HUDNotificationManager::EndNotices(texts.ScriptId);
    for (const auto& stance : STANCES) HUDNotificationManager::EndNotices(stance.NoteType);
    mLatestStances.clear();
}

static void Name(Context& words, Text key, Text word) {
    const bool isOpen = word == "1" || word == "true";
    if (key == "privacy")
        words.SetItem(
            key, Context::Root().Process(isOpen ? "[/s.feed_alliance_Public]" : "[/s.feed_alliance_Private]"));
    else if (key == "rank") words.SetItem(key, Context::Root().Process(word));
    else words.SetPlainText(key, PlayerNameForDisplay(word));
}

static void LogMembershipChange(Text code, Text name) {
    const bool isOwn = name == Context::Root().GetValueOrElse("instances.base.PlayerInfo.name", "");
    if (isOwn && code == "alf") FireBaseEvents::LogAllianceLeave();
    if (isOwn && code == "aj") FireBaseEvents::LogAllianceEnter();
}

void AllianceNews::AddEvent(Tokens line) {
    const auto bar = std::ranges::find(line, "|");
    if (bar == line.end()) throw BadLine("an event of the alliance lacks its second part");
    const auto at = static_cast<size_t>(bar - line.begin());
    const Tokens kept = line.first(at), event = line.subspan(at);  // `event` begins with "|"
    int64_t time = 0;
    if (!FromText(At(kept, 1), time)) throw BadLine("the time of an alliance's event can't be read");
    // The server may send an event twice. If the member has come back meanwhile, a repeated "has left" would remove
    // them again.
    if (!mKnownEvents.insert(JoinTokens(line)).second) return;
    const AllianceMemberController* player = mAlliance.Roster().FindUserMember();
    const bool isNew = player && time > player->LastFeedReadTime();
    mEarliestReceivedEvent = std::min(mEarliestReceivedEvent, time);
    // Events from before `mOlderThan` are old ones that the client has requested. A new event may also be older than
    // the latest one, as the clocks of the servers may differ.
    const bool isHistory = !mInitialFeedEventsReceived || time < mOlderThan;
    const Text code = At(event, 2);
    const auto texts = std::ranges::find(EVENT_TEXTS, code, &EventTexts::Code);
    if (code == "as") ShowStanceNotice(kept, event, isNew ? time : 0);
    else if (texts != std::end(EVENT_TEXTS)) ShowStoredEvent(*texts, kept, event, isNew);
    if (!isHistory) DispatchEvent(event);  // an old event could remove a member who has come back since
}

void AllianceNews::ShowStoredEvent(const EventTexts& texts, Tokens kept, Tokens event, bool isNew) const {
    Context& words = ResetTextArguments();
    for (size_t i = 0; i < std::size(texts.Words); ++i)
        if (!texts.Words[i].empty()) Name(words, texts.Words[i], At(kept, 3 + i));
    const bool isRank = texts.Code == "ar";
    if (isRank)
        words.SetItem("promotion",
            words.Process(At(event, 4) == "0" ? "[/s.feed_alliance_Demoted]" : "[/s.feed_alliance_Promoted]"));
    const auto* member = mAlliance.FindObj<AllianceMemberController>(event[1]);
    const bool isRevoked = texts.Code == "acp" && At(event, 3) == "0";
    if (At(kept, 2) != "0")
        AddToFeed(texts.Code, words.Process(isRevoked ? "[/s.notification_alliance_captain_revoked]" : texts.Feed),
            kept[1], member);
    LogMembershipChange(texts.Code, kept.size() > 3 ? kept[3] : "");
    if (!isNew || texts.Upper.empty()) return;
    NoticeInit notice{.NoteType = "Alliance",
        .ScriptId = std::string(texts.ScriptId),
        .Message = words.Process(texts.Upper),
        .MessageTarget = words.Process(texts.Lower),
        .Priority = texts.Priority,
        .OnClick = To(texts.Tab, member),
        .TimeStamp = ToTimeStamp(kept[1])};
    const bool isOwn = member && member == mAlliance.Roster().FindUserMember();
    if (member) notice.Person = member->PlayerId();
    if (isOwn && !isRank) return;  // the base has its own notice for the player's joining
    if (isRank) {                  // only the player's own rank and a new leader get a notice
        const auto* rank = mAlliance.FindObj<AllianceRankController>(event[3]);
        if (isOwn && !mInitialFeedEventsReceived) return;
        if (isOwn) return TellOfRank(event[4] == "0" ? "dmo" : "pro", event[3]);
        if (!rank || !rank->IsLeader()) return;
    }
    if (mInitialFeedEventsReceived || texts.IsShownAfterAbsence) HUDNotificationManager::Notify(std::move(notice));
}

void AllianceNews::ShowStanceNotice(Tokens kept, Tokens event, int64_t newAt) {
    size_t number = 0;
    const bool isNamed = kept.size() > 4 && !kept[3].empty() && !kept[4].empty();
    if (!isNamed || !FromText(At(event, 3), number) || number >= std::size(STANCES)) return;
    Context& words = ResetTextArguments();
    words.SetPlainText("allianceTag", kept[3]);
    words.SetPlainText("allianceName", PlayerNameForDisplay(kept[4]));
    const auto& stance = STANCES[number];
    if (kept[2] != "0") AddToFeed(stance.FeedType, words.Process(stance.Feed), kept[1]);
    // Only the latest change gets a notice. The server may send older ones later.
    int64_t& latest = mLatestStances[std::string(kept[3])];
    if (newAt == 0 || newAt < latest) return;
    latest = newAt;
    const std::string whose = "stance " + std::string(kept[3]);
    HUDNotificationManager::EndNotices(whose);
    HUDNotificationManager::Notify({.NoteType = std::string(stance.NoteType),
        .Message = words.Process(stance.Upper),
        .MessageTarget = words.Process("[/s.notification_fullallaincename]"),
        .Priority = 2,
        .OnClick = Call::Make<&OpenPage>(nullptr, "diplomacy", kept[3]),
        .CanDuplicate = true,
        .TimeStamp = ToTimeStamp(kept[1]),
        .FrameworkResponseData = whose});
}

// ---- Current events ----

void AllianceNews::DispatchEvent(Tokens event) const {
    const Text subject = At(event, 1), code = At(event, 2);
    if (code == "alf" || code == "aki" || code == "fh") return mAlliance.RemoveInstance(subject);
    if (code == "not") return mAlliance.ResponseOnNoticesRefused();
    if (code == "ivr") return TellOfRequest(subject);
    if (code == "pro" || code == "dmo") return TellOfRank(code, At(event, 3));
    if (code == "aj")
        if (const auto* member = mAlliance.FindObj<AllianceMemberController>(subject))
            mAlliance.RemoveFromInvited(member->PlayerId());
}

void AllianceNews::TellOfRequest(Text id) const {
    auto* request = mAlliance.FindObj<AllianceRequestController>(id);
    if (!request) return;
    const std::string target = request->Node().GetValueOrElse("target", "");
    mAlliance.RemoveFromInvited(target);
    if (!mAlliance.Roster().UserHasPermission(AllianceRankController::INVITE)) return;
    const bool isOwnWish = request->Node().GetValueOrElse("source", "") == target;
    const Ref<HUDNotificationItem> notice = HUDNotificationManager::Notify({.NoteType = "Alliance",
        .ScriptId = isOwnWish ? "allireq" : "alliref",
        .Message = Context::Root().Process(isOwnWish ? "[/s.notification_alliance_PlayerInviteRequest_upper]"
                                                     : "[/s.notification_alliance_PlayerReferal_upper]"),
        .MessageTarget = request->Node().GetValueOrElse("name", ""),
        .Priority = 10,
        .OnClick = To("requests", request),
        .Person = target});
    // the notice ends when the request is answered
    if (notice) request->OnDisposing.Add<&HUDNotificationItem::End>(notice.Get());
}

void AllianceNews::TellOfRank(Text code, Text rankId) const {
    const auto* rank = mAlliance.FindObj<AllianceRankController>(rankId);
    if (!rank) return;
    Context& words = ResetTextArguments();
    words.SetItem(
        "promotion", words.Process(code == "pro" ? "[/s.feed_alliance_Promoted]" : "[/s.feed_alliance_Demoted]"));
    words.SetItem("rank", Context::Root().Process(rank->Node().GetValueOrElse("name", "")));
    EndRankNotices();
    HUDNotificationManager::Notify({.NoteType = "Alliance",
        .ScriptId = std::string(code == "pro" ? PROMOTED : DEMOTED),
        .Message = words.Process("[/s.notification_alliance_PlayerPromoted_upper]"),
        .MessageTarget = words.Process("[/s.notification_alliance_PlayerRankChange_lower]"),
        .Priority = 3,
        .OnClick = To("roster", mAlliance.Roster().FindUserMember()),
        .AlwaysShows = true});
}

void AllianceNews::ShowVoteNotice() {
    const AllianceMemberController* leader = mAlliance.Roster().FindLeader();
    const AllianceMemberController* player = mAlliance.Roster().FindUserMember();
    const bool isOpen = leader && player && leader != player && !leader->IsActiveMember()
        && player->Vote() == AllianceMemberController::NONE;
    if (!isOpen) mVoteNotice.Close();
    if (leader && leader->IsActiveMember()) mHasToldOfVote = false;  // the leader has come back
    if (!isOpen || std::exchange(mHasToldOfVote, true)) return;
    mVoteNotice.Show({.NoteType = "Alliance",
        .ScriptId = "allivote",
        .Message = Context::Root().Process("[/s.notification_alliance_InactiveLeaderVote_upper]"),
        .MessageTarget = Context::Root().Process("[/s.notification_alliance_InactiveLeaderVote_lower]"),
        .Priority = 3,
        .OnClick = To("roster", leader),
        .AutoDismiss = false,
        .AlwaysShows = true});
}

// ---- Invitations from other alliances ----

void AllianceNews::ResponseOnInvitation(BaseAllianceInviteController&) { ShowInvitationNotice(); }

static int NewInvitations() {
    int count = 0;
    for (const auto& invite : AllInBase<BaseAllianceInviteController>()) count += !invite->Viewed();
    return count;
}

void AllianceNews::CountInvitations() {
    const int count = NewInvitations();
    if (Context* place = mAlliance.CurrentContext())  // members of an alliance don't see invitations
        place->SetItem("invitations", mAlliance.IsInAlliance() ? 0 : count);
    // The player has read some invitations, or alliances have cancelled them. The notice then needs the new number.
    if (mInvitationNotice.Item() && count < mToldInvitations) ShowInvitationNotice();
}

void AllianceNews::ShowInvitationNotice() {
    mInvitationNotice.Close();  // its text has the old number
    const int count = NewInvitations();
    if (count == 0 || mAlliance.IsInAlliance()) return;
    mToldInvitations = count;
    Context& words = ResetTextArguments();
    words.SetItem("count", count);
    mInvitationNotice.Show({.NoteType = "Alliance",
        .ScriptId = "inviteCount",
        .Message = words.Process("[/s.notification_alliance_InviteCount_upper]"),
        .MessageTarget = words.Process("[/s.notification_alliance_InviteCount_lower]"),
        .Priority = 3,
        .OnClick = To("invitations"),
        .AutoDismiss = false,
        .AlwaysShows = true});
}

// ---- Help for the player ----

// Returns the name of what needs help: what a building makes, or the building itself if it makes nothing. `object` is
// the id of a building or a definition, or the name of a fleet.
static std::string ProductOrBuildingName(Text object, Text work) {
    const Context& root = Context::Root();
    if (const Context* building = root.Exists("instances.base." + std::string(object)))
        return building->Process(building->Exists("product.type") ? "[product.type.name]" : "[type.name]");
    const Context* type = root.Exists("objects." + std::string(object));
    if (type) return type->Process("[name]");
    return work == "repairfleet" ? PlayerNameForDisplay(object) : "";
}

void AllianceNews::ShowHelpNotice(Text memberId, Text work, Text object) const {
    const AllianceMemberController* member = mAlliance.Roster().FindMember(memberId);
    Context& words = ResetTextArguments();
    const std::string name = member ? PlayerNameForDisplay(member->Node().GetValueOrElse("name", "")) : "";
    words.SetPlainText("name", name);
    HUDNotificationManager::Notify({.NoteType = "AllianceHelp",
        .ScriptId = "allihelp",
        .Message = words.Process(
            name.empty() ? "[/s.notification_alliance_HelpRec_somebody]" : "[/s.notification_alliance_HelpRec_upper]"),
        .MessageTarget = work == "craft" ? words.Process("[/s.crafting_title]") : ProductOrBuildingName(object, work),
        .Person = member ? member->PlayerId() : ""});
}

void AllianceNews::TellOfFullHelp() const {
    HUDNotificationManager::Notify({.NoteType = "AllianceHelpComplete",
        .ScriptId = "allihelp",
        .Message = Context::Root().Process("[/s.notification_alliance_FullHelp_upper]"),
        .MessageTarget = Context::Root().Process("[/s.notification_alliance_FullHelp_lower]"),
        .OnClick = To("help")});
}

// ---- Older events ----

void AllianceNews::SetInitialFeedEventsReceived() {
    mInitialFeedEventsReceived = true;
    if (std::exchange(mWantsFullFeed, false)) RequestFullFeed();
}

// Requests all events that are older than those that the client has. At the beginning of a session, the server sends
// the latest events by itself, so this function waits for them first.
void AllianceNews::RequestFullFeed() {
    mWantsFullFeed = !mInitialFeedEventsReceived;
    const bool isAsked = mOlderThan && TimeManager::GetTimeSeconds() - mAskedAt < PendingOrder::TIMEOUT;
    if (mWantsFullFeed || isAsked || mEarliestReceivedEvent < mOlderThan) return;
    mAskedAt = TimeManager::GetTimeSeconds();
    // if there is no event yet, `mOlderThan` becomes the current time
    mOlderThan = std::min(mEarliestReceivedEvent, OSTime::GetUTCTimeMilli());
    doors::RootView::BaseComms()->SendAllianceCommand(
        AllianceMessage::AllianceClient2BaseRequestFeed(mEarliestReceivedEvent));
}

}  // namespace qd
