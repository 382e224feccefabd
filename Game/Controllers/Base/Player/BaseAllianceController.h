// The player's alliance, and the invitations and requests to join others, as the base server sends them.
#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

// The player's alliance. "allianceId" is "0" if the player has none. "busy" is 1 while the server handles an order.
// "isLocked" is 1 while a war keeps players from joining and leaving alliances. "leaveTimer" runs until the player may
// leave. "current" is a link to the data of the alliance itself.
class BaseAllianceController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr Text INVALID_ALLIANCE_ID = "0";
    void Init() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;
    void Dispose() override;

    // Call it before the player founds, joins, leaves or renames an alliance, or asks to join. Returns false while the
    // server still handles an earlier order.
    [[nodiscard]] bool BeginChange();
    // Call it after `BeginChange` if the order costs something. If the session ends before the server's answer, a
    // notice tells the player that the order with this name is lost.
    void SetLossNotice(Text name) { mChange->SetLossNotice(name); }
    void EndChange() { mChange->End(); }
    bool IsChanging() const { return mChange->IsWaiting(); }

    Event<Text> OnAllianceSet;
    Event<> OnFailedCreate, OnFailedEditName;
    // `OnRefused`: the server has refused an order. `OnChangeEnded`: an order has ended, with any result.
    Event<> OnNameEdited, OnRefused, OnChangeEnded;
private:
    void ResponseOnChangeEnded();
    // Sets "hud.requiresAlliance" in the data tree to 1 before a war in which only members of alliances can fight.
    void FollowEvents() const;
    void ResponseOnAlliance(Text allianceId);
    void CountToLeave();
    static const PropertyTable<BaseAllianceController> PROPERTIES;
    static const LineTable<BaseAllianceController> EVENTS;
    static constexpr Text LOCKED = "[/s.alliance_locked_civil_war]";
    void ResponseOnRenamed(LineSubject, std::optional<Text> isDone);
    void ResponseOnRenamingRefused() { Refuse("", ""), OnFailedEditName.Raise(); }
    void ResponseOnRequestSent() { Refuse("ALLI_REQ_INVITE", "[/s.alliance_private_request]"); }
    void ResponseOnJoiningFailed() { Refuse("ALLI_JOIN_FAILED", "[/s.alliance_join_fail]"); }
    void ResponseOnJoiningLocked() { Refuse("ALLI_FAIL_JOIN", LOCKED); }
    void ResponseOnLeavingLocked() { Refuse("ALLI_FAIL_LEAVE", LOCKED); }
    void ResponseOnFoundingLocked() { Refuse("ALLI_FAIL_CREATE", LOCKED), OnFailedCreate.Raise(); }
    void ResponseOnExpulsionLocked() { Refuse("ALLI_FAIL_KICK", LOCKED); }
    void ResponseOnFoundingFailed() {
        Refuse("ALLI_CREATE_FAILED", "[/s.alliance_create_failed]"), OnFailedCreate.Raise();
    }
    void Refuse(Text tag, Text message);
    const Ref<PendingOrder> mChange = New<PendingOrder>();
    Countdown mLeaveTimer{*this, "leaveTimer"};
};

// An alliance has invited the player. In the data tree, "alliance" is the alliance's id, and "viewed" is 1 once the
// player has seen the invitation.
class BaseAllianceInviteController : public BaseObjectController {
public:
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    std::string AllianceId() const { return Node().GetValueOrElse("alliance", ""); }
    bool Viewed() const { return Node().GetValueOrElse("viewed", 0) != 0; }
    void Accept();
    void Reject();
    bool IsRejecting() const { return mRejecting->IsWaiting(); }
    void Dispose() override;
    static inline Event<BaseAllianceInviteController&> OnNewAllianceInvite;
private:
    static const LineTable<BaseAllianceInviteController> EVENTS;
    void ResponseOnNewInvitation() { OnNewAllianceInvite.Raise(*this); }
    void ResponseOnRejected() const;
    const Ref<PendingOrder> mRejecting = New<PendingOrder>();
};

// The player has asked to join an alliance, and waits for the answer.
class BaseAllianceInviteRequestController : public BaseObjectController {
public:
    void OnPropertySet(std::string_view name, const Value& value) override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    std::string AllianceId() const { return Node().GetValueOrElse("alliance", ""); }
    bool HasExpired() const { return mHasExpired; }
private:
    static const LineTable<BaseAllianceInviteRequestController> EVENTS;
    void OnTimeExpired();
    Countdown mExpireTimer{*this, "expireTimer"};
    bool mHasExpired = false;
};

}  // namespace qd
