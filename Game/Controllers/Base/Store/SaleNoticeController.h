#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// Base of the objects by which the server tells of sales, beside what they sell: whether a notice tells of it, how that
// looks and how long it lasts; and one offer that opens by itself, the "IAM" of the names.
class SaleNoticeController : public BaseObjectController {
protected:
    using Text = std::string_view;
public:
    enum class NotificationType { None, Persistent, Closable };
    // where the node says of that offer who it is, its banner and its time
    struct MessageKeys {
        Text Id, TagTheme, TagParam, TagText, RemainingTime, Timer;
    };
    explicit SaleNoticeController(const MessageKeys& keys) : mKeys(keys), mMessageTimer(*this, keys.Timer) {}

    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;
    NotificationType CurrentNotifType() const { return mCurrentNotifType; }
    std::string ActiveIAMId() const { return Node().GetValueOrElse(mKeys.Id, ""); }
    void ClearActiveIAMId() { Node().ClearData(mKeys.Id); }
    bool IsActiveIAMActuallyActive() const { return !mStartTimer.IsRunning(); }
    bool ActiveNotifTimerRunning() const { return mSaleTimer.IsRunning(); }

    Event<> OnSaleOver;            // its notice goes, though the server says no more
    Event<> OnSaleTimerCompleted;  // the offer that opens by itself is over
    Event<Text> OnSaleNotifIdChanged;
protected:
    virtual void OnNotifTypeChanged() = 0;  // the notice is to be shown anew, or to go
    // One that still waits for its moment has missed it.
    virtual void OnMessageEnded() {
        ClearActiveIAMId();
        OnSaleTimerCompleted.Raise();
    }
private:
    void SetNotifType(const std::string& name);
    void UpdateIAMTagTheme();
    void StartOrStop(Countdown& timer, const Value& seconds, Ref<Call> onComplete);
    void OnSaleEnded() {
        log.Info("Notification timer has completed.");
        mCurrentNotifType = NotificationType::None;  // the next one is told like the first
        OnSaleOver.Raise();
    }
    void OnSaleBegun() { OnNotifTypeChanged(); }

    static constexpr Logger log = Log::GetLoggerForClass<SaleNoticeController>();
    const MessageKeys mKeys;
    NotificationType mCurrentNotifType = NotificationType::None;
    Countdown mSaleTimer{*this, "saleTimer"}, mStartTimer{*this, "saleStartTimer"}, mMessageTimer;
};

}  // namespace qd
