// What an alliance consists of besides its members: one object of the server each, at "instances.alliance.ID".
#pragma once
#include "Game/Controllers/Countdown.h"

namespace qd {

class AllianceController;

// Base class of these objects, and the class of kinds that need none of their own.
class AllianceObjectController : public ObjectController {
public:
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    // Throws once the session has ended: only the line or click that was being handled is lost.
    AllianceController& Controller() const;
};

// How far a vote on a leader who is away has come: first all vote, then the officers may act on it.
enum class KICKING_LEADER_STATUS { NONE, VOTING, KICKING };

// Name, tag, texts and numbers of the alliance; "instances.alliance.info" leads here, too.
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
    void ResponseOnVote(int began);  // seconds since 1970; 0: there is none
    void OnCompleteVoteCountdown(int secondsAgo);
    void OnCompleteKickCountdown() { SetVote(KICKING_LEADER_STATUS::NONE); }
    void SetVote(KICKING_LEADER_STATUS status);
    static const PropertyTable<AllianceInfoController> PROPERTIES;
    Countdown mVoteTimer{*this, CONTEXT_VOTE_TIME}, mKickTimer{*this, CONTEXT_KICK_TIME};
    KICKING_LEADER_STATUS mVote = KICKING_LEADER_STATUS::NONE;
};

// What members of a rank may do. That differs between open alliances and others.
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

// How the alliance stands to another one, whose name and tag are asked for when its id is known.
class AllianceRelationsController : public AllianceObjectController {
public:
    static constexpr std::string_view INVALID_TARGET = "-1", STANCE = "stance";
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    void Dispose() override;
    int Stance() const { return Node().GetValueOrElse("stance", 0); }
    std::string Target() const { return Node().GetValueOrElse("target", INVALID_TARGET); }
private:
    std::string mTarget;  // the alliance whose relation was passed to `PlayerRelations`
};

// A player who wants to join: "target", "targetName".
class AllianceRequestController : public AllianceObjectController {
public:
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
private:
    void ShowWish() const;
};

// Work for which a member wants help: "owner", "activityName", "moduleClass", "activityClass". Not every server knows
// the last two.
class AlliancePlayerActivityController : public AllianceObjectController {
public:
    void OnPropertySet(std::string_view name, const Value& value) override;
    std::string Owner() const { return Node().GetValueOrElse("owner", ""); }
    bool DataLoaded() const { return !Node().GetValueOrElse("activityName", "").empty(); }
    bool IsHelpable() const;  // false for the player's own work
};

}  // namespace qd
