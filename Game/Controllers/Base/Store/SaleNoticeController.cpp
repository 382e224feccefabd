#include "Game/Controllers/Base/Store/SaleNoticeController.h"
#include "Game/Utils/GameContextUtils.h"

namespace qd {

static constexpr std::string_view NOTIF_THEME_ROOT_PATH = "dialog.coinStoreSaleNotificationTheme",
                                  DEFAULT_NOTIF_THEME_REDIRECT =
                                      ">!/dialog.coinStoreSaleNotificationTheme.NOTIF_THEME_DEFAULT";

void SaleNoticeController::Init() {
    BaseObjectController::Init();
    Write({{"saleNotifThemeData", DEFAULT_NOTIF_THEME_REDIRECT}, {mKeys.TagText, ""}});
    for (Countdown* timer : {&mSaleTimer, &mStartTimer, &mMessageTimer}) timer->Stop();
}

void SaleNoticeController::StartOrStop(Countdown& timer, const Value& value, Ref<Call> onComplete) {
    float seconds = 0;
    if (!value.Read(seconds)) throw BadLine("a time can't be read: " + ToText(value));
    if (seconds > 0) timer.Start(seconds, 0, std::move(onComplete));
    else timer.Stop();
}

void SaleNoticeController::OnPropertySet(Text name, const Value& value) {
    if (name == "saleNotifTheme")
        GameContextUtils::CreateRedirect(
            ToText(value), NOTIF_THEME_ROOT_PATH, Node(), "saleNotifThemeData", DEFAULT_NOTIF_THEME_REDIRECT, true);
    else if (name == "saleTimeRemaining")
        StartOrStop(mSaleTimer, value, Call::Make<&SaleNoticeController::OnSaleEnded>(this));
    else if (name == "saleTimeStart")
        StartOrStop(mStartTimer, value, Call::Make<&SaleNoticeController::OnSaleBegun>(this));
    else if (name == mKeys.RemainingTime)
        StartOrStop(mMessageTimer, value, Call::Make<&SaleNoticeController::OnMessageEnded>(this));
    else if (name == mKeys.TagTheme || name == mKeys.TagParam) UpdateIAMTagTheme();
    else if (name == "saleNotifType") SetNotifType(ToText(value));
    else if (name == "saleId") OnSaleNotifIdChanged.Raise(ToText(value));
    if (!IsDisposed()) BaseObjectController::OnPropertySet(name, value);
}

void SaleNoticeController::SetNotifType(const std::string& name) {
    static constexpr std::pair<Text, NotificationType> TYPES[] = {{"none", NotificationType::None},
        {"persistent", NotificationType::Persistent}, {"closable", NotificationType::Closable}};
    const auto found = std::ranges::find_if(TYPES, [&](const auto& row) { return EqualIgnoringCase(row.first, name); });
    if (found == std::end(TYPES))
        log.Remote("ERROR.SaleNoticeController.OnBasePropertySet", "Invalid notification type: ", name);
    const NotificationType type = found == std::end(TYPES) ? NotificationType::None : found->second;
    if (type == std::exchange(mCurrentNotifType, type)) return;
    // The server may send more values of the sale right after this one. So the notice waits until all messages of this
    // frame were handled.
    MainThread::Post([self = WeakRef(this)] {
        if (const Ref<SaleNoticeController> controller = self.Hold(); IsAlive(controller.Get()))
            controller->OnNotifTypeChanged();
    });
}

// Writes the text of the sale into the data tree. The text may contain a value from the server. It is plain text, so
// brackets in this value aren't read as placeholders.
void SaleNoticeController::UpdateIAMTagTheme() {
    Node().SetPlainText(mKeys.TagText,
        Context::Filled(Node().GetValueOrElse(std::string(mKeys.TagTheme) + ".bannerMessage", ""),
            {Node().GetValueOrElse(mKeys.TagParam, "")}));
}

}  // namespace qd
