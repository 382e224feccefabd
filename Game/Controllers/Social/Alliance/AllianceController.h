#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/Queries/AllianceRecords.h"
#include "Game/Controllers/Social/Alliance/AllianceNews.h"
#include "Game/Controllers/Social/Alliance/AllianceRoster.h"
#include "Game/Controllers/Social/Alliance/AllianceSearch.h"
#include <set>

namespace qd {

class BaseObjectController;

// The player's alliance, with its members, ranks, requests and relations, and the members who want help. In the data
// tree, all of this is below "instances.alliance", where "info" has the alliance's own data. Values that depend on
// several objects are updated once a frame at most. `doors::RootView::Alliance` returns this object. Main thread.
class AllianceController : public GameController {
    using Text = std::string_view;
public:
    static constexpr Text INSTANCE_CONTEXT_PATH = "instances.alliance", HELP_BREADCRUMB_PATH = "hud.processesToHelp",
                          NO_ALLIANCE = "0";

    AllianceController();
    void Init();  // call it when the data tree is ready
    void Update();
    void Dispose() override;
    Text ControllerTypeName() const override { return "AllianceController"; }
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || GameController::Dispatch(line); }
    void AddInstance(const NewObject& line) override;
    void RemoveInstance(Text id) override;
    void NoteChange() { mHasChanged = true; }

    const std::string& AllianceId() const { return mAllianceId; }  // "0": the player has no alliance
    bool IsInAlliance() const { return mAllianceId != NO_ALLIANCE; }
    bool FullDataRecieved() const { return mFullData; }
    AllianceInfoController* FindAllianceInfo() const { return FindFirstObj<AllianceInfoController>(); }
    AllianceRelationsController* FindAllianceRelation(Text allianceId) const;
    AllianceRoster& Roster() { return mRoster; }
    AllianceNews& News() const { return *mNews; }
    AllianceSearchRequestManager& Search() const { return *mSearch; }

    // ---- Help; a request disappears once the player has helped, as a player can help only once ----

    void HelpActivity(Text id);
    void HelpAllActivities();

    // ---- Orders; the answer is the change itself, which the server sends to all members ----

    // Sends an order to change `property` of an object of the alliance. For a relation, `object` is the id of the other
    // alliance. Until the server answers, "waits" is 1 in the object's data. Returns false if the same order still
    // waits, or if the object was removed. `written` is a text by the player. It is put back into `Drafts` if the
    // server refuses it.
    bool Order(Text command, Text object, Text property, Text written = {});
    bool IsOrdered(Text object, Text property) const;
    void ResponseOnChange(Text object, Text property = {});  // an empty `property` means that the object was removed
    // Call this if the server has refused the player's new text for the alliance's notices, because another member has
    // changed the notices in the meantime.
    void ResponseOnNoticesRefused();
    std::string DraftId(Text property) const { return mAllianceId + " " + std::string(property); }

    // ---- The player's invitations and requests that have no answer yet ----

    void OnPlayerInvited(Text playerId) { mInvitedPlayers.emplace(playerId); }
    bool HasUserInvitedPlayer(Text playerId) const { return mInvitedPlayers.contains(playerId); }
    void RemoveFromInvited(Text playerId);
    void OnRequestedInvite(Text allianceId) { mRequestedAlliances.emplace(allianceId); }
    bool HasUserRequestedInvite(Text allianceId) const;  // also true for a request in an earlier session

    // ---- Questions about any alliance; the events below are raised with the answers ----

    // A function that writes the text of a request, such as `AllianceClient2ManagerCheckName`.
    using ManagerRequest = std::string (*)(Text playerId, Text about);
    static void SendToManager(ManagerRequest request, Text about);
    void RequestSummary(Text allianceId) const;  // `OnBasicAllianceInfo` is raised with the answer
    void RequestDetails(Text allianceId) const;  // `OnFullAllianceInfo` is raised with the answer

