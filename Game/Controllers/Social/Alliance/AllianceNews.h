#pragma once
#include "Game/Controllers/FeedManager.h"
#include "Game/Controllers/NoticeSlot.h"
#include "Lib/Engine/Comms/LineTable.h"
#include <set>

namespace qd {

class AllianceController;
class AllianceMemberController;
class BaseAllianceInviteController;

// What happens in the alliance. This class adds entries to the alliance's feed, shows notices, and changes the
// alliance's objects.
//
// The server keeps most events for players who are away. The line about such an event has two parts, with a "|" between
// them. The first part says when the event happened and whether it belongs in the feed. The second part says what has
// happened.
class AllianceNews : public Disposable {
public:
    explicit AllianceNews(AllianceController& alliance);
    void Clear();
    void DispatchEvent(Tokens event) const;
    void AddEvent(Tokens line);
    void SetInitialFeedEventsReceived();
    void RequestFullFeed();  // requests older events, unless they have already arrived
    void ShowVoteNotice();   // shows a notice if the leader is away and the player hasn't voted
    void ShowHelpNotice(std::string_view memberId, std::string_view work, std::string_view object) const;
    void TellOfFullHelp() const;
    FeedManager& Feed() { return *mFeed; }
private:
    struct EventTexts;
    static const EventTexts EVENT_TEXTS[];
    void ShowStoredEvent(const EventTexts& texts, Tokens kept, Tokens event, bool isNew) const;
    // `newAt` is the event's time; 0: the player has already read about it.
    void ShowStanceNotice(Tokens kept, Tokens event, int64_t newAt);
    void TellOfRequest(std::string_view id) const;
    void TellOfRank(std::string_view code, std::string_view rankId) const;
    void ResponseOnInvitation(BaseAllianceInviteController& invite);
    void ShowInvitationNotice();
    // Writes the number of unread invitations: "instances.alliance.invitations".
    void CountInvitations();
    void AddToFeed(std::string_view type, std::string_view message, std::string_view time,
        const AllianceMemberController* person = nullptr) const;
    AllianceController& mAlliance;
    NoticeSlot mVoteNotice, mInvitationNotice;
    int mToldInvitations = 0;
    const Ref<FeedManager> mFeed = New<FeedManager>(FeedManager::Whose::OTHERS);
    std::set<std::string> mKnownEvents;  // whole lines, as the server may send a line twice
    // The time when another alliance last changed its relation to this one. The key is the other alliance's tag.
    std::map<std::string, int64_t> mLatestStances;
    int64_t mEarliestReceivedEvent = std::numeric_limits<int64_t>::max();
    // The last request was for events before this time; 0: there was no request.
    int64_t mOlderThan = 0;
    double mAskedAt = 0;  // when the last request was sent, in seconds
    bool mInitialFeedEventsReceived = false, mWantsFullFeed = false, mHasToldOfVote = false;
};

}  // namespace qd
