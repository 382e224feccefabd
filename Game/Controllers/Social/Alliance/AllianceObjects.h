// The parts of an alliance, except its members. The server has an object for each part. In the data tree, these objects
// are at "instances.alliance.ID".
#pragma once
#include "Game/Controllers/Countdown.h"

namespace qd {

class AllianceController;

// The base class for all objects of an alliance. Objects that need no class of their own are of this class.
class AllianceObjectController : public ObjectController {
public:
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    // Throws if the session has ended. This only ends the handling of the current line or click.
    AllianceController& Controller() const;
};

// The phase of a vote on a leader who is away. First, all members vote. If most want another leader, officers can
// remove the old one.
enum class KICKING_LEADER_STATUS { NONE, VOTING, KICKING };

// The alliance's name, tag, texts and numbers. In the data tree, "instances.alliance.info" is a link to this object.
class AllianceInfoController : public AllianceObjectController {
    using Text = std::string_view;
public:
    static constexpr Text CONTEXT_VOTE_TIME = "voteTimer", CONTEXT_KICK_TIME = "kickTimer";
    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool IsPublic() const { return Node().GetValueOrElse("public", 0) == 1; }
    KICKING_LEADER_STATUS LeaderVoteActive() const { return mVote; }
    static void WriteDefaults(Context& context);
private:
    void ShowLanguage(Text code) const;
    void ResponseOnVote(int began);  // when the vote on the leader has begun, in seconds since 1970; 0: no vote
    void OnCompleteVoteCountdown(int secondsAgo);
    void OnCompleteKickCountdown() { SetVote(KICKING_LEADER_STATUS::NONE); }
    void SetVote(KICKING_LEADER_STATUS status);
    static const PropertyTable<AllianceInfoController> PROPERTIES;
    Countdown mVoteTimer{*this, CONTEXT_VOTE_TIME}, mKickTimer{*this, CONTEXT_KICK_TIME};
    KICKING_LEADER_STATUS mVote = KICKING_LEADER_STATUS::NONE;
};

// What members with this rank may do. Open alliances have other rules than closed ones.
class AllianceRankController : public AllianceObjectController {
public:
    enum DefaultLevels { LEADER, OFFICER, MEMBER };
    enum Permissions {
        CHANGE_RANK = 1,
        INVITE = 2,
        KICK = 4,
        IGNORE_INVITE_REQUEST = 8,
        CHANGE_NOTICES = 16,
        CHANGE_STANCE = 32
    };
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    int Level() const { return Node().GetValueOrElse("level", static_cast<int>(MEMBER)); }
    bool IsLeader() const { return Level() == LEADER; }
    bool HasPermission(int permissions) const { return (mPermissions & permissions) != 0; }
    void ApplyPermissions(bool isPublic);
private:
    void WriteName() const;
    void WritePermissionsContext() const;
    int mPermissions = 0;
    bool mHasName = false;
};

// The alliance's relation to another alliance. Once this object has the other alliance's id, it requests the name and
// tag.
class AllianceRelationsController : public AllianceObjectController {
public:
    static constexpr std::string_view INVALID_TARGET = "-1", STANCE = "stance";
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    void Dispose() override;
    int Stance() const { return Node().GetValueOrElse("stance", 0); }
    std::string Target() const { return Node().GetValueOrElse("target", INVALID_TARGET); }
private:
    std::string mTarget;  // the other alliance's id, under which `PlayerRelations` has this relation
};

// A player who wants to join the alliance. "target" is the player's id, and "targetName" their name.
class AllianceRequestController : public AllianceObjectController {
public:
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
private:
    void ShowWish() const;
};

// Work for which a member wants help. Some servers don't send the values "moduleClass" and "activityClass".
class AlliancePlayerActivityController : public AllianceObjectController {
public:
    void OnPropertySet(std::string_view name, const Value& value) override;
    std::string Owner() const { return Node().GetValueOrElse("owner", ""); }
    bool DataLoaded() const { return !Node().GetValueOrElse("activityName", "").empty(); }
    bool IsHelpable() const;  // false for the player's own work
};

}  // namespace qd
