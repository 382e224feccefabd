#pragma once
#include "Game/Controllers/FeedManager.h"
#include "Game/Controllers/NoticeSlot.h"
#include "Lib/Engine/Comms/LineTable.h"
#include <set>

namespace qd {

class AllianceController;
class AllianceMemberController;
class BaseAllianceInviteController;

// What happens in the alliance: entries of its feed, notices for the player, and changes of its objects. The server
// keeps most events and tells them again to whoever comes later; their lines have two parts:
// "vp,MILLISECONDS,IS_IN_FEED,WORDS...,|,SUBJECT,CODE,...".
class AllianceNews : public Disposable {
public:
    explicit AllianceNews(AllianceController& alliance);
    void Clear();  // the alliance is another one now
    void DispatchEvent(Tokens event) const;
    void AddEvent(Tokens line);
    void SetInitialFeedEventsReceived();
    void RequestFullFeed();  // asks for older events, unless some have come
    void TellOfVote();       // when the leader is away and the player hasn't voted
    void TellOfHelp(std::string_view memberId, std::string_view work, std::string_view object) const;
    void TellOfFullHelp() const;
    FeedManager& Feed() { return *mFeed; }
private:
    struct Story;
    static const Story STORIES[];
    void Tell(const Story& story, Tokens kept, Tokens event, bool isNew) const;
    void TellOfStance(Tokens kept, Tokens event, int64_t newAt);  // 0: the player has read it
    void TellOfRequest(std::string_view id) const;
    void TellOfRank(std::string_view code, std::string_view rankId) const;
    void ResponseOnInvitation(BaseAllianceInviteController& invite);
    void TellOfInvitations();
    void CountInvitations();  // that nobody has looked at: "instances.alliance.invitations"
    void AddToFeed(std::string_view type, std::string_view message, std::string_view time,
        const AllianceMemberController* person = nullptr) const;
    AllianceController& mAlliance;
    NoticeSlot mVoteNotice, mInvitationNotice;  // the latter of those that nobody has looked at
    int mToldInvitations = 0;                   // the number that the latter shows
    const Ref<FeedManager> mFeed = New<FeedManager>(FeedManager::Whose::OTHERS);
    std::set<std::string> mKnownEvents;             // whole lines: a service may tell one twice
    std::map<std::string, int64_t> mLatestStances;  // when other alliances, by their tags, last changed their minds
    int64_t mEarliestReceivedEvent = std::numeric_limits<int64_t>::max();
    int64_t mOlderThan = 0;  // `RequestFullFeed` has asked for events before this time
    double mAskedAt = 0;     // seconds
    bool mInitialFeedEventsReceived = false, mWantsFullFeed = false, mHasToldOfVote = false;
};

}  // namespace qd
