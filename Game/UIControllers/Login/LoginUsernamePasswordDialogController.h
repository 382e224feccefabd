#pragma once
#include "Game/Accounts/UsernamePasswordForm.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// Asks for a name and a password, and checks their length. Open it with `LoginUsernamePasswordDialogInitData`.
class LoginUsernamePasswordDialogController : public DialogController {
    DESCRIBED(LoginUsernamePasswordDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<InputField>, m_UsernameField);
    REQUIRED_FIELD(WeakRef<InputField>, m_PasswordField);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_ConfirmButton);
    METHOD(HandleInputTextChanged);
    METHOD(OnConfirmClicked);
    DESCRIBED_END
public:
    void InitDialog(LoginUsernamePasswordDialogInitData& record);
    void HandleInputTextChanged();
    void OnConfirmClicked();
protected:
    void OnZelDestroy() override;
private:
    bool IsAccepted() const;
    Ref<CallWith<const UsernamePasswordResult&>> mCompleteCallback;
    std::pair<int, int> mUsernameLength, mPasswordLength;  // the shortest and the longest length
};

}  // namespace qd
