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

// The player's alliance at "instances.alliance": its data ("info"), members, ranks, requests, relations, and who wants
// help. `doors::RootView::Alliance` returns this object. Values that depend on several of these objects are updated at
// most once a frame. Main thread.
class AllianceController : public GameController {
    using Text = std::string_view;
public:
    static constexpr Text INSTANCE_CONTEXT_PATH = "instances.alliance", HELP_BREADCRUMB_PATH = "hud.processesToHelp",
                          NO_ALLIANCE = "0";

    AllianceController();
    void Init();  // called once the data tree exists
    void Update();
    void Dispose() override;
    Text ControllerTypeName() const override { return "AllianceController"; }
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || GameController::Dispatch(line); }
    void AddInstance(const NewInstance& line) override;
    void RemoveInstance(Text id) override;
    void NoteChange() { mHasChanged = true; }

    const std::string& AllianceId() const { return mAllianceId; }  // "0" if the player has no alliance
    bool IsInAlliance() const { return mAllianceId != NO_ALLIANCE; }
    bool FullDataRecieved() const { return mFullData; }  // the server has sent all data of the alliance
    AllianceInfoController* FindAllianceInfo() const { return FindFirstObj<AllianceInfoController>(); }
    AllianceRelationsController* FindAllianceRelation(Text allianceId) const;
    AllianceRoster& Roster() { return mRoster; }
    AllianceNews& News() const { return *mNews; }
    AllianceSearchRequestManager& Search() const { return *mSearch; }

    // ---- Help: nobody may help twice, so a request disappears as soon as the player has helped ----

    void HelpActivity(Text id);
    void HelpAllActivities();

    // ---- Orders: the answer to an order is the change itself, which the service tells to all members ----

    // Orders a new value for a `property`. `object` is the id of an object of the alliance, or of another alliance
    // whose relation is to be changed. Until the server answers, "waits" is 1 in that object's node. Returns false if
    // the same order is waiting already, or if the object no longer exists. If no answer comes, a message tells the
    // player. `written` is a text by the player: it returns to `Drafts` unless the service accepts it.
    bool Order(Text command, Text object, Text property, Text written = {});
    bool IsOrdered(Text object, Text property) const;        // whether such an order is waiting for its answer
    void ResponseOnChange(Text object, Text property = {});  // an empty `property` means that the object was removed
    // called when another member has changed the notices before the player's change arrived
    void ResponseOnNoticesRefused();
    std::string DraftId(Text property) const { return mAllianceId + " " + std::string(property); }

    // ---- Whom the player has invited, and which alliances they have asked, until the server answers ----

    void OnPlayerInvited(Text playerId) { mInvitedPlayers.emplace(playerId); }
    bool HasUserInvitedPlayer(Text playerId) const { return mInvitedPlayers.contains(playerId); }
    void RemoveFromInvited(Text playerId);
    void OnRequestedInvite(Text allianceId) { mRequestedAlliances.emplace(allianceId); }
    bool HasUserRequestedInvite(Text allianceId) const;  // also true for a request from an earlier session

    // ---- Questions about any alliance: the events below bring the answers ----

    // a function that writes a request to the alliance manager, such as `AllianceClient2ManagerCheckName`
    using Question = std::string (*)(Text playerId, Text about);
    static void AskManager(Question question, Text about);
    void AskAbout(Text allianceId) const;     // the answer raises `OnBasicAllianceInfo`
    void AskAllAbout(Text allianceId) const;  // the answer raises `OnFullAllianceInfo`

    // Raised with whether the player has an alliance now, and with the page to show: "overview" or "create".
    Event<bool, Text> OnAllianceUIRefresh;
    Event<> OnRefreshed;  // raised at most once a frame, when something in the alliance has changed
    // Raised with whether the name or tag is free, and with the name or tag itself.
    Event<bool, Text> OnNameChecked, OnTagChecked;
    Event<Text, const AllianceInfoBasic&> OnBasicAllianceInfo;
    Event<Text, const AllianceInfoFull&> OnFullAllianceInfo;
    Event<Text> OnAllianceDoesNotExist;
private:
    static constexpr Logger log = Log::GetLoggerForClass<AllianceController>();
    using Ids = std::set<std::string, std::less<>>;

    // ---- What the service says ----

    struct Reply {  // a message has the form "VERB FIRST BEHIND"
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
    // forgets the player's requests for invitations; the base still knows those that are open
    void ForgetRequests() { mRequestedAlliances.clear(); }
    void ResponseOnObjectRemoved(ObjectController& object);
    void ResponseOnDenied(Text target, Text reason);
    void ResponseOnRefused();
    void EndOrders();  // called when the orders that are waiting will get no answer
    void ResponseOnOrderEnded();
    void OnAllianceSet(Text allianceId);
    void WriteNobody();
    void Refresh();

    AllianceRoster mRoster{*this};
    Ref<AllianceNews> mNews = New<AllianceNews>(*this);
    Ref<AllianceSearchRequestManager> mSearch = New<AllianceSearchRequestManager>();
    std::string mAllianceId{NO_ALLIANCE};
    // lines about an alliance before the base has said that the player belongs to it, with the alliance's id
    std::vector<std::pair<std::string, std::string>> mCachedMessages;
    // Objects of the player's previous alliance. They are removed here, because lines about that alliance are no longer
    // read.
    std::vector<Ref<ObjectController>> mFormer;
    Ids mInvitedPlayers, mRequestedAlliances;
    struct OpenOrder {
        std::string Object, Property, DraftId, Written;
        Ref<PendingOrder> Waiting;
        bool IsAnswered = false;  // the order was answered or refused
        void ReturnWritten() const;
    };
    std::vector<OpenOrder> mOrders;
    // the player's last notices that the service has accepted, as far as the client can tell
    std::string mLastNotices;
    bool mFullData = false, mHasChanged = false;
    int64_t mMinute = 0;  // the minute in which the times of the members were last updated
};

}  // namespace qd
