#pragma once
#include <string_view>

namespace qd {

struct NoticeInit;

// Handles notices that say the same as the toast at the end of the present battle. They are shown only to players who
// leave the battle early, and are withdrawn when the toast is shown.
class BattleToastNotices {
public:
    static bool IsToastExpected();
    static void Add(NoticeInit& notice);  // call this before the notice is shown
    // Like `Add`, for a notice about the result of the battle against `other`. If the toast has already shown that
    // result, the notice isn't shown at all.
    static void AddResult(NoticeInit& notice, std::string_view other);
    static void NoteEnd();  // called when the present battle ends
    static void Close();
};

}  // namespace qd
