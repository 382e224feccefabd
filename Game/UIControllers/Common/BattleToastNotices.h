#pragma once
#include <string_view>

namespace qd {

struct NoticeInit;

// Handles notices about the result of a battle. At the end of the battle, a short message (a toast) shows the same
// result, so the notices are removed. Only players who leave the battle early see the notices.
class BattleToastNotices {
public:
    static bool IsToastExpected();
    static void Add(NoticeInit& notice);  // call this before the notice is shown
    // Call this before a notice about the result of the battle against `other` is shown. If the toast has already shown
    // that result, `notice.NoteType` becomes empty, and the notice isn't shown.
    static void AddResult(NoticeInit& notice, std::string_view other);
    static void NoteEnd();  // called when the present battle ends
    static void Close();
};

}  // namespace qd
