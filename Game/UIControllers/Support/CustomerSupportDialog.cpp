#include "Game/Accounts/FrameworkPlayerSettings.h"
#include "Game/Accounts/SupportDesk.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/Social/Drafts.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/SupportInitData.h"
#include "Game/UIControllers/Common/DraftField.h"
#include "Game/UIControllers/Common/Radio/RadioButtonList.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logging/BugReport.h"
#include "Lib/Core/Logging/Targets/HockeyAppLogTarget.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Device.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/Slider.h"

namespace qd {

// Sends a message to the support, and shows whether this has worked.
class CustomerSupportDialog : public DialogController {
    DESCRIBED(CustomerSupportDialog, DialogController)
    // the name of each button is the code by which the server knows the category
    REQUIRED_FIELD(WeakRef<RadioButtonList>, m_Categories);
    REQUIRED_FIELD(WeakRef<InputField>, m_Email);
    REQUIRED_FIELD(WeakRef<InputField>, m_Subject);
    REQUIRED_FIELD(WeakRef<InputField>, m_Description);
    REQUIRED_FIELD(WeakRef<Slider>, m_Rating);
    METHOD(OnSendSupportRequestClick);
    METHOD(OnAnswersClick);
    METHOD(OnLeaveClick);
    DESCRIBED_END
public:
    void InitDialog(SupportInitData& record) {
        mOnReviewed = record.OnReviewed;
        mIsReview = mOnReviewed.Get() != nullptr;
        Context::Root().SetItem("dialog.support.isReview", mIsReview ? 1 : 0);
        Context::Root().SetItem("dialog.support.isPlaying", doors::RootView::IsInitialBaseDataLoaded() ? 1 : 0);
        ShowWaiting(false);
        m_Categories->SelectButtonByIdentifier(Drafts::Of(AboutId()));
        m_Categories->OnItemSelected.Add<&CustomerSupportDialog::KeepCategory>(this);
        mSubject->Begin(*m_Subject);
        mSubject->Show(SUBJECT);
        mText->Begin(*m_Description);
        mText->Show(TextId());
        m_Description->OnValueChanged.Add<&CustomerSupportDialog::ResponseOnTyped>(this);
        ResponseOnTyped();
        const Ref<FrameworkPlayerSettings> kept = doors::Accounts::PlayerSettings();
        mEmail->Begin(*m_Email);
        mEmail->Show("makers email", kept && kept->IsLoaded() ? kept->Email() : "");
    }

    void OnAnswersClick() {
        if (mAnswers->Begin("support")) SupportDesk::ShowFAQs(Call::Make<&PendingOrder::End>(mAnswers.Get()));
    }

    // reports that the player has closed the form, so that they aren't asked for a review again soon
    void OnLeaveClick() {
        if (!mIsWaiting) Tell(ReviewResultType::Closed);
        BackButtonClose();
    }

    void OnSendSupportRequestClick() {
        if (mIsWaiting) return;
        const std::string missing = WhatIsMissing();
        if (!missing.empty()) return Say("CS_EMAIL_FAIL", "[/s.dialog_atkv_title]", missing);
        ShowWaiting(true);
        std::vector<std::pair<std::string, std::string>> sent;
        for (const std::string_view id : {AboutId(), SUBJECT, TextId()}) sent.emplace_back(id, Drafts::Of(id));
        HttpTransfer::Start({.Method = HttpRequest::Kind::POST,
                                .Address = Config::Inst().SUPPORT_API_URL,
                                .Headers = {{"Content-Type", "application/json"}},
                                .Body = WriteTicket(),
                                .TimeoutSeconds = 30},
            [self = WeakRef(this), sent](HttpTransfer& transfer) {
                const bool isTaken = TellOutcome(transfer, sent);
                const Ref<CustomerSupportDialog> dialog = self.Hold();
                if (dialog && !dialog->IsDisposed()) dialog->ResponseOnTicket(isTaken);
            });
    }

    void BackButtonClose() override {
        if (mIsWaiting) return;
        Tell(ReviewResultType::BackButton);
        DialogController::BackButtonClose();
    }
protected:
    void OnZelDestroy() override {
        mAnswers->Dispose();
        Tell(ReviewResultType::Closed);
        DialogController::OnZelDestroy();
    }
private:
    static constexpr Logger log = Log::GetLoggerForClass<CustomerSupportDialog>();
    static constexpr std::string_view SUBJECT = "makers subject";
    std::string_view TextId() const { return mIsReview ? "makers review" : "makers"; }
    std::string_view AboutId() const { return mIsReview ? "makers review about" : "makers about"; }
    void KeepCategory(std::string_view category) const { Drafts::Of(AboutId()) = category; }

    static std::string Typed(const WeakRef<InputField>& field) { return std::string(Trimmed(field->GetValue())); }

    std::string WhatIsMissing() const {
        static const Regex EMAIL = StringUtil::CreateEmailValidationRegex();
        if (!EMAIL.IsMatch(Typed(m_Email))) return "[/s.customer_support_missing_email]";
        if (m_Categories->SelectedItem().empty()) return "[/s.customer_support_missing_category]";
        if (!mIsReview && Typed(m_Subject).empty()) return "[/s.customer_support_missing_subject]";
        return Typed(m_Description).empty() ? "[/s.customer_support_missing_description]" : "";
    }

