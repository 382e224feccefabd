#pragma once
#include "Platform/Base/Call.h"

namespace qd {

// Questions and answers, and talks with those who help players: the screens of the device's support service. It is set
// up when somebody needs it first, with what the account services say. Main thread.
class SupportDesk {
public:
    // The call hears that they come, or can't. Once its target is gone, nobody waits for them any more, and none comes.
    static void ShowFAQs(const Ref<Call>& onAnswered);
    static void ShowConversation(const Ref<Call>& onAnswered);
};

}  // namespace qd
