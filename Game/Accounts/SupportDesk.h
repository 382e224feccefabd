#pragma once

namespace qd {

// Questions and answers, and talks with those who help players: the screens of the device's support service. It is set
// up when somebody needs it first, with what the account services say. Main thread.
class SupportDesk {
public:
    static void ShowFAQs();
    static void ShowConversation();
};

}  // namespace qd
