#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// Base of the objects through which the server sells things. It has two ways to promote them: a notice with its look
// and its time, and one offer that opens by itself, which the names call "IAM".
class SaleNoticeController : public BaseObjectController {
protected:
    using Text = std::string_view;
public:
    enum class NotificationType { None, Persistent, Closable };
    // the keys in the node for the id, the banner and the time of the offer that opens by itself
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

    Event<> OnSaleOver;            // the sale's time is over, so the notice has to be removed
    Event<> OnSaleTimerCompleted;  // the time of the offer that opens by itself is over
    Event<Text> OnSaleNotifIdChanged;
protected:
    virtual void OnNotifTypeChanged() = 0;  // shows the notice again, or removes it
    // The time of the offer that opens by itself is over, even if it never had a chance to open.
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
        mCurrentNotifType = NotificationType::None;  // so that the next sale has a notice again
        OnSaleOver.Raise();
    }
    void OnSaleBegun() { OnNotifTypeChanged(); }

    static constexpr Logger log = Log::GetLoggerForClass<SaleNoticeController>();
    const MessageKeys mKeys;
    NotificationType mCurrentNotifType = NotificationType::None;
    Countdown mSaleTimer{*this, "saleTimer"}, mStartTimer{*this, "saleStartTimer"}, mMessageTimer;
};

}  // namespace qd
