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

// The player's alliance at "instances.alliance": what it is ("info"), its members, their ranks, requests, relations and
// who wants help. Found by `doors::RootView::Alliance`. What follows from several of them is worked out once a frame in
// which something has changed. Main thread.
class AllianceController : public GameController {
    using Text = std::string_view;
public:
    static constexpr Text INSTANCE_CONTEXT_PATH = "instances.alliance", HELP_BREADCRUMB_PATH = "hud.processesToHelp",
                          NO_ALLIANCE = "0";

    AllianceController();
    void Init();  // called once the data tree is there
    void Update();
    void Dispose() override;
    Text ControllerTypeName() const override { return "AllianceController"; }
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || GameController::Dispatch(line); }
    void AddInstance(const NewInstance& line) override;
    void RemoveInstance(Text id) override;
    void NoteChange() { mHasChanged = true; }

    const std::string& AllianceId() const { return mAllianceId; }  // "0" without one
    bool IsInAlliance() const { return mAllianceId != NO_ALLIANCE; }
    bool FullDataRecieved() const { return mFullData; }  // the server has sent all of the alliance
    AllianceInfoController* FindAllianceInfo() const { return FindFirstObj<AllianceInfoController>(); }
    AllianceRelationsController* FindAllianceRelation(Text allianceId) const;
    AllianceRoster& Roster() { return mRoster; }
    AllianceNews& News() const { return *mNews; }
    AllianceSearchRequestManager& Search() const { return *mSearch; }

    // ---- Help: nobody may help twice, so a request disappears as soon as the player has helped ----

    void HelpActivity(Text id);
    void HelpAllActivities();

    // ---- Orders: the answer to an order is the change itself, which the service tells to all members ----

    // Orders a new value for a `property` of the alliance's object with this id, or of the relation to another alliance
    // with this id. Until the answer comes, "waits" is 1 at that object. False if the same is on order already, or the
    // object has gone. The player is told if no answer comes. `written`, their own text, returns to `Drafts` unless the
    // service accepts it.
    bool Order(Text command, Text object, Text property, Text written = {});
    bool IsOrdered(Text object, Text property) const;        // and the order isn't answered yet
    void ResponseOnChange(Text object, Text property = {});  // without a property the object has gone
    void ResponseOnNoticesRefused();                         // another member has changed the notices meanwhile
    std::string DraftId(Text property) const { return mAllianceId + " " + std::string(property); }

    // ---- Whom the player has invited, and which alliances they have asked, until the server answers ----

    void OnPlayerInvited(Text playerId) { mInvitedPlayers.emplace(playerId); }
    bool HasUserInvitedPlayer(Text playerId) const { return mInvitedPlayers.contains(playerId); }
    void RemoveFromInvited(Text playerId);
    void OnRequestedInvite(Text allianceId) { mRequestedAlliances.emplace(allianceId); }
    bool HasUserRequestedInvite(Text allianceId) const;  // also in an earlier session

    // ---- Questions about any alliance: the events below bring the answers ----

    using Question = std::string (*)(Text playerId, Text about);  // such as `AllianceClient2ManagerCheckName`
    static void AskManager(Question question, Text about);
    void AskAbout(Text allianceId) const;     // the answer raises `OnBasicAllianceInfo`
    void AskAllAbout(Text allianceId) const;  // the answer raises `OnFullAllianceInfo`

    // Whether the player has an alliance now, and the page to show: "overview" or "create".
    Event<bool, Text> OnAllianceUIRefresh;
    Event<> OnRefreshed;  // once a frame in which something of the alliance has changed
    // whether the name or tag is free, and which one was asked about
    Event<bool, Text> OnNameChecked, OnTagChecked;
    Event<Text, const AllianceInfoBasic&> OnBasicAllianceInfo;
    Event<Text, const AllianceInfoFull&> OnFullAllianceInfo;
    Event<Text> OnAllianceDoesNotExist;
private:
    static constexpr Logger log = Log::GetLoggerForClass<AllianceController>();
    using Ids = std::set<std::string, std::less<>>;

    // ---- What the service says ----

    struct Reply {  // "VERB FIRST BEHIND"
        Text First, Behind, All;
    };
    struct ReplyRow {
        Text Verb;
        void (AllianceController::*Call)(const Reply& reply);
    };
    static const ReplyRow REPLIES[];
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

    // ---- Which alliance it is ----

    void ResponseOnNewBaseObject(BaseObjectController& object);
    void ResponseOnBaseObjectRemoved(const ObjectController& object);
    void ForgetRequests() { mRequestedAlliances.clear(); }  // the base still has those that are open
    void ResponseOnObjectRemoved(ObjectController& object);
    void ResponseOnDenied(Text target, Text reason);
    void ResponseOnRefused();
    void EndOrders();  // none of them will be answered
    void ResponseOnOrderEnded();
    void OnAllianceSet(Text allianceId);
    void WriteNobody();
    void Refresh();

    AllianceRoster mRoster{*this};
    Ref<AllianceNews> mNews = New<AllianceNews>(*this);
    Ref<AllianceSearchRequestManager> mSearch = New<AllianceSearchRequestManager>();
    std::string mAllianceId{NO_ALLIANCE};
    std::vector<std::pair<std::string, std::string>> mCachedMessages;  // of an alliance that the base doesn't name yet
    // Objects of the alliance that the player has left for this one. They are removed here, since lines about that
    // alliance aren't read any more.
    std::vector<Ref<ObjectController>> mFormer;
    Ids mInvitedPlayers, mRequestedAlliances;
    struct OpenOrder {
        std::string Object, Property, DraftId, Written;
        Ref<PendingOrder> Waiting;
        bool IsAnswered = false;  // the order was answered or refused
        void ReturnWritten() const;
    };
    std::vector<OpenOrder> mOrders;
    std::string mLastNotices;  // the player's last notices that the service seems to have accepted
    bool mFullData = false, mHasChanged = false;
    int64_t mMinute = 0;  // the minute in which the members' times were last updated
};

}  // namespace qd
