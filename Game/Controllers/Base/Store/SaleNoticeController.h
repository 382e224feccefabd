#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// The base class of `ItemMarketController` and `PurchaseManagerController`. The server can promote a sale in two ways.
// One is a notice with a timer. The other is an offer that opens by itself, which some names here call "IAM".
class SaleNoticeController : public BaseObjectController {
protected:
    using Text = std::string_view;
public:
    enum class NotificationType { None, Persistent, Closable };
    // The keys of the values that describe the offer that opens by itself.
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

    Event<> OnSaleOver;
    Event<> OnSaleTimerCompleted;  // the offer that opens by itself has ended
    Event<Text> OnSaleNotifIdChanged;
protected:
    virtual void OnNotifTypeChanged() = 0;
    // The offer that opens by itself has ended, even if it never opened.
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
        mCurrentNotifType = NotificationType::None;  // the next sale then gets a new notice
        OnSaleOver.Raise();
    }
    void OnSaleBegun() { OnNotifTypeChanged(); }

    static constexpr Logger log = Log::GetLoggerForClass<SaleNoticeController>();
    const MessageKeys mKeys;
    NotificationType mCurrentNotifType = NotificationType::None;
    Countdown mSaleTimer{*this, "saleTimer"}, mStartTimer{*this, "saleStartTimer"}, mMessageTimer;
};

}  // namespace qd