    std::string WriteTicket() const {
        const BugContext context = BugContext::Create();
        const std::string category = m_Categories->SelectedItem(),
                          rating = fmt::format("{:.0f}% - {}", m_Rating->GetValue() * 100, category);
        const Json extra = {{"user_id", context.UserId()}, {"mobile", true},
            {"operating_system", Device::OperatingSystem()}, {"planet", doors::Maps::HomePlanet()},
            {"sector", doors::Maps::HomeSector()},
            {"device_info",
                {{"deviceInfo", ToJson(context.DeviceInfo)}, {"sessionInfo", ToJson(context.SessionInfo)},
                    {"QualitySettings", ToJson(context.QualitySettings)}, {"userId", context.UserId()},
                    {"gameUpTime", context.GameUpTime()}}},
            {"last_error_detail", HockeyAppLogTarget::LastErrorDetail},
            {"recent_log_messages", HockeyAppLogTarget::GetRecentLogShort()},
            {"previous_errors", HockeyAppLogTarget::GetPreviousErrors()}};
        return WriteJson(
            {{"email", Typed(m_Email)}, {"name", Context::Root().GetValueOrElse("instances.base.PlayerInfo.name", "")},
                {"game", "qd"}, {"subject", mIsReview ? rating : Typed(m_Subject)},
                {"description", mIsReview ? rating + ":\n\n" + Typed(m_Description) : Typed(m_Description)},
                {"category", mIsReview ? "category__feedback_survey" : category}, {"extra", extra}});
    }

    // Reports that the message couldn't be sent. The limit for the number of reports is ignored, since the player has
    // no other way to tell the developers.
    static void ReportFailure(const HttpTransfer& transfer, const Json& answer) {
        BugReport::EnsureNextRemoteIsSubmitted();
        if (!transfer.Error().empty())
            log.Remote(
                "ERROR.CustomerSupportDialogBase.Update", "Support request post returned an error: ", transfer.Error());
        else if (!answer.is_object())
            log.Remote("ERROR.CustomerSupport.ParseResponse", "Failed processing response from customer support API");
        else
            log.Remote("ERROR.CustomerSupport.FailedRequest",
                "Failed customer support request: ", WriteJson(answer.value("message", Json())));
    }

    // Shows whether the message was sent. This function is static because the dialog may have been closed by a lost
    // connection or a raid.
    static bool TellOutcome(
        const HttpTransfer& transfer, const std::vector<std::pair<std::string, std::string>>& sentDrafts) {
        Json answer;
        const bool isTaken = transfer.Error().empty() && ParseJson(transfer.Body(), answer) && answer.is_object()
            && FrameworkPlayerSettings::ReadFlag(answer.value("success", Json())).value_or(false);
        log.Info("A ticket was ", isTaken ? "taken" : "refused");
        if (!isTaken) {
            ReportFailure(transfer, answer);
            Say("CS_FAILED", "[/s.dialog_mr_title]", "[/s.customer_support_failed]");
            return false;
        }
        for (const auto& [id, text] : sentDrafts)
            if (std::string& draft = Drafts::Of(id); draft == text) draft.clear();
        Say("CS_SUCCESS", "[/s.dialog_mr_title]", "[/s.customer_support_send_success]");
        return true;
    }

    void ResponseOnTicket(bool isTaken) {
        ShowWaiting(false);
        if (!isTaken) return;
        mSubject->Forget();
        mText->Forget();
        Tell(ReviewResultType::Completed);
        Close();
    }

    void ResponseOnTyped() const {
        Context::Root().SetItem("dialog.support.hasText", Typed(m_Description).empty() ? 0 : 1);
    }

    void ShowWaiting(bool isWaiting) {
        mIsWaiting = isWaiting;
        Context::Root().SetItem("dialog.support.isWaiting", isWaiting ? 1 : 0);
    }

    void Tell(ReviewResultType result) {
        if (const auto tell = std::exchange(mOnReviewed, nullptr)) tell->Process(result);
    }

    static void Say(std::string_view tag, std::string_view title, std::string_view text) {
        doors::Popups::ShowOutcome(
            {.Tag = std::string(tag), .Title = std::string(title), .Message = std::string(text)});
    }

    Ref<CallWith<ReviewResultType>> mOnReviewed;
    const Ref<DraftField> mEmail = New<DraftField>(), mSubject = New<DraftField>(), mText = New<DraftField>();
    const Ref<PendingOrder> mAnswers = New<PendingOrder>();
    bool mIsReview = false, mIsWaiting = false;
};
DESCRIBE(CustomerSupportDialog)

static const RegisteredDialog SUPPORT_DIALOGS[] = {
    {"Support", 50, 0, "UIAssets/Support/CustomerSupportDialog.template",
        &RegisteredDialogs::Add<CustomerSupportDialog, SupportInitData>},
};
static const RegisteredDialogs SUPPORT(SUPPORT_DIALOGS);

}  // namespace qd
