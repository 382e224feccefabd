#include "Game/UIControllers/Login/LoginUsernamePasswordDialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(LoginUsernamePasswordDialogController)

void LoginUsernamePasswordDialogController::InitDialog(LoginUsernamePasswordDialogInitData& record) {
    mCompleteCallback = std::exchange(record.CompleteCallback, nullptr);
    mUsernameLength = {record.UsernameMinChars, record.UsernameMaxChars};
    mPasswordLength = {record.PasswordMinChars, record.PasswordMaxChars};
    m_UsernameField->SetCharacterLimit(record.UsernameMaxChars);
    m_PasswordField->SetCharacterLimit(record.PasswordMaxChars);
    m_UsernameField->SetValue(record.UsernameDefault);
    HandleInputTextChanged();
}

bool LoginUsernamePasswordDialogController::IsAccepted() const {
    const auto fits = [](const InputField& field, const std::pair<int, int>& limits) {
        const int length = static_cast<int>(Utf16Length(field.GetValue()));
        return limits.first <= length && length <= limits.second;
    };
    return fits(*m_UsernameField, mUsernameLength) && fits(*m_PasswordField, mPasswordLength);
}

void LoginUsernamePasswordDialogController::HandleInputTextChanged() {
    for (InputField* field : {m_UsernameField.Get(), m_PasswordField.Get()}) {
        std::string text = field->GetValue();
        if (std::erase(text, ' ') > 0) field->SetValue(text);
    }
    m_ConfirmButton->SetButtonEnabled(IsAccepted());
}

void LoginUsernamePasswordDialogController::OnConfirmClicked() {
    if (!IsAccepted()) return;
    if (const auto callback = std::exchange(mCompleteCallback, nullptr))
        callback->Process({m_UsernameField->GetValue(), m_PasswordField->GetValue(), true});
    Close();
}

void LoginUsernamePasswordDialogController::OnZelDestroy() {
    DialogController::OnZelDestroy();
    if (const auto callback = std::exchange(mCompleteCallback, nullptr)) callback->Process({});
}

}  // namespace qd
