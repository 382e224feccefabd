#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"
#include <limits>

namespace qd {

struct UsernamePasswordResult {
    std::string Username, Password;
    bool Result = false;  // false when the form was closed without an answer
};

// Asks for a name and a password, and removes the spaces around them. `CompleteCallback` is called once.
struct LoginUsernamePasswordDialogInitData : DialogInitProperties {
    Ref<CallWith<const UsernamePasswordResult&>> CompleteCallback;
    int UsernameMinChars = 5, UsernameMaxChars = 15;
    int PasswordMinChars = 5, PasswordMaxChars = 15;
    std::string UsernameDefault;
    void OnDialogLoaded(DialogController* dialog) override {
        if (const auto callback = dialog ? nullptr : std::exchange(CompleteCallback, nullptr)) callback->Process({});
    }
};

}  // namespace qd
