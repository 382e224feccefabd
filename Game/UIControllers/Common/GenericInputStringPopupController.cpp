#include "Game/UIControllers/Common/GenericInputStringPopupController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(GenericInputStringPopupController)

void GenericInputStringPopupController::InitDialog(GenericInputStringPopupInitData& record) {
    mOnDialogComplete = std::exchange(record.CompleteCallback, nullptr);
    mMinChars = record.MinChars;
    mMaxChars = record.MaxChars;
    mCanCancel = record.CanCancel;
    m_TitleLabel->SetText(Context::Root().Process(record.TitleTextContext));
    m_BodyLabel->SetText(Context::Root().Process(record.BodyTextContext));
    if (record.Input == GenericInputStringPopupInitData::Field::TEXT) std::swap(m_InputField, m_LongInputField);
    m_InputField->Object().SetActive(true);
    m_LongInputField->Object().SetActive(false);
    m_InputField->SetCharacterLimit(mMaxChars);
    mDraft->Begin(*m_InputField);
    mDraft->Show(record.DraftId, record.InputDefault);
    m_CancelButton->Object().SetActive(mCanCancel);
    OnInputChanged();
}

bool GenericInputStringPopupController::IsAccepted() const {
    const std::string& text = m_InputField->GetValue();
    const int length = static_cast<int>(Utf16Length(text));
    // if `mMinChars` is below 0, the player may also enter an empty text
    const bool isGiven = !text.empty() || mMinChars < 0;
    return isGiven && mMinChars <= length && length <= mMaxChars;
}

void GenericInputStringPopupController::OnInputChanged() { m_ConfirmButton->SetEnabled(IsAccepted()); }

void GenericInputStringPopupController::OnConfirm() {
    if (IsAccepted()) HandleComplete(std::string(m_InputField->GetValue()));
}

void GenericInputStringPopupController::OnCancel() { HandleComplete(GenericInputStringPopupInitData::CANCEL_CODE); }

void GenericInputStringPopupController::HandleComplete(std::string_view text) {
    mDraft->Forget();
    if (const auto callback = std::exchange(mOnDialogComplete, nullptr)) callback->Process(text);
    Close();
}

void GenericInputStringPopupController::OnZelDestroy() {
    DialogController::OnZelDestroy();
    if (const auto callback = std::exchange(mOnDialogComplete, nullptr))
        callback->Process(GenericInputStringPopupInitData::CANCEL_CODE);
}

}  // namespace qd
