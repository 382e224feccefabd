#pragma once
#include "LocalServer/Social/SocialService.h"
#include "LocalServer/World/Records.h"
#include "LocalServer/World/ServerCore.h"
#include "Platform/Base/JsonForward.h"
#include <map>

namespace qd::server {

struct Profile;
struct ComputerPlayer;

// The alliances of human and computer players: members, ranks, texts, relations, votes, requests to join, and help with
// each other's work. Members who are online are told each change at once.
class Alliances : public SocialService {
public:
    enum Rank { LEADER, OFFICER, MEMBER };
    enum Permission {
        CHANGE_RANK = 1,
        INVITE = 2,
        KICK = 4,
        IGNORE_REQUEST = 8,
        CHANGE_NOTICES = 16,
        CHANGE_STANCE = 32
    };

    explicit Alliances(Community& community) : SocialService(community, {"alli"}) {}
    void Load(const Json& people);  // adds the computer players' alliances that the saved world doesn't contain yet
    void HandleLine(Player& player, const Words& words, std::string_view line) override;
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void OnConnected(Player& player) override;
    void OnDisconnected(Player& player) override;
    void Rename(Player& player) override;
    int64_t RunDueWork(int64_t now) override;

    AllianceRecord* Find(int id);
    int AllianceOf(int person) const;  // 0: the person has no alliance
    // Whether both persons are in the same alliance, or the alliance of `person` regards the other one's alliance as
    // friendly.
    bool IsOnSideOf(int person, int other) const;
    std::vector<int> MembersOf(int alliance) const;
    bool HasRoom(int alliance) const { return std::ssize(MembersOf(alliance)) < mRules.Members; }
    Rank RankOf(const AllianceRecord& alliance, int person) const;
    bool IsLedByCaptain(int alliance);
    int MedalsOf(int alliance) const;
    // A player who has fought for the alliance in a war can't leave it before the war ends.
    bool IsLocked(const Player& player) const;
    void Invite(Player& player, int alliance);
    void InviteCaptain(int who, int alliance);  // the computer player answers after about a minute
    void EndRequestsAndInvitations(int alliance, Player& player);
    // `how` is "j" if the player joins an existing alliance, "cr" if the player has founded it.
    void Join(Player& player, AllianceRecord& alliance, std::string_view how = "j");
    // "alf": the player leaves; "aki": another member has removed the player
    void Leave(Player& player, std::string_view how);
    void MoveCaptain(int who, int to, const char* how = "alf");
    void TellMembers(const AllianceRecord& alliance, const std::string& lines, int except = 0);
    void SetRank(AllianceRecord& alliance, int who, Rank rank);
    void AskForHelp(Player& player, const ComputerPlayer& owner, std::string_view work, std::string_view module);

    // ---- Leaderboards: AllianceSearch.cpp ----

    // What players can learn about any alliance, including those that exist only in the search.
    struct Summary {
        int Id = 0;
        std::string Name = {}, Tag = {}, Language = {}, Description = {};
        bool IsPublic = false, IsFar = false;
        int Members = 0, Medals = 0, Place = 0;
    };
    std::vector<Summary> ByMedals() const;
    bool IsFreeName(std::string_view name, int except = 0) const;
    bool IsFreeTag(std::string_view tag, int except = 0) const;
private:
    bool Answer(const Player& player, std::string_view word, const Words& values, std::string_view rest);
    friend struct AllianceOrders;
    friend struct AllianceQuestions;
    struct Rules {
        int Members = 15, LevelToFound = 3, MostWhoCome = 6;
        double ComeEveryHours = 3, AgainAfterDays = 7;
        std::pair<double, double> AnswersAfterHours{1, 3};
        double LeaveAfterMinutes = 60, OfficerDays = 10;
        int OfficerHelps = 40;
        struct Help {
            double Percent = 3, Least = 30, Most = 480;
            int Helpers = 5;
            std::vector<float> FirstAfter, NextAfter;
            std::vector<std::pair<std::string, std::string>> Works;
            int MostAtOnce = 4;
            double EveryMinutes = 14, LastHours = 6;
        } Help;
    };
    struct RankRow {
        std::string Name;
        int Public = 0, Private = 0;
    };
    struct Move {
        int Day = 0, Who = 0, From = 0, To = 0;
        double Hour = 0;
        bool ToPlayer = false;
    };
    struct Vote {
        int Leader = 0, Successor = 0;
        std::vector<int> Stay, Kick;
        // `InactiveHours`: how long an absent member still counts as active. `VoteHours`: how long a vote lasts.
        // `KickHours`: how long the leader can be removed after the vote.
        double InactiveHours = 72, VoteHours = 24, KickHours = 12;
    };

    // ---- How it is told: AllianceLines.cpp ----

