// What the player's base knows of alliances: in which one the player is, and their invitations and requests.
#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

// The alliance to which the player belongs, at "instances.base.BaseAlliance". "allianceId" is "0" if there is none,
// "busy" is 1 while the server handles an order, and "isLocked" is 1 while a war keeps players from joining and
// leaving. "leaveTimer" runs until the player may leave, and "current" is a redirect to the alliance's own scope.
class BaseAllianceController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr Text INVALID_ALLIANCE_ID = "0";
    void Init() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;
    void Dispose() override;

    // Call it before the player founds, joins, asks, leaves or renames an alliance. False: the server still works on an
    // earlier order. The order ends with the server's answer, or if no answer comes for a while.
    [[nodiscard]] bool BeginChange();
    void NoteBuys(Text name) { mChange->NoteBuys(name); }  // call it if the order that has just begun costs something
    void EndChange() { mChange->End(); }
    bool IsMoving() const { return mChange->IsWaiting(); }

    Event<Text> OnAllianceSet;  // the alliance's id
    Event<> OnFailedCreate, OnFailedEditName;
    // `OnRefused`: the server has refused any order; `OnMoveEnded`: an order has ended, whatever the result
    Event<> OnNameEdited, OnRefused, OnMoveEnded;
private:
    void ResponseOnMoveEnded();
    // sets "hud.requiresAlliance" to 1 before a war in which only members of alliances can fight
    void FollowEvents() const;
    void ResponseOnAlliance(Text allianceId);
    void CountToLeave();  // starts the timer that runs until a new member may leave
    static const PropertyTable<BaseAllianceController> PROPERTIES;
    const Ref<PendingOrder> mChange = New<PendingOrder>();
    Countdown mLeaveTimer{*this, "leaveTimer"};
};

// An invitation by an alliance. "alliance" is its id, "viewed" whether the player has seen the invitation.
class BaseAllianceInviteController : public BaseObjectController {
public:
    bool DispatchEvent(Tokens line) override;
    std::string AllianceId() const { return Node().GetValueOrElse("alliance", ""); }
    bool Viewed() const { return Node().GetValueOrElse("viewed", 0) != 0; }
    void Accept();
    void Reject();
    bool IsRejecting() const { return mRejecting->IsWaiting(); }
    void Dispose() override;
    static inline Event<BaseAllianceInviteController&> OnNewAllianceInvite;
private:
    void ResponseOnRejected() const;
    const Ref<PendingOrder> mRejecting = New<PendingOrder>();
};

// The player has asked an alliance to take them in, and waits for the answer.
class BaseAllianceInviteRequestController : public BaseObjectController {
public:
    void OnPropertySet(std::string_view name, const Value& value) override;
    bool DispatchEvent(Tokens line) override;
    std::string AllianceId() const { return Node().GetValueOrElse("alliance", ""); }
    bool HasExpired() const { return mHasExpired; }
private:
    void OnTimeExpired();
    Countdown mExpireTimer{*this, "expireTimer"};
    bool mHasExpired = false;
};

}  // namespace qd
