// What the player's base knows of alliances: in which one the player is, and their invitations and requests.
#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// The alliance to which the player belongs, at "instances.base.BaseAlliance": "allianceId" is "0" for none, "busy" 1
// while the server thinks about an order, "leaveTimer" runs until the player may leave, and "current" leads to the
// alliance's own scope.
class BaseAllianceController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr Text INVALID_ALLIANCE_ID = "0";
    void Init() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    Event<Text> OnAllianceSet;  // with its id
    Event<> OnFailedCreate, OnFailedJoin, OnFailedEditName;
private:
    void ResponseOnAlliance(Text allianceId);
    void ResponseOnJoinTime(Text milliseconds);
    static const PropertyTable<BaseAllianceController> PROPERTIES;
    Countdown mLeaveTimer{*this, "leaveTimer"};
};

// An alliance wants the player. "alliance" is its id, "viewed" whether the player has seen it.
class BaseAllianceInviteController : public BaseObjectController {
public:
    bool DispatchEvent(Tokens line) override;
    std::string AllianceId() const { return Node().GetValueOrElse("alliance", ""); }
    bool Viewed() const { return Node().GetValueOrElse("viewed", 0) != 0; }
    void Accept();
    void Reject();
    static inline Event<BaseAllianceInviteController&> OnNewAllianceInvite;
private:
    bool mIsRejected = false;
};

// The player has asked an alliance to take them in, and waits for the answer.
class BaseAllianceInviteRequestController : public BaseObjectController {
public:
    void OnPropertySet(std::string_view name, const Value& value) override;
    bool DispatchEvent(Tokens line) override;
    std::string AllianceId() const { return Node().GetValueOrElse("alliance", ""); }
    bool HasExpired() const { return mHasExpired; }
private:
    void OnTimeExpired() { mHasExpired = true; }
    Countdown mExpireTimer{*this, "expireTimer"};
    bool mHasExpired = false;
};

}  // namespace qd