    // `FRIENDLY`: the value that marks another alliance as a friend
    static constexpr int MOST_CAPTAINS = 3, FRIENDLY = 3;
    static int CountRelations(const AllianceRecord& alliance, bool areFriends);
    static constexpr int INFO = 1, FIRST_RANK = 2, FIRST_REQUEST = 100'000, FIRST_RELATION = 200'000;
    // Sends everything about the alliance to a client that knows nothing about it yet.
    void TellAll(Player& player, ServerCore::Devices devices = ServerCore::Devices::ALL);
    void TellOnline(int member, bool isOnline, int64_t seen);
    void TellSize(const AllianceRecord& alliance);  // call this after a member has joined or left
    void TellReached(const AllianceRecord& alliance, int member, const Profile& profile);
    void TellMedals(const AllianceRecord& alliance, int64_t now);
    void TellLevels(const Player& player, const AllianceRecord& alliance);
    std::string InfoLines(const AllianceRecord& alliance) const;
    std::string MemberLines(const AllianceRecord& alliance, int member, const Player& viewer) const;
    std::string RequestLines(const JoinRequest& request, const Player& viewer) const;
    std::string RelationLines(const AllianceRecord& alliance, int other) const;
    static std::string WorkLines(const WorkNeedingHelp& work, std::string_view about);
    // The requests for help that the viewer can answer, and the viewer's own requests.
    std::string HelpLines(const Player& viewer) const;
    // Adds the event to the alliance's feed, and sends it to members who are online.
    void AddEvent(AllianceRecord& alliance, const std::string& line);
    void TellPlayersOwn(Player& player, std::string_view code, const AllianceRecord& alliance);

    // ---- Members ----

    bool May(const Player& player, Permission permission);
    AllianceRecord* Own(const Player& player) { return Find(player.Social.Alliance); }
    void RefuseTo(Player& player, std::string_view code, std::string_view value = {});
    void ForgetRequests(int who);  // deletes the requests to join other alliances, once this person has joined one
    void EndRequests(Player& player);
    void EndRequest(Player& player, AllianceRecord& alliance);
    void EndWays(Player& player, std::string_view type, int alliance);
    void AnswerJoinRequests(int64_t now, int64_t& next);
    void AnswerInvitations(int64_t now, int64_t& next);
    void RunDueMoves(int64_t now, int64_t& next);
    void ForgetWorks(int owner, int alliance);  // removes the work of a computer player who has left the alliance
    // Whether a member leads the alliance and has been away so long that the others vote on a new leader.
    bool IsMissed(const AllianceRecord& alliance, int member, const Profile& profile) const;
    bool IsLongAgo(int64_t seen) const;
    void BeginVote(AllianceRecord& alliance, int64_t date);
    void EndVote(AllianceRecord& alliance);
    void UpdateVote(int64_t now, int64_t& next);
    void PromoteHelper(Player& player, int64_t now);
    void TellWhoIsOnline(int64_t now, int64_t& next);
    void TellDailyMedals(int64_t now);
    void TellPlayersProgress();
    void CreateFeed(AllianceRecord& alliance) const;
    void FindLeader(AllianceRecord& alliance, int except = 0);  // chooses a new leader other than `except`

    // ---- Help: HelpRequests.cpp ----

    const char* RequestHelp(Player& player, BaseObject& object, std::string_view work);
    bool Help(Player& helper, int owner, int id);  // returns false if the work already has enough helpers
    bool AddHelper(Player& owner, BaseObject& object, int helper);
    void HelpAll(Player& helper);
    void UpdateHelpRequests(int64_t now, int64_t& next);
    void UpdateCaptainsWorks(Player& player, int64_t now);
    void SendHelper(Player& player, BaseObject& object, int64_t now);
    std::vector<const ComputerPlayer*> CaptainsHere(int alliance, int64_t now) const;
    std::string SubjectOf(const WorkNeedingHelp& work) const;
    int64_t AfterSeconds(const std::vector<float>& span, std::string_view question, int64_t now) const;

    Rules mRules;
    std::vector<RankRow> mRanks;
    std::map<int, int> mTakesFromLevel;  // for each alliance, the lowest bridge level of new members
    std::vector<Move> mMoves;
    Vote mVote;
    // whether each computer player is online, as the alliance's members know it
    std::map<int, bool> mOnline;
    int64_t mLookedAt = 0;  // when `TellWhoIsOnline` ran last
    int mDay = 0;           // the day on which `TellDailyMedals` ran last
    // the level and medals of each player, as the alliance's members know them
    std::map<int, std::pair<int, int>> mSentProgress;
    // The key is a player and a computer player. The value is the computer player's level, as the player knows it.
    std::map<std::pair<int, int>, int> mSentLevels;
    // The requests for help that members have been told about. The key is the request's ID, the value is the alliance.
    std::map<int, int> mOpenHelps;
};

}  // namespace qd::server