    // Whether the player has an alliance now, and the page to show: "overview" or "create".
    Event<bool, Text> OnAllianceUIRefresh;
    Event<> OnRefreshed;  // something in the alliance has changed; raised once a frame at most
    // Whether the name or tag is free, and the name or tag itself.
    Event<bool, Text> OnNameChecked, OnTagChecked;
    Event<Text, const AllianceInfoBasic&> OnBasicAllianceInfo;
    Event<Text, const AllianceInfoFull&> OnFullAllianceInfo;
    Event<Text> OnAllianceDoesNotExist;
private:
    static constexpr Logger log = Log::GetLoggerForClass<AllianceController>();
    using Ids = std::set<std::string, std::less<>>;

    // ---- Lines from the server ----

    // An answer from the server, without the command at its beginning. `First` is its first word, `Behind` is the rest,
    // and `All` is the whole text.
    struct Reply {
        Text First, Behind, All;
    };
    struct ReplyHandler {
        Text Verb;
        void (AllianceController::*Call)(const Reply& reply);
    };
    static const ReplyHandler REPLIES[];
    void DispatchAlliance(Text reply);
    void ResponseOnMessage(const Reply& reply);
    void ResponseOnNameChecked(const Reply& reply) { OnNameChecked.Raise(reply.First != "0", reply.Behind); }
    void ResponseOnTagChecked(const Reply& reply) { OnTagChecked.Raise(reply.First != "0", reply.Behind); }
    void ResponseOnNoAlliance(const Reply& reply);
    void ShowRelation(Text allianceId, const AllianceInfoBasic& info) const;
    void ResponseOnBasicInfo(const Reply& reply);
    void ResponseOnFullInfo(const Reply& reply);
    void ResponseOnRanking(const Reply& reply);
    void ResponseOnSearch(const Reply& reply) { mSearch->ResponseOnSearchData(reply.All); }
    void ProcessCachedMessages();
    void ResponseOnFullDataSent();
    void ResponseOnEvent(Tokens line) { mNews->DispatchEvent(line); }
    void ResponseOnPersistentEvent(Tokens line) { mNews->AddEvent(line); }
    void ResponseOnInitialEventsSent() { mNews->SetInitialFeedEventsReceived(); }
    static const LineTable<AllianceController> LINES;

    // ---- Changes of the player's alliance ----

    void ResponseOnNewBaseObject(BaseObjectController& object);
    void ResponseOnBaseObjectRemoved(const ObjectController& object);
    // Forgets which alliances the player has asked for an invitation. If a request is still open, the base has an
    // object for it, which `HasUserRequestedInvite` finds.
    void ForgetRequests() { mRequestedAlliances.clear(); }
    void ResponseOnObjectRemoved(ObjectController& object);
    void ResponseOnDenied(Text target, Text reason);
    void ResponseOnRefused();
    void EndOrders();  // call it when the waiting orders won't get an answer
    void ResponseOnOrderEnded();
    void OnAllianceSet(Text allianceId);
    void WriteNoAlliance();
    void Refresh();

    AllianceRoster mRoster{*this};
    Ref<AllianceNews> mNews = New<AllianceNews>(*this);
    Ref<AllianceSearchRequestManager> mSearch = New<AllianceSearchRequestManager>();
    std::string mAllianceId{NO_ALLIANCE};
    // Lines about an alliance, each with the alliance's id. They wait here until the base server says that the player
    // is a member of this alliance.
    std::vector<std::pair<std::string, std::string>> mCachedMessages;
    // The objects of the player's last alliance. They are disposed when the server has sent the whole new alliance.
    std::vector<Ref<ObjectController>> mFormer;
    Ids mInvitedPlayers, mRequestedAlliances;
    struct OpenOrder {
        std::string Object, Property, DraftId, Written;
        Ref<PendingOrder> Waiting;
        bool IsAnswered = false;
        void ReturnWritten() const;
    };
    std::vector<OpenOrder> mOrders;
    // The last text for the alliance's notices that the player has sent. It is kept in case the server still refuses
    // it.
    std::string mLastNotices;
    bool mFullData = false, mHasChanged = false;
    int64_t mMinute = 0;  // when the members' times were last updated, in minutes since 1970
};

}  // namespace qd
