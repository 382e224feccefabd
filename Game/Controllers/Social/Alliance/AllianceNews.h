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
    void Clear();  // called when the player has another alliance
    void DispatchEvent(Tokens event) const;
    void AddEvent(Tokens line);
    void SetInitialFeedEventsReceived();
    void RequestFullFeed();  // asks for older events, unless some have come
    void TellOfVote();       // if the leader is away and the player hasn't voted
    void TellOfHelp(std::string_view memberId, std::string_view work, std::string_view object) const;
    void TellOfFullHelp() const;
    FeedManager& Feed() { return *mFeed; }
private:
    struct Story;
    static const Story STORIES[];
    void Tell(const Story& story, Tokens kept, Tokens event, bool isNew) const;
    void TellOfStance(Tokens kept, Tokens event, int64_t newAt);  // `newAt` is 0 if the player has read of it
    void TellOfRequest(std::string_view id) const;
    void TellOfRank(std::string_view code, std::string_view rankId) const;
    void ResponseOnInvitation(BaseAllianceInviteController& invite);
    void TellOfInvitations();
    // writes how many invitations nobody has looked at, to "instances.alliance.invitations"
    void CountInvitations();
    void AddToFeed(std::string_view type, std::string_view message, std::string_view time,
        const AllianceMemberController* person = nullptr) const;
    AllianceController& mAlliance;
    // `mInvitationNotice` is about invitations that nobody has looked at
    NoticeSlot mVoteNotice, mInvitationNotice;
    int mToldInvitations = 0;  // how many invitations that notice tells of
    const Ref<FeedManager> mFeed = New<FeedManager>(FeedManager::Whose::OTHERS);
    std::set<std::string> mKnownEvents;             // whole lines, as the service may send one twice
    std::map<std::string, int64_t> mLatestStances;  // when each other alliance, by its tag, last changed its stance
    int64_t mEarliestReceivedEvent = std::numeric_limits<int64_t>::max();
    int64_t mOlderThan = 0;  // `RequestFullFeed` has asked for events before this time
    double mAskedAt = 0;     // seconds
    bool mInitialFeedEventsReceived = false, mWantsFullFeed = false, mHasToldOfVote = false;
};

}  // namespace qd
