#pragma once
#include "Platform/Base/Call.h"

namespace qd {

// Opens the two screens of the device's support service: frequent questions, and a conversation with a helper. Only the
// main thread may use this.
class SupportDesk {
public:
    // `onAnswered` is processed when the screen opens or can't be opened. If the target of `onAnswered` is disposed
    // before that, no screen opens.
    static void ShowFAQs(const Ref<Call>& onAnswered);
    static void ShowConversation(const Ref<Call>& onAnswered);
};

}  // namespace qd
